/*
 * Plays the fall of each airdrop on this client and answers where one is. Both work from the same
 * two lists in the zone's plan and from the server's clock, so OnFrame only has to count how far
 * it has come. What lies in the boxes is kept by DtsItems.
 */
#include "modes/royale/DtsAirdropManager.h"

#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DtsItems.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Msg.h"

static const RegisterComponent<DtsAirdropManager> registered;

std::optional<Vec3> DtsAirdropManager::PlaceOf(size_t drop) {
  const Ref<Fight> fight = Fight::Now();
  const Ref<DTSNarrowSafetyRangeManager> zone = DTSNarrowSafetyRangeManager::Instance;
  if (!fight || !zone || drop >= zone->Plan().AirdropTimeList.size()) return {};
  // The plan counts in milliseconds, the clock in seconds: a drop at 120000 is 5 seconds old when
  // the clock says 125.
  const float since = fight->ServerMSGClockTime - static_cast<float>(zone->Plan().AirdropTimeList[drop]) / 1000;
  const bool isThere =
      since > Falls + 1 ? !DtsItems::InBox(DtsItems::FirstAirdrop + static_cast<int>(drop)).empty() : since > 0;
  return isThere ? std::optional(zone->Plan().AirdropPosList[drop]) : std::nullopt;
}

void DtsAirdropManager::OnFrame() {
  const Ref<Fight> fight = Fight::Now();
  const Ref<DTSNarrowSafetyRangeManager> zone = DTSNarrowSafetyRangeManager::Instance;
  if (!fight || !zone || !ScenesManager::IsGameRun()) return;
  const DtsNarrowTimeData& plan = zone->Plan();
  for (; begun < plan.AirdropTimeList.size(); ++begun) {
    const float since = fight->ServerMSGClockTime - static_cast<float>(plan.AirdropTimeList[begun]) / 1000;
    // Stops at the first that isn't due, which needs the times in rising order.
    if (since < 0) return;
    if (since < Falls) Run(Fall(plan.AirdropPosList[begun]));  // who comes later finds it on the ground
  }
}

Routine DtsAirdropManager::Fall(Vec3 place) {
  constexpr float From = 70, Depth = 200, Swing = 6;  // metres, metres, degrees
  // Starts 70 metres above the planned place and reaches 130 below it; without a hit the planned
  // place serves as ground.
  const Hit floor = Physics::Ray(place + Up * From, -Up, Depth, SettingUtil::floorRayLayer);
  const Vec3 ground = floor ? floor.point : place;
  Msg::Show("空投补给正在降落");
  const Ref<SceneObject> box =
      EffectRecoveryManager::ShowAt(ground + Up * From, EffectRecoveryManager::GetEffectObject("DTS_Airdrop"));
  for (float passed = 0; box && passed < Falls; passed += Time::Delta()) {
    box->SetPosition(ground + Up * (From * (1 - passed / Falls)));
    box->SetEulerDegrees({Swing * std::sin(passed * 1.7f), 20 * passed, Swing * std::cos(passed * 1.3f)});
    co_await NextFrame();
  }
  if (box) box->SetActive(false);
  EffectRecoveryManager::ShowAt(ground, EffectRecoveryManager::GetEffectObject("Light_beam_Box"));
}
