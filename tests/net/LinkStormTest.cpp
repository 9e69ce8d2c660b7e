// The link through everything that a server can do wrong.
#include "core/GameCache.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "net/HttpServerUI.h"
#include "net/LoginData.h"
#include "net/LoginUI.h"
#include "net/ReConnectUI.h"
#include "net/ServerAPI.h"
#include "net/SystemTime.h"
#include "startup/LiveForEver.h"
#include "tests/Fixture.h"
#include "tests/HostProcess.h"
#include "ui/RefreshUI.h"
#include "ui/TishiSelectUI.h"

namespace {

// Each test begins with a guest who is logged in at this fixture's own HostProcess. The asked and
// answered counters live as long as the test, so one total covers every break of the link in
// between.
class LinkStormTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    GameCache::runModel = RunModel::对外测试;
    LoginData::KeloNetWorkIP = LoginData::KeloNetWork = host.Address();
    SocketBase::AnswerTime = 0.5;
    SocketBase::ReconnectTime = 0.2;
    LiveForEver::Make();
    LiveForEver::Instance->LoadLoginData(8);
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(LoginUI::Instance); }));
    HttpServerUI::RegeditType = HttpLoginTypeEnum::游客登录;
    HttpServerUI::Show("", "");
    // The condition also acts: each poll presses CharacterIsMade again until the link reports
    // IsLogined.
    ASSERT_TRUE(RunUntil([this] {
      Press(HostProcess::CharacterIsMade);
      return SocketLogic::Instance && SocketLogic::Instance->IsLogined;
    }));
  }
  void TearDown() override {
    TakeLog();
    ClientTest::TearDown();
  }

  // Some request, and that its callback ran.
  void Ask() {
    // Counted before the request goes out, so answered cannot run ahead of asked even if the
    // callback ran at once.
    ++asked;
    const OnReply answer{scope, [this](const Reply&) { ++answered; }};
    switch (Random::Range(0, 6)) {
      case 0:
        return ServerAPI::SearchGameRoom("", answer);
      case 1:
        return ServerAPI::CreateGameRoom(answer);
      case 2:
        return ServerAPI::TeamOPCreatTeam(2, 11, answer);
      case 3:
        return ServerAPI::FriendOPGetFriendList(answer);
      case 4:
        return ServerAPI::ItemOp(2, 20001, 0, 0, answer);
      // The upper end of Range is left out, as the index into Spoilt needs too, so this case
      // stands for 5 alone.
      default:
        return ServerAPI::MailOp(1, -1, answer);
    }
  }
  // Presses what the player would press.
  void AnswerQuestions() {
    if (TishiSelectUI::Instance) Press(TishiSelectUI::Instance->View->mCancelBtn->Object());
  }

  // Whether the link stands again. A player who was sent to the login logs in once more.
  bool IsBack() {
    AnswerQuestions();
    const SocketLogic& link = *SocketLogic::Instance;
    // The login is opened only when neither window is there, because this runs on every poll and
    // would otherwise interrupt an attempt under way.
    if (!link.IsLogined && !ReConnectUI::Instance && !HttpServerUI::Instance) HttpServerUI::Show("", "");
    return link.Connected() && link.IsLogined && !ReConnectUI::Instance;
  }

  HostProcess host;
  int asked = 0, answered = 0;
};

TEST_F(LinkStormTest, EveryCallbackRunsOnceAndTheMaskGoes) {
  constexpr const char* Spoilt[] = {
      "silent", "late:0.1", "twice",   "tp:99", "length:-1", "length:3", "length:200000", "body:[]",
      "body:x", "body:",    "bytes:1", "glue",  "close",     "reset",    "stall"};
  // A fixed seed gives the same order of requests and spoilt answers on every run.
  Random::Seed(7);
  for (int i = 0; i < 10000; ++i) {
    if (i % 50 == 0) host.Rule("any", Spoilt[Random::Range(0, static_cast<int>(std::size(Spoilt)))]);
    if (i % 500 == 0) host.Rule("push:800", "h:abc");
    Ask();
    RunFrames();
    if (i % 20 == 0) AnswerQuestions();
    // Only every 25th round waits for the link, so up to 24 requests in a row are also made while
    // it is down, and their callbacks count too.
    if (!SocketLogic::Instance->Connected() && i % 25 == 0) ASSERT_TRUE(RunUntil([&] { return IsBack(); }, 60)) << i;
  }
  // Without rules the last requests can end normally before the totals are compared.
  host.ClearRules();
  EXPECT_TRUE(RunUntil([&] { return answered == asked; }));
  EXPECT_EQ(answered, asked);
  EXPECT_TRUE(RunUntil([] { return !RefreshUI::Instance || !RefreshUI::Instance->Object().Active(); }));
}

TEST_F(LinkStormTest, TheServersClockCounts) {
  host.Rule("push:800", "skew:3600");
  const int64_t before = SystemTime::syncTimeSecond();
  // An hour is 3600 seconds, so the limit of 3000 leaves 600 to spare for rounding and a slow
  // machine.
  EXPECT_TRUE(RunUntil([&] { return SystemTime::syncTimeSecond() > before + 3000; }));
  host.Rule("push:800", "h:abc");
  // Here the wait must run out: a time read as 0 would throw the clock back below the limit at
  // once.
  EXPECT_FALSE(RunUntil([&] { return SystemTime::syncTimeSecond() < before + 3000; }, 3.2))
      << "a bad time counts for nothing";
}

}  // namespace
