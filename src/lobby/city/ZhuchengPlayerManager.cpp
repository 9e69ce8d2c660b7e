#include "lobby/city/ZhuchengPlayerManager.h"

#include "core/GameDelegateMgr.h"
#include "lobby/city/CityCamera.h"
#include "lobby/walk/StickWalker.h"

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

void ZhuchengPlayerManager::OnFrame() {
  legs->heading = CityCamera::Instance->heading;
  const bool walks = !IsSeated() && legs->Step();
  SetWalk(walks);
  if (!walks) Fidget();
}
