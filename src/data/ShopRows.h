// What is sold, for gold, diamonds, other items, and money.
#pragma once

#include <string>

#include "data/KeyedTable.h"
#include "data/Rewards.h"
#include "engine/base/names.h"

ENUM(Shop_Tpye, 热卖 = 1, 武器, 时装, 道具, 特殊, 材料, 语音, 套装, 阵营商店 = 50, 战队商店 = 60, 默认 = 100,
     购买提示类型 = 101)
ENUM(Shop_Tpye02, 不分页 = 0, 头饰, 背饰, 上衣, 鞋子, 足迹, 阵营商店道具 = 1, 阵营商店钻石 = 2, 三十天 = 1, 七天 = 2,
     战队道具 = 3)

struct Shop {
  int ID = 0, Type1 = 0, Type2 = 0;
  std::string desc;
  int ItemId = 0, ShowType = 0;
  int BuyType = 0;     // 1: only between UpTime and DownTime
  int Sex = 0;         // 3: both
  std::string Prices;  // up to two: currency, price, days, count
  int Give = 0;
  std::string GivePrices;
  int Level = 0, Step = 0, probability = 0;
  int buy_number = 0;  // -1: any number
  int Discount = 0;    // ten-thousandths
  std::string UpTime, DownTime;
  int CurrencyType0 = 0, CurrencyType1 = 0, BuyPrice0 = 0, BuyPrice1 = 0, BuyDay0 = 0, BuyDay1 = 0, BuyNum0 = 0,
      BuyNum1 = 0;
  FIELDS(ID, Type1, Type2, desc, ItemId, ShowType, BuyType, Sex, Prices, Give, GivePrices, Level, Step, probability,
         buy_number, Discount, UpTime, DownTime, CurrencyType0, CurrencyType1, BuyPrice0, BuyPrice1, BuyDay0, BuyDay1,
         BuyNum0, BuyNum1)
  void InitPrice();
  bool OnSale() const;  // now
  int DiscountPrice() const { return static_cast<int>(int64_t{BuyPrice0} * Discount / 10000); }
};
class ShopList : public KeyedTable<Shop, &Shop::ID> {};

// A pack of diamonds for money.
struct Recharge {
  int ID = 0;
  std::string ItemId, Icon;
  int Price = 0, num = 0, givenum = 0, isdouble = 0;
  std::string Name, ExtendItem;
  int original = 0;
  int type = 0;  // 1 stands in the recharge window, 2 is ordered by the piece
  int activitytp = 0;
  // The last order.
  std::string OrderID;
  int GoodsCount = 0;
  std::string accessKey, signature, subject, url;
  FIELDS(ID, ItemId, Icon, Price, num, givenum, isdouble, Name, ExtendItem, original, type, activitytp, OrderID,
         GoodsCount, accessKey, signature, subject, url)
  RewardData ManExtendItem, WoManExtendItem;
  void Init();
  const RewardData& GetExtendItem() const;
};
class RechargeList : public KeyedTable<Recharge, &Recharge::ItemId> {};

struct Vip {
  int ID = 0, Grade = 0;
  int Name = 0;  // 1 privileges, 2 what the grade needs
  std::string Value, Nub;
  FIELDS_CLOSED(ID, Grade, Name, Value, Nub)
};
class VipList : public KeyedTable<Vip, &Vip::ID> {};

struct SmashShop {
  int ID = 0, ShopType = 0;
  std::string Name, ItemPara;
  int Sex = 0;
  std::string PriceType;
  int Num = 0;
  std::string Date;
  int Amount = 0;
  std::string Price, RegisterDate, ClosingTime;
  FIELDS_CLOSED(ID, ShopType, Name, ItemPara, Sex, PriceType, Num, Date, Amount, Price, RegisterDate, ClosingTime)
};
class SmashShopList : public KeyedTable<SmashShop, &SmashShop::ID> {};
