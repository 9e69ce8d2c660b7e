// The settings window: what is chosen there counts at once, and after the next start.
#include "character/SetUI.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "engine/device/device.h"
#include "engine/device/window.h"
#include "engine/store/store.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"
#include "fight/hud/FightPanelSetUI.h"
#include "tests/Fixture.h"
#include "ui/AudioManager.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"

namespace {

// Each test works on a store file of its own process, so runs side by side don't see each other's
// settings. The file is opened before LiveForEver is made.
class SetUITest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    Store::Open(file);
    LiveForEver::Make();
  }
  void TearDown() override {
    // The store is closed first, so that its file is no longer in use when the folder around it is
    // deleted.
    Store::Close();
    ClientTest::TearDown();
    std::filesystem::remove_all(std::filesystem::path(file).parent_path());
  }
  // The window may take some frames to appear, so this waits for its instance and then half a
  // second more before anything is pressed.
  void Open() {
    Screens::Open("SetUI");
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(SetUI::Instance); }));
    RunSeconds(0.5);
  }
  // Valid only while the window is open, because it goes through SetUI::Instance.
  static const SetUIMono& View() { return *SetUI::Instance->View; }
  const std::string file = testing::TempDir() + "settings-" + std::to_string(getpid()) + "/store.db";
};

// Makes choices, closes the window, opens the store again from the same file and compares what the
// new window shows.
TEST_F(SetUITest, ChoicesCountAtOnceAndStay) {
  Open();
  const auto press = [this](const Component& node) { return Press(&node.Object()); };
  View().Music->Slider->Set(0.3f);
  // Each press adds one hundredth: 0.3 becomes 0.32, shown as "32".
  press(*View().Music->Add);
  press(*View().Music->Add);
  EXPECT_EQ(View().Music->Value->text, "32");
  EXPECT_FLOAT_EQ(AudioManager::MusicVolume(), 0.32f);
  press(*View().MusicOn);
  EXPECT_EQ(AudioManager::MusicVolume(), 0);
  press(*View().MusicOn);
  EXPECT_FLOAT_EQ(AudioManager::MusicVolume(), 0.32f) << "as loud as before";
  press(*View().AudioOn);
  // Level 2 comes last on purpose, as it is the one expected after the restart. Levels count from
  // 1 and the buttons from 0.
  for (const int level : {3, 1, 2}) {
    press(*View().EffectLevels[static_cast<size_t>(level) - 1]);
    EXPECT_EQ(static_cast<int>(GameCache::DeviceEffectLevel), level);
  }
  press(*View().BattleVoice);
  press(*View().OperationTab);
  EXPECT_FALSE(View().Music->Object().Active());
  View().SystemXsec->Slider->Set(0.8f);
  press(*View().Joys[1]);
  // Escape has to close the window; the choices are expected to stay without a button for saving.
  Keys::Press(Keys::Escape);
  RunSeconds(0.5);
  EXPECT_FALSE(SetUI::Instance);

  // The next start is acted out here: the file is opened again, then volumes and effect level are
  // set up from the preferences.
  Store::Open(file);
  AudioManager::InitSet();
  PrefsService::UseEffectLevel();
  EXPECT_EQ(GameCache::DeviceEffectLevel, EffectLevel::中级);
  Open();
  EXPECT_EQ(View().Music->Value->text, "32");
  // The sound was switched off above, which shows as a value of 0.
  EXPECT_EQ(View().Audio->Value->text, "0");
  EXPECT_TRUE(View().MusicOn->on);
  EXPECT_FALSE(View().AudioOn->on || View().BattleVoice->on);
  EXPECT_TRUE(View().EffectLevels[1]->on && View().Joys[1]->on);
  EXPECT_FLOAT_EQ(View().SystemXsec->Slider->value, 0.8f);
  // Sound and battle voice were both off until here, so the two checks below see a real change.
  press(*View().SystemReset);
  EXPECT_EQ(AudioManager::AudioVolume(), 1);
  EXPECT_EQ(PrefsService::GetBattleVoiceLevel(), 1);
}

// Dragged as far as it goes, and asked whether that stays.
TEST_F(SetUITest, ButtonsLieWhereThePlayerPutsThem) {
  const auto open = [this] {
    Press(&View().SystemCustom->Object());
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FightPanelSetUI::Instance); }));
    RunSeconds(0.3);
  };
  // Looks the block up in the current panel each time, since the test opens the panel twice. The
  // reference mustn't be kept after the panel closes.
  const auto block = [](const char* name) -> SceneObject& {
    return (*FightPanelSetUI::Instance->Window())[name]->Object();
  };
  // Presses a button of the panel, waits for the question that follows and confirms it. The pauses
  // give both windows time to come and go.
  const auto answer = [this](const char* button) {
    Press(&(*FightPanelSetUI::Instance->Window())[button]->Object());
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }));
    RunSeconds(0.6);
    Press(&TishiSelectUI::Instance->View->mOKBtn->Object());
    RunSeconds(0.6);
  };
  Window::MoveMouse(Vec2(0));  // not only fingers do
  Open();
  Press(&View().OperationTab->Object());
  EXPECT_TRUE(View().Joys[0]->Object().Active()) << "beside the mouse there may be a touch screen";
  open();
  // The map isn't moved, but its place is remembered too, because saving has to write the blocks
  // that stayed where they were.
  const Vec3 usual = block("JumpButton").Position(), map = block("MiniMap").Position();
  const Vec2 finger = Pointers::PixelOf(block("JumpButton"));
  Pointers::Down(0, finger);
  RunFrames(2);
  // A short move comes first, then one of 5000 pixels that leads far off the screen.
  Pointers::Move(0, finger + Vec2(-50, 60));
  RunFrames(2);
  Pointers::Move(0, finger + Vec2(5000, 0));
  RunFrames(2);
  Pointers::Up(0);
  RunFrames(2);
  const Vec3 chosen = block("JumpButton").Position();
  EXPECT_GT(chosen.x, usual.x);
  answer("Buttons/Save");
  EXPECT_FALSE(FightPanelSetUI::Instance);
  // Only x and y are kept, so the expected place has a z of 0.
  EXPECT_EQ(PrefsService::GetJumpButtonPos({}), Vec3(Vec2(chosen), 0));
  EXPECT_EQ(PrefsService::GetMiniMapPos({}), Vec3(Vec2(map), 0));
  open();
  EXPECT_EQ(block("JumpButton").Position(), chosen);
  // The panel stays open after this answer, and the button has to be back without opening it
  // again.
  answer("Buttons/Default");
  EXPECT_EQ(block("JumpButton").Position(), usual);
}

// Apart from SetUITest so that only the test that takes pictures has to draw.
class SetUIPictures : public SetUITest {
 protected:
  SetUIPictures() { drawing = true; }
};

TEST_F(SetUIPictures, All) {
  Open();
  Shoot("settings");
  Press(&View().OperationTab->Object());
  RunSeconds(0.3);
  Shoot("settings_touch");
  FightPanelSetUI::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FightPanelSetUI::Instance); }));
  RunSeconds(0.5);
  Shoot("settings_places");
  FightPanelSetUI::Instance->Close();
  SetUI::Instance->Close();
  // The mouse is moved before the window opens again, and the operation tab is then pictured a
  // second time.
  Window::MoveMouse(Vec2(0));
  Open();
  Press(&View().OperationTab->Object());
  RunSeconds(0.3);
  Shoot("settings_keys");
}

}  // namespace
