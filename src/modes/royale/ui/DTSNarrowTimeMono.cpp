/*
 * Shows the countdown of the zone and the player's race against the poison, both read afresh from
 * the zone on every sixth frame while there is a main player.
 */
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
  mNarrowTimeObj->SetActive(zone.phase == DTSNarrowType::开始缩圈);
  mWaitNarrowTimeObj->SetActive(zone.phase != DTSNarrowType::开始缩圈);
  // While the next zone is still awaited there is no time to count, hence the dashes.
  const std::string time = zone.phase == DTSNarrowType::等待刷新毒圈
                               ? "--:--"
                               : UtilTool::GetTimeFormat(Truncate(zone.left), UtilTool::TimeType::秒);
  for (const Ref<Text>& text : {mNarrowTimeText, mWaitNarrowTimeText}) text->Set(time);

  const Zone::Race race = zone.RaceOf(own->Position());
  mNarrowImage->SetFill(race.poison);
  mSafeImage->SetFill(race.safe);
  // Moves the marker about the middle of the bar: place 0 gives -73, 0.5 gives 0 and 1 gives 73.
  mSelfObj->GetRect()->SetAnchoredPosition({(race.place - 0.5f) * Length, 7});
}
