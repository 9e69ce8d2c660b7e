// The bubble dash: a bubble takes its fighter in, rushes straight ahead along the ground and bursts at the end.
#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/BaseHarmController.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/QXFight.h"
#include "fight/skills/BaseSkill.h"
#include "ui/EffectRecoveryManager.h"

namespace {

// A press runs through GetIn to DoAction, which shows the bubble and starts Ride, and Ride ends in
// Cut. While bubble is set, a dash is under way. The running client decides where it goes; the
// others replay the two ends from the message.
class PaoPaoTujinSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void UserSkillStart() override;
  void UserSkillStart(Vec3) override { UserSkillStart(); }
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;
  void Cut() override;

 private:
  Routine GetIn();
  Vec3 WayAhead() const;
  Routine Ride(Vec3 from, Vec3 to);
  bool Meets() const;
  Ref<SceneObject> bubble;
  double LastActTime = -1e9;
};

const BaseSkill::Is<PaoPaoTujinSkill> registered("PaoPaoTujinSkill");

void PaoPaoTujinSkill::UserSkillStart() {
  // LastActTime starts far in the past, so the first press isn't held back. The cost is looked at
  // last, so a press that comes too early never gets to it.
  if (Time::Now() - LastActTime < Data.CDTime || !IsCanDoSkill() || !IsEnoughCostInk()) return;
  pcm->CutSkills();
  pcm->PlayerInfo->locks.Add(hold);
  StartRoutine(hold, GetIn());
}

Routine PaoPaoTujinSkill::GetIn() {
  constexpr double TakesForm = 0.4;
  if (ChangeToPerson()) co_await Seconds(TakesForm);
  // The cooldown counts from here and not from the press: the 0.4 seconds of taking form don't
  // shorten it, and a skill cut before this point starts none.
  LastActTime = Time::Now();
  DoAction(Message(SkillState::开始));
}

void PaoPaoTujinSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  using Effects = EffectRecoveryManager;
  if (message->CSkillState != SkillState::开始) return;
  Data.SetProperty(*pcm);
  if (pcm->PlayerInfo->RunsHere()) {
    // These must be filled in before the message is handed on, since the other clients take the
    // ends of their ride from it.
    message->StartPos = pcm->Position();
    message->EndPos = WayAhead();
    message->PlayerDirction = EulerAngles(pcm->Object().Rotation());
    pcm->AddSkillMsgToCache(message);
  }
  // Clients that merely receive the message never went through UserSkillStart, so the lock is
  // taken here too.
  pcm->PlayerInfo->locks.Add(hold);
  pcm->PlayerInfo->IsPaoPaoTujin = true;
  pcm->appendObjectController->PersonObject->SetActive(false);
  bubble = Effects::ShowOn(pcm->Object(),
                           Effects::GetEffectGameObject(Data.SkillEffect2, pcm->PlayerInfo->SelfTrueColor()), Up);
  StartRoutine(hold, Ride(message->StartPos, message->EndPos));
  BaseSkill::DoAction(message);
}

// Up to the first wall.
Vec3 PaoPaoTujinSkill::WayAhead() const {
  constexpr float Before = 0.5f;
  const Vec3 ahead = pcm->Object().ForwardAxis();
  const int othersBase =
      pcm->PlayerInfo->IsMainPlayerFriendly ? SettingUtil::enemyBaseObjectLayer : SettingUtil::friendlyBaseObjectLayer;
  const Hit wall = Physics::Ray(
      pcm->Position() + Up, ahead, Data.AttackDistance,
      MaskOf(SettingUtil::floorObjectLayer, SettingUtil::taiziLayer, SettingUtil::skyCollider, othersBase));
  // A wall at 3 metres ends the dash at 2.5. One at 0.3 would give -0.2, which the max turns into
  // 0, so he never goes backwards.
  return pcm->Position() + ahead * (wall ? std::max(0.0f, wall.distance - Before) : Data.AttackDistance);
}

// Other clients see by his frames where he is.
Routine PaoPaoTujinSkill::Ride(Vec3 from, Vec3 to) {
  constexpr float Climbs = 3, Deepest = 400;
  constexpr LayerMask Ground = SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer;
  // 10 metres at a FlySpeed of 20 take 0.5 seconds. The floor of 0.1 keeps a speed of zero from
  // dividing by zero.
  const float seconds = glm::distance(from, to) / std::max(Data.FlySpeed, 0.1f);
  for (float time = 0; time < seconds && !Meets(); time += Time::Delta()) {
    const Vec3 place = Lerp(from, to, time / seconds);
    // The ray starts 3 metres up, so that it also finds ground that has risen above the straight
    // line. Over a gap without ground he stays on the line.
    const Hit ground = Physics::Ray(place + Up * Climbs, -Up, Deepest, Ground);
    if (pcm->PlayerInfo->RunsHere()) pcm->mCharactrerController->Teleport(ground ? ground.point : place);
    co_await NextFrame();
  }
  Cut();
}

// Opponents, boxes: whatever isn't floor ends it.
bool PaoPaoTujinSkill::Meets() const {
  constexpr float Radius = 0.7f;
  // The ball's centre is one radius ahead, so it reaches from his own axis to 1.4 metres before
  // him.
  const Vec3 ahead = pcm->Position() + Up + pcm->Object().ForwardAxis() * Radius;
  return std::ranges::any_of(
      Physics::OverlapSphere(ahead, Radius, QXFight::willRayHarmLayerExt(*pcm->PlayerInfo)),
      [this](const Ref<Collider>& met) { return met && !BaseHarmController::CheckHurtSelf(*met, pcm); });
}

void PaoPaoTujinSkill::Cut() {
  using Effects = EffectRecoveryManager;
  // Taking the bubble out first makes the burst happen once: a second Cut finds nothing here and
  // goes straight to the base.
  if (const Ref<SceneObject> burst = std::exchange(bubble, nullptr)) {
    burst->Get<RecoveryTime>()->WaitForRecoveryWithTime();
    Effects::ShowAt(pcm->Position() + Up,
                    Effects::GetEffectGameObject(Data.SkillEffect3, pcm->PlayerInfo->SelfTrueColor()));
    pcm->PlayerInfo->IsPaoPaoTujin = false;
    // The body comes back only if he is a person by now; in another form it stays hidden.
    pcm->appendObjectController->PersonObject->SetActive(pcm->PlayerInfo->Form() == SelfMode::人形);
  }
  BaseSkill::Cut();
}

}  // namespace
