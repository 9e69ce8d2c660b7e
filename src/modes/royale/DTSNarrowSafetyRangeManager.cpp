/*
 * Keeps one zone up to date from the server's clock and the plan row that fits the room. Follow
 * carries each reading to the static centre and radius in MainFightController, to the wall and,
 * when the stage changes, to whoever listens to the narrowing callback. OnDestroyed opens the
 * limits again.
 */
#include "modes/royale/DTSNarrowSafetyRangeManager.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/TableUtil.h"
#include "engine/assets/bundle.h"
#include "fight/flow/Fight.h"
#include "fight/flow/FightController.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<DTSNarrowSafetyRangeManager> registered;

const Zone& DTSNarrowSafetyRangeManager::Now() {
  static const Zone none;
  return Instance ? Instance->zone : none;
}

// Without an instance nobody counts as inside, though Now() still gives a zone then.
bool DTSNarrowSafetyRangeManager::CheckIsInRange(Vec3 position) { return Instance && Now().now.Holds(position); }

void DTSNarrowSafetyRangeManager::OnCreated() {
  constexpr Colour Red{1, 0, 0, 1};
  Instance = this;
  if (const auto& data = GameCache::DataAssetBundle)
    for (DtsNarrowTimeData& row : TableUtil::ReadTableOfRS<DtsNarrowTimeData>(data->Text("tb_dts_circle_plan")))
      if (row.ID == GameCache::RoomInfo->DtsNarrowID) {
        row.Init(0);
        plan = std::move(row);  // only a whole one
        break;
      }
  wall = EffectRecoveryManager::GetEffectGameObject("Finals_Cylinde_Dts_Eff", Red);
  Follow(ZoneAt(plan.DtsNarrowList, 0));
}

void DTSNarrowSafetyRangeManager::OnFrame() {
  if (const Ref<Fight> fight = Fight::Now()) Follow(ZoneAt(plan.DtsNarrowList, fight->ServerMSGClockTime));
}

void DTSNarrowSafetyRangeManager::Follow(const Zone& next) {
  constexpr float Height = 10;  // times that of the effect
  // Compared before zone is overwritten; afterwards nothing would differ and the callback would
  // stay silent. Steady shrinking alone isn't a turn.
  const bool turns =
      next.phase != zone.phase || next.NarrowSafetyRangeNum != zone.NarrowSafetyRangeNum || next.next != zone.next;
  zone = next;
  MainFightController::SafetyPos = zone.now.centre;
  MainFightController::SafetyRange = zone.now.radius;
  if (wall) {
    wall->SetActive(true);
    wall->SetPosition(zone.now.centre);
    wall->SetLocalScale({2 * zone.now.radius, Height, 2 * zone.now.radius});
  }
  if (turns) GameDelegateMgr::CallDTSNarrowCallBack(zone.phase);
}

void DTSNarrowSafetyRangeManager::OnDestroyed() {
  constexpr float Everywhere = 1000;
  if (wall) wall->SetActive(false);
  // These two are static and outlive this component, so the last zone would go on limiting
  // whatever comes next.
  MainFightController::SafetyPos = Vec3(0);
  MainFightController::SafetyRange = Everywhere;
}
