/*
 * Turns a held button into barrels that spin up, bursts of bullets and a run-down. Presses,
 * releases and the burst loop only make messages; DoAction carries them out by their state, so a
 * start, a burst and an end each have one way in. `barrels` says which phase it is, while `spin`
 * is the speed and outlasts a press. The spin-up and the bursts belong to `firing`, which Stop
 * closes, and the run-down belongs to `bound`, so it survives that.
 */
#include "fight/skills/GatlingSkill.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "figures/EquipsController.h"
#include "figures/HairController.h"

static const BaseSkill::Is<GatlingSkill> registered("GatlingSkill");
static const BaseSkill::Is<GatlingGunSkill> registeredOther("GatlingGunSkill");

constexpr int BulletsInBurst = 4;

void GatlingSkill::RemoveAction() {
  // Stop goes through pcm, so it is left out when there is none.
  if (pcm) Stop();
  BaseSkill::RemoveAction();
}

void GatlingSkill::Cut() {
  BaseSkill::Cut();
  End();
}

void GatlingSkill::UserSkillStart() { Press({}); }
void GatlingSkill::UserSkillStart(Vec3 target) { Press(target); }
void GatlingSkill::UserSkillEnd() { End(); }

void GatlingSkill::PlayerDie(int) {
  Stop();
  // In no time at all: speed left over would shorten the next spin-up.
  Turn(bound, 0, 0);
  if (const Ref<CrosshairController> ring = Ring()) ring->GatlingDieCrossHair();
  pcm->SetMsgState(MsgLocation::攻击状态, 0);
}

void GatlingSkill::Press(std::optional<Vec3> target) {
  // Stored before the checks, so that a robot that presses again while the barrels turn still
  // moves its aim.
  this->target = target;
  if (barrels != Barrels::Still || !IsCanDoSkill() || !IsEnoughInk(true)) return;
  ChangeToPerson();
  DoAction(Message(SkillState::开始));
}

void GatlingSkill::End() {
  // Several paths may end the same burst. Stop makes the barrels Still, so a second call finds
  // nothing to do and no second end message goes out.
  if (barrels != Barrels::Still) DoAction(Message(SkillState::结束));
}

void GatlingSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  // Must come first: it fills in the EndPos that BulletFire reads.
  Tell(message);
  if (message->CSkillState == SkillState::开始) SpinUp();
  if (message->CSkillState == SkillState::持续) BulletFire(message);
  if (message->CSkillState == SkillState::结束) {
    Stop();
    RunDown();
  }
  BaseSkill::DoAction(message);
}

void GatlingSkill::RunDown() {
  // With a CXuliTime of 2 they stand still after 1 second. A press before that goes on from the
  // speed they still have.
  Turn(bound, 0, Data.CXuliTime / 2);
  if (const Ref<CrosshairController> ring = Ring()) ring->GatlingEndXuliCrossHair(Data.CXuliTime, {});
}

void GatlingSkill::Tell(const std::shared_ptr<SkillMessage>& message) {
  if (!pcm->PlayerInfo->RunsHere()) return;
  Data.SetProperty(*pcm);
  if (message->CSkillState != SkillState::结束) message->EndPos = Aim();
  // Scattered once for the whole burst, and before the message is queued, so the sent aim already
  // holds it.
  if (message->CSkillState == SkillState::持续)
    message->EndPos += Vec3(Random::Range(-0.5f, 0.5f), Random::Range(0.1f, 0.8f), Random::Range(-0.5f, 0.5f));
  AddTempToSend(message);
}

// Of the own fighter: shows how fast the barrels turn.
Ref<CrosshairController> GatlingSkill::Ring() const {
  return pcm->PlayerInfo->IsMain() ? CrosshairController::Instance : nullptr;
}

bool GatlingSkill::IsFire() const { return barrels == Barrels::Firing; }

// A robot turns with its target, and looks up or down at the one that it chose.
Vec3 GatlingSkill::Aim() const {
  if (!target) return pcm->GetNormalAttackPoint(Data);
  if (*target == StraightDown) return WithinReach(*target);
  const Vec3 way = *target - pcm->Position();
  // For a target 3 and 4 away on the ground axes and 2 higher, this is 5 ahead and 2 up. The shot
  // leaves where the fighter faces, so one that hasn't turned yet misses.
  return pcm->Position() + pcm->Object().ForwardAxis() * glm::length(Vec2(way.x, way.z)) + Up * way.y;
}

bool GatlingSkill::MayFire() const {
  return IsCanDoSkill() && pcm->PlayerInfo->Form() == SelfMode::人形 &&
         !pcm->AnimatorController->IsInterruptGatlingGun();
}

// Barrels

void GatlingSkill::SpinUp() {
  barrels = Barrels::SpinningUp;
  spill.Begin();
  pcm->AnimatorController->SetGatingXuliFire(true);
  pcm->EquipController->GatlingXuli(true);
  xuliStartEff = pcm->playerCharatorController->ShowOnWeapon("GatlingXuliStart", {0, -0.088f, 0});
  // Elsewhere only the look of it is needed. The tween below starts the bursts, and they are
  // decided where the fighter runs.
  if (!pcm->PlayerInfo->RunsHere()) return;
  if (const Ref<CrosshairController> ring = Ring()) ring->GatingBeginXuliCrossHair(Data.CXuliTime, {});
  if (SlowsView() && pcm->PlayerInfo->IsMain() && FightBaseUI::BInstance) FightBaseUI::BInstance->SetGatlingFireXYSec();
  // Only the missing part takes time: at a spin of 0.4 and a CXuliTime of 2 it is 1.2 seconds.
  // This holds because Turn is linear.
  Turn(firing, 1, (1 - spin) * Data.CXuliTime).OnStep([this] { AimWhileSpinning(); }).Then([this] { FullSpeed(); });
}

Tween GatlingSkill::Turn(const Tracked& owner, float to, float seconds) {
  const auto get = [this] { return spin; };
  const auto set = [this](float speed) { spin = speed; };
  return Tween::Value(owner, to, seconds, get, set, &spin).Ease(Linear);
}

void GatlingSkill::AimWhileSpinning() {
  // Checked at each step, so losing the human form or being interrupted ends the charge before a
  // bullet is fired.
  if (!MayFire()) return End();
  const Vec3 aim = pcm->TempData.shot->EndPos = Aim();
  pcm->AnimatorController->animationEventController->BeginIKRotation(aim - pcm->playerCharatorController->shootGunPos);
}

void GatlingSkill::Stop() {
  firing.Close();
  for (const Ref<SceneObject>& effect : {xuliStartEff, xuliEffect})
    if (effect) effect->SetActive(false);
  xuliStartEff = xuliEffect = nullptr;
  // The effects and the scope are cleared in any case, but the animations are only reset if the
  // barrels were turning.
  if (std::exchange(barrels, Barrels::Still) == Barrels::Still) return;
  pcm->AnimatorController->SetFire(false);
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetJTLFire(false);
  pcm->AnimatorController->SetGatingXuliFire(false);
  pcm->EquipController->GatlingXuli(false);
  if (pcm->PlayerInfo->IsMain() && FightBaseUI::BInstance) FightBaseUI::BInstance->GetXYSec();
}

// Bursts

Routine GatlingSkill::StartFire() {
  for (double next = Time::Now(); MayFire() && HasInk(); co_await Seconds(next - Time::Now())) {
    DoAction(Message(SkillState::持续));
    // A frame that comes late doesn't put off all that follow.
    const double burst = BulletsInBurst * Data.CSkillCDTime * pcm->PlayerInfo->property.GetFireSpeed();
    // With bursts of 0.4 seconds, one due at 10.0 that comes at 10.05 is followed by one at 10.4.
    // After a stall until 11 the next is due at once, but the missed ones aren't made up for.
    next = std::max(next + burst, Time::Now());
  }
  End();
}

void GatlingSkill::BulletFire(const std::shared_ptr<SkillMessage>& message) {
  // Only the first burst changes the pose from charging to firing.
  if (!IsFire()) {
    barrels = Barrels::Firing;
    PlayerCharatorController& weapon = *pcm->playerCharatorController;
    // GatlingGunSkill may have lit it in FullSpeed already. A second one would replace the
    // reference, and Stop could no longer hide the first.
    if (!xuliEffect) xuliEffect = weapon.XuliFullEff(pcm->PlayerInfo->SelfTrueColor());
    weapon.ShowOnWeapon("GatlingXuliFire", {0, -0.1f, -1.22f});
    if (const Ref<SceneObject> drops = std::exchange(xuliStartEff, nullptr)) drops->SetActive(false);
    pcm->AnimatorController->SetFire(true);
    if (const Ref<HairController> hair = pcm->mHairController()) hair->SetJTLFire(true);
    pcm->AnimatorController->SetGatingXuliFire(false);
    pcm->EquipController->GatlingXuli(false);
  }
  StartRoutine(firing, OneTimeFire(*message));
  spill.FireWithInkLeakage(*pcm, *message, Data, 2, LuodianDistance);
}

// Takes the message by value, because the routine goes on over several frames and moves the aim of
// its own copy.
Routine GatlingSkill::OneTimeFire(SkillMessage message) {
  const Vec3 drift(0.1f, 0.1f, 0);
  for (int bullet = 0; bullet < BulletsInBurst; ++bullet) {
    if (!MayFire()) {
      // End closes the scope that this routine runs in, so nothing may follow it.
      End();
      co_return;
    }
    Pay();
    // It adds up: the four bullets land 0.1, 0.2, 0.3 and 0.4 off to the side and up. Each shot
    // gets a message of its own, or later drift would move those already fired.
    message.EndPos += drift;
    pcm->playerCharatorController->FireWithInstructions(std::make_shared<SkillMessage>(message), Data, *this);
    pcm->AnimatorController->animationEventController->BeginRecoilForce(message.EndPos -
                                                                        pcm->playerCharatorController->shootGunPos);
    co_await Seconds(Data.CSkillCDTime);
  }
}

// The other kind

void GatlingGunSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  GatlingSkill::DoAction(message);
  // SpinUp starts no tween for a fighter that runs elsewhere, so a plain timer brings on the
  // full-speed effect.
  if (message->CSkillState == SkillState::开始 && !pcm->PlayerInfo->RunsHere())
    After(firing, Data.CXuliTime, [this] { FullSpeed(); });
}

void GatlingGunSkill::RunDown() {
  if (const Ref<CrosshairController> ring = Ring()) ring->KillGatlingTween();
}

void GatlingGunSkill::FullSpeed() {
  xuliEffect = pcm->playerCharatorController->XuliFullEff(pcm->PlayerInfo->SelfTrueColor());
}

void GatlingGunSkill::UserSkillEnd() {
  // The run-down is what ends the fire, so letting go again changes nothing.
  if (IsFire()) return;
  if (!IsCanGatlingFire()) return End();
  StartRoutine(firing, StartFire());
  if (const Ref<CrosshairController> ring = Ring()) ring->GatlingEndXuliCrossHair(Data.CXuliTime, {});
  // This tween is the clock of the burst: with a CXuliTime of 2, spin falls from 1 to 0 in 1
  // second and then the fire ends.
  Turn(firing, 0, Data.CXuliTime / 2).Then([this] { End(); });
}

// The price is that of twice the time to full speed. What he can't pay costs nothing.
void GatlingGunSkill::Pay() {
  PlayerInfo& info = *pcm->PlayerInfo;
  // With a CostNum of 10, 0.1 seconds a bullet, a fire speed of 1 and a CXuliTime of 2, a bullet
  // is 0.25, so the 40 bullets of 4 seconds come to 10. The floor of 0.1 keeps a zero time from
  // dividing by zero.
  const float bullet =
      Data.CostNum * Data.CSkillCDTime * info.property.GetFireSpeed() / (2 * std::max(Data.CXuliTime, 0.1f));
  if (info.RunsHere() && bullet <= info.Ink.Cur) info.Ink.Add(-bullet * info.property.GetInkCostPre());
}
