#include "login/ReConnectUI.h"

#include "core/Debuger.h"
#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/PrefsService.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "lobby/RoomInfoUI.h"
#include "lobby/marry/FightMarryRoomUI.h"
#include "login/HttpServerUI.h"
#include "net/SocketLogic.h"
#include "net/ZOBRSDKManager.h"
#include "ui/Msg.h"
#include "ui/TishiSelectUI.h"

namespace {
constexpr double Patience = 30;  // seconds
constexpr int LoginAgain = 2;
constexpr int OverWindows = 200, OverEverything = 302;
bool FightsAlone() { return ScenesManager::IsGameRun() && GameCache::RoomInfo->IsNotConnectToFightServer(); }
}  // namespace

bool ReConnectUI::IsQuiet() { return static_cast<bool>(Fight::Now()); }

void ReConnectUI::Show() {
  if (Instance) return Instance->LoginConnect();
  Open("reconnectui", {}, {.once = true, .aboveWindows = true});
}

void ReConnectUI::OnStarted() {
  reConnectTime = Time::Real();
  LoginConnect();
}

void ReConnectUI::OnFrame() {
  const bool quiet = IsQuiet();
  if (quiet || over)
    waits.reset();
  else if (!waits)
    waits.emplace(RefreshUI::For::Link);
  if (quiet && !over) reConnectTime = Time::Real();
  if (over || Time::Real() - reConnectTime < Patience) return;
  if (TishiSelectUI::Instance) TishiSelectUI::Instance->Close();
  GiveUp("与服务器失去连接,是否返回登录界面？", OverEverything);
}

void ReConnectUI::LoginConnect() {
  if (over || !SocketLogic::Instance) return;
  Debuger::Log("重新连接");
  SocketLogic::Instance->ReConnect();
  const std::string route = Format("{}#{}#{}", GameCache::ServerKey, GameCache::intVersion, GameCache::ServerID);
  const Json login = Json::Of({{"username", PrefsService::GetUser()},
                               {"passwd", GameCache::credential},
                               {"version", GameCache::intVersion},
                               {"testFlag", "2"}});
  SocketLogic::SendLogin(LoginAgain, route, login, {*this, [this](const Reply& reply) { Answered(reply); }});
}

void ReConnectUI::Answered(const Reply& reply) {
  if (over) return;
  if (reply.outcome == Outcome::NotSent || reply.outcome == Outcome::Lost || (!reply && FightsAlone()))
    return SocketLogic::Instance->CloseReceiveThread();  // the next try comes
  // A reply without "succ" is a yes.
  if (!reply && reply.json.Has("succ")) {
    const std::string why = reply["msg"].String();
    return GiveUp(why.empty() ? "维护中" : why, OverWindows);
  }
  SocketLogic::Instance->IsLogined = true;
  ZOBRSDKManager::Instance->SubGameData(SDKSubType::登录上报);
  if (!IsQuiet()) Msg::ShowMsgSucc("重新连接成功");
  Debuger::Log("重新连接成功---");
  if (reply["joinRoom"].Bool() && MapAction::gGammeScenesStat != GammeScenesStat::战斗) RejoinFight();
  if (!reply["joinRoom"].Bool() && Fight::Now()) Fight::Now()->referee->Forgotten();
  // In a fight the end of it leads out.
  if (reply.json.Has("rid") && GameCache::RoomInfo->grid > 0 && !Fight::Now()) {
    Debuger::Log("离开了房间---{}", reply["rid"].Int());
    GameCache::RoomInfo->Clean();
    GameDelegateMgr::CallRoomChange(reply.json);
    if (RoomInfoUI::IsOpen()) RoomInfoUI::LeaveRoom();
    FightMarryRoomUI::RoomChange(reply.json);
  }
  Close();
}

// It began while the link was lost, or he was thrown out with it.
void ReConnectUI::RejoinFight() {
  if (GameCache::RoomInfo->grid > 0)
    HttpServerUI::RejoinFight();
  else
    HttpServerUI::AskToRejoinFight();
}

// What comes late counts no more. The link still counts as logged in: should another scene take this window with its
// question, the next try comes.
void ReConnectUI::GiveUp(const std::string& why, int sortOrder) {
  over = true;
  if (SocketLogic::Instance) SocketLogic::Instance->CloseReceiveThread();
  const Ref<TishiSelectUI> before = TishiSelectUI::Instance;  // perhaps on its way out
  TishiSelectUI::ShowOK(why, [window = Ref<ReConnectUI>(this)] { Leave(window); }, "确定", sortOrder);
  Run(LeaveWhenClosed(before));
}

// Whoever only closes the question would be left where nothing answers. In a fight, the end of it leads out.
Routine ReConnectUI::LeaveWhenClosed(Ref<TishiSelectUI> before) {
  co_await Until([before] { return TishiSelectUI::Instance && TishiSelectUI::Instance != before; });
  co_await Until([] { return !TishiSelectUI::Instance && !IsQuiet(); });
  Leave(this);
}

void ReConnectUI::Leave(const Ref<ReConnectUI>& window) {
  if (window) window->Close();
  MapAction::BackLogin();
}

// What the player sees of a lost link

void SocketLogic::NoAnswer() {
  if (IsLogined && !ReConnectUI::Instance) Msg::ShowMsgErr("网络不稳定，请稍后再看看");
}
void SocketLogic::Refusal(const std::string& message) { Msg::ShowMsgErr(message); }

void SocketLogic::ConnectFailed() {
  if (HttpServerUI::Instance) HttpServerUI::Instance->Close();
  Msg::ShowMsgErr("无法连接到服务器");
}

void SocketLogic::LostReConnect(bool reset) {
  // Servers that start anew refuse at first: who is asked once needn't be asked again.
  if (!reset || ReConnectUI::IsQuiet() || ReConnectUI::Instance) return Disconnect();
  if (!TishiSelectUI::Instance)
    TishiSelectUI::ShowOK(
        "与服务器失去连接,是否重新连接？",
        [] {
          if (Instance) Instance->Disconnect();
        },
        "确定", OverEverything);
}

void SocketLogic::Disconnect() { ReConnectUI::Show(); }
