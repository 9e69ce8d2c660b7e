// The finger that leads into a function when it opens: first to its button in the lobby, then to what matters in its
// window, also in another scene. It finds both by what they are, not by where they lie, and gives up when the player
// goes elsewhere.
#pragma once

#include "data/FunctionOpenData.h"
#include "engine/scene/component.h"

class GuiderClick : public Component {
 public:
  static inline Ref<GuiderClick> Instance;  // while one leads
  // Another one ends. `done` runs at the end, however that comes, and learns whether he followed its first step.
  static void Show(FunctionType type, std::function<void(bool followed)> done = {});
  FunctionType FuncType = FunctionType::None;
  FIELDS()
  void OnDestroyed() override;

 private:
  Routine Lead();
  Routine Point(Ref<SceneObject> node, std::string text);
  std::function<void(bool)> done;
  bool goesOn = true, followed = false, points = false;
};
