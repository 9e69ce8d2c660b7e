// A mystery shop: a few goods at a discount, new ones at certain hours or for a price, and cheaper still with a
// voucher.
#include "events/MysteryShop.h"
#include "events/PanelHost.h"

#include "core/TimeAction.h"
#include "core/UtilTool.h"
#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "net/ServerAPI.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/Price.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIWarpContent.h"

namespace {

class ActShopItemMono : public UIMonoBase {
 public:
  Ref<ShowItemBaseMono> mItem;
  Ref<Text> mDiscountText, mCount;
  Ref<PriceTag> mPrize;
  Ref<UIWrapper> mBuyBtn, mCannotBuyBtn;
  FIELDS_AFTER(UIMonoBase, mItem, mDiscountText, mCount, mPrize, mBuyBtn, mCannotBuyBtn)
};
const RegisterComponent<ActShopItemMono> row;

class ActivityShopUIMono : public ActivitySubUIBaseMono {
 public:
  Ref<UIWrapper> mRefreshBtn;
  Ref<Text> mRefreshTime;
  Ref<UIWarpContent> mShopContent;
  Ref<ShowItemBaseMono> mDisCountItem;
  FIELDS_AFTER(ActivitySubUIBaseMono, mRefreshBtn, mRefreshTime, mShopContent, mDisCountItem)
};
const RegisterComponent<ActivityShopUIMono> view;

// Keeps the goods from the last good reply and redraws them when the player's record or items
// change. New goods come in three ways, all through SearchShopData: on opening, when the clock
// reaches an hour of the rules, and when the player asks for a refresh. How many were bought isn't
// kept here but read from the record at each drawing.
class ActivityShopUI : public Component {
 public:
  void OnStarted() override;

 private:
  enum Request { Goods = 5, Buy = 6, NewGoods = 7 };
  void SearchShopData(int request = Goods);
  void RefreshShopContent();
  void onInitializeItem(const Ref<SceneObject>& item, int dataIndex);
  void OnClickRefreshBtn();
  void RefreshTime();  // each second: until new goods come by themselves
  // The player's record: refreshes so far, and in its fifth part how many of each good he bought.
  static std::string Record(size_t part);

  MysteryShop rules;
  std::vector<const Shop*> goods;
  // When new goods are due. Empty until RefreshTime has run once, so the first run asks for
  // nothing.
  std::optional<DateTime> next;
};
const RegisterComponent<ActivityShopUI> panel;

}  // namespace

void ActivityShopUI::OnStarted() {
  // Comes first, since both the clock and the drawing below read the rules.
  rules = MysteryShop::Of(Get<ActivityShopUIMono>()->mActivityId);
  Get<ActivityShopUIMono>()->mRefreshBtn->BindClick([this] { OnClickRefreshBtn(); });
  GameDelegateMgr::RegCommonActivityChange(*this, [this](int id) {
    if (id == CommonActivityData::Valentine_ID) RefreshShopContent();
  });
  // The number of vouchers shown may have changed.
  GameDelegateMgr::RegItemChange(*this, [this](const auto&) { RefreshShopContent(); });
  Every(*this, 0, 1, [this] { RefreshTime(); });
  // Draws the voucher and an empty list at once; the reply to the request below draws again with
  // the goods.
  RefreshShopContent();
  SearchShopData();
}

std::string ActivityShopUI::Record(size_t part) {
  const auto& records = GameCache::GameUserInfo->CommonActivityDataList;
  const auto found = records.find(CommonActivityData::Valentine_ID);
  if (found == records.end()) return {};
  // The parts are separated by semicolons and counted from 0. A missing record or part gives an
  // empty text.
  const auto parts = Split(found->second.otherparm, ";");
  return part < parts.size() ? std::string(parts[part]) : std::string();
}

void ActivityShopUI::SearchShopData(int request) {
  ServerAPI::ShopOp(request, 0, 0, 0, 0, 0, 0, {*this, [this](const Reply& reply) {
                                                  if (!reply) return;  // the old ones are still right
                                                  goods.clear();
                                                  // Named so that it outlives the pieces from Split,
                                                  // which point into it.
                                                  const std::string list = reply["goods"].String();
                                                  for (const std::string_view id : Split(list, ","))
                                                    if (const Shop* const shop = GameCache::Shops.Find(ToInt(id)))
                                                      goods.push_back(shop);
                                                  RefreshShopContent();
                                                }});
}

void ActivityShopUI::RefreshShopContent() {
  ActivityShopUIMono& shown = *Get<ActivityShopUIMono>();
  shown.mDisCountItem->Refresh(rules.voucher, ItemFacts::Owned(rules.voucher), 0);
  shown.mShopContent->SetOnInitializeItem(
      [this](const Ref<SceneObject>& item, int index) { onInitializeItem(item, index); });
  shown.mShopContent->Init(static_cast<int>(goods.size()));
}

void ActivityShopUI::onInitializeItem(const Ref<SceneObject>& item, int dataIndex) {
  const auto place = static_cast<size_t>(dataIndex);
  ActShopItemMono& node = *item->Get<ActShopItemMono>();
  const Shop& shop = *goods[place];
  // The fifth part, counted from 0. Its numbers go by the place of a good in the list, not by its
  // id, so the goods must stay in the order the server gave.
  constexpr size_t Bought = 4;
  const std::string record = Record(Bought);
  const auto counts = Split(record, ",");
  const int bought = place < counts.size() ? ToInt(counts[place]) : 0, price = shop.DiscountPrice();
  // A limit of -1 means none. With a limit of 5 and 3 bought, the good is still on sale and 2 is
  // shown.
  const bool endless = shop.buy_number == -1, left = endless || bought < shop.buy_number;
  node.mItem->Refresh(shop.ItemId, shop.BuyNum0, shop.BuyDay0);
  // Whole number division: 8500 is shown as 8.
  node.mDiscountText->Set(Format("{}折", shop.Discount / 1000));
  node.mPrize->Show({shop.CurrencyType0, price, shop.BuyDay0, shop.BuyNum0}, shop.ItemId);
  node.mCount->Set(endless ? std::string("无限") : std::to_string(shop.buy_number - bought));
  node.mBuyBtn->SetShow(left);
  node.mCannotBuyBtn->SetShow(!left);
  node.mCannotBuyBtn->BindClick([] { Msg::ShowMsgErr("商品已卖完"); });
  // The values are copied and not looked up by place, because the goods may have been replaced
  // before the click.
  node.mBuyBtn->BindClick([this, price, id = shop.ID, currency = shop.CurrencyType0, item = shop.ItemId] {
    TishiSelectUI::ShopShowWithDisCountItem(
        currency, std::to_string(price), rules.voucher, rules.Saves(price),
        [id](int useVoucher) { ServerAPI::ShopOpActivity(Buy, id, useVoucher); }, {}, "购买" + ItemFacts::Name(item));
  });
}

// Finds the price of the next refresh from the number made so far. A free one just asks the player
// to confirm, and one with a price goes through Pay; both then request new goods.
void ActivityShopUI::OnClickRefreshBtn() {
  constexpr int Costs = 38;
  const Config* const row = GameCache::Config.Find(Costs);
  const auto costs = Split(row ? std::string_view(row->context) : std::string_view(), ";");
  // Each refresh has its own price, and the last one holds for all that follow: with three prices,
  // the sixth refresh still costs the third. An entry consists of a currency and an amount.
  const auto cost = Split(costs[std::min(costs.size() - 1, static_cast<size_t>(std::max(0, ToInt(Record(0)))))], ",");
  if (cost.size() < 2) return;
  if (ToInt(cost[1]) == 0)
    return TishiSelectUI::Show("是否使用免费次数刷新神秘商店？", [self = Ref<ActivityShopUI>(this)] {
      if (self) self->SearchShopData(NewGoods);
    });
  Pay(*this, {ToInt(cost[0]), ToInt(cost[1]), 0, 1}, "刷新神秘商店", [this] { SearchShopData(NewGoods); });
}

void ActivityShopUI::RefreshTime() {
  constexpr double ServersClock = 2;  // seconds that it may be behind
  if (rules.hours.empty()) return;
  const DateTime now = TimeAction::GetCurSysTime();
  // Must stand before next is moved on below: the tick that reaches the time asks once, and later
  // ticks already compare with the following hour.
  if (next && now >= *next) After(ServersClock, [this] { SearchShopData(); });
  const auto today = std::chrono::floor<std::chrono::days>(now);
  // The first hour of tomorrow, kept if none is left today. With hours 9 and 18, 12:00 leads to
  // 18:00 today and 20:00 to 9:00 tomorrow. The loop takes the first later hour, so the hours must
  // be in rising order.
  next = DateTime(today) + std::chrono::hours(24 + rules.hours.front());
  for (const int hour : rules.hours)
    if (const DateTime time = DateTime(today) + std::chrono::hours(hour); time > now) {
      next = time;
      break;
    }
  const auto left = std::chrono::duration_cast<std::chrono::seconds>(*next - now).count();
  Get<ActivityShopUIMono>()->mRefreshTime->Set(UtilTool::GetTimeLong(left));
}
