// The name of a key, on the button that the key presses; only who has a mouse sees it. Both follow the button: where
// that is hidden, covered or gone, there is no name, and the key does nothing.
//
//   <button name="Bag" ...><use part="KeyCap" act="Bag" rect="0,-30,0,20"/></button>
#pragma once

#include "engine/scene/component.h"
#include "ui/GameKeys.h"

class KeyCap : public Component {
 public:
  KeyAct act = KeyAct::Jump;
  bool presses = true;  // false: what it stands on looks at the key itself
  FIELDS(act, presses)
  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override { Release(); }

 private:
  void Press();
  void Release();
  int Finger() const;
  bool holds = false;
};
