/*
 * Opens the event windows with drawing on and takes pictures of them, and checks the lobby's
 * buttons and the puzzle by their behaviour. The tests write progress straight into the player or
 * feed new tables through DoDataChaneg before they open a window, which has to find the data in
 * place. Loading and movement take time, so the client runs on before positions are read or a
 * picture is taken. The picture rounds report each logged line as a failure.
 */
#include "core/TimeAction.h"
#include "data/ActivityRows.h"
#include "events/EventTasks.h"
#include "events/badges/UITag.h"
#include "events/panels/TreasurePuzzleUI.h"
#include "tests/events/EventsFixture.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/Screens.h"

namespace {

// Every panel opens, with what is reached, claimed and still to do.
TEST_F(EventWindows, Panels) {
  // The amounts lie between the goals' aims, so that one window shows several states: 40 of item
  // 18 pass 10 and 30 but not 60.
  Own(18, 40), Own(7, 3), Own(16, 1), Own(70053, 4);
  Me().ainfo = Json::Of({{"modelNum", "-1,3"}, {"modelKill", "-1,4"}});
  Record(8, R"({"login":"5,0,3","friendFight":"-1,4","friendIntimacy":"501,50"})", "10502", "1;;;;0,0");
  Record(10, R"({"props":"19,35","a81":"120","a82":"3,0"})", "50101,50201");
  Record(15, R"({"602":"{\"a10,1_1\":1}","603":"1,1;1,1;2,1;3,0"})", "602_0", R"({"602":35})");
  ShowPanels("events");
}

TEST_F(EventWindows, NewYear) {
  Own(70061, 12), Own(70060, 2);
  Record(3, "1,3", "0"), Record(4, "120", "21001"), Record(6, "", "2026-12-23 10:00:00,12,5", "0,1");
  Record(5, "2026-12-23 10:00:00,300", "0");
  CommonActivityData::_newyearschedule = "1,35";
  ShowNewYear("newyear");
}

// The oldest has the first place in the lobby, on the right, and what has ended or has no button isn't there.
TEST_F(EventWindows, TheLobbysButtons) {
  Record(10, R"({"props":"19,35"})", "");
  Ref<SceneObject> row;
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
      *AssetBundleLoaderMgr::Instance, "zhuchengnew", [&](const std::shared_ptr<SceneObject>& lobby) {
        row = SceneObject::Copy(*lobby->Find("Middle"), GameCache::UIParent);
      });
  ASSERT_TRUE(RunUntil([&] { return static_cast<bool>(row); }));
  const auto names = [&] {
    RunSeconds(0.1);
    // Keyed by the negated x, so the map runs from right to left: x of -100 and -300 become 100
    // and 300, and the rightmost button comes first.
    std::map<float, std::string> places;
    for (const SceneObject* const button : row->Children())
      if (button->ActiveSelf())
        places[-button->GetRect()->AnchoredPosition().x] = button->Find("Text")->Get<Text>()->text;
    std::vector<std::string> list;
    for (const auto& [place, name] : places) list.push_back(name);
    return list;
  };
  EXPECT_EQ(names(), (std::vector<std::string>{"劳动节", "六一节", "新年", "情人节"})) << "all began together";
  EXPECT_TRUE(row->Find("MayDay/Dot")->Get<UITag>()->IsLit());
  EXPECT_FALSE(row->Find("ChildrensDay/Dot")->Get<UITag>()->IsLit());
  const auto event = [](int id, int type, const char* start, const char* end) {
    return Json::Of({{"id", id}, {"type", type}, {"startTime", start}, {"endTime", end}});
  };
  // Takes the place of the old list. Type 21 has ended and type 22 has no button, which leaves 8,
  // begun first, and 10.
  DataChaneg::DoDataChaneg(Json::Of({{"activityTimeList", Json::List({
                                                              event(1, 10, "2021-05-03", "2099-01-01"),
                                                              event(2, 22, "2021-05-01", "2099-01-01"),
                                                              event(3, 21, "2021-01-01", "2021-02-01"),
                                                              event(4, 8, "2021-01-01", "2099-01-01"),
                                                          })}}));
  EXPECT_EQ(names(), (std::vector<std::string>{"情人节", "劳动节"}));
}

// A panel without any task, for somebody of whom nothing is known.
TEST_F(EventWindows, NothingToDo) {
  // One row for each type, with its panel and name but a param of "0". The rows are complete
  // before the feed replaces the list they are read from.
  Json rows = Json::List({});
  std::set<int> types;
  for (const ActivityCondition& row : GameCache::actConditions)
    if (types.insert(row.Type).second)
      rows.Add(Json::Of({{"id", row.ID}, {"type", row.Type}, {"ui", row.UI}, {"name", row.Name}, {"param", "0"}}));
  DataChaneg::DoDataChaneg(Json::Of({{"activityConditionList", rows}, {"baseConfigList", Json::List({})}}));
  ShowPanels("nothing");
  ShowNewYear("nothing_newyear");
}

// Nine pieces change places until the picture is whole, and only then it pays.
TEST_F(EventWindows, APuzzle) {
  constexpr int Treasures = 11, OnePicture = 1;
  Own(7, 3);
  bool claimed = false;
  // The second of the puzzle goals, which needs 3 of item 7, as many as Own gave. The callback
  // stands in for the claim and just notes the press.
  TreasurePuzzleUI::Show(EventTasks(Treasures, 110).All().at(OnePicture), [&](const OnReply&) { claimed = true; });
  Finish("puzzle");
  const TreasurePuzzleUIMono& puzzle = *TreasurePuzzleUI::Instance->View;
  const auto place = [&](size_t piece) { return puzzle.mPuzzleImages[piece]->Object().LocalPosition(); };
  std::vector<Vec3> places;
  for (size_t i = 0; i < puzzle.mPuzzleImages.size(); ++i) places.push_back(place(i));
  // Sorts the places into reading order, top row first and left to right, so that places[i] is
  // where piece i belongs. Rounding keeps tiny differences in height from splitting a row.
  std::ranges::sort(places, {}, [](Vec3 at) { return std::pair(std::lround(-at.y), std::lround(at.x)); });
  const auto press = [&](size_t piece) { puzzle.mPuzzleImages[piece]->Object().Get<UIWrapper>()->Click(); };
  // Finds the piece lying at place i and swaps it with piece i. Earlier places already hold their
  // own pieces and aren't touched, so nine pieces need at most eight swaps.
  for (size_t i = 0; i < places.size(); ++i) {
    size_t there = 0;
    while (glm::distance(place(there), places[i]) > 1) ++there;
    if (there == i) continue;
    EXPECT_FALSE(puzzle.mGetBtn->Object().ActiveSelf());
    press(there), press(i);
    // The next turn reads positions, so the swap has to finish moving first.
    RunSeconds(0.3);
  }
  Shoot("puzzle_done");
  puzzle.mGetBtn->Click();
  EXPECT_TRUE(claimed);
}

// Those that are no panels.
TEST_F(EventWindows, Windows) {
  Me().dayConfig = Json::Of({{"login", "1,0,1"}, {"modelNum", "-1,2"}});
  Me().roleDayTask = Json::Of({{"task", "1"}, {"live", "60,310"}, {"liveReward", "1"}});
  Me().roleConfig = Json::Of({{"sign7", "3;0;1,2"}, {"step", "3"}, {"cp6", "2;5"}, {"maxPay", "6"}});
  Me().roleSocial->buy = 60;
  Me().LeevelMapDataList[20].RefreshData(20, std::string(R"({"modelKill":"1,2"})"), std::string("200"), std::nullopt);
  Me().roleInfo->bingo = "1;2;3;4;5;6;7;8;9;10;11;12;13;14;15;16;17;18;19;20;21;22;23;24;25";
  Me().roleInfo->bingoinfo = "1;7;13;20;25";
  Me().roleInfo->bingoreward = "1,1;2,0;3,0;4,0";
  RoleFriend& person = Me().RoleFriends.emplace_back();
  person.FriendID = 501;
  person.Status = static_cast<int>(FriendStatus::好友);
  person.SetInfo("一个名字特别特别长的好友;2;1;1;18;3");
  RoleItem& old = Me().roleItemList.emplace_back();
  old.itemId = 20012, old.num = 1, old.expiretime = 1000;
  // The argument is part of the picture's name, which keeps LevelTipsUI with -1 and with 1 apart.
  constexpr struct {
    const char* name;
    int argument = 0;
  } Windows[] = {{"ActDailyTaskUI"},  {"LevelTipsUI", -1},  {"LevelTipsUI", 1},
                 {"ActSignWeekUI"},   {"BattleOrderUI", 1}, {"UpGradeActivityUI", 1},
                 {"ChargeFirstUI"},   {"RechargeUI"},       {"FuzionUI"},
                 {"XufeiUI", 20012},  {"ShopUI2", 1},       {"TishiBuyUI", 10005},
                 {"GiveUI", 1},       {"CampShopUI"},       {"LuckyDrawUI", 70002},
                 {"BingoUI"},         {"ActLoginWeekUI"},   {"ActivityJNHUI"},
                 {"VipUI"},           {"GuildShopUI"},      {"TishiGiveUI", 101},
                 {"OnlineGiftBoxUI"}, {"ActivityUI"},       {"ActivityDaily61UI"}};
  for (const auto& [name, argument] : Windows) {
    // Remembers how many children were there, so that everything the window opened can go:
    // destroying the child at this index moves the next one into its place.
    const size_t before = GameCache::UIParent->ChildCount();
    Screens::Open(name, argument);
    Finish(Format("{}{}", std::string_view(name), argument));
    while (GameCache::UIParent->ChildCount() > before) GameCache::UIParent->Child(before)->DestroyNow();
  }
  for (const auto& line : TakeLog()) ADD_FAILURE() << line;
}

}  // namespace
