// What the SDKs of two app stores report. The stores' own side, with its floating button, isn't here.
#pragma once

#include <string>

#include "engine/scene/component.h"

// Takes the texts with which an SDK says how it is. Patches may show them.
class GameMain : public Component {
 public:
  static void setSdkMessage(const std::string& msg);
};

class UCCallbackMessage : public Component {
 public:
  // {"callbackType", "code", "data"}: finds the function below.
  void OnUCGameSdkCallback(const std::string& message);

  void OnInitResult(int code, const std::string& msg);
  void OnLoginResult(int code, const std::string& session);
  void OnLogout(int code, const std::string& msg);
  void OnUserCenter(int code, const std::string& msg);
  void OnEnterUI(int code, const std::string& msg);
  void OnPayCallback(int code, const std::string& jsonOrder);
  void OnExitSDK(int code, const std::string& msg);
  static void log(const std::string& msg);
};

class MICallbackMessage : public Component {
 public:
  void msg(const std::string& param);    // how it is
  void login(const std::string& param);  // begins with 1 when it succeeded
  void loginout(const std::string& param);
};
