/*
 * Receives what the phone side's store kits report and turns it into actions of the game. UC sends
 * one JSON message for everything, which OnUCGameSdkCallback spreads over the handlers by its
 * callbackType; MI has a method for each event. A successful login from either ends in
 * HttpServerUI with a session, and a logout quits the game. In the other direction, Ask and AskMI
 * call the phone side through PhoneSide.
 */
#include "login/ChannelCallbacks.h"

#include "core/Debuger.h"
#include "core/Settings.h"
#include "data/GameCache.h"
#include "dev/LogConsoleUI.h"
#include "engine/base/json.h"
#include "engine/device/device.h"
#include "engine/scene/engine.h"
#include "login/HttpServerUI.h"
#include "net/PhoneSide.h"

namespace {
const RegisterComponent<UCCallbackMessage> uc;
const RegisterComponent<MICallbackMessage> mi;

constexpr int Succeeded = 0, ExitConfirmed = -702;
constexpr int LoginLeft = -600, NotLoggedIn = -11, NotReady = -10;

// Common end of both logins: the device's id and the channel's password are the same for each
// store, only the session differs.
void Login(const std::string& session) {
  HttpServerUI::Show(Device::UniqueId(), std::string(Settings::ChannelPassword), session);
}

void Note(const std::string& status) {
  UCCallbackMessage::log(status);
  GameMain::setSdkMessage(status);
}
// Writes the message text out too, so handlers whose text is a session or an order call the
// one-argument form with the code alone.
void Note(const char* handler, int code, const std::string& msg) {
  Note(Format("UCCallbackMessage - {}: code={}, msg={}", std::string_view(handler), code, msg));
}

// The store's own side: its floating button, who is logged in there, and whether somebody is.
std::string Ask(const char* method, const std::vector<std::string>& arguments = {}) {
  return PhoneSide::Call("UC", method, arguments);
}

// Accepts a number or a text that holds one. A text like "abc" gives 0 and a line in the log, so
// the order it belongs to is still written out.
double ReadAmount(const Json& amount) {
  const auto number = amount.IsText() ? ParseFloat(amount.String()) : std::nullopt;
  if (amount.IsNumber() || number) return amount.Number();
  Debuger::Log(amount.IsText() ? "order amount is not a valid number" : "order amount is not a valid json number");
  return 0;
}

struct Handler {
  std::string_view type;
  void (UCCallbackMessage::*call)(int code, const std::string& data);
};
// The names have to equal callbackType exactly. A further kind of message needs a row here and a
// method of the same signature.
constexpr Handler Handlers[] = {
    {"InitSDK", &UCCallbackMessage::OnInitResult}, {"Login", &UCCallbackMessage::OnLoginResult},
    {"Logout", &UCCallbackMessage::OnLogout},      {"UserCenter", &UCCallbackMessage::OnUserCenter},
    {"EnterUI", &UCCallbackMessage::OnEnterUI},    {"Pay", &UCCallbackMessage::OnPayCallback},
    {"ExitSDK", &UCCallbackMessage::OnExitSDK},
};

}  // namespace

void GameMain::setSdkMessage(const std::string&) {}

void UCCallbackMessage::log(const std::string& msg) { Debuger::Log("{}", msg); }

void UCCallbackMessage::OnUCGameSdkCallback(const std::string& message) {
  // A message that can't be parsed goes on as an empty Json instead of ending here.
  const Json notice = Json::Parse(message).value_or(Json());
  const std::string type = notice["callbackType"].String();
  // A missing code becomes -1, which no handler takes for success or for a confirmed exit.
  const int code = notice["code"].Int(-1);
  Debuger::Log("UCCallbackMessage - {}: code={}", type, code);  // the rest may hold a session
  // A type without a row calls nothing and leaves just the log line above.
  for (const Handler& handler : Handlers)
    if (handler.type == type) (this->*handler.call)(code, notice["data"].String());
}

void UCCallbackMessage::OnInitResult(int code, const std::string& msg) {
  Note("OnInitResult", code, msg);
  if (code != Succeeded) return Debuger::Log("Failed initing UC game sdk, code={0}, msg={1}", code, msg);
  Debuger::Log("init succeeded");
  // The floating button is made only after a successful init; OnLoginResult shows it and OnLogout
  // destroys it.
  Ask("createButton");
}

void UCCallbackMessage::OnLoginResult(int code, const std::string& msg) {
  Note(Format("UCCallbackMessage - OnLoginResult: code={}", code));  // the text is the session
  if (code == Succeeded) {
    // The session is asked from the phone side first; the text of the message stands in when that
    // answer is empty.
    const std::string session = Ask("session");
    Debuger::Log("login succeeded");
    Ask("setLoggedIn", {"1"});
    Ask("showButton", {"100", "20"});
    return Login(session.empty() ? msg : session);
  }
  // Codes without a text of their own fall through to the last one, the only one that prints code
  // and message. No failure here starts another attempt.
  Debuger::Log(code == LoginLeft     ? "login UI exit, back to game UI"
               : code == NotLoggedIn ? "no login, please retry login"
               : code == NotReady    ? "no init, please init sdk before login"
                                     : "Failed login, code={0}, msg={1}",
               code, msg);
}

void UCCallbackMessage::OnLogout(int code, const std::string& msg) {
  Note("OnLogout", code, msg);
  if (code != Succeeded) return Debuger::Log("unknown error: code={0}, msg={1}", code, msg);
  // The store's state is put back before quitting: first the flag that OnLoginResult set, then the
  // button. There is no way back to the login from here, as the game ends.
  Ask("setLoggedIn", {"0"});
  Ask("destroyButton");
  Engine::Quit();
}

void UCCallbackMessage::OnUserCenter(int code, const std::string& msg) {
  Note("OnUserCenter", code, msg);
  Debuger::Log(
      code == Succeeded ? "user closed the user center UI, backed to game UI" : "unknown error: code={0}, msg={1}",
      code, msg);
}

void UCCallbackMessage::OnEnterUI(int code, const std::string& msg) { Note("OnEnterUI", code, msg); }

// Success only writes the order to the log; nothing is credited to the player here. An order that
// can't be parsed is logged from an empty Json.
void UCCallbackMessage::OnPayCallback(int code, const std::string& jsonOrder) {
  Note(Format("UCCallbackMessage - OnPayCallback: code={}", code));
  if (code != Succeeded) return;
  const Json order = Json::Parse(jsonOrder).value_or(Json());
  Debuger::Log(
      "UCCallbackMessage - received order info: code={0}, orderId={1}, orderAmount={2:0.00}, payWayId={3}, "
      "payWayName={4}",
      code, order["orderId"].String(), ReadAmount(order["orderAmount"]), order["payWayId"].Int(),
      order["payWayName"].String());
}

void UCCallbackMessage::OnExitSDK(int code, const std::string& msg) {
  Note("OnExitSDK", code, msg);
  // Any other code, Succeeded included, leaves the game running.
  if (code == ExitConfirmed) Engine::Quit();
}

void MICallbackMessage::msg(const std::string& param) { LogConsoleUI::Debug(param); }

void MICallbackMessage::login(const std::string& param) {
  msg(param);
  // The leading 1 marks success and isn't cut off: "1abc" is handed on whole as the session, while
  // "0" is only shown.
  if (param.starts_with('1')) Login(param);
}

void MICallbackMessage::loginout(const std::string&) { Engine::Quit(); }

// Does nothing under another run model or while androidJava is empty, so callers needn't check the
// platform themselves.
static void AskMI(const char* method, const std::vector<std::string>& arguments = {}) {
  if (GameCache::runModel == RunModel::MI && !MISdkService::androidJava.empty())
    PhoneSide::Call(MISdkService::androidJava, method, arguments);
}

void MISdkService::Init() {
  // Has to be set before AskMI, which would otherwise drop the init call because of the empty
  // class name.
  if (GameCache::runModel == RunModel::MI) androidJava = "com.kelo.mi.sdk.MisdkActivity";
  AskMI("init", {std::string(Settings::MiAppId), std::string(Settings::MiAppKey)});
}
void MISdkService::login() { AskMI("login"); }
void MISdkService::loginout() { AskMI("loginout"); }
