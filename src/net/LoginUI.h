// The window of the login scene: account, registration, guests, notices.
#pragma once

#include "core/GameEnums.h"
#include "net/HttpServerUI.h"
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
  // A channel's login by its kind; goes back when the platform has none.
  void LoginByYB() { LoginByChannel("yb", RunModel::YB); }
  void LoginByTavrin() { LoginByChannel("tavrin", RunModel::Tavrin); }

  void OnStarted() override;

 private:
  struct Fields {
    Ref<InputField> user, password;
  };
  void NoSDKLogin();
  void LoginBgInfo();
  void SwitchBgInfo();
  void RegisterBgInfo();
  void ServerList();
  void Switch(const char* from, const char* to);
  bool Agreed();
  void LoginWith(const Fields& fields, HttpLoginTypeEnum kind);
  void LoginButtomOnClick(const std::string& userName, const std::string& pwd, HttpLoginTypeEnum kind);
  void LoginByChannel(const char* serverKey, RunModel model);
  void FetchNotice();
  void ShowNotice();

  int isRumberPwd = -1;  // as in PrefsService
  std::string notice;
};

// Opens the window when the login scene starts.
class Login : public Component {
 public:
  void OnStarted() override { LoginUI::Show(); }
};
