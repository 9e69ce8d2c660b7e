// The window of the login scene: account, registration, guests, notices.
#pragma once

#include "core/GameEnums.h"
#include "engine/scene/routine.h"
#include "login/HttpServerUI.h"
#include "ui/UIAnimators.h"
#include "ui/UILogic.h"

class InputField;
class Toggle;

class LoginUIMono : public UIMonoBase {
 public:
  Ref<Toggle> ProtocolToggle;  // the agreement was read
  Ref<UIWrapper> ReadProtocolBtn, CloseBtn;
  Ref<SceneObject> ProtocolView;
  FIELDS_AFTER(UIMonoBase, ProtocolToggle, ReadProtocolBtn, CloseBtn, ProtocolView)
};

class LoginUI : public UISingletonMono<LoginUI, LoginUIMono> {
 public:
  LoginUI() { UIType = UITypes::界面; }
  static void Show();
  void SetSelectServer();
  void ShowLoginUI();  // from the registration back to the account
  // Fills in the account, and calls back a moment later with the panels gone.
  Routine GetFastRegister(std::string Fname, std::string Fpwd, std::function<void()> callBack);
  void CopyYBText();   // the number of the players' group
  void SetProtocol();  // the agreement's tick is remembered from now on
  // Why a name or password won't do: beside its field, until the player changes it.
  enum class Typed { User, Password };
  void Answer(Typed field, const std::string& why);
  void Explain(const std::string& refusal);  // the server's words, beside the field that they speak of
  // A channel's login by its kind; goes back when the platform has none.
  void LoginByYB();
  void LoginByTavrin();

  void OnStarted() override;

 private:
  struct Fields {
    Ref<InputField> user, password;
    Ref<UIWrapper> userAnswer, passwordAnswer;
  };
  Fields FieldsOf(UIWrapper& panel, const char* user, const char* password);
  void NoSDKLogin();
  void LoginBgInfo();
  void SwitchBgInfo();
  void RegisterBgInfo();
  void ServerList();
  void Switch(const char* from, const char* to);
  bool Agreed(const char* reminder = "您未勾选阅读并接受协议");
  void LoginAsGuest();
  void LoginWith(HttpLoginTypeEnum kind);
  void LoginButtomOnClick(const std::string& userName, const std::string& pwd, HttpLoginTypeEnum kind);
  void LoginByChannel(const char* serverKey, RunModel model);
  void GetUrlResource();
  void InitNoticeUI();

  int isRumberPwd = -1;  // as in PrefsService
  Fields account, registration;
  bool registers = false;  // which of the two is in use
  std::string notice;
};

// Opens the window when the login scene starts.
class Login : public Component {
 public:
  void OnStarted() override { LoginUI::Show(); }
};
