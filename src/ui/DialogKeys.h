// The keys that answer a window: Enter presses the button that leads on, Esc the one that leads back. Templates say
// which ones. The newest of the open windows has the keys.
#pragma once

#include "engine/scene/component.h"

class Button;

class DialogKeys : public Component {
 public:
  // While one is hidden the other has both keys. Esc does with `enter` alone, but Enter without a button of its own
  // does nothing: it ends what one types.
  Ref<Button> enter, escape;
  bool leadsBack = true;  // whether Esc may press `enter`; else it asks whether to quit, as where no window is open
  FIELDS(enter, escape, leadsBack)

  // Once a frame. Whether such a window is open: then nobody else has a use for the keys.
  static bool Answer();
  static bool IsOpen();  // such a window

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  double since = 0;  // real seconds
};
