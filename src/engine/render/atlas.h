// Small pictures and letters packed into few large textures, so that a window needs few draw calls.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/render/texture.h"

struct AtlasPlace {
  std::shared_ptr<Texture> page;
  Rectangle area{{0, 0}, {0, 0}};  // 0..1 of the page
};

class Atlas {
 public:
  static constexpr int pageSize = 2048;
  // Takes RGBA pixels, top row first. Empty when they are too large for a page.
  static AtlasPlace Add(int width, int height, std::span<const uint8_t> pixels);
  // The texture's place in the atlas, packed on the first call; the texture itself when it is large or changes.
  static AtlasPlace Find(const std::shared_ptr<Texture>& texture);
  // At a picture's end: the next one of its size takes its place.
  static void Leave(Texture& texture);
  // A white spot, for plain tiles.
  static AtlasPlace White();

 private:
  static std::shared_ptr<Texture> MakePage();
  static AtlasPlace Reserve(int width, int height);  // without what frames the picture
};
