// A login under way: account, queue, logic server, role, and on into the game.
#pragma once

#include <optional>
#include <string>

#include "engine/scene/routine.h"
#include "ui/UILogic.h"

class Json;
struct Reply;

enum class HttpLoginTypeEnum : int {
  None = 0,      // log in
  游客登录 = 1,  // as a guest
  用户注册 = 2,  // register
  // Logins of channels, numbered as their run models.
  SDK注册QUICK = 7,
  SDK注册OPPO,
  SDK注册VIVO,
  SDK注册IGAME,
  IOS注册,
  Tavrin注册,
  YB注册,
  小7注册
};

class HttpServerUI : public UISingleton<HttpServerUI> {
 public:
  static inline HttpLoginTypeEnum RegeditType = HttpLoginTypeEnum::None;  // set before Show

  // `param`: what a channel's login told.
  static void Show(const std::string& user, const std::string& pwd, const std::string& param = {});
  // What character creation chose comes along: "sex", "cc", "ec".
  void LoginConnect(const Json& role);
  // Of the login under way; empty when there is none.
  static std::string LoginUser() { return Instance ? Instance->loginUser : ""; }
  static std::string LoginPwd() { return Instance ? Instance->loginPwd : ""; }
  static std::string Sdkparam() { return Instance ? Instance->sdkparam : ""; }
  // Into the fight that goes on without the player; asked first, once he is in the lobby.
  static void RejoinFight();
  static void AskToRejoinFight();

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void RegeditGame();
  void AccountAnswered(const std::optional<Json>& reply);
  void PostQueueRequest(bool leave);
  void QueueAnswered(const std::optional<Json>& reply);
  Routine WaitToReGetQueueUp();
  void LogicAnswered(const Reply& reply, bool isNewCharacter);
  static void ClearData();  // what belongs to the account before
  void LoginSucc();
  // Back to what goes on without the player, once he is in the lobby.
  static Routine WaitToRejoinFight();
  static Routine WaitToMatchRoom();
  void Fail(const std::string& why);

  std::string loginUser, loginPwd, sdkparam;
  std::string username, password;  // of the account, as the server names it
  std::string logicURL, logicIP;
  bool IsNewPlayer = false, isOut = false;
};
