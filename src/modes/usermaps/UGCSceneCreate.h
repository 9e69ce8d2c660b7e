// Builds the map that the fight is on, before the ground is joined and the ink is laid out. It stands on the scene's
// ground, ahead of what reads it.
#pragma once

#include "fight/paint/PaintColorController.h"

class UGCSceneCreate : public Component {
 public:
  static inline Ref<UGCSceneCreate> Instance;
  FIELDS()

  void OnCreated() override;
  void OnStarted() override;  // robots find their way on it

 private:
  void LoadOneMap(const std::string& name);
  static std::vector<PaintColorController::Paintable> Mechanisms();
  Routine Leave();
  std::vector<PaintColorController::Paintable> mechanisms;  // that take ink
};
