// Somebody who passes his time on the square: strolls about, looks at the shop, rests on a bench, and greets who talks
// to him.
#pragma once

#include "lobby/city/CityPerson.h"

class ZhuchengRobot : public CityPerson {
 public:
  void ZCClick();         // he turns to the camera and greets
  void Visit(Vec3 whom);  // he comes to somebody's side, and stays there for a moment
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 protected:
  void BeginToLive();
  void EndToLive();  // stands where he is, and waits for what he is told
  void GetUp();

 private:
  Routine Live();
  Routine RestOnBench();
  Routine GoTo(Vec3 whom);
  bool IsWalking() const;
  Running life;
  double greetsUntil = 0;  // game time
};
