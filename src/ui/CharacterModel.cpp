#include "ui/CharacterModel.h"

#include "core/GameCache.h"
#include "data/Role.h"
#include "engine/assets/bundle.h"
#include "engine/scene/object.h"
#include "ui/BundleStore.h"
#include "ui/RTTManager.h"

void CharacterModel::Make(const Tracked& owner, const CharacterLook& look, Ready ready) {
  maker(owner, look, std::move(ready));
}

void CharacterModel::MakePlain(const std::string& bundle, const Ready& ready) {
  const std::shared_ptr<Bundle> file = BundleStore::Open(bundle);
  const std::shared_ptr<SceneObject> source = file ? file->Load<SceneObject>() : nullptr;
  ready(source ? SceneObject::Copy(*source) : nullptr);
}

CharacterLook CharacterModel::HeadLook(const RoleInfo& role) {
  CharacterLook look;
  look.sex = role.sex;
  look.tireID = role.TireId;
  look.clothID = role.ClothId;
  look.characterColor = role.color;
  look.eyeColor = role.eyeColor;
  return look;
}

CharacterLook CharacterModel::OwnLook() {
  const RoleInfo& role = *GameCache::GameUserInfo->roleInfo;
  CharacterLook look = HeadLook(role);
  look.shoesID = role.ShoesId;
  look.pendantID = role.PendantId;
  look.body = role.sex == 1 ? RTTManager::DefHairColorBoy : RTTManager::DefHairColorGirl;
  return look;
}
