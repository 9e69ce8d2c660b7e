/*
 * Carries one login from the account request into the game. The account's reply brings a session
 * and the logic server's address, queue requests repeat until no place is left to wait for, and
 * the socket login follows, with character creation before it for a new player. Each step starts
 * from the reply to the one before and uses what that left in the window's fields and in
 * GameCache, so the order is fixed. A refusal closes the window. The waits for an unfinished fight
 * or match run on LiveForEver, so they outlast it.
 */
#include "login/HttpServerUI.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "core/Settings.h"
#include "core/SystemTime.h"
#include "data/ActivityRows.h"
#include "data/CmdRoom.h"
#include "data/CombatRows.h"
#include "data/DTSRoomInfo.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/Guild.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/Take.h"
#include "data/TeamInfo.h"
#include "engine/device/device.h"
#include "engine/store/store.h"
#include "fight/link/ServerEventListener.h"
#include "login/CreateCharacterUI_Four.h"
#include "login/HotFixPatch.h"
#include "login/LoginUI.h"
#include "login/PlayerState.h"
#include "login/QueueUpUI.h"
#include "net/LoginData.h"
#include "net/LoginServiceManager.h"
#include "net/ServerAPI.h"
#include "net/ZOBRSDKManager.h"
#include "ui/Msg.h"
#include "ui/NewGuiderUI.h"
#include "ui/RefreshUI.h"
#include "ui/TishiSelectUI.h"

namespace {

constexpr double QueuePause = 5;  // seconds
constexpr int OverWindows = 200, LoginCommandNumber = 1;

// False, with a word to the player, when a name or password has the wrong length.
bool CheckLength(LoginUI::Typed field, const std::string& text, const char* what) {
  size_t length = 0;  // as the server counts: rare characters are two
  for (const char32_t character : ToCodepoints(text)) length += character > 0xffff ? 2 : 1;
  // Both ends count: two characters beyond U+FFFF make 4 and pass, three common Chinese ones make
  // 3 and don't.
  if (length >= 4 && length <= 15) return true;
  const std::string why = Format("{}4-15位字符!", what);
  Msg::ShowMsgColor(why, {{what, 1}, {"4-15", 6}, {"位字符!", 1}});
  if (LoginUI::Instance) LoginUI::Instance->Answer(field, why);
  return false;
}

// A reply without "succ" is a yes.
bool Refuses(const Json& reply) { return reply.Has("succ") && reply["succ"].Int() <= 0; }

// Of the last login; the next one ends them.
Running rejoinsFight, rejoinsMatch;

const Scope always;
// The initializer runs at program start, so a channel's login opens this window without a call
// from the login screen.
const bool listens = [] {
  ZOBRSDKManager::LoggedIn.Add(always, [](const std::string& user, const std::string& told) {
    HttpServerUI::Show(user, std::string(Settings::ChannelPassword), told);
  });
  return true;
}();

bool InTheLobby() { return MapAction::gGammeScenesStat == GammeScenesStat::主城 && !MapAction::gLoadingUIShow; }

}  // namespace

void HttpServerUI::Show(const std::string& user, const std::string& pwd, const std::string& param) {
  RefreshUI::PreLoad();
  Open(
      "server1",
      [=](HttpServerUI& window) {
        // RegeditGame builds the request from these fields, so they have to be there before
        // OnStarted.
        window.loginUser = user;
        window.loginPwd = pwd;
        window.sdkparam = param;
      },
      {.once = true}, [] { Msg::ShowMsgErr("登录界面加载失败，请重试"); });
}

void HttpServerUI::OnStarted() { RegeditGame(); }

void HttpServerUI::OnDestroyed() {
  if (QueueUpUI::Instance) QueueUpUI::Instance->Close();
  UISingleton::OnDestroyed();
}

// Guests and registrations go to Register with their kind as type, the others to Login with what
// the channel told. A guest sends no name or password, only the device id; the reply names the
// account. Without an SDK a login has type 1, and channels from QuickSDK on send their run model's
// number.
void HttpServerUI::RegeditGame() {
  Json request = Json::Of({{"sk", GameCache::ServerKey}, {"udid", Device::UniqueId()}});
  if (RegeditType != HttpLoginTypeEnum::游客登录) {
    request.Set("username", loginUser);
    request.Set("passwd", loginPwd);
  }
  const bool registers = RegeditType == HttpLoginTypeEnum::游客登录 || RegeditType == HttpLoginTypeEnum::用户注册;
  if (!registers) request.Set("sdkparam", sdkparam);
  if (registers)
    request.Set("type", static_cast<int>(RegeditType));
  else if (!GameCache::IsSDK())
    request.Set("type", 1);
  else if (GameCache::runModel >= RunModel::QuickSDK)  // older channels have no type of their own
    request.Set("type", static_cast<int>(GameCache::runModel));
  // The password is only checked once the name has passed. Closing matters because LoginUI starts
  // no new login while this window exists.
  if (RegeditType == HttpLoginTypeEnum::用户注册 &&
      !(CheckLength(LoginUI::Typed::User, loginUser, "用户名长度不符,要") &&
        CheckLength(LoginUI::Typed::Password, loginPwd, "密码长度不符,要")))
    return Close();
  LoginServiceManager::PostHttpRequest(registers ? LoginCommand::Register : LoginCommand::Login, request, *this,
                                       [this](const std::optional<Json>& reply) { AccountAnswered(reply); });
}

void HttpServerUI::AccountAnswered(const std::optional<Json>& reply) {
  if (!reply) return Close();
  const Json& account = *reply;
  const std::string session = account["sessionid"].String();
  // Even an accepted reply is useless without a session, which is what the logic server gets as
  // password.
  if (Refuses(account) || session.empty()) {
    const std::string why = account["msg"].String("登录失败，请重试");
    if (LoginUI::Instance && RegeditType != HttpLoginTypeEnum::游客登录) LoginUI::Instance->Explain(why);
    return Fail(why);
  }
  logicURL = account["url"].String();
  logicIP = account["ip"].String();
  username = account["username"].String();
  password = account["passwd"].String();
  GameCache::ServerID = account["serverId"].Int();
  GameCache::credential = session;
  IsNewPlayer = account["newuser"].Int() == 1;
  // A guest login sets the mark, and a name other than the saved one clears it. The same name
  // leaves it alone, so a guest who returns with his stored password stays a guest. This has to
  // come before SetUser, which overwrites the name compared here.
  if (const bool isGuest = RegeditType == HttpLoginTypeEnum::游客登录; isGuest || username != PrefsService::GetUser())
    Store::Set("Guest", int{isGuest});
  PrefsService::SetUser(username);
  LoginServiceManager::SubmitStatusToServer(SubmitStatus::登陆登录服成功);
  // The password kept is the one the server returned, not the one typed; without the player's wish
  // to be remembered, an empty one replaces it.
  PrefsService::SetPwd(PrefsService::GetIsRumberPwd() == 1 ? password : "");
  // An account with the name in the login data's code gets logging switched on. The test for an
  // empty name keeps it from matching an empty code.
  if (!username.empty() && username == LiveForEver::GLoginData->code) {
    Debuger::EnableLog = true;
    SetLogEnabled(true);
  }
  PostQueueRequest(false);
}

// When leaving, the window closes on the answer, whatever it says. An answer to an earlier
// question that comes after the player left is dropped, or it would carry on the login.
void HttpServerUI::PostQueueRequest(bool leave) {
  Json request = Json::Of({{"username", username}, {"sid", GameCache::ServerID}});
  if (leave) request.Set("exit", 1);
  LoginServiceManager::PostHttpRequest(
      LoginCommand::Queue, request, *this, [this, leave](const std::optional<Json>& reply) {
        Debuger::Log("PostQueueRequest   PostHttpRequest     {}", reply ? reply->Text() : "");
        if (leave)
          Close();
        else if (!isOut)
          QueueAnswered(reply);
      });
}

void HttpServerUI::QueueAnswered(const std::optional<Json>& reply) {
  if (!reply) return Close();
  const Json& queue = *reply;
  if (Refuses(queue)) return Fail(queue["msg"].String("排队失败，请重试"));
  // Place 0 means the player is through. Place 3 shows an estimate of 15 minutes.
  if (const int place = queue["idx"].Int()) {
    constexpr int MinutesEach = 5;
    QueueUpUI::ShowOK(
        Format("当前排队总人数：{},\n您的排队位置为：{},\n预计{}分钟", queue["total"].Int(), place,
               place * MinutesEach),
        [window = Ref<HttpServerUI>(this)] {
          if (!window) return;
          // Set before the request, so that the waiting routine doesn't ask for a place again.
          window->isOut = true;
          window->PostQueueRequest(true);
        },
        "退出排队");
    // Each answer with a place starts one wait, and that wait sends one question, so there is a
    // single chain of requests.
    Run(WaitToReGetQueueUp());
    return;
  }
  if (QueueUpUI::Instance) QueueUpUI::Instance->Close();
  // Clearing the flag offers character creation once per account reply. An empty role means that
  // nothing was created.
  if (!std::exchange(IsNewPlayer, false)) return LoginConnect(Json::Of({}));
  // This window stays open behind it, because the creation window calls LoginConnect here when the
  // player confirms.
  CreateCharacterUI_Four::Show();
  (*Window())["Text"]->Hide();
}

Routine HttpServerUI::WaitToReGetQueueUp() {
  co_await Seconds(QueuePause);
  if (!isOut) PostQueueRequest(false);
}

void HttpServerUI::LoginConnect(const Json& role) {
  const std::vector<std::string_view> address = Split(logicURL, ":");
  // The address must be a host and a port with one colon between them. A missing port or a second
  // colon gives 0 and ends the login.
  const int port = address.size() == 2 ? ToInt(address[1]) : 0;
  if (port <= 0) return Fail("服务器地址错误");
  Json login = Json::Of({{"username", username},
                         {"passwd", GameCache::credential},
                         {"version", GameCache::intVersion},
                         {"testFlag", "2"}});
  for (const auto& [key, value] : role.Members()) login.Set(key, value.String());
  login.Set("udid", Device::UniqueId());
  // With key "yb", channel type "7", version 12 and server 3 the route is "yb_7#12#3".
  const std::string route = Format("{}_{}#{}#{}", GameCache::ServerKey, ZOBRSDKManager::ChannelType,
                                   GameCache::intVersion, GameCache::ServerID);
  SocketLogic::Make().ConnectSocket(std::string(address[0]), logicIP, port);
  // Only character creation passes a filled role, so its size tells later which report the
  // channel's SDK gets.
  SocketLogic::SendLogin(
      LoginCommandNumber, route, login,
      {*this, [this, isNewCharacter = role.Size() > 0](const Reply& reply) { LogicAnswered(reply, isNewCharacter); }});
}

void HttpServerUI::LogicAnswered(const Reply& reply, bool isNewCharacter) {
  const Json& state = reply.json;
  if (Refuses(state) || !state.Has("info") || state["roleId"].Int() == 0) {
    SocketLogic::Instance->CloseReceiveThread();
    // The link has shown what the server says.
    if (!state.Has("msg")) Msg::ShowMsgErr("登录服务器无响应，请重试");
    return Close();
  }
  // Has to come before the new state is read in and before the waits below start, since it empties
  // the team and stops such waits.
  ClearData();
  PlayerState::Begin(state);
  SocketLogic::Instance->IsLogined = true;
  Debuger::Log("登录成功---");
  if (state["joinRoom"].Bool()) {
    Debuger::Log("joinRoom，并发送重连请求");
    AskToRejoinFight();
  }
  if (state["joinMatch"].Bool()) {
    constexpr int Matching = 5;
    Debuger::Log("joinTeam，重新进入匹配");
    GameCache::TeamInfos->RefresData(Json::Of({{"tid", state["tid"].Int()}, {"users", state["users"]}}));
    GameCache::TeamInfos->State = Matching;
    GameCache::TeamInfos->mstate = 1;
    // The handle is kept so that the next login can stop a wait that belongs to this one.
    rejoinsMatch = LiveForEver::Instance->Run(WaitToMatchRoom());
  }
  ZOBRSDKManager::Instance->SubGameData(isNewCharacter ? SDKSubType::创角上报 : SDKSubType::登录上报);
  // The component sits on LiveForEver, so later logins find it and its start steps don't run
  // again.
  if (!HotFixPatch::Instance) LiveForEver::Instance->Object().Add<HotFixPatch>();
  if (LoginUI::Instance)
    LoginSucc();
  else
    Close();
}

void HttpServerUI::ClearData() {
  GameCache::TeamInfos->Clean();
  GameCache::DTSRoomInfos->Clean();
  GameCache::isUnReadFriendMsg = false;
  rejoinsFight.Stop();
  rejoinsMatch.Stop();
}

void HttpServerUI::RejoinFight() {
  // Set ahead of the request and taken back when that fails.
  GameCache::RoomInfo->IsRejoinFight = true;
  ServerAPI::RoomCmdOpr(CmdRoom::RejoinFight, {}, [](const Reply& reply) {
    if (!reply) GameCache::RoomInfo->IsRejoinFight = false;
  });
}

void HttpServerUI::AskToRejoinFight() {
  // Without this, asking twice would leave two waits and two questions.
  rejoinsFight.Stop();
  rejoinsFight = LiveForEver::Instance->Run(WaitToRejoinFight());
}

Routine HttpServerUI::WaitToRejoinFight() {
  // An open question is left to be answered first.
  co_await Until([] { return InTheLobby() && !TishiSelectUI::Instance; });
  TishiSelectUI::Show(
      "你已经加入一场战斗中,是否进入？", RejoinFight,
      [] {
        GameCache::RoomInfo->grid = std::max(GameCache::RoomInfo->grid, 1);  // so that the server is told
        GameCache::LeaveRoomServerAPI();
      },
      "确定", "取消", OverWindows);
}

Routine HttpServerUI::WaitToMatchRoom() {
  co_await Until(InTheLobby);
  co_await NextFrame();
  MapAction::EnterMatchScene();
}

void HttpServerUI::LoginSucc() {
  LoginServiceManager::SubmitStatusToServer(SubmitStatus::登陆逻辑服成功);
  NewGuiderUI::Begin();
}

void HttpServerUI::Fail(const std::string& why) {
  // The dialog is a window of its own and stays when this one closes.
  TishiSelectUI::ShowOK(why, {}, "确定", OverWindows);
  Close();
}
