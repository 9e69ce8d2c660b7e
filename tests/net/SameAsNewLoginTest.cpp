// A client that runs on shows the same as one that has just logged in: day by day, and after each kind of break.
#include "data/ActivityRows.h"
#include "data/CharacterService.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/Guild.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TeamInfo.h"
#include "engine/assets/files.h"
#include "engine/ui/widgets.h"
#include "events/Goals.h"
#include "events/badges/UITag.h"
#include "login/PlayerState.h"
#include "login/ReConnectUI.h"
#include "net/ServerAPI.h"
#include "tests/net/GuestTest.h"
#include "tests/net/OtherPlayer.h"

namespace {

// What windows show, by its name.
using Shown = std::map<std::string, std::string>;

// Now writes the state of the client into a map of texts, Anew brings the same client to the state
// of a fresh login and writes it again, and Compare holds the two against each other. Whatever
// should be compared has to be added in Now, since a value that is not in the map cannot fail.
class TheSameAsANewLogin : public GuestTest {
 protected:
  static Role& Me() { return *GameCache::GameUserInfo; }

  void SetUp() override {
    GuestTest::SetUp();
    SocketBase::ReconnectTime = 0.2;
    std::filesystem::create_directories(Files::Data());
    // The server is started again with the state file, so that accounts outlive the restart later
    // on. The directory has to exist before that.
    host.Stop();
    host.Start(keeps);
    ASSERT_TRUE(Play());
    // One badge for each value of TagEnum, on bare buttons, so that Now can read all of them
    // without opening the windows they belong to.
    for (const auto& [name, tag] : MembersOfEnum<TagEnum>()) {
      const Ref<SceneObject> button = SceneObject::Make(std::string(name));
      SceneObject::Make("TagImg", button)->Add<Image>();
      dots[std::string(name)] = button->Add<UITag>();
      dots[std::string(name)]->Watch(static_cast<TagEnum>(tag));
    }
  }

  static bool IsLinked() {
    // Connected is not enough: the login must have followed, and the window for reconnecting must
    // be gone.
    return SocketLogic::Instance->Connected() && SocketLogic::Instance->IsLogined && !ReConnectUI::Instance;
  }

  // Servers have clocks of their own: fights are paid a moment later, and so are tasks. Then they are asked something,
  // so that all that they told before is here, however busy the machine is.
  void Wait() {
    // The condition is never true, so this simply runs frames for the length of pause.
    RunUntil([] { return false; }, pause);
    // A null answer means that the request got lost, and it is asked again until one comes
    // through.
    EXPECT_TRUE(RunUntil([this] {
      return IsLinked() && !Ask([](OnReply then) { ServerAPI::SearchGameRoom("", std::move(then)); }).IsNull();
    }));
  }
  double pause = 0.45;

  // As this client has it now. Empty records are none.
  Shown Now() {
    Wait();
    Shown all;
    // A field that is missing on one side and 0 or empty on the other counts as equal. "||" is an
    // activity whose three parts are all empty.
    const auto add = [&](const std::string& name, const std::string& text) {
      if (!text.empty() && text != "{}" && text != "[]" && text != "0" && text != "||") all[name] = text;
    };
    const auto members = [&](const std::string& name, const Json& json) {
      // Each field gets its own entry, such as "money.copper", so a failure names the field and
      // not the whole record.
      for (const auto& [key, value] : json.Members()) add(Format("{}.{}", name, key), value.String());
    };
    members("profile", Write(*Me().roleInfo));
    members("money", Write(*Me().roleSocial));
    const std::pair<const char*, const Json*> counters[] = {{"config", &Me().roleConfig},  {"ainfo", &Me().ainfo},
                                                            {"carnival", &Me().carnival},  {"day", &Me().dayConfig},
                                                            {"achieve", &Me().roleAchive}, {"tasks", &Me().roleDayTask},
                                                            {"week", &Me().ttask},         {"season", &Me().tstask}};
    for (const auto& [name, json] : counters) members(name, *json);
    add("activity", Me().roleActivity);
    add("treward", Me().treward);
    add("tctask", Me().tctask);
    add("camp", Format("{}|{}", Me().anumber, Me().astate));
    for (const auto& [prefix, list] :
         {std::pair("event", &Me().CommonActivityDataList), {"level", &Me().LeevelMapDataList}})
      for (const auto& [id, event] : *list)
        add(Format("{}{}", prefix, id), Format("{}|{}|{}", event.canDraw, event.hasDraw, event.otherparm));
    for (const RoleItem& item : Me().roleItemList)
      add(Format("item{}", item.itemId), Format("{} {} {}", item.num, item.wear, item.expiretime));
    for (const RoleFriend& one : Me().RoleFriends)
      add(Format("friend{}", one.FriendID), Format("{} {}", one.Status, one.info));
    for (const ActivityTime& row : GameCache::actTimes) add(Format("runs{}", row.ID), Write(row).Text());
    for (const ActivityCondition& row : GameCache::actConditions) add(Format("asks{}", row.ID), row.Param + row.Reward);
    add("modes", GameCache::daymodel + " " + std::to_string(GameCache::dayweapon));
    add("mails", std::to_string(GameCache::newMailNum));
    add("guild", std::to_string(GameCache::MyGuild->ID));
    for (const GuildMember& member : GameCache::MyGuild->GuildMemberList)
      add(Format("member{}", member.ID), Format("{} {}", member.Job, member.Deed));
    // Goals are worked out from the records, so they are compared as well as the raw counters
    // above.
    for (const Goal& goal : DayTasks()) add(Format("task{}", goal.id), Format("{}/{}", goal.now, goal.aim));
    for (const auto& [name, dot] : dots) add("dot " + name, dot->IsLit() ? "lit" : "");
    return all;
  }

  // As a client that logs in now would have it: somebody else takes its place, and this one what he hears.
  Shown Anew() {
    // The same credential is used, so the server puts this client out. Its link must be down
    // before the state is replaced, or late pushes would mix with those of the other.
    OtherPlayer other(host, OtherPlayer::Session{GameCache::credential});
    EXPECT_TRUE(RunUntil([&] { return !SocketLogic::Instance->Connected(); }));
    // Pushes change single entries and do not remove the rest, so what is left of the old items,
    // guild, team and room would pass for something the login had told.
    Me().roleItemList.clear();
    *GameCache::MyGuild = {};
    GameCache::TeamInfos->Clean();
    GameCache::RoomInfo->Clean();
    PlayerState::Begin(other.login);
    // Replayed in the order in which they came, because later pushes build on earlier ones.
    // Command 1 is the login reply, which Begin has already had.
    for (const auto& [command, push] : other.Heard())
      if (command != 1) SocketLogic::Instance->ProcessResponse(command, push);
    // The client then logs in again by itself and takes its place back, so that Now can ask the
    // server.
    EXPECT_TRUE(RunUntil(IsLinked));
    return Now();
  }

  void Compare(const std::string& when) {
    // The order matters: Anew overwrites the state that Now reads. Afterwards the client goes on
    // with the new state, so each Compare covers only what has happened since the last one.
    const Shown runs = Now(), anew = Anew();
    // The first loop finds what is missing or different, the second what the client still shows
    // although a new login would not.
    for (const auto& [name, text] : anew)
      EXPECT_EQ(runs.contains(name) ? runs.at(name) : "", text) << when << ": " << name;
    for (const auto& [name, text] : runs)
      EXPECT_TRUE(anew.contains(name)) << when << ": " << name << " is still " << text;
  }

  const std::vector<std::string> keeps{"--state", Files::Data() + "/state.db"};
  std::map<std::string, Ref<UITag>> dots;
};

TEST_F(TheSameAsANewLogin, DayByDayForAMonth) {
  host.Rule("later", "hurry:10");
  pause = 0.1;
  // Stops at the first day that fails, since the days after it build on the same account.
  for (int day = 1; day <= 31 && !HasFailure(); ++day) {
    host.Rule("clock", Format("days:{}", day));
    Compare(Format("day {}", day));
    // There is something to forget on the next one.
    constexpr int Sign = 1;
    Ask([](OnReply then) { ServerAPI::RewardOP(Sign, 0, std::move(then)); });
    ServerAPI::FightOp(1, BeginFight(), "612", "480", Role::OwnId(), 3, Format("{},3,500,1,1,1,1,1", Role::OwnId()));
    Wait();
  }
  TakeLog();
}

// What is told while the link is lost, is told again: letters, money, a friend, a guild that he is no longer in.
TEST_F(TheSameAsANewLogin, AfterEachKindOfBreak) {
  constexpr int Friends = 53, Shop = 7, Guilds = 61, ByName = 70;
  host.Rule("1:0", "level:20");
  OtherPlayer mate(host, "mate");
  mate.Ask(ByName, Json::Of({{"tp", "BuyGold"}, {"param", Json::Of({{"gsid", 4}})}}));
  // The mate asks first, then this client looks up the request and agrees to it by its logid. It
  // takes the first entry, so no other request may be waiting.
  const auto befriend = [&] {
    mate.Ask(Friends, Json::Of({{"tp", 1}, {"id", Me().roleId}}));
    const Json asked = Ask([](OnReply then) { ServerAPI::FriendOPGetMsgList(std::move(then)); });
    Ask([&](OnReply then) { ServerAPI::FriendOPAgree(mate.id, asked["list"][0]["logid"].Int(), std::move(then)); });
  };
  const auto loseLinkFor = [&](const std::function<void()>& change) {
    // Raised before the link is closed, or the client would be back after 0.2 and hear the change
    // live. Once the change is made, the short time lets it return.
    SocketBase::ReconnectTime = 60;
    SocketLogic::Instance->CloseReceiveThread();
    RunUntil([] { return false; }, pause);
    change();
    SocketBase::ReconnectTime = 0.2;
    EXPECT_TRUE(RunUntil(IsLinked));
  };
  befriend();
  ServerAPI::CreateGameRoom([](const Reply&) {});
  // The callback is ignored, because what counts is that the room has reached GameCache.
  EXPECT_TRUE(RunUntil([] { return GameCache::RoomInfo->grid > 0; }));
  mate.Ask(Guilds, Json::Of({{"tp", 6}, {"nm", "船"}, {"bulletin", "开船"}, {"auto", 1}}));
  EXPECT_TRUE(RunUntil([&] { return mate.Last(63)["id"].Int() > 0; }));
  Ask([&](OnReply then) { ServerAPI::GuildOpGetJoinGuild(mate.Last(63)["id"].Int(), std::move(then)); });
  EXPECT_TRUE(RunUntil([] { return GameCache::MyGuild->ID > 0; }));

  loseLinkFor([&] {
    // The mate has a link of his own and can act while this client is away. Each step must
    // succeed, or the comparison would pass without anything having changed.
    for (const Json& answer : {mate.Ask(Guilds, Json::Of({{"tp", 13}, {"rid", Me().roleId}})),
                               mate.Ask(Friends, Json::Of({{"tp", 2}, {"id", Me().roleId}})),
                               mate.Ask(Shop, Json::Of({{"tp", 4}, {"sid", 107}, {"fid", Me().roleId}}))})
      EXPECT_EQ(answer["succ"].Int(), 1) << answer.Text();
  });
  // Both signs must have arrived before comparing: the guild is gone and there is new mail.
  EXPECT_TRUE(RunUntil([] { return GameCache::MyGuild->ID == 0 && GameCache::newMailNum > 0; }));
  Compare("lost link");

  // The answer to a claim gets lost, and all that comes with it.
  for (const char* push : {"push:3", "push:5", "push:6", "push:20", "push:22", "push:25", "push:28", "push:36"})
    host.Rule(push, "silent", 3);
  host.Rule("15:1", "silent");
  ServerAPI::RewardOP(1, 0, [](const Reply&) {});
  // The request in Wait is not silenced, so its answer shows that the link still works although
  // the claim got none.
  Wait();
  // Cleared before the link is lost, so that the new login can tell everything.
  host.ClearRules();
  loseLinkFor([] {});
  Compare("lost claim");

  // Rooms and teams end with the servers.
  ServerAPI::CreateGameRoom([](const Reply&) {});
  EXPECT_TRUE(RunUntil([] { return GameCache::RoomInfo->grid > 0; }));
  // The server goes down and comes up with the same state file while the client is away. The
  // account is still there, but the room is not, so grid has to fall back to 0.
  loseLinkFor([&] {
    host.Stop();
    host.Start(keeps);
  });
  EXPECT_TRUE(RunUntil([] { return GameCache::RoomInfo->grid == 0; }));
  Compare("restart");
  TakeLog();
}

}  // namespace
