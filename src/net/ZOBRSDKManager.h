// The one way to the services of a phone's channel: login, payment, adverts, reports.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/component.h"

class Json;
struct Recharge;

enum class SDKSubType : int {
  登录上报 = 0,
  创角上报 = 1,
  升级上报 = 2,
  退出上报 = 3
};  // login, new role, level up, exit

// What the platform can do. Every answer comes later, as a message to ReceiveNotifyFromSDK. Here is no such platform.
class SDKBase {
 public:
  virtual ~SDKBase() = default;
  virtual void SDKInit() {}
  virtual void SDKLogin() {}
  // False when there is no login of that type.
  virtual bool SDKLoginByType(const std::string&) { return false; }
  virtual void SDKLogout() {}
  virtual void SDKExitGame() {}
  virtual void SDKPay(const std::string&) {}
  virtual void SDKGameCenter(const std::string&) {}
  virtual void SDKSubGameData(const std::string&) {}
  virtual void SDKADInit() {}
  virtual void SDKShowVideoAD() {}
  virtual void SDKShowAD() {}
};

class ZOBRSDKManager : public Component {
 public:
  static inline Ref<ZOBRSDKManager> Instance;
  static inline std::string ChannelType;  // told by the last channel login
  std::unique_ptr<SDKBase> sdk = std::make_unique<SDKBase>();

  void OnCreated() override { Instance = this; }
  void Init();
  void InitADSDK();
  void Login();
  bool LoginByType(const std::string& type);
  void Logout();
  void ExitGame();
  void ShowVideoAD();
  void ShowAD();
  void GameCenter(const std::string& text);
  void SubGameData(SDKSubType kind);
  // Asks the login server for an order and hands it to the platform's payment.
  void Recharge(const std::string& itemId);
  void DoLogoutBackLogin();

  // One message of the platform: "callbackType", "code", "data".
  void ReceiveNotifyFromSDK(const std::string& message);

  static std::string GetUseInfo(SDKSubType kind);
  // The account of a channel's login message "token,user,channel type"; "()" in the user stands for the last part.
  static std::string UserOf(const std::string& message);

 private:
  void ChannelLogin(const std::string& message);
  void SendADOK();
  void Ordered(const std::string& itemId, const Json& reply);
};
