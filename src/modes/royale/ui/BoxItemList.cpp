#include "modes/royale/ui/BoxItemList.h"

#include "core/GameDelegateMgr.h"
#include "data/Item.h"
#include "engine/device/device.h"
#include "engine/ui/widgets.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/ui/ItemRow.h"

static const RegisterComponent<BoxItemList> registered;

void BoxItemList::OnStarted() {
  Show({});
  mOpenBtn->BindClick([this] { Open(!BoxContext->ActiveSelf()); });
  GameDelegateMgr::RegOnEnterBox(*this, [this](const std::vector<CharacterItem>& items) { Show(items); });
  GameDelegateMgr::RegOnExitBox(*this, [this] { Show({}); });
}

void BoxItemList::Show(const std::vector<CharacterItem>& items) {
  NearItemList = items;
  std::erase_if(NearItemList, [](const CharacterItem& item) { return !Item::GetItemByID(item.ItemID); });
  mOpenBtn->SetShow(!NearItemList.empty());
  if (NearItemList.empty()) Open(false);
  for (size_t i = 0; i < ItemObj.size(); ++i) {
    ItemRow& row = *ItemObj[i];
    row.Object().SetActive(i < NearItemList.size());
    if (i >= NearItemList.size()) continue;
    row.Show(*Item::GetItemByID(NearItemList[i].ItemID), 1);
    row.BindClick([index = NearItemList[i].ID] { DtsItems::TakeIfLight(index); });
  }
}

void BoxItemList::Open(bool open) { BoxContext->SetActive(open); }

// One key opens it, and takes one thing after the other.
void BoxItemList::OnFrame() {
  constexpr int TakeKey = 'r';
  if (NearItemList.empty() || !Keys::WentDown(TakeKey)) return;
  if (BoxContext->ActiveSelf())
    DtsItems::TakeIfLight(NearItemList[0].ID);
  else
    Open(true);
}
