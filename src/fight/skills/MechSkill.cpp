/*
 * Fires the weapons of a mech. A press that passes its kind's checks goes through Begin, which
 * aims, queues the message and hands it to DoAction; there each kind decides when its bullets
 * leave and from which barrel. `lastShot` sets the pace of presses, while `lastBullet` tells how
 * long the barrels keep following the aim. Delayed bullets and the charging glow wait in
 * `aftermath`.
 */
#include "fight/skills/MechSkill.h"

#include "engine/base/clock.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/XuliSkill.h"
#include "ui/EffectRecoveryManager.h"

static const BaseSkill::Is<MechDepredatorSkill> depredator("MechDepredatorSkill");
static const BaseSkill::Is<MechHeavyRaiderSkill> raider("MechHeavyRaiderSkill");
static const BaseSkill::Is<MechGuardianSkill> guardian("MechGuardianSkill");

constexpr double Lowered = 0.32;  // seconds after the last shots a burst is over

void MechSkill::SetAction(PlayerControllerManager& fighter) {
  BaseSkill::SetAction(fighter);
  // The guardian counts from here until it may charge.
  boundAt = Time::Now();
  fighter.TempData.ResetSkillMSG();
  fighter.OtherUpdate.Add(bound, [this] { Aim(); });
}

bool MechSkill::IsFiring() const { return Time::Now() - lastBullet <= Lowered; }

// While they fire the barrels follow the crosshair, and while they charge so do those that the others see.
void MechSkill::Aim() {
  const Ref<JiJiaControl> mech = pcm->appendObjectController->jijiaControll;
  if (!mech) return;
  constexpr double Record = 0.2;  // seconds; others' records tell more often where they aim
  // The barrels swing back only when nothing has turned them for a while, so a record that still
  // moves them isn't undone between two bullets.
  if (!IsFiring() && Time::Now() - mech->turnedAt > Record) mech->JijiaBone_XuanZhuangReset();
  if (!IsFiring() || !pcm->PlayerInfo->IsMain()) return;
  const Vec3 target = pcm->GetNormalAttackPoint(Data);
  mech->JijiaBone_XuanZhuang(target);
  const std::shared_ptr<SkillMessage> sent = pcm->TempData.shot;
  // The aim of the start message is kept up to date while the barrels follow the crosshair.
  if (sent && sent->CSkillState == SkillState::开始) sent->EndPos = target;
}

bool MechSkill::MayFire() const {
  // With a CDTime of 0.5 and a fire speed of 0.8, shots are 0.4 seconds apart. DoAction of the
  // kind has to stamp `lastShot` for this to work.
  return IsCanDoSkill() && Time::Now() - lastShot >= Data.CDTime * pcm->PlayerInfo->property.GetFireSpeed();
}

void MechSkill::Begin(SkillState state) {
  // Before the aim, which is worked out from Data.
  Data.SetProperty(*pcm);
  const auto step = Message(state, pcm->GetNormalAttackPoint(Data));
  AddTempToSend(step);
  DoAction(step);
}

void MechSkill::BulletSkillFire(const SkillMessage& step, bool left) {
  const Ref<JiJiaControl> mech = pcm->appendObjectController->jijiaControll;
  if (!mech) return;
  lastBullet = Time::Now();
  mech->JijiaBone_XuanZhuang(step.EndPos);
  // A copy, since each barrel has its own start and end. The aim of the step only turns the
  // barrels; the bullet gets one from its own muzzle.
  const auto shot = std::make_shared<SkillMessage>(step);
  const Ref<SceneObject> muzzle = left ? mech->mech_shootGunPos1 : mech->mech_shootGunPos2;
  shot->StartPos = muzzle->Position();
  shot->EndPos = pcm->GetJijiaAttackPoint(Data, left);
  pcm->playerCharatorController->FireWithInstructionsByJijia(shot, Data, *this);
  EffectRecoveryManager::ShowOn(
      muzzle, EffectRecoveryManager::GetEffectGameObject(Data.SkillEffect1, pcm->PlayerInfo->SelfTrueColor()));
}

// Depredator

void MechDepredatorSkill::SetAction(PlayerControllerManager& fighter) {
  MechSkill::SetAction(fighter);
  fighter.OtherUpdate.Add(bound, [this] { SetFireTime(); });
}

void MechDepredatorSkill::SetFireTime() {
  // Runs at each update once the burst is over, also when nothing was fired.
  if (Time::Now() - lastShot > Lowered) UserSkillEnd();
}

void MechDepredatorSkill::UserSkillStart() { pressed = Time::Now(); }

void MechDepredatorSkill::UserSkillEnd() {
  constexpr MsgLocation Field = MsgLocation::攻击状态;
  // Clears a start and nothing else, so that these repeated calls leave other states alone.
  if (pcm->GetMsgState(Field) == static_cast<int>(SkillState::开始)) pcm->SetMsgState(Field, 0);
}

void MechDepredatorSkill::UserSkill() {
  constexpr double WindsUp = 0.45;
  // Pressed at 10.0, it fires from 10.45 on while the button is held.
  if (Time::Now() - pressed >= WindsUp && MayFire()) Begin(SkillState::开始);
}

void MechDepredatorSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  lastShot = Time::Now();
  for (const bool left : {true, false}) BulletSkillFire(*message, left);
  BaseSkill::DoAction(message);
}

// Heavy raider

void MechHeavyRaiderSkill::UserSkillStart() { UserSkill(); }

void MechHeavyRaiderSkill::UserSkill() {
  if (MayFire()) Begin(SkillState::开始);
}

void MechHeavyRaiderSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  lastShot = Time::Now();
  for (const double delay : {0.15, 0.4})
    After(aftermath, delay, [this, step = *message] {
      // Two bullets from the left barrel, 0.15 and 0.4 seconds after the press. The fighter may be
      // beaten in between, so this is asked for each.
      if (!pcm->PlayerInfo->Hp->IsDie()) BulletSkillFire(step, true);
    });
  BaseSkill::DoAction(message);
}

// Guardian

void MechGuardianSkill::UserSkillStart() {
  constexpr double Rises = 2.333;  // seconds until it stands
  // A press that comes too early is dropped, not put off.
  if (Time::Now() - boundAt >= Rises) Begin(SkillState::开始);
}

void MechGuardianSkill::UserSkillEnd() {
  // A release without a charge does nothing. If he can't use the skill just now, the charge is
  // lost without a shot.
  if (charges) IsCanDoSkill() ? Begin(SkillState::释放) : Cut();
}

void MechGuardianSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  const bool begins = message->CSkillState == SkillState::开始;
  // The glow goes before the bullet leaves. Each state but the start counts as the release.
  ShowCharge(begins);
  if (!begins) BulletSkillFire(*message, true);
  BaseSkill::DoAction(message);
}

void MechGuardianSkill::Cut() {
  BaseSkill::Cut();
  // Without a charge the attack state isn't this skill's to clear.
  if (!charges) return;
  pcm->SetMsgState(MsgLocation::攻击状态, 0);
  ShowCharge(false);
}

void MechGuardianSkill::ShowCharge(bool on) {
  // A repeated call would otherwise start the wait for the glow again.
  if (charges == on) return;
  charges = on;
  // Let go before CXuliTime is over, the glow that still waits never shows.
  aftermath.Close();
  if (glow) glow->Get<RecoveryTime>()->WaitForRecoveryWithTime();
  glow = nullptr;
  const Ref<JiJiaControl> mech = pcm->appendObjectController->jijiaControll;
  if (on && mech)
    After(aftermath, Data.CXuliTime, [this, muzzle = mech->mech_shootGunPos1] {
      glow = pcm->playerCharatorController->XuliFullEff(pcm->PlayerInfo->SelfTrueColor(), muzzle);
    });
  if (!pcm->PlayerInfo->IsMain()) return;
  // Taken once at the first charge, then only switched on and off.
  if (on && mech && !xuLiLine) xuLiLine = XuliLineController::Take(*pcm, mech->mech_shootGunPos1, Data.AttackDistance);
  if (xuLiLine) xuLiLine->Object().SetActive(on);
  const Ref<CrosshairController1> ring = CrosshairController1::Instance;
  if (ring) on ? ring->JujiBeginXuliCrossHair(Data.CXuliTime) : ring->JujiEndXuliCrossHair();
}
