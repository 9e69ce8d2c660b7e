// Friends and members of the own guild who are there, to be asked into a room or a team, or onto the square.
#pragma once

#include <set>

#include "core/GameEnums.h"
#include "data/Role.h"
#include "net/SocketLogic.h"
#include "ui/PlayerRow.h"

class Tabs;
class UIWarpContent;

class CustomInviteFriendItem : public PlayerRow {
 public:
  Ref<Text> StateText;
  Ref<Image> WeaponImg;
  Ref<UIWrapper> inviteBtn, hasInvite;
  FIELDS_AFTER(PlayerRow, StateText, WeaponImg, inviteBtn, hasInvite)
};

class CustomInviteFriendMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CloseBtn, CancleBtn, Back, Empty, mCall;  // mCall: asks everybody
  Ref<UIWrapper> InviteBtn, InviteBtnNo;                   // for the marked row; grey once he was asked
  Ref<Text> FriendCount;
  Ref<Tabs> mTabs;
  Ref<UIWarpContent> Content;
  FIELDS_AFTER(UIMonoBase, CloseBtn, CancleBtn, Back, Empty, mCall, InviteBtn, InviteBtnNo, FriendCount, mTabs, Content)
};

class CustomInviteFriendUI : public UISingletonMono<CustomInviteFriendUI, CustomInviteFriendMono> {
 public:
  static void Show(RoomMatchType kind);  // what they are asked into; None: the square
  void OnStarted() override;

 private:
  void GetFriendInfo();
  void GetCorpsInfo();
  void Ask(const std::function<void(OnReply)>& ask);
  void SetFriendArray(const Json& reply);
  void Fill(SceneObject& row, int index);
  void SelectItem(int index);
  void ShowInviteBtn();
  std::string GetUserState(const RoleFriend& person) const;
  std::string Refusal(const RoleFriend& person) const;  // why he can't be asked; empty when he can
  void Invite(const RoleFriend& person);
  void InviteCallBack(const RoleFriend& person);

  RoomMatchType roomMatchType{};
  bool ofGuild = false;
  std::vector<RoleFriend> FriendArray;
  int SelectIdx = 0;
  std::set<int> invitedlist;
};
