// Buttons of which the closed ones take no place: those below a row, column or grid, or those in `slots`.
#pragma once

#include "engine/scene/component.h"

class FunctionButton;

class FunctionRow : public Component {
 public:
  // Where no layout places them: the open ones stand in the first places that were given to these.
  std::vector<Ref<SceneObject>> slots;
  void ResetBtnPos();
  void OnStarted() override;
  FIELDS(slots)

 private:
  struct Entry {
    Ref<FunctionButton> button;
    Ref<SceneObject> holder;  // stands in the row; the button itself, or what is around it
  };
  std::vector<Entry> entries;
  std::vector<Vec3> places;
};
