// The channels of two app stores: what their SDKs report, and what is asked of the second one.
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

// Only in that channel's build.
class MISdkService {
 public:
  static inline std::string androidJava;  // the class that has the calls, once there was an Init
  static void Init();
  static void login();
  static void loginout();
};
