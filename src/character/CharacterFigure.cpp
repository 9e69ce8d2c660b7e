// Characters for previews and portraits. Outfits have no models yet, so everybody is the plain figure, in the own
// colours.
#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "engine/anim/animator.h"
#include "engine/assets/bundle.h"
#include "engine/render/renderers.h"
#include "ui/CharacterModel.h"

namespace {

// Skin colours are tints over a light skin.
constexpr Colour BareSkin{1, 0.93f, 0.86f, 1};
constexpr float SkinTint = 0.55f;

void Paint(Visual& part, const Colour& colour) { part.OwnMaterial().Set("_Color", colour); }

template <size_t Count>
const Colour& Nearest(const Colour (&palette)[Count], int index) {
  return palette[std::clamp(index, 0, static_cast<int>(Count) - 1)];
}

void Make(const Tracked&, const CharacterLook& look, CharacterModel::Ready ready) {
  const bool isBoy = look.sex == 1;
  CharacterModel::MakePlain(isBoy ? "Model/Models/Boy.rs" : "Model/Models/Girl.rs", [=](Ref<SceneObject> model) {
    if (!model) return ready(nullptr);
    for (const Ref<MeshVisual>& part : model->AllBelow<MeshVisual>()) {
      const std::string& name = part->Name();
      const bool isSkin = name == "Skin" || name == "Face" || name == "Throat" || name.starts_with("Ear");
      if (name == "Team")
        Paint(*part, look.body);
      else if (isSkin)
        Paint(*part, Lerp(BareSkin, Nearest(SettingUtil::skinTrueColors, look.characterColor), SkinTint));
      else if (name.starts_with("Pupil"))
        Paint(*part, Nearest(SettingUtil::eyeColors, look.eyeColor));
    }
    if (const auto& moves = GameCache::ControllerAssetBundle)
      if (const Ref<Animator> animator = model->GetBelow<Animator>())
        animator->SetController(moves->Load<AnimController>(isBoy ? "CO_Boy_NoWeapon" : "CO_Girl_NoWeapon"));
    ready(model);
  });
}

const bool registered = (CharacterModel::maker = Make) != nullptr;

}  // namespace
