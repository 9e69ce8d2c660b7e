// Characters for previews and portraits, dressed and in the own colours.
#include "character/ClothesController.h"
#include "character/PersonColorController.h"
#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "engine/anim/animator.h"
#include "engine/assets/bundle.h"
#include "ui/CharacterModel.h"

namespace {

template <size_t Count>
const Colour& Nearest(const Colour (&palette)[Count], int index) {
  return palette[std::clamp(index, 0, static_cast<int>(Count) - 1)];
}

void Make(const Tracked&, const CharacterLook& look, CharacterModel::Ready ready) {
  const bool isBoy = look.sex == 1;
  CharacterModel::MakePlain(isBoy ? "Model/Models/Boy.rs" : "Model/Models/Girl.rs", [=](Ref<SceneObject> model) {
    if (!model) return ready(nullptr);
    PersonColorController& colours = *model->Add<PersonColorController>();
    colours.LoadBodyColor(look.body);
    colours.LoadSkinColor(Nearest(SettingUtil::skinTrueColors, look.characterColor));
    colours.LoadEyeColor(Nearest(SettingUtil::eyeColors, look.eyeColor));
    model->Add<ClothesController>()->Wear(look);
    if (const auto& moves = GameCache::ControllerAssetBundle)
      if (const Ref<Animator> animator = model->GetBelow<Animator>())
        animator->SetController(moves->Load<AnimController>(isBoy ? "CO_Boy_NoWeapon" : "CO_Girl_NoWeapon"));
    ready(model);
  });
}

const bool registered = (CharacterModel::maker = Make) != nullptr;

}  // namespace
