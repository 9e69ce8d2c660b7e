// Where a fighter's shots, throws and strokes go.
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/RoomInfo.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/link/UpProtocolItem.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillKinds.h"

namespace {

constexpr float FarthestLook = 100;

// A little over the middle of the screen, the more the higher the view.
float AimHeight(const CameraFlowFighting& view) { return 0.5f + (view.jiaodu_y + 30) / 90 * 0.125f; }

// What lies in the way, when that is nearer to the fighter than the point. Nothing behind his back counts.
Vec3 OrObstacle(Vec3 point, Vec2 viewport, LayerMask mask, Vec3 fighter) {
  const Camera::Line look = Camera::Main()->RayThroughViewport(viewport);
  // The dot product tells how far along the line of sight the fighter stands, and the ray starts
  // there instead of at the camera. A wall between the two is so passed over. When he is behind
  // the camera the value is negative, and max makes it 0.
  const Vec3 from = look.origin + look.direction * std::max(0.0f, glm::dot(fighter - look.origin, look.direction));
  const Hit hit = Physics::Ray(from, look.direction, FarthestLook, mask);
  return hit && glm::distance(hit.point, fighter) <= glm::distance(point, fighter) ? hit.point : point;
}

}  // namespace

// At its opponent, or straight ahead.
Vec3 PlayerControllerManager::RobotAim(float distance) const {
  const std::optional<Vec3> target = robotBehaviorManager ? robotBehaviorManager->Aim() : std::nullopt;
  // An opponent beyond the distance counts as none.
  if (target && glm::distance(*target, Position()) <= distance) return *target + Up * 0.3f;
  return Position() + Up * 0.5f + Object().ForwardAxis() * distance;
}

Vec3 PlayerControllerManager::GetNormalAttackPoint(const Skill& skill) const {
  // A negative UserId aims without the camera, along the fighter's own facing.
  if (PlayerInfo->UserId < 0) {
    const Vec3 from = Position() + Up, ahead = Object().ForwardAxis();
    const Hit hit = Physics::Ray(from, ahead, skill.AttackDistance, SettingUtil::floorRayLayer);
    return hit ? hit.point : from + ahead * skill.AttackDistance;
  }
  const Ref<CameraFlowFighting> view = LiveForEver::CameraFlow;
  if (!view || !Camera::Main()) return Vec3(0);  // the fight is over, and another one shows it
  // A jiaodu_y of -30 gives the height 0.5, and 60 gives 0.625.
  const Vec2 aim(0.5f, AimHeight(*view));
  Vec2 scattered = aim;
  if (SkillKind::Of(skill).shot.scatters) scattered += Vec2(Random::Range(-0.02f, 0.02f), Random::Range(-0.02f, 0.02f));
  // Depth counts from the camera, so its way to the fighter is added: a reach of 10 with the
  // camera 4 away gives 14.
  const float depth = skill.AttackDistance + glm::distance(view->Position(), Position());
  const Vec3 point = Camera::Main()->ViewportToWorld({scattered, depth});
  // The obstacle is sought along the unscattered aim, and when one is found it replaces the
  // scattered point. Skills that penetrate keep the far point even behind a wall.
  return skill.IsCanCanPenetration ? point : OrObstacle(point, aim, SettingUtil::crossHairRayLayer, Position());
}

Vec3 PlayerControllerManager::GetZliudanpaoAttackPoint(const Skill& skill) const {
  if (PlayerInfo->UserId < 0) return Position() + Up + Object().ForwardAxis() * skill.AttackDistance;
  return PointOfAim(Position(), skill.AttackDistance);
}

Vec3 PlayerControllerManager::GetJijiaAttackPoint(const Skill& skill, bool left) const {
  // Only for a fighter who has a mech, as it is not checked here.
  const JiJiaControl& mech = *appendObjectController->jijiaControll;
  const Vec3 muzzle = (left ? mech.mech_shootGunPos1 : mech.mech_shootGunPos2)->Position();
  // From the joint to the muzzle is where the barrel points, so the shot follows the barrel and
  // not the camera.
  const Vec3 barrel = muzzle - (left ? mech.Bone_xuanzhuang1 : mech.Bone_xuanzhuang2)->Position();
  return muzzle + Normalise(barrel) * skill.AttackDistance;
}

Vec3 PlayerControllerManager::PointOfAim(Vec3 from, float distance) {
  const Ref<CameraFlowFighting> view = LiveForEver::CameraFlow;
  if (!view || !Camera::Main()) return Vec3(0);
  // Nothing in the way is looked for here.
  return Camera::Main()->ViewportToWorld({0.5f, AimHeight(*view), distance + glm::distance(view->Position(), from)});
}

Vec3 PlayerControllerManager::GetBombAttackPoint(float distance, Vec2 onScreen) const {
  if (PlayerInfo->UserId < 0) return RobotAim(distance);
  // The depth is a fixed 5 more than the distance, whereas GetNormalAttackPoint measures the
  // camera's way.
  const Vec3 point = Camera::Main()->ViewportToWorld({onScreen, distance + 5});
  return OrObstacle(point, onScreen, SettingUtil::floorRayLayer, Position());
}

Vec3 PlayerControllerManager::GetLongJuanFengPoint() const {
  // A negative UserId reaches 4 farther: a Distance of 6 becomes 10.
  const float reach = attackSkill->Data.Distance + (PlayerInfo->UserId < 0 ? 4.0f : 0.0f);
  return Position() + Object().ForwardAxis() * reach;
}

float PlayerControllerManager::GetAngle(Vec3 end, Vec3 from) const {
  // In a mech the barrels give the angle, and both arguments are ignored.
  if (const Ref<JiJiaControl> mech = appendObjectController->jijiaControll) return mech->GetAttackAngleY();
  const Vec3 way = end - from;
  // An end 3 higher and 3 away over the ground gives FlatAim + 45.
  return UpProtocolItem::FlatAim + glm::degrees(std::atan2(way.y, glm::length(Vec2(way.x, way.z))));
}

Vec3 PlayerControllerManager::ReCountEndPos(Vec3 from, float distance, Vec3 forward, int angle) const {
  // The angle is in plain degrees here, without FlatAim. At 45 the tangent is 1, so the rise
  // equals the length of `forward`, whatever that is.
  const float rise = std::tan(glm::radians(static_cast<float>(angle)));
  return from + Normalise(forward + Up * (glm::length(forward) * rise)) * distance;
}

void PlayerControllerManager::RobotLookAtPos(Vec3 point) {
  const Ref<RoomUserInfo> seat = PlayerInfo->ORoomUserInfo;
  if (!seat || !seat->isRobot || rpcPlayerManager->isMove) return;
  // Taking his own height keeps him upright. A point right above or below him leaves no direction
  // to turn to, hence the length check.
  const Vec3 way = Vec3(point.x, Position().y, point.z) - Position();
  if (glm::length(way) > 1e-3f) Object().SetRotation(LookRotation(way));
}
