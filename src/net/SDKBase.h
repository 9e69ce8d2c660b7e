// What the manager asks of a phone's platform. Every answer comes later, as a message to
// ZOBRSDKManager::ReceiveNotifyFromSDK.
#pragma once

#include <string>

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

// Each is a method of the application's activity.
class SDKForAndroid : public SDKBase {
 public:
  void SDKInit() override;
  void SDKLogin() override;
  void SDKLogout() override;
  void SDKExitGame() override;
  void SDKPay(const std::string& order) override;
  void SDKGameCenter(const std::string& text) override;
  void SDKSubGameData(const std::string& info) override;
  void SDKADInit() override;
  void SDKShowVideoAD() override;
  void SDKShowAD() override;
};

class SDKForIphone : public SDKBase {};
