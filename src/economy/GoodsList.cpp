/*
 * Turns the shop table into a list of cards as the caller's Offer describes. Choosing a menu, or
 * one of its pages, searches the table again, sizes the list and lets Fill draw each card. Presses
 * come back through Choose, which keeps the chosen row's ID and passes the goods to the caller's
 * callbacks. Open has to come first, because the other methods read the stored offer.
 */
#include "economy/GoodsList.h"

#include "core/TimeAction.h"
#include "core/UtilTool.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "ui/ItemFacts.h"
#include "ui/UITool.h"

static const RegisterComponent<GoodsItemMono> card;
static const RegisterComponent<GoodsList> list;

namespace {

constexpr const char* Tags[] = {"", "", "热卖", "新品"};  // by ShowType

bool FitsThePlayer(const Shop& shop) {
  return shop.OnSale() && (shop.Sex == Role::Sex() || shop.Sex == static_cast<int>(GameSex::通用));
}

}  // namespace

void GoodsList::Open(Offer next) {
  offer = std::move(next);
  mList->SetOnInitializeItem([this](const Ref<SceneObject>& row, int index) {
    Fill(*row->Get<GoodsItemMono>(), *ShowShopItem[static_cast<size_t>(index)]);
  });
  GameDelegateMgr::RegItemChange(*this, [this](const auto&) { Refresh(); });
  const auto top = [this] {
    Refresh();
    if (offer.turned && !ShowShopItem.empty()) offer.turned(*ShowShopItem[0]);
    mList->setUpdateRectItem(0);
  };
  // Read before the first slide, which moves the strip away from this place.
  if (mPages) pagesAt = mPages->Object().LocalPosition().x;
  MenuType->Open([=, this](int) {
    if (mPages) SlidePages(HasPages());
    if (HasPages())
      mPages->Open([=](int) { top(); });
    else
      top();
  });
}

bool GoodsList::HasPages() const {
  return mPages && offer.menus[static_cast<size_t>(std::max(0, MenuType->Chosen()))].type == Shop_Tpye::时装;
}

void GoodsList::SlidePages(bool in) {
  constexpr float Aside = 70, Takes = 0.4f;
  const Ref<SceneObject> pages = mPages->Object();
  if (in && !pages->ActiveSelf()) pages->SetLocalPosition({pagesAt - Aside, pages->LocalPosition().y, 0});
  if (in) pages->SetActive(true);
  // The menu may change again during the 0.4 seconds, so the end of the slide asks HasPages anew
  // instead of relying on `in`.
  Tween::MoveLocalX(pages, in ? pagesAt : pagesAt - Aside, Takes).Then([this, pages] {
    if (!HasPages()) pages->SetActive(false);
  });
}

std::vector<const Shop*> GoodsList::SearchShopItem() const {
  const Menu& menu = offer.menus[static_cast<size_t>(std::max(0, MenuType->Chosen()))];
  // Page tabs count from 0 and Type2 from 1, so the first tab looks for Type2 1; a page of 0 lets
  // every Type2 through.
  const int page = HasPages() ? mPages->Chosen() + 1 : static_cast<int>(menu.page);
  std::vector<const Shop*> found;
  for (const Shop& shop : GameCache::Shops)
    if (shop.Type1 == static_cast<int>(menu.type) && (page == 0 || shop.Type2 == page) &&
        (offer.takes ? offer.takes(shop) : FitsThePlayer(shop)))
      found.push_back(&shop);
  // False sorts before true, so goods not yet owned lead, each part by ID: 5 (owned), 9 and 7 come
  // out as 7, 9, 5.
  if (offer.newFirst && menu.type != Shop_Tpye::道具)
    std::ranges::stable_sort(
        found, {}, [](const Shop* shop) { return std::pair(UITool::GetIsInItemList(shop->ItemId), shop->ID); });
  return found;
}

void GoodsList::Refresh() {
  ShowShopItem = SearchShopItem();
  mList->Init(static_cast<int>(ShowShopItem.size()));
  if (offer.choosesFirst && !ShowShopItem.empty()) Choose(*ShowShopItem[0]);
}

void GoodsList::Choose(const Shop& shop) {
  chosen = shop.ID;
  mList->Refresh();
  if (offer.choose) offer.choose(shop);
}

void GoodsList::Fill(GoodsItemMono& row, const Shop& shop) {
  const bool forATime = shop.BuyType == 1;
  const std::vector<Price> prices = ReadPrices(shop.*offer.prices);
  const Price first = prices.empty() ? Price() : prices[0];
  row.mItem->Refresh(shop.ItemId, first.number, first.time);
  if (!ItemFacts::Exists(shop.ItemId)) row.mItem->mItemName->Set(std::to_string(shop.ItemId));
  row.mItem->SetChosen(shop.ID == chosen);
  if (!prices.empty()) row.mPrice->Show(first, shop.ItemId);
  const bool owned = offer.newFirst && ItemFacts::IsEquipment(shop.ItemId) && UITool::GetIsInItemList(shop.ItemId);
  row.mOwned->SetShow(owned);
  row.mBuyBtn->SetShow(!owned);
  // ShowType 2 gives 热卖 and 3 gives 新品; numbers outside the table give an empty text, which hides
  // the tag.
  const char* const tag =
      shop.ShowType > 0 && shop.ShowType < static_cast<int>(std::size(Tags)) ? Tags[shop.ShowType] : "";
  row.mTag->SetShow(*tag);
  (*row.mTag)["Text"]->SetText(tag);
  row.mLimitDay->SetShow(forATime);
  if (const auto end = TimeAction::Parse(shop.DownTime); forATime && end)
    row.mLimitDay->SetText("限时" + UtilTool::GetStrDiffDateCeil(TimeAction::GetCurSysTime(), *end));
  if (offer.choose) row.mItem->BindClick([this, &shop] { Choose(shop); });
  // The reference is to the row in GameCache::Shops, not to ShowShopItem, so it outlives a new
  // search. Choosing first moves the mark to this card before the purchase starts.
  row.mBuyBtn->BindClick([this, &shop] {
    Choose(shop);
    if (offer.buy) offer.buy(shop);
  });
}
