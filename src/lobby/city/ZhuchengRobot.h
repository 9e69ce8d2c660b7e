// Somebody who passes his time on the square: strolls about, looks at the shop, rests on a bench, and greets who talks
// to him.
#pragma once

#include "lobby/city/CityPerson.h"

class NavAgent;

class ZhuchengRobot : public CityPerson {
 public:
  void ZCClick();  // he turns to the camera and greets
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  Routine Live();
  Routine RestOnBench();
  void GetUp();
  bool IsWalking() const;
  Ref<NavAgent> PAgent;
  double greetsUntil = 0;  // game time
};
