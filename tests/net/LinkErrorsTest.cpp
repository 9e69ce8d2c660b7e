// The client through everything that a server can do wrong: what the player is told, and that he can go on.
#include <sqlite3.h>

#include "core/LiveForEver.h"
#include "core/SystemTime.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/files.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"
#include "login/DisConnectThishiUI.h"
#include "login/HttpServerUI.h"
#include "login/LoginUI.h"
#include "login/ReConnectUI.h"
#include "login/StartUI.h"
#include "net/LoginData.h"
#include "net/ServerAPI.h"
#include "net/SyncTime.h"
#include "tests/net/GuestTest.h"
#include "ui/Msg.h"
#include "ui/RefreshUI.h"
#include "ui/TishiSelectUI.h"

namespace {

constexpr const char* Panel = "Canvas/UIParent/login(Clone)/Center/SwitchNumBg/";

// The time limits are static fields of SocketBase, so SetUp sets them anew for each test. A test
// that turns to Impatient has to go back to Patient before it waits for a link to return, or a
// slow but good login is given up as well.
class LinkErrorsTest : public GuestTest {
 protected:
  void SetUp() override {
    GuestTest::SetUp();
    SocketBase::ReconnectTime = 0.3;
    SocketBase::PingTime = 0.3;
    GivesUpAfter(Patient);
  }
  void TearDown() override {
    TakeLog();
    ClientTest::TearDown();
  }

  // In seconds. What never comes is given up soon; all else may take its time on a busy machine.
  static constexpr float Patient = 60, Impatient = 2;
  // Connecting gets half the time of an answer: Patient allows 30 seconds and 60, Impatient 1 and
  // 2.
  static void GivesUpAfter(float seconds) {
    SocketBase::ConnectTime = seconds / 2;
    SocketBase::AnswerTime = SocketBase::SilenceTime = seconds;
  }

  static bool Masked() { return RefreshUI::Instance && RefreshUI::Instance->Object().Active(); }
  // Finds parts of a text too, so a caller may name a few words of a longer message.
  static bool Sees(std::string_view words) {
    const auto texts = GameCache::UIParent->AllBelow<Text>(false);
    return std::ranges::any_of(texts, [words](const Ref<Text>& text) { return Contains(text->text, words); });
  }
  // Presses the one button, or "no".
  void AnswerQuestion(const std::string& button = "Cancel") {
    RunSeconds(0.6);
    Press("Canvas/UIParent/TishiSelect(Clone)/Root/" + button);
    RunSeconds(0.6);
  }
  // Those that are on their way come first. Buttons take the next click after a pause.
  void ForgetMessages() {
    // The condition is never true, so this simply lets the client run for the whole 0.1 seconds.
    RunUntil([] { return false; }, 0.1);
    RunSeconds(0.6);
    // Questions are answered one by one until none is left, since another may take the place of
    // the one just closed.
    if (Msg::Instance) Msg::Instance->Close();
    while (TishiSelectUI::Instance) AnswerQuestion();
    RunFrames(2);
  }
  // An open socket alone isn't enough: the login on it must have gone through and the reconnect
  // window must be gone.
  static bool Linked() {
    return SocketLogic::Instance->Connected() && SocketLogic::Instance->IsLogined && !ReConnectUI::Instance;
  }
};

TEST_F(LinkErrorsTest, WithoutAPassportTheStartAsksForAnotherTry) {
  // SetUp gave the client two addresses, both leading to the host. The fault has to hit both, or
  // the second one would deliver the passport.
  constexpr int Addresses = 2;
  for (const char* what : {"down", "text:x", "without:passport"}) {
    SCOPED_TRACE(what);
    host.Rule("passport", what, Addresses);
    // The first round starts the client. In later rounds it runs already, and answering the
    // question of the round before sets off the next try.
    LiveForEver::Instance ? AnswerQuestion() : Begin();
    EXPECT_TRUE(RunUntil([] { return Sees("无法连接服务器，请检查网络后重试"); }));
    EXPECT_FALSE(LoginUI::Instance);
  }
  AnswerQuestion();
  EXPECT_TRUE(AtLogin());
}

TEST_F(LinkErrorsTest, AServerIsFoundByNameWhereItsAddressLeadsNowhere) {
  // The first argument is the address that leads nowhere, the last one the name that the socket
  // has to fall back to.
  const auto socket = TcpSocket::Connect("::1", host.logic, 5, "127.0.0.1");
  // Waits for the end of connecting rather than for Open, so that a failure shows at once in the
  // next check instead of after a timeout.
  EXPECT_TRUE(RunUntil([&] { return socket->State() != SocketState::Connecting; }));
  EXPECT_EQ(socket->State(), SocketState::Open);
}

TEST_F(LinkErrorsTest, WhoIsBrokenOffWhileHeSpeaksKnowsIt) {
  constexpr int Often = 200;  // it is a matter of microseconds
  host.Rule("any", "reset", Often);
  for (int i = 0; i < Often; ++i) {
    const auto socket = TcpSocket::Connect("127.0.0.1", host.logic);
    ASSERT_TRUE(RunUntil([&] {
      // Sends again in each pass until the socket is closed, so that the reset can arrive in the
      // middle of a write. Even then the end has to be reported as a reset by the peer, and not as
      // some other failure.
      socket->Send(*Frames::Request(11, "{}"));
      return socket->State() == SocketState::Closed;
    }));
    ASSERT_EQ(socket->End(), SocketEnd::ResetByPeer) << i;
  }
}

TEST_F(LinkErrorsTest, EveryFailedLoginSaysWhyAndTheNextOneWorks) {
  constexpr const char *LogIn = "Login", *Guest = "FastRegister";
  // A row names the step that is spoilt, the fault, the button that leads there and the words that
  // the player must see. Impatient stands in the rows where nothing more arrives (hang, silent,
  // stall); the others fail by what does arrive, so they can keep the long limit without making
  // the test slow.
  constexpr struct {
    const char *on, *what, *button, *sees;
    float patience = Patient;
  } Rows[] = {
      {"http:9", "refuse", LogIn, "维护中"},
      {"http:9", "down", LogIn, "连接服务器失败"},
      {"http:9", "short", LogIn, "连接服务器失败"},
      {"http:9", "text:x", LogIn, "连接服务器失败"},
      {"http:907", "refuse", Guest, "维护中"},
      {"http:907", "down", Guest, "连接服务器失败"},
      {"connect", "refuse", Guest, "无法连接到服务器"},
      {"connect", "hang", Guest, "无法连接到服务器", Impatient},
      {"1:0", "refuse", Guest, "维护中"},
      {"1:0", "silent", Guest, "登录服务器无响应，请重试", Impatient},
      {"1:0", "without:info", Guest, "登录服务器无响应，请重试"},
      {"1:0", "length:3", Guest, "无法连接到服务器"},
      {"1:0", "close", Guest, "无法连接到服务器"},
      {"1:0", "reset", Guest, "无法连接到服务器"},
      {"1:0", "stall", Guest, "登录服务器无响应，请重试", Impatient},
  };
  Begin();
  ASSERT_TRUE(AtLogin());
  RunSeconds(0.6);
  // Filled in once for the rows that press Login; a failed try must leave the fields usable for
  // the next one.
  SceneObject::FindPath(Panel + std::string("User"))->Get<InputField>()->Set("moyu01");
  SceneObject::FindPath(Panel + std::string("Pwd"))->Get<InputField>()->Set("geheim");
  for (const auto& [on, what, button, sees, patience] : Rows) {
    SCOPED_TRACE(Format("{} {}", on, what));
    GivesUpAfter(patience);
    // The rule holds for one request. Its last argument is the host's reason for a refusal, which
    // the rows with 维护中 expect to see word for word.
    host.Rule(on, what, 1, "维护中");
    Press(Panel + std::string(button));
    // Remembers that the words were seen, since they may be gone again before the login window
    // closes. The wait needs both, and the printed value tells which of the two was missing.
    bool saw = false;
    EXPECT_TRUE(RunUntil([&] {
      Press(HostProcess::CharacterIsMade);
      saw |= Sees(sees);
      return saw && !HttpServerUI::Instance;
    })) << saw;
    EXPECT_FALSE(Masked());
    // A failed login must leave no user behind, not even where the HTTP part had succeeded and the
    // socket login failed.
    EXPECT_FALSE(GameCache::GameUserInfo);
    // A rule that wasn't used up would otherwise spoil the next row.
    host.ClearRules();
    ForgetMessages();
  }
  GivesUpAfter(Patient);
  // The rows share one client, so this login also shows that fifteen failures in a row have left
  // nothing that stops it.
  host.Rule("http:907", "queue:3");
  EXPECT_TRUE(LogInAsGuest());
}

// One request, spoilt in every way: its callback runs once, the mask goes, and the same request works again.
TEST_F(LinkErrorsTest, EverySpoiltAnswerEndsTheWaiting) {
  // Nothing means that no message is looked for. Back is what he reads once the client has
  // restored the link by itself, Asks is the question put to him after a reset.
  constexpr const char *Nothing = nullptr, *Asks = "与服务器失去连接,是否重新连接？", *Back = "重新连接成功";
  // Done stands where a good answer comes in an odd way: late, twice, byte by byte or glued to
  // another. An unusable body costs the request alone, while an unusable length costs the link
  // too, as nobody can tell where the next message begins.
  constexpr struct {
    const char* what;
    Outcome outcome;
    const char* sees;
  } Rows[] = {
      {"refuse", Outcome::Refused, "房间已满"}, {"silent", Outcome::Lost, Nothing},
      {"late:0.3", Outcome::Done, Nothing},     {"twice", Outcome::Done, Nothing},
      {"tp:99", Outcome::Lost, Nothing},        {"body:[]", Outcome::Lost, Nothing},
      {"body:x", Outcome::Lost, Nothing},       {"body:", Outcome::Lost, Nothing},
      {"bytes:1", Outcome::Done, Nothing},      {"glue", Outcome::Done, Nothing},
      {"length:-1", Outcome::Lost, Back},       {"length:3", Outcome::Lost, Back},
      {"length:200000", Outcome::Lost, Back},   {"close", Outcome::Lost, Back},
      {"reset", Outcome::Lost, Asks},           {"stall", Outcome::Lost, Back},
  };
  ASSERT_TRUE(Play());
  for (const auto& [what, outcome, sees] : Rows) {
    SCOPED_TRACE(what);
    std::vector<Outcome> answers;
    const auto ask = [&] {
      answers.clear();
      ServerAPI::SearchGameRoom("", {scope, [&](const Reply& reply) { answers.push_back(reply.outcome); }});
      // Checked before another frame runs: the mask has to go up within the call itself.
      EXPECT_TRUE(Masked());
      EXPECT_TRUE(RunUntil([&] { return !answers.empty(); }));
    };
    EXPECT_TRUE(RunUntil([] { return !ReConnectUI::Instance; }));  // whoever is asked already isn't asked again
    // Valid for one request, so the second ask below meets a healthy server.
    host.Rule("11:1", what, 1, "房间已满");
    // Who gives up first closes the link himself, and isn't asked.
    if (outcome == Outcome::Lost && sees != Asks) GivesUpAfter(Impatient);
    ask();
    if (sees) EXPECT_TRUE(RunUntil([&] { return Sees(sees); }));
    // Has to come before the wait for Linked, since the new login needs its full time.
    GivesUpAfter(Patient);
    ForgetMessages();
    EXPECT_TRUE(RunUntil(Linked));
    EXPECT_TRUE(RunUntil([] { return !Masked(); }));
    // Compared only after the link is back and the messages are gone, so that a second call of the
    // callback, as after "twice", would have had time to show.
    EXPECT_EQ(answers, std::vector{outcome});
    ForgetMessages();
    ask();
    EXPECT_EQ(answers, std::vector{Outcome::Done});
  }
}

TEST_F(LinkErrorsTest, APlayerStaysOutOfRoomsThatDontTakeHim) {
  ASSERT_TRUE(Play());
  const auto inRoom = [] { return GameCache::RoomInfo->grid != 0; };
  for (const char* key : {"11:3", "11:4"}) {
    host.Rule(key, "refuse", 1, "房间已满");
    // Starts as Done, so the check for Refused fails if the callback never runs.
    Outcome outcome = Outcome::Done;
    const OnReply answer{scope, [&](const Reply& reply) { outcome = reply.outcome; }};
    // 11:3 joins a room by its number, 11:4 joins without naming one; a refusal has to leave him
    // outside in both cases.
    key == std::string("11:3") ? ServerAPI::JoinGameRoom(12, answer) : ServerAPI::FastjoinGameRoom(answer);
    EXPECT_TRUE(RunUntil([] { return Sees("房间已满"); }));
    EXPECT_EQ(outcome, Outcome::Refused);
    EXPECT_FALSE(inRoom());
    ForgetMessages();
  }
  // Taken in, and thrown out again.
  ServerAPI::CreateGameRoom();
  ASSERT_TRUE(RunUntil(inRoom));
  host.Rule("push:12", "kick");
  // This command makes the server push a 12, which the rule set just before turns into a kick. The
  // other way round, the push could get through unchanged.
  ServerAPI::RoomCmdOpr(12, Json::Of({{"roomName", "墨"}}));
  EXPECT_TRUE(RunUntil([&] { return !inRoom(); }));
  host.ClearRules();
  // Leaving a room has to clear its players as well as its number.
  EXPECT_TRUE(GameCache::RoomInfo->RoomUserList.empty());
  // The room is gone when he comes back.
  ServerAPI::CreateGameRoom();
  ASSERT_TRUE(RunUntil(inRoom));
  // 2:0 is the login on a link that is restored, so its rule must be in place before the link is
  // closed. The wait then asks for both: out of the room, and linked again.
  host.Rule("2:0", "rid");
  host.Rule("any", "close");
  EXPECT_TRUE(RunUntil([&] { return !inRoom() && Linked(); }));
}

TEST_F(LinkErrorsTest, ALinkThatDoesntComeBackLeadsToTheLogin) {
  ASSERT_TRUE(Play());
  // Nobody listens for a while: he waits, and isn't asked.
  host.Rule("connect", "refuse");
  // The refusal of new links is set first, or the client could be back before it counts. No
  // request is made here: what the client sends by itself, such as its pings, sets off the close.
  host.Rule("any", "close");
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(ReConnectUI::Instance); }));
  // Expected to run out: for two seconds there must be neither a link nor a question.
  EXPECT_FALSE(RunUntil([] { return Linked() || Sees("是否重新连接？"); }, 2));
  host.ClearRules();
  EXPECT_TRUE(RunUntil(Linked));
  // Nobody lets him in: the picture goes on meanwhile.
  GivesUpAfter(Impatient);
  host.Rule("connect", "hang");
  host.Rule("any", "close");
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(ReConnectUI::Instance); }));
  EXPECT_FALSE(RunUntil(Linked, 2));
  // Connecting may take one second now. If it held up the main loop, ten frames could take about
  // ten seconds, so the limit of five on the real clock tells the two apart.
  const auto start = std::chrono::steady_clock::now();
  RunFrames(10);
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
  host.ClearRules();
  GivesUpAfter(Patient);
  EXPECT_TRUE(RunUntil(Linked));
  // The first login isn't answered.
  TakeLog();
  GivesUpAfter(Impatient);
  host.Rule("2:0", "silent");
  host.Rule("any", "close");
  // Each pass takes the log out and looks through that part alone; the wait ends at the first pass
  // that holds the line.
  EXPECT_TRUE(RunUntil([this] { return std::ranges::count(TakeLog(), "Logic server: no answer to 2:0") > 0; }));
  GivesUpAfter(Patient);
  EXPECT_TRUE(RunUntil(Linked));
  // He isn't wanted any more, whether he answers or only closes the question.
  for (const char* const button : {"Cancel", "Close"}) {
    SCOPED_TRACE(button);
    host.Rule("2:0", "refuse", 1, "帐号已封");
    host.Rule("any", "close");
    EXPECT_TRUE(RunUntil([] { return Sees("帐号已封"); }));
    // The check before is met by the question or by the message, as both contain the words. The
    // colour tag occurs in the message alone, so this one makes sure that it is shown too.
    EXPECT_TRUE(RunUntil([] { return Sees("<color=#ff3939>帐号已封"); })) << "beside the question";
    AnswerQuestion(button);
    ASSERT_TRUE(AtLogin());
    EXPECT_FALSE(Masked());
    // Brings him back to the lobby, from where the next button's round has to start.
    EXPECT_TRUE(LogInAsGuest());
  }
}

// Keys and their order as the server wants them. The host sends each request back.
TEST_F(LinkErrorsTest, RequestsOnTheWire) {
  // Texts are compared, so the order of the keys counts. A request without tp goes by 0, as in
  // 13:0. Empty values aren't treated alike: the search leaves out its empty text, while joining a
  // room sends an empty pw. Cancelling a sign sends -10000 for both coordinates, and in 35:3 the
  // tp of the call, 3, wins over the 4 in the given Json.
  const struct {
    const char* key;
    std::function<void(OnReply)> ask;
    const char* sent;
  } Rows[] = {
      {"13:0", [](OnReply r) { ServerAPI::UserOP({}, r); }, "{}"},
      {"4:2", [](OnReply r) { ServerAPI::ItemOp(2, 8, 0, 0, r); }, R"({"tp":2,"itemId":8,"num":0,"index":0})"},
      {"11:1", [](OnReply r) { ServerAPI::SearchGameRoom("", r); }, R"({"tp":1})"},
      {"11:3", [](OnReply r) { ServerAPI::JoinPasswordGameRoom(RoomMatchType::自定义, 123, "", 0, r); },
       R"({"grid":123,"rt":1,"pw":"","inviteid":0,"tp":3})"},
      {"11:23", [](OnReply r) { ServerAPI::DtsRoomOPSign(true, 1.5f, -2, r); }, R"({"pw":"1.5,-2","tp":23})"},
      {"11:26", [](OnReply r) { ServerAPI::DtsRoomOPCancelSign(false, r); }, R"({"pw":"-10000,-10000","tp":26})"},
      {"14:3", [](OnReply r) { ServerAPI::FightOp(3, 1, "", "", 0, 0, "", r); },
       R"({"tp":3,"model":1000,"grid":1,"cnt1":"","cnt2":"","mvpid":0,"pkill":0,"mapid":0,"info":""})"},
      {"27:5", [](OnReply r) { ServerAPI::ActivityOPTrinket(5, 3, false, r); }, R"({"tp":5,"rid":3,"isFree":false})"},
      {"29:16", [](OnReply r) { ServerAPI::TeamOPEditeTeamInfo(0, "墨", "", r); }, R"({"tp":16,"roomName":"墨"})"},
      {"31:4", [](OnReply r) { ServerAPI::GiftOPDraw(4, 610, 10, r); }, R"({"tp":4,"num":10,"id":610})"},
      {"35:1", [](OnReply r) { ServerAPI::NYFOP(1, 0, 0, {}, r); },
       R"({"tp":1,"tid":35,"cid":0,"fNum":0,"itid":null})"},
      {"35:3", [](OnReply r) { ServerAPI::NewYearActivityOP(3, Json::Of({{"tp", 4}}), r); }, R"({"tp":3,"tid":35})"},
      {"61:1", [](OnReply r) { ServerAPI::GuildOpGetGuildList(r); }, R"({"tp":1,"gid":0})"},
      {"61:3", [](OnReply r) { ServerAPI::GuildOpGetJoinGuild(12, r); }, R"({"tp":3,"gid":12})"},
  };
  ASSERT_TRUE(Play());
  for (const auto& [key, ask, sent] : Rows) {
    host.Rule(key, "echo");
    std::string echo;
    ask({scope, [&](const Reply& reply) { echo = reply.json.Text(); }});
    // An empty object still has the text {}, so a text that isn't empty means that the answer is
    // there, even for 13:0.
    EXPECT_TRUE(RunUntil([&] { return !echo.empty(); })) << key;
    EXPECT_EQ(echo, sent);
  }
}

// A window that opens asks while one that closes still waits.
TEST_F(LinkErrorsTest, WhoAsksTheSameGetsTheSameAnswer) {
  ASSERT_TRUE(Play());
  // Owners tell the askers apart: two of them may wait for the same request, but one owner can't
  // wait for it twice.
  const Tracked closing, opening;
  std::vector<Outcome> told;
  const auto ask = [&](const Tracked& owner, const char* room) {
    ServerAPI::SearchGameRoom(room, {owner, [&](const Reply& reply) { told.push_back(reply.outcome); }});
  };
  // Keeps the first request open while the others are made; no frame runs between them.
  host.Rule("11:1", "late:0.1");
  ask(closing, "7");
  ask(opening, "7");
  EXPECT_TRUE(told.empty());
  ask(opening, "7");  // pressed twice
  const Tracked third;
  ask(third, "8");  // something else
  // Both refusals are reported within the call: the same owner asking again, and another room
  // while 11:1 is still waiting. The two who asked first for room 7 have heard nothing yet.
  EXPECT_EQ(told, std::vector(2, Outcome::NotSent));
  // Two NotSent and two answers make four: the one late reply serves both owners.
  EXPECT_TRUE(RunUntil([&] { return told.size() == 4; }));
  EXPECT_EQ(told.back(), Outcome::Done);
}

class LinkPictures : public LinkErrorsTest {
 protected:
  // Set in the constructor because GoogleTest runs it before SetUp, where the client is prepared.
  LinkPictures() { drawing = true; }
};

TEST_F(LinkPictures, LostLinks) {
  ASSERT_TRUE(Play());
  DisConnectThishiUI::Show();
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(DisConnectThishiUI::Instance); }));
  RunSeconds(0.5);
  Shoot("disconnect");
  DisConnectThishiUI::CloseOnConected();
  RunFrames(2);
  EXPECT_FALSE(DisConnectThishiUI::Instance);
  host.Rule("connect", "refuse");
  host.Rule("any", "close");
  // The window and the mask behind it must both be up before the picture is taken.
  EXPECT_TRUE(RunUntil([] { return ReConnectUI::Instance && Masked(); }));
  RunSeconds(0.7);
  Shoot("link_lost");
}

TEST_F(LinkErrorsTest, SettlementsComeLateTwiceOrNever) {
  // The number is how often the settlement callback has to run: a push that comes twice is passed
  // on twice.
  constexpr struct {
    const char* what;
    int settlements;
  } Rows[] = {{"push-late:1", 1}, {"no-push", 0}, {"push-twice", 2}};
  ASSERT_TRUE(Play());
  int settlements = 0;
  // Registered once for all rows, which is why the counter is set back at the start of each.
  GameDelegateMgr::RegSettlementCallBack(scope, [&](const Json&) { ++settlements; });
  // What the server says later than any settlement.
  const auto waitForTheRest = [&] {
    bool answered = false;
    // 1.5 seconds is longer than the one second of push-late:1. Once this answer is in, a
    // settlement that still hasn't come counts as never coming, which is what the row with 0
    // relies on.
    host.Rule("11:1", "late:1.5");
    ServerAPI::SearchGameRoom("", {scope, [&](const Reply&) { answered = true; }});
    EXPECT_TRUE(RunUntil([&] { return answered; }));
  };
  for (const auto& [what, expected] : Rows) {
    SCOPED_TRACE(what);
    settlements = 0;
    const int fight = BeginFight();
    // Read after the fight has begun and before it is reported, so that the difference can come
    // from the settlement.
    const int money = GameCache::GameUserInfo->roleSocial->copper;
    host.Rule("14:1", what);
    ServerAPI::FightOp(1, fight, "612", "480", Role::OwnId(), 3, "");
    waitForTheRest();
    EXPECT_EQ(settlements, expected);
    // His copper has to rise exactly where a settlement is expected; by how much isn't checked.
    EXPECT_EQ(GameCache::GameUserInfo->roleSocial->copper > money, expected > 0);
    EXPECT_TRUE(RunUntil([] { return !Masked(); }));
  }
}

TEST_F(LinkErrorsTest, TheServersClockCounts) {
  ASSERT_TRUE(Play());
  EXPECT_TRUE(RunUntil([] {
    SyncTime::Now().syncTime();  // it gives up where answers take long
    return SyncTime::Now().isSyncTime();
  }));
  const int64_t before = SystemTime::syncTimeSecond();
  // With this source silent, the pushes of 800 are what can still move the clock.
  host.Rule("70:SyncTime", "silent", 100);  // who would know better
  host.Rule("push:800", "skew:3600", 100);
  // The skew is 3600 seconds, so a limit of 3000 leaves room for the clock's own error and still
  // can't be reached by waiting.
  EXPECT_TRUE(RunUntil([&] { return SystemTime::syncTimeSecond() > before + 3000; }));
  host.ClearRules();
  // The time is a word here. Taken for 0, it would throw the clock back by decades, far below the
  // limit of ten seconds.
  host.Rule("push:800", "h:abc", 100);
  // A good time that was on its way may set the clock right, but nothing sets it back any further.
  EXPECT_FALSE(RunUntil([&] { return SystemTime::syncTimeSecond() < before - 10; }, 1.5)) << "a bad time is none";
  host.ClearRules();
  // Without a clock the mask goes all the same.
  host.Rule("push:800", "silent", 100);
  // Now neither the answer nor a time arrives, so the mask has to go when the two seconds of
  // Impatient are over.
  host.Rule("11:1", "silent");
  GivesUpAfter(Impatient);
  ServerAPI::SearchGameRoom("", [](const Reply&) {});
  EXPECT_TRUE(Masked());
  EXPECT_TRUE(RunUntil([] { return !Masked(); }));
}

TEST_F(LinkErrorsTest, EveryCallbackRunsOnceInAStorm) {
  // At most three requests are open at any moment: after each ask, the loop waits until fewer than
  // three are unanswered.
  constexpr int Messages = 10000, AtOnce = 3;
  constexpr std::pair<const char*, const char*> Rules[] = {
      {"any", "refuse"},      {"any", "silent"},    {"any", "late:0.1"},   {"any", "twice"},
      {"any", "tp:99"},       {"any", "length:-1"}, {"any", "length:3"},   {"any", "length:200000"},
      {"any", "body:[]"},     {"any", "body:x"},    {"any", "body:"},      {"any", "bytes:1"},
      {"any", "glue"},        {"any", "close"},     {"any", "reset"},      {"any", "stall"},
      {"push:800", "h:abc"},  {"push:12", "kick"},  {"push:30", "silent"}, {"2:0", "refuse"},
      {"2:0", "silent"},      {"2:0", "rid"},       {"1:0", "refuse"},     {"1:0", "without:info"},
      {"http:907", "refuse"}, {"http:10", "down"},
  };
  constexpr double Soon = 0.4;
  ASSERT_TRUE(Play());
  // Short limits keep the silent faults cheap, as each of them costs the full wait.
  SocketBase::AnswerTime = SocketBase::SilenceTime = Soon;
  SocketBase::ReconnectTime = SocketBase::PingTime = 0.1;
  // The same requests and rules are drawn in each run; just the timing differs.
  Random::Seed(7);
  std::vector<int> answers;
  int answered = 0, done = 0;
  const auto ask = [&] {
    // The callback takes its number before the push_back below, so it is the index of its own
    // counter. That counter must exist before the request is made, since NotSent calls back within
    // the call.
    const OnReply answer{scope, [&, number = answers.size()](const Reply& reply) {
                           ++answers[number];
                           ++answered;
                           done += reply ? 1 : 0;
                         }};
    answers.push_back(0);
    // Range leaves out its upper bound, as the index into Rules needs too: 0 to 5 are drawn, and 5
    // falls to the default.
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
      default:
        return ServerAPI::MailOp(1, -1, answer);
    }
  };
  // A player who was sent to the login logs in once more.
  const auto isBack = [&] {
    if (TishiSelectUI::Instance) Press("Canvas/UIParent/TishiSelect(Clone)/Root/Cancel");
    // Logs in again only if no reconnect and no login is under way, or each pass of the wait would
    // start another one.
    if (!SocketLogic::Instance->IsLogined && !ReConnectUI::Instance && !HttpServerUI::Instance)
      HttpServerUI::Show("", "");
    return Linked();
  };
  // Each try has a little longer than the last one: the machine may be busy.
  const auto comesBack = [&] {
    const double since = Time::Real();
    const bool back = RunUntil([&] {
      // The limit grows by a fifth of the time already spent: after 5 seconds it is 0.4 + 1 = 1.4.
      // A slow machine gets through in the end, and the storm goes on with the short limit
      // afterwards.
      SocketBase::AnswerTime = SocketBase::SilenceTime = Soon + (Time::Real() - since) / 5;
      return isBack();
    });
    SocketBase::AnswerTime = SocketBase::SilenceTime = Soon;
    return back;
  };
  for (int i = 0; i < Messages; ++i) {
    // A new rule comes with every fiftieth message, which makes 200 draws from 26 rules.
    if (i % 50 == 0) {
      const auto& [on, what] = Rules[Random::Range(0, static_cast<int>(std::size(Rules)))];
      host.Rule(on, what);
    }
    ask();
    ASSERT_TRUE(RunUntil([&] { return static_cast<int>(answers.size()) - answered < AtOnce; })) << i;
    // The next request waits for a restored link, so the storm isn't spent on a client that is
    // logged out.
    if (!Linked()) ASSERT_TRUE(comesBack()) << i;
  }
  host.ClearRules();
  EXPECT_TRUE(RunUntil([&] { return answered == Messages; }));
  // The sum alone would miss one callback that ran twice and another that never did; here each
  // counter must be exactly 1.
  EXPECT_EQ(std::ranges::count(answers, 1), Messages);
  // More than half must have succeeded, or a client that refuses everything would pass as well.
  EXPECT_GT(done, Messages / 2);
  EXPECT_TRUE(RunUntil([] { return !Masked(); }));
}

// A locked file is like a full disk: what can't be kept is refused, and leaves nothing behind.
TEST_F(LinkErrorsTest, NothingIsConfirmedThatIsNotKept) {
  const std::string file = Files::Data() + "/kept.db";
  std::filesystem::create_directories(Files::Data());
  host.Stop();
  host.Start({"--state", file});
  // The host was started anew with its state in the file, so the client needs its address again
  // before it begins.
  LoginData::KeloNetWorkIP = LoginData::KeloNetWork = host.Address();
  ASSERT_TRUE(Play());
  const auto remember = [this] {
    // A scope of its own, which ends together with the local outcome that the callback writes to.
    Scope scope;
    std::optional<Outcome> outcome;
    ServerAPI::UserOP(Json::Of({{"tp", 3}, {"guide", "5"}}),
                      {scope, [&](const Reply& reply) { outcome = reply.outcome; }});
    EXPECT_TRUE(RunUntil([&] { return outcome.has_value(); }));
    return outcome;
  };
  sqlite3* other = nullptr;
  ASSERT_EQ(sqlite3_open(file.c_str(), &other), SQLITE_OK);
  sqlite3_busy_timeout(other, 60'000);  // the servers may just be writing
  // IMMEDIATE takes SQLite's write lock at once, without a change to the file. As long as this
  // transaction is open, the servers can't write, and they have to refuse what they can't keep.
  ASSERT_EQ(sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), SQLITE_OK);
  EXPECT_EQ(remember(), Outcome::Refused);
  // Closing the connection rolls the open transaction back and frees the lock, so the same request
  // must succeed now.
  sqlite3_close(other);
  EXPECT_EQ(remember(), Outcome::Done);
}

}  // namespace
