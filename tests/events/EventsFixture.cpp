/*
 * Prepares a player and the event feed for each test, and takes pictures of the event windows tab
 * by tab. Setting up goes from the client through tables and player to the feed; the Show
 * functions then open a window, let Finish wait and draw, and destroy the window when its tabs are
 * done.
 */
#include "tests/events/EventsFixture.h"

#include "core/LiveForEver.h"
#include "core/SystemTime.h"
#include "data/ActivityRows.h"
#include "events/ActivityCurrencyUI.h"
#include "events/newyear/NewYearActsUI.h"
#include "host/EventFeed.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/MenuViews.h"
#include "ui/Tabs.h"

void EventsTest::SetUp() {
  ClientTest::SetUp();
  LoadTables();
  constexpr int64_t TwoDays = 2 * 24 * 3600;
  const int64_t now = SystemTime::syncTimeSecond();
  GameCache::GameUserInfo = ::Own<Role>::Make();
  Me().roleId = 1001;
  Me().createtime = static_cast<int>(now - TwoDays);
  Me().roleInfo = ::Own<RoleInfo>::Make();
  Me().roleInfo->name = "墨海里的小章鱼";
  Me().roleInfo->level = 20;
  Me().roleInfo->step = 3;
  Me().roleInfo->sex = 1;
  Me().roleSocial = ::Own<RoleSocial>::Make();
  Me().roleSocial->copper = 12800;
  Me().roleSocial->diamond = 360;
  DataChaneg::DoDataChaneg(host::EventFeed(now, now));
}

void EventsTest::Own(int item, int count) {
  // Each call adds an entry, so a second call for the same item doesn't raise the first one's
  // count.
  RoleItem& owned = Me().roleItemList.emplace_back();
  owned.itemId = item, owned.num = count;
}

void EventsTest::Record(int event, const char* canDraw, const char* hasDraw, const char* other) {
  Me().CommonActivityDataList[event].RefreshData(event, std::string(canDraw), std::string(hasDraw), std::string(other));
}

void EventWindows::SetUp() {
  EventsTest::SetUp();
  LiveForEver::Make();
}

void EventWindows::Finish(const std::string& picture) {
  // A timeout ends this function without a picture, but the caller goes on.
  ASSERT_TRUE(RunUntil([] { return AssetBundleLoaderMgr::Instance->Idle(); }));
  RunSeconds(1.2);
  Shoot(picture);
}

void EventWindows::ShowPanels(const std::string& picture) {
  for (const int kind : {ActivityCurrencyUI::General, 10, 15, 22}) {
    const std::string name = Format("{}{}", picture, kind);
    ActivityCurrencyUI::Show(kind);
    Finish(name + "_0");
    const Ref<ActivityCurrencyUI> window = ActivityCurrencyUI::Instance;
    ASSERT_TRUE(window);
    Tabs& tabs = *window->View->mPanels->mTabs;
    const int count = static_cast<int>(tabs.Object().ChildCount());
    EXPECT_GT(count, 1);
    // The first tab is already open and drawn as _0, so a window with 3 tabs gives _0, _1 and _2.
    for (int tab = 1; tab < count; ++tab) {
      tabs.Choose(tab);
      Finish(Format("{}_{}", name, tab));
    }
    // Removed at once, so the next kind opens a new window.
    window->Object().DestroyNow();
  }
  for (const auto& line : TakeLog()) ADD_FAILURE() << line;
}

void EventWindows::ShowNewYear(const std::string& picture) {
  NewYearActsUI::Show();
  Finish(picture);
  ASSERT_TRUE(NewYearActsUI::Instance);
  SceneObject& window = NewYearActsUI::Instance->Object();
  const Tabs& menu = *NewYearActsUI::Instance->View->MenuContent;
  const int count = static_cast<int>(menu.Object().ChildCount());
  EXPECT_EQ(count, 6);
  for (int part = 0; part < count; ++part) {
    menu.Tab(part)->mMenuBtn->Click();
    Finish(Format("{}_{}", picture, part));
    // The part opened by the click is the window's last child; it goes before the next one opens.
    window.Child(window.ChildCount() - 1)->DestroyNow();
  }
  window.DestroyNow();
  for (const auto& line : TakeLog()) ADD_FAILURE() << line;
}
