// A picture that is painted pixel by pixel, such as the ink on one object. Colours have no alpha in it; black is bare
// ground.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "core/TeamColours.h"

class PlayerInfo;
class Texture;

struct PiexlStruct {
  int x = 0, y = 0;
};

class TextureController {
 public:
  std::shared_ptr<Texture> InitWithRect(int width, int height, const QxColor& colour);
  int GetWidth() const { return width; }
  int GetHeight() const { return height; }

  // Shown after ApplyTex. Outside of the picture nothing happens.
  void SetPiexl(int x, int y, const QxColor& colour);
  void SetPiexls(std::span<const PiexlStruct> places, const QxColor& colour);
  // Counted from the first row on. Only what is bare yet.
  void SetPiexlWithBeginIndexAfterReconnect(int index, const QxColor& colour);
  void PaintAllWithColor(const QxColor& colour);
  void ResetAllColor();
  // Uploads the rows that were written since the last time.
  void ApplyTex();
  std::shared_ptr<Texture> selfTex;

  // All with alpha 255.
  QxColor GetPiexl(int x, int y) const;
  std::vector<QxColor> GetAllPiexl() const;                                     // row by row
  std::vector<QxColor> GetRangePiexls(int x, int y, int wide, int high) const;  // column by column
  const std::vector<uint8_t>& GetAllBytes() const;                              // red, green, blue

  // What a stamp is worth to who sets it: the pixel in the middle of the list decides for all.
  void AddMoScore(std::span<const PiexlStruct> places, PlayerInfo& painter, float factor) const;

 private:
  uint8_t* At(int x, int y) {
    return &pixels[(static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)) * 3];
  }
  void Written(int row);
  int width = 0, height = 0;
  int firstWritten = 0, lastWritten = -1;  // rows
  std::vector<uint8_t> pixels;
};

// A rectangle of one picture; the maximum is outside.
struct PaintPointData {
  TextureController* mTexController = nullptr;
  int mMinX = 0, mMinY = 0, mMaxX = 0, mMaxY = 0;
  std::vector<QxColor> GetColors() const;
};
