// A fighter's changes between person and ink-fish, and what ink does around it.
#include "character/EquipsController.h"
#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"
#include "startup/LiveForEver.h"
#include "ui/EffectRecoveryManager.h"

namespace {
constexpr float TrailPause = 0.06f;  // seconds between two splashes
}

// What the animations of the change call at their moments.
void RPCPlayerManager::BindForms() {
  const Ref<Animator> fish = pcm->appendObjectController->cuttleFishAnimator;
  if (const auto& moves = GameCache::ControllerAssetBundle) {
    change->SetController(moves->Load<AnimController>("change"));
    fish->SetController(moves->Load<AnimController>("fish"));
  }
  const auto showWeapon = [this] {
    if (pcm->EquipController) pcm->EquipController->ShowWeaponSkins(true);
    ToHumanChuMo();
  };
  const auto showPerson = [this] {
    if (CChangeState != ChangeState::开始变人) return;
    if (fightChange && pcm->EquipController) pcm->EquipController->ShowWeaponSkins(true);
    ShowPersonSkin();
    if (fightChange) {
      ComeOutPainted(onSelfMo);
      ToHumanChuMo();
      FishToPersonObj->SetActive(false);
    }
    CChangeState = ChangeState::None;
    pcm->AnimatorController->SetSpeed();
  };
  const auto hide = [this] {
    if (!fightChange) {
      ComeOutPainted(true);
      pcm->AnimatorController->SetShake();
    }
    FishToPersonObj->SetActive(false);
    SelfCurrentState = SelfMode::人形;
  };
  const auto showFish = [this] {
    if (CChangeState != ChangeState::开始变鱼) return;
    SceneObject& fish = *pcm->appendObjectController->cuttlefishObject;
    if (!pcm->PlayerInfo->Hp->IsDie()) {
      fish.SetActive(true);
      pcm->AnimatorController->SetSpeed();
    }
    fish.SetLocalEuler(Vec3(0));
    SelfCurrentState = SelfMode::墨鱼;
    FishToPersonObj->SetActive(false);
    CChangeState = ChangeState::None;
  };
  AnimationEventController& covering = *change->Object().GetOrAdd<AnimationEventController>();
  covering.ToHumanAddEvent({}, showWeapon, showPerson, hide, showFish);
  covering.FishHumanFlyAddEvent([this] { FlyChange(); });
  fish->Object().GetOrAdd<AnimationEventController>()->FishFlyAddEvent([this] { FlyOff(); });
}

void RPCPlayerManager::ChangeToCuttle(bool isFight) {
  if (pcm->PlayerInfo->Form() == SelfMode::人形) {
    for (const auto& skill : {pcm->attackSkill, pcm->grenadeSkill, pcm->activeSkill})
      if (skill) skill->Cut();
    pcm->PlayerInfo->SetChangeMode(BasePlayerMode::Make(SelfMode::墨鱼, *pcm));
    ChangeModeWithSelfMode(isFight);
  }
}

void RPCPlayerManager::ChangeToHuman(bool isFight) {
  if (pcm->PlayerInfo->Form() == SelfMode::墨鱼) {
    pcm->PlayerInfo->SetChangeMode(BasePlayerMode::Make(SelfMode::人形, *pcm));
    ChangeModeWithSelfMode(isFight);
  }
}

void RPCPlayerManager::ChangeModeStart(SelfMode wanted) {
  wanted == SelfMode::墨鱼 ? ChangeToCuttle(true) : ChangeToHuman(true);
}

void RPCPlayerManager::ChangeModeWithSelfMode(bool isFight) {
  pcm->PlayerInfo->PlayerMode->ChangeModeWithSelfMode(isFight);
  if (pcm->PlayerInfo->IsMain() && CameraFlowFighting::Instance) CameraFlowFighting::Instance->SettingPargamForModel();
  pcm->AnimatorController->SetAnimator(pcm->PlayerInfo->Form());
}

void RPCPlayerManager::GameOverToHuman() {
  const AppendObjectController& nodes = *pcm->appendObjectController;
  nodes.PersonObject->SetActive(true);
  nodes.cuttlefishObject->SetActive(false);
  if (nodes.JiJiaObject) nodes.JiJiaObject->SetActive(false);
  ShowPersonSkin();
  pcm->PlayerInfo->SetChangeMode(BasePlayerMode::Make(SelfMode::人形, *pcm));
  pcm->AnimatorController->SetAnimator(SelfMode::人形);
}

void RPCPlayerManager::ToFish() {
  FishToPersonObj->SetActive(true);
  change->Trigger("ToFish");
}
void RPCPlayerManager::ToHuman() {
  fightChange = false;
  FishToPersonObj->SetActive(true);
  change->Trigger("ToHuman");
}
void RPCPlayerManager::FightToHuman() {
  fightChange = true;
  FishToPersonObj->SetActive(true);
  change->Trigger("FToHuman");
}

void RPCPlayerManager::SetPersonSkin(bool shown) {
  if (isShowPerson == shown) return;
  isShowPerson = shown;
  const AppendObjectController& nodes = *pcm->appendObjectController;
  for (const Ref<Visual>& effect : nodes.PersonEffectRenders)
    if (effect) effect->visible = shown;
  for (const Ref<Visual>& part : nodes.PersonObject->AllBelow<Visual>()) part->visible = shown;
}

// Out of the own ink a person comes painted, and dries.
void RPCPlayerManager::ComeOutPainted(bool onOwnInk) {
  constexpr float Drying = 1.5f;
  for (const Ref<Visual>& part : pcm->appendObjectController->PersonObject->AllBelow<Visual>()) {
    Material& material = part->OwnMaterial();
    material.Set("_PaintColor", pcm->PlayerInfo->SelfTrueColor());
    material.Set("_PaintValue", onOwnInk ? 1.0f : 0.0f);
    if (onOwnInk)
      Tween::Value(
          *part, 0, Drying, [part] { return part->OwnMaterial().GetFloat("_PaintValue"); },
          [part](float wet) { part->OwnMaterial().Set("_PaintValue", wet); });
  }
}

// Effects

Ref<SceneObject> RPCPlayerManager::ShowEffect(const char* name, const Colour& colour, Vec3 place, Quat turn) {
  return EffectRecoveryManager::ShowAt(place, EffectRecoveryManager::GetEffectGameObject(name, colour), turn);
}

Ref<SceneObject> RPCPlayerManager::ShowEffectOn(const char* name, Ref<SceneObject> parent, Vec3 place) {
  const Colour colour = pcm->PlayerInfo->SelfTrueColor();
  return EffectRecoveryManager::ShowOn(parent, EffectRecoveryManager::GetEffectGameObject(name, colour), place);
}

Colour RPCPlayerManager::InkColour() const {
  return onSelfMo ? pcm->PlayerInfo->SelfTrueColor() : pcm->PlayerInfo->EnemyTrueColor();
}

void RPCPlayerManager::ToHumanChuMo() {
  if (surfacing) {
    surfacing->SetActive(false);
    surfacing->SetActive(true);
  } else {
    surfacing = ShowEffectOn("chumo", Object(), {0, 0, 0.36f});
  }
}

void RPCPlayerManager::SetIsOnMo(bool isMo, bool isSelfMo) {
  if (isSelfMo != onSelfMo) DiveSplash(isSelfMo);
  if (onMo && !isMo) {
    IsOutMoTime = true;
    OutMoTime = Time::Now();
    FootprintColor = InkColour();
  }
  if (isSelfMo != onSelfMo && ownInkLines) ownInkLines->SetActive(isSelfMo);
  onMo = isMo;
  onSelfMo = isSelfMo;
}

void RPCPlayerManager::DiveSplash(bool in) {
  if (pcm->PlayerInfo->Form() != SelfMode::墨鱼) return;
  const SceneObject& fish = *pcm->appendObjectController->cuttlefishObject;
  const Vec3 place = in ? fish.Position() : fish.ToWorld({0, 0, 0.5f});
  ShowEffect("moyu_rumo", pcm->PlayerInfo->SelfTrueColor(), place, fish.Rotation());
}

void RPCPlayerManager::MoyuRuShui() {
  if (!onSelfMo) return;
  const Vec3 normal = pcm->PlayerInfo->PRayCollision.rayHitNormal;
  const Vec3 ahead = glm::cross(normal, glm::cross(Object().ForwardAxis(), normal));
  ShowEffect("rushui yuandi", pcm->PlayerInfo->SelfTrueColor(), Position(), LookRotation(ahead, normal));
}

void RPCPlayerManager::SwimEffects() {
  if (!onSelfMo) {
    if (swimming) swimming->SetActive(false);
    return;
  }
  if (!swimming)
    swimming = ShowEffectOn("Diving_Splash", pcm->appendObjectController->cuttlefishObject);
  else
    swimming->SetActive(true);
  SwimTrail();
}

void RPCPlayerManager::SwimTrail() {
  if (Time::Now() - trailTime <= TrailPause) return;
  trailTime = Time::Now();
  const SceneObject& fish = *pcm->appendObjectController->cuttlefishObject;
  ShowEffect("my_yd", pcm->PlayerInfo->SelfTrueColor(), fish.Position(), fish.Rotation());
}

// Jumps

Routine RPCPlayerManager::Jump() {
  co_await Seconds(0.13);  // the legs bend first
  PlayerInfo& info = *pcm->PlayerInfo;
  const bool own = info.RunsHere() ? info.IsSelfColor() : !pcm->isNoInk && !pcm->isEnemyInk;
  const bool enemy = info.RunsHere() ? info.IsEnemyColor() : !pcm->isNoInk && pcm->isEnemyInk;
  moveDirection.y = info.PlayerMode->GetJumpSpeed() * (own ? 7.0f / 6 : enemy ? 1.0f / 3 : 1);
  CharactrerControllerMove();
  skyType = SkyType::滞空;
}

void RPCPlayerManager::JumpEffect() {
  if (pcm->PlayerInfo->Form() == SelfMode::人形 && onMo) ShowEffect("renxingtai jump", InkColour(), Position());
}

Routine RPCPlayerManager::JumpRuShui() {
  co_await Seconds(0.1);
  PlayerInfo& info = *pcm->PlayerInfo;
  pcm->SetMsgState(MsgLocation::跳跃状态, static_cast<int>(SkyType::地面));
  info.IsCanJump = true;
  info.SetDisCharacterMotor(false);
  if (info.Form() == SelfMode::人形)
    JumpEffect();
  else if (onSelfMo)
    ShowEffect(highJump ? "rushui gaochu" : "rushui moyu", info.SelfTrueColor(), Position() - Up * 0.3f);
  highJump = false;
}

// The super jump: up as an ink-fish, down as a person.
void RPCPlayerManager::FlyChangeToHuman() { pcm->appendObjectController->cuttleFishAnimator->Trigger("Fly"); }

void RPCPlayerManager::FlyOff() {
  if (!pcm->flyController || !pcm->flyController->Enabled()) return;
  pcm->appendObjectController->cuttlefishObject->SetActive(false);
  FishToPersonObj->SetActive(true);
  change->Trigger("Fly");
  if (const auto spiral = ShowEffectOn("luoxuan_mo", Object()))
    spiral->SetRotation(pcm->appendObjectController->cuttlefishObject->Rotation());
}

void RPCPlayerManager::FlyChange() {
  if (!pcm->flyController || !pcm->flyController->Enabled()) return;
  PlayerInfo& info = *pcm->PlayerInfo;
  info.SetChangeMode(BasePlayerMode::Make(SelfMode::人形, *pcm));
  pcm->AnimatorController->SetAnimator(SelfMode::人形);
  const AppendObjectController& nodes = *pcm->appendObjectController;
  nodes.PersonObject->SetActive(true);
  nodes.PersonObject->SetLocalPosition(Vec3(0));
  ShowPersonSkin();
  pcm->AnimatorController->SetFly();
  FishToPersonObj->SetActive(false);
  SelfCurrentState = SelfMode::人形;
  CChangeState = ChangeState::None;
  ShowEffectOn("kongzhong_shuaimo", Object(), {0, 1.41f, 0});
  info.JumpMoveRatio = info.PersionJMoveRatio;
  Object().SetEulerDegrees({0, EulerAngles(Object().Rotation()).y, 0});
  pcm->mCharactrerController->SetMeasures(2, {0, 1, 0});
  info.InitPlayerColliders();
  StartRoutine(*LiveForEver::Instance, LandFromSky());
}

Routine RPCPlayerManager::LandFromSky() {
  while (pcm->flyController && pcm->flyController->Enabled()) {
    if (Physics::Ray(Position(), -Up, 0.4f, SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer)) {
      pcm->AnimatorController->SetSkyDown();
      Run(JumpRuShui());
      if (pcm->PlayerInfo->IsMain() && CameraFlowFighting::Instance) CameraFlowFighting::Instance->LandingShake();
      co_return;
    }
    co_await NextFrame();
  }
}
