// Bag, profile, titles, chips and badge: filled from the player's records, and looked at.
#include "character/badge/TrinketOpenUI.h"
#include "character/badge/TrinketUI.h"
#include "character/bag/BagUI3.h"
#include "character/bag/CoinPropertyUI.h"
#include "character/bag/EquipExchangeUI.h"
#include "character/bag/GiftOpenUI.h"
#include "character/bag/ItemInfoUI.h"
#include "character/bag/RecastUI.h"
#include "character/chips/RuneInfoUI.h"
#include "character/chips/RuneLuckdrowUI.h"
#include "character/chips/RunePageSelUI.h"
#include "character/chips/RuneSureUI.h"
#include "character/profile/ChangeNameUI.h"
#include "character/profile/InnateUI.h"
#include "character/profile/PersonUI.h"
#include "character/profile/TitleListUI.h"
#include "character/profile/UpgradeUI.h"
#include "core/LiveForEver.h"
#include "core/SystemTime.h"
#include "core/TimeAction.h"
#include "data/ActivityRows.h"
#include "data/CharacterService.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/Property.h"
#include "tests/Fixture.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/ItemDetails.h"
#include "ui/Msg.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/Tabs.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIWarpContent.h"

namespace {

// Fills a player's record by hand, opens the windows that show it, takes pictures and reads labels
// and buttons. SetUp puts one player with clothes, titles, chips and a month card into GameCache,
// and the tests share that record as their starting point; some change it in place before they
// open a window. Finish waits for loading to settle before a picture is taken, so most checks
// follow it. ImprovementsCountInFights and BadgeRewards open no window and compare computed
// numbers only.
class Belongings : public ClientTest {
 protected:
  Belongings() { drawing = true; }
  void SetUp() override {
    ClientTest::SetUp();
    LiveForEver::Make();
    LoadTables();
    GameCache::ControllerAssetBundle = Bundle::Open(Files::Shipped() + "/Controllers/OverrideController.rs");
    // Later expectations rest on these fields: two titles held, chips in the first two slots with
    // the third one open but empty, and a month card at level 3.
    GameCache::GameUserInfo = Role::FromLogin(*Json::Parse(R"({"roleId":7,"info":{"name":"最长的名字七个","sex":1,
      "level":12,"step":3,"color":1,"Equipids":"101,10001;102,20014;103,30008;104,40008;105,50003",
      "titleinfo":"112001,112003","title":"112003"},
      "social":{"copper":12345,"diamond":678,"monthCard":"0,3,30"},"treward":"1001f",
      "runepages":[{"ID":7,"Page":1,"PageName":"芯片页1","Lock":1,
        "RunePageRuneInfoList":[{"Type":1,"Loc":1,"Order":1,"Open":1,"RuneID":130113},
          {"Type":2,"Loc":2,"Order":2,"Open":1,"RuneID":130121},{"Type":3,"Loc":3,"Order":3,"Open":1,"RuneID":0}],
        "RunePageRuneItemList":[{"RuneID":130131,"Num":2},{"RuneID":130132,"Num":1},{"RuneID":130142,"Num":12}]}]})"));
    const int64_t now = SystemTime::syncTimeSecond();
    constexpr int Day = 86400;
    // The expiry is in seconds from now. Zero stays zero and means for ever, while a negative one
    // gives a time already past, so -Day ran out yesterday.
    const auto own = [&](int item, int num, int worn = 0, int64_t expiry = 0) {
      GameCache::GameUserInfo->roleItemList.push_back(
          {.itemId = item, .num = num, .wear = worn, .expiretime = expiry ? now + expiry : 0});
    };
    // The worn weapon goes in second, so the bag can't show it first merely by keeping the order
    // of the record.
    own(10002, 1), own(10001, 1, 1), own(10005, 1, 0, 3 * Day + 60), own(12004, 1, 0, 3 * 3600), own(16003, 1, 0, -Day);
    own(20014, 1, 1), own(20002, 1), own(20012, 1, 0, -Day), own(30008, 1, 1), own(60004, 1);
    // The last row has a count of zero: there is a record, but he owns none of it.
    own(70041, 2), own(120001, 3), own(110001, 120), own(70002, 0);
    // The span is so wide that the activity is running on whatever day the tests are run.
    GameCache::actTimes.Add(
        {.ID = 2, .Type = 2, .Num = 1, .StartTime = "2020-01-01 00:00:00", .EndTime = "2099-01-01 00:00:00"});
  }
  // The assertion leaves only this function: if loading doesn't settle in time there is no
  // picture, the failure is noted and the calling test goes on.
  void Finish(const char* picture) {
    ASSERT_TRUE(RunUntil([] { return AssetBundleLoaderMgr::Instance->Idle(); }));
    RunSeconds(0.9);
    Shoot(picture);
  }
  // Keeps the order in which the cells are found, so a comparison checks sorting as well as
  // content.
  static std::vector<std::string> Names(const Ref<UIWarpContent>& list) {
    std::vector<std::string> names;
    for (const Ref<ShowItemBaseMono>& cell : list->Object().AllBelow<ShowItemBaseMono>(false))
      names.push_back(cell->mItemName->text);
    return names;
  }
};

TEST_F(Belongings, TheBagListsKindsAndSaysWhatCanBeDone) {
  // A count and not a flag, so that a callback called twice would fail the test too.
  int closed = 0;
  BagUI3::Show([&] { ++closed; });
  Finish("bag_weapons");
  const BagUI3Mono& view = *BagUI3::Instance->View;
  // Finds the cell by the item's name in the table. False means that the list doesn't show the
  // item, which is why callers assert it.
  const auto press = [&](int item) {
    for (const Ref<ShowItemBaseMono>& cell : view.mList->Object().AllBelow<ShowItemBaseMono>(false))
      if (cell->mItemName->text == Item::GetItemByID(item)->Name) return Press(cell->Object());
    return false;
  };
  // Joins the names of all shown buttons in a fixed order. Comparing with "worn " therefore also
  // proves that the other four are hidden.
  const auto buttons = [&] {
    std::string shown;
    for (const auto& [name, button] : {std::pair("worn ", view.ButtomRightInfoyzb),
                                       {"equip ", view.ButtomRightInfoEquip},
                                       {"renew ", view.ButtomRightInfoBuy},
                                       {"open ", view.ButtomRightInfoOpen},
                                       {"use ", view.ButtomRightInfoOtherUse}})
      if (button->IsShow()) shown += name;
    return shown;
  };
  // In the order of the record's numbers: 10001 is worn, 10002 has no end, 10005 has three days
  // left, 12004 three hours, and 16003 is already over but still listed.
  EXPECT_EQ(Names(view.mList), (std::vector<std::string>{"水花机枪", "浪花机枪", "彩虹机枪", "巨浪滚刷", "金龙毛笔"}))
      << "worn, for ever, then what lasts longest";
  EXPECT_EQ(buttons(), "worn ");
  ASSERT_TRUE(press(16003));
  EXPECT_EQ(buttons(), "renew ");
  ASSERT_TRUE(press(10005));
  EXPECT_EQ(buttons(), "equip ");
  Finish("bag_choice");
  // Even an empty list of changes resets the choice: 10005 was chosen just before, and now the
  // worn weapon is again.
  GameDelegateMgr::CallItemChange(std::vector<RoleItem>{});
  EXPECT_EQ(view.mName->text, "水花机枪") << "the first, after each change";
  view.mMenuType->Choose(1);
  Finish("bag_hats");
  // He has nothing of this kind, so the hint has to appear.
  view.mMenuType2->Choose(4);
  EXPECT_TRUE(view.ButtomRightTiShi->Active());
  Finish("bag_empty");
  view.mMenuType->Choose(2);
  Finish("bag_suits");
  view.mMenuType->Choose(3);
  EXPECT_EQ(Names(view.mList), (std::vector<std::string>{"新人礼包", "经验卡（5场）", "普通重铸石"}));
  EXPECT_EQ(buttons(), "open ");
  Finish("bag_props");
  BagUI3::Instance->CloseBag();
  RunSeconds(1);
  EXPECT_EQ(closed, 1);
  // The item comes first, then its skills. 3002 belongs to the first place and 2003 to the second,
  // which is the one read below as mSkills[1].
  GameCache::GameUserInfo->roleConfig.Set("recast", "10005,3002,2003");
  RecastUI::Show(10005);
  Finish("recast");
  EXPECT_EQ(RecastUI::Instance->View->mSkills[1]->mItemName->text, Trim(GameCache::BaseSkills[2003].Name));
  // Without stones a message must come up, and the window that asks for a choice must not.
  RecastUI::Instance->GuiderRecast();
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(Msg::Instance); })) << "he has no stones for it";
  EXPECT_FALSE(TishiSelectUI::Instance);
}

TEST_F(Belongings, OneOfSeveralThings) {
  int taken = 0;
  EquipExchangeUI::Show(2, {20002, 20005, 20012, 30008, -1}, [&](int item) { taken = item; });
  Finish("choose");
  const EquipExchangeMono& view = *EquipExchangeUI::Instance->View;
  // Five numbers were given but -1 gets no cell, so four remain, and indices 2 and 3 are 20012 and
  // 30008.
  const auto cells = view.content->Object().AllBelow<ShowItemBaseMono>(false);
  ASSERT_EQ(cells.size(), 4u);
  Press(cells[2]->Object());
  // This second press must not move the choice. He owns 30008 for good, so the button below still
  // hands over 20012.
  Press(cells[3]->Object());
  Finish("choose_owned");
  Press(view.mExchangeBtn->Object());
  EXPECT_EQ(taken, 20012) << "whose time was over; the jacket is his already";
  ItemInfoUI::Show(30008, 2);
  Finish("card");
  ItemInfoUI::Instance->Close();
  CoinPropertyUI::Show(1, 12345);
  Finish("coins");
}

TEST_F(Belongings, Profile) {
  PersonUI::Show(7);
  Finish("profile");
  PersonUI::Instance->Close();
  ChangeNameUI::Show();
  Finish("rename");
  ChangeNameUI::Instance->Close();
  TitleListUI::Show();
  Finish("titles");
  // The record holds two titles, 112001 and 112003. The total counts only what his sex can get.
  EXPECT_EQ(TitleListUI::Instance->View->mTitleFillText->text, "2/7") << "those of women are none of his";
}

TEST_F(Belongings, ANewLevelOpensMaps) {
  // A reference into the record, so each assignment below is what the next Announce sees.
  int& level = GameCache::GameUserInfo->roleInfo->level;
  level = 8;
  UpgradeUI::Announce();
  // Between the two calls he rises from 8 to 12. Two maps open on that way, and they are shown as
  // one page after the other, each closed by its own press.
  level = 12;
  UpgradeUI::Announce();
  Finish("upgrade");
  ASSERT_TRUE(UpgradeUI::Instance);
  const Ref<UpgradeUIMono> page = UpgradeUI::Instance->View;
  EXPECT_EQ(page->Name->text, "空中花园");
  Press(page->Sure->Object());
  RunSeconds(1);
  EXPECT_EQ(page->Name->text, "灯塔湾");
  Press(page->Sure->Object());
  RunFrames(2);
  // The level hasn't changed since the last call, so nothing may open. The thirty frames give a
  // wrongly opened window time to show up.
  UpgradeUI::Announce();
  RunFrames(30);
  EXPECT_FALSE(UpgradeUI::Instance) << "told once";
}

TEST_F(Belongings, Talents) {
  // Pairs of talent and level: the first talent is at 3, the fourth at 10.
  GameCache::GameUserInfo->roleConfig.Set("innate", "1,3;4,10");
  GameCache::GameUserInfo->roleSocial->InnatePoint = 12;
  InnateUI::Show();
  Finish("talents");
  const InnateUIMono& view = *InnateUI::Instance->View;
  // Rows are the children of Content, and each holds its own talents. Row 1, place 0 is the fourth
  // talent, the one at level 10.
  const auto talent = [&](size_t row, size_t place) {
    return view.Content->Child(row)->Get<InnateRowMono>()->Items[place];
  };
  // Two percent a level: 6 at level 3, and 8 at the next.
  EXPECT_EQ(view.CurLevel->text + view.NextLevel->text, "+（6）%+（8）%");
  // At level 10 there is nothing further to reach, so dashes stand in place of the next value.
  Press(talent(1, 0)->Object());
  EXPECT_EQ(view.NextLevel->text + view.UpGradeText->text, "+（--）%提 升");
  Press(talent(2, 0)->Object());
  EXPECT_EQ(view.Level->text + view.NextLevel->text + view.UpGradeText->text, "LV  0+（0.5）%未解锁")
      << "opens at a higher level than his";
  Finish("talents_closed");
}

// What the room tells about a seat makes its fighter better by the promised numbers.
TEST_F(Belongings, ImprovementsCountInFights) {
  // Puts the extra fields into a room message with a single seat, reads it as the room would and
  // sets up a fighter from that seat. The extra text has to begin with a comma, because it follows
  // the last field. Braces are doubled where Format must leave them alone.
  const auto fighter = [](const char* more) {
    const std::string seat =
        Format(R"({{"tp":0,"users":[{{"gid":7,"loc":1,"info":"小墨,12,1,0,0,0,0","equipIds":"101,10001"{}}}]}})", more);
    // Each call uses the same seat, so without this something of the case before might remain.
    GameCache::RoomInfo->Clean();
    GameCache::RoomInfo->UpdateInfo(*Json::Parse(seat));
    Property property;
    property.Init(*GameCache::RoomInfo->GetRoomUser(7, RoomInfo::InLobby));
    return property;
  };
  // Each factor is relative to the same seat without extras. Levels add up: ten levels of talent 1
  // at 2 percent give 1.2, three of talent 6 at half a percent give 1.015, and ten of talent 5
  // shorten the wait to 0.9.
  const struct {
    const char* seat;
    float (*value)(const Property&);
    float factor;
  } cases[] = {
      {R"(,"runeTp":"13")", [](const Property& of) { return of.MoveSpeed(false, OwnInk); }, 1.08f},
      {R"(,"runeTp":"13,13")", [](const Property& of) { return of.MoveSpeed(true, NoInk); }, 1.16f},
      {R"(,"innate":"1,10;6,3")", [](const Property& of) { return of.getInkValueMax(); }, 1.2f},
      {R"(,"innate":"1,10;6,3")", [](const Property& of) { return of.GetMainAttackPre(); }, 1.015f},
      {R"(,"innate":"5,10")", [](const Property& of) { return of.getReliveTime(); }, 0.9f},
  };
  const Property plain = fighter("");
  // The tolerance is a thousandth of the plain value, fine enough to tell adding from multiplying:
  // two chips of 8 percent must give 1.16, while 1.08 times 1.08 would be 1.1664 and fail.
  for (const auto& [seat, value, factor] : cases)
    EXPECT_NEAR(value(fighter(seat)), value(plain) * factor, 1e-3 * value(plain)) << seat;
}

TEST_F(Belongings, Chips) {
  RuneInfoUI::Show();
  Finish("chips");
  const RuneInfoUIMono& view = *RuneInfoUI::Instance->View;
  // One line for each of the two chips put in; the empty third slot adds none.
  EXPECT_EQ(view.AllPro_Content->text,
            "移动速度:　<color=#2f9e44>+8%</color>\n回墨效率:　<color=#2f9e44>+5%</color>\n");
  Press(view.mTypes[0]->Child(0));
  Finish("chips_one");
  EXPECT_TRUE(view.Info1->Active());
  Press(view.Info1_ChangeBtn->Object());
  // The chips left in the bag are 130131, 130132 and 130142, and none of them fits the first slot.
  EXPECT_TRUE(view.Info2_NotRune->IsShow()) << "none of this type is left";
  // The empty slot, for which the bag does have chips.
  Press(view.mTypes[2]->Child(0));
  Finish("chips_bag");
  // The windows from here on get empty callbacks, as only their look matters.
  RunePageSelUI::Show(1, 1, {});
  Finish("chips_pages");
  RunePageSelUI::Instance->Close();
  ModRunePageNameUI::Show(1, "芯片页1", [](const std::string&) {});
  Finish("chips_name");
  ModRunePageNameUI::Instance->Close();
  RuneSureUI::Show(RuneSureUI::Sell, {.ItemID = 130132}, {}, [] {});
  Finish("chips_sure");
  RuneSureUI::Instance->Close();
  SaleBagItemUI::Show({.itemId = 130142, .num = 12}, [] {});
  Finish("chips_sale");
  SaleBagItemUI::Instance->Close();
  RuneLuckdrowUI::Show();
  Finish("chips_machine");
}

TEST_F(Belongings, Badge) {
  TrinketUI::Show();
  Finish("badge");
  TrinketUI::Instance->View->mMenus->Choose(1);
  Finish("badge_tasks");
  TrinketUI::Instance->Close();
  RoleSocial& social = *GameCache::GameUserInfo->roleSocial;
  social.SetMonthCard("0,4,0");
  // The second change must not overwrite the remembered card. LastMonthCard stays at level 3 until
  // the player has closed the announcement, and only then catches up with 4.
  social.SetMonthCard("0,4,20");
  EXPECT_EQ(social.LastMonthCard->vipLevel, 3) << "still to be announced";
  TrinketLevelUpUI::Show();
  Finish("badge_level");
  Press(TrinketLevelUpUI::Instance->View->mBackBtn->Object());
  EXPECT_EQ(social.LastMonthCard->vipLevel, 4);
  TrinketOpenUI::Show();
  Finish("badge_offer");
}

// Which rewards wait, by what was reached, bought and claimed.
TEST_F(Belongings, BadgeRewards) {
  struct Case {
    const char* card;
    const char* claimed;
    int next;  // the row, negative: its premium reward
    size_t free, premium;
  };
  // At level 3 rows 1001 and 1003 have a free reward and all three rows a premium one. Premium
  // rewards are counted even if the card wasn't bought, but Next offers them only if it was, and
  // then row by row: -1001 comes before the free one of 1003. "11001f" must not pass for "1001f",
  // so two free ones still wait there.
  const Case cases[] = {
      {"0,0,0", "", 0, 0, 0},          {"0,3,0", "", 1001, 2, 3},
      {"0,3,0", "1001f", 1003, 1, 3},  {"0,3,0", "11001f,1001v", 1001, 2, 2},
      {"1,3,0", "1001f", -1001, 1, 3}, {"1,2,0", "1001f,1001v,1002v", 0, 0, 0},
  };
  for (const auto& [card, claimed, next, free, premium] : cases) {
    GameCache::GameUserInfo->roleSocial->SetMonthCard(card);
    GameCache::GameUserInfo->treward = claimed;
    const BadgeState badge = BadgeState::Now();
    const auto first = badge.Next();
    // Folds the answer into one number: zero for nothing, the row for a free reward, its negative
    // for a premium one.
    EXPECT_EQ(first ? first->free ? first->row->id : -first->row->id : 0, next) << card << " " << claimed;
    EXPECT_EQ(badge.Unclaimed(true, false).size(), free) << card << " " << claimed;
    EXPECT_EQ(badge.Unclaimed(false, true).size(), premium) << card << " " << claimed;
  }
}

}  // namespace
