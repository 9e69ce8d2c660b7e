/*
 * Draws one page of chips and turns presses on its slots and stock into requests. A redraw starts
 * in RefreachInfo, which leads to a fresh copy of the page from the cache, new sums and refilled
 * slots, and ends on the sheet of sums. Pressing an open slot copies it to `slot`; RightRuneBag
 * then sets `purpose`, which decides what BagUiClick does with the next chip pressed. Nothing is
 * changed here ahead of the server: a successful reply leads back to RefreachInfo, which reads
 * what Chips::Ask has stored.
 */
#include "character/chips/RuneInfoUI.h"

#include <set>

#include "character/chips/Chips.h"
#include "character/chips/RuneLuckdrowUI.h"
#include "character/chips/RunePageSelUI.h"
#include "character/chips/RuneSureUI.h"
#include "data/AttributeKind.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/Price.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"
#include "ui/TouchWidgets.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<RuneHoleItemMono> hole;
const RegisterComponent<RuneItemMono> stock;
const RegisterComponent<RuneInfoUIMono> view;
const Screens::Is screen("RuneInfoUI", [](int) { RuneInfoUI::Show(); });

enum { PutIn = 1, TakeOut, Exchange, TakeAllOut, PutAnywhere };  // of "WearRune"

}  // namespace

void RuneInfoUI::Show() { Open("runeinfo", {}, {.once = true}); }

void RuneInfoUI::OnStarted() {
  View->RuneBack->BindClick([this] { Close(); });
  View->LuckdrowBtn->BindClick([] { RuneLuckdrowUI::Show(); });
  View->Info2_NotRune_Get->BindClick([] { RuneLuckdrowUI::Show(); });  // where chips come from
  // No callback is needed: for kind 1 the other window hands the chosen page to RuneEquipShow.
  View->Rbtn->BindClick([this] { RunePageSelUI::Show(1, number, {}); });
  View->ChangeNameBtn->BindClick(
      [this] { ModRunePageNameUI::Show(number, page.PageName, [this](const std::string&) { RefreachInfo(); }); });
  View->AddBtn->BindClick([] { RunePageSelUI::BuyPage(); });
  View->AllPro_UnloadBtn->BindClick([this] {
    // The question may be answered when this window is gone, hence the reference that is tested
    // first.
    TishiSelectUI::Warn("确定要一键卸下所有芯片？", [self = Ref(this)] {
      if (self) self->Wear(TakeAllOut, 0, {});
    });
  });
  View->AllPro_BagBtn->BindClick([this] { RightRuneBag(For::AnySlot); });
  View->Info1_RemoveBtn->BindClick([this] { Wear(TakeOut, slot.RuneID, slot); });
  View->Info1_ChangeBtn->BindClick([this] { RightRuneBag(For::Exchange); });
  View->Info2_Back->BindClick([this] { LoadAllProItem(); });
  View->Info2_Change->BindClick([this] { Wear(Exchange, picked, slot); });
  View->Info2_Content->SetOnInitializeItem([this](const auto& node, int index) { FillStock(node, index); });
  // A change of currency redraws everything, so an open chip or stock sheet gives way to the sums.
  GameDelegateMgr::RegCurrencyChange(*this, [this] { RefreachInfo(); });
  RuneEquipShow(1);
}

void RuneInfoUI::RuneEquipShow(int next) {
  number = next;
  RefreachInfo();
}

void RuneInfoUI::RefreachInfo() {
  View->RuneMoney->Set(Format("{:D7}", GameCache::GameUserInfo->roleSocial->EnergyShard));
  showAndOprCenterInfo();
}

void RuneInfoUI::showAndOprCenterInfo() {
  const CharacterRunePage* const known = Chips::Page(number);
  // Copied, because a later reply replaces the cached list and a pointer into it wouldn't last. An
  // unknown number shows an empty page and not the one before.
  page = known ? *known : CharacterRunePage();
  // Has to come before the loop: it also gives AllProList the size that AddAndDelPro indexes into.
  ProSetZero();
  for (const RunePageRuneInfo& worn : page.RunePageRuneInfoList)
    if (const Item* const chip = Item::GetItemByID(worn.RuneID)) AddAndDelPro(1, *chip);
  View->Rbtn_Name->Set(Plain(page.PageName));
  for (size_t type = 0; type < View->mTypes.size(); ++type) {
    const Ref<SceneObject> row = View->mTypes[type];
    size_t shown = 0;
    for (const RuneOpenInfo& place : GameCache::runeopeninfos) {
      if (place.RuneType != static_cast<int>(type) + 1) continue;
      // The row grows by copies of its first slot and keeps them for later redraws. With one child
      // and three places, two copies are made; children beyond the last place are hidden below.
      if (shown == row->ChildCount()) SceneObject::Copy(*row->Child(0), row);
      FillSlot(*row->Child(shown++), place);
    }
    for (size_t i = shown; i < row->ChildCount(); ++i) row->Child(i)->SetActive(false);
  }
  LoadAllProItem();
}

// Slots

const RunePageRuneInfo* RuneInfoUI::SlotAt(const RuneOpenInfo& row) const {
  // Being listed isn't enough, the slot must also be open. The result points into `page`, so it
  // holds only until the next redraw.
  const auto found = std::ranges::find_if(
      page.RunePageRuneInfoList, [&](const RunePageRuneInfo& open) { return open.Open == 1 && open.Loc == row.ID; });
  return found != page.RunePageRuneInfoList.end() ? &*found : nullptr;
}

// The first number that follows one of the page's slots and is none of theirs.
int RuneInfoUI::NextOrder() const {
  // The set is sorted, so the search stops at the first gap after a known number: {1, 2, 5} gives
  // 3, {2, 3} gives 4. Only an empty set has no such number, and gives 1.
  std::set<int> orders;
  for (const RunePageRuneInfo& known : page.RunePageRuneInfoList) orders.insert(known.Order);
  const auto last = std::ranges::find_if(orders, [&](int order) { return !orders.contains(order + 1); });
  return last == orders.end() ? 1 : *last + 1;
}

// Besides the next of all, the first of each type.
bool RuneInfoUI::CanBuy(const RuneOpenInfo& row) const {
  if (page.ID == 0 || SlotAt(row)) return false;
  // Finds at least this row, which has no open slot either, so `first` may be dereferenced below.
  const auto first = std::ranges::find_if(GameCache::runeopeninfos, [&](const RuneOpenInfo& other) {
    return other.RuneType == row.RuneType && !SlotAt(other);
  });
  return row.Runeorder == NextOrder() || first->ID == row.ID;
}

void RuneInfoUI::FillSlot(SceneObject& node, const RuneOpenInfo& row) {
  const RuneHoleItemMono& cell = *node.Get<RuneHoleItemMono>();
  const RunePageRuneInfo* const open = SlotAt(row);
  const bool filled = open && open->RuneID > 0;
  // A slot is in one of five states: filled shows its icon, open and empty says so, the next to
  // buy shows its level, another that can be bought shows Warn, and the rest show Lock.
  const bool canBuy = CanBuy(row), isNext = canBuy && row.Runeorder == NextOrder();
  node.SetActive(true);
  cell.Icon->Object().SetActive(filled);
  if (filled) cell.Icon->SetSprite(ItemFacts::Icon(open->RuneID));
  cell.Warn->SetActive(canBuy && !isNext);
  cell.Lock->SetActive(!open && !canBuy);
  cell.Grade_Text->Set(isNext ? Format("{}级开启", row.OpenLv) : open && !filled ? "空位" : "");
  node.GetOrAdd<UIWrapper>()->BindClick([this, &row, mark = cell.SelImg] {
    // Looked up anew at the press and not captured, since the pointer leads into `page`, which
    // each redraw overwrites.
    const RunePageRuneInfo* const pressed = SlotAt(row);
    if (!pressed && !CanBuy(row))
      return Msg::ShowMsgColor(Format("将在{}级开启！", row.OpenLv), {{std::to_string(row.OpenLv), 6}});
    // The mark moves only after the check above, so pressing a locked slot leaves it where it was.
    if (_selectRuneBox) _selectRuneBox->SetActive(false);
    _selectRuneBox = mark;
    _selectRuneBox->SetActive(true);
    if (!pressed) return BuySlot(row);
    slot = *pressed;
    slot.RuneID > 0 ? ShowDetails() : RightRuneBag(For::Slot);
  });
}

void RuneInfoUI::BuySlot(const RuneOpenInfo& row) {
  // The row is copied for the time until the player agrees. The request names the slot by type and
  // table ID, the same ID that SlotAt compares with Loc.
  AskToPay(*this, {row.PriceType, row.PriceNum}, "开启一个芯片位么？", [this, row] {
    const Json request = Json::Of({{"type", row.RuneType}, {"loc", row.ID}, {"crpid", page.ID}});
    Chips::Ask("UserGoldOpenRune", request, {*this, [this](const Reply& reply) {
                                               if (reply) RefreachInfo();
                                             }});
  });
}

// The sheets on the right

void RuneInfoUI::InfoShowAndHide(const Ref<SceneObject>& sheet, bool compares) {
  // Showing a sheet also decides what the middle shows, so leaving a comparison needs no step of
  // its own: the default of `compares` brings the slots back.
  for (const Ref<SceneObject>& each : {View->AllPro, View->Info1, View->Info2}) each->SetActive(each == sheet);
  View->Center->SetActive(!compares);
  View->RuneChange->SetActive(compares);
}

void RuneInfoUI::ShowChip(int chip, const Ref<Image>& icon, const Ref<Text>& name, const Ref<Text>& gives) const {
  icon->SetSprite(ItemFacts::Icon(chip));
  name->Set(ItemFacts::Name(chip));
  const Item* const item = Item::GetItemByID(chip);
  gives->Set(item ? RuneProMsg(*item) : "");
}

// One sum for each kind. Kinds count from 1 and the list from 0, so kind 3 is at index 2.
void RuneInfoUI::ProSetZero() { AllProList.assign(AttributeKind::All().size(), 0); }

void RuneInfoUI::AddAndDelPro(int tptype, const Item& chip) {
  const Attribute* const row = GameCache::Attributes.Find(chip.FuncParam);
  if (!row) return;
  // A chip may improve several attributes, and each goes to its own sum. A value of 5 adds 5 with
  // `tptype` 1 and takes 5 away with another.
  for (const AttributeKind* const kind : AttributeKind::In(*row))
    AllProList[static_cast<size_t>(kind->kind) - 1] += tptype == 1 ? row->*kind->value : -(row->*kind->value);
}

std::string RuneInfoUI::RuneProMsg(const Item& chip) const { return Chips::Gives(chip); }

void RuneInfoUI::LoadAllProItem() {
  InfoShowAndHide(View->AllPro);
  std::string text;
  for (const AttributeKind& kind : AttributeKind::All())
    if (const float sum = AllProList[static_cast<size_t>(kind.kind) - 1]; sum != 0)
      text += Format("{}:　<color=#2f9e44>{}</color>\n", kind.OfChips(), kind.Amount(sum));
  View->AllPro_Content->Set(text.empty() ? "还没有装备芯片" : text);
}

void RuneInfoUI::ShowDetails() {
  InfoShowAndHide(View->Info1);
  ShowChip(slot.RuneID, View->Info1_Icon, View->Info1_Name, View->Info1_Msg);
}

void RuneInfoUI::RightRuneBag(For reason) {
  purpose = reason;
  // Forgets the choice of an earlier visit, so no row is marked and the exchange button stays
  // hidden until a chip is pressed.
  picked = 0;
  InfoShowAndHide(View->Info2, purpose == For::Exchange);
  if (purpose == For::Exchange) {
    ShowChip(slot.RuneID, View->Old_Icon, View->Old_Name, View->Old_Pro);
    View->New->SetActive(false);
    View->Tishi->SetActive(true);
  }
  View->Info2_Change->Hide();
  // Has to be set before Init, as FillStock reads `stocks` by index. Type 0 lets all types in,
  // because no slot has been chosen for AnySlot.
  stocks = Chips::Stocks(page, purpose == For::AnySlot ? 0 : slot.Type);
  View->Info2_NotRune->SetShow(stocks.empty());
  View->Info2_Content->Init(static_cast<int>(stocks.size()));
  View->Info2_Content->ScrollTo(0);
}

void RuneInfoUI::FillStock(const Ref<SceneObject>& node, int index) {
  const RunePageRuneItem owned = stocks[static_cast<size_t>(index)];
  const RuneItemMono& row = *node->Get<RuneItemMono>();
  row.Icon->SetSprite(ItemFacts::Icon(owned.RuneID));
  row.Name->Set(ItemFacts::Name(owned.RuneID));
  // The lookup may be dereferenced, because Chips::Stocks leaves out chips without an item.
  row.Pro->Set(RuneProMsg(*Item::GetItemByID(owned.RuneID)));
  row.Num->Set(Format("x{}", owned.Num));
  row.SelImg->SetActive(owned.RuneID == picked);
  node->GetOrAdd<UIWrapper>()->BindClick([this, chip = owned.RuneID] { BagUiClick(chip); });
  node->GetOrAdd<LongPressEnterUp>()->AddEvent(
      [this, owned] {
        // Selling passes through two more windows, the chip's facts and then the number to sell,
        // and this one may close meanwhile; so `self` is tested before the redraw.
        RuneSureUI::Show(RuneSureUI::Sell, {.ItemID = owned.RuneID}, {}, [self = Ref(this), owned] {
          SaleBagItemUI::Show({.itemId = owned.RuneID, .num = owned.Num}, [self] {
            if (self) self->RefreachInfo();
          });
        });
      },
      {});
}

void RuneInfoUI::BagUiClick(int chip) {
  // For a slot the press sends the request at once. For an exchange it only picks the chip, and
  // Info2_Change sends it. For any slot a place is looked for first.
  switch (purpose) {
    case For::Slot:
      return Wear(PutIn, chip, slot);
    case For::Exchange:
      picked = chip;
      ShowChip(chip, View->New_Icon, View->New_Name, View->New_Pro);
      View->New->SetActive(true);
      View->Tishi->SetActive(false);
      View->Info2_Change->Show();
      // Redraws the rows so that FillStock moves the mark to the new `picked`, which is why that
      // is set first.
      return View->Info2_Content->Refresh();
    case For::AnySlot: {
      // Sorted in a copy, to find the free slot of the chip's type with the lowest Order. If 1 is
      // filled, 2 is of another type and 3 and 4 are free, it takes 3.
      std::vector<RunePageRuneInfo> slots = page.RunePageRuneInfoList;
      std::ranges::sort(slots, {}, &RunePageRuneInfo::Order);
      const auto free = std::ranges::find_if(slots, [type = Item::GetItemByID(chip)->RuneType](const auto& place) {
        return place.Open == 1 && place.RuneID < 1 && place.Type == type;
      });
      // Without a free one the server says so.
      if (!slots.empty()) Wear(PutAnywhere, chip, free == slots.end() ? slots.front() : *free);
    }
  }
}

void RuneInfoUI::Wear(int kind, int chip, const RunePageRuneInfo& place) {
  const Json request =
      Json::Of({{"tp", kind}, {"rpid", page.ID}, {"rid", chip}, {"type", place.Type}, {"loc", place.Loc}});
  Chips::Ask("WearRune", request, {*this, [this, kind, name = ItemFacts::Name(chip)](const Reply& reply) {
                                     if (!reply) return;
                                     if (kind == TakeAllOut) Msg::ShowMsgSucc("卸载成功！");
                                     // Taking a single chip out brings no message; the redraw
                                     // shows it. The name was looked up when sending, for the
                                     // kinds that put a chip in.
                                     if (kind != TakeAllOut && kind != TakeOut)
                                       Msg::ShowMsgColor("成功装备 " + name, {{name, 3}});
                                     RefreachInfo();
                                   }});
}
