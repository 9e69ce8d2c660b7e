// Characters for rooms, previews and portraits: dressed, in their own colours, with their weapon in hand.
#include "character/ClothesController.h"
#include "character/EquipsController.h"
#include "character/PersonColorController.h"
#include "core/SettingUtil.h"
#include "ui/CharacterModel.h"

namespace {

template <size_t Count>
const Colour& Nearest(const Colour (&palette)[Count], int index) {
  // An index outside the palette takes the nearest end: with 4 colours, 7 gives the last and -1
  // the first.
  return palette[std::clamp(index, 0, static_cast<int>(Count) - 1)];
}

// The callback copies `look` and `ready`, so it may run after Make has returned. `ready` is called
// without a figure, too, so whoever waits learns of the failure.
void Make(const Tracked&, const CharacterLook& look, CharacterModel::Ready ready) {
  CharacterModel::MakePlain(look.sex == 1 ? "Model/Models/Boy.rs" : "Model/Models/Girl.rs",
                            [=](Ref<SceneObject> figure) {
                              if (figure) CharacterModel::Dress(*figure, look);
                              ready(figure);
                            });
}

// Sets the maker while the program's statics are initialized; the comparison only gives the
// constant its value.
const bool registered = (CharacterModel::maker = Make) != nullptr;

}  // namespace

void CharacterModel::Dress(SceneObject& figure, const CharacterLook& look) {
  figure.GetOrAdd<ClothesController>()->Wear(look);
  EquipsController& hands = *figure.GetOrAdd<EquipsController>();
  // Set before GenerateWeapon, which isn't told the sex by argument.
  hands.Sex = look.sex;
  hands.GenerateWeapon(look.worn.WeaponID, figure.Layer());
  PersonColorController& colours = *figure.GetOrAdd<PersonColorController>();
  colours.LoadBodyColor(look.body);
  colours.LoadSkinColor(Nearest(SettingUtil::skinTrueColors, look.characterColor));
  colours.LoadEyeColor(Nearest(SettingUtil::eyeColors, look.eyeColor));
}
