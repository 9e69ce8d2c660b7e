// State machines that drive nodes by clips.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/component.h"

// A parameter's or state's name, interned once: static const AnimName speed("Speed");
class AnimName {
 public:
  explicit AnimName(std::string_view name);
  AnimName(const char* name) : AnimName(std::string_view(name)) {}
  const std::string& Text() const;
  bool operator==(const AnimName&) const = default;
  int id;
};

struct AnimClip;
struct AnimController;

class Animator : public Component {
 public:
  std::shared_ptr<AnimController> controller;
  float speed = 1;

  // Writes are dropped while there is no controller or the object is inactive; unknown names are ignored.
  void Set(AnimName parameter, float value);
  void Set(AnimName parameter, int value);
  void Set(AnimName parameter, bool value);
  void Trigger(AnimName parameter);  // stays until a transition uses it
  void ResetTrigger(AnimName parameter);
  float GetFloat(AnimName parameter) const;
  int GetInt(AnimName parameter) const;
  bool GetBool(AnimName parameter) const;

  void SetController(std::shared_ptr<AnimController> controller);  // starts again
  // Another clip in place of one of the controller's, by its name.
  void Override(std::string_view clip, std::shared_ptr<AnimClip> with);
  void Play(AnimName state, int layer = 0, float blendSeconds = 0);
  AnimName State(int layer = 0) const;
  float StateTime(int layer = 0) const;  // passes since the state began; 1 at the end of the first
  bool InTransition(int layer = 0) const;
  void SetLayerWeight(int layer, float weight);

  // Clip events call the handlers of their name on the animator's object, during the animation step.
  void On(std::string_view event, const Tracked& owner, std::function<void(const std::string& argument)> handler);

  void OnEnabled() override;
  ~Animator() override;
  FIELDS(controller, speed)

 private:
  friend class AnimationSystem;
  struct State_;
  std::unique_ptr<State_> state;
};
