/*
 * Turns requests into frames with a key and hands pushes to the handlers of their command. Send
 * and SendLogin both end in SendCallBack, which joins a request already under way, sends a new one
 * or answers NotSent at once.
 */
#include "net/SocketLogic.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "engine/base/log.h"
#include "net/SyncTime.h"
#include "ui/Msg.h"
#include "ui/RefreshUI.h"

namespace {

struct Listener {
  SocketLogic::Handler handler;
  const char* title;
};

// Made at the first call, because static OnPush objects in other .cpp files may register before
// this file's own statics exist.
std::multimap<int, Listener>& Listeners() {
  static std::multimap<int, Listener> listeners;
  return listeners;
}

// The answer to a ping: the server's time.
const SocketLogic::OnPush clock(800, [](const Json& push) {
  SyncTime::Now().Hear(push["h"].Long());
  RefreshUI::UIHide();
});

}  // namespace

SocketLogic::OnPush::OnPush(int command, Handler handler, const char* title) {
  Listeners().emplace(command, Listener{handler, title});
}

SocketLogic& SocketLogic::Make() {
  if (!Instance) LiveForEver::Root()->Add<SocketLogic>();
  return *Instance;
}

void SocketLogic::Send(int command, const Json& body, OnReply callBack) {
  const Json* const tp = body.Find("tp");
  SendCallBack(Frames::Key(command, tp ? tp->String() : "0"), Frames::Request(command, body.Text(2)),
               std::move(callBack));
}

void SocketLogic::SendLogin(int command, const std::string& route, const Json& body, OnReply callBack) {
  // Belongings left from an earlier login must not count for this one. Make has to come before, as
  // Instance is used here unchecked.
  Instance->toldEarly.clear();
  SendCallBack(Frames::Key(command, "0"), Frames::Login("@" + GameCache::credential, route, command, body.Text()),
               std::move(callBack));
}

void SocketLogic::SendCallBack(const std::string& key, std::optional<Bytes> frame, OnReply callBack) {
  const bool waits = static_cast<bool>(callBack);
  if (!frame) LogError("Request {} is too long", key);
  // The keys "1:0" and "2:0" go to the socket even while the connection isn't open yet; all others
  // need it open.
  bool sent = Instance && frame && (Instance->Connected() || key == "1:0" || key == "2:0");
  if (sent && waits && Instance->ListenAlong(key, *frame, callBack)) return;
  // Reached when the key is taken by a different frame or by the same owner. This caller gets
  // NotSent, while the earlier request goes on waiting for its reply. Without a callback nothing
  // is entered, and the answer arrives as a push.
  if (sent && waits && !Instance->AddEventListener(key, *frame, callBack)) {
    Debuger::Log("<color=green>重复发送命令：{}</color>", key);
    sent = false;
  }
  if (sent)
    Instance->BeginSendMessage(std::move(*frame));
  else
    callBack({Outcome::NotSent, {}});
}

void SocketLogic::ProcessResponse(int command, const Json& push) {
  // A request that nobody waits for is refused by a push.
  const bool refused = push.Has("succ") && push["succ"].Int() <= 0;
  if (push.Has("msg")) refused ? Msg::ShowMsgErr(push["msg"].String()) : Msg::ShowMsgSucc(push["msg"].String());
  const auto [first, last] = Listeners().equal_range(command);
  for (auto listener = first; listener != last; ++listener) {
    const auto& [handler, title] = listener->second;
    if (title && Debuger::EnableLog) Debuger::Log("{} {}", title, push.Text());
    Guarded("push", [&] { handler(push); });
  }
}

void SocketLogic::StartWaitingEvent() { RefreshUI::Show(); }
void SocketLogic::EndWaitingEvent() { RefreshUI::UIHide(); }
