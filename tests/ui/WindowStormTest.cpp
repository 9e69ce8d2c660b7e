/*
 * Opens, closes and destroys windows in a random order and then checks that none of them, no entry
 * in the list of windows and no bundle but one is left. A table of small actions is drawn from,
 * with frames run in between, so that an action can meet windows which are still loading. After
 * the storm the loads have to end before anything is cleared and counted.
 */
#include "data/GameCache.h"
#include "engine/assets/files.h"
#include "engine/base/random.h"
#include "tests/Fixture.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/CountdownUI.h"
#include "ui/Msg.h"
#include "ui/RefreshUI.h"
#include "ui/TempUI.h"
#include "ui/TipUI.h"
#include "ui/TishiExitUI.h"
#include "ui/TishiSelectUI.h"

namespace {

// Each number makes a class of its own with its own singleton, so these screens don't share an
// instance.
template <int Number>
class Screen : public UISingleton<Screen<Number>> {
 public:
  Screen() { this->UIType = UITypes::界面; }
};

// Windows that open and close at random, with bundles that are missing, and a scene change now and then: nothing stays.
TEST_F(ClientTest, ThousandsOfWindowsLeaveNothingBehind) {
  MakeInterface();
  // A fixed seed gives the same order of actions on each run, so a failure can be repeated.
  Random::Seed(7);
  using Action = void (*)();
  const Action actions[] = {
      [] { TishiSelectUI::Show("问题", {}, {}); },
      [] { TishiSelectUI::ShowOK("通知"); },
      [] { TishiExitUI::Show("退出？", {}); },
      [] { TempUI::Show(); },
      [] { TipUI::Show("提示"); },
      [] { Msg::ShowMsgErr("错误"); },
      [] { RefreshUI::Show(); },
      [] { RefreshUI::UIHide(); },
      [] { CountdownUI::Show([] {}); },
      [] { Screen<1>::Open("tempui"); },
      [] { Screen<2>::Open("countdownui", {}, {.once = true}); },
      [] { Screen<3>::Open("missing", {}, {.once = true}); },
      [] {
        if (!UILogic::UIWindows.empty()) UILogic::UIWindows[0]->Window()->Show();
      },
      [] {
        if (TishiSelectUI::Instance) TishiSelectUI::Instance->AnimationClose();
      },
      [] {
        // The upper end of Range isn't drawn, so the size itself serves as the limit.
        const auto& windows = GameCache::UIParent->Children();
        if (!windows.empty())
          windows[static_cast<size_t>(Random::Range(0, static_cast<int>(windows.size())))]->Destroy();
      },
      [] {
        // One action in 16 and of those one in 50: about six times in 5000 steps.
        if (Random::Range(0, 50) == 0) GameCache::UIParent->DestroyChildren();
      },
  };
  for (int i = 0; i < 5000; ++i) {
    actions[Random::Range(0, static_cast<int>(std::size(actions)))]();
    // A frame follows just every second action, so that pairs of them fall into the same frame.
    if (i % 2) RunFrames();
  }
  // A load that ended after the children are destroyed could still bring up a window.
  ASSERT_TRUE(RunUntil([] { return AssetBundleLoaderMgr::Instance->Idle(); }));
  GameCache::UIParent->DestroyChildren();
  RunFrames(3);
  EXPECT_EQ(GameCache::UIParent->ChildCount(), 0u);
  EXPECT_TRUE(UILogic::UIWindows.empty());
  if (RefreshUI::Instance) RefreshUI::Instance->Close();
  RunFrames(2);
  EXPECT_EQ(AssetBundleLoaderMgr::Instance->OpenBundles(), 1u) << "only the shared atlas stays";
  for (const std::string& line : TakeLog()) EXPECT_THAT(line, testing::HasSubstr("missing"));
}

}  // namespace
