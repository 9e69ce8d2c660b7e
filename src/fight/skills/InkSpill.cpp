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
  constexpr float values[] = {0.3f, 0,    0.9f, 0.7f, 0.1f,  0.5f, 0,    0.4f, 0.15f, 0.05f,
                              0.6f, 0.2f, 0.8f, 0,    0.25f, 0.3f, 0.1f, 1,    0.85f, 0.75f};
  return values[static_cast<size_t>(messageIndex) % std::size(values)];
}

void InkSpill::Leave(PlayerControllerManager& fighter, const SkillMessage& shot, const Skill& gun, float reach) {
  const Vec3 muzzle = fighter.playerCharatorController->shootGunPos;
  const Vec3 aside(Random::Range(-0.1f, 0.1f), 0, Random::Range(-0.1f, 0.1f));
  const Vec3 way = Normalise(shot.EndPos - muzzle) * reach * getRandowValue(shot.SkillMsgIdx);
  InkLeakageController::Leave(fighter, muzzle + aside, muzzle + aside + way, gun.FlySpeed);
  if (shot.SkillMsgIdx % 2) return;
  if (fDis > reach) fDis = 1;
  const Vec3 ahead = fighter.Position() + fighter.Object().ForwardAxis() * fDis;
  if (Physics::Ray(ahead + Up, -Up, 10, SettingUtil::floorRayLayer))
    QXFightRange::DrawInkLeakage(ahead, *fighter.PlayerInfo);
  fDis += 1;
}
