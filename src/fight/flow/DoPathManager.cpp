/*
 * Moves the cameras of a fight through its start, the time a player is out, and his return. At the
 * start the scene's own camera flies along the path and then looks at the teams while their
 * fighters turn from ink-fish into humans. While a player is out, a routine steers the fight's
 * camera towards his killer; it runs until `_cameraLookAt` is cleared, the killer is gone or the
 * time is over. SetAttackID has to come before CameraFollowByAttack, which starts nothing without
 * an `attackPlayer`.
 */
#include "fight/flow/DoPathManager.h"

#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/ReadyGo.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/EnterMask.h"

static const RegisterComponent<DoPathManager> registered;
static const RegisterComponent<CameraPath> path;

namespace {

constexpr Vec3 OverTeam{0, 3.2f, 5.8f};

// A copy without the entries whose fighter is gone, so callers can use each element unchecked.
std::vector<Ref<PlayerControllerManager>> Fighters() {
  std::vector<Ref<PlayerControllerManager>> all;
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) all.push_back(fighter);
  return all;
}

}  // namespace

void DoPathManager::OnCreated() {
  Instance = this;
  // The jump to the first team hangs on this event; Play only asks for the cover and never calls
  // ToView1 itself.
  EnterMask::Covered.Add(*this, [this] { ToView1(); });
  camera = Get<Camera>();
  doTPath = Get<CameraPath>();
  fuhuodian1 = SceneObject::FindActive("fuhuodian1");
  fuhuodian2 = SceneObject::FindActive("fuhuodian2");
  if (const auto end = SceneObject::FindActive("GameOverPath")) GameOverPath = end->Get<CameraPath>();
}

// The two cameras are switched against each other, so that one of them draws. Before the fight's
// camera exists, only this one changes.
void DoPathManager::Direct(bool on) {
  camera->SetEnabled(on);
  if (const auto view = LiveForEver::CameraFlow) view->Get<Camera>()->SetEnabled(!on);
}

// The start

Routine DoPathManager::Fly(Ref<CameraPath> path) {
  // Without a path or points the flight ends at once, and Play goes on with the teams.
  if (!path || path->points.empty()) co_return;
  Object().SetPosition(path->points[0]);
  // Runs in real time, so a changed time scale neither slows nor stops it. The rotation is worked
  // out anew at each step, because the direction to `lookAt` changes as the camera moves.
  Tween flight = Tween::Along(Object(), path->points, path->seconds)
                     .Ease(EaseKind::InOutSine)
                     .RealTime()
                     .OnStep([this, aim = path->lookAt] { Object().SetRotation(LookRotation(aim - Position())); });
  co_await Until([flight] { return !flight.Playing(); });
}

// `from` is in the space of the place: OverTeam is 5.8 along its z axis and 3.2 above it. The half
// turn in the rotation makes the camera look back against the place's own direction.
void DoPathManager::View(Ref<SceneObject> place, Vec3 from) {
  if (!place) return;
  Object().SetPosition(place->ToWorld(from));
  Object().SetRotation(place->Rotation() * Euler({20, 180, 0}));
}

void DoPathManager::ToView1() {
  // Once the fight is over the camera stays where it is, even if the mask covers the screen again.
  if (ScenesManager::SGameStaue() == GameStaue::结束) return;
  camera->fieldOfView = 60;
  if (GameCache::RoomInfo->IsDaLuanDouMode())
    View(MyFuhuodian, {0, 4.23f, 6.23f});
  else
    View(fuhuodian1, OverTeam);
}

// One after the other, by their seats.
void DoPathManager::ToHuman(int group) {
  // A seat's index here, modulo 4, gives its delay in tenths of a second. Seat 5 has index 2 and
  // waits 0.2 s; seat 6 has index 5 and waits 0.1 s. Without a seat the search ends at index 8,
  // which means no wait.
  constexpr int order[] = {1, 3, 5, 7, 2, 6, 4, 8};
  for (const Ref<PlayerControllerManager>& fighter : Fighters()) {
    const Ref<RoomUserInfo> seat = fighter->PlayerInfo->ORoomUserInfo;
    // A negative group stands for everybody, and then nobody waits.
    if (group >= 0 && fighter->PlayerInfo->Group != group) continue;
    const auto turn = std::ranges::find(order, seat ? seat->Loc() : 0) - std::begin(order);
    fighter->After(group < 0 ? 0 : 0.1 * static_cast<double>(turn % 4),
                   [fighter] { fighter->rpcPlayerManager->ChangeToHuman(false); });
  }
}

Routine DoPathManager::Play() {
  constexpr int ViewMusic = 60031;
  constexpr double Look = 2;  // seconds at each team
  AudioManager::ChangeMusic(ViewMusic);
  // Everybody has to be an ink-fish first, or ToHuman would have no change to show.
  for (const Ref<PlayerControllerManager>& fighter : Fighters()) fighter->rpcPlayerManager->ChangeToCuttle(true);
  co_await Fly(doTPath);
  co_await EnterMask::Cover(false);  // while it is white, the camera jumps to the first team
  if (GameCache::RoomInfo->IsDaLuanDouMode()) {
    // In brawls there are no two teams to visit: the camera stays at the own pad and all change at
    // once.
    ToHuman(-1);
  } else {
    // Group 1 changes first because ToView1 has put the camera at `fuhuodian1`; group 0 follows
    // with the view of `fuhuodian2`.
    ToHuman(1);
    co_await Seconds(Look);
    ToHuman(0);
    View(fuhuodian2, OverTeam);
  }
  co_await Seconds(Look);
  ScenesManager::InitCameraFlow();
  ReadyGo::Show();
  // Waits for the Go, since Fight::Run starts the fight as soon as this routine returns.
  co_await Seconds(ReadyGo::UntilGo);
}

// The killer

void DoPathManager::SetAttackID(int attackId) {
  // An id without a fighter leaves the earlier `attackPlayer` in place.
  if (const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(attackId)) attackPlayer = fighter->Object();
}

// Turning this off also disables the following of the fight's camera, whose object FollowAttacker
// then moves.
void DoPathManager::SetActivityButton(PlayerControllerManager& fighter, bool act) {
  if (FightBaseUI::BInstance) {
    FightBaseUI::BInstance->ReleaseSticks();
    FightBaseUI::BInstance->ShowControls(act);
  }
  fighter.playerCharatorController->SetEnabled(act);
  if (LiveForEver::CameraFlow) LiveForEver::CameraFlow->SetEnabled(act);
}

void DoPathManager::CameraFollowByAttack() {
  // Set before the routine starts, because its loop checks the flag before the first frame.
  _cameraLookAt = true;
  if (attackPlayer && LiveForEver::CameraFlow) Run(FollowAttacker());
}

void DoPathManager::SetCameraLookAt(bool on) { _cameraLookAt = on; }

// What stands between them, the eye steps past.
static void PassWalls(SceneObject& eye, Vec3 killer) {
  // `Past` is a share of the way and not a length: with 7 units between them the eye lands 1.4
  // behind the point that was hit. `Near` ends the ray just before the killer. One wall is passed
  // per call; the next frame looks again from the new place.
  constexpr float Near = 0.1f, Past = 0.2f, Lowest = 0.5f, Rises = 1.1f;
  const Vec3 way = killer - eye.Position();
  const Hit wall = Physics::Ray(eye.Position(), way, glm::length(way) - Near, SettingUtil::floorRayLayer);
  if (!wall) return;
  eye.SetPosition(wall.point + Past * way);
  if (eye.Position().y < killer.y + Lowest) eye.SetPosition(eye.Position() + Up * Rises);
}

// The fight's own camera flies before his face, stays there and turns to him.
Routine DoPathManager::FollowAttacker() {
  constexpr Vec3 BeforeHim{0, 3.3f, 7.41f}, Head{0, 1.6f, 0};
  constexpr float Flight = 1, Turn = 0.5f;  // seconds
  // Its own reference, because ReLiveView empties `attackPlayer` while this routine may still be
  // waiting for a frame.
  const Ref<SceneObject> killer = attackPlayer;
  SceneObject& eye = LiveForEver::CameraFlow->Object();
  const Ref<FighterHead> name = killer->Get<FighterHead>();
  if (name) name->ShowName(true);
  // The start is kept in the killer's space, so the flight goes along with him if he moves or
  // turns. After 0.5 s the easing gives 0.75, three quarters of the way to `BeforeHim`.
  const Vec3 from = killer->ToLocal(eye.Position());
  const auto isOver = [] { return FightBaseUI::BInstance && FightBaseUI::BInstance->IsGameTimeOver(); };
  for (float time = 0; _cameraLookAt && killer && !isOver(); time += Time::Delta()) {
    if (time < Flight)
      eye.SetPosition(killer->ToWorld(Lerp(from, BeforeHim, Ease(EaseKind::OutQuad, time / Flight))));
    else
      PassWalls(eye, killer->Position());
    // For the first half second the eye keeps its old rotation; after that it faces his head, also
    // during the rest of the flight.
    if (time >= Turn) eye.SetRotation(LookRotation(killer->Position() + Head - eye.Position()));
    co_await NextFrame();
  }
  if (name) name->ShowName(false);
}

// Needs the fight's camera to exist; unlike the methods above, it doesn't check.
void DoPathManager::Follow(Ref<SceneObject> node) {
  LiveForEver::CameraFlow->flowGameObject = node;
  LiveForEver::CameraFlow->SetEnabled(true);
}

// Returns

void DoPathManager::ReLiveView(PlayerControllerManager& fighter) {
  // Ends FollowAttacker when it next wakes, before it could move the eye away from where
  // StandBehind puts it.
  _cameraLookAt = false;
  attackPlayer = nullptr;
  ReliveViewOfOther(fighter);
  AudioManager::PlayAudio(AudioName::无敌);
  const Ref<CameraFlowFighting> view = LiveForEver::CameraFlow;
  // Stays off after this method; Follow or SetActivityButton turns it on again.
  view->SetEnabled(false);
  view->jiaodu_y = -20;
  view->StandBehind(fighter.Object());
}

void DoPathManager::ReliveViewOfOther(PlayerControllerManager& fighter) {
  const Colour colour = fighter.PlayerInfo->SelfTrueColor();
  EffectRecoveryManager::ShowOn(fighter.Object(), EffectRecoveryManager::GetEffectGameObject("Fuhuos", colour),
                                {0, -0.35f, 0});
}
