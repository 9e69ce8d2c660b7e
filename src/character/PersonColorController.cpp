/*
 * Colours a character by the names of its meshes: each load method gives Paint some names and one
 * colour, and Paint sets it on the meshes below this object that bear them.
 */
#include "character/PersonColorController.h"

#include "engine/render/renderers.h"

namespace {
constexpr Colour BareSkin{1, 0.93f, 0.86f, 1};
constexpr float SkinTint = 0.55f;
}  // namespace

void PersonColorController::LoadSkinColor(const Colour& colour) {
  // Keeps 45% of the bare skin: a given red of 0 comes out as 0.45.
  Paint({"Skin", "Face", "Throat", "EarL", "EarR"}, Lerp(BareSkin, colour, SkinTint));
}
void PersonColorController::LoadEyeColor(const Colour& colour) { Paint({"PupilL", "PupilR"}, colour); }
void PersonColorController::LoadBodyColor(const Colour& colour) { Paint({"Team"}, colour); }

void PersonColorController::Paint(std::initializer_list<std::string_view> parts, const Colour& colour) {
  for (const Ref<MeshVisual>& part : Object().AllBelow<MeshVisual>())
    if (std::ranges::find(parts, part->Name()) != parts.end()) part->OwnMaterial().Set("_Color", colour);
}
