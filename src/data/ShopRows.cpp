/*
 * Unpacks the price text of shop rows into numbers, tells whether a row is on sale, and prepares
 * the extra rewards of recharges for each sex.
 */
#include "data/ShopRows.h"

#include "core/TimeAction.h"
#include "data/Role.h"
#include "engine/base/log.h"

void Shop::InitPrice() {
  if (Prices.empty()) {
    LogError("shop表没价格：Prices:{} ID:{} Type1:{} Type2:{}", Prices, ID, Type1, Type2);
    return;
  }
  const Cells options = Cell("Prices", Prices).Split(";");
  const auto read = [](const Cell& option, std::initializer_list<int*> values) {
    const Cells fields = option.Split(",");
    size_t i = 0;
    for (int* const value : values) *value = fields[i++].Int();
  };
  read(options[0], {&CurrencyType0, &BuyPrice0, &BuyDay0, &BuyNum0});
  // "1,100,7,1;2,50,30,1" fills the first group with 1, 100, 7, 1 and the second with 2, 50, 30,
  // 1. With a single option the second group keeps its values.
  if (options.size() > 1) read(options[1], {&CurrencyType1, &BuyPrice1, &BuyDay1, &BuyNum1});
}

bool Shop::OnSale() const {
  constexpr int ForATime = 1;
  return BuyType != ForATime || TimeAction::IsBetweenTime(UpTime, DownTime);
}

void Recharge::Init() {
  // Both lists come from the same text and differ only in the number given to SetRewardList.
  ManExtendItem = RewardData(ExtendItem);
  ManExtendItem.SetRewardList(1);
  WoManExtendItem = RewardData(ExtendItem);
  WoManExtendItem.SetRewardList(2);
}

const RewardData& Recharge::GetExtendItem() const { return Role::Sex() == 2 ? WoManExtendItem : ManExtendItem; }
