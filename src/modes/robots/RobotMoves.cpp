// How a robot gets about: over the map's walking mesh, with jumps where that has gaps.
#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/IMode.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/BaseSkill.h"
#include "modes/CenterTowerManager.h"
#include "modes/robots/CoordinateCalculation.h"
#include "modes/robots/RobotActor.h"

namespace {

// randomMaxDistance is both the longest stray walk and the distance at which ChooseSide takes an
// end of the map as reached. ChaseArrived ends a chase, GoalArrived a walk while a mode is
// running, Arrived an escape or a walk without a mode.
constexpr float randomMaxDistance = 15, Arrived = 2, GoalArrived = 0.8f, ChaseArrived = 0.55f;
// Rest is how long it may stand without a path before ReSetPath plans early, and how long it
// pauses at most after MoveToPos has arrived.
constexpr float moveCloudTotalTime = 10, Rest = 0.3f;  // seconds

Vec3 Flat(Vec3 way) { return {way.x, 0, way.z}; }

}  // namespace

// Where to

// A roller rolls over him. Others keep away from whom they see, and circle: who stands is easily hit.
Vec3 RobotActor::GetTargetMovePos() const {
  constexpr float Near = 1, Apart = 4, Beyond = 2;
  const Vec3 there = target()->Position(), way = Normalise(Flat(there - Position()));
  const auto reachable = [this](Vec3 point) { return Nav::Reachable(Position(), point, navAgent->mask); };
  // The point lies 2 m behind him, so that the way leads over him. Where that can't be reached, it
  // stops 1 m short of him.
  if (RobotArmsWeaponType == TbItemSubType2::刷子)
    return reachable(there + way * Beyond) ? there + way * Beyond : there - way * Near;
  if (const auto post = IMode::Instance ? IMode::Instance->Post(*pcm) : std::nullopt) return *post;
  if (!IsInRange()) return there - way * Near;
  // The side and the angle are drawn anew at each plan, which makes it circle at 4 m. If the point
  // on the drawn side can't be reached, the mirrored one is tried; the last resort, straight
  // before him, isn't tested, so Go may still report failure.
  const float aside = Random::Range(25.0f, 60.0f) * (Random::Range(0, 2) ? 1.0f : -1.0f);
  for (const float angle : {aside, -aside})
    if (const Vec3 point = there - AngleAxis(angle, Up) * way * Apart; reachable(point)) return point;
  return there - way * Apart;
}

std::optional<Vec3> RobotActor::Walkable(Vec3 way) const {
  // The ray starts 5 m above the point, so that rising ground is found as well as falling.
  const Hit ground = Physics::Ray(Position() + way + Up * 5.0f, -Up, 100, SettingUtil::floorRayLayer);
  // Nothing is to be won on the opponents' base.
  const int base =
      Info().IsMainPlayerFriendly ? SettingUtil::enemyBaseObjectLayer : SettingUtil::friendlyBaseObjectLayer;
  // A second ray, from 60 m above the ground down to it, finds a base that covers the point. Which
  // layer is refused depends on the robot's own side.
  if (ground && Physics::Ray(ground.point + Up * 60.0f, -Up, 60, Layer(base))) return std::nullopt;
  if (!ground || !Nav::Reachable(Position(), ground.point, navAgent->mask)) return std::nullopt;
  return ground.point;
}

// To the opponents' side and home again, so that it paints the whole map and besieges nobody.
void RobotActor::ChooseSide() {
  // The lambda reads goesHome at each call. After the flip below, the direction therefore points
  // to the other end already.
  const auto goal = [this] { return goesHome ? startPoint : finalPos; };
  if (glm::distance(Position(), goal()) < randomMaxDistance) goesHome = !goesHome;
  targetDirction = Normalise(goal() - Position());
}

Vec3 RobotActor::GetRadomMovePos() const {
  // The order is the rank: a free cannon, then the mode's goal, then a listed point towards the
  // end it is heading for, then chance. finalPos ends it, so there is always an answer.
  constexpr int Tries = 20;
  if (const Ref<CenterTowerManager> cannon = FreeCannon()) return cannon->Position();
  if (const auto goal = IMode::Instance ? IMode::Instance->Goal(*pcm) : std::nullopt) return *goal;
  constexpr int OneInStrays = 3;
  if (Random::Range(0, OneInStrays))
    if (const auto point = GetNearestPointFromList(goesHome ? startPoint : finalPos)) return *point;
  const auto turned = [](Vec3 way, int most) {
    return AngleAxis(static_cast<float>(Random::Range(-most, most)), Up) * way;
  };
  // First it tries full 15 m steps within 60 degrees of the direction ChooseSide has set. If all
  // 20 fail, it tries all round and also nearer, which helps in a corner.
  for (int i = 0; i < Tries; ++i)
    if (const auto point = Walkable(turned(targetDirction, 60) * randomMaxDistance)) return *point;
  for (int i = 0; i < Tries; ++i)
    if (const auto point = Walkable(turned(Object().ForwardAxis(), 180) * Random::Range(0.0f, randomMaxDistance)))
      return *point;
  return finalPos;
}

// The way there

// A blast, a pull or its own roll may have brought it beside the mesh, from where no way leads.
void RobotActor::ReturnToMesh() {
  constexpr float Near = 6;
  // On a link it is crossing a gap, and a warp would tear it out of the jump.
  if (navAgent->OnMesh() || navAgent->OnLink()) return;
  Debuger::Log("不在网格上");
  if (const auto place = Nav::Sample(Position(), Near); place && navAgent->Warp(*place))
    Debuger::Log("<color=red>不在网格上 重置位置</color>");
}

bool RobotActor::Go(Vec3 point) {
  SetNavAgentSpeed();
  ReturnToMesh();
  navAgent->ClearPath();
  const bool complete = navAgent->SetDestination(point);
  // Read back from the agent rather than copied from `point`: the arrival tests must measure
  // against the place the agent really heads for.
  currentRecievePos = navAgent->Destination();
  return complete;
}

// Who has no way doesn't wait for the next plan.
void RobotActor::ReSetPath() {
  // A new path during a jump would take away the link that JumpWithLow still has to complete.
  if (isJumping || !Info().IsCanMove()) return;
  // The wait of 0.3 s keeps a robot that finds no way at all from planning in every tick.
  if (!navAgent->HasPath() && navAgentCDTime > Rest) navAgentCDTime = 0;
  // Zero means "plan now", and other methods set it to force that. The timer then runs up to 1 s
  // with a target or 2 s without one, and falls back to zero.
  if (navAgentCDTime == 0) {
    // If the first place can't be fully reached, a second is tried: a wander instead of the chase,
    // or finalPos instead of the wander.
    if (!Go(HasTarget() ? GetTargetMovePos() : GetRadomMovePos())) Go(HasTarget() ? GetRadomMovePos() : finalPos);
  }
  const float pause = HasTarget() ? 1 : 2;
  navAgentCDTime += tick;
  if (navAgentCDTime >= pause) navAgentCDTime = 0;
}

// An ink-fish that found no ink of its own looks elsewhere.
void RobotActor::SwimOn() {
  if (!navAgent->HasPath()) navAgentCDTime = 0;
  ReSetPath();
  SetNavAgentSpeed();
}

bool RobotActor::HasArrived() const {
  // The limit is handed over squared, 0.55 * 0.55 = 0.3025.
  return CoordinateCalculation::isBetweenDistanceXZ(Position(), currentRecievePos, ChaseArrived * ChaseArrived);
}

bool RobotActor::IsStalled(int ticks) {
  // Half of what its speed allows in a tick, but at most 0.1 m. With speed 2 and a tick of 0.02 s
  // that is 0.02 m.
  const float least = std::min(0.1f, navAgent->speed * tick * 0.5f);
  // A good tick doesn't take the count back, so slow ticks add up even with good ones between
  // them. MoveToTargetPos and MoveToPos share this count.
  if (glm::distance(Position(), lastPos) < least) ++currentPosStop;
  lastPos = Position();
  if (currentPosStop < ticks) return false;
  currentPosStop = 0;
  return true;
}

Status RobotActor::MoveToTargetPos() {
  // Success, not Running, so that the tree can go on to something else while it can't move.
  if (!Info().IsCanMove()) {
    StopNavAgent();
    return Status::Success;
  }
  if (IsInkStatic()) return Status::Success;
  if (isJumping) return Status::Running;
  ReSetPath();
  // A brush has aimed beyond him and plans the next pass at once. Others that are here but still
  // out of range leave for another place, since the same plan would bring them here again.
  if (HasArrived()) {
    StopNavAgent();
    if (IsBrush())
      navAgentCDTime = 0;
    else if (!IsInRange())
      Go(GetRadomMovePos());  // he is on another storey
    return Status::Success;
  }
  SetNavAgentSpeed();
  // After six slow ticks the chase ends with Success, and the tree decides anew.
  return IsStalled(6) ? Status::Success : Status::Running;
}

Status RobotActor::MoveToPos() {
  if (IsInkStatic()) return Status::Success;
  if (!Info().IsCanMove()) {
    StopNavAgent();
    return Status::Running;
  }
  if (isJumping || BoardCannon()) return Status::Running;
  // The exchange empties randomPos, which tells Wander in the trees to choose the next place. A
  // place that comes too early waits here until randomTime has run out.
  if (randomPos && randomTime <= 0) {
    curRobotStatue = RobotCurrentStatue::DynamicChange;
    Go(*std::exchange(randomPos, std::nullopt));
    moveCurrentTotalTime = 0;
    randomTime = 2;
    ChooseSide();
  }
  randomTime -= tick;
  SetNavAgentSpeed();
  const bool escapes = curRobotStatue == RobotCurrentStatue::Escape;
  // What a fight is about has to be reached.
  const float near = !escapes && IMode::Instance ? GoalArrived : Arrived;
  // A walk is given up after 10 s; an escape has no such limit and goes on until it arrives or
  // stalls.
  if (glm::distance(Position(), currentRecievePos) < near || (!escapes && moveCurrentTotalTime >= moveCloudTotalTime)) {
    StopNavAgent();
    // Arriving early shortens the 2 s between two places to at most 0.3 s.
    randomTime = std::min(randomTime, Rest);
    if (escapes) curRobotStatue = RobotCurrentStatue::DynamicChange;
    return Status::Success;
  }
  moveCurrentTotalTime += tick;
  if (IsStalled(11)) return Status::Success;
  if (escapes)
    Debuger::Log("id  : {}    逃回位置  : ({}, {}, {})      速度  : {}", Info().UserId, currentRecievePos.x,
                 currentRecievePos.y, currentRecievePos.z, navAgent->speed);
  ReFindTarget();
  return Status::Running;
}

// Jumps

// Its agent waits at the link meanwhile.
void RobotActor::CrossLink() {
  // The jump begins and takes its first step in the same tick.
  if (!isJumping && navAgent->OnLink()) BeginJump();
  if (isJumping) JumpWithLow();
}

void RobotActor::BeginJump() {
  // The roll has to end first, since a brush may reach the link in the middle of a stroke.
  if (IsBrush()) AttackBrushSkillEnd();
  linkStart = Position();
  linkEnd = navAgent->Link().to;
  // Height alone sets the time: level ground takes sqrt(0.5 * 0.2) = 0.32 s, 2 m up or down 0.71
  // s, 4.5 m 1 s. The added 0.5 keeps it above zero, as JumpWithLow divides by it.
  willJumpTime = std::sqrt((std::abs(linkEnd.y - linkStart.y) + 0.5f) * 0.2f);
  jumpTime = 0;
  isJumping = true;
  Debuger::Log("{}   willJumpTime   ----------------: {}", Info().UserId, willJumpTime);
  pcm->AnimatorController->SetJump(true);
}

void RobotActor::JumpWithLow() {
  jumpTime += tick;
  const float done = std::min(1.0f, jumpTime / willJumpTime);
  // A straight line with an arc on top, which is 0 at both ends and 0.5 m at half way. As `done`
  // is capped at 1, the last step lands exactly on linkEnd.
  Object().SetPosition(Lerp(linkStart, linkEnd, done) + Up * (2 * done * (1 - done)));
  if (done < 1) return;
  isJumping = false;
  // Not before it has landed: the agent waits at the link and goes on from its far end.
  navAgent->CompleteLink();
  pcm->AnimatorController->SetJumpDown(false);
}

// Turning

// In this tick the way doesn't turn it.
void RobotActor::Face(Vec3 point, float degrees) {
  navAgent->turningSpeed = 0;
  const Vec3 way = Flat(point - Position());
  // Straight above or below the point there is no direction to turn to, so it keeps its own.
  if (way != Vec3(0)) Object().SetRotation(RotateTowards(Object().Rotation(), LookRotation(way), degrees));
}

// It walks on meanwhile.
Status RobotActor::rotateToAngle() {
  constexpr float Speed = 100, Enough = 5, rotateCloudTotalTime = 2;
  if (!HasTarget()) return Status::Failure;
  ReSetPath();
  rotateCurrentTotalTime += tick;
  // At 100 degrees a second even a half turn takes 1.8 s. Who still isn't facing him after 2 s,
  // because he runs around it, is turned the whole way in one tick.
  const bool late = rotateCurrentTotalTime > rotateCloudTotalTime;
  Face(target()->Position(), late ? 180 : Speed * tick);
  const float currentOrientation = Angle(Object().ForwardAxis(), Flat(target()->Position() - Position()));
  if (!late && currentOrientation >= Enough) return Status::Running;
  rotateCurrentTotalTime = 0;
  return Status::Success;
}
