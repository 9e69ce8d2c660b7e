/*
 * Turns equipment texts into item ids by slot, for roles and for seats of a room. Both hand
 * pointers to their own members to one shared Wear, which first stores the ids of the pairs and
 * then lets the suit's outfit set overwrite the parts it covers. A role's short description is
 * split by position instead.
 */
#include "data/Outfit.h"

#include "data/GameCache.h"
#include "data/Item.h"

namespace {

// Where the id of each kind of item goes; null for kinds that aren't kept.
struct Places {
  // Callers fill these by position, and all are int pointers, so a changed order would still
  // compile but mix up the slots.
  int *weapon, *tire, *cloth, *shoes, *pendant, *suit, *footprint, *armour;
  bool battleRoyale;

  int* Of(int kind) const {
    switch (static_cast<TbItemSubType1>(kind)) {
      case TbItemSubType1::武器:
        return weapon;
      case TbItemSubType1::头饰:
        return tire;
      case TbItemSubType1::上衣:
        return cloth;
      case TbItemSubType1::鞋子:
        return shoes;
      case TbItemSubType1::背饰:
        return pendant;
      case TbItemSubType1::套装:
        return suit;
      case TbItemSubType1::足迹:
        return footprint;
      case TbItemSubType1::头盔:
        // Helmet and hat share one slot, as backpack and bag do, so the later pair in the text
        // wins.
        return battleRoyale ? tire : nullptr;
      case TbItemSubType1::背包:
        return battleRoyale ? pendant : nullptr;
      case TbItemSubType1::护甲:
        return armour;
      default:
        return nullptr;
    }
  }
};

void Wear(std::string_view text, const Places& places) {
  for (const std::string_view entry : Split(text, ";")) {
    const std::vector<std::string_view> pair = Split(entry, ",");
    if (pair.size() < 2) continue;
    if (int* const place = places.Of(ToInt(pair[0]))) *place = ToInt(pair[1]);
  }
  // Runs after all pairs, so their order doesn't matter to the suit. The id comes from the slot
  // and not from the text: a suit worn from before covers again even when this text names none.
  const Item* const suit = Item::GetItemByID(*places.suit);
  const Emboitement* const set = suit ? GameCache::Emboitements.Find(suit->Emboitement) : nullptr;
  if (!set) return;
  const auto cover = [](int part, int* place) {
    if (part) *place = part;
  };
  cover(set->Hat, places.tire);
  cover(set->Clothes, places.cloth);
  cover(set->Shoes, places.shoes);
  cover(set->Bag, places.pendant);
}

}  // namespace

void WornParts::Wear(std::string_view equip) {
  if (equip.empty()) return;
  ::Wear(equip, {&WeaponId, &TireId, &ClothId, &ShoesId, &PendantId, &TaozhuangId, &FootEffId, nullptr, false});
}

UserEquipeds UserEquipeds::GetUserEquipeds(std::string_view text) {
  UserEquipeds worn;
  worn.Equipids = text;
  ::Wear(text, {&worn.WeaponID, &worn.TireID, &worn.ClothID, &worn.ShoesID, &worn.PendantID, &worn.SuitID,
                &worn.FootEffID, &worn.HujiaID, true});
  return worn;
}

void RoleBaseInfo::SetRoleBaseInfo(std::string_view info) {
  const std::vector<std::string_view> fields = Split(info, ";");
  // Only absent fields take the default: "Ann;2" gives sex 2, both colours and level 1, and step
  // 0.
  const auto number = [&](size_t index, int missing) { return index < fields.size() ? ToInt(fields[index]) : missing; };
  name = fields[0];
  sex = number(1, 1);
  color = number(2, 1);
  eyeColor = number(3, 1);
  level = number(4, 1);
  step = number(5, 0);
}
