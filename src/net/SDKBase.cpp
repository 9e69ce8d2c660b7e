#include "net/SDKBase.h"

#include "core/Debuger.h"
#include "net/PhoneSide.h"

static constexpr const char* Activity = "currentActivity";

static void Ask(const std::string& note, const char* method, const std::vector<std::string>& arguments = {}) {
  Debuger::Log("{}", note);
  PhoneSide::Call(Activity, method, arguments);
}

void SDKForAndroid::SDKInit() { Ask(Format("SDKInit:{}", Activity), "init"); }
void SDKForAndroid::SDKLogin() { Ask("SDKLogin", "login"); }
void SDKForAndroid::SDKLogout() { Ask("SDKLogout", "logout"); }
void SDKForAndroid::SDKExitGame() { Ask("SDKExitGame", "exit"); }
void SDKForAndroid::SDKPay(const std::string& order) { Ask("SDKPay", "pay", {order}); }
void SDKForAndroid::SDKGameCenter(const std::string& text) { PhoneSide::Call(Activity, "gameCenter", {text}); }
void SDKForAndroid::SDKSubGameData(const std::string& info) { Ask("SDKSubGameData:" + info, "subGameData", {info}); }
void SDKForAndroid::SDKADInit() { Ask("SDKADInit", "initADSdk"); }
void SDKForAndroid::SDKShowVideoAD() { Ask("SDKShowVideoAD", "showVideo"); }
void SDKForAndroid::SDKShowAD() { Ask("SDKShowAD", "showAD"); }
