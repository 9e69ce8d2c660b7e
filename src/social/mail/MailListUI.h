// The mailbox: letters on the left, the chosen one with its gifts on the right.
#pragma once

#include "ui/UILogic.h"

class ClaimAll;
class Json;
class Text;
class UIWarpContent;

class MailListItemMono : public UIMonoBase {
 public:
  Ref<Text> sendName, leader, Day;  // leader: the title; Day: the time left
  Ref<UIWrapper> SelImage, icon;
  Ref<SceneObject> mGift;  // waits in it
  FIELDS_AFTER(UIMonoBase, sendName, leader, Day, SelImage, icon, mGift)
};

class MailListUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CloseBtn, ReceiveBtn, DeleteBtn;
  Ref<SceneObject> NoMail, LeftBg, RightContent, YlqImg, RewardContent;
  Ref<UIWarpContent> Content;
  Ref<ClaimAll> mAll;
  Ref<Text> RootNumText, sendNameText, sendTimeText, sendTittleText, CountText, sendCountText;
  FIELDS_AFTER(UIMonoBase, mAll, CloseBtn, ReceiveBtn, DeleteBtn, NoMail, LeftBg, RightContent, YlqImg, RewardContent,
               Content, RootNumText, sendNameText, sendTimeText, sendTittleText, CountText, sendCountText)
};

class MailListUI : public UISingletonMono<MailListUI, MailListUIMono> {
 public:
  MailListUI() { UIType = UITypes::界面; }
  static void Show();
  static void SearchMailList();  // asks for what is new

  void OnStarted() override;

 private:
  void Refresh();
  void Fill(MailListItemMono& row, const Json& mail);
  void ShowMail(const Json& mail);
  void Ask(int operation, const char* done);
  int chaMailID = 0;  // the chosen one
};
