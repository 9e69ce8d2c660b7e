/*
 * Shows the player's bag and the things near him, and turns his choice into calls to DtsItems.
 * Changes of bag, equipment or box lead to RefreashBagInfo, which builds both lists anew, finds
 * the chosen row again and then fills the view. The choice is shared state: `selected` is a copy
 * of a row, and isNearSelected tells which list it came from. Select and Inspect change it first
 * and redraw afterwards, because Fill reads it to mark a row.
 */
#include "modes/royale/ui/DTSFightBagUI.h"

#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "modes/royale/DTSMapItemManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/ui/DTSFightingUI.h"
#include "modes/royale/ui/ItemRow.h"
#include "ui/ItemDetails.h"
#include "ui/Msg.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<DTSFightBagUIMono> registered;

void DTSFightBagUI::Show() { Open("dtsfightbagui", {}, {.once = true}); }

void DTSFightBagUI::OnStarted() {
  View->DiscardTishi->SetActive(false);
  View->UIBack->BindClick([this] { Close(); });
  View->UsedBtn->BindClick([this] { Use(); });
  View->DiscardBtn->BindClick([this] { AskHowMany(); });
  View->PickBtn->BindClick([this] {
    // A row gets its first thing as soon as it is made, so things[0] exists whenever something is
    // selected.
    if (selected) DtsItems::TakeIfLight(selected->things[0]);
  });
  View->DiscardTishi_Cancel->BindClick([this] { View->DiscardTishi->SetActive(false); });
  View->DiscardTishi_Half->BindClick([this] { View->JDTSlider->Set(0.5f); });
  View->DiscardTishi_Sure->BindClick([this] { Discard(); });
  View->JDTSlider->changed.Add(*this, [this](float) { View->Value->Set(std::to_string(Chosen())); });
  View->warpContent_Bag->SetOnInitializeItem(
      [this](Ref<SceneObject> node, int i) { Fill(node, bag[static_cast<size_t>(i)], false); });
  View->warpContent_Near->SetOnInitializeItem(
      [this](Ref<SceneObject> node, int i) { Fill(node, around[static_cast<size_t>(i)], true); });
  const auto refresh = [this] { RefreashBagInfo(); };
  GameDelegateMgr::RegDTSFightBagChange(*this, [refresh] {
    Debuger::Log("刷新背包显示");
    refresh();
  });
  GameDelegateMgr::RegDTSFightEquipChange(*this, refresh);
  GameDelegateMgr::RegDTSFightHujiaChange(*this, [this] { RefreshHujia(); });
  // The items passed along are ignored, since the refresh asks DTSMapItemManager itself.
  GameDelegateMgr::RegOnEnterBox(*this, [this](const std::vector<CharacterItem>&) { RefreashBagInfo(); });
  GameDelegateMgr::RegOnExitBox(*this, refresh);
  RefreashBagInfo();
}

// Equal things in the bag share a row.
void DTSFightBagUI::RefreashBagInfo() {
  bag.clear();
  around.clear();
  for (const DTSItem* thing : DtsItems::HeldBy(DtsItems::OwnSeat())) {
    const Item* const item = Item::GetItemByID(thing->ItemId);
    // Worn things are shown elsewhere and don't belong in the list. The thing whose index is the
    // seat's negative, -3 for seat 3, is left out as well.
    if (!item || thing->Equiped || thing->Index == -DtsItems::OwnSeat()) continue;
    // Rows are matched by the address of the item's table row, so two things share a row exactly
    // when they have the same one.
    const auto known = std::ranges::find(bag, item, &Row::item);
    (known == bag.end() ? bag.emplace_back(item) : *known).things.push_back(thing->Index);
  }
  for (const CharacterItem& thing : DTSMapItemManager::Near())
    if (const Item* const item = Item::GetItemByID(thing.ItemID)) around.push_back({item, {thing.ID}});
  // What is chosen stays so while there is some of it.
  const std::vector<Row>& rows = isNearSelected ? around : bag;
  // In the bag the item decides, as its things may change: a row of 4 and 9 stays chosen after 9
  // is dropped. Nearby each thing has its own row, so there the indices decide.
  const auto same = std::ranges::find_if(rows, [this](const Row& row) {
    return selected && (isNearSelected ? row.things == selected->things : row.item == selected->item);
  });
  // Copied before the lists are drawn, so that Fill marks the right row. A pointer into the lists
  // would not survive the next refresh, which clears them.
  selected = same == rows.end() ? std::nullopt : std::optional(*same);
  ShowButtons();
  View->warpContent_Bag->Init(static_cast<int>(bag.size()));
  View->warpContent_Near->Init(static_cast<int>(around.size()));
  View->Empty->SetActive(bag.empty());
  View->NearEmpty->SetActive(around.empty());
  const DtsItems::Load load = DtsItems::LoadOf(DtsItems::OwnSeat());
  View->Weight->Set(Format("负重 {}/{}", load.mass, load.most));
  Debuger::Log("--负重：{}/{}", load.mass, load.most);
  RefreshMainWeapon();
  RefreshHujia();
}

void DTSFightBagUI::RefreshMainWeapon() {
  const Item* const weapon = Item::GetItemByID(GameCache::RoomInfo->GetSelfInfo()->UserEquips.WeaponID);
  View->EquipInfo->SetActive(weapon != nullptr);
  if (weapon) {
    View->MainWeaponUI->Show(*weapon, 1);
    View->MainWeaponUI->BindClick([this, weapon] { Inspect(*weapon); });
    // What he has chosen keeps the details panel; the weapon gets it only when nothing is chosen.
    ShowProperty(selected ? *selected->item : *weapon);
  }
}

void DTSFightBagUI::RefreshHujia() {
  const DTSItem* const armour = DtsItems::Worn(DtsItems::OwnSeat(), static_cast<int>(TbItemSubType1::护甲));
  const Item* const row = armour ? Item::GetItemByID(armour->ItemId) : nullptr;
  View->HujiaUI->SetActive(row != nullptr);
  if (!row) return;
  Debuger::Log("Bag护甲变化");
  View->HujiaIcon->Show(*row, 1);
  View->HujiaIcon->BindClick([this, row] { Inspect(*row); });
  View->HujiaAddition->Set(Format("{}%", row->Addition));
  RefreahHujiaFillAmount();
}

// He may be shot at meanwhile.
void DTSFightBagUI::OnFrame() {
  // Looks again every third frame, so damage to the armour shows without any event.
  if (Time::Frame() % 3 == 0) RefreahHujiaFillAmount();
}

void DTSFightBagUI::RefreahHujiaFillAmount() {
  const DTSItem* const armour = DtsItems::Worn(DtsItems::OwnSeat(), static_cast<int>(TbItemSubType1::护甲));
  const Item* const row = armour ? Item::GetItemByID(armour->ItemId) : nullptr;
  if (!row) return;
  // HP is a percentage: 50 with an AdditionParam of 120 fills half of the bar and reads 60/120.
  View->HujiaField->SetFill(static_cast<float>(armour->HP) * 0.01f);
  View->HujiaValue->Set(Format("{}/{}", armour->HP * row->AdditionParam / 100, row->AdditionParam));
}

void DTSFightBagUI::Fill(Ref<SceneObject> node, const Row& row, bool isNear) {
  const Ref<ItemRow> view = node->Get<ItemRow>();
  view->Show(*row.item, static_cast<int>(row.things.size()));
  view->xuanzhong->SetActive(selected && selected->things == row.things);
  // The row is captured by value, because `bag` and `around` are cleared at each refresh while the
  // click may come later.
  view->BindClick([this, row, isNear] { Select(row, isNear); });
}

void DTSFightBagUI::Select(const Row& row, bool isNear) {
  selected = row;
  isNearSelected = isNear;
  View->warpContent_Bag->Refresh();
  View->warpContent_Near->Refresh();
  ShowProperty(*row.item);
  ShowButtons();
}

void DTSFightBagUI::ShowButtons() {
  // Using and dropping need a thing from the bag, picking up one from nearby. With nothing
  // selected all three buttons are hidden.
  View->UsedBtn->SetShow(selected && !isNearSelected);
  View->DiscardBtn->SetShow(selected && !isNearSelected);
  View->PickBtn->SetShow(selected && isNearSelected);
}

void DTSFightBagUI::ShowProperty(const Item& item) {
  View->EquipInfo->SetActive(true);
  if (const ArtResource* const art = GameCache::ArtResource.Find(item.Icon))
    View->EquipInfo_Icon->SetSprite(UIService::GetUISprite(art->Url));
  View->EquipInfo_Name->Set(item.Name);
  View->EquipInfo_Msg->Set(item.Desc);
  ItemDetails details = ItemDetails::Of(item.ID);
  // The skill from SkillID5 is added after those that ItemDetails found, if it has a row.
  if (const Skill* const passive = GameCache::BaseSkills.Find(item.SkillID5)) details.skills.push_back(passive);
  details.ShowSkills(View->Skills);
}

void DTSFightBagUI::Inspect(const Item& item) {
  // What he wears is not in the bag list, so looking at it ends the choice. That also hides the
  // buttons, which act on `selected`.
  selected.reset();
  View->warpContent_Bag->Refresh();
  View->warpContent_Near->Refresh();
  ShowButtons();
  ShowProperty(item);
}

void DTSFightBagUI::Use() {
  constexpr int UsesThing = 7;
  if (!selected) return;
  // Refers to the item's table row and not into `selected`, so it holds even if the choice changes
  // during the calls below.
  const Item& item = *selected->item;
  // The revive plate comes first and returns: it starts a rescue and closes the bag, without
  // announcing an operation or using up a thing here.
  if (item.Is(TbItemSubType1::复活铭牌)) {
    if (DTSFightingUI::Instance) DTSFightingUI::Instance->OnClickRescue();
    return Close();
  }
  GameDelegateMgr::CallDoOperation(UsesThing);
  if (item.Type == static_cast<int>(TbItemType::装备))
    DtsItems::Take(selected->things[0]);
  else if (item.Is(TbItemSubType1::药包) || item.Is(TbItemSubType1::能量药剂))
    DtsItems::Use(selected->things[0]);
  else {
    Debuger::Log("处理其他物品");
    Msg::ShowMsgErr("这件物品不能在背包里使用");
  }
}

// Dropping

void DTSFightBagUI::AskHowMany() {
  if (!selected) return Msg::ShowMsgErr("请选择要丢弃的物品！");
  View->JDTSlider->Set(1);
  View->Max->Set(std::to_string(selected->things.size()));
  // Written here as well, because the slider may already stand at 1 from the last question while
  // the number of things is another.
  View->Value->Set(std::to_string(Chosen()));
  View->DiscardTishi->SetActive(true);
}

int DTSFightBagUI::Chosen() const {
  // Rounds to the nearest whole number, halves upwards: half of 5 things is 2.5 and gives 3. At 1
  // it is all of them.
  return selected ? static_cast<int>(std::lround(View->JDTSlider->value * static_cast<float>(selected->things.size())))
                  : 0;
}

// The latest ones first.
void DTSFightBagUI::Discard() {
  View->DiscardTishi->SetActive(false);
  // Works on a copy, and counts before the first drop, because a refresh in between would replace
  // `selected` and with it the result of Chosen. Of 3, 8 and 12 with a count of 2, it drops 12 and
  // then 8.
  const std::vector<int> things = selected ? selected->things : std::vector<int>();
  const size_t count = std::min(things.size(), static_cast<size_t>(std::max(0, Chosen())));
  for (size_t i = 0; i < count; ++i) DtsItems::Drop(things[things.size() - 1 - i]);
}
