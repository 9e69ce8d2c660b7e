// The battle of the two camps on the servers' clock: from joining one to the reward of the side that won.
#include "core/TimeAction.h"
#include "data/CampState.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "lobby/camp/CampMatchJoinUI.h"
#include "lobby/camp/CampMatchMainUI.h"
#include "lobby/camp/CampMatchPopUI.h"
#include "lobby/camp/CampRewardUI.h"
#include "net/ServerAPI.h"
#include "tests/net/GuestTest.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/ClaimButton.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"

namespace {

using std::chrono::duration_cast;

// Plays one camp battle from Friday to Sunday by moving the host's clock instead of waiting. Begin
// sets the day and waits until CampState reports the phase, and only then are that phase's windows
// opened; Finish takes a picture of each. The phases build on each other: the camp joined on
// Friday decides who counts as a mate on Saturday, and Saturday's points bring the rewards.
class CampTest : public GuestTest {
 protected:
  CampTest() { drawing = true; }
  // Puts the servers' clock to this hour of next week's day.
  void Begin(int day, int hour, int phase) {
    // The rule takes an offset in days, reckoned from the time at which the fixture was made. On a
    // Wednesday at 10:00, 208800 seconds after Monday began, Begin(5, 13) gives (604800 - 208800 +
    // 345600 + 46800) / 86400 = 9.125 days: Friday of next week, 13:00.
    constexpr double Day = 24 * 3600, Week = 7 * Day;
    host.Rule("clock", Format("days:{}", (Week - sinceMonday + (day - 1) * Day + hour * 3600) / Day));
    EXPECT_TRUE(RunUntil([&] { return CampState::Now().phase == phase; }));
  }
  void Finish(const char* picture) {
    // Loading has to end before the fixed wait starts, or a slow bundle would leave a half-filled
    // window in the picture.
    EXPECT_TRUE(RunUntil([] { return AssetBundleLoaderMgr::Instance->Idle(); }));
    RunSeconds(0.6);
    RunFrames(2);
    Shoot(picture);
  }
  // Taken once, before any rule moves the clock, so that later calls of Begin don't add up their
  // offsets.
  const double sinceMonday = [] {
    const auto now = TimeAction::GetCurSysTime();
    const auto today = std::chrono::floor<std::chrono::days>(now);
    const std::chrono::weekday day(today);
    // ISO counts Monday as 1, so on a Wednesday two whole days are added to the seconds since
    // midnight.
    return static_cast<double>(duration_cast<std::chrono::seconds>(now - today).count()) +
           (day.iso_encoding() - 1) * 24 * 3600.0;
  }();
};

TEST_F(CampTest, AWeekend) {
  enum { Friday = 5, Saturday, Sunday };
  ASSERT_TRUE(Play());
  GameCache::GameUserInfo->roleInfo->name = "一个名字特别长的人";
  Begin(Friday, 13, CampState::Joining);
  CampMatchJoinUI::Show();
  Finish("camp_join");
  // The second button stands for camp 2, which is checked below.
  CampMatchJoinUI::Instance->View->mJoinBtns[1]->Click();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }));
  TishiSelectUI::Instance->View->mOKBtn->Click();
  // The instance is fetched anew on each try, because the question and the congratulation are both
  // shown by TishiSelectUI and the text may not be there yet.
  ASSERT_TRUE(RunUntil([] {
    const Ref<TishiSelectUI> told = TishiSelectUI::Instance;
    return CampState::Now().camp == 2 && told && told->View->mMsgText &&
           Contains(told->View->mMsgText->text, "恭喜加入");
  }));
  TishiSelectUI::Instance->AnimationClose();

  Begin(Saturday, 11, CampState::Fighting);
  ASSERT_TRUE(RunUntil([] { return CampMatchMainUI::Instance && !CampMatchJoinUI::Instance; }));
  // Whom he may take along: friends on his side.
  constexpr int Mate = 501, Foe = 502;
  for (const int friendly : {Mate, Foe}) {
    Ask([=](OnReply reply) { ServerAPI::FriendOPAddFriend(friendly, std::move(reply)); });
    EXPECT_TRUE(RunUntil([=] { return GameCache::GameUserInfo->FindFriend(friendly); }));
  }
  const Json online = Ask([](OnReply reply) { ServerAPI::FriendOPGetOnLineFriendList(std::move(reply)); });
  ASSERT_EQ(online["list"].Size(), 2);
  // Compares two facts: a friend must be on the player's side exactly if he is the mate. A foe
  // shown on the same side fails as well as a mate on the other.
  for (const Json& person : online["list"])
    EXPECT_EQ(person["camp"].Int() == CampState::Now().camp, person["id"].Int() == Mate);

  // BeginFight runs in each round, so two different fights are reported; together they bring the 6
  // points awaited below.
  for (int twice = 0; twice < 2; ++twice)
    Ask([fight = BeginFight()](OnReply reply) {
      ServerAPI::FightOp(1, fight, "612", "480", Role::OwnId(), 0, "", std::move(reply));
    });
  ASSERT_TRUE(RunUntil([] { return CampState::Now().points == 6; }));
  Finish("camp_main");
  for (const auto page : {CampMatchPopUIType::胜点奖励, CampMatchPopUIType::胜点排行, CampMatchPopUIType::排行奖励}) {
    CampMatchPopUI::Show(page);
    Finish(Format("camp_page_{}", static_cast<int>(page)).c_str());
    // Claimed while the window is still open; the 6 points suffice for the first reward, which is
    // then noted as "v5".
    if (page == CampMatchPopUIType::胜点奖励) {
      EXPECT_TRUE(Press(CampMatchPopUI::Instance->Object().AllBelow<ClaimButton>(false).front()->mCanGetBtn->Object()));
      EXPECT_TRUE(RunUntil([] { return CampState::Now().Claimed("v5"); }));
    }
    CampMatchPopUI::Instance->Close();
    // Gives the closed window time to go before the next page is shown.
    RunSeconds(0.5);
  }
  CampMatchMainUI::Instance->View->mCampFinalRewardBtn->Click();
  Finish("camp_rewards");
  CampMatchCampRewardUI::Instance->Close();

  for (RoleItem& item : GameCache::GameUserInfo->roleItemList) item.expiretime = 0;  // nobody asks to renew any
  Begin(Sunday, 22, CampState::Rewards);
  CampMatchMainUI::Instance->Close();
  Screens::Open("CampMatchTishiGetRewardUI");
  // Either camp may have won, so one of the two signs is enough.
  ASSERT_TRUE(RunUntil([] {
    return CampMatchTishiGetRewardUI::Instance && (CampMatchTishiGetRewardUI::Instance->View->mCampAWin->IsShow() ||
                                                   CampMatchTishiGetRewardUI::Instance->View->mCampBWin->IsShow());
  }));
  Finish("camp_winner");
  CampMatchTishiGetRewardUI::Instance->View->mGetRewardBtn->Click();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(CampMatchGetRewardUI::Instance); }));
  Finish("camp_reward");
  CampMatchGetRewardUI::Instance->View->mClaim->mCanGetBtn->Click();
  EXPECT_TRUE(RunUntil([] { return CampState::Now().Claimed("f"); }));
  TakeLog();
}

}  // namespace
