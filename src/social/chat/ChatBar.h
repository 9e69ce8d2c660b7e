// Where the player says something in a channel: a field, pictures, a button to send and one to hold and talk.
//
//   <use part="ChatBar" anchors="bottomside" offsets="10,10,10,-56" bind="mBar"/>
//   View->mBar->Talk(ChatType::匹配队伍);
#pragma once

#include "core/ChatInfo.h"
#include "net/SocketLogic.h"
#include "ui/TouchWidgets.h"
#include "ui/UILogic.h"

class InputField;

class ChatBar : public UIMonoBase {
 public:
  Ref<InputField> mField;
  Ref<UIWrapper> mSend, mCountenance;
  Ref<SceneObject> mExpression, mFace;  // the panel of pictures, and the button to copy
  Ref<UIWrapper> ExpressionClose;       // beside the pictures: sends what stands there
  Ref<ButtonDownAndUp> mSpeak;
  Ref<SceneObject> mVoiceing;  // shown while it records
  FIELDS_AFTER(UIMonoBase, mField, mSend, mCountenance, mExpression, mFace, ExpressionClose, mSpeak, mVoiceing)

  // For a private talk `partner` names the other player by his sendId and targetName.
  void Talk(ChatType channel, const ChatInfo& partner = {});
  static int ChatOpenLevel();

  void OnStarted() override;

 private:
  void SendMessage();
  void SendMessageOfVoice(const std::string& url, int length);
  static bool IsOldEnough();  // to chat; else he is told
  void Ask(Json request);
  void VoiceBegin();
  void VoiceEndAndSend();
  void ShowFaces();

  ChatType type = ChatType::世界频道;
  ChatInfo _chatInfo;
};
