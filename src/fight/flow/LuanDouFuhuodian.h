// A pad on which fighters of a brawl come back.
#pragma once

#include "engine/scene/component.h"

class MeshVisual;

class LuanDouFuhuodian : public Component {
 public:
  int Loc = 1;             // the seat that starts here, 1..6
  Ref<SceneObject> Point;  // where one stands
  Ref<MeshVisual> Disc;    // shows whose it is
  int reliveCount = 0;     // who are coming back on it now
  FIELDS(Loc, Point, Disc, reliveCount)

  static Ref<LuanDouFuhuodian> GetFuhuodian(int loc);  // number 1 when there is none with that number
  static int GetFuhuodianLoc();                        // one to come back on; they take turns
  static Ref<LuanDouFuhuodian> GetRobotFuhuodian();    // any
  static int Count();
  void ChangeTaiziColor(int seat);
  void TaiziFuhuoStart();
  void TaiziFuhuoEnd();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void SetTaiziSpeed(float speed);
};
