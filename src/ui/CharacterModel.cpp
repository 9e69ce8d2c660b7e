/*
 * Describes how a character looks, and gets models for it. The Of functions read sex, worn parts
 * and colours from a seat or a role; With and In return changed copies, so a look can be varied
 * without touching its source. Make passes the look on to `maker`, which has to be set before the
 * first call, while MakePlain copies a template out of a bundle.
 */
#include "ui/CharacterModel.h"

#include "core/BundleStore.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "engine/scene/object.h"
#include "ui/RTTManager.h"

namespace {

// Outside fights the clothes take the default tint of the sex: 1 gets the boy's, any other number
// the girl's.
CharacterLook Person(const WornParts& worn, int sex, int skin, int eyes) {
  return {.sex = sex,
          .worn = {.WeaponID = worn.WeaponId,
                   .TireID = worn.TireId,
                   .ClothID = worn.ClothId,
                   .ShoesID = worn.ShoesId,
                   .PendantID = worn.PendantId,
                   .SuitID = worn.TaozhuangId,
                   .FootEffID = worn.FootEffId},
          .body = sex == 1 ? RTTManager::DefHairColorBoy : RTTManager::DefHairColorGirl,
          .characterColor = skin,
          .eyeColor = eyes};
}

}  // namespace

// Who plays a hero wears that one's clothes.
static void DressAs(int heroId, CharacterLook& look) {
  // Hero 0 or an unknown one leaves the player's own clothes on.
  const Hero* const hero = heroId ? GameCache::HeroDatas.Find(heroId) : nullptr;
  if (!hero) return;
  const Emboitement* const set = GameCache::Emboitements.Find(hero->Emboitement);
  // Where the hero's set has a row, all four parts come from it, and the hero's own three are
  // ignored. Without that row there is no bag, which is passed as 0.
  for (const int part : {set ? set->Hat : hero->TireId, set ? set->Clothes : hero->ClothId,
                         set ? set->Shoes : hero->ShoesId, set ? set->Bag : 0})
    look = look.With(part);
}

CharacterLook CharacterLook::Of(const RoomUserInfo& seat) {
  CharacterLook look{seat.sex, seat.UserEquips, seat.selfColor, seat.characterColor, seat.eyeColor};
  DressAs(seat.aHeroID, look);
  return look;
}
CharacterLook CharacterLook::Of(const RoleInfo& role) { return Person(role, role.sex, role.color, role.eyeColor); }
CharacterLook CharacterLook::Of(const RoleBaseInfo& person, const WornParts& worn) {
  return Person(worn, person.sex, person.color, person.eyeColor);
}
// Needs the player's role to be loaded, as the pointer is followed unchecked.
CharacterLook CharacterLook::Own() { return Of(*GameCache::GameUserInfo->roleInfo); }

CharacterLook CharacterLook::With(int itemId) const {
  CharacterLook look = *this;
  const Item* const item = Item::GetItemByID(itemId);
  if (!item) return look;
  const UserEquipeds piece = UserEquipeds::GetUserEquipeds(Format("{},{}", item->Subtype1, itemId));
  // Only places that the piece fills are overwritten; a zero keeps what was worn. So an item that
  // fills just ShoesID changes the shoes, and one that fills several places replaces them
  // together.
  for (const auto place :
       {&UserEquipeds::WeaponID, &UserEquipeds::TireID, &UserEquipeds::ClothID, &UserEquipeds::ShoesID,
        &UserEquipeds::PendantID, &UserEquipeds::SuitID, &UserEquipeds::FootEffID, &UserEquipeds::HujiaID})
    if (piece.*place) look.worn.*place = piece.*place;
  return look;
}

CharacterLook CharacterLook::In(const Colour& ink) const {
  CharacterLook look = *this;
  look.body = ink;
  return look;
}

void CharacterModel::Make(const Tracked& owner, const CharacterLook& look, Ready ready) {
  maker(owner, look, std::move(ready));
}

void CharacterModel::MakePlain(const std::string& bundle, const Ready& ready) {
  static std::map<std::string, std::shared_ptr<SceneObject>> templates;
  // A reference into the map, so a successful load is remembered for later calls. A failed one
  // leaves null there, and the next call tries again.
  std::shared_ptr<SceneObject>& known = templates[bundle];
  if (!known)
    if (const std::shared_ptr<Bundle> file = BundleStore::Open(bundle)) known = file->Load<SceneObject>();
  if (!known) LogError("there is no model \"{}\"", bundle);
  // Called before MakePlain returns, also on failure, then with an empty reference.
  ready(known ? SceneObject::Copy(*known) : nullptr);
}
