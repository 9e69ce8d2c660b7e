/*
 * Applies what the form of a fighter changes: speeds, refills, collider, models and layers. Make
 * builds the mode, ChangeModeWithSelfMode puts the fighter into its form, and UpdateSpeed then
 * turns the ground into rates in PlayerInfo; for the fish it also decides whether it is seen. The
 * stain of enemy ink is remembered in the mode object, so a new mode begins at 0, and the person
 * works it out again when taking over.
 */
#include "fight/fighter/BasePlayerMode.h"

#include "core/SettingUtil.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/QXFight.h"
#include "figures/EquipsController.h"
#include "ui/EffectRecoveryManager.h"

namespace {

// A fighter without a seat in the room counts as not down.
bool IsDown(const PlayerInfo& info) { return info.ORoomUserInfo && info.ORoomUserInfo->HpDieState == DieState::倒地; }

void SetRates(PlayerInfo& info, bool fish, Ground ground) {
  info.InkValueSpeed = info.property.InkSpeed(fish, ground);
  info.pcm->rpcPlayerManager->SetIsOnMo(ground != NoInk, ground == OwnInk);
}

// Moves only a shield that is switched on: 0.75 down for the fish, back to the middle for the
// person.
void PutShield(const PlayerControllerManager& fighter, Vec3 place) {
  const Ref<SceneObject> shield = fighter.TempData.HudunEffect;
  if (shield && shield->ActiveSelf()) shield->SetLocalPosition(place);
}

class PlayerMode_Person : public BasePlayerMode {
 public:
  using BasePlayerMode::BasePlayerMode;
  SelfMode GetSelfMode() const override { return SelfMode::人形; }
  bool isCalledJijia() const override { return static_cast<bool>(pcm.appendObjectController->JiJiaObject); }
  float GetJumpSpeed() const override;
  void UpdateSpeed(Ground ground) override;
  void ChangeModeWithSelfMode(bool isFight) override;
};

class PlayerMode_Moyu : public BasePlayerMode {
 public:
  // The parts are gathered once, when the mode is made; what is added to the fish later is neither
  // hidden nor shown by it.
  explicit PlayerMode_Moyu(PlayerControllerManager& fighter)
      : BasePlayerMode(fighter),
        parts(fighter.appendObjectController->cuttlefishObject->AllBelow<Visual>()),
        hiddenAt(fighter.Position()) {
    // What trails behind it in its own ink isn't a part of it.
    std::erase_if(parts,
                  [](const Ref<Visual>& part) { return static_cast<bool>(part->Object().GetAbove<RecoveryTime>()); });
  }
  SelfMode GetSelfMode() const override { return SelfMode::墨鱼; }
  float GetJumpSpeed() const override;
  float GetCuttlefishHideTime() const override;
  void ShowCuttlefish() override;
  void HideCuttlefish() override;
  void UpdateSpeed(Ground ground) override;
  void ChangeModeWithSelfMode(bool isFight) override;

 private:
  // `choice` is told whether a part lies on the effect layer and answers whether it is visible.
  // Parts destroyed since the mode was made are skipped.
  template <class Choice>
  void Show(Choice choice) {
    for (const Ref<Visual>& part : parts)
      if (part) part->visible = choice(part->Object().Layer() == SettingUtil::effectObjectLayer);
  }
  std::vector<Ref<Visual>> parts;
  double hiddenSince = 0;  // and still; 0: it was never hidden
  Vec3 hiddenAt;
};

}  // namespace

// The person

float PlayerMode_Person::GetJumpSpeed() const {
  constexpr float Jump = 5, WhileCharging = 3.93f;
  const Item* const weapon = pcm.PlayerInfo->PWeapon;
  const bool sniper = weapon && static_cast<TbItemSubType2>(weapon->Subtype2) == TbItemSubType2::狙击枪;
  return sniper && pcm.AnimatorController->IsXuliFire ? WhileCharging : Jump;
}

void PlayerMode_Person::UpdateSpeed(Ground ground) {
  PlayerInfo& info = *pcm.PlayerInfo;
  SetRates(info, false, ground);
  // Being invincible only cancels the effect of enemy ink; the rate for other ground stays.
  info.BloodSpeed = ground == EnemyInk && info.IsInvincible ? 0 : info.property.BloodSpeed(false, ground);
  // Twice as fast ahead as back.
  const Vec2 stick = info.moveVec;
  // Ahead gives 3 + 1 = 4, sideways 3 and back 3 - 1 = 2 times the speed of the ground. A stick at
  // rest counts as ahead, since a zero vector has no direction to normalise.
  const float ahead = stick == Vec2(0) ? 1 : Normalise(stick).y;
  const Ref<JiJiaControl>& mech = pcm.appendObjectController->jijiaControll;
  info.MoveSpeed = info.property.MoveSpeed(false, ground) * (3 + ahead) * (mech ? mech->pace : 1);
}

void PlayerMode_Person::ChangeModeWithSelfMode(bool) {
  const AppendObjectController& nodes = *pcm.appendObjectController;
  pcm.PlayerInfo->JumpMoveRatio = pcm.PlayerInfo->PersionJMoveRatio;
  nodes.cuttlefishObject->SetActive(false);
  nodes.PersonObject->SetLocalPosition(Vec3(0));
  nodes.PersonObject->SetActive(true);
  PutShield(pcm, Vec3(0));
  // Keeps only the turn about the vertical, so that the person stands upright however the fish was
  // tilted.
  pcm.Object().SetEulerDegrees({0, EulerAngles(pcm.Object().Rotation()).y, 0});
  pcm.mCharactrerController->SetMeasures(2, {0, 1, 0});
  if (pcm.EquipController) pcm.EquipController->ShowWeaponObj(true);
  ChangeColorBecauseOfBloodChange();
  QXFight::SetPlayerObjectLayer(pcm.Object(), *pcm.PlayerInfo);
  // Has to follow SetPlayerObjectLayer, so that the toes end up on layer 0 whatever it gave them.
  for (const Ref<SceneObject>& toe : {nodes.leftToeObj, nodes.rightToeObj})
    if (toe) toe->SetLayer(0);
}

// The ink-fish

float PlayerMode_Moyu::GetJumpSpeed() const { return SettingUtil::CuttleFishJumpSpeed; }
float PlayerMode_Moyu::GetCuttlefishHideTime() const { return static_cast<float>(Time::Now() - hiddenSince); }

// Setting the clock anew at each call keeps GetCuttlefishHideTime near 0 for as long as the fish
// is in sight.
void PlayerMode_Moyu::ShowCuttlefish() {
  hiddenSince = Time::Now();
  Show([](bool isEffect) { return !isEffect; });
}

// In its own ink only its wake can be seen.
void PlayerMode_Moyu::HideCuttlefish() {
  // This runs on every update in own ink, so the clock restarts only when the fish has left the
  // spot where it was set. Hidden there at second 10 and still there at 13, it has a hide time of
  // 3.
  if (hiddenSince == 0 || !Near(pcm.Position(), hiddenAt)) {
    hiddenSince = Time::Now();
    hiddenAt = pcm.Position();
  }
  Show([slides = pcm.PlayerInfo->IsSliding](bool isEffect) { return isEffect && !slides; });
}

void PlayerMode_Moyu::UpdateSpeed(Ground ground) {
  PlayerInfo& info = *pcm.PlayerInfo;
  // With limitLatentInk set, which FighterHead clears when its x-ray ends, the fish stays visible
  // even in its own ink.
  const bool mayHide = !pcm.playerBuffController || !pcm.playerBuffController->limitLatentInk;
  ground == OwnInk&& mayHide ? HideCuttlefish() : ShowCuttlefish();
  SetRates(info, true, ground);
  const bool down = IsDown(info);
  // A fighter who is down keeps the BloodSpeed he had, and on bare ground his MoveSpeed too; on
  // ink he gets the speed of that ink.
  if (!down) info.BloodSpeed = ground == EnemyInk && info.IsInvincible ? 0 : info.property.BloodSpeed(true, ground);
  if (!down || ground != NoInk) info.MoveSpeed = info.property.MoveSpeed(true, ground);
  if (ground == EnemyInk) info.cannotDownTime = 0.1f;
}

void PlayerMode_Moyu::ChangeModeWithSelfMode(bool) {
  pcm.PlayerInfo->JumpMoveRatio = pcm.PlayerInfo->MoyuJumpMoveRatio;
  pcm.appendObjectController->PersonObject->SetActive(false);
  PutShield(pcm, {0, -0.75f, 0});
  pcm.mCharactrerController->SetMeasures(0.6f, {0, 0.5f, 0});
  QXFight::SetCuttleFishObjectLayer(pcm.Object(), *pcm.PlayerInfo);
}

std::shared_ptr<BasePlayerMode> BasePlayerMode::Make(SelfMode form, PlayerControllerManager& fighter) {
  // Any other form gives the person.
  if (form == SelfMode::墨鱼) return std::make_shared<PlayerMode_Moyu>(fighter);
  return std::make_shared<PlayerMode_Person>(fighter);
}

void BasePlayerMode::ChangeColorBecauseOfBloodChange() {
  constexpr float Most = 0.6f, Seen = 0.04f;
  const PlayerInfo& info = *pcm.PlayerInfo;
  const float hurt = info.Hp ? std::clamp(1 - info.Hp->GetProportion(), 0.0f, Most) : 0;
  // Steps under 0.04 are skipped to spare the materials: a stain of 0.30 stays at 0.32 and changes
  // at 0.35. Full health is let through however small the step, so no trace remains. From 40%
  // health down the stain stays at its most, 0.6.
  if (std::abs(hurt - stain) < Seen && (hurt > 0 || stain == 0)) return;
  stain = hurt;
  Stain();
}

void BasePlayerMode::Stain() {
  for (const Ref<Visual>& part : pcm.appendObjectController->Body()) {
    part->OwnMaterial().Set("_PaintColor", pcm.PlayerInfo->EnemyTrueColor());
    part->OwnMaterial().Set("_PaintValue", stain);
  }
}
