// One fighter on a score list.
#pragma once

#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "ui/Gradient.h"
#include "ui/UIWrapper.h"

class ResultItem : public Component {
 public:
  Ref<Text> Grade, Name, Score, KD;
  Ref<UIWrapper> Head, Weapon, Rank, AddFriend;
  Ref<Gradient> ColorGradient;
  Ref<Image> HeadBG1Image;
  Ref<SceneObject> MVP;
  FIELDS(Grade, Name, Score, KD, Head, Weapon, Rank, AddFriend, ColorGradient, HeadBG1Image, MVP)

  // The seat keeps what its fighter did; false when he is gone.
  static bool TakeFigures(class RoomUserInfo& seat);
  void SetRoomUserInfo(RoomInfo::Seat seat);
  void ShowScore(int score);
  void SetItemColor(const Colour& colour);
  void DoPlayeTween();  // slides in from the right

 private:
  RoomInfo::Seat _roomUserInfo;
};
