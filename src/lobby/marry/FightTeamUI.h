// The team before its match: who is in it, whether everybody is ready, and what the owner calls it. It follows the room
// until the match is found.
#pragma once

#include "ui/UILogic.h"

class InputField;
class RoomUserInfo;
class Text;

class FightTeamUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> BackBtn, ChatBtn, InviteBtn, Start;
  Ref<UIWrapper> StartBtn, ReadyBtn, CancleBtn;  // faces of `Start`
  Ref<InputField> InputRoomName;
  Ref<Text> InputRoomName_ID;
  Ref<UIWrapper> PenImg;
  Ref<Text> Mode_TypeCn;
  Ref<UIWrapper> Item7;  // the fourth member's place
  FIELDS_AFTER(UIMonoBase, BackBtn, ChatBtn, InviteBtn, Start, StartBtn, ReadyBtn, CancleBtn, InputRoomName,
               InputRoomName_ID, PenImg, Mode_TypeCn, Item7)
};

class FightTeamUI : public UISingletonMono<FightTeamUI, FightTeamUIMono> {
 public:
  FightTeamUI() { UIType = UITypes::界面; }
  static void Show(int rantp);  // a fight style
  static void Join(int grid);   // somebody else's team, who has invited him
  void Change();                // draws everything anew
  void DoStart();               // the large button
  void OnStarted() override;

 private:
  void ShowMode(int style);
  void RefreshModeType();
  void RefreshReadyState();
  Routine DrawHead(Ref<UIWrapper> icon, std::shared_ptr<RoomUserInfo> member);
  void RoomOwnerStart();
  void OnInputRoomName();
  void Rename(const std::string& text);
  void Follow();  // what the servers tell of the room
  void Leave();

  int rantp = 0;
  std::shared_ptr<RoomUserInfo> ruinfo;  // the player's own place
  double lastDoStartTime = 0;            // game time
  bool isMatching = false;
};
