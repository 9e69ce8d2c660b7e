#include "tests/events/EventsFixture.h"

#include "core/SystemTime.h"
#include "data/ActivityRows.h"
#include "events/ActivityCurrencyUI.h"
#include "host/EventFeed.h"
#include "startup/LiveForEver.h"
#include "ui/AssetBundleLoaderMgr.h"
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
  ASSERT_TRUE(RunUntil([] { return AssetBundleLoaderMgr::Instance->Idle(); }));
  RunSeconds(1.2);
  Shoot(picture);
}

void EventWindows::ShowPanels(int event, const std::string& picture) {
  ActivityCurrencyUI::Show(event);
  Finish(picture + "_0");
  const Ref<ActivityCurrencyUI> window = ActivityCurrencyUI::Instance;
  ASSERT_TRUE(window);
  Tabs& tabs = *window->View->mPanels->mTabs;
  const int count = static_cast<int>(tabs.Object().ChildCount());
  EXPECT_GT(count, 5);
  for (int tab = 1; tab < count; ++tab) {
    tabs.Choose(tab);
    Finish(Format("{}_{}", picture, tab));
  }
  for (const auto& line : TakeLog()) ADD_FAILURE() << line;
}
