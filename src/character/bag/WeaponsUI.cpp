/*
 * Shows the weapons the server lists and lets the player take one in hand. The reply to
 * SearchShopItem fills `ShopList`, a click on a cell sets `spid` and `itemid` together, and
 * ShowProperty fills the details and asks how much time is left. Taking raises the weapon change
 * event and closes the window.
 */
#include "character/bag/WeaponsUI.h"

#include "core/Debuger.h"
#include "core/EventHandlerManager.h"
#include "core/UtilTool.h"
#include "data/Item.h"
#include "data/Take.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/ItemDetails.h"
#include "ui/ItemFacts.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UIWarpContent.h"

static const Screens::Is screen("WeaponsUI", [](int) { WeaponsUI::Show(); });

void WeaponsUI::Show() { Open("weapons", {}, {.once = true}); }

void WeaponsUI::OnStarted() {
  constexpr float Page = 720;  // units
  UIWrapper& window = *Window();
  // Found first, because the binding of its button below and the later replies go through it.
  Neirong = window["TopCenter/Neirong"];
  list = window["Bottom/Scroll View"]->Object().Get<UIWarpContent>();
  for (const char* const way : {"Image", "Bottom/Close"}) window[way]->BindClick([this] { Close(); });
  // The two buttons move the content one page of 720 units, right to go back and left to go on.
  window["Bottom/up"]->BindClick([this] { list->scroll->Scroll({Page, 0}); });
  window["Bottom/next"]->BindClick([this] { list->scroll->Scroll({-Page, 0}); });
  (*Neirong)["buy"]->BindClick([this] { Take(); });
  list->scroll->changed.Add(*this, [this](Vec2) { onValueChanged(); });
  SearchShopItem();
}

void WeaponsUI::SearchShopItem() {
  FightLinkUtil::Send("SearchShopItem", Json::Of({}), {*this, [this](const Reply& reply) {
                                                         if (reply) ShowShopItem(reply.json);
                                                       }});
}

void WeaponsUI::ShowShopItem(const Json& reply) {
  constexpr int Weapons = 1;
  // The details stay hidden until a weapon is clicked, so the button inside them can't be used
  // before `itemid` is set.
  Neirong->Hide();
  ShopList.clear();
  for (const Json& good : ListUnder(reply, "arr"))
    if (good["shoptype"].Int() == Weapons && ItemFacts::Exists(good["iid"].Int()))
      ShopList.push_back({good["id"].Int(), good["iid"].Int()});
  LoadListItem();
}

void WeaponsUI::LoadListItem() {
  constexpr float Chosen = 1.2f;
  list->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    const Entry& entry = ShopList[static_cast<size_t>(index)];
    ShowItemBaseMono& cell = *node->GetBelow<ShowItemBaseMono>();
    cell.Refresh(entry.iid, 1, 0);
    cell.SetChosen(entry.id == spid);
    cell.Object().SetLocalScale(Vec3(entry.id == spid ? Chosen : 1));
    // The entry is copied, since `ShopList` is cleared and filled again by each reply.
    cell.BindClick([this, entry] { ItemClick(entry); });
  });
  list->Init(static_cast<int>(ShopList.size()));
  // Called by hand so that the arrows are right before the first scroll.
  onValueChanged();
}

// There is a way back once he has left the beginning, and a way on until the end.
void WeaponsUI::onValueChanged() {
  // The content's x falls as the player goes on. With a width of 2000, the way on lasts until x
  // reaches 730 - 2000 = -1270. At x = 0 only the way on is shown, and at -1400 only the way back.
  constexpr float Begin = -10, End = 730;
  const Rect& content = *list->scroll->content;
  const float x = content.AnchoredPosition().x;
  (*Window())["Bottom/up"]->SetShow(x < Begin);
  (*Window())["Bottom/next"]->SetShow(x >= Begin || x > End - content.Size().x);
}

void WeaponsUI::ItemClick(const Entry& entry) {
  spid = entry.id;
  itemid = entry.iid;
  Debuger::Log("_id{}", spid);
  Debuger::Log("___{}", itemid);
  // Draws the cells again so that the mark and the larger scale move to the new choice.
  list->Refresh();
  ShowProperty();
}

void WeaponsUI::ShowProperty() {
  const Item& weapon = *Item::GetItemByID(itemid);
  Neirong->Show();
  (*Neirong)["name"]->SetText(weapon.Name);
  (*Neirong)["wuqi/icon"]->SetSprite(ItemFacts::Icon(weapon.ID));
  // A Color of 2 shows star1 and star2 and hides star3.
  for (int star = 1; star <= 3; ++star) (*Neirong)[Format("star{}", star)]->SetShow(star <= weapon.Color);
  const ItemDetails details = ItemDetails::OfOwn(weapon.ID);
  details.UpDateProListShow(Neirong->Object().AllBelow<ItemProMono>());
  details.ShowSkills(Neirong->Object().AllBelow<SkillInfoMono>());
  SearchShop();
}

void WeaponsUI::SearchShop() {
  FightLinkUtil::Send("CheckShopItemInfo", Json::Of({{"siid", spid}}),
                      {*this, [this, asked = spid](const Reply& reply) {
                         // The player may have clicked another weapon while waiting. Its `spid`
                         // then differs from the one asked about, and the late answer is dropped.
                         if (!reply || asked != spid) return;
                         for (const Json& held : ListUnder(reply.json, "arr")) {
                           // The time is shown only if `ps` is true and something is left. If
                           // several entries come, the last one decides.
                           const int64_t left = held["times"].Long();
                           (*Neirong)["time"]->SetShow(held["ps"].Bool() && left != 0);
                           (*Neirong)["time/Text"]->SetText(UtilTool::ComputationTime(left));
                         }
                       }});
}

void WeaponsUI::Take() {
  // Passes the item's id, not the shop's, just as the bag does on the range.
  EventHandlerManager::RaiseWeaponChange(itemid);
  Close();
}
