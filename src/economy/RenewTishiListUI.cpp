/*
 * Collects expired belongings and offers to renew or give up the whole lot.
 * UITool::CheckRenewTishi sorts what has run out and opens this window for two or more renewable
 * items. RefreshListShow keeps `items` and `costs` in step with the player's belongings, and
 * RenewAll and GiveUp act on just these. After a renewal the change of belongings refreshes the
 * list, which closes itself once it is empty.
 */
#include "economy/RenewTishiListUI.h"

#include "core/Debuger.h"
#include "core/SystemTime.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "economy/XufeiUI.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<RenewTishiListUIMono> view;

// The order here is the order in the list, and a kind that isn't here is not shown.
static constexpr TbItemSubType1 Groups[] = {TbItemSubType1::武器, TbItemSubType1::特殊, TbItemSubType1::套装,
                                            TbItemSubType1::头饰, TbItemSubType1::上衣, TbItemSubType1::鞋子,
                                            TbItemSubType1::背饰, TbItemSubType1::足迹, TbItemSubType1::战斗语音};

// The first one of each is offered here; its own window has the others.
static const Price* PriceOf(int id) {
  // Null means that there is no price to renew at; callers check for it.
  const auto& prices = Item::GetItemByID(id)->RenewPriceDataList;
  return prices.empty() ? nullptr : &prices[0];
}

void RenewTishiListUI::Show(const std::vector<RoleItem>& expired) {
  std::vector<int> ids;  // of each kind the last one first
  // Inserting at the front turns 1, 2, 3 into 3, 2, 1, and the later stable sort keeps that order
  // within a kind.
  for (const RoleItem& item : expired) ids.insert(ids.begin(), item.itemId);
  Open("renewtishilistui", [=](RenewTishiListUI& window) { window.items = ids; }, {.once = true});
}

void RenewTishiListUI::OnStarted() {
  View->mRenewBtn->BindClick([this] { RenewAll(); });
  View->mCancelBtn->BindClick([this] { GiveUp(); });
  GameDelegateMgr::RegItemChange(*this, [this](const auto&) { RefreshListShow(); });
  RefreshListShow();
  OpenAnimation();
}

void RenewTishiListUI::RefreshListShow() {
  const auto place = [](int id) {
    const Item* const row = Item::GetItemByID(id);
    return std::ranges::find(Groups, static_cast<TbItemSubType1>(row ? row->Subtype1 : 0)) - std::begin(Groups);
  };
  // What stays must have a listed kind, still be owned and still be expired, so a renewed item
  // drops out here.
  std::erase_if(items, [&](int id) {
    const RoleItem* const owned = GameCache::GameUserInfo->FindItem(id);
    const bool shown = place(id) < std::ssize(Groups);
    return !shown || !owned || owned->num < 1 || !owned->Expired(SystemTime::syncTimeSecond());
  });
  if (items.empty()) return Close();
  std::ranges::stable_sort(items, {}, place);
  costs.clear();
  // Sums for each currency: 10 and 20 of the same one are asked for as 30.
  for (const int id : items)
    if (const Price* const price = PriceOf(id)) costs[price->priceid] += price->price;
  View->mRenewItemCount->Set(Format("{}个", items.size()));
  auto cost = costs.begin();
  for (const Ref<PriceTag>& tag : View->mCosts) {
    tag->Object().SetActive(cost != costs.end());
    if (cost == costs.end()) continue;
    tag->Show({cost->first, cost->second, 0, 1}, 0);
    ++cost;
  }
  View->mItems->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    const int id = items[static_cast<size_t>(index)];
    // The first of each kind says which.
    const auto kind = [this](int place) { return Item::GetItemByID(items[static_cast<size_t>(place)])->Subtype1; };
    // Relies on the sort above, which puts items of a kind side by side.
    const bool first = index == 0 || kind(index - 1) != kind(index);
    node->Find("Kind")->Get<Text>()->Set(first ? EnumName(static_cast<TbItemSubType1>(kind(index)))
                                               : std::string_view());
    const Ref<ShowItemBaseMono> cell = node->GetBelow<ShowItemBaseMono>();
    const Price* const price = PriceOf(id);
    cell->Refresh(id, 1, price ? price->time : 0);
    cell->BindClick([id] { XufeiUI::Show(id); });
  });
  View->mItems->Init(static_cast<int>(items.size()));
}

std::string RenewTishiListUI::Ids() const {
  std::vector<std::string> ids;
  for (const int id : items) ids.push_back(std::to_string(id));
  return Join(ids, ",");
}

void RenewTishiListUI::RenewAll() {
  // Every currency is checked before the one request for all items; the first that falls short
  // leads to where it is got, and nothing is sent.
  for (const auto& [currency, cost] : costs)
    if (!UITool::CheckCostEnough(currency, std::to_string(cost))) return UITool::GotoGetResource(currency);
  ServerAPI::ItemOPXufei(XufeiUI::Renew, Ids(), 0, [](const Reply& reply) {
    if (reply) Msg::ShowMsgSucc("续费成功！");
  });
}

void RenewTishiListUI::GiveUp() {
  // The window may be gone by the time of the answer, hence the check.
  XufeiUI::AskToGiveUp("<color=#6BF3F3>过期物品</color>\n", [self = Ref(this)] {
    if (!self) return;
    ServerAPI::ItemOPXufei(XufeiUI::GiveUp, self->Ids(), 0);
    self->Close();
  });
}

void UITool::CheckRenewTishi() {
  constexpr int Renewable = 1, Gone = 2, GiveUp = 9;
  Debuger::LogError("检测续费提示");
  std::vector<RoleItem> renewable;
  std::vector<std::string> gone;
  for (const RoleItem& item : GameCache::GameUserInfo->roleItemList) {
    if (item.num < 1 || !item.Expired(SystemTime::syncTimeSecond())) continue;
    const Item* const row = Item::GetItemByID(item.itemId);
    // Type 1 is offered for renewal, type 2 or an item without a row is given up without asking,
    // and other types are left alone.
    if (row && row->renewtype == Renewable) renewable.push_back(item);
    if (!row || row->renewtype == Gone) gone.push_back(std::to_string(item.itemId));
  }
  if (renewable.size() == 1)
    Screens::Open("XufeiUI", renewable[0].itemId);
  else if (!renewable.empty())
    RenewTishiListUI::Show(renewable);
  if (gone.empty()) return;
  Debuger::LogError("不可续费部分直接删除：{}", Join(gone, ","));
  ServerAPI::ItemOPXufei(GiveUp, Join(gone, ","), 0);
}
