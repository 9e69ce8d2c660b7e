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

bool EquipBagUI::HasWhole() { return std::ranges::any_of(JiJiaControl::Types, IsWhole); }

void EquipBagUI::OnStarted() {
  for (const Ref<UIWrapper>& close : {View->CancelButton, (*Window())["Cover"]}) close->BindClick([this] { Close(); });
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
    for (size_t k = 0; k < std::min(parts.size(), shown.Parts.size()); ++k) shown.Parts[k]->SetActive(parts[k] != 0);
    shown.Call->SetShow(IsWhole(type));
    shown.Call->BindClick([this, type] { SelectJijia(type); });
  }
}

// It costs its parts.
void EquipBagUI::SelectJijia(JiJiaType selectedMechType) {
  if (!IsWhole(selectedMechType)) return;
  if (JiJiaControl::JijiaCanCallStatus(*GameCache::MainPlayer(), selectedMechType)) {
    for (const int part : PartsOf(selectedMechType)) DtsItems::Use(part);
    DaTaoShaModeManager::Board(*GameCache::MainPlayer()->PlayerInfo, selectedMechType);
  }
  Close();
}
