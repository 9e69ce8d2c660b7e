/*
 * Drops rockets on the end point of a message and keeps striking around it. The lead shows the
 * falling rockets, WillToPos swaps them for the effect on the ground, and each strike harms and
 * paints until Over ends that effect. IsWithin gives the reach for ordinary harm and for a
 * bombardment alike.
 */
#include "fight/harm/RocketController.h"

#include "data/GameCache.h"
#include "engine/scene/tween.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/SkillMessage.h"

static const RegisterComponent<RocketController> registered;

static float FlatDistance(Vec3 a, Vec3 b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

void RocketController::InitWithRocketInfo(const BulletInfo& bullet) {
  constexpr float Sky = 25;
  shake = 0.1f;
  // A reused object still holds the count of its last use, and the ink would start out wide.
  radius = 0;
  groudEffectObject = nullptr;
  Ready(bullet);
  if (CObj) CObj->SetActive(true);
  skyEffectObject = Show(row.SkillEffect2, shot.SkillMsg->EndPos);
  if (const Ref<SceneObject> rockets = skyEffectObject ? skyEffectObject->Find("Rockets") : nullptr)
    Tween::MoveLocal(rockets, Vec3(0), row.QianyaoTime).From(Up * Sky).Ease(Linear);
  Begin(row.QianyaoTime);
}

void RocketController::HideObj() {
  if (CObj) CObj->SetActive(false);
}

void RocketController::WillToPos() {
  End(skyEffectObject);
  groudEffectObject = Show(row.SkillEffect3, shot.SkillMsg->EndPos);
}

void RocketController::Over() {
  End(groudEffectObject);
  StrikeController::Over();
}

// Those of a bombardment belong to nobody, and spare nobody.
void RocketController::SkillEffectInTime() {
  // A bombardment goes around the base strike, so it neither paints nor asks HarmAt. Each fighter
  // in reach is handed HitByBomb instead, whatever his group.
  if (shot.AttackUserID != Bombardment) return StrikeController::SkillEffectInTime();
  ShakeCam();
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && !fighter->PlayerInfo->Hp->IsDie() && !fighter->PlayerInfo->IsInvincible &&
        IsWithin(fighter->Position()) && fighter->rpcPlayerManager)
      fighter->rpcPlayerManager->HitByBomb();
}

void RocketController::Paint(PlayerInfo& caster) {
  // Paints at every second strike: the strikes counted 0, 2 and 4 spread ink by 0, 2 and 4.
  if (groudEffectObject && radius % 2 == 0) {
    // `row` is this object's own copy and `shot` points to it, so the painting sees the new spread
    // and the shared skill does not change.
    row.InkSpreadDistance = static_cast<float>(radius);
    QXFightRange::HitFloorPaintWithRay(shot, *groudEffectObject, caster);
  }
  ++radius;
}

bool RocketController::IsWithin(Vec3 place) const {
  const Vec3 middle = shot.SkillMsg->EndPos;
  // From 1 below the middle up to DamageSpace.y - 1 above it.
  return place.y > middle.y - 1 && place.y + 1 < middle.y + row.DamageSpace.y &&
         FlatDistance(place, middle) < row.DamageSpace.x;
}

float RocketController::HarmAt(Vec3 place) const {
  if (!IsWithin(place)) return 0;
  // Falls in whole steps: with an attack of 100 and a reduction of 10, a distance of 3.7 gives 100
  // - 3 * 10 = 70.
  return row.CAttackValue - std::trunc(FlatDistance(place, shot.SkillMsg->EndPos)) * row.DamageReduce;
}

bool RocketController::IsFelt(const PlayerControllerManager& own) const {
  constexpr float Near = 50;
  return glm::distance(own.Position(), shot.SkillMsg->EndPos) < Near;
}
