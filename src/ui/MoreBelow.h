// On a scroll: a mark that is shown while there is more to read further down.
//
//   <scroll name="Letter" components="MoreBelow" mark="/Root/More">
#pragma once

#include "engine/scene/component.h"

class MoreBelow : public Component {
 public:
  Ref<SceneObject> mark;
  FIELDS(mark)
  void OnLateFrame() override;
};
