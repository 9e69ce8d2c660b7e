// What was said in some channels, the newest line last. Lines come by themselves; a press opens the speaker's menu.
//
//   <use part="ChatList" rect="0,0,400,300" bind="mChat"/>
//   View->mChat->Show({ChatType::匹配队伍});
#pragma once

#include <vector>

#include "core/ChatInfo.h"
#include "engine/base/event.h"
#include "ui/UILogic.h"

class ChatText;
class FifterChildPos;
class ScrollView;
class Text;
class UIAnimator4;

class ZJChatItemMono : public UIMonoBase {
 public:
  Ref<ChatText> mText;
  Ref<UIWrapper> mSound;  // plays a voice message
  Ref<Text> mSound_Text;  // its length
  Ref<UIAnimator4> mWaves;
  Ref<UIWrapper> mJoin;  // the speaker's room looks for people
  FIELDS_AFTER(UIMonoBase, mText, mSound, mSound_Text, mWaves, mJoin)
};

class ChatList : public UIMonoBase {
 public:
  Ref<SceneObject> itemObj;  // the line to copy
  Ref<SceneObject> mNobody;  // while nothing was said
  FIELDS_AFTER(UIMonoBase, itemObj, mNobody)

  void Show(std::vector<ChatType> channels);  // all of them when none is told
  // With what is said from now on; `notices` of who comes, goes and changes his clothes.
  void Begin(ChatType channel, bool notices = true);
  void Tell(const std::string& notice);                // what only this list says
  Event<> Left;                                        // the player has gone to a room that called him
  static std::string_view ColourOf(ChatType channel);  // "#e0b277"

  void OnCreated() override;

 private:
  void Rebuild();
  void UpdateListItem(const ChatInfo& line);
  void FillText(ZJChatItemMono& row, const ChatInfo& line);
  static void ShowChatOperUser(const ChatInfo& line);  // what one can do with its speaker
  void Stack();

  std::vector<ChatType> channels;
  std::vector<ChatInfo> said;
  std::vector<Ref<Rect>> lines;
  Ref<FifterChildPos> Fifter;  // stacks them
  bool isShown = false, hearsNotices = true;
  bool isPanel = false;  // of a team's room
};
