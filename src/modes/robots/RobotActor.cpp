/*
 * Sets up a robot on the navigation mesh and runs its behaviour tree. OnInit picks the tree by
 * weapon and level, InitAndBegin gathers the opponents and hands movement to the agent, and
 * OnFrame refills the meters and ticks the tree. The tree's choices land in shared fields:
 * targetIndex points into possibleTargets, and the skill and aim choices are merely stored. Death
 * stops all this, and revival loads the tree afresh.
 */
#include "modes/robots/RobotActor.h"

#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/IMode.h"
#include "fight/flow/ScenesManager.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"

static const RegisterComponent<RobotActor> registered;

namespace {

constexpr float AlertDistance = 20;
constexpr float TurningSpeed = 120;  // degrees a second, while it walks

struct Family {
  TbItemSubType2 weapon;
  const char* tree;
};
// An empty ending means the plain tree. A family without a row leaves the name empty, which
// LoadTree reports.
constexpr Family Families[] = {{TbItemSubType2::机枪, ""},       {TbItemSubType2::狙击枪, "_xuli"},
                               {TbItemSubType2::刷子, "_brush"}, {TbItemSubType2::泡泡枪, "_paopao"},
                               {TbItemSubType2::加特林, ""},     {TbItemSubType2::榴弹枪, ""},
                               {TbItemSubType2::毛笔, ""}};

}  // namespace

bool RobotActor::IsBrush() const {
  return RobotArmsWeaponType == TbItemSubType2::刷子 || RobotArmsWeaponType == TbItemSubType2::毛笔;
}

// Set-up

void RobotActor::OnInit() {
  constexpr int Easy = 1;  // the level of beginners
  pcm->appendObjectController->cuttlefishObject->SetLocalPosition(Vec3(0));
  // Elsewhere the robot is only shown, so range, weapon family and tree stay unset there.
  if (!IsMine()) return pcm->mCharactrerController->SetEnabled(false);
  const PlayerInfo& info = Info();
  if (pcm->attackSkill) attackRange = pcm->attackSkill->Data.AttackDistance;
  if (info.PWeapon) RobotArmsWeaponType = static_cast<TbItemSubType2>(info.PWeapon->Subtype2);
  const bool isEasyRobot = info.robotLevel == Easy;
  const auto family = std::ranges::find(Families, RobotArmsWeaponType, &Family::weapon);
  if (family != std::end(Families))
    behaviorTree = std::string(isEasyRobot ? "Robot_Easy_Root" : "RobotRoot") + family->tree;
  LoadTree();
}

void RobotActor::LoadTree() {
  if (behaviorTree.empty())
    LogError("不支持的机器人武器行为树:RobotArmsWeaponType={}", static_cast<int>(RobotArmsWeaponType));
  else if (!agent.Load(behaviorTree, true))
    LogError("Behavior tree data load failed! {}", behaviorTree);
}

void RobotActor::InitAndBegin() {
  possibleTargets.clear();
  // Both are positions in the list that has just been emptied, so old values would point at the
  // wrong fighter.
  targetIndex = lastTargetIndex = -1;
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->PlayerInfo->Group != Info().Group) possibleTargets.push_back(fighter);
  // The origin counts as not set, and the first opponent's place is taken instead.
  if (finalPos == Vec3(0) && !possibleTargets.empty()) finalPos = possibleTargets[0]->Position();
  targetDirction = Normalise(finalPos - Position());
  if (IsMine()) {
    TakeAgent();
    navAgent->crossesLinks = false;
    navAgent->avoidsOthers = true;
    navAgent->SetEnabled(true);
  }
  pcm->mCharactrerController->SetEnabled(false);  // the agent moves it
  curRobotStatue = RobotCurrentStatue::DynamicChange;
  alertDistance = AlertDistance;
  startPoint = Position();
  SetEnabled(true);
}

bool RobotActor::IsDynamicChange() const { return curRobotStatue == RobotCurrentStatue::DynamicChange; }
Vec3 RobotActor::GetHomePos() const { return startPoint; }
float RobotActor::getAttackRange() const { return attackRange; }

void RobotActor::SetEasyPre(float factor) {
  easyPre = factor;
  // Scales the full distance and not the current one, so repeated calls do not add up: 0.5 gives
  // 10. InitAndBegin puts back 20, so the factor has to come after it.
  alertDistance = AlertDistance * factor;
}

// Each tick

void RobotActor::OnFrame() {
  if (!clock.Due()) return;
  const double now = Time::Now();
  // A hitch of two seconds counts as 0.1, so meters and timers do not leap. The time is taken
  // before MayAct, so a spell without acting is not made up for later.
  tick = std::min(0.1f, static_cast<float>(now - std::exchange(lastTick, now)));
  if (!MayAct()) return;
  RefillMeters(tick);
  // Meters go on filling in the cannon, but neither agent nor tree is touched.
  if (SitsInCannon()) return;
  navAgent->turningSpeed = TurningSpeed;
  CrossLink();
  agent.Tick();
}

// Its life

void RobotActor::ResetOfDie() {
  DisableNavAgent();
  isJumping = isOnTower = false;
  towerSeat.Stop();
  robotSkillStatue = RobotSkillStatue::None;
  curRobotStatue = RobotCurrentStatue::None;
  SetEnabled(false);
}

void RobotActor::ResetOfRelive() {
  EnableNavMeshAgent(true);
  SetEnabled(true);
  curRobotStatue = RobotCurrentStatue::DynamicChange;
  SetNavAgentSpeed();
  // The route from before his death leads from another place.
  navAgent->ClearPath();
  LoadTree();
}

// Whatever it was doing, another client does something else from there.
void RobotActor::DisableBehaviorTree() {
  // Skills end before ResetOfDie clears the skill state. The controller comes back on last, since
  // InitAndBegin had switched it off for the agent.
  EndSkills();
  ResetOfDie();
  pcm->mCharactrerController->SetEnabled(true);
}

// Opponents

static bool IsFair(const Ref<PlayerControllerManager>& other) {
  return other && !other->PlayerInfo->Hp->IsDie() && !other->PlayerInfo->IsInvincible;
}

// The first of them who is near enough.
void RobotActor::FindNearestArmyTarget() {
  // Cleared first, so standing still in ink, or finding nobody, leaves no target.
  targetIndex = -1;
  if (IsInkStatic()) return;
  const auto found = std::ranges::find_if(possibleTargets, [this](const Ref<PlayerControllerManager>& other) {
    return IsFair(other) && glm::distance(other->Position(), Position()) < alertDistance;
  });
  if (found != possibleTargets.end()) targetIndex = static_cast<int>(found - possibleTargets.begin());
}

void RobotActor::GetXuliDazhaoTarget() {
  // The loop does not stop at a hit, so the last fair one wins: of 0 and 2 it takes 2. If nobody
  // is fair an earlier target stays, or else the first in the list is taken.
  for (size_t i = 0; i < possibleTargets.size(); ++i)
    if (IsFair(possibleTargets[i])) targetIndex = static_cast<int>(i);
  if (!HasTarget() && !possibleTargets.empty()) targetIndex = 0;
}

void RobotActor::ReFindTarget() {
  constexpr float Pause = 0.3f;
  // Zero means that a search is due. With ticks of 0.1 it searches at every third call.
  if (reFindTargetCDTime == 0) FindNearestArmyTarget();
  reFindTargetCDTime += tick;
  if (reFindTargetCDTime >= Pause) reFindTargetCDTime = 0;
}

Ref<PlayerControllerManager> RobotActor::target() const {
  return targetIndex < 0 ? nullptr : possibleTargets[static_cast<size_t>(targetIndex)];
}

// Asking also stores the current target, so a second question before the target changes gets true.
bool RobotActor::GetIsSameWithLast() { return std::exchange(lastTargetIndex, targetIndex) == targetIndex; }

// The distance is compared first, which spares the ray for those out of reach.
bool RobotActor::IsInRange() const { return getAttackRange() >= GetDistanceToTarget() && Sees(); }

bool RobotActor::Sees() const {
  if (!HasTarget()) return false;
  const Vec3 eyes = Position() + Up, way = target()->Position() + Up * 0.7f - eyes;
  // Only the floor layer blocks the view; other fighters in between do not.
  return !Physics::Ray(eyes, way, glm::length(way), SettingUtil::floorRayLayer);
}

std::optional<Vec3> RobotActor::Aim() const {
  if (HasTarget()) return target()->Position();
  const std::optional<Vec3> prey = Prey();
  return prey ? std::optional(*prey - Up) : std::nullopt;  // as if it had feet
}

float RobotActor::GetDistanceToTarget() const {
  // Without a target the distance is larger than any range, so comparisons fail by themselves.
  // Otherwise height is left out.
  if (!HasTarget()) return std::numeric_limits<float>::max();
  const Vec3 way = target()->Position() - Position();
  return glm::length(Vec2(way.x, way.z));
}

// These calls only note the choice, and the latest one stands; no skill is fired here.
void RobotActor::AttackSkillOne() { currentSkillType = RobotSkill::Weapon; }
void RobotActor::AttackSkillTwo() { currentSkillType = RobotSkill::Grenade; }
void RobotActor::AttackSkillThree() { currentSkillType = RobotSkill::Active; }
void RobotActor::AttackSkillAim() { skillCurrentAim = SkillAim::Aim; }
void RobotActor::AttackSkillRandom() { skillCurrentAim = SkillAim::Random; }
