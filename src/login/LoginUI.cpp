/*
 * Runs the login screen and gathers what a login needs. A channel's build shows one start button
 * that calls its SDK; otherwise three panels take turns: the remembered account, the fields for
 * name and password, and registration. Their login buttons end in LoginButtomOnClick, which stores
 * the choices, sets the kind of login and opens HttpServerUI; a refusal comes back through Explain
 * to the line under a field. The flag registers says which pair of fields counts, so it has to
 * change together with the panel. The screen also fetches a notice and shows it as a bulletin.
 */
#include "login/LoginUI.h"

#include "core/BundleStore.h"
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameData.h"
#include "data/PrefsService.h"
#include "engine/assets/files.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "engine/scene/tween.h"
#include "engine/store/store.h"
#include "engine/ui/widgets.h"
#include "events/OnlineGift.h"
#include "login/StartUI.h"
#include "net/LoginData.h"
#include "net/ZOBRSDKManager.h"
#include "ui/AudioManager.h"
#include "ui/BulletinBoardUI.h"
#include "ui/Loading.h"
#include "ui/Msg.h"
#include "ui/Screens.h"

namespace {

const RegisterComponent<LoginUIMono> view;
const RegisterComponent<Login> login;
const Screens::Is screen("LoginUI", [](int) {
  // A login still under way would otherwise carry on behind the fresh screen.
  if (HttpServerUI::Instance) HttpServerUI::Instance->Close();
  LoginUI::Show();
});

constexpr int LoginMusic = 60027, Remember = 1, Forget = 2;
constexpr float SwitchTime = 0.3f;
constexpr int64_t LongestNotice = 1 << 16;

// Nobody ever told a guest his password: where it can't be kept, his device is enough.
bool IsGuest(const std::string& user) {
  // The mark speaks only of the last saved name, so any other name is no guest even while it is 1.
  return !user.empty() && Store::GetInt("Guest") == 1 && user == PrefsService::GetUser();
}

void Shrink(const Ref<UIWrapper>& panel) {
  // Hidden only at the end, so that the shrinking can be seen.
  Tween::Scale(panel->Object(), 0, SwitchTime).Then([panel] { panel->Hide(); });
}
// Seen once the one before is gone.
void Grow(const Ref<UIWrapper>& panel) {
  Tween::Scale(panel->Object(), 1, SwitchTime).Then([panel] { panel->Show(); });
}

std::string Trimmed(const Ref<InputField>& field) { return std::string(Trim(field->text)); }

}  // namespace

void LoginUI::Show() {
  Open("login", {}, {.once = true});
  const std::shared_ptr<Sound> music = LiveForEver::Instance->MusicSource->sound;
  if (!music || music->name != "main") AudioManager::ChangeMusic(LoginMusic);  // the title's goes on
}

void LoginUI::OnStarted() {
  Loading::Finish();
  UIWrapper& root = *Window();
  SetSelectServer();
  View->ReadProtocolBtn->BindClick([this] { View->ProtocolView->SetActive(true); });
  View->CloseBtn->BindClick([this] { View->ProtocolView->SetActive(false); });
  const bool channel = GameCache::IsSDK();
  root["Center"]->SetShow(!channel);
  root["LoginInfoBg"]->SetShow(!channel);
  // After a change of account the start button stays hidden once. Only a channel's build uses up
  // that flag, because the left side is tested first.
  root["Start"]->SetShow(channel && !std::exchange(LiveForEver::IsChangeAccount, false));
  if (channel) {
    root["Start"]->BindClick([this] {
      if (!Agreed("您未勾选阅读同意协议")) return;
      ZOBRSDKManager::Instance->Login();
      OnlineGift::KeepTime();
    });
  } else {
    if (GameCache::runModel == RunModel::内部测试) ServerList();
    NoSDKLogin();
  }
  root["BulletinBtn"]->BindClick([this] {
    // The notice stays empty until its download succeeds. Later clicks only show the existing
    // board again.
    if (notice.empty() || !BulletinBoardUI::Instance) return Msg::ShowMsgErr("暂时无系统公告！");
    (*BulletinBoardUI::Instance->Window())["Root"]->Show();
  });
  GetUrlResource();
}

void LoginUI::SetSelectServer() {
  if (const ServerData* const server = GameData::ServerDict.Find(LiveForEver::SelectServerID))
    (*Window())["Center/Server/Text"]->SetText(server->Name);
}

bool LoginUI::Agreed(const char* reminder) {
  if (View->ProtocolToggle->on) return true;
  Msg::Show(reminder);
  return false;
}

void LoginUI::SetProtocol() {
  const auto toggle = View->ProtocolToggle;
  // Restored before the handler is added, so opening the screen doesn't write the setting back.
  toggle->Set(Store::GetInt("Protocol") == 1);
  toggle->changed.Add(*this, [](bool on) {
    Store::Set("Protocol", int{on});
    Store::Save();
  });
}

void LoginUI::NoSDKLogin() {
  UIWrapper& root = *Window();
  isRumberPwd = PrefsService::GetIsRumberPwd();
  // The short panel needs the wish to be remembered, a saved name, and either a password or the
  // guest mark. A saved name with neither leads to the input fields.
  const bool remembered = isRumberPwd == Remember && !PrefsService::GetUser().empty() &&
                          (!PrefsService::GetPwd().empty() || IsGuest(PrefsService::GetUser()));
  root["Center/LoginBg"]->SetShow(remembered);
  root["Center/SwitchNumBg"]->SetShow(!remembered);
  root["Center/RegisterBg"]->Hide();
  // All three panels are set up, even the hidden ones: a guest login from the first panel reads
  // the fields of the second.
  LoginBgInfo();
  SwitchBgInfo();
  RegisterBgInfo();
}

void LoginUI::Switch(const char* from, const char* to) {
  Shrink((*Window())[from]);
  Grow((*Window())[to]);
}

void LoginUI::ShowLoginUI() {
  // From here on answers and logins use the account fields again.
  registers = false;
  Switch("Center/RegisterBg", "Center/SwitchNumBg");
}

LoginUI::Fields LoginUI::FieldsOf(UIWrapper& panel, const char* user, const char* password) {
  const auto field = [&](const char* name, const char* answer) {
    const Ref<InputField> input = panel[name]->Get<InputField>();
    // A new keystroke removes the old complaint under its field. Both panels give their answer
    // lines the same names, while the input names differ.
    input->changed.Add(*this, [line = panel[answer]](const std::string&) { line->SetText(""); });
    return input;
  };
  return {field(user, "UserAnswer"), field(password, "PwdAnswer"), panel["UserAnswer"], panel["PwdAnswer"]};
}

void LoginUI::Answer(Typed field, const std::string& why) {
  const Fields& fields = registers ? registration : account;
  const Ref<UIWrapper> line = field == Typed::User ? fields.userAnswer : fields.passwordAnswer;
  if (line) line->SetText(why);  // channels have no fields
}

// The password is looked for first, so "用户名或密码错误" appears under the password. A text that names
// neither field gets no line here and is left to the dialog from HttpServerUI.
void LoginUI::Explain(const std::string& refusal) {
  if (Contains(refusal, "密码"))
    Answer(Typed::Password, refusal);
  else if (Contains(refusal, "帐号") || Contains(refusal, "用户名"))
    Answer(Typed::User, refusal);
}

void LoginUI::LoginBgInfo() {
  UIWrapper& panel = *(*Window())["Center/LoginBg"];
  panel["LoginUserName/Text"]->SetText(Plain(PrefsService::GetUser()));
  panel["SwitchBtn"]->BindClick([this] { Switch("Center/LoginBg", "Center/SwitchNumBg"); });
  panel["Login"]->BindClick([this] {
    if (!Agreed()) return;
    // This panel is shown without a saved password only for a guest, whose device is enough.
    if (PrefsService::GetPwd().empty()) return LoginAsGuest();
    Debuger::Log("login: {}", PrefsService::GetUser());
    LoginButtomOnClick(PrefsService::GetUser(), PrefsService::GetPwd(), HttpLoginTypeEnum::None);
  });
}

void LoginUI::SwitchBgInfo() {
  UIWrapper& panel = *(*Window())["Center/SwitchNumBg"];
  account = FieldsOf(panel, "User", "Pwd");
  account.user->Set(PrefsService::GetUser());
  account.password->Set(isRumberPwd == Remember ? PrefsService::GetPwd() : "");
  const Ref<Toggle> remember = panel["RememberToggle"]->Get<Toggle>();
  remember->Set(isRumberPwd == Remember);
  // Only remembered in the window; LoginButtomOnClick stores it when a login really starts.
  remember->changed.Add(*this, [this](bool on) { isRumberPwd = on ? Remember : Forget; });
  panel["Login"]->BindClick([this] { LoginWith(HttpLoginTypeEnum::None); });
  for (const Ref<InputField>& field : {account.user, account.password})
    field->entered.Add(*this, [this] { LoginWith(HttpLoginTypeEnum::None); });
  panel["FastRegister"]->BindClick([this] { LoginAsGuest(); });
  panel["ManualRegister"]->BindClick([this] {
    // Set before the switch, so that answers go to the registration fields.
    registers = true;
    Switch("Center/SwitchNumBg", "Center/RegisterBg");
  });
  const Ref<UIWrapper> help = (*Window())["ForgetPwd"];
  panel["ForgetPwd"]->BindClick([help] { Grow(help); });
  (*help)["CopyBtn"]->BindClick([this, help] {
    CopyYBText();
    Shrink(help);
  });
}

void LoginUI::CopyYBText() {
  Device::CopyText((*Window())["ForgetPwd/YBNumber"]->text());
  Msg::ShowMsgSucc("已复制官方YB群号!");
}

// The texts are taken by value because the routine goes on after its caller has returned. The one
// second lets the player see the name and password before the panels vanish.
Routine LoginUI::GetFastRegister(std::string Fname, std::string Fpwd, std::function<void()> callBack) {
  account.user->Set(Fname);
  account.password->Set(Fpwd);
  co_await Seconds(1);
  (*Window())["Center"]->Hide();
  if (callBack) callBack();
}

void LoginUI::RegisterBgInfo() {
  UIWrapper& panel = *(*Window())["Center/RegisterBg"];
  registration = FieldsOf(panel, "zcUser", "zcPwd");
  const Ref<Toggle> shown = panel["ShowToggle"]->Get<Toggle>();
  const auto apply = [password = registration.password] {
    password->SetKind(LiveForEver::isShowPwd ? InputKind::Any : InputKind::Password);
  };
  shown->Set(LiveForEver::isShowPwd);
  // Called once by hand, since the handler is only added below. The choice lives in LiveForEver
  // and so outlasts this screen.
  apply();
  shown->changed.Add(*this, [apply](bool on) {
    LiveForEver::isShowPwd = on;
    apply();
  });
  panel["Back"]->BindClick([this] { ShowLoginUI(); });
  panel["LoginOk"]->BindClick([this] { LoginWith(HttpLoginTypeEnum::用户注册); });
}

void LoginUI::LoginAsGuest() {
  isRumberPwd = Remember;  // a guest has nothing else to come back with
  // The texts are passed on, but HttpServerUI leaves name and password out of a guest's request.
  LoginButtomOnClick(Trimmed(account.user), Trimmed(account.password), HttpLoginTypeEnum::游客登录);
}

void LoginUI::LoginWith(HttpLoginTypeEnum kind) {
  const Fields& fields = registers ? registration : account;
  const std::string user = Trimmed(fields.user), password = Trimmed(fields.password);
  const auto refuse = [this](Typed field, const char* why) {
    Answer(field, why);
    Msg::ShowMsgErr(why);
  };
  // A guest who types his own saved name and no password is let in by his device instead of being
  // told to fill in a password.
  if (!registers && IsGuest(user) && password.empty()) return LoginAsGuest();
  // Both fields are tested before giving up, so each empty one gets its own line. With both empty,
  // the message about the name comes last.
  if (password.empty()) refuse(Typed::Password, "密码未填写!");
  if (user.empty()) refuse(Typed::User, "帐号未填写!");
  if (!user.empty() && !password.empty()) LoginButtomOnClick(user, password, kind);
}

void LoginUI::LoginButtomOnClick(const std::string& userName, const std::string& pwd, HttpLoginTypeEnum kind) {
  if (HttpServerUI::Instance) return;  // one login at a time
  // Complaints about the previous attempt must not stand beside the new one.
  for (const Typed field : {Typed::User, Typed::Password}) Answer(field, "");
  OnlineGift::KeepTime();
  PrefsService::SetServerId(LiveForEver::SelectServerID);
  // Stored before the request goes out, because its reply is handled by reading this setting to
  // decide whether the password is kept.
  PrefsService::SetIsRumberPwd(isRumberPwd);
  // A static that outlives each login, so it is set anew every time; the window picks its request
  // by it.
  HttpServerUI::RegeditType = kind;
  HttpServerUI::Show(userName, pwd);
}

void LoginUI::LoginByYB() { LoginByChannel("yb", RunModel::YB); }
void LoginUI::LoginByTavrin() { LoginByChannel("tavrin", RunModel::Tavrin); }

// Key and run model are switched before the SDK is asked, since the account request that follows
// its login reads both. If the SDK has no such login, the old values return, or the next ordinary
// login would go out under the channel's key.
void LoginUI::LoginByChannel(const char* serverKey, RunModel model) {
  const std::string keyBefore = GameCache::ServerKey;
  const RunModel modelBefore = GameCache::runModel;
  GameCache::ServerKey = serverKey;
  GameCache::runModel = model;
  if (ZOBRSDKManager::Instance->LoginByType(std::to_string(static_cast<int>(model)))) return;
  GameCache::ServerKey = keyBefore;
  GameCache::runModel = modelBefore;
  Msg::ShowMsgErr("当前平台不支持此登录方式");
}

void LoginUI::ServerList() {
  const Ref<UIWrapper> list = (*Window())["Center/ServerList"];
  // The callback writes the newly selected server's name on the button that opens and closes the
  // list.
  StartUI::FillServerList(list, [this] { SetSelectServer(); });
  (*Window())["Center/Server"]->BindClick([list] { list->SetShow(!list->IsShow()); });
}

void LoginUI::GetUrlResource() {
  if (!LiveForEver::GLoginData || LiveForEver::GLoginData->ResURL.empty()) return;
  // ResURL has to end with a slash: "res/" gives "res/Notice/", and the text is then read from
  // "res/Notice/notice.txt".
  BulletinBoardUI::pictureUrl = LiveForEver::GLoginData->ResURL + "Notice/";
  BulletinBoardUI::pictureFolder = BundleStore::downloadedRoot + "/BulletinImage";
  WebRequest::Get(BulletinBoardUI::pictureUrl + "notice.txt", {.limit = LongestNotice})
      .Then(*this, [this](const WebRequest& done) {
        // A failed download is only logged. The notice stays empty, and the bulletin button says
        // there is none.
        if (!done.Ok()) return LogInfo("notice: {}", done.Error());
        notice = std::string(Trim(done.Text()));
        if (!notice.empty()) InitNoticeUI();
      });
}

void LoginUI::InitNoticeUI() {
  std::vector<std::string> entries;
  // Blank lines make no entry: a line, a blank one and another line give two entries.
  for (const std::string_view line : Split(notice, "\r\n"))
    if (!Trim(line).empty()) entries.emplace_back(line);
  BulletinBoardUI::Show(entries);
}
