// The own fighter is out: how he did, and what becomes of his team. From here one watches a mate, or ends it.
#pragma once

#include "ui/UILogic.h"

class DTSPlayInfoItem;
class Text;

class DTSFightResult1Mono : public UIMonoBase {
 public:
  Ref<UIWrapper> LookBtn, ShareBtn, CloseBtn, Head;
  Ref<Text> Name, TeamStateText, KillNumText, SurplusNumText;
  Ref<Rect> Panel, Own;  // the second in the first
  std::vector<Ref<DTSPlayInfoItem>> TeamGroup;
  FIELDS_AFTER(UIMonoBase, LookBtn, ShareBtn, CloseBtn, Name, TeamStateText, KillNumText, SurplusNumText, Head, Panel,
               Own, TeamGroup)
};

class DTSFightResult1 : public UISingletonMono<DTSFightResult1, DTSFightResult1Mono> {
 public:
  DTSFightResult1() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;
  void OnFrame() override;

 private:
  void ShowOwn();
  void ShowOthers();
  void ShowAlone();
  void Watch();
  void Leave();
  bool isLeaving = false;
};
