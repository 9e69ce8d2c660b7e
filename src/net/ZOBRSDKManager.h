// The one way to the services of a phone's channel: login, payment, adverts, reports.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "net/SDKBase.h"

class Json;
struct Recharge;

enum class SDKSubType : int {
  登录上报 = 0,
  创角上报 = 1,
  升级上报 = 2,
  退出上报 = 3
};  // login, new role, level up, exit

class ZOBRSDKManager : public Component {
 public:
  // What the platform reports.
  static constexpr std::string_view CALLBACKTYPE_InitSDK = "InitSDK", CALLBACKTYPE_Login = "Login",
                                    CALLBACKTYPE_Logout = "Logout", CALLBACKTYPE_ChangeAccount = "ChangeAccount",
                                    CALLBACKTYPE_UserCenter = "UserCenter", CALLBACKTYPE_EnterUI = "EnterUI",
                                    CALLBACKTYPE_Pay = "Pay", CALLBACKTYPE_ExitSDK = "ExitSDK",
                                    CALLBACKTYPE_ShowAD = "ShowAD";

  static inline Ref<ZOBRSDKManager> Instance;
  static inline std::string ChannelType;                                 // told by the last channel login
  static inline Event<const std::string&, const std::string&> LoggedIn;  // by a channel: the account, and what it said
  std::unique_ptr<SDKBase> sdk = std::make_unique<SDKForAndroid>();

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
  void Pay(const std::string& order);
  void PayTest();
  void SendADOK();  // an advert was watched: asks for the reward
  void DoLogoutBackLogin();

  // One message of the platform: "callbackType", "code", "data".
  void ReceiveNotifyFromSDK(const std::string& message);

  // The role as channels want to know it; empty without a channel or a role.
  static std::string GetUseInfo(SDKSubType kind);
  static std::string GetQuickUseInfo(SDKSubType kind);
  // Writes the login server's answer to an order into the table's row, which keeps the last one.
  static const ::Recharge& GetRecharge(::Recharge& row, const Json& reply);
  static std::string GetPayInfo(const ::Recharge& order);
  // The account of a channel's login message "token,user,channel type"; "()" in the user stands for the last part.
  static std::string UserOf(const std::string& message);

 private:
  void ChannelLogin(const std::string& message);
  void Paid(int code, const std::string& data);
  void Ordered(const std::string& itemId, const Json& reply);
};
