#include "fight/hud/FightJoy.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/render/renderers.h"

static const RegisterComponent<FightLeftJoy> left;
static const RegisterComponent<FightRightJoy> right;

void FightJoy::Init() {
  if (JoyObject) joyInitPos = JoyObject->LocalPosition();
}

void FightJoy::OnPointerDown(const PointerEvent& event) {
  if (GameCache::RoomInfo->isWatchBattleStyle) return;
  isEnterJoy = true;
  m_StartPos = event.world;
  Begin(event.world);
}

void FightJoy::OnDrag(const PointerEvent& event) {
  if (!GameCache::RoomInfo->isWatchBattleStyle) Follow(event);
}

void FightJoy::OnPointerUp(const PointerEvent&) {
  isEnterJoy = false;
  OnJoyStickTouchEnd.Raise();
  Rest();
}

void FightJoy::Rest() {
  if (JoyObject) JoyObject->SetLocalPosition(joyInitPos);
}

// Movement

void FightLeftJoy::PlaceKnob(Vec3 offset) {
  if (!JoyObject) return;
  if (JoyType == 1)
    JoyObject->SetPosition(m_StartPos + offset);
  else
    JoyObject->SetLocalPosition(joyInitPos + offset);
}

void FightLeftJoy::Begin(Vec3 place) {
  if (JoyType == 1) {
    JoyObject->SetActive(true);
    JoyBackObject->SetActive(true);
    JoyBackObject->SetPosition(place);
  }
  PlaceKnob(Vec3(0));
  OnJoyStickTouchBegin.Raise(Vec2(0), false);
}

void FightLeftJoy::Follow(const PointerEvent& event) {
  Vec3 offset(Vec2(event.world - m_StartPos), 0);
  if (glm::length(offset) > MovementRange) offset = glm::normalize(offset) * MovementRange;
  PlaceKnob(offset);
  OnJoyStickTouchMove.Raise(Vec2(offset));
}

void FightLeftJoy::Rest() {
  if (JoyType == 1)
    JoyObject->SetActive(false);
  else
    FightJoy::Rest();
}

// Aim and fire

void FightRightJoy::Begin(Vec3 place) {
  isClickFight = JoyObject && JoyObject->Active() && glm::distance(JoyObject->Position(), place) < FireRadius;
  OnJoyStickTouchBegin.Raise(Vec2(0), isClickFight);
  if (isClickFight) JoyObject->SetPosition(place);
}

void FightRightJoy::Follow(const PointerEvent& event) {
  if (isClickFight) JoyObject->SetPosition(event.world);
  const Vec2 screen(Screen::Width(), Screen::Height());
  OnJoyStickTouchMove.Raise(event.moved * Vec2(960, 540) / screen * Vec2(SelectSensitivity_x, SelectSensitivity_y) *
                            2.0f);
}
