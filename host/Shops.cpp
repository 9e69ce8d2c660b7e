// Everything that is sold, given and renewed.
#include "host/Shops.h"

#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "engine/base/random.h"
#include "events/Goals.h"
#include "events/MysteryShop.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Mail.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Records.h"
#include "host/Subject.h"
#include "ui/ItemFacts.h"
#include "ui/Price.h"

namespace host {

// An expiry of 0 means for ever. Only equipment counts, so things that are used up can be bought
// again however many he holds.
bool OwnsForEver(const Purse& purse, int item) {
  const auto held = purse.player.items.find(item);
  return held != purse.player.items.end() && held->second.num > 0 && held->second.expiry == 0 &&
         ItemFacts::IsEquipment(item);
}

namespace {

constexpr int Shopping = 7;

// The price that the player chose; null when there is none, and he was told why.
std::optional<Price> Offered(Game& game, Link& link, const Shop* shop, const std::string& prices, int index) {
  const std::vector<Price> options = ReadPrices(prices);
  const Role& role = game.Ask(*link.player);
  // The shop is tested first, so a null one is refused before OnSale, Level or Step is read. The
  // index comes straight from the request: -1, or 3 where there are three prices, gets the same
  // refusal, which makes the cast at the end sound.
  if (!shop || !shop->OnSale() || index < 0 || index >= static_cast<int>(options.size()))
    return link.Refuse("该商品已经下架"), std::nullopt;
  if (role.roleInfo->level < shop->Level || role.roleInfo->step < shop->Step)
    return link.Refuse("等级不足"), std::nullopt;
  return options[static_cast<size_t>(index)];
}

// Callers may pass a null shop: Offered refuses it, and the early return keeps the lines below
// from reading it. Whether he owns the thing already is asked before Pay, so that refusal costs
// nothing.
void Buy(Game& game, Link& link, const Shop* shop, int index) {
  const auto price = Offered(game, link, shop, shop ? shop->Prices : "", index);
  if (!price) return;
  Purse purse(game, *link.player);
  if (OwnsForEver(purse, shop->ItemId)) return link.Refuse("您已经永久拥有它了");
  if (!purse.Pay(price->priceid, price->price)) return link.Refuse("余额不足");
  purse.Give(shop->ItemId, price->number, price->time);
  purse.Count("shopBuy", std::to_string(shop->ItemId));
  purse.Keep(Purse::Shown);
  link.Done();
}

const Answer buy(Shopping, 2, [](Game& game, Link& link, const Json& request) {
  Buy(game, link, GameCache::Shops.Find(request["sid"].Int()), request["index"].Int());
});

// The guilds' shop has a sheet for each of its rows' pages.
constexpr auto OfGuilds = static_cast<int>(Shop_Tpye::战队商店);

// Only the first price of a row is shown, and buyOfGuilds always buys at index 0, so the two have
// to change together. Rows for the other sex are left out.
const Answer guildGoods("SearchGuildShopItem", [](Game& game, Link& link, const Json&) {
  const int sex = game.Ask(*link.player).roleInfo->sex;
  Json goods = Json::List({});
  for (const Shop& shop : GameCache::Shops) {
    if (shop.Type1 != OfGuilds || (shop.Sex != sex && shop.Sex != static_cast<int>(GameSex::通用))) continue;
    const std::vector<Price> prices = ReadPrices(shop.Prices);
    // Without this, a row that has no price would be read at prices[0] below.
    if (prices.empty()) continue;
    goods.Add(Json::Of({{"sp", Json::Of({{"ID", shop.ID},
                                         {"ShopType", shop.Type2},
                                         {"ItemPara", std::to_string(shop.ItemId)},
                                         {"Price", std::to_string(prices[0].price)}})}}));
  }
  link.Reply(Json::Of({{"succ", 1}, {"arr", goods}}));
});

const Answer buyOfGuilds("BuyGuildShopItem", [](Game& game, Link& link, const Json& request) {
  const Shop* const shop = GameCache::Shops.Find(request["siid"].Int());
  // A row of another shop is passed on as null, so it is refused as no longer on sale instead of
  // being sold through the guilds' message.
  Buy(game, link, shop && shop->Type1 == OfGuilds ? shop : nullptr, 0);
});

// What the shooting range lends: each weapon that the shop has, on sale or not.
const Answer weapons("SearchShopItem", [](Game&, Link& link, const Json&) {
  constexpr int Weapon = 1;
  Json goods = Json::List({});
  for (const Shop& shop : GameCache::Shops)
    if (shop.Type1 == static_cast<int>(Shop_Tpye::武器))
      goods.Add(Json::Of({{"shoptype", Weapon}, {"id", shop.ID}, {"iid", shop.ItemId}}));
  link.Reply(Json::Of({{"succ", 1}, {"arr", goods}}));
});

const Answer held("CheckShopItemInfo", [](Game&, Link& link, const Json& request) {
  const Shop* const shop = GameCache::Shops.Find(request["siid"].Int());
  if (!shop) return link.Refuse("该商品已经下架");
  const auto& items = link.player->items;
  const auto holding = items.find(shop->ItemId);
  const bool owned = holding != items.end() && holding->second.num > 0;
  const int64_t expiry = owned ? holding->second.expiry : 0;
  // Expiry is in Unix seconds, Now in milliseconds. An expiry 600 seconds ahead gives 600, one
  // that has passed gives 0. -1 stands both for owned without end and for not owned; "ps" tells
  // these apart.
  const int64_t left = expiry ? std::max<int64_t>(0, expiry - Now() / 1000) : -1;
  link.Reply(Json::Of({{"succ", 1}, {"arr", Json::List({Json::Of({{"ps", owned}, {"times", left}})})}}));
});

// Diamonds of the grades' window are those of a pack.
const Answer buyGold("BuyGold", [](Game& game, Link& link, const Json& request) {
  const GoldShop* const row = GameCache::GoldShopDatas.Find(request["gsid"].Int());
  // The lambda also tests the row, so an unknown one matches no pack and ends in the same refusal
  // as a row whose number no pack of type 1 has.
  const auto pack = std::ranges::find_if(
      GameCache::Recharge, [row](const Recharge& each) { return row && each.type == 1 && each.num == row->Num; });
  if (pack == GameCache::Recharge.end()) return link.Refuse("该商品已经下架");
  Order(game, Json::Of({{"pid", pack->ItemId}, {"rid", link.player->id}}));
  link.Done();
});

const Answer give(Shopping, 4, [](Game& game, Link& link, const Json& request) {
  constexpr int Most = 999, MayBeGiven = 1;
  const Shop* const shop = GameCache::Shops.Find(request["sid"].Int());
  // A null shop passes here and is refused by Offered. Offered measures level and step of the
  // giver, not of the friend.
  if (shop && shop->Give != MayBeGiven) return link.Refuse("这件商品不能赠送");
  const auto price = Offered(game, link, shop, shop ? shop->GivePrices : "", request["index"].Int());
  if (!price) return;
  // A missing number counts as 1, and whatever is asked for ends up between 1 and 999.
  const int friendId = request["fid"].Int(), count = std::clamp(request["num"].Int(1), 1, Most);
  const auto person = PersonOf(game, friendId);
  if (!person || friendId == link.player->id) return link.Refuse("查无此人");
  // PersonOf may know somebody for whom the state holds no Player. Other is null then, and each
  // later use of it is guarded.
  Player* const other = game.host.state.ById(friendId);
  // Of equipment one piece is given and paid, whatever number was asked for; other things are
  // multiplied.
  const bool counted = !ItemFacts::IsEquipment(shop->ItemId);
  const int times = counted ? count : 1;
  Purse purse(game, *link.player);
  // The product is made in 64 bits, since a price times 999 may not fit an int. The fraction goes
  // last: 30 * 5 = 150, at a rebate factor of 0.5, costs 75.
  const int cost = Truncate(static_cast<float>(int64_t{price->price} * times) * GiftRebate());
  if (!purse.Pay(price->priceid, cost)) return link.Refuse("余额不足");
  if (other && OwnsForEver(Purse(game, *other), shop->ItemId)) return link.Refuse("您的好友已经拥有它了");
  purse.Keep();
  link.Done();
  const std::string own = PersonOf(*link.player).name;
  if (other)
    Send(game, *other,
         {"好友的礼物", own + "送给你一份礼物，快打开看看吧！",
          Format("{},{},{}", shop->ItemId, price->number * times, price->time), own});
});

// Renewing, and letting go

bool HasExpired(const Holding& held) { return held.expiry > 0 && held.expiry <= Now() / 1000; }

// Zeros and repeated ids are dropped and the order is kept: "5,5,0,8" gives 5 and 8. So no caller
// handles the same item twice in one request.
std::vector<int> Ids(const Json& request) {
  std::vector<int> ids;
  const std::string list = request["ids"].String();
  for (const std::string_view id : Split(list, ","))
    if (const int number = ToInt(id); number && !std::ranges::count(ids, number)) ids.push_back(number);
  return ids;
}

// The first item that can't be renewed or paid ends the whole request. Keep stands after the loop,
// so it is reached only when every item of the list went through.
const Answer renew(4, 10, [](Game& game, Link& link, const Json& request) {
  Purse purse(game, *link.player);
  const std::vector<int> ids = Ids(request);
  for (const int id : ids) {
    const Item* const item = Item::GetItemByID(id);
    const auto held = purse.player.items.find(id);
    if (!item || held == purse.player.items.end() || item->RenewPriceDataList.empty())
      return link.Refuse("这件物品不能续费");
    // Who has lost the answer asks again.
    if (!HasExpired(held->second)) return link.Refuse("这件物品还没有过期");
    const auto& prices = item->RenewPriceDataList;
    // A choice outside the list falls to its nearest end: with three prices, 7 takes the last and
    // -1 the first. The list was found not to be empty above, or size() - 1 would wrap around.
    const auto index = std::min(prices.size() - 1, static_cast<size_t>(std::max(0, request["index"].Int())));
    if (!purse.Pay(prices[index].priceid, prices[index].price)) return link.Refuse("余额不足");
    purse.Give(id, 1, prices[index].time);
  }
  // An empty list skips the loop, and would otherwise be answered as if something had been
  // renewed.
  if (ids.empty()) return link.Refuse("没有要续费的物品");
  purse.Keep();
  link.Done();
});

const Answer giveUp(4, 9, [](Game& game, Link& link, const Json& request) {
  Player& player = *link.player;
  std::string gone, worn;
  for (const int id : Ids(request)) {
    const auto held = player.items.find(id);
    // Only what has run out: nobody loses a thing by a late request.
    if (held == player.items.end() || !HasExpired(held->second)) continue;
    gone += (gone.empty() ? "" : "#") + ItemText(id, {});
    player.items.erase(held);
    // Read anew for each item, because the pass before may have changed it; that is also why worn
    // is cleared.
    const std::string equips = player.info["Equipids"].String();
    worn.clear();
    // Parts end in a comma and the item's id. With id 60, "1,55;2,60" becomes "1,55". The comma in
    // the pattern keeps 60 from also matching a part such as "2,160".
    for (const std::string_view part : Split(equips, ";"))
      if (!part.ends_with(Format(",{}", id))) worn += (worn.empty() ? "" : ";") + std::string(part);
    player.info.Set("Equipids", worn);
  }
  game.host.state.Save(player);
  link.Done();
  // The request succeeds even when nothing had run out, so asking again does no harm; the client
  // just gets no pushes.
  if (gone.empty()) return;
  link.Push(6, Json::Of({{"items", gone}}));
  link.Push(3, Json::Of({{"equipids", player.info["Equipids"]}}));
});

// The mystery shop: a few goods for each player, new ones at certain hours or for a price

constexpr int MysteryRecord = CommonActivityData::Valentine_ID;

// Counts up whenever new goods come by themselves.
int Period() {
  const DateTime now = TimeAction::GetCurSysTime();
  const auto today = std::chrono::floor<std::chrono::days>(now);
  const auto hour = std::chrono::duration_cast<std::chrono::hours>(now - today).count();
  const std::vector<int> hours = MysteryShop::Of().hours;
  const auto past = std::ranges::count_if(hours, [hour](int each) { return each <= hour; });
  return static_cast<int>(today.time_since_epoch().count() * static_cast<int64_t>(hours.size()) + past);
}

// Replaces the whole offer, including what was bought of the old one. The present period is
// stamped on it, so goods that were paid for stay until the next hour of the shop.
void Offer(Player& player, int refreshes) {
  constexpr size_t Goods = 4;
  std::vector<std::string> all, chosen;
  for (const Shop& shop : GameCache::Shops)
    if (shop.Discount < 10000 && (shop.Sex == player.info["sex"].Int() || shop.Sex == 3))
      all.push_back(std::to_string(shop.ID));
  // What is picked leaves the pool, so no row is offered twice. A pool of fewer than four gives a
  // shorter offer.
  while (!all.empty() && chosen.size() < Goods) {
    const auto pick = all.begin() + Random::Range(0, static_cast<int>(all.size()));
    chosen.push_back(*pick);
    all.erase(pick);
  }
  // One count for each of the goods, at the same place in the list: four goods start with
  // "0,0,0,0". buyOne relies on that order.
  const std::string none = Join(std::vector<std::string>(chosen.size(), "0"), ",");
  player.more.Set(
      "mystery",
      Json::Of({{"goods", Join(chosen, ",")}, {"bought", none}, {"refreshes", refreshes}, {"period", Period()}}));
}

void TellOffer(Purse& purse) {
  const Json& offer = purse.player.more["mystery"];
  EventRecord record = EventRecord::Of(purse.player, MysteryRecord);
  // The refreshes stand in the first field and the counts in the fifth: after two refreshes and
  // one purchase of the second of four goods, "2;;;;0,1,0,0".
  record.otherparam = Format("{};;;;{}", offer["refreshes"].Int(), offer["bought"].String());
  record.Put(purse, MysteryRecord);
}

const Answer goods(Shopping, 5, [](Game& game, Link& link, const Json&) {
  game.Ask(*link.player);
  Purse purse(game, *link.player);
  // New goods are made only when somebody looks, not when the hour strikes. Refreshes start from 0
  // again, and with them the prices in newGoods.
  if (purse.player.more["mystery"]["period"].Int() != Period()) {
    Offer(purse.player, 0);
    TellOffer(purse);
    purse.Keep();
  }
  link.Reply(Json::Of({{"succ", 1}, {"goods", link.player->more["mystery"]["goods"]}}));
});

const Answer newGoods(Shopping, 7, [](Game& game, Link& link, const Json&) {
  constexpr int Costs = 38;
  game.Ask(*link.player);
  Purse purse(game, *link.player);
  const int refreshes = purse.player.more["mystery"]["refreshes"].Int();
  const Config* const row = GameCache::Config.Find(Costs);
  const auto costs = Split(row ? std::string_view(row->context) : std::string_view("1,0"), ";");
  // Each refresh takes the next entry of the list, and the last one holds for all that follow:
  // with three entries, refreshes of 0, 1, 2 and 5 take the first, second, third and third. An
  // entry is the currency and the amount.
  const auto cost = Split(costs[std::min(costs.size() - 1, static_cast<size_t>(refreshes))], ",");
  if (!purse.Pay(ToInt(cost[0]), ToInt(cost[1]))) return link.Refuse("余额不足");
  Offer(purse.player, refreshes + 1);
  TellOffer(purse);
  purse.Keep();
  link.Reply(Json::Of({{"succ", 1}, {"goods", purse.player.more["mystery"]["goods"]}}));
});

const Answer buyOne(Shopping, 6, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  Purse purse(game, *link.player);
  // A copy: the changed counts reach the player only by the Set further down, which has to come
  // before TellOffer, since that reads them from him.
  Json offer = purse.player.more["mystery"];
  const std::string list = offer["goods"].String(), counts = offer["bought"].String();
  const auto goods = Split(list, ",");
  // The place within his own offer. A row that isn't in it gives goods.size(), and so a null shop
  // and a refusal, even if the shop has such a row.
  const auto place = static_cast<size_t>(std::ranges::find(goods, request["sid"].String()) - goods.begin());
  const Shop* const shop = place < goods.size() ? GameCache::Shops.Find(request["sid"].Int()) : nullptr;
  if (!shop) return link.Refuse("该商品已经下架");
  std::vector<std::string> bought;
  for (const std::string_view count : Split(counts, ",")) bought.emplace_back(count);
  // Makes sure that bought[place] exists when fewer counts than goods are stored.
  bought.resize(goods.size(), "0");
  // A buy_number of -1 sets no limit. With 2, the counts 0 and 1 pass and the third purchase is
  // refused.
  if (shop->buy_number != -1 && ToInt(bought[place]) >= shop->buy_number) return link.Refuse("商品已卖完");
  if (OwnsForEver(purse, shop->ItemId)) return link.Refuse("您已经永久拥有它了");
  int price = shop->DiscountPrice();
  // The voucher is paid before the price, which it lowers by what Saves finds. If the price can't
  // be paid then, the handler returns before Keep.
  if (request["props"].Int() == 1) {
    const MysteryShop rules = MysteryShop::Of();
    if (!purse.Pay(rules.voucher, 1)) return link.Refuse("没有折扣券");
    price -= rules.Saves(price);
  }
  if (!purse.Pay(shop->CurrencyType0, price)) return link.Refuse("余额不足");
  purse.Give(shop->ItemId, shop->BuyNum0, shop->BuyDay0);
  bought[place] = std::to_string(ToInt(bought[place]) + 1);
  offer.Set("bought", Join(bought, ","));
  purse.player.more.Set("mystery", offer);
  TellOffer(purse);
  purse.Keep(Purse::Shown);
  link.Done();
});

}  // namespace

// Credits a pack to a player who is connected; without a link, or with an unknown pack, the order
// is turned down. The result goes back to the caller as Json, and nothing is said over the link
// here.
Json Order(Game& game, const Json& request) {
  constexpr int Diamonds = 2, Tenths = 10;
  const Recharge* const pack = GameCache::Recharge.Find(request["pid"].String());
  Link* const link = game.host.LinkOf(request["rid"].Int());
  if (!pack || !link) return Json::Of({{"succ", -1}, {"msg", "订单无效"}});
  game.Ask(*link->player);
  Purse purse(game, *link->player);
  const std::string bought = purse.player.social["hasBuyItems"].String(), entry = pack->ItemId + ";";
  // The semicolons on both sides make whole entries match: with "112;" bought before, ";12;" isn't
  // found in ";112;", so pack 12 still counts as the first.
  const bool first = !Contains(";" + bought, ";" + entry);
  // Only the pack's own number is doubled, and only the first time: 60 with 5 on top gives 125,
  // later 65.
  purse.Give(Diamonds, pack->num * (pack->isdouble == 1 && first ? 2 : 1) + pack->givenum);
  for (const RewardStruct& extra : pack->GetExtendItem().mData) purse.Give(extra.ID, extra.Num, extra.Day);
  purse.Social("buy", purse.player.social["buy"].Int() + pack->Price * Tenths);
  if (first) purse.Social("hasBuyItems", bought + entry);
  int grade = 0;
  // The last goal that is reached wins, so VipGifts has to be sorted by rising aim. The sum was
  // raised above, so this purchase counts towards the grade already.
  for (const Goal& gift : VipGifts())
    if (purse.player.social["buy"].Int() >= gift.aim) grade = gift.id;
  purse.Social("vip", grade);
  purse.Best("maxPay", "", pack->Price);
  Recharged::Tell(purse, *pack);
  purse.Keep(Purse::Shown);
  return Json::Of({{"succ", 1}});
}

}  // namespace host
