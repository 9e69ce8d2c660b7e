#include "ui/SetPaticleColor.h"

#include "engine/render/particles.h"

// The names under which materials keep their tint.
static constexpr std::string_view tints[] = {"_TintColor", "_Color", "_node_2883"};

void SetPaticleColor::SetWillColor(Colour colour) {
  WillColor = colour;
  for (const Ref<Visual>& visual : Object().AllBelow<Visual>()) {
    if (const Ref<Particles> particles = visual.As<Particles>()) {
      particles->SetStartColour(colour);
    } else if (const Ref<Trail> trail = visual.As<Trail>()) {
      trail->startColour = colour;
      trail->endColour = colour.Alpha(0);
    } else {
      Material& material = visual->OwnMaterial();
      for (const std::string_view tint : tints)
        if (material.Has(tint)) {
          material.Set(tint, colour);
          break;
        }
    }
  }
}
