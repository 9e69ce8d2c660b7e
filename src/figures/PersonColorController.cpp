/*
 * Tints a character's materials by the names of its nodes and remembers the skin, eye and body
 * colours last given. Each loader stores its colour and paints the matching parts; those for skin
 * and body also hand it to the ClothesController, if there is one. Repaint runs the same loaders
 * again, so parts added later get the colours too.
 */
#include "figures/PersonColorController.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "engine/render/renderers.h"
#include "figures/ClothesController.h"
#include "figures/EquipsController.h"

namespace {

// The light colours are strong ones and need softening; the dark ones stay as they are.
Colour SkinOf(const Colour& colour) {
  constexpr Colour Bare{1, 0.93f, 0.86f, 1};
  // The strongest channel decides how far the colour moves towards Bare: 0.45 of the way at 1,
  // about 0.11 at 0.5, not at all at 0.
  const float light = std::max({colour.r, colour.g, colour.b});
  return Lerp(colour, Bare, 0.45f * light * light);
}

template <size_t Count>
const Colour& Nearest(const Colour (&palette)[Count], int index) {
  // An index outside the palette takes the nearer end, so -1 gives the first colour.
  return palette[std::clamp(index, 0, static_cast<int>(Count) - 1)];
}

}  // namespace

static const RegisterComponent<PersonColorController> registered;

void PersonColorController::InitWithCharactor(int characterColor, int eyeColor) {
  Debuger::Log("{} cColor:{} eColor:{}", Object().Name(), characterColor, eyeColor);
  LoadSkinColor(Nearest(SettingUtil::skinTrueColors, characterColor));
  LoadEyeColor(Nearest(SettingUtil::eyeColors, eyeColor));
}
void PersonColorController::LoadSkinColor(const Colour& colour) {
  skin = colour;
  Paint({"Skin", "Face", "Throat", "EarL", "EarR"}, SkinOf(colour));
  if (const Ref<ClothesController> clothes = Get<ClothesController>()) clothes->SetHairSkinColor(SkinOf(colour));
}
void PersonColorController::LoadEyeColor(const Colour& colour) {
  eyes = colour;
  Paint({"PupilL", "PupilR"}, colour);
}
void PersonColorController::ChangeColorOfAll(const Colour& willToColor) {
  body = willToColor;
  Paint({"Team"}, willToColor);
  if (const Ref<ClothesController> clothes = Get<ClothesController>()) clothes->SetSelfColor(willToColor);
}
void PersonColorController::Repaint() {
  // The loader assigns to the very optional that is read here, so it gets a copy. A colour that
  // was never given is skipped.
  if (skin) LoadSkinColor(Colour(*skin));
  if (eyes) LoadEyeColor(Colour(*eyes));
  if (body) ChangeColorOfAll(Colour(*body));
}

// A weapon that isn't in a fight has the colours of its picture. What the head wears is coloured by itself.
void PersonColorController::Paint(std::initializer_list<std::string_view> parts, const Colour& colour) {
  const Ref<EquipsController> hands = Get<EquipsController>();
  // With pcm set this stays null, so the weapon's parts are painted like the others.
  const Ref<SceneObject> weapon = hands && !hands->pcm ? hands->Weapon : nullptr;
  Object().Walk([&](SceneObject& node) {
    if (weapon == &node || node.Get<HairController>()) return false;
    const Ref<MeshVisual> part = std::ranges::count(parts, node.Name()) ? node.Get<MeshVisual>() : nullptr;
    if (part) part->OwnMaterial().Set("_Color", colour);
    return true;
  });
}
