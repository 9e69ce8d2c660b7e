/*
 * Moves the fight camera once a frame and plays what a hit does to the screen and the victim.
 * OnLateFrame takes one of two ways: FollowTower while a tower is set, else SetCameraPos for the
 * followed object. SetCameraPos finds chest and head, asks WillToPosition for a free place behind
 * them and eases towards it. Pitch, limits and `damping` are plain state that the next frame picks
 * up. The shakes only write the heights in `shake` and `hitShake`, which SetCameraPos adds to
 * place and view, so the tower view doesn't shake.
 */
#include "fight/camera/CameraFlowFighting.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/anim/limbs.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/cutaway.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AppendObjectController.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<CameraFlowFighting> registered;

static constexpr float LowestView = -45, HighestView = 40, DefSec = 0.2f;

// The share of its way that the view covers in a frame, told for 30 frames a second.
static float Share(float speed, float frame) { return 1 - PerFrame(1 - speed / 30, frame); }

// Others reach the camera through this pointer, as the crosshair does for the pitch.
void CameraFlowFighting::OnCreated() { LiveForEver::CameraFlow = this; }

// How far it sees. The player may change the level during the fight.
static float Reach() {
  // The style comes first, so 大逃杀 sees 90 at every effect level, while 新手引导 keeps 500 even at 低级.
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  if (style == FightStyle::大逃杀) return 90;
  return GameCache::DeviceEffectLevel == EffectLevel::低级 && style != FightStyle::新手引导 ? 100 : 500;
}

void CameraFlowFighting::InitWitRPCPlayerManager(Ref<SceneObject> followed) {
  Debuger::Log("InitWitZhuchenglayerManager");
  flowGameObject = followed;
  jiaodu_y = -21;
  SettingPargamForModel();
}

// Sets place and rotation at once, without easing. The offset is in the fighter's own space, so it
// turns with him.
void CameraFlowFighting::StandBehind(const SceneObject& fighter) {
  Object().SetPosition(fighter.ToWorld({0, 3.5101f, -4.698463f}));
  Object().SetRotation(fighter.Rotation() * Euler({20, 0, 0}));
}

void CameraFlowFighting::InitWitZhuchenglayerManager(Ref<SceneObject> followed) {
  Debuger::Log("InitWitZhuchenglayerManager");
  flowGameObject = followed;
  jiaodu_y = -14;
}

void CameraFlowFighting::SettingPargamForModel() { damping = Fresh; }

// Only the vertical part of the drag counts: 10 units turn the pitch by 2 degrees.
void CameraFlowFighting::SetCameraAngel(Vec2 drag) { Tilt(drag.y * DefSec); }
// The bounds also keep the tangent in SetCameraPos small, from -1 at -45 degrees to 0.84 at 40.
void CameraFlowFighting::Tilt(float degrees) { jiaodu_y = std::clamp(jiaodu_y + degrees, LowestView, HighestView); }

void CameraFlowFighting::SetPersonCameraMoveLimit() {
  maxDistance = 5.8f;
  headHeight = 2.28f;
}
void CameraFlowFighting::SetMechCameraMoveLimit() {
  maxDistance = 12;
  headHeight = 6;
}

// Only the late frame renews these two, so without this their last state would stay while the
// camera is off.
void CameraFlowFighting::OnDisabled() {
  if (const Ref<Cutaway> cut = Get<Cutaway>()) cut->clear = 0;
  if (const Ref<Camera> eye = Get<Camera>()) eye->leftOut = nullptr;
}

void CameraFlowFighting::OnLateFrame() {
  Get<Camera>()->farClip = Reach();
  // Cleared each frame, because SetCameraPos sets it only close to the head and never takes it
  // back.
  Get<Camera>()->leftOut = nullptr;
  if (tower)
    FollowTower();
  else if (flowGameObject)
    SetCameraPos();
}

// Behind the head, or before what is in the way there.
Vec3 CameraFlowFighting::WillToPosition(Vec3 from, Vec3 head, Vec3 ahead) const {
  constexpr float Blocked = 1.5f, AtHead = 0.3f, Margin = 0.4f;
  const Vec3 back = -Normalise(ahead);
  // The ray may start at the chest while the free distance is measured from the head, so even a
  // hit can give more than maxDistance; the last case caps that. With maxDistance 5.8, 3 free
  // gives 2.6 and 1.5 free gives 0.3.
  const Hit hit = Physics::Ray(from, back, maxDistance, SettingUtil::cameraRayHitLayer);
  const float free = hit ? glm::distance(hit.point, head) : maxDistance;
  return head + back * (free <= Blocked ? AtHead : free < maxDistance ? free - Margin : maxDistance);
}

void CameraFlowFighting::SetCameraPos() {
  const float frame = Time::Delta();
  constexpr float Margin = 0.3f;
  const float half = headHeight / 2;
  const Vec3 chest = flowGameObject->Position() + Up * half;
  // Below a ramp or a low bridge it stays there with him.
  const Hit ceiling = Physics::Ray(chest, Up, half + Margin, SettingUtil::cameraRayHitLayer);
  // The ray reaches 0.3 beyond the usual head, so the head doesn't jump when a ceiling comes into
  // reach. For a person, a ceiling at 2.58 still gives the full 2.28, and one at 2.0 gives 1.7.
  const Vec3 head = ceiling ? ceiling.point - Up * Margin : chest + Up * half;
  const Vec3 ahead = flowGameObject->ForwardAxis() + Up * std::tan(glm::radians(jiaodu_y));
  // Added to the place and to the point looked at, so a shake lifts the picture without tilting
  // it.
  const Vec3 shaken = Up * (shake.height + hitShake.height);
  const Vec3 target = WillToPosition(ceiling ? head : chest, head, ahead) + shaken;
  Vec3 place = Position();
  const float away = glm::distance(place, target);
  // Two steps add up. At 30 frames a second a far camera covers a third of the way, then two
  // thirds of the rest, so 7/9 in all. Near and settled, it sits on the target at once.
  if (away >= 0.55f)
    place = Lerp(place, target, Share(10, frame));
  else
    place = damping >= Settled ? target : Lerp(place, target, Share(damping, frame));
  Object().SetPosition(Lerp(place, target, Share(Settled, frame)));

  // Taken from the place just set, not from the target, so the view stays on the point ahead of
  // the head while the camera still lags.
  const Quat view = LookRotation(head + ahead + shaken - Position());
  // Right after it was bound it turns to the fighter instead of jumping.
  Object().SetRotation(damping < Settled ? Slerp(Object().Rotation(), view, Share(Settled, frame)) : view);
  // Climbs from 6 to 20 in 0.2 seconds, whatever the frame rate, and then stays there.
  damping = std::min(Settled, damping + (Settled - Fresh) * frame / 0.2f);

  const Ref<Cutaway> cut = Object().GetOrAdd<Cutaway>();
  cut->seen = chest;
  cut->clear = headHeight / 2.5f;

  // With his back to a wall he would see nothing but his own head.
  constexpr float AtHead = 1;
  // A blocked view ends 0.3 from the head and counts as near; a merely shortened one ends at least
  // 1.1 away and doesn't.
  const Ref<PlayerControllerManager> fighter = flowGameObject->GetAbove<PlayerControllerManager>();
  if (fighter && glm::distance(Position(), head) < AtHead)
    Get<Camera>()->leftOut = fighter->appendObjectController->PersonObject;
}

// The centre tower

void CameraFlowFighting::SetCameraRotateOnCenterTower(Ref<SceneObject> anchor) {
  // The followed object is kept, so SetCameraDownTower only has to clear the tower for the camera
  // to return to it.
  tower = anchor;
  Get<Camera>()->fieldOfView = 30;
}
void CameraFlowFighting::SetCameraDownTower() {
  tower = nullptr;
  Get<Camera>()->fieldOfView = 60;
}
void CameraFlowFighting::SetCameraLookAtTarget(Vec3 target) { towerTarget = target; }
void CameraFlowFighting::FollowTower() {
  const Vec3 target = tower->Position() - tower->ForwardAxis() * 3.0f + Up * 3.0f;
  const float share = Share(10, Time::Delta());
  Object().SetPosition(Lerp(Position(), target, share));
  Object().SetRotation(Slerp(Object().Rotation(), LookRotation(towerTarget - Position()), share));
}

// Shakes

void CameraFlowFighting::Shake(Shaking& which, float height, float seconds, EaseKind ease) {
  // Captures `which` by reference, as the tween outlives this call; pass only members of the
  // camera. NormalShake(0.25f, 0.2f) rises to 0.25 in 0.2 seconds and sinks back in 0.1.
  const auto to = [this, &which](float aim, float time) {
    return Tween::Value(
        *this, aim, time, [&which] { return which.height; }, [&which](float value) { which.height = value; }, &which);
  };
  which.tween.Kill();
  which.height = 0;
  which.tween = to(height, seconds);
  which.tween.Ease(ease).Then([&which, to, seconds] {
    which.tween = to(0, seconds / 2);
    which.tween.Ease(EaseKind::Linear);
  });
}

bool CameraFlowFighting::ShakeOfBurst(Vec3 place) {
  constexpr float Near = 26;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own || glm::distance(own->Position(), place) >= Near) return false;
  // A dead player gets no shake, but the burst still counts as near and the result is true.
  if (!own->PlayerInfo->Hp->IsDie()) NormalShake(0.25f, 0.2f);
  return true;
}

void CameraFlowFighting::NormalShake(float height, float seconds) { Shake(shake, height, seconds, EaseKind::InBack); }
void CameraFlowFighting::DazhaoShake(float height, float seconds) { Shake(shake, height, seconds, EaseKind::Linear); }

// It trembles up and down, less and less.
void CameraFlowFighting::DoShakeCamera() {
  constexpr float Height = 0.5f, Lasts = 0.5f, Swings = 15 * Lasts;
  After(0.4, [this] {
    // `left` runs from 1 to 0, so the height is zero at both ends. The first peak comes after a
    // fifteenth of the time, at about 0.47.
    const auto tremble = [this](float left) { shake.height = Height * left * std::sin((1 - left) * Swings * Pi); };
    shake.tween = Tween::Value(*this, 0, Lasts, [] { return 1.0f; }, tremble, &shake).Ease(EaseKind::Linear);
  });
}

// Whom the player hits lights up for a moment.
static void Flash(PlayerControllerManager& victim) {
  constexpr float Bright = 0.55f, Fades = 0.12f;
  for (const Ref<Visual>& part : victim.appendObjectController->Body()) {
    // Holds its own copy of `part`, since the tween runs on after the loop. All three channels are
    // equal, so `lit` reads just the red one.
    const auto glow = [part](float light) { part->OwnMaterial().Set("_EmisColor", Colour{light, light, light, 0}); };
    glow(Bright);
    const auto lit = [part] { return part->OwnMaterial().GetColour("_EmisColor", {0, 0, 0, 0}).r; };
    Tween::Value(*part, 0, Fades, lit, glow, part.Get());
  }
}

void CameraFlowFighting::OnShakeCamera(PlayerControllerManager& attacker, PlayerControllerManager& victim, Vec3 point,
                                       Vec3 direction) {
  if (victim.PlayerInfo->IsInvincible) return;
  HitReaction(victim.appendObjectController->Bip001Head, Normalise(direction), 3);
  if (victim.PlayerInfo->IsMain()) {
    Shake(hitShake, 0.1f, 0.08f, EaseKind::InBack);
  } else if (attacker.PlayerInfo->IsMain()) {
    Flash(victim);
  }
  const Ref<SceneObject> splash = EffectRecoveryManager::GetEffectGameObject(
      attacker.PlayerInfo->IsMain() ? "Me_Hit" : "Other_Hit", attacker.PlayerInfo->SelfTrueColor());
  if (!splash) return;
  splash->SetPosition(point);
  splash->SetActive(true);
  // The player's own hits sound from himself, all others from the victim.
  if (const Ref<RecoveryTime> sound = splash->Get<RecoveryTime>())
    sound->OnInitWithAudioSourceAndClip((attacker.PlayerInfo->IsMain() ? attacker : victim).AudioSource);
}
