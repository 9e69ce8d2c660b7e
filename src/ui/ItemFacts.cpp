/*
 * Answers single questions about an item by its id, looking the id up anew in each call and
 * keeping no state. An unknown id leads to false, an empty name or a null picture, so callers need
 * not ask Exists first.
 */
#include "ui/ItemFacts.h"

#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

bool ItemFacts::Exists(int itemId) { return Item::GetItemByID(itemId); }

bool ItemFacts::IsEquipment(int itemId) {
  const Item* const item = Item::GetItemByID(itemId);
  return item && item->Type == static_cast<int>(TbItemType::装备);
}

bool ItemFacts::IsWearable(int itemId) {
  const Item* const item = Item::GetItemByID(itemId);
  // IsEquipment comes first because it is false for an unknown id; only then may item be
  // dereferenced.
  return IsEquipment(itemId) && !item->Is(TbItemSubType1::交互动作) && !item->Is(TbItemSubType1::战斗语音);
}

int ItemFacts::Owned(int itemId) {
  const Role* const role = GameCache::GameUserInfo.Get();
  if (!role) return 0;
  const Item* const item = Item::GetItemByID(itemId);
  const bool isMoney = item && item->Type == static_cast<int>(TbItemType::货币);
  // Currency is counted in roleSocial; without that, and for other items, the ordinary count
  // answers.
  return isMoney && role->roleSocial ? role->roleSocial->Amount(itemId) : UITool::GetItemNumber(itemId);
}

std::string ItemFacts::Name(int itemId) {
  const Item* const item = Item::GetItemByID(itemId);
  return item ? item->Name : std::string();
}

std::shared_ptr<Sprite> ItemFacts::Icon(int itemId) {
  const Item* const item = Item::GetItemByID(itemId);
  const ArtResource* const picture = item ? GameCache::ArtResource.Find(item->Icon) : nullptr;
  // Only a known item without a picture is logged; an unknown id gives null silently.
  if (item && !picture) Debuger::LogError("图片资源不存在:{}", item->Icon);
  return picture ? UIService::GetUISprite(picture->Url) : nullptr;
}
