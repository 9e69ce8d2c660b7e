// For developers: boards the cannon of a tower push and fires it from wherever one stands.
#pragma once

#include "dev/DebugPanel.h"

class TowerTest : public DebugPanel {
 public:
  static inline Ref<TowerTest> Instance;
  void OnCreated() override { Instance = this; }
  void OnStarted() override;
  void OnFrame() override;
  FIELDS()

 private:
  Ref<SceneObject> board, fire;
};
