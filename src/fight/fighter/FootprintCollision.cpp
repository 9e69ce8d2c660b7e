/*
 * Leaves prints under a toe while its fighter moves. Each fixed step checks that he has moved,
 * that the last print is old enough and that the floor is near, and then `Effect` picks a print
 * and lays it along the ground. `Init` must come first; without it no step does anything.
 */
#include "fight/fighter/FootprintCollision.h"

#include "core/SettingUtil.h"
#include "data/ArtResource.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<FootprintCollision> registered;

void FootprintCollision::Init(PlayerControllerManager& fighter, Ref<SceneObject> toes) {
  pcm = fighter;
  tip = toes;
  const Ref<RoomUserInfo> seat = fighter.PlayerInfo->ORoomUserInfo;
  const Item* const worn = seat ? Item::GetItemByID(seat->UserEquips.FootEffID) : nullptr;
  if (!worn) return;
  // Loaded ahead, so that the first step need not wait. Left empty, the ground decides.
  footEffect = ArtUrl(worn->Model);
  EffectRecoveryManager::PreLoadEffObject(footEffect);
}

void FootprintCollision::OnFixedStep() {
  constexpr double Apart = 0.16;
  constexpr float Reach = 0.16f;
  if (!pcm || pcm->Position() == lastPos) return;
  lastPos = pcm->Position();
  // A raised toe finds no floor within reach. The ray is cast only once the time is up.
  if (Time::Now() - footCD >= Apart && Physics::Ray(Position(), -Up, Reach, SettingUtil::floorRayLayer)) Effect();
}

void FootprintCollision::Effect() {
  footCD = Time::Now();
  const PlayerInfo& info = *pcm->PlayerInfo;
  const RPCPlayerManager& body = *pcm->rpcPlayerManager;
  // The first match wins: outfit, ink, just out of ink, dry.
  const auto print = [&] {
    using Effects = EffectRecoveryManager;
    if (!footEffect.empty()) return Effects::GetEffectGameObject(footEffect, Colour(1, 1, 1, 1));
    if (body.IsOnMo())
      return Effects::GetEffectGameObject("jiao bu", body.IsOnSelfMo() ? info.SelfTrueColor() : info.EnemyTrueColor());
    if (body.IsOutMoTime) return Effects::GetEffectGameObject("jiaoying moshui", body.FootprintColor);
    return Effects::GetEffectGameObject("jiaoying huicheng", Colour(0, 0, 0, 0));
  }();
  if (!print) return;
  const Vec3 normal = info.PRayCollision.rayHitNormal, ahead = tip->Position() - Position();
  // Takes out the part that points into the ground: on level floor (0.1, -0.05, 0) becomes (0.1,
  // 0, 0). If hardly anything is left, the print just follows the slope.
  const Vec3 along = ahead - normal * glm::dot(ahead, normal);
  print->SetLocalScale(Random::Range(1.0f, 1.5f));
  EffectRecoveryManager::ShowAt(Position(), print,
                                glm::length(along) > 1e-3f ? LookRotation(along, normal) : FromTo(Up, normal));
}
