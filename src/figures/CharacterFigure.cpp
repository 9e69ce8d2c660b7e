// Characters for rooms, previews and portraits: dressed, in their own colours, with their weapon in hand.
#include "figures/ClothesController.h"
#include "figures/EquipsController.h"
#include "figures/PersonColorController.h"
#include "ui/CharacterModel.h"

namespace {

void Make(const Tracked&, const CharacterLook& look, CharacterModel::Ready ready) {
  CharacterModel::MakePlain(look.sex == 1 ? "Model/Models/Boy.rs" : "Model/Models/Girl.rs",
                            [=](Ref<SceneObject> figure) {
                              if (figure) CharacterModel::ChangeEquip(*figure, look);
                              ready(figure);
                            });
}

const bool registered = (CharacterModel::maker = Make) != nullptr;

}  // namespace

void CharacterModel::ChangeEquip(SceneObject& figure, const CharacterLook& look) {
  figure.GetOrAdd<ClothesController>()->InitWithCharacter(look);
  EquipsController& hands = *figure.GetOrAdd<EquipsController>();
  hands.Sex = look.sex;
  hands.GenerateWeapon(look.worn.WeaponID, figure.Layer());
  PersonColorController& colours = *figure.GetOrAdd<PersonColorController>();
  colours.ChangeColorOfAll(look.body);
  colours.InitWithCharactor(look.characterColor, look.eyeColor);
}
