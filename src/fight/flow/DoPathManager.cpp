#include "fight/flow/DoPathManager.h"

#include "core/AudioManager.h"
#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "engine/ui/pointer.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/FightController.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/ReadyGo.h"
#include "startup/EnterMask.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Msg.h"

static const RegisterComponent<DoPathManager> registered;
static const RegisterComponent<CameraPath> path;

namespace {

constexpr Vec3 OverTeam{0, 3.2f, 5.8f};

std::vector<Ref<PlayerControllerManager>> Fighters() {
  std::vector<Ref<PlayerControllerManager>> all;
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) all.push_back(fighter);
  return all;
}

}  // namespace

void DoPathManager::OnCreated() {
  Instance = this;
  camera = Get<Camera>();
  startPath = Get<CameraPath>();
  fuhuodian1 = SceneObject::FindActive("fuhuodian1");
  fuhuodian2 = SceneObject::FindActive("fuhuodian2");
  if (const auto end = SceneObject::FindActive("GameOverPath")) GameOverPath = end->Get<CameraPath>();
}

void DoPathManager::Direct(bool on) {
  camera->SetEnabled(on);
  if (const auto view = CameraFlowFighting::Instance) view->Get<Camera>()->SetEnabled(!on);
}

// The start

Routine DoPathManager::Fly(Ref<CameraPath> path, bool mayBeCut) {
  if (!path || path->points.empty()) co_return;
  Object().SetPosition(path->points[0]);
  Tween flight = Tween::Along(Object(), path->points, path->seconds)
                     .Ease(EaseKind::InOutSine)
                     .RealTime()
                     .OnStep([this, aim = path->lookAt] { Object().SetRotation(LookRotation(aim - Position())); });
  co_await Until([this, flight, mayBeCut] { return !flight.Playing() || (mayBeCut && IsCutShort()); });
  flight.Kill();
}

void DoPathManager::View(Ref<SceneObject> place, Vec3 from) {
  if (!place) return;
  Object().SetPosition(place->ToWorld(from));
  Object().SetRotation(place->Rotation() * Euler({20, 180, 0}));
}

void DoPathManager::ToView1() {
  if (ScenesManager::SGameStaue() == GameStatue::结束) return;
  camera->fieldOfView = 60;
  if (GameCache::RoomInfo->IsDaLuanDouMode())
    View(MyFuhuodian, {0, 4.23f, 6.23f});
  else
    View(fuhuodian1, OverTeam);
}

// One after the other, by their seats.
void DoPathManager::ToHuman(int group) {
  constexpr int order[] = {1, 3, 5, 7, 2, 6, 4, 8};
  for (const Ref<PlayerControllerManager>& fighter : Fighters()) {
    const Ref<RoomUserInfo> seat = fighter->PlayerInfo->ORoomUserInfo;
    if (group >= 0 && fighter->PlayerInfo->Group != group) continue;
    const auto turn = std::ranges::find(order, seat ? seat->Loc() : 0) - std::begin(order);
    fighter->After(group < 0 ? 0 : 0.1 * static_cast<double>(turn % 4),
                   [fighter] { fighter->rpcPlayerManager->ChangeToHuman(false); });
  }
}

Routine DoPathManager::Introduce(bool all) {
  if (all) co_await ShowTeams();
  ScenesManager::InitCameraFlow();
  ReadyGo::Show();
  co_await Seconds(ReadyGo::UntilGo);
}

// Whoever meets only robots needn't wait for anybody: a press ends the show.
static bool MeetsOnlyRobots() {
  return std::ranges::all_of(Fighters(), [](const Ref<PlayerControllerManager>& fighter) {
    return fighter->PlayerInfo->IsMain() || GameCache::IsRobot(fighter->PlayerInfo->UserId);
  });
}

bool DoPathManager::IsCutShort() {
  const bool pressed = Pointers::WentDown() || Keys::WentDown(Keys::Space) || Keys::WentDown(Keys::Enter);
  cutShort |= pressed && MeetsOnlyRobots();
  return cutShort;
}

Routine DoPathManager::ShowTeams() {
  constexpr int ViewMusic = 60031;
  constexpr double Look = 2;  // seconds at each team
  cutShort = false;
  if (MeetsOnlyRobots()) Msg::Show(Mouse::Exists() ? "按空格键跳过" : "点一下跳过");
  const auto look = [this] {
    return Until([this, end = Time::Now() + Look] { return IsCutShort() || Time::Now() >= end; });
  };
  AudioManager::ChangeMusic(ViewMusic);
  for (const Ref<PlayerControllerManager>& fighter : Fighters()) fighter->rpcPlayerManager->ChangeToCuttle(true);
  co_await Fly(startPath, true);
  if (!cutShort) co_await EnterMask::Cover(false);  // while it is white, the camera jumps to the first team
  if (GameCache::RoomInfo->IsDaLuanDouMode()) {
    ToHuman(-1);
  } else {
    ToHuman(1);
    co_await look();
    ToHuman(0);
    View(fuhuodian2, OverTeam);
  }
  co_await look();
}

// The killer

void DoPathManager::SetAttackID(int killer) {
  if (const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(killer)) attackPlayer = fighter->Object();
}

void DoPathManager::SetActivityButton(PlayerControllerManager& fighter, bool act) {
  if (FightBaseUI::BInstance) {
    FightBaseUI::BInstance->ReleaseSticks();
    FightBaseUI::BInstance->ShowControls(act);
  }
  fighter.playerCharatorController->SetEnabled(act);
  if (CameraFlowFighting::Instance) CameraFlowFighting::Instance->SetEnabled(act);
}

static void Turn(SceneObject& eye, Vec3 to, float speed) {
  const Vec3 there = Normalise(to - eye.Position());
  eye.SetRotation(LookRotation(Lerp(eye.ForwardAxis(), there, std::min(1.0f, speed * Time::Delta()))));
}

void DoPathManager::CameraFollowByAttack() {
  lookAtKiller = true;
  Run(attackPlayer ? FollowAttacker() : LookAfterHim());
}

// Nobody beat him: one sees from above where he went down, and then his mates.
Routine DoPathManager::LookAfterHim() {
  constexpr float AboveAll = 7, Flight = 0.7f, Turns = 6;
  constexpr double Looks = 1.6;
  const Ref<CameraFlowFighting> view = CameraFlowFighting::Instance;
  const Vec3 fell = GameCache::MainPlayer()->Position();
  if (!view) co_return;
  const Vec3 from = view->Position();
  const Vec3 above(from.x, std::max(from.y, AboveAll), from.z);
  if (from.y < 0)
    view->Object().SetPosition(above);  // it fell with him, and would rise through the ground
  else
    Tween::Move(view->Object(), above, Flight).Ease(OutSine);
  for (const double until = Time::Now() + Looks; Time::Now() < until; co_await NextFrame()) {
    if (!lookAtKiller || !view) co_return;
    Turn(view->Object(), fell, Turns);
  }
  attackPlayer = NextToSee();
  co_await FollowAttacker();
}

// The nearest place on the way there from which nothing hides him.
static Vec3 InSightOf(Vec3 head, Vec3 place) {
  constexpr float Before = 0.3f;
  const Vec3 way = place - head;
  const Hit wall = Physics::Ray(head, way, glm::length(way), SettingUtil::floorRayLayer);
  return wall ? head + Normalise(way) * std::max(Before, wall.distance - Before) : place;
}

// Wherever he runs, he is seen whole, and not from above.
static Vec3 Beside(Vec3 head, Vec3 place) {
  constexpr float Nearest = 4, Farthest = 9, Above = 0.8f, Speed = 4;
  const Vec3 way(place.x - head.x, 0, place.z - head.z);
  const float away = std::clamp(glm::length(way), Nearest, Farthest);
  const float height = std::clamp(place.y - head.y, Above, away / 2);
  for (const float around : {0, 40, -40, 80, -80, 120, -120, 180}) {
    const Vec3 wanted = head + AngleAxis(around, Up) * Normalise(way) * away + Up * height;
    if (InSightOf(head, wanted) == wanted) return Lerp(place, wanted, Speed * Time::Delta());
  }
  return place;
}

static bool HasFallen(const SceneObject& shown) {
  const Ref<PlayerControllerManager> fighter = shown.Get<PlayerControllerManager>();
  return fighter && fighter->life->IsOut();
}

// A mate who fights, the nearest one; else where the player will be back.
Ref<SceneObject> DoPathManager::NextToSee() const {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  const bool brawl = GameCache::RoomInfo->IsDaLuanDouMode();
  Ref<SceneObject> nearest;
  for (const Ref<PlayerControllerManager>& mate : Fighters()) {
    if (brawl || mate == own || mate->PlayerInfo->Group != own->PlayerInfo->Group || HasFallen(mate->Object()))
      continue;
    const auto away = [&](const SceneObject& body) { return glm::distance(body.Position(), own->Position()); };
    if (!nearest || away(mate->Object()) < away(*nearest)) nearest = mate->Object();
  }
  if (nearest) return nearest;
  return brawl ? MyFuhuodian : FightController::getPTFuhuodian(own->PlayerInfo->ORoomUserInfo->Loc());
}

// The fight's own camera flies to the killer and keeps looking at him. When he has fallen as well, it looks at somebody
// else.
Routine DoPathManager::FollowAttacker() {
  constexpr double Lies = 0.8;        // seconds that one sees of who fell
  constexpr float Turns = 8;          // a second
  constexpr float OverPanel = 0.16f;  // of the way to him: his feet are above who it was
  const Ref<CameraFlowFighting> view = CameraFlowFighting::Instance;
  const auto goesOn = [this, view] {
    return lookAtKiller && attackPlayer && view &&
           !(FightBaseUI::BInstance && FightBaseUI::BInstance->IsGameTimeOver());
  };
  while (goesOn()) {
    const Ref<SceneObject> shown = attackPlayer;
    const Ref<FighterHead> name = shown->Get<FighterHead>();
    const auto head = [shown] { return shown->Position() + Up * 1.6f; };
    if (name) name->ShowName(true);
    double stands = Time::Now();
    for (; goesOn() && shown && attackPlayer == shown && Time::Now() - stands < Lies; co_await NextFrame()) {
      if (!HasFallen(*shown)) stands = Time::Now();
      view->Object().SetPosition(InSightOf(head(), Beside(head(), view->Position())));
      Turn(view->Object(), shown->Position() + Up * (OverPanel * glm::distance(view->Position(), head())), Turns);
    }
    if (name) name->ShowName(false);
    if (attackPlayer == shown && goesOn()) attackPlayer = NextToSee();
  }
}

void DoPathManager::Follow(Ref<SceneObject> node) {
  CameraFlowFighting::Instance->flowGameObject = node;
  CameraFlowFighting::Instance->SetEnabled(true);
}

// Returns

void DoPathManager::ReLiveView(PlayerControllerManager& fighter) {
  lookAtKiller = false;
  attackPlayer = nullptr;
  ReliveViewOfOther(fighter);
  AudioManager::PlayAudio(AudioName::无敌);
  const Ref<CameraFlowFighting> view = CameraFlowFighting::Instance;
  view->SetEnabled(false);
  view->jiaodu_y = -20;
  view->StandBehind(fighter.Object());
}

void DoPathManager::ReliveViewOfOther(PlayerControllerManager& fighter) {
  const Colour colour = fighter.PlayerInfo->SelfTrueColor();
  EffectRecoveryManager::ShowOn(fighter.Object(), EffectRecoveryManager::GetEffectGameObject("Fuhuos", colour),
                                {0, -0.35f, 0});
}
