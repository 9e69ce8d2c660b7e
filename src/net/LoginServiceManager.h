// Asks the login server: accounts, the queue, purchases; and tells it how far a start got.
#pragma once

#include <functional>
#include <optional>

#include "engine/base/names.h"
#include "engine/base/ref.h"

class Json;

// How far this installation got; each is reported once.
ENUM(SubmitStatus,                //
     激活设备号 = 1,              // device activated
     获取passport成功 = 2,        // passport received
     热更新资源完成 = 3,          // resources up to date
     登陆登录服成功 = 4,          // through the login server
     登陆逻辑服成功 = 5,          // on the logic server
     创建角色成功 = 6,            // role created
     第一场战斗地图加载成功 = 7)  // first fight's map loaded

enum class LoginCommand : int { Login = 9, Register = 10, Purchase = 900, Report = 902, Queue = 907 };

class LoginServiceManager {
 public:
  // Calls back exactly once, unless the owner is gone: with the reply, or with nothing when there was none that makes
  // sense. The player is told then.
  static void PostHttpRequest(LoginCommand command, const Json& request, const Tracked& owner,
                              std::function<void(const std::optional<Json>&)> callBack);
  static void SubmitStatusToServer(SubmitStatus status);
  static void SubmitGuid();  // the first of them: this device is in use
  // The report itself, as often as it is called.
  static void PostHttpSubmitStatus(SubmitStatus status);
  static Json SetSubmitJobject(SubmitStatus status);
};
