// The super jump: straight up as an ink-fish, over the map, and down as a person. Enabled from the jump on; disabling
// it ends a flight where it is.
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/tween.h"

class CameraFilter;
class PlayerControllerManager;
struct Hit;

class FlyController : public Component {
 public:
  void Init(PlayerControllerManager& fighter);
  // To the floor there; `heading` in degrees: turned that way.
  void Fly(Vec3 target, std::optional<float> heading = {});
  void Jump(Vec3 target);                     // the same, and the other clients see it
  static Hit GetGroundHitPoint(Vec3 target);  // where a jump there leads; no hit: nowhere
  bool IsFly = false;
  FIELDS()

  void SetButton(bool shown);  // what the own player presses
  void SetCameraEff(bool on);
  void SetMoving(bool byItself);  // false: whoever asks moves the fighter
  void OnDisabled() override;

 private:
  struct Path {
    Vec3 top, next, landing;
  };
  Routine Flight(Path path, std::optional<float> heading);
  Routine Tail(Ref<SceneObject> bone);
  void TakeCamera(float seconds);
  void LowerCamera();
  void ReturnCamera();
  void PVECheckGameOver();
  void HideEffects();
  void Show(const char* effect, const Ref<SceneObject>& on, Vec3 place, Vec3 turn);

  Ref<PlayerControllerManager> pcm;
  Ref<CameraFilter> filter;
  Ref<SceneObject> camera;            // while the flight leads it
  Vec3 originPos{0}, originEuler{0};  // where it was then, seen from the fighter
  std::vector<Ref<SceneObject>> shown;
  Scope flight;
};

// A pad that throws fighters to a place.
class FlyTrigger : public Component {
 public:
  Ref<SceneObject> nextPoint;
  FIELDS(nextPoint)
  void OnEnabled() override;
  void OnContactBegan(const Contact& contact) override;

 private:
  Routine Announce();
  bool _isFly = false;  // it threw the own player a moment ago
};
