/*
 * Keeps a surface's named values in short lists that are searched from the front. Reading falls
 * back to what the caller gives; writing goes through Put, which makes Joined sort its parts again
 * at the next Follow. Fields that are written directly, such as `shader` and `queue`, raise no
 * flag, so Joined::AsBefore compares them itself.
 */
#include "engine/render/material.h"

#include "engine/base/text.h"
#include "engine/render/joined.h"
#include "engine/render/shaders.h"

template <class Values>
static auto Find(Values& values, std::string_view name) {
  return std::ranges::find(values, name, [](const auto& entry) -> std::string_view { return entry.first; });
}

template <class Value>
static Value Get(const std::vector<std::pair<std::string, Value>>& values, std::string_view name, Value otherwise) {
  const auto found = Find(values, name);
  return found != values.end() ? found->second : otherwise;
}

// The spaces make only whole names match: `_Rim` isn't found in `_RimColor`. A shader's list
// therefore needs a space on both sides of each name.
bool Material::Has(std::string_view value) const { return Contains(FindShader(shader).values, Format(" {} ", value)); }

Colour Material::GetColour(std::string_view value, Colour otherwise) const { return Get(colours, value, otherwise); }
float Material::GetFloat(std::string_view value, float otherwise) const { return Get(floats, value, otherwise); }
std::shared_ptr<Texture> Material::GetTexture(std::string_view value) const {
  return Get(textures, value, std::shared_ptr<Texture>());
}

template <class Value>
static void Put(std::vector<std::pair<std::string, Value>>& values, std::string_view name, Value value) {
  const auto found = Find(values, name);
  // Setting the same value again, even in each frame, causes no new sorting. Textures are equal
  // when they are the same object.
  if (found != values.end() && found->second == value) return;
  Joined::LooksChanged();
  if (found != values.end())
    found->second = std::move(value);
  else
    values.emplace_back(name, std::move(value));
}

void Material::Set(std::string_view value, Colour colour) { Put(colours, value, colour); }
void Material::Set(std::string_view value, float number) { Put(floats, value, number); }
void Material::Set(std::string_view value, std::shared_ptr<Texture> texture) {
  Put(textures, value, std::move(texture));
}

std::shared_ptr<Material> Material::Copy() const { return std::make_shared<Material>(*this); }
