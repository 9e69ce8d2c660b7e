// Walks its object as a stick says: away from the camera when that is pushed up.
#pragma once

#include "engine/scene/component.h"

class CharacterBody;
class SceneObject;

class StickWalker : public Component {
 public:
  float speed = 2.6f;     // units a second, however far the stick is pushed
  float heading = 0;      // degrees: where "up" leads
  void Push(Vec2 stick);  // zero when it was let go
  bool Step();            // once a frame; whether he walks
  void SetMeasures(float radius, float height);

  void OnCreated() override;
  FIELDS(speed, heading)

  // Both kinds of the stick in a window; the one that the player chose is shown and tells `push`.
  static void Bind(const Tracked& owner, SceneObject& comesToThumb, SceneObject& hasItsPlace,
                   std::function<void(Vec2)> push);

 private:
  Ref<CharacterBody> body;
  Vec2 moveVec{0};
  float held = 0;  // seconds that the stick has been like that
};
