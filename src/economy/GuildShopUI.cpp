/*
 * Sells goods for team contribution in three panels. Search fetches the offer, sorts it into
 * `goods` and fills the panels; a press on a card goes to Choose, which shows the details, and Buy
 * pays for whatever Choose stored last. Search only appends to `goods`, so a second run on the
 * same window would list everything twice.
 */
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

// Weapons, headgear, and tops or shoes have a colour each; every other kind falls to the last one.
static Colour ColourOf(const Item& item) {
  constexpr Colour colors[] = {Colour::Bytes(129, 171, 11), Colour::Bytes(188, 103, 81), Colour::Bytes(71, 83, 206),
                               Colour::Bytes(197, 114, 42)};
  if (item.Is(TbItemSubType1::武器)) return colors[0];
  if (item.Is(TbItemSubType1::头饰)) return colors[1];
  return colors[item.Is(TbItemSubType1::上衣) || item.Is(TbItemSubType1::鞋子) ? 2 : 3];
}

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
           // ShopType 1 goes to panel 0 and 2 to panel 1; any other type lands in panel 2. The
           // panel also sets the term, so a good of type 2 at price 50 becomes a Price of 50 for 7
           // days.
           const size_t panel = type == 1 ? 0 : type == 2 ? 1 : 2;
           // Choose dereferences the item without a check, so unknown ones must not get into
           // `goods`.
           if (!Item::GetItemByID(item)) continue;
           goods[panel].push_back({good["ID"].Int(),
                                   item,
                                   {static_cast<int>(Item_ID::贡献度), ToInt(good["Price"].String()), Days[panel], 1}});
         }
         for (size_t panel = 0; panel < std::size(goods); ++panel) FillPanel(panel);
         constexpr size_t ForAWeek = 1;
         // The first card for seven days is chosen at the start; if there is none, mInfo stays
         // hidden until a press.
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
  for (const Ref<Image>& back : View->mColors) back->SetColour(ColourOf(item));
  ItemDetails::Of(good.item).UpDateProListShow(View->mProList);
  for (size_t i = 0; i < View->mStars.size(); ++i) View->mStars[i]->SetActive(static_cast<int>(i) < item.Color);
  View->mPrice->Show(good.price, good.item);
  // Redraws the cards so that the mark leaves the old one, which may be in another panel.
  for (const Ref<UIWarpContent>& panel : View->mPanels) panel->Refresh();
}

void GuildShopUI::Buy() {
  // 0 is the ID before anything was chosen.
  if (chosen.id == 0) return;
  AskToPay(*this, chosen.price, "购买此商品", [this] {
    FightLinkUtil::Send("BuyGuildShopItem", Json::Of({{"siid", chosen.id}}), {*this, [](const Reply& reply) {
                                                                                if (reply)
                                                                                  Msg::ShowMsgSucc("购买成功！");
                                                                              }});
  });
}
