// Steps of lessons that tables name by their numbers.
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameData.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TextRows.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"
#include "tests/Fixture.h"
#include "tutorial/Guider.h"

namespace {

class GuiderScriptsTest : public ClientTest {
 protected:
  // The base comes first, then the application, then the guiders that the scripts are looked up
  // among.
  void SetUp() override {
    ClientTest::SetUp();
    LiveForEver::Make();
    GameData::InitGuiders();
  }
};

TEST_F(GuiderScriptsTest, PassHintsOn) {
  constexpr struct {
    int script, hint;
    double wait;
  } Cases[] = {{1005, 1006, 1}, {1007, 1008, 1}, {1008, 1009, 5}, {1009, 1010, 6}};
  for (const auto& [script, hint, wait] : Cases) {
    SCOPED_TRACE(script);
    ASSERT_TRUE(Guider::Call(script));
    // Looks half a second before the hint is due and half a second after: for 1005 at 0.5 and 1.5
    // seconds.
    RunSeconds(wait - 0.5);
    EXPECT_FALSE(Guider::Instance);
    RunSeconds(1);
    ASSERT_TRUE(Guider::Instance);
    EXPECT_EQ(Guider::Instance->View->GuiderText->text, GameCache::GuiderDatas.Find(hint)->Desc);
    // The next case begins by expecting no hint, so this one has to go at once.
    Guider::Instance->Object().DestroyNow();
  }
}

TEST_F(GuiderScriptsTest, AHintRunsItsScriptWhenItsPlaceIsTouched) {
  LoadTables();
  GameCache::GameUserInfo = Own<Role>::Make();
  GameCache::GameUserInfo->roleInfo = Own<RoleInfo>::Make();
  RoomInfo::MakeLocal(FightStyle::占地).AddSelf();
  // A copy, so that the script set below doesn't change the table itself.
  GuiderData row = *GameCache::GuiderDatas.Find(1004);
  row.ScriptName = "1011";
  Guider::Show(row, nullptr);
  RunFrames(2);
  // The touch has to land on the place that row 1004 points at. Script 1011 then empties the room
  // that AddSelf had filled.
  Pointers::Down(0, Interface::ToPixels({350, -120}));
  RunFrames(3);
  EXPECT_FALSE(Guider::Instance);
  EXPECT_TRUE(GameCache::RoomInfo->RoomUserList.empty());
  EXPECT_FALSE(Guider::Call(1003));
}

TEST_F(GuiderScriptsTest, AHintGoesWithWhatItPointsAt) {
  const Ref<SceneObject> button = SceneObject::Make("Button", GameCache::UIParent);
  button->Add<Rect>();
  std::optional<Guider::End> end;
  // end stays empty until the hint reports. Even a hint whose window never appeared has to report,
  // or whoever waits for the lesson would wait for good.
  Guider::Show(button, "", [&end](Guider::End how) { end = how; });
  button->DestroyNow();  // before its window is loaded
  RunFrames(5);
  EXPECT_FALSE(Guider::Instance);
  EXPECT_EQ(end, Guider::End::Closed);
}

}  // namespace
