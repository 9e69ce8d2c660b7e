/*
 * Shows which mech parts the player holds and turns a complete set into a mech. Everything rests
 * on PartsOf, which reads the bag anew at each call: Refresh uses it for ticks and toggles,
 * HasWhole for a quick answer, SelectJijia to check and pay. A change of the bag leads to Refresh,
 * and a change of a toggle to SetJijiaMech, which keeps the chosen kind in SelectJijiaType for the
 * call button.
 */
#include "modes/royale/ui/EquipBagUI.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AppendObjectController.h"
#include "modes/royale/DaTaoShaModeManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/ui/DTSFightingUI.h"
#include "ui/UIService.h"

static const RegisterComponent<MechRow> row;
static const RegisterComponent<EquipBagUIMono> view;

// Head, trunk and legs have the numbers after the mech's; 0: he lacks it.
static std::array<int, 3> PartsOf(JiJiaType type) {
  std::array<int, 3> parts{};
  for (const DTSItem* thing : DtsItems::HeldBy(DtsItems::OwnSeat()))
    if (const int part = thing->ItemId - static_cast<int>(type); part >= 1 && part <= 3)
      parts[static_cast<size_t>(part - 1)] = thing->Index;
  return parts;
}

static bool IsWhole(JiJiaType type) { return !std::ranges::count(PartsOf(type), 0); }

void EquipBagUI::ShowSelectMechaPanel() { Open("dtsequippanel", {}, {.once = true}); }

bool EquipBagUI::HasWhole() { return std::ranges::any_of(JiJiaControl::Types, IsWhole); }

void EquipBagUI::OnStarted() {
  for (const Ref<UIWrapper>& close : {View->CancelButton, (*Window())["Cover"]}) close->BindClick([this] { Close(); });
  View->CallButton->BindClick([this] { SelectJijia(); });
  // The new value is ignored, as SetJijiaMech looks through the whole group itself.
  for (const Ref<Toggle>& kind : View->Kinds->Object().AllBelow<Toggle>())
    kind->changed.Add(*this, [this](bool) { SetJijiaMech(*View->Kinds); });
  GameDelegateMgr::RegDTSFightBagChange(*this, [this] { Refresh(); });
  Refresh();
}

void EquipBagUI::Refresh() {
  for (size_t i = 0; i < std::min(View->Mechs.size(), std::size(JiJiaControl::Types)); ++i) {
    const JiJiaType type = JiJiaControl::Types[i];
    MechRow& shown = *View->Mechs[i];
    const Item* const item = Item::GetItemByID(static_cast<int>(type));
    if (!item) continue;
    shown.Icon->SetSprite(UIService::GetUISprite(ArtUrl(item->Icon)));
    shown.Name->Set(item->Name);
    shown.Desc->Set(item->Desc);
    const std::array<int, 3> parts = PartsOf(type);
    // The smaller size bounds the loop, so a row with fewer ticks than parts is allowed.
    for (size_t k = 0; k < std::min(parts.size(), shown.Parts.size()); ++k) shown.Parts[k]->SetActive(parts[k] != 0);
    Toggle& toggle = *shown.Object().Get<Toggle>();
    toggle.interactable = IsWhole(type);
    // An incomplete kind is switched off. A complete one is switched on only while nothing is
    // chosen, so that a refresh doesn't override the player's choice.
    if (!toggle.interactable || SelectJijiaType == JiJiaType::None) toggle.Set(toggle.interactable);
  }
  // Comes after the loop, which may have switched toggles.
  View->CallButton->SetButtonEnable(SelectJijiaType != JiJiaType::None);
}

void EquipBagUI::SetJijiaMech(const ToggleGroup& tg) {
  static const std::map<std::string_view, JiJiaType> Kinds{{"ToggleHeavyRaider", JiJiaType::重袭者},
                                                           {"ToggleDepredator", JiJiaType::劫掠者},
                                                           {"ToggleGuardian", JiJiaType::守护者}};
  // Cleared first, so that a group with every toggle off ends as None.
  SelectJijiaType = JiJiaType::None;
  for (const Ref<Toggle>& toggle : tg.Object().AllBelow<Toggle>()) {
    if (!toggle->on) continue;
    const auto kind = Kinds.find(toggle->Object().Name());
    SelectJijiaType = kind == Kinds.end() ? JiJiaType::None : kind->second;
  }
}

// It costs its parts.
void EquipBagUI::SelectJijia() {
  const auto type = std::ranges::find(JiJiaControl::Types, SelectJijiaType);
  const bool isKind = type != std::end(JiJiaControl::Types);
  // Kinds count from 1 by their place in Types: the first gives 1, the third 3, and no choice 0.
  DTSFightingUI::Instance->selectedMechType =
      static_cast<JiJiaMessageType>(isKind ? type - std::begin(JiJiaControl::Types) + 1 : 0);
  const PlayerControllerManager& own = *GameCache::MainPlayer();
  // Checked again at the press, whatever the button showed. IsWhole also ensures that the loop
  // below meets no 0, the sign of a lacking part.
  if (!isKind || !IsWhole(*type) || !JiJiaControl::JijiaCanCallStatus(own, *type)) return;
  // PartsOf is called once, before the loop starts, so using the first part can't change which
  // others are spent. The kind comes from Types and not from SelectJijiaType, which a refresh may
  // alter meanwhile.
  for (const int part : PartsOf(*type)) DtsItems::Use(part);
  DaTaoShaModeManager::Board(*own.PlayerInfo, *type);
}
