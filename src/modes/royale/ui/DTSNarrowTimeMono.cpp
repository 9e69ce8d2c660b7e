#include "modes/royale/ui/DTSNarrowTimeMono.h"

#include "core/UtilTool.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"

static const RegisterComponent<DTSNarrowTimeMono> registered;

void DTSNarrowTimeMono::OnFrame() {
  constexpr int Pause = 6;       // frames
  constexpr float Length = 146;  // of the bar
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own || Time::Frame() % Pause != 0) return;
  const Zone& zone = DTSNarrowSafetyRangeManager::Now();
  const bool shrinks = zone.phase == DTSNarrowType::开始缩圈, waits = zone.phase == DTSNarrowType::等待缩圈;
  mNarrowTimeText->Object().SetActive(shrinks);
  mWaitNarrowTimeText->Object().SetActive(!shrinks);
  const std::string time = UtilTool::GetTimeFormat(Truncate(zone.left), UtilTool::TimeType::秒);
  if (shrinks) mNarrowTimeText->Set(Format("安全区正在缩小  {}", time));
  if (!shrinks) mWaitNarrowTimeText->Set(Format("安全区缩小倒计时  {}", waits ? time : "--:--"));

  const Zone::Race race = zone.RaceOf(own->Position());
  mNarrowImage->SetFill(race.poison);
  mSafeImage->SetFill(race.safe);
  mSelfObj->GetRect()->SetAnchoredPosition({(race.place - 0.5f) * Length, 7});
}
