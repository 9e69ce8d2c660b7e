/*
 * Sends one shop row to a friend as a gift. OnStarted reads the gift prices and the rebate, then
 * picks a mode: a choice of terms for equipment and voice lines, a count for other things. The
 * mode is not stored; Cost and OnClickGiveBtn read it from whether mCount is active. Search fills
 * `friends` for the list, and a tap there sets friendId, which the give button needs. Cost is
 * undiscounted, and the rebate is applied where a price is shown or paid.
 */
#include "economy/TishiGiveUI.h"

#include "core/Debuger.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "net/ServerAPI.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/Screens.h"

static const RegisterComponent<TishiGiveUIMono> view;
// The number is the key of a shop row, while the buying dialog's screen takes an item's. Show
// ignores a row that isn't found.
static const Screens::Is screen("TishiGiveUI", [](int offer) { TishiGiveUI::Show(GameCache::Shops.Find(offer)); });

void TishiGiveUI::Show(const Shop* vShop, int) {
  if (!vShop || !ItemFacts::Exists(vShop->ItemId)) return;
  if (vShop->Type1 == static_cast<int>(Shop_Tpye::购买提示类型)) return Msg::ShowMsgErr(vShop->desc);
  Open("giveinfo", [=](TishiGiveUI& dialog) { dialog.shop = vShop; }, {.once = true});
}

void TishiGiveUI::OnStarted() {
  rebate = GiftRebate();
  prices = ReadPrices(shop->GivePrices);
  // Show has checked that the item exists, so the lookup is used directly.
  const bool lasts =
      ItemFacts::IsEquipment(shop->ItemId) || Item::GetItemByID(shop->ItemId)->Is(TbItemSubType1::战斗语音);
  View->mItem->Refresh(shop->ItemId, 1, 0);
  View->RebateTiShi->Object().SetActive(rebate < 1);
  View->mPrices->Object().SetActive(lasts);
  View->mCount->SetActive(!lasts);
  if (lasts) {
    std::vector<std::string> terms;
    // The captions keep the order of `prices`, so a tab's number serves as the index into it and
    // as the one sent to the server.
    for (const Price& price : prices) terms.push_back(PriceTag::Term(price, shop->ItemId));
    View->mPrices->SetCaptions(terms);
    View->mPrices->Open([this](int tab) {
      chosen = tab;
      ShowCost();
    });
  }
  // This draws the first cost, so it has to follow the reading of the prices and the switching of
  // mCount.
  SetCount(1);
  View->NumberAdd->BindClick([this] { SetCount(count + 1); });
  View->NumberMinus->BindClick([this] { SetCount(count - 1); });
  View->NumberInputField->ended.Add(*this, [this](const std::string& text) { SetCount(ToInt(text)); });
  View->mBackBtn->BindClick([this] { Close(); });
  View->mGiveBtn->BindClick([this] { OnClickGiveBtn(); });
  View->UnderBg_Search->BindClick([this] {
    if (GameCache::GameUserInfo->RoleFriends.empty()) return Msg::ShowMsgErr("您还没有添加好友");
    Search();
  });
  // Set before Search below, whose Init makes the list ask for its rows.
  View->GiveFriendUIWContent->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    const int id = friends[static_cast<size_t>(index)];
    const Ref<PlayerRow> row = node->Get<PlayerRow>();
    row->Show(*GameCache::GameUserInfo->FindFriend(id));
    row->Select(id == friendId);
    // The click keeps the friend's id and not the row's index, because another search rearranges
    // `friends`.
    node->GetOrAdd<UIWrapper>()->BindClick([this, id] {
      friendId = id;
      View->SelGiveInfo->Object().SetActive(true);
      View->SelGiveInfo->Show(*GameCache::GameUserInfo->FindFriend(id));
      // Redraws the rows so that the mark leaves the friend chosen before.
      View->GiveFriendUIWContent->Refresh();
    });
  });
  Search();
  OpenAnimation();
}

void TishiGiveUI::SetCount(int next) {
  // A number below 1 keeps the old count, and the field is rewritten with it. Minus at 1 stays at
  // 1; a typed 1500 becomes 999.
  if (next >= 1) count = std::min(next, Most);
  View->NumberInputField->Set(std::to_string(count));
  ShowCost();
}

Price TishiGiveUI::Cost() const {
  if (prices.empty()) return {};
  Price cost = prices[static_cast<size_t>(chosen)];
  // A unit price of 20 with a count of 3 becomes 60 for 3. With terms, the price is taken as it
  // stands.
  if (View->mCount->ActiveSelf()) cost.price *= count, cost.number = count;
  return cost;
}

void TishiGiveUI::ShowCost() {
  Price cost = Cost();
  // With a full price of 300 and a rebate of 0.5, 150 is shown as the cost, 5 as the 折 and 150 as
  // saved.
  const int full = cost.price;
  cost.price = Truncate(static_cast<float>(full) * rebate);
  View->mCost->Show(cost, shop->ItemId);
  View->RebateTiShi->Set(Format("活动期间享受{}折优惠，可节省{}钻石", rebate * 10, full - cost.price));
}

// Friends of the right sex whose number or name holds what was typed.
void TishiGiveUI::Search() {
  const std::string wanted = View->UnderBg_InputField1->text;
  friends.clear();
  for (const RoleFriend& person : GameCache::GameUserInfo->RoleFriends) {
    const bool fits = shop->Sex == static_cast<int>(GameSex::通用) || person.baseinfo.sex == shop->Sex;
    const bool found = Contains(std::to_string(person.FriendID), wanted) || Contains(person.baseinfo.name, wanted);
    // A friend who is listed twice gets one row.
    if (person.FStatus() == FriendStatus::好友 && fits && found && !std::ranges::count(friends, person.FriendID))
      friends.push_back(person.FriendID);
  }
  View->TiShi->Object().SetActive(friends.empty());
  View->TiShi->Set(GameCache::GameUserInfo->RoleFriends.empty() ? "你还没添加好友" : "没有合适的好友");
  View->GiveFriendUIWContent->Init(static_cast<int>(friends.size()));
}

void TishiGiveUI::OnClickGiveBtn() {
  constexpr int GiveIt = 4;
  const RoleFriend* const person = GameCache::GameUserInfo->FindFriend(friendId);
  // Search leaves friendId alone, so the chosen friend may be outside the list now shown.
  if (!person) return Msg::ShowMsgErr("请选择赠送好友");
  const Price cost = Cost();
  Price shown = cost;
  shown.price = Truncate(static_cast<float>(cost.price) * rebate);
  const bool counted = View->mCount->ActiveSelf();
  // Counted goods send -1 days and the count; goods with a term send its days and the number 1.
  const int days = counted ? -1 : cost.time, number = counted ? count : 1;
  Debuger::Log(
      "赠送接口:{}_m_shopDay:{}_m_shopNum:{}_m_giveindex:{}_m_shopPaice:{}_m_shopPaiceID:{}好友名:{}活动打折：{}",
      ItemFacts::Name(shop->ItemId), days, number, chosen, cost.price, cost.priceid, person->baseinfo.name, rebate);
  AskToPay(
      *this, shown, "赠送此商品给" + Plain(person->baseinfo.name),
      [=, this] {
        ServerAPI::ShopOp(GiveIt, 0, shop->ID, chosen, number, days, friendId, {*this, [this](const Reply& reply) {
                                                                                  if (!reply) return;
                                                                                  Msg::ShowMsgSucc("赠送成功！");
                                                                                  Close();
                                                                                }});
      },
      "送送送");
}
