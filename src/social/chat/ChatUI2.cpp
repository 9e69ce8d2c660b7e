/*
 * Opens the one chat window, or turns it to another channel if it is already there, and keeps
 * tabs, list and input bar on the same channel. Show stores channel and partner, OnStarted finds
 * the tab for them, and the tab's callback ends in OnChangeType, which feeds the list and the bar.
 * The current `type` is also what Hears and ReadsPrivate answer from.
 */
#include "social/chat/ChatUI2.h"

#include "core/LiveForEver.h"
#include "core/UnreadChat.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "social/chat/ChatBar.h"
#include "social/chat/ChatList.h"
#include "social/voice/VoiceQueue.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/Tabs.h"

namespace {

const RegisterComponent<ChatUI2Mono> view;
const Screens::Is screen("ChatUI2", [](int channel) { ChatUI2::Show(static_cast<ChatType>(channel)); });

// What everybody reads once after the login.
constexpr std::string_view Notice =
    "近期发现部分恶意利用外挂进行非官方充值并获得超过系统设定范围的比赛效果。"
    "我们系统会查证后将对违规帐号进行永久封停处罚。"
    "使用恶意外挂会导致的手机信息外泄，充值不到账等情况，官方一概不负责。"
    "希望各位玩家保障自身账号安全，积极举报违规玩家，共同捍卫游戏公平环境。";

}  // namespace

void ChatUI2::Show(ChatType channel, const ChatInfo& partner) {
  if (partner.sendId && partner.sendId == Role::OwnId()) return Msg::ShowMsgErr("不能自己私聊！");
  Open("chat",
       [=](ChatUI2& window) {
         window.type = channel;
         // Without a partner's id the earlier partner is kept, so the private tab still has
         // somebody to talk to.
         if (partner.sendId) window._chatInfo = partner;
         // A window that has already started must choose its tab again; a new one still has isOpen
         // false here.
         if (window.isOpen) window.OnStarted();
       },
       {.once = true});
}

bool ChatUI2::Hears(ChatType channel) {
  // With no window, or on the world's tab, every channel is heard. On the 战队 tab that leaves 战队
  // and 私聊, while 匹配队伍 is not heard.
  return !Instance || Instance->type == ChatType::世界频道 || Instance->type == channel || channel == ChatType::私聊;
}

void ChatUI2::OnStarted() {
  // OnStarted runs again when Show is called on an open window. Without this guard the handlers on
  // Left and `changed` would be added twice.
  if (!isOpen) {
    isOpen = true;
    Slide(true);
    View->RootClose->BindClick([this] { Slide(false); });
    View->Button->BindClick([this] { Slide(false); });
    View->mChat->Left.Add(*this, [this] { Close(); });
    // Set before the handler is added, so that showing the stored choice cannot write it back.
    View->RootDunmu->Set(PrefsService::GetDanMuToggle() == 1);
    View->RootDunmu->changed.Add(*this, [](bool on) {
      PrefsService::SetDanMuToggle(on);
      LiveForEver::Instance->ScreenChats->SetActive(on);
    });
  }
  std::vector<ChatType> channels{ChatType::世界频道, ChatType::匹配队伍, ChatType::战队, ChatType::私聊};
  auto tab = std::ranges::find(channels, type);
  // 房间 is not among the four, so it takes the place at index 1 and the captions change to match.
  if (tab == channels.end()) {  // who is in a room has that instead of a team
    tab = channels.begin() + 1;
    *tab = type;
    View->mTabs->SetCaptions({"世界", "房间", "战队", "私聊"});
  }
  const auto first = static_cast<int>(tab - channels.begin());
  View->mTabs->Open([this, channels](int chosen) { OnChangeType(channels[static_cast<size_t>(chosen)]); }, first);
}

void ChatUI2::OnDestroyed() {
  // With the world's channel Hears says yes to everything, even if Instance is still set when the
  // voice queue is told to go on.
  type = ChatType::世界频道;
  VoiceQueue::GoOn();
  UISingletonMono::OnDestroyed();
}

void ChatUI2::OnChangeType(ChatType channel) {
  type = channel;
  // The exchange clears the mark and reports the change only if something was waiting.
  if (type == ChatType::私聊 && std::exchange(UnreadChat::waits, false)) GameDelegateMgr::CallChatChange(Json());
  // The announcement is added before mChat->Show, which copies the role's lines; later it would be
  // absent from that copy.
  if (type == ChatType::世界频道 && std::exchange(GameCache::IsFirstOpenChatUI, false))
    GameCache::GameUserInfo->AddChat({.sendName = "系统公告" + std::string(48, ' ') + "郑重声明",
                                      .content = std::string(Notice),
                                      .type = static_cast<int>(ChatType::世界频道)});
  View->mChat->Show(type == ChatType::世界频道 ? std::vector<ChatType>() : std::vector{type});
  View->mBar->Talk(type, type == ChatType::私聊 ? _chatInfo : ChatInfo());
  VoiceQueue::GoOn();
}

void ChatUI2::Slide(bool in) {
  constexpr float Way = 600, Time = 0.3f;
  constexpr Vec3 Outside{-642, 0, 0};  // of any screen
  const Ref<SceneObject> panel = View->mRoot;
  // The place in the scene is where the panel rests. With x at 20 it starts at -580 and moves back
  // to 20; on the way out the window closes only after the movement has ended.
  const float place = panel->LocalPosition().x;
  if (in)
    Tween::MoveLocalX(panel, place, Time).From(place - Way).Ease(Linear).RealTime();
  else
    Tween::Move(panel, Outside, Time).Ease(Linear).RealTime().Then([this] { Close(); });
}
