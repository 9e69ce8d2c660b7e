/*
 * Writes one stored colour into the materials of three groups of targets. SetColor stores and
 * applies it; Change applies it again, which targets added later need. Enabled components enter a
 * shared list, which All copies.
 */
#include "core/ChangeColor.h"

#include "engine/render/material.h"
#include "engine/render/particles.h"
#include "engine/ui/widgets.h"

static const RegisterComponent<ChangeColor> registered;
static std::vector<ChangeColor*> all;

void ChangeColor::SetColor(const Colour& colour) {
  _color = colour;
  Change();
}

void ChangeColor::Change() {
  const auto tint = [this](const auto& targets) {
    for (const auto& target : targets)
      if (target) EditColor(target->OwnMaterial());
  };
  tint(rawImages);
  tint(meshRenderers);
  tint(particleSystemRenderers);
}

void ChangeColor::OnEnabled() { all.push_back(this); }
void ChangeColor::OnDisabled() { std::erase(all, this); }
std::vector<Ref<ChangeColor>> ChangeColor::All() { return {all.begin(), all.end()}; }

void ChangeColor::EditColor(Material& material) const {
  // Emission gets a quarter of the way from opaque black: (0.8, 0.4, 0, 1) becomes (0.2, 0.1, 0,
  // 1).
  for (const char* const value : {"_EmisColor", "_TintColor", "_Color"})
    if (material.Has(value)) material.Set(value, value[1] == 'E' ? Lerp(Colour{0, 0, 0, 1}, _color, 0.25f) : _color);
}
