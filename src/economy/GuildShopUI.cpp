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

static constexpr int Days[] = {30, 7, -1};  // in each panel

void GuildShopUI::Show() { Open("guildshop", {}, {.once = true}); }

void GuildShopUI::OnStarted() {
  View->mCloseBtn->BindClick([this] { Close(); });
  View->mBuy->BindClick([this] { Buy(); });
  View->mInfo->SetActive(false);
  Search();
  OpenAnimation();
}

void GuildShopUI::Search() {
  FightLinkUtil::Send(
      "SearchGuildShopItem", Json::Of({}),
      {*this, [this](const Reply& reply) {
         if (!reply) return;
         for (const Json& entry : ListUnder(reply.json, "arr")) {
           const Json& good = entry["sp"];
           const int type = good["ShopType"].Int(), item = ToInt(good["ItemPara"].String());
           const size_t panel = type == 1 ? 0 : type == 2 ? 1 : 2;
           if (!Item::GetItemByID(item)) continue;
           goods[panel].push_back({good["ID"].Int(),
                                   item,
                                   {static_cast<int>(Item_ID::贡献度), ToInt(good["Price"].String()), Days[panel], 1}});
         }
         for (size_t panel = 0; panel < std::size(goods); ++panel) FillPanel(panel);
         constexpr size_t ForAWeek = 1;
         if (!goods[ForAWeek].empty()) Choose(goods[ForAWeek].front());
       }});
}

void GuildShopUI::FillPanel(size_t panel) {
  View->mPanels[panel]->SetOnInitializeItem([this, panel](const Ref<SceneObject>& node, int index) {
    const Good& good = goods[panel][static_cast<size_t>(index)];
    const GuildGoodsMono& card = *node->Get<GuildGoodsMono>();
    card.mItem->Refresh(good.item, 1, good.price.time);
    card.mItem->SetChosen(good.id == chosen.id);
    card.mItem->BindClick([this, good] { Choose(good); });
    card.mPrice->Show(good.price, good.item);
  });
  View->mPanels[panel]->Init(static_cast<int>(goods[panel].size()));
}

void GuildShopUI::Choose(const Good& good) {
  chosen = good;
  const Item& item = *Item::GetItemByID(good.item);
  View->mInfo->SetActive(true);
  View->mItem->Refresh(good.item, 1, good.price.time);
  View->mGrade->Set(Format("LV  {}", item.Level));
  UITool::SetScrolledText(View->mDesc, item.Desc);
  ItemDetails::Of(good.item).UpDateProListShow(View->mProList);
  for (size_t i = 0; i < View->mStars.size(); ++i) View->mStars[i]->SetActive(static_cast<int>(i) < item.Color);
  View->mPrice->Show(good.price, good.item);
  for (const Ref<UIWarpContent>& panel : View->mPanels) panel->Refresh();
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
