// Makes gestures with a figure: greets, dances, cheers. Each ends by itself, also those whose move goes on for ever.
#pragma once

#include "engine/scene/component.h"

struct Item;

class GesturePlayer : public Component {
 public:
  // `part`: who the figure is of those that take part, the first one 0. Further ones do as the last part says.
  void Play(const Item& gesture, int part = 0);
  void Stop();
  bool Playing() const { return !running.Done(); }
  void OnDisabled() override { Clear(); }
  FIELDS()

 private:
  Routine Run(std::string move);
  void Trigger(const std::string& name) const;
  void ShowEffect(int art);
  void Clear();
  Running running;
  std::vector<Ref<SceneObject>> effects;
};
