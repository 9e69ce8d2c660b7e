/*
 * Carries a fighter through the air along three points: high above the middle of the way, high at
 * two thirds of it, and the floor at the target. Fly finds that floor, asks for the ink-fish and
 * starts the Flight routine, which plays tweens and waits for them; Jump and the pads both come in
 * through Fly. During the flight the fighter's own movement is off, and the main player's camera
 * hangs on him. IsFly marks this span: Tail ends with it, and OnDisabled reads it to know whether
 * there is a flight to undo.
 */
#include "fight/camera/FlyController.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "data/RoomInfo.h"
#include "engine/anim/animator.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightJoy.h"
#include "fight/model/AppendObjectController.h"
#include "fight/model/CuttleFishIKController.h"
#include "fight/monsters/MonstersManager.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<FlyController> registered;
static const RegisterComponent<FlyTrigger> pads;

namespace {

constexpr float PeakHeight = 30, RiseSpeed = 100, GlideSpeed = 50, DropSeconds = 0.5f;
constexpr int JumpSound = 60061, PadSound = 60071;

}  // namespace

void FlyController::Init(PlayerControllerManager& fighter) { pcm = fighter; }

Hit FlyController::GetGroundHitPoint(Vec3 target) {
  // The ray starts 100 above the target and is 1000 long, so it finds floors from 100 above the
  // target to 900 below it.
  return Physics::Ray(target + Up * 100.0f, -Up, 1000, SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
}

void FlyController::Fly(Vec3 target, std::optional<float> heading) {
  const Hit floor = GetGroundHitPoint(target);
  if (!floor) return Debuger::LogError("FlyController: no ground below the target");
  const Vec3 start = Position();
  // The height is counted from the higher end, so the way stays above both: from y 2 to a floor at
  // y 10 he flies at 40. `along` takes x and z from the straight line and puts this height in
  // place of its y.
  const float height = std::max(floor.point.y, start.y) + PeakHeight;
  const auto along = [&](float share) {
    const Vec3 place = glm::mix(start, floor.point, share);
    return Vec3(place.x, height, place.z);
  };
  if (heading) Debuger::Log("Fly");
  // Ends the routines of an earlier flight, which would otherwise go on moving the same fighter
  // and clear IsFly under the new one.
  flight.Close();
  SetEnabled(true);
  SetButton(false);
  pcm->rpcPlayerManager->ChangeToCuttle(true);
  IsFly = true;
  StartRoutine(flight, Flight({along(0.5f), along(2 / 3.0f), floor.point}, heading));
}

// No heading is passed on, so he lands facing the way he flew.
void FlyController::Jump(Vec3 target) {
  pcm->SendFlyMessage(target);
  Fly(target);
}

// Each step starts tweens and then waits as long as they last, so the next one begins where they
// ended. A changed duration has to be changed in both places.
Routine FlyController::Flight(Path path, std::optional<float> heading) {
  while (pcm->rpcPlayerManager->SelfCurrentState() != CurrentState::Fish) co_await NextFrame();
  // Comes after the wait, since it turns off rpcPlayerManager, the very component whose state the
  // loop reads.
  SetMoving(false);
  const AppendObjectController& nodes = *pcm->appendObjectController;
  const Ref<SceneObject> fish = nodes.cuttlefishObject;
  for (const Ref<SkinnedVisual>& skin : fish->AllBelow<SkinnedVisual>()) skin->SetEnabled(true);
  // Without a node of that name the effects hang on the fish itself.
  Ref<SceneObject> bone = fish;
  fish->Walk([&](SceneObject& node) {
    if (node.Name() == "Bone_03") bone = node;
    return true;
  });

  fish->SetLocalEuler(Vec3(0));
  // The point looked at lies at his own height, so he turns without tilting.
  Tween::LookAt(Object(), {path.landing.x, Position().y, path.landing.z}, 0.5f);
  co_await Seconds(0.5);
  nodes.cuttleFishAnimator->Trigger("Guqi");
  co_await Seconds(0.15);
  if (pcm->PlayerInfo->IsMain()) AudioManager::PlayAudio(JumpSound);
  co_await Seconds(0.2);

  // The rise is timed by its slanted way: on level floor with the landing 80 away, `top` is 40
  // ahead and 30 up, which makes 50 units and half a second.
  const float rise = glm::distance(Position(), path.top) / RiseSpeed,
              glide = glm::distance(path.next, path.landing) / GlideSpeed;
  TakeCamera(rise + glide);
  Show("moyu_feitian", bone, {-0.7f, 0.084f, 0.026f}, {0, 0, 90});
  // Starts after Show, because Tail stops as soon as `shown` is empty, and in the same scope as
  // the flight, so that one Close ends both.
  StartRoutine(flight, Tail(bone));
  Tween::MoveLocal(fish, Vec3(0), rise);
  Tween::RotateLocal(fish, Vec3(0), rise).Ease(OutExpo);
  Tween::Move(Object(), path.top, rise).Ease(OutCirc);
  co_await Seconds(rise);

  pcm->rpcPlayerManager->FlyChangeToHuman();
  Show("luoxuan_mo", bone, {0.638f, 0, 0.025f}, {0, 0, 90});
  Tween::Move(Object(), path.next, glide).Ease(Linear);
  co_await Seconds(glide);

  // This empties `shown` and so ends Tail, though IsFly stays true during the drop.
  HideEffects();
  LowerCamera();
  // In a level the controls are left to PVECheckGameOver, which may send him on first.
  const bool isLevel = GameCache::RoomInfo->MFightStyle() == FightStyle::闯关;
  if (!isLevel) SetButton(true);
  if (heading) Tween::Rotate(Object(), {0, *heading, 0}, 0.35f);
  Tween::Move(Object(), path.landing, DropSeconds).Ease(Linear);
  co_await Seconds(DropSeconds);
  if (pcm->PlayerInfo->RunsHere()) {
    pcm->SetMsgState(MsgLocation::人形墨鱼, static_cast<int>(SelfMode::人形));
    pcm->SetMsgState(MsgLocation::攻击状态, 0);
  }
  pcm->PlayerInfo->IsFlying = false;
  SetMoving(true);
  ReturnCamera();
  IsFly = false;
  if (isLevel) PVECheckGameOver();
}

// Who lands before the end of a level walks there by himself.
void FlyController::PVECheckGameOver() {
  constexpr float Near = 10;
  if (!pcm->PlayerInfo->IsMain()) return;
  // Takes the first free monster within 10 units in the order of the list, not the nearest. The
  // return then skips SetButton, so the controls stay hidden and the camera effect stays on while
  // he walks.
  for (const Ref<MonsterCtrl>& monster : MonstersManager::MonsterList) {
    if (!monster || !monster->IsFree() || glm::distance(monster->Position(), Position()) >= Near) continue;
    Object().LookAt({monster->Position().x, Position().y, monster->Position().z});
    FightBaseUI::BInstance->MoveForward();
    return SetCameraEff(true);
  }
  SetButton(true);
}

// Drops that stay in the air behind it.
Routine FlyController::Tail(Ref<SceneObject> bone) {
  const Colour colour = pcm->PlayerInfo->SelfTrueColor();
  while (bone && IsFly && !shown.empty()) {
    EffectRecoveryManager::ShowAt(bone->Position(), EffectRecoveryManager::GetEffectGameObject("fei_tuowei", colour));
    co_await Seconds(0.05);
  }
}

void FlyController::Show(const char* effect, const Ref<SceneObject>& on, Vec3 place, Vec3 turn) {
  const Colour colour = pcm->PlayerInfo->SelfTrueColor();
  shown.push_back(
      EffectRecoveryManager::ShowOn(on, EffectRecoveryManager::GetEffectGameObject(effect, colour), place, turn));
}

void FlyController::HideEffects() {
  // The list is emptied before the loop, and effects that are gone by now are passed over.
  for (const Ref<SceneObject>& effect : std::exchange(shown, {}))
    if (effect) effect->SetActive(false);
}

// While it flies, the flight alone moves the fighter.
void FlyController::SetMoving(bool byItself) {
  pcm->rpcPlayerManager->SetEnabled(byItself);
  pcm->mCharactrerController->SetEnabled(byItself);
  pcm->appendObjectController->cuttlefishObject->Get<CuttleFishIKController>()->IsIKOpen = byItself;
}

// The own player's view

void FlyController::TakeCamera(float seconds) {
  // Where this returns early, `camera` stays null, and LowerCamera and ReturnCamera then do
  // nothing.
  if (!pcm->PlayerInfo->IsMain() || !LiveForEver::CameraFlow) return;
  SetCameraEff(true);
  // CameraFlow has to rest while the tweens lead its object, or both would place it.
  LiveForEver::CameraFlow->SetEnabled(false);
  camera = LiveForEver::CameraFlow->Object();
  camera->SetParent(Object());
  // Read after SetParent, so they are relative to the fighter, and before the tweens change them.
  // LowerCamera goes back to them.
  originPos = camera->LocalPosition();
  originEuler = camera->LocalEuler();
  Tween::MoveLocal(camera, {0, 13.4f, -6}, seconds);
  Tween::RotateLocal(camera, {60, 0, 0}, seconds);
}

void FlyController::LowerCamera() {
  if (!camera) return;
  SetCameraEff(false);
  // Three moves in a chain, of 0.125, 0.25 and about 0.17 seconds. The callbacks hold their own
  // copies of the camera and its place, as ReturnCamera may clear the member before they run.
  Tween::MoveLocal(camera, {0, 7.5f, -2.6f}, DropSeconds / 4)
      .Then([camera = camera, back = originPos, turn = originEuler] {
        Tween::MoveLocal(camera, {-2.96f, 2, -3.92f}, DropSeconds / 2);
        Tween::RotateLocal(camera, {0, 36, 0}, DropSeconds / 2).Then([=] {
          Tween::MoveLocal(camera, back, DropSeconds / 3);
          Tween::RotateLocal(camera, turn, DropSeconds / 3);
        });
      });
}

void FlyController::ReturnCamera() {
  if (!camera) return;
  // The chain in LowerCamera takes about 0.54 seconds and the drop only 0.5, so a tween can still
  // be running here. It would pull at the camera after CameraFlow has it back.
  Tween::KillAll(*camera);
  camera->SetParent(nullptr);
  camera = nullptr;
  LiveForEver::CameraFlow->SetEnabled(true);
  LiveForEver::CameraFlow->SettingPargamForModel();
}

void FlyController::SetCameraEff(bool on) {
  constexpr int Finest = 3;
  if (!pcm->PlayerInfo->IsMain()) return;
  // The filter is made when it is first turned on and then kept; its kind is chosen at that moment
  // from the effect level. Turning it off before that makes nothing.
  if (!filter) {
    if (!on || !Camera::Main()) return;
    filter = Camera::Main()->Object().Add<CameraFilter>();
    filter->kind = PrefsService::GetEffectLevel() == Finest ? FilterKind::FocusBlur : FilterKind::FlashWhite;
  }
  filter->SetEnabled(on);
}

void FlyController::SetButton(bool shown) {
  FightBaseUI* const screen = FightBaseUI::BInstance.Get();
  if (!pcm->PlayerInfo->IsMain() || !screen) return;
  // The stick is let go whether the controls come or go, so a held one doesn't carry over.
  if (screen->FightLeftJoy) screen->FightLeftJoy->OnPointerUp();
  screen->ShowControls(shown);
}

void FlyController::OnDisabled() {
  flight.Close();
  if (!pcm) return;
  SetCameraEff(false);
  // After a normal landing IsFly is already false and nothing is left to undo. A flight cut short
  // is undone here, otherwise the fighter would stay unable to move and the camera would stay on
  // him.
  if (!std::exchange(IsFly, false)) return;
  HideEffects();
  ReturnCamera();
  Tween::KillAll(Object());
  pcm->PlayerInfo->IsFlying = false;
  SetMoving(true);
}

// Pads

void FlyTrigger::OnEnabled() { Run(Announce()); }
Routine FlyTrigger::Announce() {
  while (!GameCache::MainPlayer()) co_await NextFrame();
  AudioManager::PlayAudio(PadSound);
}

void FlyTrigger::OnContactBegan(const Contact& contact) {
  constexpr double Rests = 5;
  const std::string& name = contact.Object().Name();
  Debuger::Log("{}", name);
  if (name == "LeftToe" || name == "RightToe") return Debuger::Log("脚底脚印的碰撞器忽略");
  const Ref<PlayerControllerManager> fighter = contact.Object().Get<PlayerControllerManager>();
  if (!fighter || !nextPoint) return;
  const bool own = fighter == GameCache::MainPlayer();
  // For five seconds after a throw the pad ignores the own player; other fighters are thrown all
  // the same.
  if (own && _isFly) return;
  if (own) {
    Debuger::Log("Trigger Fly");
    if (fighter->head->FangxiangObj) fighter->head->FangxiangObj->SetActive(false);
    // Puts him on the middle of the pad but keeps his height.
    fighter->mCharactrerController->Teleport({Position().x, fighter->Position().y, Position().z});
    _isFly = true;
    After(Rests, [this] { _isFly = false; });
  }
  // Calls Fly and not Jump, so no fly message goes out from here. Of the target's rotation only
  // the turn about the vertical is used.
  fighter->flyController->Fly(nextPoint->Position(), EulerAngles(nextPoint->Rotation()).y);
}
