/*
 * Plays fights to their end and follows what comes after: result pages, scores and grades, pay
 * from the servers, and the way back to the lobby. Some tests hand a made-up settlement to
 * ServerEventListener::ShowFightResult or build pages without a fight, so that the figures shown
 * can be compared with known input. The SettlementTest cases work with running servers through
 * host, whose rules shorten fights, cut links or hold back messages. Where pay is checked there,
 * the money is noted before the fight and compared after HasResult, so the order of these steps
 * matters.
 */
#include <sqlite3.h>

#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/files.h"
#include "engine/net/game_link.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/link/MightUpProtocol.h"
#include "fight/link/ServerEventListener.h"
#include "fight/settlement/DLDFinishUI2.h"
#include "fight/settlement/FightResult12.h"
#include "fight/settlement/FightResult3C.h"
#include "fight/settlement/FightResultCj2.h"
#include "fight/settlement/FightResultExp2.h"
#include "fight/settlement/FightResultList2.h"
#include "fight/settlement/LdFightResultList.h"
#include "fight/settlement/RightFightResultExp2.h"
#include "fight/settlement/UIToolForFightResult.h"
#include "fight/skills/BaseSkill.h"
#include "lobby/RoomInfoUI.h"
#include "net/ServerAPI.h"
#include "tests/fight/FightFixture.h"
#include "tests/net/GuestTest.h"
#include "tests/net/OtherPlayer.h"

namespace {

// From the last seconds through every page to the lobby.
TEST_F(FightPictures, TheEndAndWhatFollows) {
  Role& role = *GameCache::GameUserInfo;
  // Where the role stood before the fight: level 3 with 80 of 100 points. The values set next,
  // level 4 with 40 of 150, give the experience page a level to climb.
  role.lastRoleInfo = {.lastlevel = 3, .lastexp = 80, .lastupExp = 100};
  role.roleInfo->level = 4;
  role.roleInfo->exp = 40;
  role.roleInfo->upExp = 150;
  // Two entries are held, but addItemIds in the settlement names 120001 alone. The text checked
  // later therefore tells of one card, with 4 fights left.
  role.roleConfig.Set("eacBuff", "120001,4;120002,1");
  for (const auto& user : GameCache::RoomInfo->RoomUserList) user->name = "一个名字特别长的人";
  Enter();
  for (int i = 0; i < 20; ++i) {
    Player().attackSkill->UserSkill();
    RunFrames();
  }
  GameCache::GetPlayerPCM(-2)->DoNormalDie(Own, 1001);
  // Ten and a half seconds are left instead of a whole fight, so the last seconds are still played
  // and the result page comes up by itself.
  Fight::Now()->SetLeft(10.5f);
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FightResult12::Instance); }, 60));
  RunSeconds(7);
  const std::string back = "Canvas/UIParent/fightresult(Clone)/Back";
  EXPECT_FALSE(Press(back)) << "nobody knows who won";
  const auto results = Format("{},3,1,{};-2,1,2,300", Own, Truncate(Player().PlayerInfo->PScore) + 20);
  // The figures return on later pages: 0.05 in expadd is read there as +5%, and the 3 and 1 of the
  // own entry in results start the first row's score as 3/1/.
  ServerEventListener::ShowFightResult(Json::Of({{"tp", 11},
                                                 {"iswin", 1},
                                                 {"cnt1", 612},
                                                 {"cnt2", 480},
                                                 {"results", results},
                                                 {"rewards", "1,120;10003,7;2,5"},
                                                 {"addItemIds", "120001"},
                                                 {"expadd", "3,0.05"}}));
  ASSERT_TRUE(RunUntil([&] { return SceneObject::FindPath(back)->Active(); }));
  RunSeconds(0.6);
  RunSeconds(0.1);
  Shoot("end_won");
  ASSERT_TRUE(Press(back));
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FightResultExp2::Instance); }));
  RunSeconds(5.5);
  const Vec2 bonus = Pointers::PixelOf(*SceneObject::FindPath("Canvas/UIParent/fightresultexp(Clone)/ExAddition"));
  // The finger stays down for the picture and for the reading of Info, and is lifted before Back
  // is pressed.
  Pointers::Down(0, bonus);
  RunFrames(2);
  Shoot("end_level");
  EXPECT_EQ(TextOf("Canvas/UIParent/fightresultexp(Clone)/ExAddition/Info"),
            "经验卡（5场）+50%     剩余4局\n战队加成+5%   \n");
  Pointers::Up(0);
  ASSERT_TRUE(Press("Canvas/UIParent/fightresultexp(Clone)/Back"));
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FightResultList2::Instance); }));
  RunSeconds(4);
  EXPECT_TRUE(RunUntil([] { return FightResultList2::Instance->View->RightScore->ChildCount() == 3; }));
  EXPECT_TRUE(FightResultList2::Instance->View->WinResultItems[0]->Score->text.starts_with("3/1/"));
  RunFrames(2);
  Shoot("end_list");
  GameCache::RoomInfo->grid = 0;  // no server has to be told
  ASSERT_TRUE(Press("Canvas/UIParent/fightresultlist(Clone)/SureBtn"));
  EXPECT_TRUE(RunUntil([] { return Scenes::Current() == "zhucheng2D_2017.zhucheng2D_2017"; }));
}

// EndFightUI is started through Run and goes on while frames pass, until it calls back. Since
// posed is captured by reference, the test has to stay in this scope until then. FinishFight
// follows the finished pose and has to bring up FightResult12 without any settlement.
TEST_F(FightPictures, ThePoseBeforeTheResults) {
  Enter();
  const Ref<FightingUI> screen = FightingUI::Instance;
  bool posed = false;
  screen->Run(screen->EndFightUI(true, [&] { posed = true; }));
  ASSERT_TRUE(RunUntil([&] { return posed; }, 10));
  EXPECT_TRUE(screen->Object().Find("ModelImg1")->Get<RawImage>()->texture);
  RunSeconds(1.5);
  Shoot("end_pose");
  screen->FinishFight();
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(FightResult12::Instance); }, 10));
  TakeLog();
}

// Ten points each, twenty for a side: the settlement's totals count as far as rows can add up to them.
TEST_F(FightTest, BothSidesHaveTheirScore) {
  Enter();
  const RoomInfo::Seats fighters = GameCache::RoomInfo->FightRoomUserList;
  const auto score = [&](const char* settlement, bool isWin) {
    // Scores are written into the shared seats anew for each row, so no row depends on what the
    // call before it left there.
    for (const RoomInfo::Seat& seat : fighters) seat->score = 10;
    return FinalScore::Of(*Json::Parse(settlement), isWin, fighters);
  };
  // With 50 and 15 the larger total belongs to the side that won: a winner reads 50 to 15, a loser
  // 15 to 50. With 40 on both sides and a fight lost, the own side shows the 20 its rows add up
  // to, while the others keep 40.
  constexpr struct {
    const char* settlement;
    bool isWin;
    int own, others;
  } Rows[] = {{R"({"cnt1":50,"cnt2":15})", true, 50, 15},
              {R"({"cnt1":50,"cnt2":15})", false, 15, 50},
              {R"({"cnt1":40,"cnt2":40})", false, 20, 40}};
  for (const auto& row : Rows) {
    const FinalScore told = score(row.settlement, row.isWin);
    EXPECT_EQ(std::pair(told.Own(), told.Others()), std::pair(row.own, row.others));
    // Nobody may be dropped or listed twice when fighters are split into winners and losers, so
    // both lists together are as long as the input.
    EXPECT_EQ(told._winUserList.size() + told.lost.size(), fighters.size());
  }
  TakeLog();
}

// In this style the settlement leads over DLDFinishUI2 and the experience page to
// LdFightResultList, so the style has to be set before ShowFightResult is called.
TEST_F(FightTest, ABrawlHasOneWinner) {
  Enter();
  RoomInfo& room = *GameCache::RoomInfo;
  room.lastFightStyle = FightStyle::限时击败;
  room.SetMFightStyle(FightStyle::限时击败);
  // Four kills against the player's two put somebody else first, which fits iswin 0 and the Lose
  // sign expected at the end.
  GameCache::GetPlayerPCM(-3)->PlayerInfo->PKill = 4;
  Player().PlayerInfo->PKill = 2;
  ServerEventListener::ShowFightResult(Json::Of({{"tp", 11}, {"iswin", 0}}));
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(DLDFinishUI2::Instance); }));
  RunSeconds(1);
  ASSERT_TRUE(Press("Canvas/UIParent/dldfinishui(Clone)/Cover"));
  const std::string experience = "Canvas/UIParent/fightresultexp(Clone)/Back";
  ASSERT_TRUE(RunUntil([&] { return static_cast<bool>(SceneObject::FindPath(experience)); }));
  RunSeconds(4.2);
  ASSERT_TRUE(Press(experience));
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(LdFightResultList::Instance); }));
  RunSeconds(1);
  EXPECT_EQ(LdFightResultList::Instance->View->Items[1]->Name->text, "小墨");
  EXPECT_TRUE(LdFightResultList::Instance->View->Lose->Active());
  TakeLog();
}

class PagePictures : public ClientTest {
 protected:
  // Set in the constructor because GoogleTest runs that before SetUp, so the value is there when
  // the client is prepared.
  PagePictures() { drawing = true; }
};

// Needs no fight: the tables and a role made by hand are enough for these pages. Both have to
// exist before the first page is shown, as the pages read them.
TEST_F(PagePictures, StepsAndAchievements) {
  LiveForEver::Make();
  LoadTables();
  GameCache::GameUserInfo = Own<Role>::Make();
  GameCache::GameUserInfo->roleInfo = Own<RoleInfo>::Make();
  RoleInfo& now = *GameCache::GameUserInfo->roleInfo;
  // Shows the way from 80 of 100 points on lastStep to 30 of 120 on step. The picture is taken
  // after 2.2 seconds, and the text is read 1.5 seconds later, when it must have reached 30/120. A
  // rise comes with a stepScore of 3, a fall with -1.
  const auto page = [&](int lastStep, int step, const char* picture) {
    FightResult12::Before = {.laststep = lastStep, .laststepExp = 80, .laststepUpExp = 100};
    now.step = step;
    now.stepExp = 30;
    now.stepUpExp = 120;
    now.stepScore = step > lastStep ? 3 : -1;
    RightFightResultExp2::Show({});
    EXPECT_TRUE(RunUntil([] { return static_cast<bool>(RightFightResultExp2::Instance); }));
    RunSeconds(2.2);
    Shoot(picture);
    RunSeconds(1.5);
    EXPECT_EQ(TextOf("Canvas/UIParent/rankfightresultexp(Clone)/Image (3)/Bar/nowexp"), "30/120");
    // The page is closed and given two frames to go. If its Instance were still set, the wait in
    // the next call would end at once with the old page.
    RightFightResultExp2::Instance->Close();
    RunFrames(2);
  };
  page(3, 4, "step_up");
  page(4, 3, "step_down");

  bool next = false;
  FightResultCj2::Show({}, [&] { next = true; });
  // With nothing to show, the callback has to come within Show itself, as no frame runs in
  // between. The exchange also sets next back to false, so the last check of this test can only
  // pass through the second callback.
  EXPECT_TRUE(std::exchange(next, false));
  GameObject told;
  std::vector<GameObject::Ptr> achievements;
  // Here emplace_back returns the new element, so the id goes straight into the object that the
  // vector holds.
  for (const int id : {1213, 2213}) (achievements.emplace_back(std::make_shared<GameObject>())->Put("caid", id));
  FightResultCj::Show(told.Put("arr", achievements), [&] { next = true; });
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(FightResultCj2::Instance); }));
  RunSeconds(1.3);
  // Works on the page that is open, so it may be called only between the wait for Instance and the
  // press on Sure.
  const auto adds = [](int item, int wanted) {
    return FightResultCj2::Instance->CreateIconItem(*Item::GetItemByID(item), 5, wanted);
  };
  EXPECT_TRUE(adds(1, 0));
  EXPECT_FALSE(adds(3, 0)) << "no money to spend";
  EXPECT_FALSE(adds(10001, -7)) << "nothing to wear";
  RunSeconds(0.2f);
  Shoot("achievement");
  RunSeconds(5.5);
  EXPECT_TRUE(Press("Canvas/UIParent/fightresultcj(Clone)/Sure"));
  EXPECT_TRUE(next);
}

TEST(FightMarksTest, MarksAndGrades) {
  using Tool = UIToolForFightResult;
  // Below some share the mark is nothing at all, 9 of 100 giving 0 and not 9. Above the full
  // amount it stays at 100, as 150 of 100 shows.
  EXPECT_EQ(Tool::GetLiveScore(9, 100), 0);
  EXPECT_FLOAT_EQ(Tool::GetLiveScore(50, 100), 50);
  EXPECT_FLOAT_EQ(Tool::GetLiveScore(150, 100), 100);
  // These three values lie on one line, 10 plus 200 times the ratio: 3/10 gives 70, 4/10 gives 90
  // and 1/20 gives 20. A second argument of zero must not divide: one kill then earns 100, and
  // none at all may earn 10 to 20.
  EXPECT_FLOAT_EQ(Tool::GetKillScore(3, 10), 70);
  EXPECT_FLOAT_EQ(Tool::GetKillScore(4, 10), 90);
  EXPECT_FLOAT_EQ(Tool::GetKillScore(1, 20), 20);
  EXPECT_FLOAT_EQ(Tool::GetKillScore(1, 0), 100);
  EXPECT_NEAR(Tool::GetKillScore(0, 0), 15, 5);
  EXPECT_NEAR(Tool::GetHurtScore(150, 300), 91.67f, 0.01f);
  // Rows are best read in pairs that differ in one value. Three nines with team -1 get grade 4
  // when own is 3 and grade 1 when it is 0. The marks 95, 30 and 10 with own 1 get grade 4 when
  // team is 2, but only 2 when it is 12.
  constexpr struct {
    float live, kill, hurt;
    int own, team, grade;
  } Rows[] = {{95, 30, 10, 12, -1, 4}, {60, 70, 10, 12, -1, 3}, {9, 9, 9, 3, -1, 4}, {9, 9, 9, 0, -1, 1},
              {95, 30, 10, 1, 2, 4},   {95, 30, 10, 1, 12, 2},  {9, 9, 9, 7, 3, 1}};
  for (const auto& row : Rows)
    EXPECT_EQ(Tool::GetFinalScore(row.live, row.kill, row.hurt, row.own, row.team), row.grade)
        << row.own << " " << row.team;
}

// Shared ground for tests in which the client talks to real servers: the room commands, the room
// itself, a fight cut short and a wait that suits servers.
class SettlementTest : public GuestTest {
 protected:
  enum { Start = 9, Robot = 15, RobotsReady = 16 };
  // Bound once, when the fixture is built, to the object that GameCache::RoomInfo points to at
  // that time. It follows every change made in that object, but would go on naming the old one if
  // the pointer were exchanged.
  const RoomInfo& room = *GameCache::RoomInfo;

  // To the first of two scores, and to the moment in which the client waits for the settlement.
  void Fight() {
    // The room must hold a second seat before this is called, since the fighter of seat 1 is the
    // one who falls.
    ServerAPI::RoomCmdOpr(Start);
    ASSERT_TRUE(RunUntil(ScenesManager::IsGameRun, 120));
    GameCache::GetPlayerPCM(room.RoomUserList[1]->gid)->DoNormalDie(Role::OwnId(), 1001);
    RunSeconds(0.5);
    ::Fight::Now()->SetLeft(10.5f);
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FightResult12::Instance); }, 60));
  }
  // Not faster than servers are.
  bool Comes(const std::function<bool()>& condition) {
    // Frames of the client can pass quicker than real time, so the limit of 120 could run out
    // before a server has answered. Sleeping 25 real milliseconds before each look gives the
    // servers their share.
    return RunUntil(
        [&] {
          std::this_thread::sleep_for(std::chrono::milliseconds(25));
          return condition();
        },
        120);
  }
};

// Goes twice through the same room. The first fight is settled, paid and clicked through to the
// room, the second gets no settlement and has to end in the lobby all the same.
TEST_F(SettlementTest, AFightIsPaidForAndLeadsBackIntoItsRoom) {
  ASSERT_TRUE(Play());
  host.Rule("fight", "seconds:0", -1);  // this client's time runs faster
  ServerAPI::CreateGameRoom([](const Reply&) {});
  ASSERT_TRUE(RunUntil([&] { return room.grid > 0; }));
  ServerAPI::RoomCmdOpr(Robot);
  ServerAPI::RoomCmdOpr(RobotsReady);
  ASSERT_TRUE(RunUntil([&] { return room.RoomUserList.size() > 1 && room.RoomUserList.back()->Ready; }));
  // A level that opens something leads into the lobby, which introduces it.
  for (const FunctionOpenData& function : GameCache::functionOpenDataList)
    GameCache::GameUserInfo->roleInfo->func += Format(",{}", function.FuncType);
  // Taken after the robots are in and before the fight, because the pay shows as a difference and
  // the room found afterwards must carry the same number.
  const int money = GameCache::GameUserInfo->roleSocial->copper, number = room.grid;
  Fight();
  EXPECT_TRUE(Comes([] { return FightResult12::Instance && FightResult12::Instance->HasResult(); }));
  EXPECT_GT(GameCache::GameUserInfo->roleSocial->copper, money);
  // The order is that of the pages: a button can be found only after the one before it has been
  // pressed. Hence the path is looked up first and asked whether it is active second.
  for (const char* next : {"fightresult(Clone)/Back", "fightresultexp(Clone)/Back", "fightresultlist(Clone)/SureBtn"}) {
    const std::string path = Format("Canvas/UIParent/{}", next);
    ASSERT_TRUE(RunUntil([&] { return SceneObject::FindPath(path) && SceneObject::FindPath(path)->Active(); }));
    RunSeconds(4.5);
    ASSERT_TRUE(Press(path)) << path;
  }
  EXPECT_TRUE(RunUntil([] { return InLobby() && RoomInfoUI::Instance; }));
  EXPECT_EQ(room.grid, number);

  // The server forgets the next one: nobody waits for ever.
  host.Rule("14:1", "no-push", 2);
  Fight();
  EXPECT_TRUE(Comes([] { return InLobby() && !MapAction::gLoadingUIShow; }));
  // Without a result there is no way back into the room, so the client must have given it up.
  EXPECT_EQ(room.grid, 0);
  TakeLog();
}

// The link to the logic server ends as the fight starts, as the client has loaded the map, and before the result is
// told.
TEST_F(SettlementTest, WhoLosesTheLinkInAFightGetsItsResultOnce) {
  enum { Join = 3, Loaded = 18 };
  // Half a second for both, set before Play connects, so that a cut link is noticed and renewed
  // while the short fight still runs.
  SocketBase::ReconnectTime = SocketBase::PingTime = 0.5;
  host.Rule("fight", "seconds:6", -1);
  ASSERT_TRUE(Play());
  ServerAPI::CreateGameRoom([](const Reply&) {});
  ASSERT_TRUE(Comes([&] { return room.grid > 0; }));
  OtherPlayer other(host);
  other.Does(Join, Json::Of({{"grid", room.grid}}));
  ASSERT_TRUE(Comes([&] { return room.RoomUserList.size() == 2; }));
  const int money = GameCache::GameUserInfo->roleSocial->copper;
  // Makes up the rule push:12:9, which holds back the news of the start. The other player hears of
  // it, this client doesn't, and has to learn of the fight when its link comes back.
  host.Rule(Format("push:12:{}", Start), "silent");
  ServerAPI::RoomCmdOpr(Start);
  ASSERT_TRUE(Comes([&] { return other.Hears("serverIpPort"); }));
  other.Does(Loaded);
  ASSERT_TRUE(Comes([&] { return other.Hears("\"tp\":18"); }));
  EXPECT_FALSE(::Fight::Now()) << "the other one alone has heard of it";
  // Two cuts in a row: the first at the next message of any kind, the second at 11:18, where 18 is
  // the Loaded command with which a client reports its map.
  host.Rule("any", "close");
  host.Rule("11:18", "close");
  ASSERT_TRUE(Comes(ScenesManager::IsGameRun));
  constexpr int Both = 2;
  // Two pushes are held back and the link is cut once more, so the result can't simply arrive as
  // news and has to be fetched over the new link.
  host.Rule("push:12", "silent", Both);
  host.Rule("any", "close");
  ASSERT_TRUE(Comes([] { return FightResult12::Instance && FightResult12::Instance->HasResult(); }));
  const int paid = GameCache::GameUserInfo->roleSocial->copper - money;
  EXPECT_TRUE(paid == 60 || paid == 120) << paid;
  TakeLog();
}

// Both ask the servers that started anew, and each says how it stood.
TEST_F(SettlementTest, ServersThatStartAnewInAFightPayForIt) {
  enum { Join = 3, Loaded = 18 };
  constexpr int Results = 14;
  SocketBase::ReconnectTime = SocketBase::PingTime = 0.5;
  std::filesystem::create_directories(Files::Data());
  // The same arguments serve both starts, so the second one finds the state file of the first. The
  // folder for that file has to exist before the servers open it.
  const std::vector<std::string> anew{"--state", Files::Data() + "/state.db", "--rules",
                                      R"([{"on":"fight","do":"seconds:2","times":-1}])"};
  host.Stop();
  host.Start(anew);
  ASSERT_TRUE(Play());
  ServerAPI::CreateGameRoom([](const Reply&) {});
  ASSERT_TRUE(Comes([&] { return room.grid > 0; }));
  OtherPlayer other(host);
  other.Does(Join, Json::Of({{"grid", room.grid}}));
  ASSERT_TRUE(Comes([&] { return room.RoomUserList.size() == 2; }));
  // The grid is copied, since room changes with the client while the loser's report further down
  // must still name this fight's room.
  const int money = GameCache::GameUserInfo->roleSocial->copper, grid = room.grid;
  // The two seconds given at the start would end the fight too early. With 60 it is surely still
  // going on when the servers are stopped.
  host.ClearRules();
  host.Rule("fight", "seconds:60", -1);
  ServerAPI::RoomCmdOpr(Start);
  ASSERT_TRUE(Comes([&] { return other.Hears("serverIpPort"); }));
  other.Does(Loaded);
  ASSERT_TRUE(Comes(ScenesManager::IsGameRun));
  ASSERT_TRUE(Comes([] { return ::Fight::Now()->ServerMSGClockTime > 3; }));
  host.Stop();
  RunFrames(3);                        // until the last picture is here
  GameCache::RoomInfo->LeftScore = 9;  // of the owner's side
  GameCache::RoomInfo->RightScore = 1;
  host.Start(anew);
  bool won = false;
  // Registered before frames run again, so the settlement can't come in unheard. It writes to a
  // local, which is why the wait follows in the same scope.
  GameDelegateMgr::RegSettlementCallBack(scope, [&](const Json& told) { won = told["iswin"].Int() == 1; });
  ASSERT_TRUE(Comes([] { return FightResult12::Instance && FightResult12::Instance->HasResult(); }));
  EXPECT_TRUE(won);
  EXPECT_EQ(GameCache::GameUserInfo->roleSocial->copper - money, 144) << "won, and was the best";

  OtherPlayer loser(host);
  for (int twice = 0; twice < 2; ++twice) {
    // The loser reports the same 9 to 1 for the same room twice. Both reports are accepted, but
    // the second must only repeat the answer and not pay again.
    const Json result =
        Json::Of({{"tp", 1}, {"grid", grid}, {"cnt1", "9"}, {"cnt2", "1"}, {"info", Format("{},0,1,0,0", loser.id)}});
    EXPECT_EQ(loser.Ask(Results, result)["succ"].Int(), 1);
  }
  const auto timesPaid = [&] {
    return std::ranges::count_if(loser.Heard(), [](const auto& told) { return told.second.Has("gexp"); });
  };
  EXPECT_TRUE(Comes([&] { return timesPaid() == 2; })) << "once paid, and once told again: " << timesPaid();
  EXPECT_TRUE(loser.Hears("\"iswin\":0"));
  TakeLog();
}

// His guild's merits are kept with his pay, or neither is.
TEST_F(SettlementTest, WhatCantBePaidLeavesNoTrace) {
  constexpr int AllRooms = 1, Room = 11, OfGuilds = 3, Rankings = 16, Found = 6, Guilds = 61;
  const std::string file = Files::Data() + "/state.db";
  std::filesystem::create_directories(Files::Data());
  host.Stop();
  host.Start({"--state", file, "--rules", R"([{"on":"fight","do":"seconds:1","times":-1}])"});
  OtherPlayer leader(host, "leader"), other(host);
  leader.Ask(Guilds, Json::Of({{"tp", Found}, {"nm", "墨队"}, {"bulletin", "墨"}}));
  // Gives -1 when the guild isn't in the list, so the 0 expected at the end proves that the guild
  // was founded and also that it earned nothing.
  const auto merits = [&] {
    const Json all = leader.Ask(Rankings, Json::Of({{"tp", OfGuilds}}));
    for (const Json& guild : all["list"])
      if (guild["name"].String() == "墨队") return guild["deedNum"].Int();
    return -1;
  };
  const int port = leader.FightWith(other);

  sqlite3* disk = nullptr;
  ASSERT_EQ(sqlite3_open(file.c_str(), &disk), SQLITE_OK);
  // The servers use this file at the same time. With the timeout, SQLite waits up to 60 seconds
  // for a lock instead of failing at once with SQLITE_BUSY.
  sqlite3_busy_timeout(disk, 60'000);
  // The trigger lives in the file, so it also stops the servers: each insert into players fails
  // from now on. It is therefore made only after the guild is founded and the fight has begun.
  EXPECT_EQ(sqlite3_exec(disk, "CREATE TRIGGER no BEFORE INSERT ON players BEGIN SELECT RAISE(ABORT, 'no'); END",
                         nullptr, nullptr, nullptr),
            SQLITE_OK);
  sqlite3_close(disk);

  GameLink link;
  link.Connect({"127.0.0.1", "1", "127.0.0.1", port, port});
  ASSERT_TRUE(Comes([&] { return link.Connected(); }));
  bool ready = false;
  // Both handlers are added before Login, because each step starts the next: the login starts UDP,
  // and started UDP sets ready. Nothing is sent into the fight before that.
  link.loggedIn.Add(scope, [&](const GameObject::Ptr&) { link.StartUdp(); });
  link.udpStarted.Add(scope, [&](bool started) { ready = started; });
  link.Login(std::to_string(leader.id), leader.session);
  ASSERT_TRUE(Comes([&] { return ready; }));
  const auto record = std::make_shared<GameObject>();
  record->Put(Command::MightDataForward, MightUpProtocol().ToRightAlignByteArray());
  link.Request(Command::MightDataForward, record, true);
  // The merits are read only after the room's rst is 0. Read earlier, a 0 would say nothing about
  // what the settlement leaves behind.
  EXPECT_TRUE(Comes([&] { return leader.Ask(Room, Json::Of({{"tp", AllRooms}}))["list"][0]["rst"].Int() == 0; }));
  EXPECT_EQ(merits(), 0);
}

}  // namespace
