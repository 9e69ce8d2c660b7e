/*
 * Turns messages from two store SDKs into a login or the end of the program. A successful login
 * opens HttpServerUI with the device's id and the SDK's session text; other results change
 * nothing.
 */
#include "net/ChannelCallbacks.h"

#include "core/Debuger.h"
#include "engine/base/json.h"
#include "engine/device/device.h"
#include "engine/scene/engine.h"
#include "net/HttpServerUI.h"
#include "startup/Settings.h"

namespace {
const RegisterComponent<UCCallbackMessage> uc;
const RegisterComponent<MICallbackMessage> mi;

constexpr int Succeeded = 0, ExitConfirmed = -702;

void Login(const std::string& session) {
  HttpServerUI::Show(Device::UniqueId(), std::string(Settings::ChannelPassword), session);
}
}  // namespace

void UCCallbackMessage::OnUCGameSdkCallback(const std::string& message) {
  // Unreadable text becomes an empty value, and a missing code becomes -1, which matches neither
  // known code.
  const Json notice = Json::Parse(message).value_or(Json());
  const std::string type = notice["callbackType"].String();
  const int code = notice["code"].Int(-1);
  Debuger::Log("UCCallbackMessage - {}: code={}", type, code);
  if (type == "Login" && code == Succeeded) Login(notice["data"].String());
  if (type == "Logout" && code == Succeeded) Engine::Quit();
  if (type == "ExitSDK" && code == ExitConfirmed) Engine::Quit();
}

void MICallbackMessage::login(const std::string& param) {
  const auto reply = Json::Parse(param);
  // A plain "1" can be valid JSON too, hence the check for an object. Other text succeeds when its
  // part before the first comma is 1, as in "1,abc". The whole text is passed on as the session.
  const bool succeeded = reply && reply->IsObject() ? (*reply)["succ"].Int() == 1 : Split(param, ",")[0] == "1";
  if (succeeded) Login(param);
}

void MICallbackMessage::loginout(const std::string&) { Engine::Quit(); }
