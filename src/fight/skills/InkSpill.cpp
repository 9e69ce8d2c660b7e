/*
 * Leaves ink around a firing gun, in two ways that share the shot's number: it picks how far the
 * drop flies and whether the fighter drips ahead of himself. Only the distance of the next drip is
 * kept between shots.
 */
#include "fight/skills/InkSpill.h"

#include "core/SettingUtil.h"
#include "data/Skill.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/InkLeakageController.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/SkillMessage.h"

float InkSpill::getRandowValue(int messageIndex) {
  constexpr float randowValue[] = {0.3f, 0,    0.9f, 0.7f, 0.1f,  0.5f, 0,    0.4f, 0.15f, 0.05f,
                                   0.6f, 0.2f, 0.8f, 0,    0.25f, 0.3f, 0.1f, 1,    0.85f, 0.75f};
  // Shot 23 takes entry 3, which is 0.7. The cast keeps a negative number from giving a negative
  // index.
  return randowValue[static_cast<size_t>(messageIndex) % std::size(randowValue)];
}

static void Drip(const PlayerControllerManager& fighter, Vec3 place) {
  PlayerInfo& info = *fighter.PlayerInfo;
  if (const Hit ground = Physics::Ray(place + Up, -Up, 10, SettingUtil::floorRayLayer))
    QXFightRange::ShowNoPaintEff(ground.normal, ground.point, info.SelfTrueColor(), nullptr);
  QXFightRange::DrawInkLeakage(place, info);
}

void InkSpill::FireWithInkLeakage(PlayerControllerManager& fighter, const SkillMessage& shot, const Skill& gun,
                                  float leap, float drips) {
  constexpr float Behind = 0.8f;
  const Vec3 muzzle = fighter.playerCharatorController->shootGunPos, ahead = fighter.Object().ForwardAxis();
  const float far = getRandowValue(shot.SkillMsgIdx);
  if (far == 0 && dripsAtMuzzle) {
    Drip(fighter, muzzle + Vec3(Random::Range(-0.1f, 0.1f), 0, Random::Range(-0.1f, 0.1f)));
  } else {
    const Vec3 from = muzzle - ahead * Behind;
    // With a reach of 10, a leap of 2 and 0.7 from the table, the drop flies 14.
    const Vec3 way = Normalise(shot.EndPos - muzzle) * gun.AttackDistance * leap * far;
    InkLeakageController::Leave(fighter, from, from + way, gun.FlySpeed);
  }
  // Only even shots drip.
  if (shot.SkillMsgIdx % 2) return;
  // With `drips` at 3 they fall 1, 2 and 3 ahead, then at 1 again.
  if (fDis > drips) fDis = 1;
  Drip(fighter, fighter.Position() + ahead * fDis);
  fDis += 1;
}
