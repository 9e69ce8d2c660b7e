#include "engine/render/material.h"

#include "engine/base/text.h"
#include "engine/render/shaders.h"

template <class Values>
static auto Get(const Values& values, std::string_view value) {
  const auto found = values.find(value);
  return found != values.end() ? found->second : typename Values::mapped_type{};
}

bool Material::Has(std::string_view value) const {
  for (const ShaderSource& source : shaderSources)
    if (source.name == shader) return Contains(source.values, Format(" {} ", value));
  return false;
}

Colour Material::GetColour(std::string_view value) const { return Get(colours, value); }
float Material::GetFloat(std::string_view value) const { return Get(floats, value); }
std::shared_ptr<Texture> Material::GetTexture(std::string_view value) const { return Get(textures, value); }

void Material::Set(std::string_view value, Colour colour) { colours.insert_or_assign(std::string(value), colour); }
void Material::Set(std::string_view value, float number) { floats.insert_or_assign(std::string(value), number); }
void Material::Set(std::string_view value, std::shared_ptr<Texture> texture) {
  textures.insert_or_assign(std::string(value), std::move(texture));
}
