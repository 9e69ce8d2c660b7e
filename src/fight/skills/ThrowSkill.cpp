/*
 * Plays a throw in two steps: a start message swings the arm, and a release message creates the
 * bomb. What is to leave the hand waits in inHand, and LetGo empties it, called by the move's
 * event or by a cut. Where the fighter runs, the release is made at that moment and sent on;
 * elsewhere it arrives as a message and enters DoAction. throwCollider keeps the last bomb for the
 * messages that steer or end it.
 */
#include "fight/skills/ThrowSkill.h"

#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/IMode.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/FlingSkill.h"
#include "figures/EquipsController.h"

static const BaseSkill::Is<ThrowSkill> registered("ThrowSkill");

void ThrowSkill::RemoveAction() {
  // Emptied first, so a move that is still running throws nothing for a skill that was taken off.
  inHand = nullptr;
  BaseSkill::RemoveAction();
}

void ThrowSkill::Cut() {
  LetGo();
  pcm->EquipController->ShowWeaponObj(true);
  BaseSkill::Cut();
}

bool ThrowSkill::MayThrow() const { return IsCanDoSkill() && Time::Now() - LastThrowTime > 1; }

// The reference alone isn't enough: the bomb must also still belong to this skill.
bool ThrowSkill::IsOut() const { return throwCollider && throwCollider->IsOf(*this); }

void ThrowSkill::UserSkillStart() {
  if (!MayThrow() || !IsEnoughCostInk()) return;
  LastThrowTime = Time::Now();
  ChangeToPerson();
  DoAction(Message(SkillState::开始));
}

// Robots pay when the bomb leaves.
void ThrowSkill::UserSkillStart(Vec3 target) {
  // He becomes a person even when the second since his last throw isn't over, because that is
  // checked afterwards.
  if (!IsCanDoSkill()) return;
  ChangeToPerson();
  if (!MayThrow()) return;
  // Set before the ink is checked, so a robot with too little waits a second, too, before he tries
  // again.
  LastThrowTime = Time::Now();
  if (IsEnoughInk(true)) DoAction(Message(SkillState::开始, target));
}

void ThrowSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  switch (message->CSkillState) {
    case SkillState::开始:
      MainPlayerThrow(message);
      break;
    case SkillState::释放:
      CreateController(message);
      break;
    case SkillState::持续:
    case SkillState::结束:
      // Without a bomb that is out, the step is neither passed on nor acted upon; only the base
      // class still gets it.
      if (!IsOut()) break;
      pcm->AddSkillMsgToCache(message);
      if (message->CSkillState == SkillState::持续)
        throwCollider->DoSkillActOn(*message);
      else
        throwCollider->DoSkillActEnd();
      break;
    default:
      break;
  }
  BaseSkill::DoAction(message);
}

// Other clients only show the move: their bomb comes with the release.
void ThrowSkill::MainPlayerThrow(const std::shared_ptr<SkillMessage>& start) {
  std::optional<Vec3> target;
  // A zero EndPos means that no target was given, and Release then aims by the camera.
  if (start->EndPos != Vec3(0)) target = start->EndPos;
  if (target) pcm->RobotLookAtPos(*target);
  start->SkillPargam = OnTransport();
  pcm->AddSkillMsgToCache(start);
  Data.SetProperty(*pcm);
  Swing(&AnimatorController::ThrowGrenade, [this, start, target] {
    if (pcm->PlayerInfo->RunsHere()) Release(*start, target);
  });
}

void ThrowSkill::Toss(const std::shared_ptr<SkillMessage>& release) {
  Swing(&AnimatorController::ThrowGrenade, [this, release] {
    // Asked when the bomb leaves, since the hand may have moved on or off the car during the move.
    // Nothing is sent from here.
    release->SkillPargam = OnTransport();
    CreateController(release);
  });
}

void ThrowSkill::Swing(const Move& move, std::function<void()> leaves) {
  // A brush takes both hands.
  if (const auto brush = std::dynamic_pointer_cast<FlingSkill>(pcm->attackSkill)) brush->Cut();
  // Otherwise the delayed ShowWeapon of an earlier throw could bring the weapon back in the middle
  // of this one.
  showing.Stop();
  // Must be set before the move starts, since the event finds the bomb here.
  inHand = std::move(leaves);
  pcm->AnimatorController->SetInterruptGatlingGun(true);
  move(*pcm->AnimatorController, [self = Ref(this)] {
    if (self) self->LetGo();
  });
}

void ThrowSkill::LetGo() {
  // Taken out before it is called, so the bomb leaves once, even if a cut comes first and the
  // move's event follows.
  const std::function<void()> leaves = std::exchange(inHand, nullptr);
  pcm->AnimatorController->SetInterruptGatlingGun(false);
  if (leaves && !pcm->PlayerInfo->Hp->IsDie()) leaves();
}

Vec3 ThrowSkill::Aim() const { return pcm->GetBombAttackPoint(Data.AttackDistance); }

void ThrowSkill::Release(const SkillMessage& start, std::optional<Vec3> target) {
  // Only a throw with a target pays here; a player without one paid at the press.
  if (target && !IsEnoughCostInk()) return ShowWeapon();
  // A copy, because the start message was handed on as a shared pointer and has to stay a start.
  const auto release = std::make_shared<SkillMessage>(start);
  release->CSkillState = SkillState::释放;
  release->EndPos = target ? *target : Aim();
  release->SkillPargam = OnTransport();
  // Before sending and creating: SkillMsgIdx becomes the bomb's BaseBombID, here and on the
  // clients that get the message.
  Number(*release);
  pcm->AddSkillMsgToCache(release);
  CreateController(release);
}

void ThrowSkill::CreateController(const std::shared_ptr<SkillMessage>& release) {
  // Comes before the bomb is taken, so the weapon returns even when there is none.
  ShowWeapon();
  throwCollider = TakeBomb(*release);
  if (!throwCollider) return;
  throwCollider->BaseBombID = release->SkillMsgIdx;
  throwCollider->InitWithBombInfo(BulletInfo::GetBulletInfo(*pcm, release, Data, shared_from_this()), pcm->AudioSource);
}

Ref<BaseBombController> ThrowSkill::TakeBomb(SkillMessage& release) {
  release.StartPos = pcm->appendObjectController->BombPosObj->Position();
  return BaseBombController::Take(*pcm, Data);
}

void ThrowSkill::ShowWeapon() {
  showing = pcm->After(0.4, [fighter = pcm] { fighter->EquipController->ShowWeaponObj(true); });
}

float ThrowSkill::OnTransport() const {
  return GrenadeIsOnTransport(pcm->appendObjectController->BombPosObj->Position());
}

float ThrowSkill::GrenadeIsOnTransport(Vec3 point) {
  const Ref<IMode> car = IMode::Instance;
  // The ray starts 2 above the point and is 20 long, so it reaches 18 below it. Without a mode
  // that carries, no ray is cast and the answer is 1.
  const Hit below =
      car && car->Carries() ? Physics::Ray(point + Up * 2.0f, -Up, 20, SettingUtil::LandMindRayLayer) : Hit();
  if (!below) return 1;
  const std::string& name = below.Object().Name();
  return name == "Transport_Tower_2" || name == car->Name() ? 2 : 1;
}
