/*
 * Starts each salvo of the plan once its time has passed, and lets its shells fall in a coroutine
 * of its own, so that salvos can overlap. begun is the place in the plan and, once raised, the
 * number of the table row.
 */
#include "modes/royale/DtsBombardmentManager.h"

#include "data/DtsRows.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "ui/UITool.h"

static const RegisterComponent<DtsBombardmentManager> registered;

// More salvos than the table has fall like this one.
static const DTSBombardment& SalvoOf(int number) {
  // Static, because DtsBombardment keeps a reference to the salvo over many frames; a local one
  // would be gone by then.
  static const DTSBombardment usual = [] {
    DTSBombardment salvo{.UseSkills = 20007, .ForwardRoll = 10, .Number = 6, .BombingRadius = 10};
    salvo.BomTimes = "1;1;2;3;4;4;6";
    salvo.BombingPoint = "0,0;0,0;0,0;0,0;0,0;0,0";
    salvo.Init();
    return salvo;
  }();
  const DTSBombardment* const known = GameCache::DTSBombardmentList.Find(number);
  return known ? *known : usual;
}

void DtsBombardmentManager::checkTimeDown() {
  const Ref<Fight> fight = Fight::Now();
  const Ref<DTSNarrowSafetyRangeManager> zone = DTSNarrowSafetyRangeManager::Instance;
  if (!fight || !zone || !ScenesManager::IsGameRun()) return;
  const DtsNarrowTimeData& plan = zone->Plan();
  const auto now = static_cast<int64_t>(1000 * fight->ServerMSGClockTime);
  if (begun >= plan.DtsBombTimeList.size() || plan.DtsBombTimeList[begun] >= now) return;
  const Vec3 middle = plan.DtsBombPosList[begun++];
  Run(DtsBombardment(SalvoOf(static_cast<int>(begun)), middle));
}

// One shell a frame, even where several fall at the same time.
Routine DtsBombardmentManager::DtsBombardment(const DTSBombardment& salvo, Vec3 middle) {
  co_await Seconds(salvo.ForwardRoll);
  float passed = 0;
  // The shorter list decides: seven times and six points make six shells.
  for (size_t i = 0; i < std::min(salvo.BomTimesList.size(), salvo.BombingPointList.size()); ++i) {
    // passed runs on from shell to shell. With times 1 and 1 the second falls one frame after the
    // first.
    do {  // one a frame
      co_await NextFrame();
      passed += Time::Delta();
    } while (passed <= salvo.BomTimesList[i]);
    const Vec2 aside = salvo.BombingPointList[i];
    UITool::HitRandom(salvo.UseSkills, middle + Vec3(aside.x, 0, aside.y));
  }
}
