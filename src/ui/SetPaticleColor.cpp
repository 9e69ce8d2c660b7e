/*
 * Walks through an effect and gives each visual the colour in the way its kind needs: particles
 * and trails by their own fields, the rest through the material.
 */
#include "ui/SetPaticleColor.h"

#include "engine/render/particles.h"

static const RegisterComponent<SetPaticleColor> registered;

// The names under which materials keep their tint.
static constexpr std::string_view tints[] = {"_TintColor", "_Color", "_node_2883"};

void SetPaticleColor::SetWillColor(Colour colour) {
  WillColor = colour;
  Object().Walk([&](SceneObject& part) {
    const Ref<SetPaticleColor> own = part.Get<SetPaticleColor>();
    // Ends the walk for this part and what is below it, so its own colours stay.
    if (own && own->IsDontChangeColor) return false;
    for (Component* const component : part.Components())
      if (auto* const visual = dynamic_cast<Visual*>(component)) Tint(*visual, colour);
    return true;
  });
}

void SetPaticleColor::Tint(Visual& visual, const Colour& colour) {
  if (auto* const particles = dynamic_cast<Particles*>(&visual)) {
    particles->SetStartColour(colour);
  } else if (auto* const trail = dynamic_cast<Trail*>(&visual)) {
    trail->startColour = colour;
    // The same colour with no alpha, so the trail fades out instead of turning into another tint.
    trail->endColour = colour.Alpha(0);
  } else {
    Material& material = visual.OwnMaterial();
    // Only the first name that the material has is set, so the order counts.
    for (const std::string_view tint : tints)
      if (material.Has(tint)) return material.Set(tint, colour);
  }
}
