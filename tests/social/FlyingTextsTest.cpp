/*
 * Runs texts that cross the screen against the real scene: announcements, which take turns in one
 * window, and chat lines, which fly in lanes side by side. Both go through static queues that
 * outlive a single line, so the tests add texts, let time pass and then look at the scene and the
 * queues. Announcements end by a number of plays or by a date, and their window goes when none is
 * left. Chat lines that have flown past are put aside and used for later ones.
 */
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/net/game_object.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"
#include "fight/hud/ScreenChatUI.h"
#include "fight/link/ServerEventListener.h"
#include "net/SocketLogic.h"
#include "tests/Fixture.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/SystemAnnouncementShow.h"

namespace {

class FlyingTexts : public ClientTest {
 protected:
  FlyingTexts() { drawing = true; }
  void SetUp() override {
    ClientTest::SetUp();
    LiveForEver::Make();
  }
};

TEST_F(FlyingTexts, AnnouncementsTakeTurnsAndEnd) {
  // The text is looked up anew at each call, because the window opens later than this line.
  const auto shown = [this] { return TextOf("Canvas/UIParent/SystemAnnouncementUI(Clone)/Mask/Msg"); };
  SystemAnnouncementShow::Add({.APlayTime = 2, .AInterval = 1, .AContent = "今晚八点周末大战开启"});
  GameCache::GameUserInfo = Own<Role>::Make();
  SocketLogic::Make();
  const std::string over = "早就过去了", end = "2020-01-01 00:00:00";
  GameObject fromFight;
  ServerEventListener::ProcessSendMessage(fromFight.Put("rg", 5).Put("type", 2).Put("msg", over).Put("endtime", end));
  // An announcement whose end has passed is still queued. It is dropped when its turn comes, so
  // its text never shows below.
  EXPECT_EQ(SystemAnnouncementShow::Messages.size(), 2U);
  SystemAnnouncementShow::Show();
  SystemAnnouncementShow::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(SystemAnnouncementShow::Instance); }));
  RunSeconds(3);
  EXPECT_EQ(shown(), "今晚八点周末大战开启");
  Shoot("announcement");
  SystemAnnouncementShow::Add({.APlayTime = 1, .AContent = "红包来了"});
  RunSeconds(4);
  EXPECT_EQ(shown(), "红包来了") << "what is counted comes next";
  // The last one has a single play, and the outdated one none, so both window and queue are gone
  // by now.
  RunSeconds(20);
  EXPECT_FALSE(SystemAnnouncementShow::Instance);
  EXPECT_TRUE(SystemAnnouncementShow::Messages.empty());
}

TEST_F(FlyingTexts, ChatFliesInLanesAndIsUsedAgain) {
  const char* const lines[] = {"大家好#7一起来玩吧", "#25是二和五", "#123", "价格#是多少#", "求组队！！"};
  for (const char* line : lines) ScreenChatUI::Show(line);
  ASSERT_TRUE(RunUntil([] { return LiveForEver::Instance->ScreenChats->ChildCount() == 5; }));
  RunSeconds(4);
  Shoot("screen_chat");
  const auto text = [](size_t i) {
    return LiveForEver::Instance->ScreenChats->Child(i)->Find("Mask/Msg")->Get<Text>()->text;
  };
  // A number after # is read as far as it names a face: #25 becomes face 2 and a plain 5, #123
  // becomes face 12 and a plain 3. A # without a number stays as it is.
  EXPECT_THAT(text(1), testing::EndsWith(">5是二和五"));
  EXPECT_THAT(text(2), testing::EndsWith(">3"));
  EXPECT_EQ(text(3), "价格#是多少#");
  RunSeconds(20);
  EXPECT_TRUE(ScreenChatUI::HeightList.empty());
  EXPECT_EQ(ScreenChatUI::UnUsingScreenChatUI.size(), 5u);
  // Five old lines lie ready, so this one takes over one of them and the count stays at 5.
  ScreenChatUI::Show("又来了");
  RunSeconds(0.5);
  EXPECT_EQ(LiveForEver::Instance->ScreenChats->ChildCount(), 5u);
}

// Long and short ones, more than there are lanes.
TEST_F(FlyingTexts, ManyLinesKeepApart) {
  // Lengths jump about between 2 and 41: 2, 9, 16 and so on, with i = 6 giving 2 + 42 % 40 = 4.
  // The x is replaced afterwards because the sign takes several bytes.
  for (size_t i = 0; i < 20; ++i) ScreenChatUI::Show(Replace(std::string(2 + i * 7 % 40, 'x'), "x", "墨"));
  size_t most = 0;
  for (int step = 0; step < 50; ++step) {
    RunSeconds(0.5);
    if (step == 16) Shoot("screen_chat_many");
    std::vector<Rectangle> seen;
    for (const SceneObject* line : LiveForEver::Instance->ScreenChats->Children()) {
      const Ref<SceneObject> node = line->Find("Mask/Msg");
      // Lines that have flown past stay as inactive children, so they take up no room.
      if (!node->Active()) continue;
      const Vec2 half = node->Get<Text>()->Measure() / 2.0f, middle(node->Position());
      for (const Rectangle& other : seen)
        EXPECT_FALSE(middle.x - half.x < other.max.x && other.min.x < middle.x + half.x &&
                     std::abs(middle.y - other.Centre().y) < 16)
            << node->Get<Text>()->text;
      seen.push_back({middle - half, middle + half});
    }
    most = std::max(most, seen.size());
  }
  // Without this, the test would also pass if hardly any lines were in sight together.
  EXPECT_GT(most, 9U);
}

}  // namespace
