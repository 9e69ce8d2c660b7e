// The older way into rank battles, as the player's step and what he has taken change it.
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/TeamInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/ui/widgets.h"
#include "lobby/rankteam/RankModelSelectUI.h"
#include "lobby/rankteam/RankRoomReadyUI.h"
#include "social/chat/ChatList.h"
#include "tests/Fixture.h"
#include "ui/ChatText.h"

namespace {

using RankEntryTest = ClientTest;

// Feeds two rank screens by hand: a test fills GameCache, shows the screen, waits until its
// Instance exists and then raises the delegate for whatever changed. The first test reuses one
// Role for all its cases and reads the button's text and the mark below it after each change. The
// second sends team messages as JSON and reads the chat lines they leave. In both, the cache is
// changed before the delegate is called, so a listener that reads the cache finds the new state.
TEST_F(RankEntryTest, OffersTheLowestRewardThatWaits) {
  LiveForEver::Make();
  LoadTables();
  GameCache::ControllerAssetBundle = Bundle::Open(Files::Shipped() + "/Controllers/OverrideController.rs");
  GameCache::GameUserInfo = Own<Role>::Make();
  Role& role = *GameCache::GameUserInfo;
  role.roleInfo = Own<RoleInfo>::Make();
  RankModelSelectUI::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(RankModelSelectUI::Instance); }));
  RunFrames(2);
  const RankModelSelectUIMono& view = *RankModelSelectUI::Instance->View;
  // What the button names is the lowest reward not yet taken. With 3 and 1 taken it is the second
  // one, so the order of the list mustn't matter. With 1, 2 and 3 taken at step 3 it names the
  // next one, but nothing waits, as that step isn't reached.
  constexpr struct {
    int step;
    const char *taken, *says;
    bool waits;
  } Cases[] = {{0, "", "升至C阶奖励", false},
               {3, "", "升至C阶奖励", true},
               {3, "3,1", "升至C+阶奖励", true},
               {3, "1,2,3", "升至B+阶奖励", false},
               {9, "1,2,3,4,5,6,7,8,9", "已达最高阶", false}};
  for (const auto& one : Cases) {
    role.roleInfo->step = one.step;
    // The word step means two things: in roleInfo it is the step reached, in roleConfig the list
    // of rewards taken.
    role.roleConfig = Json::Of({{"step", one.taken}});
    GameDelegateMgr::CallConfigChange();
    EXPECT_EQ(view.Bottom_BtnText->text, one.says) << one.taken;
    EXPECT_EQ(view.Bottom_Btn->Object().Find("Ui_Order_battle(Clone)")->ActiveSelf(), one.waits) << one.taken;
  }
}

TEST_F(RankEntryTest, TheTeamsRoomTellsWhoComesGoesAndChangesHisWeapon) {
  LiveForEver::Make();
  LoadTables();
  GameCache::GameUserInfo = Own<Role>::Make();
  GameCache::GameUserInfo->roleId = 7;
  GameCache::GameUserInfo->roleInfo = Own<RoleInfo>::Make();
  const auto hear = [](const char* message) {
    GameCache::TeamInfos->RefresData(Json::Parse(message).value());
    GameDelegateMgr::CallTeamInfoChange();
  };
  hear(R"({"tp":1,"ttp":2,"tid":5,"toid":7,"tm":6,"users":[
      {"gid":7,"info":"墨","equipIds":"101,10001"},{"gid":8,"info":"乙","equipIds":"101,10001"}]})");
  RankRoomReadyUI::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(RankRoomReadyUI::Instance); }));
  RunSeconds(2);
  // A change carries only the id and the new weapon, so the name in the chat line has to come from
  // what the team already knew.
  hear(R"({"users":[{"gid":8,"equipIds":"101,10007"}]})");
  hear(R"({"tp":2,"users":[{"gid":9,"info":"丙","equipIds":"101,10001"}]})");
  hear(R"({"tp":3,"users":[{"gid":8}]})");
  std::vector<std::string> lines;
  for (const Ref<ZJChatItemMono>& line :
       RankRoomReadyUI::Instance->View->ChatContent->Object().AllBelow<ZJChatItemMono>(false))
    lines.push_back(line->mText->Get<Text>()->text);
  // ElementsAre also checks number and order. The player himself, 墨, was in the first message too,
  // but no line may tell of his coming.
  EXPECT_THAT(lines, testing::ElementsAre(testing::HasSubstr("乙加入战场"), testing::HasSubstr("乙更换了武器为狙击枪"),
                                          testing::HasSubstr("丙加入战场"), testing::HasSubstr("乙离开了。")));
}

}  // namespace
