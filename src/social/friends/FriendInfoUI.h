// The friends window: friends, players to add, messages, blocked players.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "data/Role.h"
#include "engine/base/names.h"
#include "ui/PlayerRow.h"

class InputField;
class Tabs;
class UIWarpContent;

ENUM(FriendOprType, 好友 = 1, 添加, 消息, 屏蔽)

class FrienderItem : public PlayerRow {
 public:
  std::vector<Ref<UIWrapper>> mButtons;  // what can be done at once, from the right
  Ref<Text> mState;                      // what he does now
  FIELDS_AFTER(PlayerRow, mButtons, mState)
};

// Somebody asks to be a friend, or something is told.
class FriendAskItem : public UIMonoBase {
 public:
  Ref<Text> mEvent, mTime;
  Ref<UIWrapper> mRefuseBtn, mAgreeBtn, mSureBtn, mLookBtn;
  FIELDS_AFTER(UIMonoBase, mEvent, mTime, mRefuseBtn, mAgreeBtn, mSureBtn, mLookBtn)
};

class FriendInfoUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back;
  Ref<Tabs> mTabs;
  Ref<UIWarpContent> warpContent1, warpContent4;  // players; messages
  Ref<Text> TiShi;                                // why the list is empty
  Ref<UIWrapper> mFind;                           // where friends come from, for who has none
  Ref<SceneObject> UnderBg;                       // the search
  Ref<UIWrapper> UnderBg_Search;
  Ref<InputField> UnderBg_InputField1;
  FIELDS_AFTER(UIMonoBase, Back, mTabs, warpContent1, warpContent4, TiShi, mFind, UnderBg, UnderBg_Search,
               UnderBg_InputField1)
};

class FriendInfoUI : public UISingletonMono<FriendInfoUI, FriendInfoUIMono> {
 public:
  FriendInfoUI() { UIType = UITypes::界面; }
  static void Show(FriendOprType type, std::function<void()> closeBack = {});  // runs after the window has closed
  void OnStarted() override;

 private:
  void ShowTab(FriendOprType tab);
  void AskPlayers(int kind, const std::string& name);
  void AskMessages();
  void AskStates();
  std::string StateOf(int player) const;
  void Draw();
  void Fill(FrienderItem& row, int index);
  void FillMessage(FriendAskItem& row, int index);
  void ClickRow(int index);
  void OnSearch();
  void Forget(int id);  // a row of this player, or of this message
  void FriendChangeCallBack();

  FriendOprType type = FriendOprType::好友;
  std::function<void()> closeBack;
  std::vector<RoleFriend> FriendList, messages;
  std::optional<std::map<int, int>> states;  // of the friends who are there, once that is known
  int selectIndex = -1;
};
