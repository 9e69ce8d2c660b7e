/*
 * Shows one item with its count in a row and turns the row on; an item without art keeps the
 * picture that was there before.
 */
#include "modes/royale/ui/ItemRow.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "engine/ui/widgets.h"
#include "ui/UIService.h"

static const RegisterComponent<ItemRow> registered;

void ItemRow::Show(const Item& item, int count) {
  Object().SetActive(true);
  if (const ArtResource* const art = GameCache::ArtResource.Find(item.Icon))
    Icon->SetSprite(UIService::GetUISprite(art->Url));
  if (Name) Name->Set(item.Name);
  if (Msg) Msg->Set(Format("X{}", count));
}
