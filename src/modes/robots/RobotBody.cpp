/*
 * Turns the decisions of a brain into movement, form and meters of its fighter. OnCreated has to
 * find the fighter first, since the other methods reach everything through it. TakeAgent must come
 * before SetNavAgentSpeed, which needs the agent, while stopping and enabling also work without
 * one. Walking and standing both write one stick vector to the animator, the RPC manager and the
 * player's data, so these three stay in step.
 */
#include "modes/robots/RobotBody.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/BaseSkill.h"

void RobotBody::OnCreated() { pcm = Get<PlayerControllerManager>(); }

PlayerInfo& RobotBody::Info() const { return *pcm->PlayerInfo; }

bool RobotBody::IsMine() const { return Info().IsOwnerRobot() && !GameCache::RoomInfo->isWatchBattleStyle; }

bool RobotBody::MayAct() const {
  const PlayerInfo& info = Info();
  // Somebody 倒地 isn't dead by IsDie, so that state is asked for separately.
  return !isGameOver && IsMine() && ScenesManager::IsGameRun() && !info.Hp->IsDie() &&
         info.ORoomUserInfo->HpDieState != DieState::倒地;
}

void RobotBody::OnChangeOwnerOfRobot() {
  pcm->ReMoveComponentUpdate();
  pcm->AnimatorController->ResetOfAllWeapon();
}

void RobotBody::PlayerDie() { DisableNavAgent(); }

void RobotBody::DisableNavAgent() {
  // Stop before disabling: StopNavAgent does nothing to a disabled agent, and the old path and
  // stick would stay.
  StopNavAgent();
  EnableNavMeshAgent(false);
}

void RobotBody::EnableNavMeshAgent(bool isEnable) {
  if (navAgent) navAgent->SetEnabled(isEnable);
}

void RobotBody::RobotGameOver() {
  isGameOver = true;
  StopNavAgent();
  EndSkills();
}

void RobotBody::RefillMeters(float deltaTime) {
  PlayerInfo& info = Info();
  info.Ink.Add(info.InkValueSpeed * deltaTime);
  const std::shared_ptr<BaseSkill> grenade = pcm->grenadeSkill;
  // CostNum is the number of seconds for a full meter: at 10, half a second adds 0.05. A cost of 0
  // would divide by zero.
  if (grenade && grenade->Data.CostNum > 0)
    info.BombFillAmount = std::min(1.0f, info.BombFillAmount + deltaTime / grenade->Data.CostNum);
  pcm->UpdateEnergy(deltaTime);
}

void RobotBody::SetNavAgentSpeed() {
  // As if a stick were pushed that way.
  const Vec3 way = Normalise(navAgent->Velocity() * Vec3(1, 0, 1));
  const SceneObject& body = Object();
  // The stick is relative to the body: moving to its right gives (1, 0). Without a velocity it
  // counts as pushed forward.
  const Vec2 stick =
      way == Vec3(0) ? Vec2(0, 1) : Vec2(glm::dot(way, body.RightAxis()), glm::dot(way, body.ForwardAxis()));
  pcm->AnimatorController->SetSpeed(stick);
  pcm->rpcPlayerManager->SetVec(stick);
  Info().moveVec = stick;
  // This also brings back the speed that StopNavAgent set to 0.
  navAgent->speed = Info().MoveSpeed;
}

void RobotBody::StopNavAgent() {
  if (!navAgent || !navAgent->Enabled()) return;
  navAgent->speed = 0;
  navAgent->ClearPath();
  pcm->AnimatorController->SetSpeed(Vec2(0));
  pcm->rpcPlayerManager->SetVec(Vec2(0));
  Info().moveVec = Vec2(0);
}

bool RobotBody::HeldAsFish() const {
  return pcm->playerBuffController &&
         pcm->playerBuffController->limitChangeMode == LimitChangeMode::LimitChangeCuttleFish;
}

void RobotBody::ChangeTo(SelfMode form) {
  // The message names no form, so it may only be sent when the form really has to change.
  if (Info().Form() != form && !(form == SelfMode::人形 && HeldAsFish())) pcm->AddChangeModeMsgToCache();
}

void RobotBody::EndSkills() {
  for (const auto& skill : {pcm->grenadeSkill, pcm->activeSkill, pcm->attackSkill})
    if (skill) skill->UserSkillEnd();
}

// Areas 4 and 5 belong to one side alone.
void RobotBody::TakeAgent() {
  constexpr AreaMask GroupOne = 1 << 0 | 1 << 4, GroupTwo = 1 << 0 | 1 << 5;
  navAgent = Object().GetOrAdd<NavAgent>();
  navAgent->mask = Info().Group == 1 ? GroupOne : GroupTwo;
  constexpr int Most = 12;
  // A second call must not collect the points twice. Numbers that a map lacks are skipped.
  route.clear();
  for (int i = 1; i <= Most; ++i)
    if (const auto point = SceneObject::FindActive(Format("xiaozhenbeizhandaohangdian{}", i)))
      route.push_back(point->Position());
}

std::optional<Vec3> RobotBody::GetNearestPointFromList(Vec3 goal) const {
  constexpr float On = 8, About = 1.7f;
  const Vec3 here = Position();
  const auto far = [&](const Vec3& point) { return glm::distance(point, here); };
  std::vector<Vec3> next;
  // A point must save more than 8: from 40 away it has to lie less than 32 from the goal.
  for (const Vec3& point : route)
    if (glm::distance(point, goal) + On < glm::distance(here, goal)) next.push_back(point);
  if (next.empty()) return {};
  const float nearest = far(*std::ranges::min_element(next, {}, far));
  // With the nearest at 10, points up to 17 stay. The nearest itself always does, so the list
  // can't become empty here.
  std::erase_if(next, [&](const Vec3& point) { return far(point) > nearest * About; });
  // In a side street it mostly keeps to it. Maps have their middle at 0.
  constexpr float Beside = 8;
  // The y of this cross product is the sideways distance from the line through 0 and the goal: for
  // a goal at (0, 0, 50), a place at (12, 0, 20) is 12 aside.
  const auto aside = [&](const Vec3& way) { return std::abs(glm::cross(Normalise(goal), way).y); };
  if (aside(here) > Beside && Random::Range(0, 2))
    return *std::ranges::min_element(next, {}, [&](const Vec3& point) { return aside(point - here); });
  return next[static_cast<size_t>(Random::Range(0, static_cast<int>(next.size())))];
}
