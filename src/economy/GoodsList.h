// Goods of the shop's table, menu by menu. The shop, the gift centre and the camp's shop each say what they offer:
//
//   View->mGoods->Open({.menus = {{Shop_Tpye::热卖}, {Shop_Tpye::武器}}, .choose = [this](const Shop& shop) { ... }});
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/ShopRows.h"
#include "ui/Price.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/Tabs.h"
#include "ui/UILogic.h"
#include "ui/UIWarpContent.h"

class GoodsItemMono : public UIMonoBase {
 public:
  Ref<ShowItemBaseMono> mItem;
  Ref<PriceTag> mPrice;
  Ref<UIWrapper> mBuyBtn, mOwned, mTag, mLimitDay;
  FIELDS_AFTER(UIMonoBase, mItem, mPrice, mBuyBtn, mOwned, mTag, mLimitDay)
};

class GoodsList : public Component {
 public:
  struct Menu {
    Shop_Tpye type;
    Shop_Tpye02 page = Shop_Tpye02::不分页;  // only these; fashion brings pages of its own
  };
  struct Offer {
    std::vector<Menu> menus;  // one for each tab
    std::string Shop::* prices = &Shop::Prices;
    std::function<bool(const Shop&)> takes;   // nothing: what is on sale for the player's sex
    bool newFirst = false;                    // what the player has comes last
    bool choosesFirst = false;                // of each list
    std::function<void(const Shop&)> turned;  // to another menu, which begins with this
    std::function<void(const Shop&)> choose;  // a press on the card; nothing: it tells what that is
    std::function<void(const Shop&)> buy;     // a press on its price
  };
  Ref<Tabs> MenuType, mPages;
  Ref<UIWarpContent> mList;
  static constexpr std::string_view OptionalFields = " mPages ";

  void Open(Offer offer);
  void Refresh();                        // happens by itself whenever belongings change
  int Chosen() const { return chosen; }  // the row that was pressed last; 0: none
  FIELDS(MenuType, mPages, mList)

 private:
  void Fill(GoodsItemMono& card, const Shop& shop);
  void Choose(const Shop& shop);
  std::vector<const Shop*> SearchShopItem() const;
  bool HasPages() const;
  void SlidePages(bool in);
  Offer offer;
  std::vector<const Shop*> ShowShopItem;
  int chosen = 0;
  float pagesAt = 0;  // where they stand
};
