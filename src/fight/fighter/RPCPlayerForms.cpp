// A fighter's changes between person and ink-fish, and what ink does around it.
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "figures/EquipsController.h"
#include "figures/QXRunTimeAnimator.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

namespace {

// At 60 frames a second a new splash comes with every fourth frame, since three frames are 0.05 s
// and four are 0.067 s.
constexpr float TrailPause = 0.06f;  // seconds between two splashes

// Switches the visuals and leaves the objects active. The effect list may hold empty references
// and is checked; the visuals under PersonObject are found anew at each call.
void SetPersonSkin(const AppendObjectController& nodes, bool shown) {
  for (const Ref<Visual>& effect : nodes.PersonEffectRenders)
    if (effect) effect->visible = shown;
  for (const Ref<Visual>& part : nodes.PersonObject->AllBelow<Visual>()) part->visible = shown;
}

}  // namespace

// What the drop calls while it moves.
void RPCPlayerManager::BindForms() {
  const Ref<Animator> fish = pcm->appendObjectController->cuttleFishAnimator;
  QXRunTimeAnimator::SetOverrideController(change, "change");
  QXRunTimeAnimator::SetOverrideController(fish, "fish");
  const auto showWeapon = [this] {
    if (pcm->EquipController) pcm->EquipController->ShowWeaponSkins(true);
    ToHumanChuMo();
  };
  // Two changes pass through here. 开始变人 ends here, while RisesSlowly merely gets its skin back and
  // stays in that form until hide ends it. In any other form the event is left over from a change
  // that was broken off, and must do nothing.
  const auto showPerson = [this] {
    if (form == CurrentState::RisesSlowly) ShowPersonSkin();  // the drop runs off it
    if (form != CurrentState::开始变人) return;
    Enter(CurrentState::Person);
    MoyuToMan(onSelfMo);
    ToHumanChuMo();
  };
  const auto hide = [this] {
    if (form != CurrentState::RisesSlowly) return;
    Enter(CurrentState::Person);
    // Painted whatever he stands on, while the quick change above asks onSelfMo.
    MoyuToMan(true);
    pcm->AnimatorController->SetShake();
  };
  const auto showFish = [this] {
    if (form == CurrentState::开始变鱼) Enter(CurrentState::Fish);
  };
  AnimationEventController& covering = *change->Object().GetOrAdd<AnimationEventController>();
  covering.ToHumanAddEvent({}, showWeapon, showPerson, hide, showFish);
  covering.FishHumanFlyAddEvent([this] { FlyChange(); });
  fish->Object().GetOrAdd<AnimationEventController>()->FishFlyAddEvent([this] { FlyOff(); });
}

// A change begins with the other body, under the drop, and ends when the drop says so. Any form may follow any other.
void RPCPlayerManager::Enter(CurrentState next) {
  // Must be set before TakeBody, which reads form to tell the new mode whether this is the quick
  // change for a fight.
  form = next;
  // Fish and Person leave the drop hidden. The three changes show it again through Cover, so that
  // its animator starts afresh.
  FishToPersonObj->SetActive(false);
  switch (next) {
    case CurrentState::开始变鱼:
      pcm->CutSkills();  // before the hands are gone
      TakeBody(SelfMode::墨鱼);
      MoyuRuShui();
      return Cover("ToFish");
    case CurrentState::开始变人:
    case CurrentState::RisesSlowly:
      TakeBody(SelfMode::人形);
      // The new body stays unseen under the drop until showPerson gives the skin back.
      HidePersonSkin();
      return Cover(next == CurrentState::开始变人 ? "FToHuman" : "ToHuman");
    case CurrentState::Fish:
      pcm->appendObjectController->cuttlefishObject->SetLocalEuler(Vec3(0));
      // A fighter who died during the change gets no visible ink-fish at its end.
      pcm->appendObjectController->cuttlefishObject->SetActive(!pcm->PlayerInfo->Hp->IsDie());
      pcm->appendObjectController->cuttleFishAnimator->Set("IsHurt", pcm->life->Now() == FighterLife::State::Down);
      break;
    case CurrentState::Person:
      // After a normal change the body is a person's already and is kept. Whoever comes here
      // straight from the ink-fish, as FlyChange does, still has to take it.
      if (pcm->PlayerInfo->Form() == SelfMode::墨鱼) TakeBody(SelfMode::人形);  // in the air, or at the end
      ShowPersonSkin();
  }
  // Reached by Fish and Person alone, because the changes return through Cover.
  pcm->AnimatorController->SetSpeed();
}

// The mode object is replaced first, since the next call goes to the new one. The camera is fitted
// to the new model for the main fighter only.
void RPCPlayerManager::TakeBody(SelfMode mode) {
  pcm->PlayerInfo->SetChangeMode(BasePlayerMode::Make(mode, *pcm));
  pcm->PlayerInfo->PlayerMode->ChangeModeWithSelfMode(form == CurrentState::开始变人);
  if (pcm->PlayerInfo->IsMain() && LiveForEver::CameraFlow) LiveForEver::CameraFlow->SettingPargamForModel();
  pcm->AnimatorController->SetAnimator(mode);
}

// The drop was hidden: it begins anew, and nothing of an earlier change comes late.
void RPCPlayerManager::Cover(const char* move) {
  FishToPersonObj->SetActive(true);
  change->Trigger(move);
}

// Does nothing for one who is an ink-fish already, so a repeated wish does not start the drop
// again. The argument has no effect.
void RPCPlayerManager::ChangeToCuttle(bool) {
  if (pcm->PlayerInfo->Form() == SelfMode::人形) Enter(CurrentState::开始变鱼);
}

// For a fight the change ends at the showPerson event; otherwise it is RisesSlowly, which shows
// the skin there and ends at the later hide.
void RPCPlayerManager::ChangeToHuman(bool isFight) {
  if (pcm->PlayerInfo->Form() == SelfMode::墨鱼) Enter(isFight ? CurrentState::开始变人 : CurrentState::RisesSlowly);
}

void RPCPlayerManager::ChangeModeStart(SelfMode wanted) {
  wanted == SelfMode::墨鱼 ? ChangeToCuttle(true) : ChangeToHuman(true);
}

// Unlike the two calls above, this plays the change into the form he already has: an ink-fish goes
// through 开始变鱼 again, with its skills cut and its body taken anew.
void RPCPlayerManager::ChangeModeWithSelfMode(bool isFight) {
  const bool fish = pcm->PlayerInfo->Form() == SelfMode::墨鱼;
  Enter(fish ? CurrentState::开始变鱼 : isFight ? CurrentState::开始变人 : CurrentState::RisesSlowly);
}

// TakeBody runs here even for a person, whose mode is thereby replaced too; Enter alone would do
// so just for an ink-fish.
void RPCPlayerManager::GameOverToHuman() {
  if (const Ref<SceneObject> mech = pcm->appendObjectController->JiJiaObject) mech->SetActive(false);
  TakeBody(SelfMode::人形);
  Enter(CurrentState::Person);
}

void RPCPlayerManager::ShowPersonSkin() { SetPersonSkin(*pcm->appendObjectController, true); }
void RPCPlayerManager::HidePersonSkin() { SetPersonSkin(*pcm->appendObjectController, false); }

// Out of the own ink a person comes painted, and dries.
void RPCPlayerManager::MoyuToMan(bool onOwnInk) {
  constexpr float Drying = 1.5f;
  for (const Ref<Visual>& part : pcm->appendObjectController->Body()) {
    Material& material = part->OwnMaterial();
    material.Set("_PaintColor", pcm->PlayerInfo->SelfTrueColor());
    material.Set("_PaintValue", onOwnInk ? 1.0f : 0.0f);
    // Off the own ink the value was set to 0 above and there is nothing to dry. On it, the paint
    // runs from 1 to 0 in 1.5 seconds.
    if (onOwnInk)
      Tween::Value(
          *part, 0, Drying, [part] { return part->OwnMaterial().GetFloat("_PaintValue"); },
          [part](float wet) { part->OwnMaterial().Set("_PaintValue", wet); });
  }
  // Comes after the same 1.5 seconds whether or not there was paint to dry.
  After(Drying, [this] { pcm->PlayerInfo->PlayerMode->Stain(); });
}

// Effects

Ref<SceneObject> RPCPlayerManager::ShowEffect(const char* name, const Colour& colour, Vec3 place, Quat turn) {
  return EffectRecoveryManager::ShowAt(place, EffectRecoveryManager::GetEffectGameObject(name, colour), turn);
}

Ref<SceneObject> RPCPlayerManager::ShowEffectOn(const char* name, Ref<SceneObject> parent, Vec3 place) {
  const Colour colour = pcm->PlayerInfo->SelfTrueColor();
  return EffectRecoveryManager::ShowOn(parent, EffectRecoveryManager::GetEffectGameObject(name, colour), place);
}

// Answers the enemy's colour for everything that is not own ink, bare floor included. Callers
// therefore ask onMo first, as JumpEffect does.
Colour RPCPlayerManager::InkColour() const {
  return onSelfMo ? pcm->PlayerInfo->SelfTrueColor() : pcm->PlayerInfo->EnemyTrueColor();
}

void RPCPlayerManager::ToHumanChuMo() { ShowEffectOn("chumo", Object(), {0, 0, 0.36f}); }

// The old values stay in the fields until the last two lines, because each test compares them with
// the new ones. Leaving own ink for bare floor plays the effect of coming out, keeps the own
// colour for the footprints and switches the lines off.
void RPCPlayerManager::SetIsOnMo(bool isMo, bool isSelfMo) {
  if (isSelfMo != onSelfMo) MoyuRuMoEffect(isSelfMo);
  if (onMo && !isMo) {
    IsOutMoTime = true;
    OutMoTime = Time::Now();
    // InkColour must be asked before onSelfMo changes, or the prints would take the colour of the
    // new ground.
    FootprintColor = InkColour();
  }
  // Empty for everyone but the main fighter, see Init.
  if (isSelfMo != onSelfMo && ownInkLines) ownInkLines->SetActive(isSelfMo);
  onMo = isMo;
  onSelfMo = isSelfMo;
}

void RPCPlayerManager::MoyuRuMoEffect(bool in) {
  if (pcm->PlayerInfo->Form() != SelfMode::墨鱼) return;
  const SceneObject& fish = *pcm->appendObjectController->cuttlefishObject;
  // Going in, the effect lies on the fish itself; coming out, half a unit ahead of it.
  const Vec3 place = in ? fish.Position() : fish.ToWorld({0, 0, 0.5f});
  ShowEffect("moyu_rumo", pcm->PlayerInfo->SelfTrueColor(), place, fish.Rotation());
}

void RPCPlayerManager::MoyuRuShui() {
  if (!onSelfMo) return;
  const Vec3 normal = pcm->PlayerInfo->PRayCollision.rayHitNormal;
  // The double cross product takes out of the forward axis what points along the normal, so the
  // splash lies flat on the surface. With the normal (0, 1, 0) and forward (0, -0.6, 0.8), ahead
  // is (0, 0, 0.8).
  const Vec3 ahead = glm::cross(normal, glm::cross(Object().ForwardAxis(), normal));
  ShowEffect("rushui yuandi", pcm->PlayerInfo->SelfTrueColor(), Position(), LookRotation(ahead, normal));
}

void RPCPlayerManager::MoyuMoveEffect() {
  if (!onSelfMo) {
    if (swimming) swimming->SetActive(false);
    return;
  }
  // Made at the first swim and then switched on and off; should the reference be empty again, a
  // new one is made.
  if (!swimming)
    swimming = ShowEffectOn("Diving_Splash", pcm->appendObjectController->cuttlefishObject);
  else
    swimming->SetActive(true);
  MoyuSelfMoMoveEffect();
}

// Each splash goes along for a moment, and stays behind.
void RPCPlayerManager::MoyuSelfMoMoveEffect() {
  constexpr double Along = 0.1;
  // Sliding and swimming share this clock, so both in one frame still give a single splash.
  if (Time::Now() - trailTime <= TrailPause) return;
  trailTime = Time::Now();
  const Ref<SceneObject> splash = ShowEffectOn("my_yd", pcm->appendObjectController->cuttlefishObject);
  After(Along, [splash] {
    // After the delay the effect may be gone or switched off, and then its parent is left alone.
    if (splash && splash->Active()) splash->SetParent(nullptr);
  });
}

// Jumps

Routine RPCPlayerManager::Jump() {
  AudioManager::PlayAudio(AudioName::墨鱼跳跃, pcm->AudioSource);
  co_await Seconds(0.13);  // the legs bend first
  PlayerInfo& info = *pcm->PlayerInfo;
  // The ground counts at the moment he leaves it, not when the jump was asked for. A jump speed of
  // 6 becomes 7 on own ink and 2 on the enemy's.
  Leap(info.PlayerMode->GetJumpSpeed() * (info.IsSelfColor() ? 7.0f / 6 : info.IsEnemyColor() ? 1.0f / 3 : 1));
}

void RPCPlayerManager::JumpEffect() {
  if (pcm->PlayerInfo->Form() == SelfMode::人形 && onMo) ShowEffect("renxingtai jump", InkColour(), Position());
}

// Gives back what a jump or flight took: the message state, the right to jump and the motor. Then
// it picks sound and splash by ground and form.
Routine RPCPlayerManager::JumpRuShui() {
  co_await Seconds(0.1);
  PlayerInfo& info = *pcm->PlayerInfo;
  pcm->SetMsgState(MsgLocation::跳跃状态, static_cast<int>(SkyType::地面));
  info.IsCanJump = true;
  info.SetDisCharacterMotor(false);
  if (!onMo) AudioManager::PlayAudio(AudioName::人_落地, pcm->AudioSource);
  if (info.Form() == SelfMode::人形)
    JumpEffect();
  else if (onSelfMo)
    ShowEffect(highJump ? "rushui gaochu" : "rushui moyu", info.SelfTrueColor(), Position() - Up * 0.3f);
  // Cleared after the splash was chosen by it, so that the next landing starts from a low jump.
  highJump = false;
}

// The super jump: up as an ink-fish, down as a person.
void RPCPlayerManager::FlyChangeToHuman() { pcm->appendObjectController->cuttleFishAnimator->Trigger("Fly"); }

// The ink-fish's clip calls this, and without a running flight the event is ignored. The drop's
// "Fly" clip takes over and leads to FlyChange through its own event.
void RPCPlayerManager::FlyOff() {
  if (!pcm->flyController || !pcm->flyController->Enabled()) return;
  pcm->appendObjectController->cuttlefishObject->SetActive(false);
  FishToPersonObj->SetActive(true);
  change->Trigger("Fly");
  pcm->LuoxuanMo();
}

void PlayerControllerManager::LuoxuanMo() {
  using Effects = EffectRecoveryManager;
  if (const Ref<SceneObject> spiral =
          Effects::ShowOn(Object(), Effects::GetEffectGameObject("luoxuan_mo", PlayerInfo->SelfTrueColor())))
    spiral->SetRotation(appendObjectController->cuttlefishObject->Rotation());
}

// Goes to Person without one of the changes, since the drop has already played its clip; Enter
// hides it and takes the person's body.
void RPCPlayerManager::FlyChange() {
  if (!pcm->flyController || !pcm->flyController->Enabled()) return;
  Enter(CurrentState::Person);
  pcm->AnimatorController->SetFly();
  ShowEffectOn("kongzhong_shuaimo", Object(), {0, 1.41f, 0});
  StartRoutine(*LiveForEver::Instance, SetSkyDown());
}

Routine RPCPlayerManager::SetSkyDown() {
  // Looks for the ground once a frame. If the flight ends before ground comes within 0.4 units,
  // the loop ends without the landing.
  while (pcm->flyController && pcm->flyController->Enabled()) {
    if (Physics::Ray(Position(), -Up, 0.4f, SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer)) {
      pcm->AnimatorController->SetSkyDown();
      Run(JumpRuShui());
      if (pcm->PlayerInfo->IsMain() && LiveForEver::CameraFlow) LiveForEver::CameraFlow->DoShakeCamera();
      co_return;
    }
    co_await NextFrame();
  }
}
