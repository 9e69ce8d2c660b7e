// What the lobby tells by the clock and by the player's level.
#include "core/MapAction.h"
#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "lobby/EverydayRModelUI.h"
#include "lobby/NewYearNotices.h"
#include "lobby/ZJBoxOpenUI.h"
#include "lobby/city/NPCUI.h"
#include "tests/events/EventsFixture.h"
#include "ui/AssetBundleLoaderMgr.h"

namespace {

// Checks what the lobby shows for a given level, day or hour. The first two tests call plain
// functions with made-up times and rows, so they need no window; the others load real windows,
// change the player's role and look at what is shown or where a press leads.
TEST(LobbyNews, TheCatSpeaksByLevelAndDay) {
  constexpr int Wednesday = 3, Saturday = 6;
  int group = 1;
  // The group is passed by reference and moved on by the call: the first takes the lines of group
  // 1 and leaves 2, the next takes those of group 2 and leaves 1.
  EXPECT_EQ(NPCUI::LinesFor(2, Wednesday, group).size(), 3u);
  EXPECT_EQ(group, 2) << "the other group has something for that day, too";
  EXPECT_EQ(NPCUI::LinesFor(2, Wednesday, group).size(), 1u);
  EXPECT_EQ(group, 1);
  EXPECT_EQ(NPCUI::LinesFor(4, Wednesday, group), NPCUI::LinesFor(3, Wednesday, group));
  EXPECT_THAT(NPCUI::LinesFor(9, Saturday, group), testing::ElementsAre(testing::HasSubstr("今天是周末")));
}

TEST(LobbyNews, PacketsComeAtTheNextOfTheirTimes) {
  const auto add = [](int id, int type, const char* when) {
    // Only rows of type 212 whose text begins with 60 give a time. Row 1 has the type but another
    // beginning, row 4 has a time but another type.
    ActivityCondition row;
    row.ID = id, row.Type = type, row.Param = when;
    GameCache::actConditions.Add(row);
  };
  add(1, 212, "62,70060,10,50,0,1,3,20");  // how to send one
  add(2, 212, "60,12:00:00");
  add(3, 212, "60,20:00:00");
  add(4, 105, "60,13:00:00");
  const auto at = [](int hour, int minute, int second) {
    return NewYearNotices::SecondsLeft(hour * 3600 + minute * 60 + second);
  };
  // From 11:54:30 to 12:00:00 it is 5 * 60 + 30 = 330 seconds.
  EXPECT_EQ(at(11, 54, 30), 330);
  EXPECT_EQ(at(12, 0, 0), 0);
  // A second past noon the next is 20:00:00, 28799 seconds away. Were row 4 counted, 13:00:00
  // would give 3599.
  EXPECT_EQ(at(12, 0, 1), 8 * 3600 - 1);
  EXPECT_EQ(at(20, 0, 1), std::nullopt) << "all of the day's are over";
}

// What is closed leaves no gap in the older lobby, and what opens takes its turn.
TEST_F(EventWindows, AnOlderRowClosesUp) {
  Ref<SceneObject> row;
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
      *AssetBundleLoaderMgr::Instance, "zhucheng", [&](const std::shared_ptr<SceneObject>& lobby) {
        row = SceneObject::Copy(*lobby->Find("BottomLeft"), GameCache::UIParent);
      });
  ASSERT_TRUE(RunUntil([&] { return static_cast<bool>(row); }));
  // The places are read before any level is set, as the row moves its entries later.
  const float first = row->Find("ShopImg")->LocalPosition().x, second = row->Find("CJImg")->LocalPosition().x;
  const auto stand = [&](int level, const char* shown) {
    Me().roleInfo->level = level;
    Me().roleInfo->func = shown;
    // The fields are written directly, so the row learns of the change only through this call.
    GameDelegateMgr::CallRoleInfoChange();
    RunSeconds(0.1);
    // Keyed by place, so the names come from left to right, and two entries on one spot would show
    // up as a missing name.
    std::map<float, std::string> names;
    for (const SceneObject* const holder : row->Children())
      if (holder->ActiveSelf()) names[holder->LocalPosition().x] = holder->Name();
    return names;
  };
  using Names = std::map<float, std::string>;
  EXPECT_EQ(stand(1, ""), (Names{{first, "BagImg"}}));
  EXPECT_EQ(stand(4, "3"), (Names{{first, "ShopImg"}, {second, "BagImg"}}))
      << "draws are open, but nobody has shown them";
  // With 11 among the shown ones the draws take the second place, where the bag stood before.
  EXPECT_EQ(stand(4, "3,11")[second], "CJImg");
}

TEST_F(EventWindows, ASeasonLeavesABox) {
  // A box waits only if the second number isn't zero and the third is: "3,5,0" has one, "3,5,1"
  // and "3,0,0" have none.
  for (const auto& [kept, waits] : {std::pair("", false), {"3,5,1", false}, {"3,0,0", false}, {"3,5,0", true}}) {
    Me().roleConfig.Set("rankSeas", kept);
    EXPECT_EQ(ZJBoxOpenUI::Waits(), waits) << kept;
  }
  ZJBoxOpenUI::Show();
  ASSERT_TRUE(RunUntil([] { return ZJBoxOpenUI::Instance && ZJBoxOpenUI::Instance->View; }));
  RunSeconds(1);
  Shoot("seasonbox");
}

TEST_F(EventWindows, APressOnAModeOfTheDayLeadsThere) {
  constexpr auto Pressed = FightStyle::固定武器;
  // The mode to press is the second of the day, hence entry 1 below.
  GameCache::RoomMode = {static_cast<int>(FightStyle::占地), static_cast<int>(Pressed)};
  EverydayRModelUI::Show();
  ASSERT_TRUE(RunUntil([] { return EverydayRModelUI::Instance && EverydayRModelUI::Instance->View; }));
  RunSeconds(1);
  ASSERT_TRUE(Press(EverydayRModelUI::Instance->View->mModelIten[1]->Object()));
  EXPECT_TRUE(RunUntil([] { return MapAction::gGammeScenesStat == GammeScenesStat::匹配; }));
  EXPECT_EQ(GameCache::CurSelectedFightStyle, Pressed);
}

}  // namespace
