/*
 * Keeps a picture as three bytes per pixel, row after row, and writes it to a texture when asked.
 * InitWithRect has to come first: until then the size is zero, so SetPiexl ignores each point, and
 * ApplyTex has no texture to write to.
 */
#include "fight/TextureController.h"

#include "engine/render/texture.h"

std::shared_ptr<Texture> TextureController::InitWithRect(int newWidth, int newHeight, const QxColor& colour) {
  width = newWidth;
  height = newHeight;
  pixels.resize(static_cast<size_t>(width) * static_cast<size_t>(height) * 3);
  texture = Texture::Make(width, height, PixelFormat::Rgb);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) SetPiexl(x, y, colour);
  ApplyTex();
  return texture;
}

void TextureController::SetPiexl(int x, int y, const QxColor& colour) {
  if (x < 0 || y < 0 || x >= width || y >= height) return;
  // In a picture 4 wide, the point (1, 2) is pixel 9 and begins at byte 27.
  uint8_t* const pixel = &pixels[(static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)) * 3];
  pixel[0] = static_cast<uint8_t>(colour.r);
  pixel[1] = static_cast<uint8_t>(colour.g);
  pixel[2] = static_cast<uint8_t>(colour.b);
}

void TextureController::ApplyTex() { texture->Write(pixels); }
