// What the servers sell, draw and hold in the New Year, asked as the windows ask.
#include "character/bag/WeaponsUI.h"
#include "core/EventHandlerManager.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "economy/GetItemUI.h"
#include "economy/draw/LuckyDrawUI.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "net/ZOBRSDKManager.h"
#include "tests/net/GuestTest.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/ItemFacts.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/TishiSelectUI.h"

namespace {

// A refused request comes back as a null Json, so IsNull is the test for a refusal. Changes to
// what the player owns may arrive after the reply, so the tests poll the counts with RunUntil and
// don't read them straight after Ask.
class ServicesTest : public GuestTest {
 protected:
  static Role& Me() { return *GameCache::GameUserInfo; }
  static int Has(int item) { return ItemFacts::Owned(item); }
  // Null when there is none, or the servers refuse.
  Json NewYear(int tp, const Json& request) {
    return Ask([&](OnReply then) { ServerAPI::NewYearActivityOP(tp, request, std::move(then)); });
  }
  // Compares with the count taken before the call, so only the growth matters: with 100 diamonds
  // and a pack of 1410 it waits for 1510. When the ASSERT fails it leaves this helper, not the
  // test that called it.
  void Recharge(const char* pack, int diamonds) {
    const int before = Has(2);
    ZOBRSDKManager::Instance->Recharge(pack);
    ASSERT_TRUE(RunUntil([&] { return Has(2) == before + diamonds; }));
  }
};

constexpr int Diamonds = 2, Hammer = 70002;

TEST_F(ServicesTest, ShopsAndDraws) {
  host.Rule("1:0", "level:20");
  ASSERT_TRUE(Play());
  Recharge("kelo_gold_68", 1410);

  // A weapon for a week costs 170, and a second week makes it two.
  const auto buy = [](OnReply then) { ServerAPI::ShopOp(2, 0, 101, 0, 1, 7, 0, std::move(then)); };
  const int before = Has(Diamonds);
  EXPECT_FALSE(Ask(buy).IsNull());
  // Both have to be there before the test goes on, since the next line reads the expiry through
  // what FindItem returns.
  EXPECT_TRUE(RunUntil([&] { return Has(Diamonds) == before - 170 && Me().FindItem(10005); }));
  const int64_t until = Me().FindItem(10005)->expiretime;
  EXPECT_FALSE(Ask(buy).IsNull());
  // The week is added to the old end, not to the present time: 7 * 24 * 3600 = 604800 seconds
  // later than before.
  EXPECT_TRUE(RunUntil([&] { return Me().FindItem(10005)->expiretime == until + 7 * 24 * 3600; }));

  // Its price stands on the card; it is gone once it was bought often enough.
  const std::string goods =
      Ask([](OnReply then) { ServerAPI::ShopOp(5, 0, 0, 0, 0, 0, 0, std::move(then)); })["goods"].String();
  EXPECT_EQ(Split(goods, ",").size(), 4u) << goods;

  // More hammers than he has are refused, and cost none.
  const int hammers = Has(Hammer);
  // The count is captured by value because the inner lambda is run after draw has returned; a
  // reference to it would dangle.
  const auto draw = [](int count) {
    return [count](OnReply then) { ServerAPI::GiftOPDraw(4, Hammer, count, std::move(then)); };
  };
  EXPECT_TRUE(Ask(draw(10)).IsNull());
  const std::string prize = Ask(draw(1))["it"].String();
  EXPECT_GE(Split(prize, ",").size(), 3u) << prize;
  // A floor for both draws together: with 12 hammers at first, 11 pass, while a charge for the
  // refused ten would leave far fewer.
  EXPECT_TRUE(RunUntil([&] { return Has(Hammer) >= hammers - 1; }));

  // A guild's goods cost what its members did for it.
  const auto send = [](const char* command, Json request) {
    // Captures by copy, as the closure outlives the call to send and its parameters.
    return [=](OnReply then) { FightLinkUtil::Send(command, request, std::move(then)); };
  };
  const Json ofGuild = Ask(send("SearchGuildShopItem", Json::Of({})));
  // Must hold before the next line, which takes the number of the first entry out of the list.
  ASSERT_GT(ofGuild["arr"].Size(), 5u);
  // Nothing in this test has been done for a guild, so the purchase has to be refused.
  EXPECT_TRUE(Ask(send("BuyGuildShopItem", Json::Of({{"siid", ofGuild["arr"][0]["sp"]["ID"]}}))).IsNull());

  const int diamonds = Has(Diamonds);
  EXPECT_FALSE(Ask(send("BuyGold", Json::Of({{"gsid", 1}}))).IsNull());
  // Measured from a fresh count, because the purchases above have spent diamonds. In spite of the
  // command's name it is item 2 that grows.
  EXPECT_TRUE(RunUntil([&] { return Has(Diamonds) == diamonds + 120; })) << "twice as much the first time";

  // Slots for chips open with their levels; who asks for an open one pays nothing.
  const int gold = Has(1);
  EXPECT_EQ(Me().CharacterRunePageList[0].RunePageRuneInfoList.size(), 20u);
  EXPECT_FALSE(Ask(send("UserGoldOpenRune", Json::Of({{"type", 1}, {"loc", 5}, {"crpid", 1}}))).IsNull());
  EXPECT_EQ(Has(1), gold);

  // The board has its numbers from the first login on. Five balls bring five different ones.
  EXPECT_EQ(Split(Me().roleInfo->bingo, ";").size(), 25u);
  const std::string numbers =
      Ask([](OnReply then) { ServerAPI::GiftOPDraw(5, 0, 5, std::move(then)); })["num"].String();
  // The set drops duplicates, so five balls with one number drawn twice would give a size of 4.
  const auto drawn = Split(numbers, ";");
  EXPECT_EQ(std::set(drawn.begin(), drawn.end()).size(), 5u) << numbers;
}

TEST_F(ServicesTest, TheRangeLendsWhatTheShopHas) {
  ASSERT_TRUE(Play());
  int taken = 0;
  EventHandlerManager::OnWeaponChange.Add(scope, [&](int weapon) { taken = weapon; });
  WeaponsUI::Show();
  // Looks the cells up anew at each call and gives an empty list while there is no window, so it
  // can be polled from the moment Show is called.
  const auto cells = [] {
    return WeaponsUI::Instance ? WeaponsUI::Instance->Object().AllBelow<ShowItemBaseMono>(false)
                               : std::vector<Ref<ShowItemBaseMono>>();
  };
  // More than five cells also makes the indices 0 and 3 used below valid.
  ASSERT_TRUE(RunUntil([&] { return cells().size() > 5; }));
  UIWrapper& window = *WeaponsUI::Instance->Window();
  const Ref<UIWrapper> time = window["TopCenter/Neirong/time"];
  Press(cells()[0]->Object());
  EXPECT_TRUE(RunUntil([&] { return time->IsShow(); })) << "his first weapon";
  Press(cells()[3]->Object());
  EXPECT_TRUE(RunUntil([&] { return !time->IsShow(); }));
  Press(window["TopCenter/Neirong/buy"]->Object());
  // Read without waiting, so the event has to fire within the press itself. It must name the
  // weapon picked last, not the first one.
  EXPECT_EQ(taken, 10004);
  EXPECT_TRUE(RunUntil([] { return !WeaponsUI::Instance; }));
}

// A chest needs a while to open.
TEST_F(ServicesTest, WhoLeavesADrawSeesWhatItBrought) {
  host.Rule("1:0", "level:20");
  ASSERT_TRUE(Play());
  LuckyDrawUI::Show(Hammer);
  ASSERT_TRUE(RunUntil([] { return LuckyDrawUI::Instance && LuckyDrawUI::Instance->AnimationOk; }));
  // Kept in a Ref of its own, so the clicks and polls below don't go through Instance again.
  const Ref<LuckyDrawUI> window = LuckyDrawUI::Instance;
  window->View->one->Click();
  ASSERT_TRUE(RunUntil([&] { return !window->AnimationOk; })) << "the answer is there";
  // The draw is answered but the chest is still opening, so the prize must not be shown yet. Going
  // back now has to bring it up all the same.
  EXPECT_FALSE(GetItemUI::Instance);
  window->View->Back->Click();
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(GetItemUI::Instance); }));
}

TEST_F(ServicesTest, NewYear) {
  ASSERT_TRUE(Play());
  Recharge("kelo_gold_30", 615);
  EXPECT_EQ(NewYear(1, Json::Of({{"cid", 0}}))["schedule"].String(), "1,0");
  EXPECT_TRUE(NewYear(3, Json::Of({{"cid", 20901}, {"fNum", 3}})).IsNull()) << "he has no fish";
  EXPECT_GE(NewYear(2, Json::Of({{"cid", 0}}))["rn"].Int(), 9) << "with himself";

  // Somebody sent a packet, and one can be grabbed half a minute later, once.
  const Json packets = NewYear(8, Json::Of({{"rType", 0}}));
  ASSERT_GE(packets["list"].Size(), 2u);
  // The same packet is named in both requests below: number 10 is refused for it, number 11 is
  // answered.
  const int id = packets["list"][0]["id"].Int();
  EXPECT_TRUE(NewYear(10, Json::Of({{"cid", 21201}, {"bagId", id}})).IsNull()) << "too early";
  EXPECT_TRUE(NewYear(9, Json::Of({{"cid", 21201}, {"ct", "新年好"}, {"rnum", 1}, {"copies", 1}})).IsNull())
      << "no paper";
  EXPECT_FALSE(NewYear(11, Json::Of({{"bagId", id}})).IsNull());
  EXPECT_TRUE(NewYear(7, Json::Of({{"cid", 21101}})).IsNull()) << "nothing from yesterday";
}

// Fights bring what the dinner needs. When a dish is done, it pays who helped, and then the laid table does.
TEST_F(ServicesTest, DinnerPaysWhoHelped) {
  constexpr int Fish = 70061;
  ASSERT_TRUE(Play());
  // A fight need not bring a fish, so the loop goes on until there are six, and 200 fights are the
  // limit that ends it.
  for (int fights = 0; fights < 200 && Has(Fish) < 6; ++fights)
    Ask([room = BeginFight()](OnReply then) {
      // BeginFight has run in the capture, before Ask starts, so the room exists when its result
      // is sent.
      ServerAPI::FightOp(1, room, "612", "480", Role::OwnId(), 0, "", std::move(then));
    });
  Ref<SceneObject> page;
  // Removes the old copy before it loads another. The new page is set in the callback, which is
  // why shows tests it for null before looking inside.
  const auto open = [&page] {
    if (page) page->DestroyNow();
    AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
        *AssetBundleLoaderMgr::Instance, "nyearnyf",
        [&](const std::shared_ptr<SceneObject>& source) { page = SceneObject::Copy(*source, GameCache::UIParent); });
  };
  // The button's text must match in full, the message only at its beginning, so what follows may
  // vary.
  const auto shows = [&](const std::string& button, const std::string& message) {
    return RunUntil([&] {
      return page && page->Find("Card/Btn/Text")->Get<Text>()->text == button &&
             page->Find("Card/Msg")->Get<Text>()->text.starts_with(message);
    });
  };
  const auto press = [&page] { page->Find("Card/Btn")->Get<UIWrapper>()->Click(); };

  open();
  ASSERT_TRUE(shows("提交", "再提交100份食材"));
  page->Find("Card/Amount/Slider")->Get<Slider>()->Set(5);
  press();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }));
  TishiSelectUI::Instance->View->mOKBtn->Click();
  // 100 portions were wanted and the slider gave 5, so 95 are left.
  ASSERT_TRUE(shows("提交", "再提交95份食材"));
  host.Rule("clock", "days:1");  // the others cook on
  open();
  // Each press brings the next stage, so the order counts. The first two stages have the same
  // button text and differ only in the message; waiting for both keeps a press from falling on the
  // stage before.
  for (const auto& [button, message] : {std::pair("领取", "这道菜已经做好啦"), std::pair("领取", "年夜饭还是如此美味"),
                                        std::pair("兑换", "这道菜已经做好了")}) {
    ASSERT_TRUE(shows(button, message));
    press();
  }
  EXPECT_TRUE(shows("已领取", "年夜饭还是如此美味"));
  // Of at least six fish five were handed in, so the presses after that must have used up the
  // rest.
  EXPECT_EQ(Has(Fish), 0);
}

// Behind those that he can still grab. The list isn't asked for again.
TEST_F(ServicesTest, AnOwnRedPacketIsSeenAtOnce) {
  const auto of = [](const char* sender, bool received) {
    return Json::Of({{"sender", 500}, {"copies", 5}, {"isreceive", int{received}}, {"sname", sender}});
  };
  const Json list = Json::List({of("甲", true), of("乙", false)});
  // The list is a fixed answer without a packet of the player's own. When one shows up later, the
  // page must have added it itself.
  host.Rule("35:8", "body:" + Json::Of({{"tp", 8}, {"tid", 35}, {"succ", 1}, {"list", list}}).Text());
  host.Rule("35:9", R"(body:{"tp":9,"tid":35,"succ":1,"nrbid":3,"nrbtime":"1000"})");
  ASSERT_TRUE(Play());
  Ref<SceneObject> page;
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
      *AssetBundleLoaderMgr::Instance, "nyearqhb",
      [&](const std::shared_ptr<SceneObject>& source) { page = SceneObject::Copy(*source, GameCache::UIParent); });
  // Rows are numbered with two digits, so place 1 is looked up as "01". It gives an empty text
  // while the page or the row isn't there, which lets it be polled.
  const auto row = [&page](int place) {
    const Ref<SceneObject> from =
        page ? page->Find(Format("Packets/Viewport/Content/{:D2}/Card/From", place)) : Ref<SceneObject>();
    return from ? from->Get<Text>()->text : "";
  };
  ASSERT_TRUE(RunUntil([&] { return row(1) == "乙的红包"; }));
  for (const char* const button : {"Send", "Sender/Send"}) page->Find(button)->Get<UIWrapper>()->Click();
  EXPECT_TRUE(RunUntil([&] { return row(1) == Me().roleInfo->name + "的红包"; }));
  // The packet still to be grabbed now stands in row 0 and the one already received in row 2, with
  // his own between them.
  EXPECT_EQ(row(0) + row(2), "乙的红包甲的红包");
}

}  // namespace
