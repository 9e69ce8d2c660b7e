// The way in through a phone's channel, with a phone that only writes down what it is asked for.
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/Settings.h"
#include "data/GameCache.h"
#include "data/Guild.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "login/ChannelCallbacks.h"
#include "login/CreateCharacterUI_Four.h"
#include "login/HttpServerUI.h"
#include "login/LoginUI.h"
#include "login/StartUI.h"
#include "net/LoginData.h"
#include "net/LoginServiceManager.h"
#include "net/PhoneSide.h"
#include "net/ZOBRSDKManager.h"
#include "tests/Fixture.h"
#include "tests/HostProcess.h"

namespace {

// Runs the login that a phone's store starts: texts go into the channel callbacks, and the tests
// watch which window comes up and what the phone is asked. PhoneSide::answer is replaced so that a
// call ends up in asked as "type.method(arguments)" and gets an empty answer. Tests that need
// windows or the callbacks' objects call ReachLogin first. GameCache::runModel chooses the store
// and is shared by the whole process, so SetUp sets it anew and some tests switch it halfway.
class ChannelTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    GameCache::runModel = RunModel::QuickSDK;
    LoginData::KeloNetWorkIP = LoginData::KeloNetWork = host.Address();
    PhoneSide::answer = [this](const std::string& type, const std::string& method,
                               const std::vector<std::string>& arguments) {
      asked.push_back(Format("{}.{}({})", type, method, Join(arguments, ",")));
      return std::string();
    };
  }
  bool ReachLogin() {
    LiveForEver::Make();
    StartUI::Show();
    return RunUntil([] { return static_cast<bool>(LoginUI::Instance); });
  }
  HostProcess host;
  std::vector<std::string> asked;
};

TEST_F(ChannelTest, ItsLoginGoesOnToTheAccountAndItsSessionStaysOutOfTheLog) {
  ASSERT_TRUE(ReachLogin());
  ZOBRSDKManager& manager = *ZOBRSDKManager::Instance;
  RunSeconds(0.6);
  Press("Canvas/UIParent/login(Clone)/Start");
  EXPECT_THAT(asked, testing::ElementsAre("currentActivity.init()", "currentActivity.login()"));

  std::string log;
  SetLogEnabled(Debuger::EnableLog = true);
  SetLogListener([&](LogLevel, std::string_view line) { log += line; });
  // The full-width commas part three fields, here "Zebrafink", "u()" and "c". The account's name
  // is the second without its parentheses plus the third, so "uc"; the whole text is kept as
  // Sdkparam.
  manager.ReceiveNotifyFromSDK(R"({"callbackType":"Login","code":"0","data":"Zebrafink，u()，c"})");
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(HttpServerUI::Instance); }));
  EXPECT_EQ(HttpServerUI::LoginUser(), "uc");
  EXPECT_EQ(HttpServerUI::Sdkparam(), "Zebrafink，u()，c");
  EXPECT_EQ(ZOBRSDKManager::ChannelType, "c");
  EXPECT_TRUE(RunUntil([] { return !HttpServerUI::Instance; })) << "this host knows no such account";
  // The listener writes into the local log by reference, so it has to go before log does.
  SetLogListener({});
  EXPECT_THAT(log, testing::HasSubstr("收到SDK消息：Login 0"));
  EXPECT_THAT(log, testing::Not(testing::HasSubstr("Zebrafink")));

  bool known = false;
  // Registers the name that the channel login arrives at, under the fixed channel password, so
  // that the same text finds an account the second time.
  const Json account = Json::Of({{"username", "uc"}, {"passwd", Settings::ChannelPassword}, {"type", 2}});
  LoginServiceManager::PostHttpRequest(LoginCommand::Register, account, manager,
                                       [&](const std::optional<Json>& reply) { known = reply.has_value(); });
  ASSERT_TRUE(RunUntil([&] { return known; }));
  manager.ReceiveNotifyFromSDK(R"({"callbackType":"Login","code":"0","data":"Zebrafink，u()，c"})");
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(CreateCharacterUI_Four::Instance); }));
}

TEST_F(ChannelTest, AnAppStoresLoginCountsOnlyWhenItSucceeded) {
  ASSERT_TRUE(ReachLogin());
  const Ref<UCCallbackMessage> uc = LiveForEver::Root()->Get<UCCallbackMessage>();
  const Ref<MICallbackMessage> mi = LiveForEver::Root()->Get<MICallbackMessage>();
  // A failing code, another callback type with a good code, and a text that doesn't parse: each
  // alone must keep the login from starting.
  for (const char* const failed : {R"({"callbackType":"Login","code":-600,"data":""})",
                                   R"({"callbackType":"ShowAD","code":0,"data":"s"})", "no JSON"})
    uc->OnUCGameSdkCallback(failed);
  mi->login("0,s");
  // The wait gives a wrongly started login time to open its window; without it the next check
  // would pass in any case.
  RunSeconds(1);
  EXPECT_FALSE(HttpServerUI::Instance);
  const std::function<void()> logins[] = {
      [&] { uc->OnUCGameSdkCallback(R"({"callbackType":"Login","code":0,"data":"1,s"})"); }, [&] { mi->login("1,s"); }};
  for (const auto& login : logins) {
    login();
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(HttpServerUI::Instance); }));
    EXPECT_EQ(HttpServerUI::Sdkparam(), "1,s");
    // The window has to be gone before the next login, or its wait would be met by the old one.
    EXPECT_TRUE(RunUntil([] { return !HttpServerUI::Instance; }));
  }
  uc->OnUCGameSdkCallback(R"({"callbackType":"ExitSDK","code":-701})");
  EXPECT_FALSE(Engine::Quitting());
  uc->OnUCGameSdkCallback(R"({"callbackType":"ExitSDK","code":-702})");
  EXPECT_TRUE(Engine::Quitting());
}

// The second store is asked by calls of its own, and only where the build is for it.
TEST_F(ChannelTest, TheSecondStoreIsAskedByItsOwnClass) {
  const auto use = [] {
    // This first login comes before Init and isn't passed on, which is why four calls leave three
    // entries in asked under RunModel::MI.
    MISdkService::login();
    MISdkService::Init();
    MISdkService::login();
    MISdkService::loginout();
  };
  use();
  EXPECT_THAT(asked, testing::IsEmpty());
  GameCache::runModel = RunModel::MI;
  use();
  const std::string store = "com.kelo.mi.sdk.MisdkActivity.";
  const std::string keys = Format("init({},{})", Settings::MiAppId, Settings::MiAppKey);
  EXPECT_THAT(asked, testing::ElementsAre(store + keys, store + "login()", store + "loginout()"));
}

TEST_F(ChannelTest, ReportsAndOrdersAreTextsInTheirOrder) {
  *GameCache::MyGuild = {};
  GameCache::GameUserInfo = Role::FromLogin(
      Json::Of({{"roleId", 7}, {"info", Json::Of({{"name", "a\"b"}, {"level", 3}, {"sex", 2}})}, {"createtime", 9}}));
  // Only this piece goes through Format, which takes braces as places to fill in; the JSON around
  // it has braces of its own.
  const std::string area = Format(R"("serverName":"","playerLevel":"3","serverId":"{}")", GameCache::areaId);
  EXPECT_EQ(ZOBRSDKManager::GetUseInfo(static_cast<SDKSubType>(7)),
            R"({"ingot":"0","playerId":"7","factionName":"0","vipLevel":"0",)" + area +
                R"(,"playerName":"a\"b","campId":"0","roleSex":"2","careerId":"2","experience":"0","coin":"0",)"
                R"("payment":"0","roleCTime":"9","sceneValue":"0"})");
  Recharge row;
  row.ItemId = "kelo_gold_6";
  row.Name = "60钻石";
  row.Price = 6;
  row.num = 60;
  // The reply wins over the row for the price: goodsAmount is 5, not 6. Name, count and ID still
  // come from the row.
  const Recharge& order = ZOBRSDKManager::GetRecharge(row, Json::Of({{"oid", "o1"}, {"url", "u"}, {"price", 5}}));
  EXPECT_EQ(ZOBRSDKManager::GetPayInfo(order),
            R"({"ingot":"0","playerId":"7","gameguid":"","factionName":"0","vipLevel":"0",)" + area +
                R"(,"playerName":"a\"b","orderID":"o1","goodsName":"60钻石","goodsCount":"60","goodsAmount":"5",)"
                R"("goodsID":"kelo_gold_6","accessKey":"","signature":"","subject":"","url":"u","roleCTime":"9"})");
  // In this run model no report is made, and the caller gets an empty text.
  GameCache::runModel = RunModel::对外测试;
  EXPECT_EQ(ZOBRSDKManager::GetUseInfo(SDKSubType::登录上报), "");
}

}  // namespace
