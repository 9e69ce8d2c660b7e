#include "modes/RobotEnemyCtrl.h"

#include "core/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/anim/animator.h"
#include "ui/CharacterModel.h"

static const RegisterComponent<RobotEnemyCtrl> registered;

// Its row names the weapon.
void RobotEnemyCtrl::OnCreated() {
  MonsterCtrl::OnCreated();
  CharacterLook look{.sex = sex, .worn = {}, .body = GameCache::RoomInfo->RightColor.ToColor().Alpha(1)};
  look = look.With(Data.GunDataID);
  for (const int item : equips) look = look.With(item);
  if (const Item* const weapon = Item::GetItemByID(Data.GunDataID)) Data.GunDataID = weapon->SkillID1;
  CharacterModel::Make(*this, look, [this](Ref<SceneObject> body) {
    if (!body) return;
    body->SetParent(Figure, Keep::Local);
  });
}

void RobotEnemyCtrl::Play(std::string_view move) const {
  const Ref<Animator> body = Figure->GetBelow<Animator>();
  if (!body) return;
  if (move != "Fire") return body->Trigger(AnimName(move));
  constexpr float Lasts = 0.6f;  // seconds
  body->Set("Fire", true);
  body->After(Lasts, [body] { body->Set("Fire", false); });
}

void RobotEnemyCtrl::Walk(bool walks) const {
  if (const Ref<Animator> body = Figure->GetBelow<Animator>()) body->Set("zSpeed", walks ? 1.0f : 0.0f);
}
