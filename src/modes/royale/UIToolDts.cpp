// Items of a battle royale change hands: each client tells the others with the next frame that it sends.
#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/physics/physics.h"
#include "fight/ChickUpProtocol.h"
#include "fight/skills/HuoJianPaoSkill.h"
#include "ui/UITool.h"

namespace {

int KindOf(const CharacterEquip& equip) {
  const Item* const item = Item::GetItemByID(equip.EquipID);
  return item ? item->Subtype1 : 0;
}

// The player's things in this fight.
const std::vector<CharacterEquip>& Bag(uint8_t seat) {
  static const std::vector<CharacterEquip> none;
  const auto& bags = GameCache::GameUserInfo->DTSAllPlayerEquip;
  const auto found = bags.find(seat);
  return found == bags.end() ? none : found->second;
}

const CharacterEquip* FindOther(const std::vector<CharacterEquip>& bag, int index, int kind) {
  const auto other = std::ranges::find_if(
      bag, [&](const CharacterEquip& equip) { return equip.ID != index && KindOf(equip) == kind; });
  return other == bag.end() ? nullptr : &*other;
}

DTSItem Change(int index, uint8_t holder, bool effect, bool equiped) {
  DTSItem change;
  change.Index = static_cast<int16_t>(index);
  change.Holder = holder;
  change.Effect = effect;
  change.Equiped = equiped;
  return change;
}

}  // namespace

void UITool::DtsChangeItemData(int16_t vIndex, uint8_t Holder, bool Effect, bool Equiped) {
  const auto own = static_cast<uint8_t>(GameCache::RoomInfo->GetSelfInfo()->Loc()), given = static_cast<uint8_t>(-own);
  std::vector<DTSItem>& pending = ChickUpProtocol::DtsChangeItemCache;
  DTSItem main = Change(vIndex, Holder, Effect, Equiped);
  const auto onMap = GameCache::DTSItemList.find(vIndex);
  const DTSItem* const mapItem = onMap == GameCache::DTSItemList.end() ? nullptr : &onMap->second;
  const Item* const row = mapItem ? Item::GetItemByID(mapItem->ItemId) : nullptr;
  const bool isWearable = row && row->Type == static_cast<int>(TbItemType::装备);
  const std::vector<CharacterEquip>& bag = Bag(own);

  if (Holder == own && isWearable) {
    // One worn piece of a kind: the new one takes its place.
    const CharacterEquip *worn = nullptr, *other = nullptr;
    for (size_t i = bag.size(); i-- > 0 && !other;) {
      if (KindOf(bag[i]) != row->Subtype1) continue;
      if (bag[i].IsEquip == 1) worn = &bag[i];
      if (bag[i].ID != vIndex) other = &bag[i];
    }
    if (other && worn) {
      pending.push_back(Change(worn->ID, given, true, false));
    } else if (other && row->Is(TbItemSubType1::武器)) {
      if (mapItem->Holder == own && !mapItem->Equiped)
        pending.push_back(Change(FindOther(bag, vIndex, row->Subtype1)->ID, own, true, false));
      else
        main.Equiped = false;
    }
  } else if (Holder == given) {
    main.Equiped = false;
    if (isWearable && mapItem->Equiped)
      if (const CharacterEquip* const next = FindOther(bag, vIndex, row->Subtype1))
        pending.push_back(Change(next->ID, own, true, true));
  }
  pending.insert(pending.begin(), main);
}

void UITool::DtsToBackClientClock() {
  ChickUpProtocol::toBackClientClock.push_back(static_cast<int16_t>(ChickUpProtocol::sentClock + 1));
}

void UITool::HitRandom(int skillid, const Vec3& position) {
  constexpr float Above = 100, Depth = 99999;
  Skill* const row = Skill::GetHeroSkillByID(skillid);
  if (!row) return;
  row->SetDamageRange();
  row->SetBuffPool();
  const Hit floor = Physics::Ray(position + Up * Above, -Up, Depth, SettingUtil::floorRayLayer);
  HuoJianPaoSkill::HuoJiangPaorRandom(*row, floor ? floor.point : position);
}
