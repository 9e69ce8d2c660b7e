/*
 * The input line of the chat: text, faces and voice all end in Ask, which sends them to the
 * server. Talk sets the channel and the partner that Ask reads, so it has to come before anything
 * is sent. A voice takes the longer way: recorded while the button is held, uploaded, and sent as
 * an address.
 */
#include "social/chat/ChatBar.h"

#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/Guild.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "social/VoiceChatBridge.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/ChatText.h"
#include "ui/GameCacheTool.h"
#include "ui/Msg.h"
#include "ui/TouchWidgets.h"

static const RegisterComponent<ChatBar> registered;

// Letters, and the marks of ordinary writing. What begins tags stays out. Text with pictures may hold
// anything.
static bool CanBeSaid(const std::string& text) {
  // One sign that is neither in the list nor accepted by isLegalNumber spoils the whole text.
  // Empty text passes, so SendMessage checks for that itself.
  constexpr std::u32string_view Marks = U" ，。！？、；：“”‘’（）《》【】…—～·,.!?:'\"()~+%@";
  return Contains(text, "#") || std::ranges::all_of(ToCodepoints(text), [Marks](char32_t sign) {
           return Marks.find(sign) != Marks.npos ||
                  GameCacheTool::isLegalNumber(FromCodepoints(std::u32string(1, sign)));
         });
}

int ChatBar::ChatOpenLevel() {
  const FunctionOpenData* const rule = GameCache::functionOpenDataList.Find(static_cast<int>(FunctionType::聊天));
  // Without a rule in the table everybody may talk.
  return rule ? rule->OpenLevel : 0;
}

void ChatBar::OnStarted() {
  mField->entered.Add(*this, [this] {
    if (Trim(mField->text).empty()) return;  // he has said what he wanted
    SendMessage();
    // Keeps the field ready for the next line; Enter on an empty field returns above and lets go
    // of it.
    mField->Focus();
  });
  mSend->BindClick([this] { SendMessage(); });
  mCountenance->BindClick([this] { ShowFaces(); });
  // Closing the faces also sends what is in the field; with nothing there, SendMessage just
  // focuses it.
  ExpressionClose->BindClick([this] {
    mExpression->SetActive(false);
    SendMessage();
  });
  mSpeak->AddEvent([this] { VoiceBegin(); }, [this] { VoiceEndAndSend(); });
}

void ChatBar::Talk(ChatType channel, const ChatInfo& partner) {
  type = channel;
  _chatInfo = partner;
  // The hint has three cases: a public channel, a private chat with a partner, and a private chat
  // where nobody has been picked yet.
  mField->hint = type != ChatType::私聊 ? "说点什么"
                 : partner.sendId       ? Format("对{}说", Plain(ChatText::Short(partner.targetName)))
                                        : "先点一下说话的人";
  mField->SetKind(mField->kind);  // draws the hint
  if (partner.sendId) mField->Focus();
}

// Text with a forbidden sign, or from a player of too low a level, stays in the field, as it is
// emptied only after those checks.
void ChatBar::SendMessage() {
  const std::string text(Trim(mField->text));
  if (!CanBeSaid(text)) return Msg::ShowMsgErr("非法字符");
  if (text.empty()) {  // he wants to say something; the key that asked for it isn't a part of it
    After(0, [this] { mField->Focus(); });
    return;
  }
  // Text that begins with "@" skips the check of the level here.
  if (!text.starts_with("@") && !IsOldEnough()) return;
  mField->Set("");
  if (type == ChatType::战队 && GameCache::MyGuild->ID == 0) return Msg::ShowMsgErr("请先加入战队！");
  Ask(Json::Of({{"tp", static_cast<int>(type)}, {"msg", text}}));
}

// The address goes out twice, as the message and as "url"; "vi" marks a voice and "vil" gives its
// seconds.
void ChatBar::SendMessageOfVoice(const std::string& url, int length) {
  if (IsOldEnough())
    Ask(Json::Of({{"tp", static_cast<int>(type)}, {"msg", url}, {"url", url}, {"vi", 1}, {"vil", length}}));
}

// The level itself is enough: with 10 required, a player of level 10 may talk and one of level 9
// gets the message.
bool ChatBar::IsOldEnough() {
  const int level = ChatOpenLevel();
  if (GameCache::GameUserInfo->roleInfo->level >= level) return true;
  Msg::ShowMsgColor(Format("您当前等级较低，{}级后方可参与聊天", level),
                    {{"您当前等级较低，", 1}, {std::to_string(level), 6}, {"级后方可参与聊天", 1}});
  return false;
}

// Only private chat needs a partner, and without one nothing is sent. The reply is ignored; this
// class doesn't draw the line that was said.
void ChatBar::Ask(Json request) {
  if (type == ChatType::私聊) {
    if (_chatInfo.sendId == 0) return Msg::ShowMsgErr("请选择聊天对象!");
    request.Set("id", _chatInfo.sendId);
  }
  ServerAPI::ChatOp(std::move(request), [](const Reply&) {});
}

void ChatBar::VoiceBegin() {
  if (!VoiceChatBridge::isHasAudioAuthorization) return;  // asked for when the finger goes
  VoiceChatBridge::BeginVoice();
  mVoiceing->SetActive(true);
}

void ChatBar::VoiceEndAndSend() {
  // The sign is visible only if VoiceBegin started a recording. If not, letting go asks for the
  // microphone, and the player has to press again to speak.
  if (!mVoiceing->ActiveSelf()) return VoiceChatBridge::TestAuthorization([](bool) {});
  mVoiceing->SetActive(false);
  VoiceChatBridge::Recording recording = VoiceChatBridge::StopVoice();
  if (recording.empty()) return;
  // The upload may outlast the chat bar, so it is checked before use.
  VoiceChatBridge::RecordVoice(std::move(recording), [bar = Ref(this)](const std::string& url, int seconds) {
    if (bar) bar->SendMessageOfVoice(url, seconds);
  });
}

// Unfolds, or folds up again.
void ChatBar::ShowFaces() {
  constexpr Vec3 Folded{1, 0, 1};
  constexpr float FoldSeconds = 0.2f;
  if (mExpression->ActiveSelf()) {
    // Hidden only when folded, or the movement wouldn't be seen.
    Tween::Scale(mExpression, Folded, FoldSeconds).Then([this] { mExpression->SetActive(false); });
    return;
  }
  mExpression->SetActive(true);
  Tween::Scale(mExpression, 1, FoldSeconds).From(Folded);
  const Ref<SceneObject> panel = mFace->Parent();
  // At first the panel holds just the template; more children mean that the buttons were made at
  // an earlier opening.
  if (panel->ChildCount() > 1) return;
  for (int i = 1; i <= ChatText::Pictures; ++i) {
    const Ref<SceneObject> button = SceneObject::Copy(*mFace, panel);
    button->SetActive(true);
    button->SetName(Format("Exp{}", i));
    button->GetOrAdd<UIWrapper>()->BindClick([this, i] {
      // A face is sent at once, together with what was typed: "hi" and the third face become
      // "hi#3".
      mField->Set(mField->text + Format("#{}", i));
      SendMessage();
      mExpression->SetActive(false);
    });
    // The picture is put into its button when it has loaded; the button can be pressed before
    // that.
    AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
        *button, Format("exp{}", i),
        [button](const std::shared_ptr<SceneObject>& picture) { SceneObject::Copy(*picture, button); });
  }
}
