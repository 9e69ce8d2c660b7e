/*
 * Steers a robot enemy over the nav mesh: on a due tick OnFrame first carries a jump further and
 * then runs a behaviour tree, which picks a target, walks, turns and attacks. The tree is put
 * together at the end, out of methods that return Running until their step is over. One step hands
 * its goal to the next through randomPos, which the move methods take and empty; the chosen skill
 * and aim likewise wait in members for SkillEnemyEBTStatus. OnInit has to come first, as OnFrame
 * does nothing before monsC is set. The timers add up tick, so OnFrame sets that before they run.
 */
#include "modes/robots/RobotEnemyAgent.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/Skill.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/BaseSkill.h"
#include "modes/RobotEnemyCtrl.h"

static const RegisterComponent<RobotEnemyAgent> registered;

namespace {

constexpr AreaMask Areas = 1 << 0 | 1 << 4;

Vec3 Flat(Vec3 way) { return {way.x, 0, way.z}; }

// The ray starts 50 above the place and is 100 long, so it finds floor up to 50 below the place as
// well.
Hit GroundAt(Vec3 place) { return Physics::Ray(place + Up * 50.0f, -Up, 100, SettingUtil::floorRayLayer); }

// Weapons that it can handle. Brushes are held for ever, and whoever carries another one stands idle.
const char* TreeFor(SkillEnums weapon) {
  // A gun added here needs a case in GetEnemySkillContinuteTime too, or its use counts as over on
  // the very next tick.
  constexpr SkillEnums Guns[] = {SkillEnums::Bullet, SkillEnums::XunLi, SkillEnums::Zliudanpao};
  return std::ranges::count(Guns, weapon) ? "RobotRoot_Enemy" : "";
}

}  // namespace

// The skill's data is read at once, so the body must have its weapon by now. The reach is copied
// and doesn't follow a later change of weapon.
void RobotEnemyAgent::OnInit(RobotEnemyCtrl& monster, PlayerControllerManager& body) {
  monsC = monster;
  pcm = body;
  const Skill& gun = pcm->attackSkill->Data;
  attackRange = gun.AttackDistance;
  navAgent = Object().GetOrAdd<NavAgent>();
  navAgent->mask = Areas;
  // The agent must not cross links by itself, because CrossLink sets the position during a jump.
  navAgent->crossesLinks = false;
  Debuger::Log("=========================================OnInit");
  const std::string tree = TreeFor(static_cast<SkillEnums>(gun.SkillEnum));
  if (tree.empty()) return;
  if (agent.Load(tree, true))
    Debuger::Log("==========={}   载入行为树 :  {}", monster.UserId, tree);
  else
    LogError("Behavior tree data load failed! {}", tree);
}

void RobotEnemyAgent::OnFrame() {
  if (!monsC || !clock.Due()) return;
  const double now = Time::Now();
  // A pause counts as 0.1 s at most: after 0.35 s without a tick the timers still advance by 0.1.
  // That also covers the first tick, when lastTick is 0. The time is taken before the tests below,
  // so a spell without thinking doesn't pile up.
  tick = std::min(0.1f, static_cast<float>(now - std::exchange(lastTick, now)));
  const bool thinks = monsC->ThinksHere();
  if (navAgent->Enabled() != thinks) navAgent->SetEnabled(thinks);
  if (!thinks || monsC->IsDead() || !ScenesManager::IsGameRun()) return;
  // Before the tree, so that the move methods already see isJumping and leave the path alone in
  // the tick in which a jump begins.
  CrossLink();
  agent.Tick();
}

// Has to be above 0, since the durations of skills are divided by it. With 0.5 it sees 10 metres
// far, and a Bullet use takes 0.3 s instead of 0.15.
void RobotEnemyAgent::SetEnemyEasyPre(float mPre) {
  easyPre = mPre;
  alertDistance = 20 * mPre;
}

// Opponents

// The first of them, not the nearest. Only who stands right behind it is safe.
void RobotEnemyAgent::FindEnemyNearestArmyTarget() {
  const auto found = std::ranges::find_if(GameCache::playerDic, [this](const auto& entry) {
    const Ref<PlayerControllerManager>& fighter = entry.second;
    return fighter && !fighter->PlayerInfo->Hp->IsDie() && withinSight(fighter->Position());
  });
  // Overwritten at each search: with nobody in sight the old target is dropped, and HasTarget
  // sends the tree to wander.
  target = found == GameCache::playerDic.end() ? nullptr : found->second;
}

bool RobotEnemyAgent::withinSight(Vec3 place) const {
  const Vec3 way = place - Position();
  // The distance includes height, unlike the one for the weapon's reach. 160 degrees to either
  // side leave a blind wedge of 40 behind it. No ray is cast, so walls hide nobody.
  return glm::length(way) < alertDistance && Angle(way, Object().ForwardAxis()) < fieldOfViewAngle;
}

float RobotEnemyAgent::GetEnemyDistanceToTarget() const {
  // Without a target the largest float keeps IsInRange false for any real reach.
  return target ? glm::length(Flat(target->Position() - Position())) : std::numeric_limits<float>::max();
}

float RobotEnemyAgent::getEnemyAttackRange() const { return attackRange; }

// Ways

Vec3 RobotEnemyAgent::GetEnemyTargetMovePos() const {
  // Needs a target; Chase is only built in behind HasTarget. The floor under him is preferred,
  // then a mesh point near a random place within 2 metres of him, and after 30 misses his bare
  // position.
  constexpr int Tries = 30;
  constexpr float Around = 2, Beside = 3;
  const Vec3 there = target->Position();
  if (const Hit ground = GroundAt(there)) return ground.point;
  for (int i = 0; i < Tries; ++i)
    if (const auto point = Nav::Sample(there + Random::InUnitSphere() * Around, Beside)) return *point;
  return there;
}

Vec3 RobotEnemyAgent::GetEnemyRadomMovePos() const {
  constexpr int Tries = 20;
  constexpr float Step = 18, Far = 5;  // degrees; metres
  for (int i = 0; i < Tries; ++i) {
    // The factor turns it by up to 1080 degrees either way, three whole turns in steps of 18, so
    // the result is one of 20 directions around it. If no try finds floor, it just goes a little
    // ahead.
    const Vec3 ahead = AngleAxis(Step * static_cast<float>(Random::Range(-60, 60)), Up) * Object().ForwardAxis();
    if (const Hit ground = GroundAt(Position() + ahead * Far)) return ground.point;
  }
  return Position() + Object().ForwardAxis();
}

void RobotEnemyAgent::Go(Vec3 point) {
  // Kept in step with the agent's destination, because the move methods measure arrival against
  // this and not against the agent.
  currentRecievePos = point;
  navAgent->ClearPath();
  navAgent->SetDestination(point);
}

void RobotEnemyAgent::Stop() {
  navAgent->ClearPath();
  navAgent->speed = 0;
  pcm->AnimatorController->SetSpeed(Vec2(0));
}

void RobotEnemyAgent::Walk(float speed) {
  constexpr float TurningSpeed = 120;
  // Set again on each walking tick: Stop leaves the speed at 0 and rotateEnemyToAngle the turning
  // speed, and nothing else here restores them.
  navAgent->speed = speed;
  navAgent->turningSpeed = TurningSpeed;
  pcm->AnimatorController->SetSpeed(Vec2(0, 1));
}

// Counts ticks whose step was shorter than least, and reports a stall at the given number, then
// counts from 0 again. A longer step leaves the count as it is, so the short ones needn't follow
// one another. Both move methods share the count and lastPos.
bool RobotEnemyAgent::IsStalled(float least, int ticks) {
  const bool stands = glm::distance(Position(), std::exchange(lastPos, Position())) < least;
  if (!stands || ++currentPosStop < ticks) return false;
  currentPosStop = 0;
  return true;
}

Status RobotEnemyAgent::MoveEnemyToTargetPos() {
  constexpr float Moved = 0.5f, Inside = 0.5f;  // metres; of its reach
  if (isJumping) return Status::Running;
  // Taken and emptied, so the path is planned once for a new goal and not again on each tick.
  if (randomPos) Go(*std::exchange(randomPos, std::nullopt));
  if (target && glm::distance(target->Position(), currentRecievePos) > Moved) Go(target->Position());
  // The two half metres belong together. With a reach of 6 it stops less than 5.5 from its goal,
  // and the target is at most 0.5 from that goal, so he is within 6 and IsInRange holds.
  if (glm::length(Flat(currentRecievePos - Position())) < attackRange - Inside) {
    Stop();
    return Status::Success;
  }
  Walk(static_cast<float>(monsC->Data.MoveSpeed));
  // Being stuck counts as success too: the step ends and the tree can decide afresh.
  return IsStalled(0.15f, 6) ? Status::Success : Status::Running;
}

Status RobotEnemyAgent::MoveEnemyToPos() {
  constexpr float Arrived = 2, Longest = 10;  // metres; seconds
  if (isJumping) return Status::Running;
  if (randomPos) {
    Go(*std::exchange(randomPos, std::nullopt));
    // Only a new goal restarts the ten seconds; they limit one walk, however many ticks it takes.
    moveCurrentTotalTime = 0;
  }
  Walk(static_cast<float>(monsC->Data.MoveSpeed));
  if (glm::distance(Position(), currentRecievePos) < Arrived || moveCurrentTotalTime >= Longest) {
    pcm->AnimatorController->SetSpeed(Vec2(0));
    return Status::Success;
  }
  moveCurrentTotalTime += tick;
  return IsStalled(0.1f, 11) ? Status::Success : Status::Running;
}

// Jumps: its agent waits at the link meanwhile.
void RobotEnemyAgent::CrossLink() {
  if (!isJumping && navAgent->OnLink()) BeginJump();
  if (isJumping) JumpWithLow();
}

void RobotEnemyAgent::BeginJump() {
  linkStart = Position();
  // linkStart has to be set before this, as GetJumpTime reads it, and the speed below needs the
  // time.
  willJumpTime = GetJumpTime();
  vJumpMoveDir = (navAgent->Link().to - linkStart) / willJumpTime;
  jumpTime = 0;
  isJumping = true;
  Debuger::Log("{}   willJumpTime   ----------------: {}", monsC->UserId, willJumpTime);
  pcm->AnimatorController->SetJump(true);
}

float RobotEnemyAgent::GetJumpTime() const {
  // Grows with the root of the height, up or down: level ground takes 0.32 s, 4.5 metres take 1 s.
  // The added 0.5 keeps it above 0, since BeginJump divides by it.
  return std::sqrt((std::abs(navAgent->Link().to.y - linkStart.y) + 0.5f) * 0.2f);
}

void RobotEnemyAgent::JumpWithLow() {
  // Capped at the whole time, so the last step lands exactly on the link's end. The way there is a
  // straight line.
  jumpTime = std::min(jumpTime + tick, willJumpTime);
  Object().SetPosition(linkStart + vJumpMoveDir * jumpTime);
  if (jumpTime < willJumpTime) return;
  isJumping = false;
  navAgent->CompleteLink();
  pcm->AnimatorController->SetJumpDown(false);
}

// Who can't be faced in time is shot at anyway.
Status RobotEnemyAgent::rotateEnemyToAngle() {
  constexpr float Speed = 200, Enough = 5, Longest = 2;  // degrees a second; degrees; seconds
  const Vec3 way = target ? Flat(target->Position() - Position()) : Vec3(0);
  if (way == Vec3(0) || Angle(Object().ForwardAxis(), way) < Enough) return Status::Success;
  Stop();
  // Otherwise the agent would turn the body as well, against the rotation set below. Walk gives it
  // back.
  navAgent->turningSpeed = 0;
  rotateCurrentTotalTime += tick;
  if (rotateCurrentTotalTime > Longest) {
    rotateCurrentTotalTime = 0;
    return Status::Success;
  }
  // At most 20 degrees a tick, as tick is no more than 0.1; a half turn takes about 0.9 s.
  Object().SetRotation(RotateTowards(Object().Rotation(), LookRotation(way), Speed * tick));
  return Status::Running;
}

// These four only note a choice. They have to run before SkillEnemyEBTStatus in the same sequence,
// which reads both.
void RobotEnemyAgent::AttackEnemySkillOne() { currentSkillType = RobotSkill::Weapon; }
void RobotEnemyAgent::AttackEnemySkillTwo() { currentSkillType = RobotSkill::Grenade; }
void RobotEnemyAgent::AttackEnemySkillAim() { skillCurrentAim = SkillAim::Aim; }
void RobotEnemyAgent::AttackEnemySkillRandom() { skillCurrentAim = SkillAim::Random; }

// Attacks

float RobotEnemyAgent::GetEnemySkillContinuteTime(const Skill& row) const {
  constexpr float Charge = 1.5f;
  switch (static_cast<SkillEnums>(row.SkillEnum)) {
    case SkillEnums::Bullet:
      return 0.15f / easyPre;
    case SkillEnums::XunLi:
    case SkillEnums::Zliudanpao:
      return Charge / easyPre;
    case SkillEnums::Grenade:
      return 2 / easyPre;
    default:
      return 0;
  }
}

std::optional<Vec3> RobotEnemyAgent::GetAimSkillEndPos() const {
  constexpr float Chest = 0.7f;
  if (!target || skillCurrentAim != SkillAim::Aim) return {};
  // Only a human form is tall enough for the raised aim; any other is aimed at where it stands.
  return target->Position() + Up * (target->PlayerInfo->Form() == SelfMode::人形 ? Chest : 0);
}

Status RobotEnemyAgent::SkillEnemyEBTStatus() {
  const bool throws = currentSkillType == RobotSkill::Grenade;
  // The first call uses the skill and notes its duration; later calls only count. A charged gun at
  // easyPre 1 thus keeps the tree here for 1.5 s after a single use.
  if (robotSkillStatue == RobotSkillStatue::None) {
    monsC->Use(throws, GetAimSkillEndPos());
    currentSkillContinuteTime = 0;
    const Skill& used = (throws ? pcm->grenadeSkill : pcm->attackSkill)->Data;
    currentSkillEndContinuteTime = GetEnemySkillContinuteTime(used);
    robotSkillStatue = RobotSkillStatue::Continue;
    return Status::Running;
  }
  currentSkillContinuteTime += tick;
  if (currentSkillContinuteTime < currentSkillEndContinuteTime) return Status::Running;
  robotSkillStatue = RobotSkillStatue::None;
  return Status::Success;
}

// What it decides

namespace {

using namespace tree;
using R = RobotEnemyAgent;

TreeNode Attack() {
  // The two draws don't depend on each other: about 81 of 100 attacks are aimed shots of the
  // weapon, 9 aimed grenades, 9 random shots and 1 a random grenade.
  return Sequence(
      Do(&R::rotateEnemyToAngle), Chance({{10, Do(&R::AttackEnemySkillRandom)}, {90, Do(&R::AttackEnemySkillAim)}}),
      Chance({{90, Do(&R::AttackEnemySkillOne)}, {10, Do(&R::AttackEnemySkillTwo)}}), Do(&R::SkillEnemyEBTStatus));
}

TreeNode Chase() {
  return Sequence(Do([](R& r) { r.randomPos = r.GetEnemyTargetMovePos(); }), Do(&R::MoveEnemyToTargetPos));
}

TreeNode Wander() {
  return Sequence(Do([](R& r) { r.randomPos = r.GetEnemyRadomMovePos(); }), Do(&R::MoveEnemyToPos));
}

// Initialised at program start, which registers the tree before OnInit asks for it. The name has
// to match the one in TreeFor.
const bool enemy =
    Register("RobotRoot_Enemy", Sequence(Do(&R::FindEnemyNearestArmyTarget),
                                         IfElse(&R::HasTarget, IfElse(&R::IsInRange, Attack(), Chase()), Wander())));

}  // namespace
