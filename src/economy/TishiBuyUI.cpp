/*
 * Sells one row of the shop table. Show turns away what can't be bought and hands the row and its
 * item to the dialog; OnStarted fills the window, and RefreshBtnShow, run again on each item
 * change, decides between the price buttons and a confirm button. Buy passes the chosen price to
 * Pay and closes the dialog once the server agrees. For voice items, `voice` tells ToggleVoice
 * whether a line is playing.
 */
#include "economy/TishiBuyUI.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "engine/audio/audio.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/ItemDetails.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/Price.h"
#include "ui/Screens.h"
#include "ui/UIAnimators.h"
#include "ui/UITool.h"

static const RegisterComponent<TishiBuyUIMono> view;
static const Screens::Is screen("TishiBuyUI", TishiBuyUI::ShowItem);

void TishiBuyUI::Show(const Shop* vShop) {
  if (!vShop) return;
  // A row of this type carries its message in desc. It is tested before OnSale, so that message
  // wins over the general one.
  if (vShop->Type1 == static_cast<int>(Shop_Tpye::购买提示类型)) return Msg::ShowMsgErr(vShop->desc);
  if (!vShop->OnSale()) return Msg::ShowMsgErr("该商品已经下架");
  const Item* const item = Item::GetItemByID(vShop->ItemId);
  if (!item) return;
  // Both are set before OnStarted, which uses them unchecked. They are bare pointers, so the table
  // rows must outlive the dialog.
  Open("tishibuy", [=](TishiBuyUI& dialog) {
    dialog.shop = vShop;
    dialog.item = item;
  });
}

void TishiBuyUI::ShowItem(int itemId) {
  // The first row in table order decides. If it is off sale, Show says so and later rows for the
  // item aren't tried.
  const auto offer = std::ranges::find(GameCache::Shops, itemId, &Shop::ItemId);
  if (offer == GameCache::Shops.end()) return Msg::Show("商店不可获取");
  Show(&*offer);
}

void TishiBuyUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  View->mOkBtn->BindClick([this] { Close(); });
  View->mItemName->Set(item->Name);
  UITool::SetScrolledText(View->mItemDec, item->Desc);
  const ItemDetails details = ItemDetails::Of(item->ID);
  const bool plain = details.bars.empty() && details.skills.empty();
  for (const Ref<Image>& picture : {View->mItemIcon, View->mLarge})
    if (auto icon = ItemFacts::Icon(item->ID)) picture->SetSprite(std::move(icon));
  // Two bars without skills leave the large picture on; a third bar or one skill turns it off.
  View->mLarge->Object().SetActive(details.skills.empty() && details.bars.size() < 3);  // there is room for it
  View->mOwned->Object().SetActive(plain && !ItemFacts::IsEquipment(item->ID));
  details.UpDateProListShow(View->mProList);
  details.ShowSkills(View->mSkillList);
  GameDelegateMgr::RegItemChange(*this, [this](const auto&) { RefreshBtnShow(); });
  RefreshBtnShow();
  const bool speaks = item->Is(TbItemSubType1::战斗语音);
  View->mPlayVoiceBtn->SetShow(speaks);
  View->mPlayVoiceBtn->BindClick([this] { ToggleVoice(); });
  if (speaks) ToggleVoice();
  OpenAnimation();
}

// What he has counts as it is now: he may have bought it already, and lost the answer.
void TishiBuyUI::RefreshBtnShow() {
  View->mOwned->Set(Format("现有{}个", ItemFacts::Owned(item->ID)));
  const RoleItem* const owned = GameCache::GameUserInfo->FindItem(item->ID);
  // An expiretime of 0 or less means owned without end. Equipment that runs out can be bought
  // again.
  const bool forGood = owned && ItemFacts::IsEquipment(item->ID) && owned->expiretime <= 0;
  const RoleInfo& me = *GameCache::GameUserInfo->roleInfo;
  const bool mayBuy = me.level >= shop->Level && me.step >= shop->Step;
  // The price buttons below need the opposite condition, so they and this button don't show
  // together.
  View->mOkBtn->SetShow(forGood || !mayBuy);
  View->mOkBtnText->Set(mayBuy ? "确定" : "等级不足");

  std::vector<Price> prices = ReadPrices(shop->Prices);
  // Two equal offers would give two buttons for the same thing. The one kept has index 0, which
  // Buy also finds in the uncut list.
  if (prices.size() > 1 && prices[0].priceid == prices[1].priceid && prices[0].price == prices[1].price &&
      prices[0].time == prices[1].time && prices[0].number == prices[1].number) {
    Debuger::Log("配的价格相同");
    prices.resize(1);
  }
  for (size_t i = 0; i < View->mBuyBtns.size(); ++i) {
    const bool shown = i < prices.size() && !forGood && mayBuy;
    View->mBuyBtns[i]->SetShow(shown);
    if (!shown) continue;
    View->mPrices[i]->Show(prices[i], item->ID);
    View->mBuyBtns[i]->BindClick([this, i] { Buy(static_cast<int>(i)); });
  }
}

void TishiBuyUI::Buy(int index) {
  constexpr int BuyIt = 2;
  // The index comes from a button that had a price, so it is in range of the same list read again.
  Pay(*this, ReadPrices(shop->Prices)[static_cast<size_t>(index)], "购买此商品", [this, index] {
    ServerAPI::ShopOp(BuyIt, 0, shop->ID, index, 0, 0, 0, {*this, [this](const Reply& reply) {
                                                             if (!reply) return;
                                                             Msg::ShowMsgSucc("购买成功！");
                                                             Close();
                                                           }});
  });
}

// Plays the line, or ends it.
void TishiBuyUI::ToggleVoice() {
  LiveForEver::Instance->AudioSource->Stop();
  if (!voice.Done()) {
    voice.Stop();
    return View->mWaves->Stop();
  }
  View->mWaves->Play();
  // This keeps the state at "playing" while the length is still unknown, so that a second click
  // stops instead of starting again.
  voice = After(30, [] {});  // until its length is known
  AudioManager::PlayAudio(item->FuncParam, {}, [self = Ref<TishiBuyUI>(this)](float seconds) {
    // The dialog may be gone when the length arrives. Otherwise the real length replaces the 30
    // seconds and ends the waves on time.
    if (!self) return;
    self->voice.Stop();
    self->voice = self->After(seconds, [self] { self->View->mWaves->Stop(); });
  });
}
