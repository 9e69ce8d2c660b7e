// What something costs, shown and paid the same way everywhere.
//
//   const std::vector<Price> prices = ReadPrices(shop.Prices);
//   View->mPrice->Show(prices[0], shop.ItemId);
//   Pay(*this, prices[0], "购买此商品", [this] { Buy(); });
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "data/Item.h"
#include "engine/ui/widgets.h"

using Price = PrizeData;

// "currency,price,days,count", several of them parted by ";". What isn't whole is left out.
std::vector<Price> ReadPrices(std::string_view text);

// The part "PriceTag" of style.xml.
class PriceTag : public Component {
 public:
  Ref<Image> mIcon;
  Ref<Text> mNum;
  Ref<Text> mTerm;  // "永久", "7天" or "3个"
  static constexpr std::string_view OptionalFields = " mTerm ";
  void Show(const Price& price, int itemId);  // the item that is bought
  static std::string Term(const Price& price, int itemId);
  FIELDS(mIcon, mNum, mTerm)
};

// Asks the player, who may say no, and goes on with `then` while `owner` is there. When he can't pay he hears where to
// get more instead.
void Pay(const Tracked& owner, const Price& price, const std::string& line, std::function<void()> then,
         const std::string& ok = "买买买");
// The same question, whatever he has: the servers tell who can't pay.
void AskToPay(const Tracked& owner, const Price& price, const std::string& line, std::function<void()> then,
              const std::string& ok = "买买买");
