/*
 * Flies a robot that seeks a fighter, goes near him and attacks, over and over. The tree
 * registered at the end sets the order, and OnFrame ticks it at the pace of `clock`. The steps
 * pass their results on through members: the search sets `target`, the two draws set `casts` and
 * `aims`, and the attack steps read all three. Movement and waiting both count in `tick`, the time
 * since the last tick, so they only progress while the tree runs.
 */
#include "modes/robots/FlyRobotAgent.h"

#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/physics/physics.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "modes/GVEAirShipController.h"
#include "modes/GVEFlyRobotMonsterCtrl.h"

static const RegisterComponent<FlyRobotAgent> registered;

void FlyRobotAgent::OnStarted() {
  monsC = Get<GVEFlyRobotMonsterCtrl>();
  // MoveEnemyToTargetPos asks the ship for its place, so the first robot makes one if there is
  // none.
  if (!GVEAirShipController::Instance) SceneObject::Make("AirShip")->Add<GVEAirShipController>();
  // The name has to match the one given to Register below.
  if (!agent.Load("GVE_FlyRobot", true)) LogError("Behavior tree data load failed! GVE_FlyRobot");
}

void FlyRobotAgent::OnFrame() {
  if (!monsC->ThinksHere() || monsC->IsDead() || !ScenesManager::IsGameRun()) return;
  // Turns every frame, ahead of the clock's test, so that it looks smooth though the tree thinks
  // less often.
  if (target) monsC->MonsterRotate(target->Position());
  if (!clock.Due()) return;
  const double now = Time::Now();
  // Taken only when a tick is due, so it spans the skipped frames as well. A gap of 0.25 seconds
  // counts as 0.1, which keeps it from leaping after a halt.
  tick = std::min(0.1f, static_cast<float>(now - std::exchange(lastTick, now)));
  agent.Tick();
}

void FlyRobotAgent::RobotOfIdle() { monsC->GVEMonsterChangeStatue(static_cast<int>(GVEFlyRobotStatue::静止)); }
void FlyRobotAgent::AttackSkillNormal() { casts = false; }
void FlyRobotAgent::AttackSkillMagic() { casts = true; }
void FlyRobotAgent::AttackSkillAim() { aims = true; }
void FlyRobotAgent::AttackSkillRandom() { aims = false; }

// It sees to all sides.
void FlyRobotAgent::FindEnemyNearestArmyTarget() {
  // Cleared first, so that with nobody in range the tree takes its idle branch.
  target = nullptr;
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && !fighter->PlayerInfo->Hp->IsDie() &&
        glm::distance(fighter->Position(), Position()) < robotBasicInfo.AlertDistance) {
      // The first in the dictionary's order who is alive and within range; distances aren't
      // compared any further.
      target = fighter;
      return;
    }
}

int FlyRobotAgent::IdOfTarget() const { return target->PlayerInfo->UserId; }

// Up and down, ahead and aside each at its own pace. It doesn't mind the last few metres.
Status FlyRobotAgent::MoveEnemyToTargetPos() {
  constexpr float Inside = 0.5f, Near = 0.67f;  // metres; seconds of flight
  const auto& [info, range] = std::pair(robotBasicInfo, robotBasicInfo.NormalAttackDistance);
  // Without a target there is nowhere to fly, and success lets the sequence go on.
  if (!target) return Status::Success;
  const Vec3 way =
      GVEAirShipController::Instance->GetWillToPosition(IdOfTarget(), range, monsC->UserId, target->Object()) -
      Position();
  // Measured to the place the ship assigns, not to the target: with a range of 10, less than 9.5
  // is near enough.
  if (glm::length(way) < range - Inside) return Status::Success;
  const Vec3 ahead = Normalise(way);
  const auto pace = [](float left, float speed, float fastest) {
    // An axis rests once less than 0.67 seconds of its fastest flight is left: at speed 3 it rests
    // at 1.9 metres and moves at 2.1. This keeps it from swinging around the place.
    return std::abs(left) < fastest * Near ? 0.0f : speed;
  };
  const Vec3 speed(pace(way.x, ahead.x * info.BaseMovementSpeed, info.BaseMovementSpeed),
                   pace(way.y, std::copysign(info.BasicFlightSpeed, way.y), info.BasicFlightSpeed),
                   pace(way.z, ahead.z * info.BaseMovementSpeed, info.BaseMovementSpeed));
  // All axes may rest while it is still outside the range; without this it would hang there,
  // running for ever.
  if (speed == Vec3(0)) return Status::Success;
  Object().SetPosition(Position() + speed * tick);
  return Status::Running;
}

// Attacks

void FlyRobotAgent::BeginAttackReady() {
  monsC->SendGVEMonsterStatue(casts ? GVEFlyRobotStatue::法术攻击准备 : GVEFlyRobotStatue::蓄力);
  // GetAttackReady counts up from here, so each attack waits its full time.
  currentReadyTime = 0;
}

Status FlyRobotAgent::GetAttackReady() {
  currentReadyTime += tick;
  const float takes = casts ? robotBasicInfo.MagicAttackBeforeTime : robotBasicInfo.NormalAttackBeforeTime;
  return currentReadyTime < takes ? Status::Running : Status::Success;
}

// A shot lands on the floor that lies between, a spell goes its way.
Vec3 FlyRobotAgent::GetAimSkillEndPos() const {
  constexpr float Chest = 0.7f;
  // An unaimed attack goes 10 metres straight ahead, and so does one whose target is gone.
  if (!target || !aims) return Position() + Object().ForwardAxis() * 10.0f;
  // Only the human form is tall enough for a shot at the chest; otherwise it aims at his position
  // itself.
  const Vec3 place = target->Position() + Up * (target->PlayerInfo->Form() == SelfMode::人形 ? Chest : 0);
  const Vec3 way = place - Position();
  const Hit floor = casts ? Hit() : Physics::Ray(Position(), way, glm::length(way), SettingUtil::floorRayLayer);
  return floor ? floor.point : place;
}

Status FlyRobotAgent::SkillEBTStatus() {
  constexpr float Lasts = 2;  // seconds until the next attack
  // The first call fires and sets `holds`; later ones only wait. Without it a shot would leave on
  // each tick. The aim is taken at this moment, not when the attack was prepared.
  if (!std::exchange(holds, true)) {
    monsC->SendGVEMonsterStatue(casts ? GVEFlyRobotStatue::法术攻击 : GVEFlyRobotStatue::射击);
    // Without a target or a seat, 0 is passed on.
    const Ref<RoomUserInfo> seat = target ? target->PlayerInfo->ORoomUserInfo : nullptr;
    monsC->ShootAt(GetAimSkillEndPos(), seat ? seat->Loc() : 0, casts);
    currentSkillContinuteTime = 0;
  }
  currentSkillContinuteTime += tick;
  if (currentSkillContinuteTime < Lasts) return Status::Running;
  // Released for the next attack, which otherwise would wait and never fire.
  holds = false;
  return Status::Success;
}

namespace {

using namespace tree;
using R = FlyRobotAgent;

// The draws must come before BeginAttackReady, which already shows which kind of attack it is.
// They are separate: 70% of 90%, so 63 attacks in 100, are aimed shots, and 30% of 10%, so 3, are
// unaimed spells.
const bool flyRobot = Register(
    "GVE_FlyRobot", Sequence(Do(&R::FindEnemyNearestArmyTarget),
                             IfElse(&R::HasTarget,
                                    Sequence(Do(&R::MoveEnemyToTargetPos),
                                             Chance({{70, Do(&R::AttackSkillNormal)}, {30, Do(&R::AttackSkillMagic)}}),
                                             Chance({{90, Do(&R::AttackSkillAim)}, {10, Do(&R::AttackSkillRandom)}}),
                                             Do(&R::BeginAttackReady), Do(&R::GetAttackReady), Do(&R::SkillEBTStatus)),
                                    Do(&R::RobotOfIdle))));

}  // namespace
