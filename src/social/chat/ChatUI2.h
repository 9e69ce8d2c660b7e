// The chat window of the lobby, also over rooms.
#pragma once

#include "core/ChatInfo.h"
#include "ui/UILogic.h"

class ChatBar;
class ChatList;
class Tabs;
class Toggle;

class ChatUI2Mono : public UIMonoBase {
 public:
  Ref<SceneObject> mRoot;  // slides in from the left
  Ref<UIWrapper> RootClose, Button;
  Ref<Tabs> mTabs;
  Ref<ChatList> mChat;
  Ref<ChatBar> mBar;
  Ref<Toggle> RootDunmu;  // lines fly over the lobby
  FIELDS_AFTER(UIMonoBase, mRoot, RootClose, Button, mTabs, mChat, mBar, RootDunmu)
};

class ChatUI2 : public UISingletonMono<ChatUI2, ChatUI2Mono> {
 public:
  // For a private talk `partner` names the other player by his sendId and targetName.
  static void Show(ChatType channel, const ChatInfo& partner = {});
  static bool ReadsPrivate() { return Instance && Instance->type == ChatType::私聊; }
  // Whether voices of this channel are played now: beside the world's tab each tab has its own, and what is private.
  static bool Hears(ChatType channel);
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void OnChangeType(ChatType channel);
  void Slide(bool in);
  ChatType type = ChatType::世界频道;
  ChatInfo _chatInfo;
  bool isOpen = false;
};
