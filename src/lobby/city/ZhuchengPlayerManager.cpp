#include "lobby/city/ZhuchengPlayerManager.h"

#include "core/AudioManager.h"
#include "core/GameDelegateMgr.h"
#include "core/SettingUtil.h"
#include "engine/physics/physics.h"
#include "engine/scene/tween.h"
#include "lobby/FightGameList.h"
#include "lobby/city/CameraIn2DZhucheng.h"
#include "lobby/city/ChairUI.h"
#include "lobby/walk/StickWalker.h"
#include "startup/EnterMask.h"
#include "ui/Screens.h"
#include "ui/TipUI.h"

namespace {

// By the name of the floor
struct Step {
  std::string_view floor;
  int door;
};
constexpr Step Steps[] = {{"JJCCF", 1}, {"ShoeCF", 3}, {"ClothCF", 5}};
struct Entrance {
  std::string_view floor;
  void (*open)();
};
constexpr Entrance Entrances[] = {{"jjc", [] { FightGameList::Show(false); }},
                                  {"shop01", [] { Screens::Open("ShopUI2"); }},
                                  {"shop", [] { Screens::Open("ShopUI2"); }}};

// Both wings, each to its side
void Slide(int index, float way) {
  constexpr float Seconds = 0.4f;
  for (int wing = 0; wing < 2; ++wing)
    if (const Ref<SceneObject> door = SceneObject::FindActive(Format("ZC_men{}", index + wing)))
      Tween::MoveLocalX(door->Child(0), wing ? way : -way, Seconds);
}

}  // namespace

void ZhuchengPlayerManager::OnCreated() {
  Instance = this;
  legs = Object().Add<StickWalker>();
  legs->speed = 4;
  legs->SetMeasures(0.4f, 1.7f);
}

void ZhuchengPlayerManager::OnStarted() {
  GameDelegateMgr::RegEquipChange(*this, [this] { Wear(CharacterLook::Own()); });
  Wear(CharacterLook::Own());
}

void ZhuchengPlayerManager::Push(Vec2 stick) { legs->Push(IsSeated() ? Vec2(0) : stick); }

void ZhuchengPlayerManager::SitDown(ChairAndHandrailController& chair) {
  if (IsSeated()) return;
  if (!Sit(chair)) return TipUI::Show("没座位了！");
  Push(Vec2(0));
  CameraIn2DZhucheng::Instance->SetSitCam(Object());
  ChairUI::Show();
}

void ZhuchengPlayerManager::OnFrame() {
  legs->heading = CameraIn2DZhucheng::Instance->heading;
  const bool walks = !IsSeated() && legs->Step();
  SetWalk(walks);
  if (walks)
    CheckFloor();
  else
    Fidget();
}

void ZhuchengPlayerManager::CheckFloor() {
  constexpr float Knees = 0.5f, Depth = 2;
  const Hit floor = Physics::Ray(Position() + Up * Knees, -Up, Depth, SettingUtil::floorRayLayer);
  if (!floor) return;
  const std::string& name = floor.Object().Name();
  if (const auto step = std::ranges::find(Steps, name, &Step::floor); step != std::end(Steps)) {
    index = step->door;
    if (std::exchange(CMenState, MenState::开门) == MenState::未开门) OpenDoor(index);
  } else if (const auto in = std::ranges::find(Entrances, name, &Entrance::floor); in != std::end(Entrances)) {
    if (CMenState == MenState::开门) Enter(in->open);
  } else if (std::exchange(CMenState, MenState::未开门) != MenState::未开门) {
    CloseDoor(index);
  }
}

void ZhuchengPlayerManager::Enter(void (*open)()) {
  CMenState = MenState::进入房间;
  Push(Vec2(0));
  EnterMask::Show(true, {}, open);
}

void ZhuchengPlayerManager::OpenDoor(int index) const {
  constexpr float Way = 0.52f;
  constexpr int Sounds[] = {0, AudioName::VSDoorOpen, AudioName::WeaponOpen};
  if (const int sound = Sounds[(index - 1) / 2]) AudioManager::PlayAudio(sound);
  Slide(index, Way);
}

void ZhuchengPlayerManager::CloseDoor(int index) const { Slide(index, 0); }
