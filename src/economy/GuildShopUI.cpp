#include "economy/GuildShopUI.h"

#include "data/Take.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<GuildGoodsMono> row;
static const RegisterComponent<GuildShopUIMono> view;
static const Screens::Is screen("GuildShopUI", [](int) { GuildShopUI::Show(); });

static constexpr int Days[] = {30, 7, -1};  // of each sheet

void GuildShopUI::OnStarted() {
  View->mCloseBtn->BindClick([this] { Close(); });
  View->mBuy->BindClick([this] { Buy(); });
  View->mInfo->SetActive(false);
  constexpr int ForAWeek = 1;
  View->mSheets->Open([this](int) { ShowSheet(); }, ForAWeek);
  Search();
  OpenAnimation();
}

void GuildShopUI::Search() {
  FightLinkUtil::Send(
      "SearchGuildShopItem", Json::Of({}),
      {*this, [this](const Reply& reply) {
         if (!reply) return goods.empty() ? Close() : void();
         goods.clear();
         for (const Json& entry : ListUnder(reply.json, "arr")) {
           const Json& good = entry["sp"];
           const int type = good["ShopType"].Int(), sheet = type == 1 || type == 2 ? type - 1 : 2;
           const int item = ToInt(good["ItemPara"].String());
           if (!Item::GetItemByID(item)) continue;
           goods.push_back({good["ID"].Int(),
                            sheet,
                            item,
                            {static_cast<int>(Item_ID::贡献度), ToInt(good["Price"].String()), Days[sheet], 1}});
         }
         ShowSheet();
       }});
}

// The first good of a sheet is chosen with it.
void GuildShopUI::ShowSheet() {
  std::vector<Good> shown;
  for (const Good& good : goods)
    if (good.sheet == View->mSheets->Chosen()) shown.push_back(good);
  if (!shown.empty() && chosen.sheet != shown[0].sheet) chosen = {};
  View->mGoods->SetOnInitializeItem([this, shown](const Ref<SceneObject>& node, int index) {
    const Good& good = shown[static_cast<size_t>(index)];
    const GuildGoodsMono& card = *node->Get<GuildGoodsMono>();
    card.mItem->Refresh(good.item, 1, good.price.time);
    card.mItem->SetChosen(good.id == chosen.id);
    card.mItem->BindClick([this, good] { Choose(good); });
    card.mPrice->Show(good.price, good.item);
  });
  View->mGoods->Init(static_cast<int>(shown.size()));
  if (!shown.empty() && chosen.id == 0) Choose(shown[0]);
}

void GuildShopUI::Choose(const Good& good) {
  chosen = good;
  const Item& item = *Item::GetItemByID(good.item);
  View->mInfo->SetActive(true);
  View->mItem->Refresh(good.item, 1, good.price.time);
  View->mGrade->Set(item.Level > 0 ? Format("LV  {}", item.Level) : std::string());
  UITool::SetScrolledText(View->mDesc, item.Desc);
  ItemDetails::Of(good.item).ShowBars(View->mProList);
  for (size_t i = 0; i < View->mStars.size(); ++i) View->mStars[i]->SetActive(static_cast<int>(i) < item.Color);
  View->mPrice->Show(good.price, good.item);
  View->mGoods->Refresh();
}

void GuildShopUI::Buy() {
  if (chosen.id == 0) return;
  Pay(*this, chosen.price, "购买此商品", [this] {
    FightLinkUtil::Send("BuyGuildShopItem", Json::Of({{"siid", chosen.id}}), {*this, [](const Reply& reply) {
                                                                                if (reply)
                                                                                  Msg::ShowMsgSucc("购买成功！");
                                                                              }});
  });
}
