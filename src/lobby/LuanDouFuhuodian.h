// A pad on which fighters of a brawl come back.
#pragma once

#include "engine/scene/component.h"

class LuanDouFuhuodian : public Component {
 public:
  int Loc = 1;
  Ref<SceneObject> Point;
  FIELDS(Loc, Point)

  static Ref<LuanDouFuhuodian> GetFuhuodian(int loc);  // the first one when there is none with that number
  static int GetFuhuodianLoc();                        // one to come back on
  static Vec3 GetRobotFuhuodian();
  void ChangeTaiziColor(int seat);
  void TaiziFuhuoStart();
  void TaiziFuhuoEnd();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void SetSpeed(float speed);
  int reliving = 0;
};
