// A login under way: account, queue, logic server, role, and on into the game.
#pragma once

#include <optional>
#include <string>

#include "ui/UILogic.h"

class Json;
struct Reply;

enum class HttpLoginTypeEnum : int { None = 0, 游客登录 = 1, 用户注册 = 2 };  // log in, as a guest, register

class HttpServerUI : public UISingleton<HttpServerUI> {
 public:
  static inline HttpLoginTypeEnum RegeditType = HttpLoginTypeEnum::None;  // set before Show

  // `param`: what a channel's login told.
  static void Show(const std::string& user, const std::string& pwd, const std::string& param = {});
  // What character creation chose comes along: "sex", "cc", "ec".
  void LoginConnect(const Json& role);

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void RegeditGame();
  void AccountAnswered(const std::optional<Json>& reply);
  void PostQueueRequest(bool leave);
  void QueueAnswered(const std::optional<Json>& reply);
  void LogicAnswered(const Reply& reply, bool isNewRole);
  void LoginSucc();
  void Fail(const std::string& why);

  std::string loginUser, loginPwd, sdkparam;
  std::string username, password;  // of the account, as the server names it
  std::string logicURL, logicIP;
  bool IsNewPlayer = false, isOut = false;
};
