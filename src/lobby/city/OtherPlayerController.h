// Another player's figure on the square. While he is here himself it does what he does; else it passes its time.
#pragma once

#include "lobby/city/ZhuchengRobot.h"

class UIWrapper;

class OtherPlayerController : public ZhuchengRobot {
 public:
  int GameUserID = 0;    // his role
  Ref<UIWrapper> plate;  // has a mark while he is here
  bool IsHere() const { return isHere; }
  // What he tells of himself; when nothing more comes, he has gone.
  void StepTo(Vec3 place, Vec3 ahead, bool walks);
  void OtherPlayerSit(int chair);
  void Wave();
  void Show(const Item& gesture);
  void OnStarted() override;
  void OnFrame() override;

 private:
  void Come();
  void SetHere(bool here);
  void CheckDoors();
  void GoPath();  // a step
  bool isHere = false, walks = false;
  double heardAt = 0;  // real time
  Vec3 targetPosition{0}, ahead{0};
};
