/*
 * Keeps a picture as three bytes per pixel in memory, with a texture that follows it. Painting
 * changes only the bytes and widens the range of touched rows; ApplyTex uploads that range and
 * empties it. Reading uses the bytes, so it sees paint that is not uploaded yet. InitWithRect has
 * to come first, since it makes both the bytes and the texture.
 */
#include "fight/paint/TextureController.h"

#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/render/texture.h"
#include "fight/fighter/PlayerInfo.h"

namespace {

struct Bytes3 {
  uint8_t r, g, b;
  explicit Bytes3(const QxColor& colour)
      : r(static_cast<uint8_t>(colour.r)), g(static_cast<uint8_t>(colour.g)), b(static_cast<uint8_t>(colour.b)) {}
  void Write(uint8_t* to) const { to[0] = r, to[1] = g, to[2] = b; }
};

QxColor Read(const uint8_t* from) { return {from[0], from[1], from[2], 255}; }

}  // namespace

std::shared_ptr<Texture> TextureController::InitWithRect(int newWidth, int newHeight, const QxColor& colour) {
  // At least one pixel each way, so that clamping to width - 1 and height - 1 has a valid range.
  width = std::max(newWidth, 1);
  height = std::max(newHeight, 1);
  pixels.resize(static_cast<size_t>(width) * static_cast<size_t>(height) * 3);
  selfTex = Texture::Make(width, height, PixelFormat::Rgb);
  PaintAllWithColor(colour);
  ApplyTex();
  return selfTex;
}

void TextureController::Written(int row) {
  // A negative lastWritten means that nothing waits for upload, and firstWritten is then stale and
  // gets replaced. Row 7 and then row 3 leave the range 3 to 7.
  firstWritten = lastWritten < 0 ? row : std::min(firstWritten, row);
  lastWritten = std::max(lastWritten, row);
}

void TextureController::SetPiexl(int x, int y, const QxColor& colour) {
  const PiexlStruct place{x, y};
  SetPiexls({&place, 1}, colour);
}

void TextureController::SetPiexls(std::span<const PiexlStruct> places, const QxColor& colour) {
  const Bytes3 bytes(colour);
  for (const auto [x, y] : places) {
    // Skipped one by one, so a stamp over the rim keeps the part that lies inside.
    if (x < 0 || y < 0 || x >= width || y >= height) continue;
    bytes.Write(At(x, y));
    Written(y);
  }
}

void TextureController::SetPiexlWithBeginIndexAfterReconnect(int index, const QxColor& colour) {
  if (index < 0 || index >= width * height) return;
  const int x = index % width, y = index / width;
  // Index 25 in a picture 10 wide is x 5, y 2. Ink that is already there stays, as it may be newer
  // than what arrives.
  if (GetPiexl(x, y).isNonColor()) SetPiexl(x, y, colour);
}

void TextureController::PaintAllWithColor(const QxColor& colour) {
  const Bytes3 bytes(colour);
  for (size_t i = 0; i + 2 < pixels.size(); i += 3) bytes.Write(&pixels[i]);
  // Marking the first and the last row makes the range span the whole picture.
  Written(0);
  Written(height - 1);
}

void TextureController::ResetAllColor() { PaintAllWithColor({}); }

void TextureController::ApplyTex() {
  if (lastWritten < 0) return;
  const size_t row = static_cast<size_t>(width) * 3;
  // Both ends count: rows 3 to 7 are 5 rows, and their bytes start at 3 * row.
  const int rows = lastWritten - firstWritten + 1;
  selfTex->Write(0, firstWritten, width, rows,
                 std::span(pixels).subspan(row * static_cast<size_t>(firstWritten), row * static_cast<size_t>(rows)));
  lastWritten = -1;
}

QxColor TextureController::GetPiexl(int x, int y) const {
  // Outside of the picture this gives the nearest pixel of the rim. The cast is there because At
  // is not const; nothing is written.
  return Read(const_cast<TextureController*>(this)->At(std::clamp(x, 0, width - 1), std::clamp(y, 0, height - 1)));
}

std::vector<QxColor> TextureController::GetAllPiexl() const {
  std::vector<QxColor> all;
  all.reserve(pixels.size() / 3);
  for (size_t i = 0; i + 2 < pixels.size(); i += 3) all.push_back(Read(&pixels[i]));
  return all;
}

std::vector<QxColor> TextureController::GetRangePiexls(int x, int y, int wide, int high) const {
  std::vector<QxColor> range;
  // The columns are the outer loop: with high 3, entry 4 is the pixel at x + 1, y + 1.
  for (int i = 0; i < wide; ++i)
    for (int j = 0; j < high; ++j) range.push_back(GetPiexl(x + i, y + j));
  return range;
}

const std::vector<uint8_t>& TextureController::GetAllBytes() const { return pixels; }

// Has to run before the stamp is laid: afterwards the middle pixel would show the painter's own
// ink and earn nothing.
void TextureController::AddMoScore(std::span<const PiexlStruct> places, PlayerInfo& painter, float factor) const {
  const ::FightBaseData* const worth = GameCache::FightBaseData;
  if (places.empty() || !worth) return;
  const auto [x, y] = places[places.size() / 2];
  const QxColor there = GetPiexl(x, y);
  if (QxColor::isEsqualBetween(there, painter.SelfPaintColor)) return;
  const bool enemy = QxColor::isEsqualBetween(there, painter.OtherPaintColor);
  // 20 pixels worth 2 each with a factor of 0.5 give 20.
  float score = (enemy ? worth->enemy : worth->neutrality) * static_cast<float>(places.size()) * factor;
  if (GameCache::RoomInfo->grid < 0 && !painter.IsMainPlayerFriendly) score *= 0.5f;
  painter.AddMoScroe += score;
}

std::vector<QxColor> PaintPointData::GetColors() const {
  return mTexController->GetRangePiexls(mMinX, mMinY, mMaxX - mMinX, mMaxY - mMinY);
}
