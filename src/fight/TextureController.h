// A picture that is painted pixel by pixel.
#pragma once

#include <memory>
#include <vector>

#include "data/TeamColours.h"

class Texture;

class TextureController {
 public:
  std::shared_ptr<Texture> InitWithRect(int width, int height, const QxColor& colour);
  // Shown after ApplyTex. Outside of the picture nothing happens.
  void SetPiexl(int x, int y, const QxColor& colour);
  void ApplyTex();

 private:
  int width = 0, height = 0;
  std::vector<uint8_t> pixels;  // red, green, blue
  std::shared_ptr<Texture> texture;
};
