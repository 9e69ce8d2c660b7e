// Friends who are there, to be asked into the rank team.
#pragma once

#include <set>

#include "engine/base/json.h"
#include "ui/PlayerRow.h"

class UIWarpContent;

class InviteFriendItem : public PlayerRow {
 public:
  Ref<Text> state;
  Ref<UIWrapper> invite;
  FIELDS_AFTER(PlayerRow, state, invite)
};

class InviteFriendListUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CloseBtn, Close;
  Ref<UIWarpContent> Content;
  Ref<SceneObject> mEmpty;
  FIELDS_AFTER(UIMonoBase, CloseBtn, Close, Content, mEmpty)
};

class InviteFriendListUI : public UISingletonMono<InviteFriendListUI, InviteFriendListUIMono> {
 public:
  // {"cfs":[{"uid","name","step","state","grid","sex","tire","cloth","cc","ec"}]}
  static void Show(const Json& data);
  void OnStarted() override;

 private:
  void LoadFriendItem();
  void Fill(InviteFriendItem& row, const Json& friendly);
  void ItemClick(InviteFriendItem& row, int cfid);  // asks him
  Json::Array friends;
  std::set<int> _invitelist;  // whom he has asked
};
