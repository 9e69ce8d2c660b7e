/*
 * Offers a list of items, marks those already owned and hands the chosen one to a callback. Show
 * stores the candidates, OnStarted chooses the first that isn't owned, and each later click passes
 * through OnClickItem, which moves `curID` and redraws the cells and the figure.
 */
#include "character/bag/EquipExchangeUI.h"

#include "core/SystemTime.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "figures/TryOn.h"
#include "ui/ItemFacts.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<EquipExchangeItemMono> row;
const RegisterComponent<EquipExchangeMono> view;

// Something expired doesn't count as owned, so it can be chosen again.
bool Has(int item) {
  const RoleItem* const owned = GameCache::GameUserInfo->FindItem(item);
  return owned && owned->num > 0 && !owned->Expired(SystemTime::syncTimeSecond());
}

}  // namespace

void EquipExchangeUI::Show(int, std::vector<int> itemIdList, std::function<void(int)> exchange) {
  std::erase_if(itemIdList, [](int item) { return !ItemFacts::Exists(item); });
  Open("equipexchange",
       [=](EquipExchangeUI& window) { window.idList = itemIdList, window.exchangeCallback = exchange; },
       {.once = true});
}

void EquipExchangeUI::OnStarted() {
  for (const Ref<UIWrapper>& way : {View->mBack, View->mClose}) way->BindClick([this] { Close(); });
  View->mExchangeBtn->BindClick([this] {
    if (exchangeCallback) exchangeCallback(curID);
    Close();
  });
  View->mresNumber->Set(std::to_string(GameCache::GameUserInfo->roleSocial->GiftCertificates));
  View->content->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    const int item = idList[static_cast<size_t>(index)];
    const EquipExchangeItemMono& cell = *node->Get<EquipExchangeItemMono>();
    cell.mItem->Refresh(item, 1, 0);
    cell.mItem->SetChosen(item == curID);
    cell.mItem->BindClick([this, item] { OnClickItem(item); });
    cell.mhad->SetActive(Has(item));
  });
  View->content->Init(static_cast<int>(idList.size()));
  View->mModel->Show();
  // This comes after Init and Show because OnClickItem refreshes the list and changes the figure.
  // If everything is owned, 0 is passed and stays in `curID`.
  const auto first = std::ranges::find_if_not(idList, Has);
  OnClickItem(first != idList.end() ? *first : 0);
}

void EquipExchangeUI::OnClickItem(int item) {
  // A click on something owned leaves the earlier choice as it was.
  if (item && Has(item)) return;
  curID = item;
  View->content->Refresh();
  View->mModel->ChangeAnimation(item);
}
