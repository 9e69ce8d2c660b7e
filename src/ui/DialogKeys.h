// The keys that answer a window: Enter presses the button that leads on, Esc the one that leads back. Templates say
// which ones. The newest of the open windows has the keys.
#pragma once

#include "engine/scene/component.h"

class Button;

class DialogKeys : public Component {
 public:
  Ref<Button> enter, escape;  // while one is missing or hidden, the other has both keys
  FIELDS(enter, escape)

  // Once a frame. Whether such a window is open: then nobody else has a use for the keys.
  static bool Answer();

  void OnEnabled() override;
  void OnDisabled() override;
};
