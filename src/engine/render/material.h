// How a surface looks: a shader and its named values.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/maths.h"

class Texture;

class Material {
 public:
  std::string name;
  std::string shader = "lit";  // lit, unlit, ink, additive, interface ...
  int queue = 2000;            // lower is drawn first; from 3000 on blended, far ones first
  // The queue of what is seen through all others: flat in its `_RimColor` where they hide it.
  static constexpr int ThroughWalls = 2600;

  // Whether the shader has such a value.
  bool Has(std::string_view value) const;
  // `otherwise` when it was never set.
  Colour GetColour(std::string_view value, Colour otherwise = {}) const;
  float GetFloat(std::string_view value, float otherwise = 0) const;
  std::shared_ptr<Texture> GetTexture(std::string_view value) const;
  void Set(std::string_view value, Colour colour);
  void Set(std::string_view value, float number);
  void Set(std::string_view value, std::shared_ptr<Texture> texture);
  Vec2 textureScale{1}, textureOffset{0};  // y up: a growing offset moves the picture left and down

  std::shared_ptr<Material> Copy() const;

 private:
  // Each has a handful, and all that is drawn asks for several in each frame: a list is quicker than a tree.
  template <class Value>
  using Values = std::vector<std::pair<std::string, Value>>;
  Values<Colour> colours;
  Values<float> floats;
  Values<std::shared_ptr<Texture>> textures;
};
