// State machines that drive nodes by clips.
#pragma once

#include "engine/anim/clip.h"
#include "engine/scene/component.h"

class Animator : public Component {
 public:
  std::shared_ptr<AnimController> controller;
  float speed = 1;  // 0 freezes, negative plays backwards

  // Writes are dropped while there is no controller or the object is inactive. So are unknown names and wrong kinds.
  void Set(AnimName parameter, float value);
  void Set(AnimName parameter, int value);
  void Set(AnimName parameter, bool value);
  void Trigger(AnimName parameter);  // stays until a transition uses it
  void ResetTrigger(AnimName parameter);
  float GetFloat(AnimName parameter) const;
  int GetInt(AnimName parameter) const;
  bool GetBool(AnimName parameter) const;
  bool Has(AnimName parameter) const;
  bool HasState(AnimName state, int layer = 0) const;
  int LayerCount() const;

  void SetController(std::shared_ptr<AnimController> controller);  // starts again, as showing the object does
  // Another clip in place of one of the controller's, by its name.
  void Override(std::string_view clip, std::shared_ptr<AnimClip> with);
  void Play(AnimName state, int layer = 0, float blendSeconds = 0, float from = 0);  // from: passes, 1 is the end
  AnimName State(int layer = 0) const;
  float StateTime(int layer = 0) const;  // passes since the state began; 1 at the end of the first
  bool InTransition(int layer = 0) const;
  void SetLayerWeight(int layer, float weight);

  // Clip events call the handlers of their name on the animator's object, during the animation step.
  void On(std::string_view event, const Tracked& owner, std::function<void(const std::string& argument)> handler);

  Animator();
  ~Animator() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFieldsSet() override;
  FIELDS(controller, speed)

 private:
  friend class AnimationStep;
  struct Machine;
  std::unique_ptr<Machine> machine;
};
