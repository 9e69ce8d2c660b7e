/*
 * Ties a robot's fighter to a behaviour tree and to the navigation agent that walks it.
 * ChangeExternBehavior chooses the tree, InitAndBegin sorts the other fighters into friends and
 * opponents, takes the agent and starts the runner, and from then on the tree's tasks steer
 * through the methods at the end. Death stops the runner and revival starts it again, with the
 * lists and places from InitAndBegin still in use. Only the client that owns the robot gets that
 * far; elsewhere it just loses its own character controller.
 */
#include "modes/robots/BehaviorTree.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/behaviour/tasks.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/model/AppendObjectController.h"
#include "modes/robots/CoordinateCalculation.h"

static const RegisterComponent<BehaviorTree> registered;

// Told by the fight

void BehaviorTree::ChangeExternBehavior(const std::string& name) {
  runner = Object().GetOrAdd<TreeRunner>();
  runner->restartsWhenComplete = true;
  const auto tree = GameCache::externalBehavior.find(name);
  runner->SetTree(tree == GameCache::externalBehavior.end() ? nullptr : tree->second);
  // Before the fight runs the tree is only chosen, and InitAndBegin starts it; in a running fight
  // nobody would, so it starts here.
  if (IsMine() && ScenesManager::IsGameRun()) runner->StartTree();
}

void BehaviorTree::OnCreated() {
  RobotBody::OnCreated();
  // Kept apart from the object's name, since that is rewritten later; built from this, "Bot" at
  // level 3 becomes "Bot(L3)" however often it is renamed.
  defaultName = Name();
}

void BehaviorTree::ChangeToDefaultName() {
  Object().SetName(Format("{}(L{})", defaultName, robotAttenPara.robotLevel));
}

void BehaviorTree::OnInit() {
  pcm->appendObjectController->cuttlefishObject->SetLocalPosition(Vec3(0));
  // Must come before the renaming, which prints the level found here.
  robotAttenPara = AICache::LevelOf(Info().robotLevel);
  ChangeToDefaultName();
  if (IsMine())
    Object().SetName("Self-" + Name());
  else
    pcm->mCharactrerController->SetEnabled(false);
}

void BehaviorTree::InitAndBegin() {
  // Emptied first, so that a second start doesn't list anybody twice.
  dicFriends.clear();
  dicEnemys.clear();
  selfFuhuodian = pcm->rpcPlayerManager->Getfuhuodian();
  for (const auto& [id, other] : GameCache::playerDic) {
    if (!other || other == pcm) continue;
    const bool mate = other->PlayerInfo->Group == Info().Group;
    (mate ? dicFriends : dicEnemys).push_back(other);
    // Each opponent overwrites the one before; without any, the old place stays.
    if (!mate) enemyFuhuodian = other->rpcPlayerManager->Getfuhuodian();
  }
  pcm->mCharactrerController->SetEnabled(false);  // the agent moves it
  if (!IsMine()) return;
  TakeAgent();
  if (GameCache::RoomInfo->IsDaLuanDouMode()) navAgent->mask = 1 << 0 | 1 << 9;  // no side has ground of its own
  navAgent->avoidsOthers = true;
  EnableNavMeshAgent(true);
  SetEnabled(true);
  if (runner) runner->StartTree();
}

void BehaviorTree::StopBehaviorTree() {
  if (runner) runner->StopTree();
}

void BehaviorTree::PlayerDie() {
  StopBehaviorTree();
  // Aim() reads this, so a dead robot has nobody to aim at.
  attacked = nullptr;
  RobotBody::PlayerDie();
}

void BehaviorTree::ResetOfDie() { PlayerDie(); }

void BehaviorTree::ResetOfRelive() {
  if (isGameOver || !IsMine()) return;
  EnableNavMeshAgent(true);
  if (runner) runner->StartTree();
}

void BehaviorTree::DisableBehaviorTree() {
  PlayerDie();
  ChangeToDefaultName();
  // Gives back what InitAndBegin took, so that the fighter can be moved without the agent.
  pcm->mCharactrerController->SetEnabled(true);
  SetEnabled(false);
}

void BehaviorTree::RemoveBehaviorTree() {
  StopBehaviorTree();
  RobotBody::RemoveBehaviorTree();
}

void BehaviorTree::RobotGameOver() {
  PlayerDie();
  RobotBody::RobotGameOver();
}

void BehaviorTree::OnFrame() {
  const double now = Time::Now();
  // The time of the last frame moves on even while it may not act, so that pause is never refilled
  // afterwards. The first frame counts from 0 and would be huge: at 12.5 seconds it still yields
  // only 0.1.
  const float seconds = std::min(0.1f, static_cast<float>(now - std::exchange(lastFrame, now)));
  if (MayAct()) RefillMeters(seconds);
}

std::optional<Vec3> BehaviorTree::Aim() const {
  if (!attacked) return {};
  return attacked->Position();
}

// What the tasks use

void BehaviorTree::SetNavAgentSpeed() {
  constexpr float Acceleration = 10;  // metres a second, each second
  navAgent->SetEnabled(true);
  navAgent->acceleration = Acceleration;
  navAgent->turningSpeed = AICache::patrolAngularSpeed;
  SetNavAgentSpeedOnly();
}

void BehaviorTree::SetNavAgentSpeedOnly() {
  constexpr float Pace = 0.85f;  // of a fighter's
  RobotBody::SetNavAgentSpeed();
  // Multiplies what the base call has just left there; without that call, two ticks would make it
  // 0.85 * 0.85, about 0.72.
  navAgent->speed *= Pace;
}

void BehaviorTree::StopNavAgent() { RobotBody::StopNavAgent(); }

void BehaviorTree::SetNavAgentDestination(std::optional<Vec3> point) {
  if (point && navAgent && navAgent->Enabled()) navAgent->SetDestination(*point);
}

// Takes the square: 9 means nearer than 3 metres. Without a working agent it has never arrived.
bool BehaviorTree::isArrived(float sqrDistance) const {
  if (!navAgent || !navAgent->Enabled()) return false;
  return CoordinateCalculation::isBetweenDistance(navAgent->Destination(), Position(), sqrDistance);
}

bool BehaviorTree::CalculatePath(Vec3 from, Vec3 to) const {
  return navAgent && Nav::Reachable(from, to, navAgent->mask);
}

void BehaviorTree::ChangeMode(SelfMode form) {
  // Who has no buff controller counts as free to change.
  const Ref<PlayerBuffController> buffs = pcm->playerBuffController;
  if (!buffs || !buffs->isStopMove()) ChangeTo(form);
}

bool BehaviorTree::IsFair(const PlayerControllerManager& other) {
  return !other.PlayerInfo->Hp->IsDie() && !other.PlayerInfo->IsInvincible;
}
