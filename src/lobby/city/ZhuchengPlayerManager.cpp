/*
 * Walks the player's own figure over the square by stick or by path, lets the camera follow, and
 * opens doors and rooms by the name of the floor below him. OnFrame takes the step, brings the
 * neck along and then calls CheckFloor. CMenState remembers how far he has come through a door, so
 * that each door and each window opens once per visit. Sitting blocks both ways of walking until
 * LeaveChair.
 */
#include "lobby/city/ZhuchengPlayerManager.h"

#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "core/SettingUtil.h"
#include "data/FightRules.h"
#include "data/GameDelegateMgr.h"
#include "engine/base/clock.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "engine/scene/tween.h"
#include "fight/camera/CameraFlowFighting.h"
#include "lobby/FightGameList.h"
#include "lobby/ZhuchengController.h"
#include "lobby/city/ChairUI.h"
#include "lobby/city/MainScene.h"
#include "lobby/walk/StickWalker.h"
#include "ui/AudioManager.h"
#include "ui/EnterMask.h"
#include "ui/Screens.h"
#include "ui/TipUI.h"

namespace {

// By the name of the floor
struct Step {
  std::string_view floor;
  int door;
};
// The number is that of the first wing; the second has the next one, so door 3 is ZC_men3 and
// ZC_men4.
constexpr Step Steps[] = {{"JJCCF", 1}, {"ShoeCF", 3}, {"ClothCF", 5}};

constexpr std::string_view Thresholds[] = {"ZC_26", "shangdian", "ZC_men14", "jjc001"};  // neither in nor out

// From above and before him
void EnterFightGame() {
  FightGameList::Show(false);
  MainScene::Approach(ZhuchengPlayerManager::Instance->Object(),
                      {.place = {0, 4.83f, 7.34f}, .turn = {12.21f, 180, 0}, .seconds = 0.1f});
}

struct Entrance {
  std::string_view floor;  // how its name begins
  MenState from, to;
  void (*open)();
};
// The first fitting beginning wins, so shop02 has to stand before shop. The other way round it
// would wait for a door to open, while shop02 is entered straight from outside.
constexpr Entrance Entrances[] = {
    {"PVECF", MenState::未开门, MenState::进入pve, [] { FightGameList::ShowByType(FightStyle::闯关, 0); }},
    {"shop02", MenState::未开门, MenState::进入房间, [] { Screens::Open("ShopUI2"); }},
    {"shop", MenState::开门, MenState::进入房间, [] { Screens::Open("ShopUI2"); }},
    {"jjc", MenState::开门, MenState::进入房间, EnterFightGame},
};

struct ShopFloor {
  Vec3 place;
  std::string_view floor;
};
constexpr ShopFloor Shops[] = {
    {{31.88f, 0.2f, 62.3f}, "shop02"}, {{33.54f, 0.2f, 35.58f}, "shop01"}, {{31.97f, 0.3f, 24.17f}, "shop"}};

// Both wings, each to its side
void Slide(int index, float way) {
  constexpr float Seconds = 0.4f;
  for (int wing = 0; wing < 2; ++wing)
    if (const Ref<SceneObject> door = SceneObject::FindActive(Format("ZC_men{}", index + wing)))
      Tween::MoveLocalX(door->Child(0), wing ? way : -way, Seconds);
}

}  // namespace

void ZhuchengPlayerManager::OnCreated() {
  constexpr float Pace = 5;
  Instance = this;
  legs = Object().Add<StickWalker>();
  legs->speed = Pace;
  legs->SetMeasures(0.4f, 1.7f);
  PAgent = Object().Add<NavAgent>();
  PAgent->speed = Pace;
  PAgent->turningSpeed = 480;
  // The neck has no parent, so the camera can turn without the figure. For the same reason
  // OnDestroyed has to remove it.
  neck = SceneObject::Make("Neck");
}

void ZhuchengPlayerManager::OnStarted() {
  GameDelegateMgr::RegEquipChange(*this, [this] { Wear(CharacterLook::Own()); });
  Wear(CharacterLook::Own());
  ZhuchengController::Shade(NamePoint);
  // The neck needs his place and direction before the camera gets hold of it.
  neck->Place(Position(), Object().Rotation());
  LiveForEver::CameraFlow->InitWitZhuchenglayerManager(neck);
}

void ZhuchengPlayerManager::OnDestroyed() {
  if (neck) neck->Destroy();
  CityPerson::OnDestroyed();
}

// A push of the stick ends a path under way and calls the camera back if it has left him. Letting
// go only stops the stick, so a path that was begun since goes on.
void ZhuchengPlayerManager::Move(Vec2 Vec) {
  legs->Push(IsSeated() ? Vec2(0) : Vec);
  if (Vec == Vec2(0) || IsSeated()) return;
  PAgent->ClearPath();
  if (!LiveForEver::CameraFlow->Enabled()) MainScene::SeeAllPerson();
}

void ZhuchengPlayerManager::RotateCamera(Vec2 drag) {
  constexpr float Degrees = 1 / 3.0f;  // as in fights
  // Sideways drags turn the neck, 90 units by 30 degrees, and the camera gets the whole drag as
  // well.
  neck->Turn(drag.x * Degrees);
  LiveForEver::CameraFlow->SetCameraAngel(drag);
}

bool ZhuchengPlayerManager::FindPathAndMove(Vec3 place) { return !IsSeated() && PAgent->SetDestination(place); }

void ZhuchengPlayerManager::StopMoveMent() {
  // Stick and path move him independently, so both have to be stopped.
  legs->Push(Vec2(0));
  PlayerController::StopMoveMent();
}

void ZhuchengPlayerManager::GoShopping() {
  const ShopFloor& nearest = *std::ranges::min_element(
      Shops, {}, [this](const ShopFloor& shop) { return glm::distance(shop.place, Position()); });
  // When he already stands in that shop there is no way to go; the changed state alone opens the
  // window again.
  if (!EnterAgain(nearest.floor)) FindPathAndMove(nearest.place);
}

// The room has to begin like one of the Entrances, as the result of the search is used unchecked.
// Setting the state back to what the entrance expects makes the next CheckFloor enter once more:
// in shop01 it goes from 进入房间 to 开门, and the window opens.
bool ZhuchengPlayerManager::EnterAgain(std::string_view room) {
  const auto entrance = std::ranges::find_if(Entrances, [&](const Entrance& in) { return room.starts_with(in.floor); });
  if (CMenState != entrance->to || !CollisionName.starts_with(room)) return false;
  CMenState = entrance->from;
  return true;
}

void ZhuchengPlayerManager::SitDown(ChairAndHandrailController& chair) {
  if (IsSeated()) return;
  if (!Sit(chair)) return TipUI::Show("没座位了！");
  StopMoveMent();
  MainScene::Approach(Object(), {.place = {0, 2.55f, 5.29f}, .turn = {10, 180, 0}, .fieldOfView = 30, .seconds = 0});
  ChairUI::Show();
}

// He steps forward and turns round, so that the camera is behind him where it was before him.
void ZhuchengPlayerManager::LeaveChair() {
  if (!IsSeated()) return;
  const SceneObject& chair = SitChair->Object();
  const Vec3 before = chair.Position() + chair.ForwardAxis();
  Stand();
  // The ray starts one metre above the spot and reaches one metre below it, so he lands on the
  // floor even if it isn't level with the chair. Without a floor he takes the spot itself.
  const Hit floor = Physics::Ray(before + Up, -Up, 2, SettingUtil::floorRayLayer);
  Object().SetPosition(floor ? floor.point : before);
  Object().Turn(180);
  neck->Place(Position(), Object().Rotation());
}

void ZhuchengPlayerManager::GuideWeaponShopCollider(bool enable) {
  if (const Ref<SceneObject> door = SceneObject::FindActive("ZC_men14")) door->Get<Collider>()->SetEnabled(enable);
}

void ZhuchengPlayerManager::OnFrame() {
  constexpr float Glance = 100;  // degrees a second by which one looks where the way leads
  constexpr float Drowned = -3;
  // Whoever has fallen through the ground starts again at the entry point.
  if (Position().y < Drowned) Object().SetPosition(ZhuchengController::Instance->Start->Position());
  legs->heading = neck->EulerDegrees().y;
  const bool isLed = !IsArrive();
  // A seated figure takes no step at all. The stick is asked before the path, so it is handled in
  // each frame on which he stands.
  const bool walks = !IsSeated() && (legs->Step() || isLed);
  // This comes after the step, or the camera would trail one frame behind.
  neck->SetPosition(Position());
  if (isLed) neck->SetRotation(RotateTowards(neck->Rotation(), Object().Rotation(), Glance * Time::Delta()));
  SetWalk(walks);
  CheckFloor();
  if (!walks) Fidget();
}

// Turns the floor's name into a change of state. A step opens the door and gives 开门, a threshold
// changes nothing, and a floor beginning with shop then gives 进入房间 and opens the window. Back on
// the step the state is 开门 again without a second opening, and any other floor shuts the door and
// gives 未开门. With no floor below, everything stays as it was.
void ZhuchengPlayerManager::CheckFloor() {
  constexpr float Knees = 0.5f, Depth = 2;
  const Hit floor = Physics::Ray(Position() + Up * Knees, -Up, Depth, SettingUtil::floorRayLayer);
  if (!floor) return;
  const std::string& name = CollisionName = floor.Object().Name();
  if (const auto step = std::ranges::find(Steps, name, &Step::floor); step != std::end(Steps)) {
    index = step->door;
    if (CMenState == MenState::未开门) OpenDoor(index);
    // After the levels were opened, a step doesn't count as a new beginning; first he has to reach
    // an ordinary floor.
    if (CMenState != MenState::进入pve) CMenState = MenState::开门;
    return;
  }
  if (std::ranges::find(Thresholds, name) != std::end(Thresholds)) return;
  const auto in = std::ranges::find_if(Entrances, [&](const Entrance& in) { return name.starts_with(in.floor); });
  if (in != std::end(Entrances)) {
    // Enter changes the state, so standing on the same floor doesn't open the window in each
    // frame.
    if (CMenState == in->from) Enter(in->to, in->open);
    return;
  }
  if (CMenState == MenState::开门 || CMenState == MenState::进入房间) CloseDoor(index);
  CMenState = MenState::未开门;
}

void ZhuchengPlayerManager::Enter(MenState state, void (*open)()) {
  CMenState = state;
  // No door belongs to this room, and -1 keeps CloseDoor from moving the one he passed before.
  if (CollisionName.starts_with("shop02")) index = -1;
  MainScene::Instance->HideLeftJoy();
  MapAction::CleanUIWithoutZhucheng();
  EnterMask::Show(false, true, {}, open);
}

void ZhuchengPlayerManager::OpenDoor(int index) const {
  constexpr float Way = 1;
  constexpr int Sounds[] = {0, AudioName::VSDoorOpen, AudioName::WeaponOpen};
  Slide(index, Way);
  // Doors 1, 3 and 5 become 0, 1 and 2 here; the first has no sound.
  if (const int sound = Sounds[(index - 1) / 2]) AudioManager::PlayAudio(sound);
}

void ZhuchengPlayerManager::CloseDoor(int index) const {
  if (index > 0) Slide(index, 0);
}
