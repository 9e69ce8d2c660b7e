// Where fingers drag on the fight's screen: one area moves the fighter, one turns him and fires.
#pragma once

#include "engine/base/event.h"
#include "engine/ui/pointer.h"

class Image;

// What both have in common. Places are in units of the interface.
class FightJoy : public DragHandler {
 public:
  Event<Vec2, bool> OnJoyStickTouchBegin;  // always from (0, 0); isClick: on the fire button
  Event<Vec2> OnJoyStickTouchMove;
  Event<> OnJoyStickTouchEnd;
  bool isEnterJoy = false;     // a finger is on it
  Ref<SceneObject> JoyObject;  // the knob
  FIELDS(JoyObject)

  void Init();  // the knob rests where it is now
  void OnStarted() override { Init(); }
  void OnDisabled() override { isEnterJoy = false; }

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event = {}) override;  // code may end a touch, too

 protected:
  virtual void Begin(Vec3 place) = 0;
  virtual void Follow(const PointerEvent& event) = 0;
  virtual void Rest();
  Vec3 m_StartPos{0}, joyInitPos{0};
};

// Moves with the knob's distance from where the finger came down.
class FightLeftJoy : public FightJoy {
 public:
  static constexpr float MovementRange = 100;
  Ref<SceneObject> JoyBackObject;  // the ring around it; stands where the finger came down
  int JoyType = 1;                 // 1: the knob appears below the finger. Otherwise it has its fixed place.
  FIELDS_AFTER(FightJoy, JoyBackObject, JoyType)

  // Of the two kinds (parts "joy/Left1" and "joy/Left2") the one that the player chose, and the other one is hidden.
  // Where both are, neither comes up.
  static Ref<FightLeftJoy> Choose(SceneObject& comesToThumb, SceneObject& hasItsPlace);

 protected:
  void Begin(Vec3 place) override;
  void Follow(const PointerEvent& event) override;
  void Rest() override;

 private:
  void PlaceKnob(Vec3 offset);
};

// Moves with the finger's own steps, as on a screen of 960 x 540. The knob is the fire button: a touch that begins on
// it takes it along.
class FightRightJoy : public FightJoy {
 public:
  static constexpr float FireRadius = 40;
  float SelectSensitivity_x = 0.2f, SelectSensitivity_y = 0.2f;

 protected:
  void Begin(Vec3 place) override;
  void Follow(const PointerEvent& event) override;

 private:
  bool isClickFight = false;
};

// The tail from where the finger came down to the knob above it: the longest of its pictures that fits, stretched. When
// the finger is gone it shrinks to the shortest one, which fades.
class FightLeftJoyBack : public Component {
 public:
  float Speed = -20;  // units a second
  void OnStarted() override;
  void OnFrame() override;
  FIELDS(Speed)

 private:
  std::vector<Ref<Image>> list;  // the shortest first
  std::vector<float> heights;    // their own
  float height = 0;
};

// A picture below a stick that fades when the finger is gone.
class FightLeftJoyBack2 : public Component {
 public:
  void OnFrame() override;
  FIELDS()
};

// Looks around the fighter for as long as it is touched; then the camera follows him again. For those who only look on.
class FightLookJoy : public FightLeftJoy {
 protected:
  void Begin(Vec3 place) override;
  void Follow(const PointerEvent& event) override;
  void Rest() override;

 private:
  void Orbit(Vec2 moved);
};
