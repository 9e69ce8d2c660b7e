// The whole way in, against the stand-in servers.
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/files.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"
#include "login/CreateCharacterUI_Four.h"
#include "login/HttpServerUI.h"
#include "login/LoginUI.h"
#include "login/QueueUpUI.h"
#include "login/ReConnectUI.h"
#include "login/StartUI.h"
#include "net/LoginData.h"
#include "net/ServerAPI.h"
#include "tests/Fixture.h"
#include "tests/HostProcess.h"
#include "ui/Msg.h"
#include "ui/TishiSelectUI.h"

namespace {

// Ends in a slash, so the names of the fields follow directly. It is a plain pointer, and two of
// those can't be added, hence the std::string around literals joined to it.
constexpr const char* Panel = "Canvas/UIParent/login(Clone)/Center/";

class LoginTest : public ClientTest {
 protected:
  // The addresses must point to the host process before Begin starts the client. The host is a
  // member of the fixture, so it already exists when SetUp runs.
  void SetUp() override {
    ClientTest::SetUp();
    GameCache::runModel = RunModel::对外测试;
    LoginData::KeloNetWorkIP = LoginData::KeloNetWork = host.Address();
  }
  void Begin() {
    LiveForEver::Make();
    StartUI::Show();
  }
  // Gives false if the login window doesn't come in time, so that a test can stop before it types
  // into fields that aren't there.
  bool ReachLogin() {
    Begin();
    return RunUntil([] { return static_cast<bool>(LoginUI::Instance); });
  }
  void Type(const std::string& field, const std::string& text) {
    SceneObject::FindPath(Panel + field)->Get<InputField>()->Set(text);
  }
  // Goes from the start to the lobby with a new account. The pauses let a window or panel settle
  // before the next press.
  bool Register(const std::string& name) {
    if (!ReachLogin()) return false;
    RunSeconds(0.5);
    Press(Panel + std::string("SwitchNumBg/RememberToggle"));
    Press(Panel + std::string("SwitchNumBg/ManualRegister"));
    RunSeconds(0.7);
    // The blanks around the name are on purpose: the role must later be called "moyu01" without
    // them.
    Type("RegisterBg/zcUser", " " + name + " ");
    Type("RegisterBg/zcPwd", "geheim");
    Press(Panel + std::string("RegisterBg/LoginOk"));
    return RunUntil([this] { return EntersLobby(); });
  }
  static bool InLobby() { return Scenes::Current() == "zhucheng2D_2017.zhucheng2D_2017"; }
  // The same for a new account, which makes its character first.
  bool EntersLobby() {
    // RunUntil calls this again and again, so the button is pressed as soon as it appears. The
    // result of the press is ignored, since at other times there is no such button.
    Press(HostProcess::CharacterIsMade);
    return InLobby();
  }

  HostProcess host;
};

TEST_F(LoginTest, RegistersSeesItsRoleIsCutOffAndComesBack) {
  bool hasNews = false;
  // Registered before the login, so that it would notice if the first list of items were announced
  // as a change.
  GameDelegateMgr::RegItemChange(scope, [&](const std::vector<RoleItem>&) { hasNews = true; });
  ASSERT_TRUE(Register("moyu01"));
  EXPECT_EQ(GameCache::GameUserInfo->roleInfo->name, "moyu01");
  EXPECT_TRUE(RunUntil([] { return !GameCache::GameUserInfo->roleItemList.empty(); }));
  EXPECT_FALSE(hasNews) << "what he had before is no change";
  EXPECT_TRUE(RunUntil([this] { return TextOf("Canvas/UIParent/ZhuChengUI(Clone)/Role/Name") == "moyu01"; }));

  // Nothing here asks the client to connect again; it has to notice the loss and recover by
  // itself, and the reconnect window must be gone afterwards.
  host.Rule("any", "close");
  EXPECT_TRUE(RunUntil([] { return !SocketLogic::Instance->Connected(); })) << "the next ping is the end of it";
  EXPECT_TRUE(RunUntil([] { return SocketLogic::Instance->Connected() && !ReConnectUI::Instance; }));
  bool answered = false;
  // An open socket isn't enough. A request with an answer shows that the new connection can be
  // used.
  ServerAPI::FriendOPGetFriendList({scope, [&](const Reply& reply) { answered = static_cast<bool>(reply); }});
  EXPECT_TRUE(RunUntil([&] { return answered; }));
}

TEST_F(LoginTest, WrongInputIsAnsweredAndNothingIsSent) {
  ASSERT_TRUE(ReachLogin());
  RunSeconds(0.5);
  // Emptied on purpose, in case the field already holds a name. Both fields are then complained
  // about in one go, and no request window may appear.
  Type("SwitchNumBg/User", "");
  Press(Panel + std::string("SwitchNumBg/Login"));
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(Msg::Instance); }));
  EXPECT_FALSE(HttpServerUI::Instance);
  EXPECT_EQ(TextOf(Panel + std::string("SwitchNumBg/UserAnswer")), "帐号未填写!");
  EXPECT_EQ(TextOf(Panel + std::string("SwitchNumBg/PwdAnswer")), "密码未填写!");
  // Typing into the field must take its old complaint away.
  Type("SwitchNumBg/User", "niemand");
  EXPECT_EQ(TextOf(Panel + std::string("SwitchNumBg/UserAnswer")), "") << "what was typed is another matter";
  Type("SwitchNumBg/Pwd", "geheim");
  RunSeconds(0.6);
  Press(Panel + std::string("SwitchNumBg/Login"));
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }));
  RunSeconds(0.5);
  EXPECT_EQ(TextOf("Canvas/UIParent/TishiSelect(Clone)/Root/Msg"), "帐号不存在，请先注册");
  EXPECT_FALSE(HttpServerUI::Instance);
  Press("Canvas/UIParent/TishiSelect(Clone)/Root/Cancel");
  RunSeconds(1);
  EXPECT_EQ(TextOf(Panel + std::string("SwitchNumBg/UserAnswer")), "帐号不存在，请先注册") << "it can be read again";
  Press(Panel + std::string("SwitchNumBg/ManualRegister"));
  RunSeconds(0.7);
  // Tries one registration and returns both complaints as "user|password". A lone "|" means that
  // there is none.
  const auto registers = [this](const char* user, const char* password) {
    Type("RegisterBg/zcUser", user);
    Type("RegisterBg/zcPwd", password);
    Press(Panel + std::string("RegisterBg/LoginOk"));
    const auto answers = [this] {
      return TextOf(Panel + std::string("RegisterBg/UserAnswer")) + "|" +
             TextOf(Panel + std::string("RegisterBg/PwdAnswer"));
    };
    // The result isn't checked here: if no complaint comes in time, answers() is still "|" and the
    // comparison at the caller fails.
    RunUntil([&] { return answers() != "|" && !HttpServerUI::Instance; });
    RunSeconds(0.6);
    return answers();
  };
  // "moy" has 3 characters and 4 are needed, so the complaint stands before the bar. In the next
  // line "geh" is the one too short, and it stands behind.
  EXPECT_EQ(registers("moy", "geheim"), "用户名长度不符,要4-15位字符!|");
  EXPECT_EQ(registers("moyu", "geh"), "|密码长度不符,要4-15位字符!");
}

TEST_F(LoginTest, TheQueueIsShownAndLeft) {
  constexpr int Queue = 100;  // long enough for a busy machine
  host.Rule("http:907", Format("queue:{}", Queue));
  ASSERT_TRUE(ReachLogin());
  RunSeconds(0.5);
  Press(Panel + std::string("SwitchNumBg/FastRegister"));
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(QueueUpUI::Instance); }));
  RunSeconds(0.5);
  // The queue moves on while we look.
  std::vector<std::string> places;
  // Builds the text for every place the player may have reached by now. Nobody waits behind him,
  // so the total equals his place, and each place costs 5 minutes: place 3 gives 3, 3 and 15.
  for (int place = 1; place <= Queue; ++place)
    places.push_back(Format("当前排队总人数：{},\n您的排队位置为：{},\n预计{}分钟", place, place, place * 5));
  EXPECT_THAT(TextOf("Canvas/UIParent/TishiSelect(Clone)/Root/Msg"), testing::AnyOfArray(places));
  Press("Canvas/UIParent/TishiSelect(Clone)/Root/Cancel");
  EXPECT_TRUE(RunUntil([] { return !HttpServerUI::Instance; }));
  // Leaving the queue must also give up the login, so some seconds later the client still may not
  // be in the lobby.
  RunSeconds(6);
  EXPECT_FALSE(InLobby());
}

class LoginPictures : public LoginTest {
 protected:
  LoginPictures() { drawing = true; }
};

TEST_F(LoginPictures, All) {
  // Not ReachLogin, which would wait until the start window, wanted for the first two pictures,
  // has made way for the login.
  Begin();
  RunFrames(2);
  Shoot("start_warning");
  // The warning would cover the start window, and the progress is set by hand to have a bar that
  // is partly filled.
  SceneObject::FindPath("Canvas/UIParent/StartUI(Clone)/Warn")->SetActive(false);
  LiveForEver::progress = 0.6f;
  RunFrames();
  Shoot("start");
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(LoginUI::Instance); }));
  RunSeconds(1);
  Shoot("login");
  Press(Panel + std::string("SwitchNumBg/ManualRegister"));
  RunSeconds(1);
  Shoot("register");
  Press("Canvas/UIParent/login(Clone)/Protocol/Read");
  RunSeconds(0.3);
  Shoot("agreement");
  Press("Canvas/UIParent/login(Clone)/ProtocolView/Panel/Close");
  Press(Panel + std::string("RegisterBg/Back"));
  RunSeconds(1);
  // A queue of 2 is long enough for a picture and short enough to end by itself, after which the
  // character window follows.
  host.Rule("http:907", "queue:2");
  Press(Panel + std::string("SwitchNumBg/FastRegister"));
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(QueueUpUI::Instance); }));
  RunSeconds(0.7);
  Shoot("queue");
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(CreateCharacterUI_Four::Instance); }));
  RunSeconds(1);
  Shoot("character");
  Press("Canvas/UIParent/createcharacterui(Clone)/BoyBtn");
  Press("Canvas/UIParent/createcharacterui(Clone)/BackImageSkin/Color4");
  Press("Canvas/UIParent/createcharacterui(Clone)/BackImageEye/Color6");
  RunSeconds(1);
  Shoot("character2");
  // Reads the state of the toggle itself, so the test sees whether an earlier colour was switched
  // off when another was pressed.
  const auto isChosen = [](const char* colour) {
    return SceneObject::FindPath(Format("Canvas/UIParent/createcharacterui(Clone)/BackImageSkin/{}", colour))
        ->Get<Toggle>()
        ->on;
  };
  EXPECT_TRUE(isChosen("Color4"));
  EXPECT_FALSE(isChosen("Color2")) << "the first choice is over";
  ASSERT_TRUE(RunUntil([this] { return EntersLobby(); }));
  // Colours are counted from 0 in the role and from 1 in the window, so Color6 is stored as 5.
  EXPECT_EQ(GameCache::GameUserInfo->roleInfo->eyeColor, 5);
  RunSeconds(1);
  Shoot("lobby");
  // Shown directly, without cutting the connection, because just its looks matter here.
  ReConnectUI::Show();
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(ReConnectUI::Instance); }));
  RunFrames(2);
  Shoot("reconnect");
}

}  // namespace
