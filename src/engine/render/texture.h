// Pictures: read from files, written from memory, drawn into by cameras.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/maths.h"

struct SDL_Surface;

enum class PixelFormat : uint8_t { Rgb, Rgba };

class Texture {
 public:
  // Any width. Row 0 is v = 0. Clamped at the edges.
  static std::shared_ptr<Texture> Make(int width, int height, PixelFormat format = PixelFormat::Rgba);
  // PNG or JPEG from anywhere, up to 4096 pixels a side; null when the bytes are something else.
  static std::shared_ptr<Texture> Decode(std::span<const uint8_t> bytes);
  // An SVG of our own, at the size that it gives itself, times the scale: one from elsewhere could ask for any size.
  static std::shared_ptr<Texture> DecodeDrawing(std::span<const uint8_t> bytes, float scale);
  // White, with an edge that is soft over this part of the radius.
  static std::shared_ptr<Texture> Disc(int size, float softness);
  // Cameras draw into it, with soft edges. On the card its colours are multiplied by their opacity; those that are read
  // are not.
  static std::shared_ptr<Texture> MakeTarget(int width, int height);
  ~Texture();

  int Width() const { return width; }
  int Height() const { return height; }
  PixelFormat Format() const { return format; }
  bool IsTarget() const { return target; }

  // Takes rows of pixels without padding. The card gets them at the next draw.
  void Write(std::span<const uint8_t> pixels);
  void Write(int x, int y, int width, int height, std::span<const uint8_t> pixels);  // a part, in the own format
  // Of a target: what was drawn, top row first.
  std::vector<uint8_t> Read() const;
  Colour Pixel(int x, int y) const;  // outside: the nearest edge
  std::vector<uint8_t> EncodePng() const;
  std::vector<uint8_t> EncodeJpeg(int quality) const;
  void SetSmooth(bool smooth);  // false: hard pixels
  void SetRepeat(bool repeat);

  static int64_t MemoryInUse() { return memoryInUse; }  // bytes of all pictures
  static uint32_t Writes() { return writes; }           // counts up with every change of any picture

  std::string name;

 private:
  friend class Gpu;
  friend class Atlas;
  Texture(int width, int height, PixelFormat format);  // without pixels
  static std::shared_ptr<Texture> Of(SDL_Surface* read);
  static inline uint32_t writes = 0;
  static inline std::atomic<int64_t> memoryInUse = 0;
  int64_t Bytes() const;
  int width, height;
  PixelFormat format;
  bool target = false, smooth = true, repeat = false, filterStale = true;
  int staleFrom = 0, staleTo = 0;  // rows that the card doesn't have yet
  const std::vector<uint8_t>& Pixels() const;
  mutable std::vector<uint8_t> pixels;
  mutable std::vector<uint8_t> drawing;  // where nothing is drawn, one that nobody has asked for pixels yet
  struct Part {
    int x, y, width, height;
    std::vector<uint8_t> pixels;
  };
  std::vector<Part> parts;  // of an atlas page, which keeps no pixels itself: what the card doesn't have yet
  uint32_t handle = 0, frameHandle = 0;
  uint32_t drawHandle = 0, drawBuffers[2]{};  // of a target: several samples a pixel, colour and depth
  void Changed(int fromRow, int toRow);
  bool changes = false;                // written again after it was packed: it stays out of the atlas
  std::shared_ptr<Texture> atlasPage;  // set once it was packed
  Rectangle atlasArea;
};

// A part of a texture for the interface.
struct Sprite {
  std::shared_ptr<Texture> texture;
  Rectangle area{{0, 0}, {1, 1}};  // of the texture, 0..1
  Vec4 border{0};                  // left, bottom, right, top in units: what a sliced image doesn't stretch
  Vec2 size{0};                    // its own size in units
  std::string name;

  static std::shared_ptr<Sprite> Of(std::shared_ptr<Texture> texture);
};
