// A team before its battle royale: who is there and who is ready, and the way into the match.
#pragma once

#include "data/TeamInfo.h"
#include "lobby/team/TeamRoom.h"
#include "ui/UILogic.h"

class RawImage;
class Text;

class DTSRoomUserItemMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Wenhao, Info;  // an empty seat, and a taken one
  Ref<UIWrapper> Info_Head;
  Ref<Text> Info_Name;
  Ref<UIWrapper> Info_Own, Info_Ready, Info_Wait;
  FIELDS_AFTER(UIMonoBase, Wenhao, Info, Info_Head, Info_Name, Info_Own, Info_Ready, Info_Wait)
  void Show(const TeamItemData* member);

 private:
  std::string drawn;  // what his portrait wears
};

class DTSRoomReadyUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> BackBtn, InviteBtn, Start, StartImg, ReadyImg, CancleImg, MarryingImg;
  std::vector<Ref<DTSRoomUserItemMono>> DTSRoomItem;
  FIELDS_AFTER(UIMonoBase, BackBtn, InviteBtn, Start, StartImg, ReadyImg, CancleImg, MarryingImg, DTSRoomItem)
};

class DTSRoomReadyUI : public UISingletonMono<DTSRoomReadyUI, DTSRoomReadyUIMono> {
 public:
  DTSRoomReadyUI() { UIType = UITypes::界面; }
  static void Show(TeamMatchType _type);
  void OnStarted() override;

 private:
  void Change();
  void RefieshDTSRoomUserInfo();
  void Leave();
  TeamMatchType _type = TeamMatchType::Solo;
  TeamRoom room;
};
