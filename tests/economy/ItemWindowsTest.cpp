/*
 * Opens the item windows on real game tables, keeps a picture of each, and checks what they show.
 * SetUp loads the tables and puts an empty player in GameCache, and only then can First look up an
 * item of a kind. Each test shows a window, lets Finish wait for its assets and shoot it, then
 * reads the window through its static Instance and presses or closes it.
 */
#include "core/LiveForEver.h"
#include "core/SystemTime.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "economy/GetItemUI.h"
#include "economy/ItemPropertyUI.h"
#include "engine/ui/widgets.h"
#include "tests/Fixture.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/ShowItemBaseMono.h"

namespace {

// With the game's own tables.
class ItemWindows : public ClientTest {
 protected:
  ItemWindows() { drawing = true; }
  void SetUp() override {
    ClientTest::SetUp();
    LiveForEver::Make();
    LoadTables();
    GameCache::GameUserInfo = Own<Role>::Make();
    GameCache::GameUserInfo->roleInfo = Own<RoleInfo>::Make();
  }
  // Gives the first match in table order, or 0 when the table holds no item of that kind.
  static int First(TbItemSubType1 kind) {
    for (const Item& item : GameCache::Items)
      if (item.Subtype1 == static_cast<int>(kind)) return item.ID;
    return 0;
  }
  void Finish(const char* picture) {
    // A timeout leaves only this helper, without a picture, and the test goes on. So the callers
    // still check Instance before they use it.
    ASSERT_TRUE(RunUntil([] { return AssetBundleLoaderMgr::Instance->Idle(); }));
    RunSeconds(0.8);
    Shoot(picture);
  }
};

TEST_F(ItemWindows, WhatAPlayerGot) {
  int closed = 0;
  RoleItem unknown;
  unknown.itemId = -5;
  // An id the tables don't know must cost exactly one line in the log.
  GetItemUI::Show(std::vector{unknown});
  EXPECT_EQ(TakeLog().size(), 1u);
  std::vector<RoleItem> items;
  const auto add = [&](int id, int num, int64_t expiry = 0) {
    RoleItem& item = items.emplace_back();
    item.itemId = id, item.num = num, item.expiretime = expiry;
  };
  // 36 hours are a day and a half, and the window rounds up to "2d": two characters, so two
  // children under mItemTime.
  add(First(TbItemSubType1::武器), 1, SystemTime::syncTimeSecond() + 36 * 3600);
  add(First(TbItemSubType1::头饰), 1);
  add(1, 500);
  add(First(TbItemSubType1::经验卡), 3);
  GetItemUI::Show(items, [&] { ++closed; });
  Finish("got");
  const Ref<GetItemUI> window = GetItemUI::Instance;
  ASSERT_TRUE(window);
  EXPECT_EQ(window->View->mContent->ChildCount(), 4u);
  EXPECT_EQ(window->View->mContent->Child(0)->Get<ShowItemBaseMono>()->mItemTime->childCount(), 2u) << "2d";
  // The callback given to Show has to run once, by this press.
  EXPECT_TRUE(Press(window->View->mSureBtn->Object()));
  EXPECT_EQ(closed, 1);
}

TEST_F(ItemWindows, WhatAnItemIs) {
  ItemPropertyUI::Show(1);
  RunSeconds(0.2);
  EXPECT_FALSE(ItemPropertyUI::Instance) << "money tells nothing";
  const std::pair<TbItemSubType1, const char*> kinds[] = {{TbItemSubType1::武器, "item_weapon"},
                                                          {TbItemSubType1::套装, "item_suit"},
                                                          {TbItemSubType1::头饰, "item_hat"},
                                                          {TbItemSubType1::经验卡, "item_card"}};
  for (const auto& [kind, picture] : kinds) {
    ItemPropertyUI::Show(First(kind));
    Finish(picture);
    ASSERT_TRUE(ItemPropertyUI::Instance);
    ItemPropertyUI::Instance->Close();
  }
}

}  // namespace
