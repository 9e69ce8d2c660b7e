/*
 * Lists the items of one kind and shows the chosen one with the actions that fit it. A tab or page
 * leads to ShowKind, which sets `kind`, rebuilds `list` and picks an item; ShowProperty and
 * ShowActions then draw whatever `chosen` names. Off the range, wearing and opening go to the
 * server, and the window redraws when the item and equip delegates fire. On the range the list is
 * every weapon in the item table, and `weaponOnRange` takes the place of the worn flag.
 */
#include "character/bag/BagUI3.h"

#include "character/bag/EquipExchangeUI.h"
#include "character/bag/GiftOpenUI.h"
#include "character/bag/ItemInfoUI.h"
#include "core/EventHandlerManager.h"
#include "core/SystemTime.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "figures/TryOn.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/ItemDetails.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/Tabs.h"
#include "ui/UITool.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<BagItemMono> cell;
const RegisterComponent<BagUI3Mono> view;
const Screens::Is screen("BagUI3", [](int) { BagUI3::Show(); });

using ItemKind = TbItemSubType1;
// Indexed by the tab's number. The entry at Fashion isn't read, since that tab takes its kinds
// from Outfits.
constexpr ItemKind Menus[] = {ItemKind::武器, ItemKind::头饰, ItemKind::套装,
                              ItemKind::特殊};  // the second one has pages
// The order is shared with the pages of mMenuType2 and with mEquipIcons after the weapon, so a
// change here must be made in all three.
constexpr ItemKind Outfits[] = {ItemKind::头饰, ItemKind::上衣, ItemKind::鞋子, ItemKind::背饰, ItemKind::足迹};
constexpr int Fashion = 1;

// The second condition matters to LendWeapons, which dereferences GetSelfInfo() without a check of
// its own.
bool OnRange() { return GameCache::RoomInfo->MFightStyle() == FightStyle::靶场 && GameCache::RoomInfo->GetSelfInfo(); }

bool Shows(ItemKind kind, const Item& item) {
  if (kind == ItemKind::特殊) return item.Is(ItemKind::特殊) || item.Is(ItemKind::经验卡) || item.Is(ItemKind::金币卡);
  return item.Is(kind);
}

// What is worn first, then what lasts, the longest first.
bool SortList(const RoleItem& a, const RoleItem& b) {
  // Tuples compare from the left and false sorts before true. Among unworn things, an expiretime
  // of 0 gives (true, false, 0) and leads; 2000 gives (true, true, -2000) and so comes before 1000
  // with (true, true, -1000).
  const auto rank = [](const RoleItem& item) {
    const bool forEver = item.expiretime <= 0;
    return std::tuple(item.wear != 1, !forEver, forEver ? 0 : -item.expiretime);
  };
  return rank(a) < rank(b);
}

bool CheckItemCanUse(const Item& item) {
  return item.Subtype2 == static_cast<int>(TbItemSubType2::道具) || item.Is(ItemKind::经验卡) ||
         item.Is(ItemKind::金币卡);
}
bool IsGift(const Item& item) { return item.Subtype2 == static_cast<int>(TbItemSubType2::礼包); }

}  // namespace

void BagUI3::Show(std::function<void()> closeBack) {
  Open("bagui3", [closeBack = std::move(closeBack)](BagUI3& window) { window.closeBack = closeBack; }, {.once = true});
}

void BagUI3::OnStarted() {
  if (!OnRange()) AudioManager::ChangeMusic(AudioName::背包);  // no window there would change it back
  View->TopRightBack->BindClick([this] { CloseBag(); }, false);
  WaitToEnable(View->TopRightBack);
  View->ButtomRightInfoEquip->BindClick([this] { Equip(); });
  View->ButtomRightInfoBuy->BindClick([this] { Screens::Open("XufeiUI", chosen); });
  View->ButtomRightInfoOpen->BindClick([this] { OpenGift(); });
  View->ButtomRightInfoOtherUse->BindClick([this] { Use(); });
  View->ToShop->BindClick([] { Screens::Open("ShopUI2"); });
  View->mRecast->BindClick([this] { Screens::Open("RecastUI", chosen); });
  View->mList->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) { FillCell(node, index); });

  // ShowKind resets the choice, so after a change of items the first entry is chosen and the list
  // is back at its top.
  GameDelegateMgr::RegItemChange(*this, [this](const auto&) { ShowKind(kind); });
  GameDelegateMgr::RegEquipChange(*this, [this] { RefreshEquipIcon(); });
  OpenAnimation();
  RefreshEquipIcon();
  View->ModelImg->Show();
  // The range has no tabs to start the first list, so LendWeapons does that itself.
  if (OnRange()) return LendWeapons();
  View->mMenuType->Open([this](int tab) {
    constexpr float Edge = 16, Pages = 52;  // units above the list
    WipePages(tab == Fashion);
    Rect& area = *View->mList->Object().GetRect();
    // Only the upper edge moves: y is -52 with the pages and -16 without, which leaves 36 more
    // units for them.
    area.SetOffsetMax({area.OffsetMax().x, tab == Fashion ? -Pages : -Edge});
    if (tab == Fashion)
      View->mMenuType2->Open([this](int page) { ShowKind(Outfits[page]); });
    else
      ShowKind(Menus[tab]);
  });
  Slides(View->mMenuType->Object(), {0, -100}, 0.4f, OutQuad, OutBack);
}

void BagUI3::LendWeapons() {
  // Set before ShowKind below, because Belongings compares each weapon with it to find the worn
  // one.
  weaponOnRange = GameCache::RoomInfo->GetSelfInfo()->UserEquips.WeaponID;
  View->Menu->SetActive(false);
  View->ToWeapons->Show();
  View->ToWeapons->BindClick([this] {
    // The capture copies the old callback before the member is overwritten, so the caller's
    // callback still runs, and WeaponsUI opens after it.
    closeBack = [then = closeBack] {
      if (then) then();
      Screens::Open("WeaponsUI");
    };
    CloseBag();
  });
  ShowKind(ItemKind::武器);
}

// Fashion's pages come from the left, and go back there.
void BagUI3::WipePages(bool in) {
  constexpr float Width = 340, Takes = 0.4f;
  const Ref<SceneObject> pages = View->mMenuType2->Object();
  const float height = pages->GetRect()->Size().y;
  // Growing pages must be active from the start, while shrinking ones stay active until the tween
  // ends.
  if (in) pages->SetActive(true);
  Tween::Size(pages, {in ? Width : 0, height}, Takes).Then([this, pages] {
    // The tab is looked at again when the tween ends: if the player has returned to Fashion in
    // those 0.4 seconds, the pages must stay.
    if (View->mMenuType->Chosen() != Fashion) pages->SetActive(false);
  });
}

void BagUI3::CloseBag() {
  AudioManager::PlayAudio(AudioName::返回);
  CloseAnimation([this] {
    // Copied to a local because the callback runs after Close(), when the window's own member can
    // no longer be relied on.
    const std::function<void()> then = closeBack;
    Close();
    if (then) then();
  });
}

// The list

void BagUI3::ShowKind(TbItemSubType1 next) {
  kind = next;
  // No entry is found for 0, so ItemChangeCallBack falls back to the first one of the new kind.
  chosen = 0;
  ItemChangeCallBack();
  View->mList->ScrollTo(0);
}

std::vector<RoleItem> BagUI3::Belongings() const {
  std::vector<RoleItem> items;
  if (OnRange()) {
    // The range ignores `kind` and what is owned: each weapon of the table becomes a made-up entry
    // with a count of 1.
    for (const Item& weapon : GameCache::Items)
      if (weapon.Is(ItemKind::武器))
        items.push_back({.itemId = weapon.ID, .num = 1, .wear = weapon.ID == weaponOnRange});
    return items;
  }
  for (const RoleItem& owned : GameCache::GameUserInfo->roleItemList) {
    const Item* const item = Item::GetItemByID(owned.itemId);
    // Entries without a row in the item table are dropped here, which is why ShowActions can
    // dereference GetItemByID.
    if (item && owned.num > 0 && Shows(kind, *item)) items.push_back(owned);
  }
  // The special tab keeps the order of roleItemList; elsewhere the stable sort keeps that order
  // among equals.
  if (kind != ItemKind::特殊) std::ranges::stable_sort(items, SortList);
  return items;
}

void BagUI3::ItemChangeCallBack() {
  // Replaced before Init, since FillCell reads `list` by index. Pointers from an earlier Chosen()
  // are invalid from here on.
  list = Belongings();
  // A choice that is still listed stays. With 7 chosen and a new list of 3 and 5, the choice
  // becomes 3; with an empty list it becomes 0.
  if (!Chosen()) chosen = list.empty() ? 0 : list.front().itemId;
  View->mList->Init(static_cast<int>(list.size()));
  View->ButtomRightTiShi->SetActive(list.empty());
  View->ButtomRightInfo->SetActive(!list.empty());
  ShowProperty();
}

void BagUI3::FillCell(const Ref<SceneObject>& node, int index) {
  const RoleItem& owned = list[static_cast<size_t>(index)];
  BagItemMono& row = *node->Get<BagItemMono>();
  const bool expired = owned.Expired(SystemTime::syncTimeSecond());
  row.mItem->Refresh(owned);
  row.mItem->SetChosen(owned.itemId == chosen);
  // The click keeps the id, not the reference, because `list` may have been replaced by the time
  // it comes.
  row.mItem->BindClick([this, id = owned.itemId] { ItemClick(id); });
  row.mItem->mItemTime->SetShow(!expired && !OnRange());
  row.Expired->SetActive(expired);
  row.mWorn->SetActive(owned.wear == 1);
}

void BagUI3::ItemClick(int itemId) {
  chosen = itemId;
  View->mList->Refresh();
  ShowProperty();
}

// Points into `list`, or is null when the id isn't there. If an id occurs twice, the first entry
// counts.
const RoleItem* BagUI3::Chosen() const {
  const auto found = std::ranges::find(list, chosen, &RoleItem::itemId);
  return found != list.end() ? &*found : nullptr;
}

// The chosen item

void BagUI3::ShowProperty() {
  // The tab decides this, not the item: everything under the special tab leaves the figure
  // unarmed.
  View->ModelImg->ChangeAnimation(kind == ItemKind::特殊 || !chosen ? TryOn::Unarmed : chosen);
  const RoleItem* const owned = Chosen();
  const Item* const item = owned ? Item::GetItemByID(owned->itemId) : nullptr;
  // The old details stay in place, but with an empty list ItemChangeCallBack has already hidden
  // their panel.
  if (!item) return;
  View->mName->Set(item->Name);
  View->mIcon->SetSprite(ItemFacts::Icon(item->ID));
  View->mNum->Set(ItemFacts::IsEquipment(item->ID) ? "" : Format("X{}", owned->num));
  const bool isTold = ItemFacts::IsEquipment(item->ID) || CheckItemCanUse(*item) || IsGift(*item);
  UITool::SetScrolledText(View->mAbout, isTold ? item->Desc : std::string());
  const ItemDetails details = ItemDetails::OfOwn(item->ID);
  details.UpDateProListShow(View->mProList);
  details.ShowSkills(View->mSkillList);
  ShowActions(*owned);
}

void BagUI3::ShowActions(const RoleItem& owned) {
  const Item& item = *Item::GetItemByID(owned.itemId);
  const bool wearable = ItemFacts::IsEquipment(owned.itemId), worn = owned.wear == 1;
  const bool expired = owned.Expired(SystemTime::syncTimeSecond());
  // A wearable thing gets exactly one of these three: the worn mark, the renewal if it has
  // expired, or the equip button. Something worn shows the mark even after it has expired.
  View->ButtomRightInfoyzb->SetShow(wearable && worn);
  View->ButtomRightInfoBuy->SetShow(wearable && !worn && expired);
  View->ButtomRightInfoEquip->SetShow(wearable && !worn && !expired);
  View->ButtomRightInfoOpen->SetShow(IsGift(item));
  View->ButtomRightInfoOtherUse->SetShow(!wearable && CheckItemCanUse(item));
  View->mRecast->SetShow(item.Is(ItemKind::武器) && !expired && !OnRange());
}

void BagUI3::RefreshEquipIcon() {
  const auto worn = UITool::GetCharacterEquipList();
  for (size_t i = 0; i < View->mEquipIcons.size(); ++i) {
    ShowItemBaseMono& place = *View->mEquipIcons[i];
    const bool taken = ItemFacts::Exists(worn[i]);
    place.mItemIamge->Object().SetActive(taken);
    place.Object().Find("Kind")->SetActive(!taken);
    place.Refresh(worn[i], 1, 0);
    // The item is captured by value, so each change of equipment must bind the clicks again; the
    // equip delegate sees to that.
    place.BindClick([this, item = worn[i], index = static_cast<int>(i)] {
      ItemFacts::Exists(item) ? ItemInfoUI::Show(item, index) : ShowWhatFits(index);
    });
  }
}

// After the weapon's place come those of the pages of outfits, in their order.
void BagUI3::ShowWhatFits(int place) {
  if (OnRange()) return;
  // The tab goes first because its handler is what opens the pages. Place 3 gives page 2, which is
  // the shoes in Outfits.
  View->mMenuType->Choose(place == 0 ? 0 : Fashion);
  if (place > 0) View->mMenuType2->Choose(place - 1);
}

void BagUI3::Equip() {
  const RoleItem* const owned = Chosen();
  if (!owned || owned->wear == 1) return;
  if (OnRange()) {
    // Must precede ItemChangeCallBack, which rebuilds the list and marks this weapon as worn while
    // keeping it chosen.
    weaponOnRange = chosen;
    EventHandlerManager::RaiseWeaponChange(chosen);
    return ItemChangeCallBack();
  }
  constexpr int Wear = 2;
  ServerAPI::ItemOp(Wear, chosen, 0, 0);  // what changes is pushed
}

void BagUI3::OpenGift() {
  const RoleItem* const gift = Chosen();
  if (!gift || gift->num < 1) return Msg::ShowMsgErr("礼包不存在！");
  const GiftBag* const row = GameCache::GiftBag.Find(chosen);
  // Without a row, or with nothing to select, the contents are fixed and the gift can be opened
  // directly.
  if (!row || row->Selectquantity < 1) return GiftOpenUI::Show(chosen, chosen, {});
  std::vector<int> choices;
  for (const std::string_view entry : Split(row->itemId, ","))
    choices.push_back(UITool::GetGradeRewardIds(entry).at(0));
  EquipExchangeUI::Show(gift->num, choices, [box = chosen, choices](int item) {
    constexpr int Open = 6;
    // The server is told the position in the row's itemId, not the item. If the entries yield 11,
    // 12 and 13, choosing 13 sends 2. The position is looked up in the full `choices`, since the
    // exchange window drops unknown items from its own copy. An item of 0 sends nothing.
    if (item) ServerAPI::ItemOp(Open, box, 0, static_cast<int>(std::ranges::find(choices, item) - choices.begin()));
  });
}

void BagUI3::Use() {
  // The bag stays open unless GetGoto returns true.
  if (const Item* const item = Item::GetItemByID(chosen); item && UITool::GetGoto(*item)) Close();
}
