// An item point of a map tells the own fighter when he comes near it, and when he leaves.
#pragma once

#include "engine/scene/component.h"

class MapItemBehaviour : public Component {
 public:
  int BoxID = 0;
  float distence = 3;  // metres
  FIELDS(BoxID, distence)
  void OnStarted() override { Run(CheckDistence()); }

 private:
  Routine CheckDistence();
  bool isEnter = false;
};

// Marks a place of a map's scheme in a scene.
class MapPositionBehaver : public Component {
 public:
  int MpaId = 0, SchemeId = 0;
  FIELDS(MpaId, SchemeId)
};
