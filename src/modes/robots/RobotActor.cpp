#include "modes/robots/RobotActor.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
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
constexpr Family Families[] = {{TbItemSubType2::机枪, ""},
                               {TbItemSubType2::狙击枪, "_xuli"},
                               {TbItemSubType2::刷子, "_brush"},
                               {TbItemSubType2::泡泡枪, "_paopao"}};

}  // namespace

PlayerInfo& RobotActor::Info() const { return *pcm->PlayerInfo; }

bool RobotActor::IsMine() const { return Info().IsOwnerRobot() && !GameCache::RoomInfo->isWatchBattleStyle; }

bool RobotActor::MayAct() const {
  const PlayerInfo& info = Info();
  return IsMine() && ScenesManager::IsRunning() && !info.Hp->IsDie() &&
         info.ORoomUserInfo->HpDieState != DieState::倒地;
}

bool RobotActor::IsBrush() const {
  return RobotArmsWeaponType == TbItemSubType2::刷子 || RobotArmsWeaponType == TbItemSubType2::毛笔;
}

// Set-up

void RobotActor::OnCreated() { pcm = Get<PlayerControllerManager>(); }

void RobotActor::OnInit(bool isEasyRobot) {
  pcm->appendObjectController->cuttlefishObject->SetLocalPosition(Vec3(0));
  if (!IsMine()) return pcm->mCharactrerController->SetEnabled(false);
  const PlayerInfo& info = Info();
  if (pcm->attackSkill) attackRange = pcm->attackSkill->Data.AttackDistance;
  if (info.PWeapon) RobotArmsWeaponType = static_cast<TbItemSubType2>(info.PWeapon->Subtype2);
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
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->PlayerInfo->Group != Info().Group) possibleTargets.push_back(fighter);
  if (finalPos == Vec3(0) && !possibleTargets.empty()) finalPos = possibleTargets[0]->Position();
  targetDirction = Normalise(finalPos - Position());
  if (IsMine()) {
    constexpr AreaMask GroupOne = 1 << 0 | 1 << 4, GroupTwo = 1 << 0 | 1 << 5;
    navAgent = Object().GetOrAdd<NavAgent>();
    navAgent->mask = Info().Group == 1 ? GroupOne : GroupTwo;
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

void RobotActor::OnChangeOwnerOfRobot() {
  pcm->ReMoveComponentUpdate();
  pcm->AnimatorController->ResetOfAllWeapon();
}

void RobotActor::SetEasyPre(float factor) {
  easyPre = factor;
  alertDistance = AlertDistance * factor;
}

// Each tick

void RobotActor::OnFrame() {
  if (!clock.Due()) return;
  const double now = Time::Now();
  tick = std::min(0.1f, static_cast<float>(now - std::exchange(lastTick, now)));
  if (!MayAct()) return;
  navAgent->turningSpeed = TurningSpeed;
  CrossLink();
  agent.Tick();
  RefillMeters();
}

void RobotActor::RefillMeters() {
  PlayerInfo& info = Info();
  info.Ink.Add(info.InkValueSpeed * tick);
  const std::shared_ptr<BaseSkill> grenade = pcm->grenadeSkill, active = pcm->activeSkill;
  if (grenade && grenade->Data.CostNum > 0)
    info.BombFillAmount = std::min(1.0f, info.BombFillAmount + tick / grenade->Data.CostNum);
  const bool lasts = active && static_cast<SkillCostType>(active->Data.CostType) == SkillCostType::能量倒计时;
  if (!lasts || !IsActiveSkillTime) return info.Energy.Add(info.EnergySpeed * tick);
  info.Energy.Add(-active->Data.CostNum * tick);
  if (info.Energy.Cur > 0) return;
  IsActiveSkillTime = false;
  if (grenade) grenade->Data.CostType = grenade->Data.OriginSkillCostType;
}

// Its life

void RobotActor::PlayerDie() {
  StopNavAgent();
  EnableNavMeshAgent(false);
}

void RobotActor::ResetOfDie() {
  StopNavAgent();
  EnableNavMeshAgent(false);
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
  navAgent->ClearPath();
  LoadTree();
}

void RobotActor::EnableNavMeshAgent(bool isEnable) {
  if (navAgent) navAgent->SetEnabled(isEnable);
}

void RobotActor::DisableBehaviorTree() {
  EnableNavMeshAgent(false);
  pcm->mCharactrerController->SetEnabled(true);
  SetEnabled(false);
}

void RobotActor::RobotGameOver() {
  StopNavAgent();
  EndSkills();
}

// Opponents

// The first one in sight keeps its attention, not the nearest.
void RobotActor::FindNearestArmyTarget() {
  target = nullptr;
  targetIndex = -1;
  if (IsInkStatic()) return;
  for (size_t i = 0; i < possibleTargets.size(); ++i) {
    const Ref<PlayerControllerManager>& other = possibleTargets[i];
    if (!other || other->PlayerInfo->Hp->IsDie() || other->PlayerInfo->IsInvincible ||
        glm::distance(other->Position(), Position()) >= alertDistance)
      continue;
    target = other;
    targetIndex = static_cast<int>(i);
    return;
  }
}

void RobotActor::ReFindTarget() {
  constexpr float Pause = 0.3f;
  if (reFindTargetCDTime == 0) FindNearestArmyTarget();
  reFindTargetCDTime += tick;
  if (reFindTargetCDTime >= Pause) reFindTargetCDTime = 0;
}

bool RobotActor::GetIsSameWithLast() { return std::exchange(lastTargetIndex, targetIndex) == targetIndex; }

float RobotActor::GetDistanceToTarget() const {
  if (!HasTarget()) return std::numeric_limits<float>::max();
  const Vec3 way = target->Position() - Position();
  return glm::length(Vec2(way.x, way.z));
}

void RobotActor::GetXuliDazhaoTarget() {
  for (const Ref<PlayerControllerManager>& other : possibleTargets)
    if (other && !other->PlayerInfo->Hp->IsDie() && !other->PlayerInfo->IsInvincible) target = other;
  if (!target && !possibleTargets.empty()) target = possibleTargets[0];
}
