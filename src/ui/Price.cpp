/*
 * Turns price texts into prices, shows one of them in a tag, and leads the player through paying.
 * Pay checks his means first and sends him to a source of the currency when they don't suffice;
 * otherwise it goes the way of AskToPay, whose dialog runs `then` after he agrees.
 */
#include "ui/Price.h"

#include "ui/ItemFacts.h"
#include "ui/TishiSelectUI.h"
#include "ui/UITool.h"

static const RegisterComponent<PriceTag> registered;

std::vector<Price> ReadPrices(std::string_view text) {
  std::vector<Price> prices;
  for (const std::string_view option : Split(text, ";")) {
    const auto fields = Split(option, ",");
    // "1,50,7,1;2,30" gives one price: the second option has two fields and is dropped.
    if (fields.size() < 4) continue;
    prices.push_back({ToInt(fields[0]), ToInt(fields[1]), ToInt(fields[2]), ToInt(fields[3])});
  }
  return prices;
}

std::string PriceTag::Term(const Price& price, int itemId) {
  const Item* const item = Item::GetItemByID(itemId);
  const bool lasts = item && (ItemFacts::IsEquipment(itemId) || item->Is(TbItemSubType1::战斗语音) ||
                              item->Is(TbItemSubType1::交互动作));
  // Things that last are sold by days, all others by the piece; an unknown item counts as one of
  // the others.
  if (!lasts) return Format("{}个", price.number);
  return price.time == -1 ? std::string("永久") : Format("{}天", price.time);
}

void PriceTag::Show(const Price& price, int itemId) {
  if (auto icon = ItemFacts::Icon(price.priceid)) mIcon->SetSprite(std::move(icon));
  mNum->Set(std::to_string(price.price));
  if (mTerm) mTerm->Set(Term(price, itemId));
}

void Pay(const Tracked& owner, const Price& price, const std::string& line, std::function<void()> then,
         const std::string& ok) {
  if (!UITool::CheckCostEnough(price.priceid, std::to_string(price.price)))
    return UITool::GotoGetResource(price.priceid);
  AskToPay(owner, price, line, std::move(then), ok);
}

void AskToPay(const Tracked& owner, const Price& price, const std::string& line, std::function<void()> then,
              const std::string& ok) {
  // The answer may come after the owner is gone, and `then` often holds a pointer to it. So the
  // mark is taken now and asked when he agrees.
  const auto agreed = [mark = LifeMark(owner), then = std::move(then)] {
    if (!mark.Over()) then();
  };
  TishiSelectUI::ShopShow(price.priceid, std::to_string(price.price), agreed, {}, line, ok);
}
