/*
 * Gives CharacterModel a maker that loads the plain body for the sex and dresses it. ChangeEquip
 * reuses the components it finds on the figure, so it can be called again for a new look.
 */
#include "figures/CharacterFigure.h"

#include "figures/ClothesController.h"
#include "figures/EquipsController.h"
#include "figures/PersonColorController.h"

namespace {

void Make(const Tracked&, const CharacterLook& look, CharacterModel::Ready ready) {
  CharacterModel::MakePlain(look.sex == 1 ? "Model/Models/Boy.rs" : "Model/Models/Girl.rs",
                            [=](Ref<SceneObject> figure) {
                              // A figure that couldn't be made isn't dressed, yet ready still
                              // hears of it.
                              if (figure) CharacterFigure::ChangeEquip(*figure, look);
                              ready(figure);
                            });
}

const bool registered = (CharacterModel::maker = Make) != nullptr;

}  // namespace

void CharacterFigure::ChangeEquip(SceneObject& figure, const CharacterLook& look) {
  ClothesController& clothes = *figure.GetOrAdd<ClothesController>();
  clothes.InitWithCharacter(look);
  // Must follow InitWithCharacter, which picks the hair's type by the weapon and would overwrite
  // this one.
  clothes.SetMHAType(HairAnimationType::主城);  // he only holds his weapon
  EquipsController& hands = *figure.GetOrAdd<EquipsController>();
  hands.Sex = look.sex;
  hands.GenerateWeapon(look.worn.WeaponID, figure.Layer());
  PersonColorController& colours = *figure.GetOrAdd<PersonColorController>();
  colours.ChangeColorOfAll(look.body);
  colours.InitWithCharactor(look.characterColor, look.eyeColor);
}
