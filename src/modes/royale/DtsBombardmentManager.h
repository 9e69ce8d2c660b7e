// Shells from the sky, when and where the plan of a battle royale has them. The table says how each salvo falls.
#pragma once

#include "engine/scene/component.h"

struct DTSBombardment;

class DtsBombardmentManager : public Component {
 public:
  FIELDS()
  void OnFrame() override { checkTimeDown(); }

 private:
  void checkTimeDown();  // whether a salvo is due
  Routine DtsBombardment(const DTSBombardment& salvo, Vec3 middle);
  size_t begun = 0;
};
