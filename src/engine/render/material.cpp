#include "engine/render/material.h"

#include "engine/base/text.h"
#include "engine/render/shaders.h"

template <class Values>
static auto Get(const Values& values, std::string_view value, typename Values::mapped_type otherwise) {
  const auto found = values.find(value);
  return found != values.end() ? found->second : otherwise;
}

bool Material::Has(std::string_view value) const { return Contains(FindShader(shader).values, Format(" {} ", value)); }

Colour Material::GetColour(std::string_view value, Colour otherwise) const { return Get(colours, value, otherwise); }
float Material::GetFloat(std::string_view value, float otherwise) const { return Get(floats, value, otherwise); }
std::shared_ptr<Texture> Material::GetTexture(std::string_view value) const { return Get(textures, value, nullptr); }

void Material::Set(std::string_view value, Colour colour) { colours.insert_or_assign(std::string(value), colour); }
void Material::Set(std::string_view value, float number) { floats.insert_or_assign(std::string(value), number); }
void Material::Set(std::string_view value, std::shared_ptr<Texture> texture) {
  textures.insert_or_assign(std::string(value), std::move(texture));
}
