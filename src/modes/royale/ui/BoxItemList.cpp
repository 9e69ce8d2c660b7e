/*
 * Lists what lies in the box beside the player and lets him take it by click, by key or by
 * waiting. Entering or leaving a box replaces NearItemList, and OnRefreshBoxUI then fits the
 * panel, the key hint and the rows to it. While the box is open, AutoPackup takes useful things in
 * the background; closing it stops that routine.
 */
#include "modes/royale/ui/BoxItemList.h"

#include "core/Debuger.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "engine/ui/widgets.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/ui/ItemRow.h"
#include "ui/GameKeys.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<BoxItemList> registered;

// Nobody who presses the key once too often changes his good gun for a bad one.
size_t BoxItemList::ForKey() const {
  const auto isWorse = [](const CharacterItem& thing) {
    return DtsItems::IsWorse(*Item::GetItemByID(thing.ItemID), DtsItems::OwnSeat());
  };
  // If everything is worse, this is the size of the list, so callers must compare before they use
  // it as an index.
  return static_cast<size_t>(std::ranges::find_if_not(NearItemList, isWorse) - NearItemList.begin());
}

void BoxItemList::OnStarted() {
  Rows->SetOnInitializeItem([this](Ref<SceneObject> node, int i) {
    const CharacterItem& thing = NearItemList[static_cast<size_t>(i)];
    const Ref<ItemRow> row = node->Get<ItemRow>();
    row->Show(*Item::GetItemByID(thing.ItemID), 1);
    // The click keeps the ID and not the reference, because the list may be replaced before
    // anybody clicks.
    row->BindClick([index = thing.ID] { DtsItems::TakeIfLight(index); });
  });
  mOpenBtn->Hide();
  OnRefreshBoxUI();
  mOpenBtn->BindClick([this] { BoxContext->ActiveSelf() ? OnBoxUIClose() : OnBoxUIOpen(NearItemList); });
  GameDelegateMgr::RegOnEnterBox(*this, [this](const std::vector<CharacterItem>& items) {
    NearItemList = items;
    mOpenBtn->Show();
    OnRefreshBoxUI();
  });
  GameDelegateMgr::RegOnExitBox(*this, [this] {
    NearItemList.clear();
    mOpenBtn->Hide();
    OnRefreshBoxUI();
  });
}

void BoxItemList::OnRefreshBoxUI() {
  // Things without an item row go first: the code below and the row callback use the result of
  // GetItemByID without a test.
  std::erase_if(NearItemList, [](const CharacterItem& item) { return !Item::GetItemByID(item.ItemID); });
  if (BoxContext->ActiveSelf()) {
    for (const CharacterItem& thing : NearItemList) Debuger::Log("---剩余:{}", Item::GetItemByID(thing.ItemID)->Name);
    Debuger::Log("-------BoxnearItemCount：{}", NearItemList.size());
  }
  if (NearItemList.empty()) OnBoxUIClose();
  // As high as it must be, up to six rows.
  constexpr float Row = 42, Edges = 20;
  constexpr size_t Most = 6;
  const size_t next = ForKey();
  const Ref<SceneObject> key = BoxContext->Find("Key");
  key->SetActive(next < std::min(NearItemList.size(), Most));
  // The hint stands beside the row that the key would take: for index 1 it is at -26 - 42 = -68.
  key->GetRect()->SetAnchoredPosition({-12, -26 - Row * static_cast<float>(next)});
  // Three things give 42 * 3 + 20 = 146, ten stop at six rows and give 272.
  BoxContext->GetRect()->SetHeight(Row * static_cast<float>(std::clamp<size_t>(NearItemList.size(), 1, Most)) + Edges);
  Rows->Init(static_cast<int>(NearItemList.size()));
}

void BoxItemList::Unfold(bool open) {
  BoxContext->SetActive(open);
  (*mOpenBtn)["Key"]->SetShow(!open);  // the same key takes what lies on top now
  (*mOpenBtn)["Text"]->SetText(open ? "收起" : "打开");
}

void BoxItemList::OnBoxUIOpen(const std::vector<CharacterItem>& boxitem) {
  // The open button passes NearItemList itself, and a vector may be assigned to itself.
  NearItemList = boxitem;
  OnRefreshBoxUI();
  // Comes after the refresh, which folds the box when the list is empty.
  Unfold(true);
  for (const CharacterItem& thing : NearItemList) Debuger::Log("---boxitem:{}", Item::GetItemByID(thing.ItemID)->Name);
  // The old routine ends before a new one starts, so two never pack at once.
  packing.Stop();
  packing = Run(AutoPackup());
}

void BoxItemList::OnBoxUIClose() {
  packing.Stop();
  Unfold(false);
}

void BoxItemList::Packup(int itemID) {
  for (const CharacterItem& thing : NearItemList)
    if (thing.ItemID == itemID) DtsItems::TakeIfLight(thing.ID);
}

// What is of use in any case, and clothes better than his, come one after the other. Weapons he chooses himself.
Routine BoxItemList::AutoPackup() {
  constexpr int Always = 1, IfBetter = 2;
  const auto wants = [](const CharacterItem& thing) {
    const Item& item = *Item::GetItemByID(thing.ItemID);
    return item.ID == DtsItems::RevivePlate || item.Is(TbItemSubType1::机甲部件) || item.Pickup == Always ||
           (item.Pickup == IfBetter && DtsItems::IsBetter(item, DtsItems::OwnSeat()));
  };
  for (;;) {
    // The pause comes before the search, so each round looks at the list as it is now and keeps no
    // iterator across the wait. The routine ends when nothing is wanted, or at the first thing
    // that can't be taken, rather than trying it again every second.
    co_await Seconds(1);
    const auto next = std::ranges::find_if(NearItemList, wants);
    if (next == NearItemList.end()) co_return;
    if (const Item& item = *Item::GetItemByID(next->ItemID); item.Pickup == IfBetter)
      Debuger::Log("---{}拥有 等级拾取：{}LV:{}", DtsItems::Worn(DtsItems::OwnSeat(), item.Subtype1) ? "已" : "未",
                   item.Name, item.PickLevel);
    if (!DtsItems::TakeIfLight(next->ID)) co_return;
  }
}

void BoxItemList::OnFrame() {
  if (BoxContext->ActiveSelf() && GameKey::WentDown(KeyAct::Take) && ForKey() < NearItemList.size())
    DtsItems::TakeIfLight(NearItemList[ForKey()].ID);
}
