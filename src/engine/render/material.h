// How a surface looks: a shader and its named values.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/maths.h"

class Texture;

class Material {
 public:
  std::string name;
  std::string shader = "lit";  // lit, unlit, ink, additive, interface ...
  int queue = 2000;            // lower is drawn first; from 3000 on blended, far ones first

  // Whether the shader has such a value.
  bool Has(std::string_view value) const;
  Colour GetColour(std::string_view value) const;
  float GetFloat(std::string_view value) const;
  std::shared_ptr<Texture> GetTexture(std::string_view value) const;
  void Set(std::string_view value, Colour colour);
  void Set(std::string_view value, float number);
  void Set(std::string_view value, std::shared_ptr<Texture> texture);
  Vec2 textureScale{1}, textureOffset{0};

  std::shared_ptr<Material> Copy() const { return std::make_shared<Material>(*this); }

 private:
  friend class Gpu;
  std::map<std::string, Colour, std::less<>> colours;
  std::map<std::string, float, std::less<>> floats;
  std::map<std::string, std::shared_ptr<Texture>, std::less<>> textures;
};
