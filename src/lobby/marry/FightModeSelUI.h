// What to play: an ordinary match, one of the day's two other kinds, or a room of one's own. A match begins with a
// team.
#pragma once

#include "ui/UILogic.h"

class Image;

class FightModeSelUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CloseBtn, MatchBtn, UserDefinedBtn, RanDomBtn1, RanDomBtn2;
  // What the day's buttons show: the kind, and a badge on brawls
  Ref<Image> RanDomBtn1_Img, RanDomBtn1_LDImg, RanDomBtn2_Img, RanDomBtn2_LDImg;
  FIELDS_AFTER(UIMonoBase, CloseBtn, MatchBtn, UserDefinedBtn, RanDomBtn1, RanDomBtn2, RanDomBtn1_Img, RanDomBtn1_LDImg,
               RanDomBtn2_Img, RanDomBtn2_LDImg)
};

class FightModeSelUI : public UISingletonMono<FightModeSelUI, FightModeSelUIMono> {
 public:
  static void Show();
  void GetFightTeamUI(int modeType);  // a team for that fight style
  void RandomType();
  void WindowShow();  // again, once the team has been left
  void OnStarted() override;

  int rantp1 = 0, rantp2 = 0;  // fight styles of the day's buttons
  bool isGuider = false;       // a lesson leads him through
};
