/*
 * Turns touches into stick events for walking, aiming and looking around. The base class keeps the
 * order of a touch, Begin, Follow and Rest, and the sticks fill in these steps; what the movement
 * does is up to those who listen to the events. The left stick either appears under the thumb or
 * has a fixed place, and two small components draw its tail and its fading. The looking stick
 * moves the camera itself and switches off its following meanwhile.
 */
#include "fight/hud/FightJoy.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "fight/camera/CameraFlowFighting.h"

static const RegisterComponent<FightLeftJoy> left;
static const RegisterComponent<FightRightJoy> right;
static const RegisterComponent<FightLeftJoyBack> back;
static const RegisterComponent<FightLeftJoyBack2> fading;
static const RegisterComponent<FightLookJoy> look;

void FightJoy::Init() {
  // Remembers where the knob rests, so it must be called again after the knob was given another
  // place.
  if (JoyObject) joyInitPos = JoyObject->LocalPosition();
}

void FightJoy::OnPointerDown(const PointerEvent& event) {
  isEnterJoy = true;
  // Set before Begin, which may already place the knob relative to it.
  m_StartPos = event.world;
  Begin(event.world);
}

void FightJoy::OnDrag(const PointerEvent& event) { Follow(event); }

void FightJoy::OnPointerUp(const PointerEvent&) {
  isEnterJoy = false;
  // Listeners hear of the end before the knob goes back, with isEnterJoy already false.
  OnJoyStickTouchEnd.Raise();
  Rest();
}

void FightJoy::Rest() {
  if (JoyObject) JoyObject->SetLocalPosition(joyInitPos);
}

// Movement

Ref<FightLeftJoy> FightLeftJoy::Choose(SceneObject& comesToThumb, SceneObject& hasItsPlace) {
  const bool floating = PrefsService::getSelectJoy() == 1;
  // Read before either is switched: if both are hidden, a change of the setting must not bring a
  // stick back onto the screen.
  const bool shown = comesToThumb.ActiveSelf() || hasItsPlace.ActiveSelf();
  comesToThumb.SetActive(shown && floating);
  hasItsPlace.SetActive(shown && !floating);
  const Ref<FightLeftJoy> chosen = (floating ? comesToThumb : hasItsPlace).GetBelow<FightLeftJoy>();
  chosen->Init();
  return chosen;
}

void FightLeftJoy::PlaceKnob(Vec3 offset) {
  if (!JoyObject) return;
  // A floating knob is placed in world coordinates around the touch, a fixed one in local
  // coordinates around its resting place.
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
  // Cuts the offset to the range and keeps its direction: with a range of 100, (300, 400) becomes
  // (60, 80). Only an offset that is too long is normalised, so a finger that hasn't moved causes
  // no division by zero.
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
  // Decided once, at the start of the touch, and valid until the next one: a finger that slides
  // onto the button later doesn't fire, and one that leaves it keeps dragging it along.
  isClickFight = JoyObject && JoyObject->Active() && glm::distance(JoyObject->Position(), place) < FireRadius;
  OnJoyStickTouchBegin.Raise(Vec2(0), isClickFight);
  if (isClickFight) JoyObject->SetPosition(place);
}

void FightRightJoy::Follow(const PointerEvent& event) {
  if (isClickFight) JoyObject->SetPosition(event.world);
  const Vec2 screen(Screen::Width(), Screen::Height());
  // Measures the movement against a screen of 960 by 540, so the same share of any screen turns
  // equally far. On 1920 by 1080, 10 pixels become 5, and the factor 2 makes them 10 at a
  // sensitivity of 1.
  OnJoyStickTouchMove.Raise(event.moved * Vec2(960, 540) / screen * Vec2(SelectSensitivity_x, SelectSensitivity_y) *
                            2.0f);
}

// The tail

void FightLeftJoyBack::OnStarted() {
  // The children must be ordered from the shortest picture to the longest, and there must be at
  // least one, since OnFrame relies on both.
  for (const SceneObject* const picture : Object().Children()) {
    list.push_back(picture->Get<Image>());
    heights.push_back(picture->GetRect()->Size().y);
  }
}

void FightLeftJoyBack::OnFrame() {
  const SceneObject& knob = *Object().GetAbove<FightLeftJoy>()->JoyObject;
  if (knob.ActiveSelf()) {
    const Vec2 way(knob.Position() - Position());
    height = glm::length(way);
    // The picture points up at 0 degrees: a knob straight above gives 0, one to the right gives
    // -90.
    Object().SetLocalEuler({0, 0, glm::degrees(std::atan2(-way.x, way.y))});
    list[0]->SetAlpha(1);
  } else {
    height = std::max(heights[0], height + Speed * Time::Delta());
    // Fading begins only when the tail is back at the first picture's height, and takes half a
    // second from full alpha.
    if (height == heights[0]) list[0]->SetAlpha(std::max(0.0f, list[0]->colour.a - 2 * Time::Delta()));
  }
  // Searches down for the longest picture that fits: with heights 50, 100 and 200, a tail of 120
  // takes the second. It stops at index 0, so a very short tail still has a picture, and the
  // unsigned index can't wrap around.
  size_t longest = list.size() - 1;
  while (longest > 0 && heights[longest] > height) --longest;
  for (size_t i = 0; i < list.size(); ++i) list[i]->Object().SetActive(i == longest);
  list[longest]->Object().GetRect()->SetHeight(std::max(height, heights[0]));
}

void FightLeftJoyBack2::OnFrame() {
  Image& image = *Get<Image>();
  const bool isTouched = Object().GetAbove<FightLeftJoy>()->isEnterJoy;
  image.SetAlpha(isTouched ? 1 : std::max(0.0f, image.colour.a - 2 * Time::Delta()));
}

// Looking around

void FightLookJoy::Begin(Vec3 place) {
  if (JoyBackObject) JoyBackObject->SetActive(true);
  // The camera's own following would otherwise work against Orbit; Rest switches it on again.
  LiveForEver::CameraFlow->SetEnabled(false);
  FightLeftJoy::Begin(place);
}

void FightLookJoy::Follow(const PointerEvent& event) {
  FightLeftJoy::Follow(event);
  if (isEnterJoy) Orbit(event.moved);
}

void FightLookJoy::Rest() {
  if (JoyBackObject) JoyBackObject->SetActive(false);
  LiveForEver::CameraFlow->SetEnabled(true);
  FightLeftJoy::Rest();
}

void FightLookJoy::Orbit(Vec2 moved) {
  constexpr Vec2 Speed{40, 20};  // degrees a second for a step of a pixel
  constexpr float Lowest = 0.1f, Highest = 10;
  SceneObject& eye = LiveForEver::CameraFlow->Object();
  const SceneObject& centre = *LiveForEver::CameraFlow->flowGameObject;
  // 10 pixels to the right in a frame of 0.02 s make 10 * 40 * 0.02 = 8 degrees.
  const Vec2 turn = moved * Speed * Time::Delta();
  const Quat around = AngleAxis(turn.x, centre.UpAxis()) * AngleAxis(turn.y, centre.RightAxis());
  Vec3 place = centre.Position() + around * (eye.Position() - centre.Position());
  // Keeps the eye between the two heights. Where this cuts in, the distance to the centre changes,
  // so the eye is turned to the centre only after it has been moved.
  place.y = std::clamp(place.y, Lowest, Highest);
  eye.SetPosition(place);
  eye.LookAt(centre.Position());
}
