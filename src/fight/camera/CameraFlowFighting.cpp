#include "fight/camera/CameraFlowFighting.h"

#include "core/GameCache.h"
#include "core/SettingUtil.h"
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

static constexpr float LowestView = -45, HighestView = 40, Sensitivity = 0.2f;
static constexpr float NearestView = 1;
static constexpr float NearestOfAll = 0.55f;  // of the full distance: before a wall the fighter stays in view

static bool IsWall(const Hit& hit) { return hit && hit.normal.y < 0.5f; }  // or a ceiling

// Those that the eye is beyond, or nearer to than the margin. In a corner there are two.
static std::vector<Cutaway::Wall> WallsBetween(Vec3 chest, Vec3 eye, float margin) {
  std::vector<Cutaway::Wall> walls;
  while (walls.size() < 2) {
    const Vec3 way = eye - chest;
    const Hit wall = Physics::Ray(chest, Normalise(way), glm::length(way) + margin, SettingUtil::cameraRayHitLayer);
    const float past = wall ? margin - glm::dot(eye - wall.point, wall.normal) : 0;
    if (!IsWall(wall) || past <= 0) break;
    walls.push_back({wall.point, wall.normal});
    eye += wall.normal * (past + margin);  // on his side of it
  }
  return walls;
}

// How far the eye may go back from the head at the end of the map, above whose outer walls the air is closed. Who looks
// straight away from the wall is seen from just behind it; the more he looks along it, the more would be empty there.
static float ToTheEdge(Vec3 head, Vec3 back, float margin) {
  constexpr float OverWalls = 12, Behind = 1.7f, Along = 0.35f;
  const Vec3 way(back.x, 0, back.z);
  const float flat = glm::length(way), farthest = 30;
  if (flat < 0.01f) return farthest;
  const Hit edge = Physics::Ray(head + Up * OverWalls, way, farthest, Layer(SettingUtil::skyCollider));
  if (!edge) return farthest;
  const float into = std::max(0.1f, -glm::dot(way / flat, edge.normal));
  const float free = Lerp(-margin, Behind, Clamp01((into - Along) / (1 - Along)));
  return std::max(0.0f, edge.distance + free / into) / flat;
}

// Whoever walks along a wall keeps it in sight: the eye steps aside by what it would be past it. Farther beyond, it
// goes back to where it belongs, and looks through.
static float Sidestep(float past) {
  constexpr float Longest = 0.6f;
  return past < Longest ? past : std::max(0.0f, 2 * Longest - past);
}

// The share of its way that the view covers in a frame, told for 30 frames a second.
static float Share(float speed, float frame) { return 1 - PerFrame(1 - speed / 30, frame); }

void CameraFlowFighting::OnCreated() { Instance = this; }

// How far it sees. The player may change the level during the fight.
static float Reach() {
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  if (style == FightStyle::大逃杀) return 90;
  return GameCache::DeviceEffectLevel == EffectLevel::低级 && style != FightStyle::新手引导 ? 100 : 500;
}

void CameraFlowFighting::InitWitRPCPlayerManager(Ref<SceneObject> followed) {
  flowGameObject = followed;
  jiaodu_y = -21;
  SettingPargamForModel();
}

void CameraFlowFighting::StandBehind(const SceneObject& fighter) {
  Object().SetPosition(fighter.ToWorld({0, 3.5101f, -4.698463f}));
  Object().SetRotation(fighter.Rotation() * Euler({20, 0, 0}));
}

void CameraFlowFighting::InitWitZhuchenglayerManager(Ref<SceneObject> followed) {
  flowGameObject = followed;
  jiaodu_y = -14;
}

void CameraFlowFighting::SetCameraAngel(Vec2 drag) { Tilt(drag.y * Sensitivity); }
void CameraFlowFighting::Tilt(float degrees) { jiaodu_y = std::clamp(jiaodu_y + degrees, LowestView, HighestView); }

void CameraFlowFighting::SetPersonCameraMoveLimit() {
  maxDistance = 5.8f;
  headHeight = 2.28f;
}
void CameraFlowFighting::SetMechCameraMoveLimit() {
  maxDistance = 12;
  headHeight = 6;
}

void CameraFlowFighting::OnDisabled() {
  if (const Ref<Cutaway> cut = Get<Cutaway>()) cut->walls.clear(), cut->clear = 0;
  ShowMates();
}

void CameraFlowFighting::OnLateFrame() {
  if (const Ref<Cutaway> cut = Get<Cutaway>()) cut->walls.clear(), cut->clear = 0;
  Get<Camera>()->farClip = Reach();
  if (tower)
    FollowTower();
  else if (flowGameObject)
    FollowFighter();
}

Vec3 CameraFlowFighting::WillToPosition(Vec3 head, Vec3 ahead) const {
  const Vec3 back = -Normalise(ahead);
  const float most = maxDistance + lag;
  const Vec3 chest = head - Up * (headHeight / 2), furthest = head + back * most;
  const Hit hit = Physics::Ray(chest, Normalise(furthest - chest), most, SettingUtil::cameraRayHitLayer);
  float distance = most;
  if (hit) {
    const float free = glm::distance(hit.point, head);
    if (IsWall(hit))
      distance = std::clamp(free - 0.4f, maxDistance * NearestOfAll, most);
    else if (free <= NearestView * 1.5f)
      distance = 0.3f;
    else if (free < most)
      distance = std::max(NearestView, free) - 0.4f;
  }
  constexpr float Margin = 0.4f;
  // Outside there is nothing to see: it stays in, and looks over his head.
  constexpr float Nearest = 0.3f, Rises = 0.25f;
  const float inside = std::max(Nearest, ToTheEdge(head, back, Margin));
  Vec3 place = head + back * std::min(distance, inside) + Up * (Rises * std::max(0.0f, distance - inside));
  for (const Cutaway::Wall& wall : WallsBetween(chest, place, Margin))
    place += wall.normal * Sidestep(Margin - glm::dot(place - wall.point, wall.normal));
  return place;
}

// Who is fast leaves the eye a little behind, and it sees more.
void CameraFlowFighting::Feel(float frame) {
  constexpr float Walks = 6, Swims = 10, Put = 30;  // metres a second; whoever is faster was put there
  constexpr float Wider = 7, Behind = 0.05f;        // degrees, seconds
  const Vec3 place = flowGameObject->Position(), way = place - std::exchange(followedAt, place);
  const float pace = glm::length(way) < Put * frame ? glm::dot(way, flowGameObject->ForwardAxis()) / frame : 0;
  lag += (pace * Behind - lag) * Share(6, frame);
  wide += (Wider * Clamp01((pace - Walks) / (Swims - Walks)) - wide) * Share(5, frame);
  punch += -punch * Share(7, frame);
  knock += -knock * Share(9, frame);
  Get<Camera>()->fieldOfView = sight + wide + punch;
}

void CameraFlowFighting::FollowFighter() {
  const float frame = Time::Delta();
  Feel(frame);
  const Vec3 head = flowGameObject->Position() + Up * headHeight;
  const Vec3 ahead = flowGameObject->ForwardAxis() + Up * std::tan(glm::radians(jiaodu_y));
  const Vec3 target = WillToPosition(head, ahead) + Up * shake + knock;
  Vec3 place = Position();
  const float away = glm::distance(place, target);
  if (away >= 0.55f)
    place = Lerp(place, target, Share(10, frame));
  else
    place = damping >= Settled ? target : Lerp(place, target, Share(damping, frame));
  Object().SetPosition(Lerp(place, target, Share(Settled, frame)));

  // Where the eye had to step aside, it still looks the way he does.
  constexpr float Far = 12;
  const Quat view = LookRotation(head + Normalise(ahead) * Far + Up * shake - Position());
  // Right after it was bound it turns to the fighter instead of jumping.
  Object().SetRotation(damping < Settled ? Slerp(Object().Rotation(), view, Share(Settled, frame)) : view);
  damping = std::min(Settled, damping + (Settled - Fresh) * frame / 0.2f);
  LookThroughWalls();
  LookPastMates();
}

// With his back to a wall he would fill the picture or fall out of it.
void CameraFlowFighting::LookThroughWalls() {
  constexpr float Margin = 0.15f, AboveFloor = 0.1f;
  const Vec3 feet = flowGameObject->Position();
  const Ref<Cutaway> cut = Object().GetOrAdd<Cutaway>();
  cut->place = feet + Up * AboveFloor;
  cut->reach = 1.6f * maxDistance;
  cut->seen = feet + Up * (headHeight / 2);
  cut->clear = headHeight / 2.5f;
  cut->walls = WallsBetween(feet + Up * (headHeight / 4), Position(), Margin);  // also a crate before his knees
}

static void ShowBody(const Ref<PlayerControllerManager>& fighter, bool shown) {
  if (!fighter) return;
  for (const Ref<Visual>& part : fighter->appendObjectController->Body()) part->visible = shown;
}

// Whoever runs behind the player would hide him, and all that he aims at. Opponents are always seen.
void CameraFlowFighting::LookPastMates() {
  constexpr float Tall = 1.8f, Aside = 0.6f, Beside = 0.8f;  // metres; share of the way to him
  const Vec3 eye = Position(), way = flowGameObject->Position() + Up - eye;
  for (const auto& [id, mate] : GameCache::playerDic) {
    if (!mate || mate->PlayerInfo->IsMain() || !mate->PlayerInfo->IsMainPlayerFriendly) continue;
    const Vec3 there = mate->Position() - eye;
    const Vec2 flat(way.x, way.z), mateFlat(there.x, there.z);
    const float share = glm::dot(mateFlat, flat) / std::max(glm::dot(flat, flat), 0.01f);
    const float over = way.y * share - there.y;  // the line of sight over his feet
    const bool hides =
        share > 0 && share < Beside && over < Tall + Aside && glm::length(mateFlat - flat * share) < Aside;
    const auto known = std::ranges::find(unseen, mate);
    if (hides == (known != unseen.end())) continue;
    ShowBody(mate, !hides);
    if (hides)
      unseen.push_back(mate);
    else
      unseen.erase(known);
  }
}

void CameraFlowFighting::ShowMates() {
  for (const Ref<PlayerControllerManager>& mate : std::exchange(unseen, {})) ShowBody(mate, true);
}

// The centre tower

void CameraFlowFighting::SetCameraRotateOnCenterTower(Ref<SceneObject> anchor) {
  tower = anchor;
  Get<Camera>()->fieldOfView = 30;
}
void CameraFlowFighting::SetCameraDownTower() {
  tower = nullptr;
  Get<Camera>()->fieldOfView = 60;
}
void CameraFlowFighting::FollowTower() {
  const Vec3 target = tower->Position() - tower->ForwardAxis() * 3.0f + Up * 3.0f;
  const float share = Share(10, Time::Delta());
  Object().SetPosition(Lerp(Position(), target, share));
  Object().SetRotation(Slerp(Object().Rotation(), LookRotation(towerTarget - Position()), share));
}

// Shakes

void CameraFlowFighting::Shake(float height, float seconds, EaseKind ease) {
  const auto to = [this](float aim, float time) {
    return Tween::Value(*this, aim, time, [this] { return shake; }, [this](float value) { shake = value; }, &shake);
  };
  shaking.Kill();
  shake = 0;
  shaking = to(height, seconds);
  shaking.Ease(ease).Then([this, to, seconds] {
    shaking = to(0, seconds / 2);
    shaking.Ease(EaseKind::Linear);
  });
}

void CameraFlowFighting::ShakeOfBurst(Vec3 place) {
  constexpr float Near = 26;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (own && !own->PlayerInfo->Hp->IsDie() && glm::distance(own->Position(), place) < Near) NormalShake(0.25f, 0.2f);
}

void CameraFlowFighting::LandingShake() {
  After(0.4, [this] {
    Tween::Shake(Object(), {0, 0.5f, 0}, 0.5f, 15).Then([this] {
      Object().SetParent(nullptr);
      SetEnabled(true);
    });
  });
}

// Whom the player hits lights up for a moment.
static void Flash(PlayerControllerManager& victim) {
  constexpr float Bright = 0.55f, Fades = 0.12f;
  for (const Ref<Visual>& part : victim.appendObjectController->Body()) {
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
    NormalShake(0.1f, 0.08f);
    Knock(Normalise(victim.Position() - attacker.Position()));
  } else if (attacker.PlayerInfo->IsMain()) {
    Flash(victim);
  }
  const Ref<SceneObject> splash = EffectRecoveryManager::GetEffectGameObject(
      attacker.PlayerInfo->IsMain() ? "Me_Hit" : "Other_Hit", attacker.PlayerInfo->SelfTrueColor());
  if (!splash) return;
  splash->SetPosition(point);
  splash->SetActive(true);
  if (const Ref<RecoveryTime> sound = splash->Get<RecoveryTime>())
    sound->OnInitWithAudioSourceAndClip((attacker.PlayerInfo->IsMain() ? attacker : victim).AudioSource);
}
