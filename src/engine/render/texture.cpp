/*
 * Turns encoded bytes or raw pixels into pictures, keeps their pixels in main memory and packs
 * small ones onto shared pages. Nothing is sent to the card here: a write widens a range of stale
 * rows, and a page collects parts that wait for it. Targets and pages hold no pixels themselves,
 * and an SVG may wait undrawn until its pixels are asked for. A picture gets its place on a page
 * when that is first looked up, loses the use of it when written again, and leaves it to another
 * of the same size when it dies.
 */
#include "engine/render/texture.h"

#include <SDL_image.h>
#include <epoxy/gl.h>
#include <png.h>

#include <csetjmp>
#include <cstdio>
// Needs what stands above.
#include <jpeglib.h>

#include "engine/base/log.h"
#include "engine/render/atlas.h"
#include "engine/render/gpu.h"
#include "engine/scene/engine.h"

namespace {

size_t BytesPerPixel(PixelFormat format) { return format == PixelFormat::Rgb ? 3 : 4; }

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

struct CloseSource {
  void operator()(SDL_RWops* source) const { SDL_RWclose(source); }
};
using Source = std::unique_ptr<SDL_RWops, CloseSource>;

// The source reads the bytes in place, without a copy, so they must outlive it.
Source Open(std::span<const uint8_t> bytes) {
  return Source(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())));
}

constexpr uint32_t LongestSide = 4096;  // pixels, of pictures from anywhere

// Both look at the head only. What it claims would be allocated, however short the file is.
bool IsPng(std::span<const uint8_t> bytes) {
  png_image head{.version = PNG_IMAGE_VERSION};
  const bool known = png_image_begin_read_from_memory(&head, bytes.data(), bytes.size()) != 0;
  png_image_free(&head);
  return known && std::max(head.width, head.height) <= LongestSide;
}

bool IsJpeg(std::span<const uint8_t> bytes) {
  // libjpeg's own error exit ends the process, so faults jump back into this function instead. The
  // manager has to stay the first member: the library hands back a pointer to it, which is cast to
  // the whole struct.
  struct Faults {
    jpeg_error_mgr manager;
    std::jmp_buf end;
  } faults;
  jpeg_decompress_struct head;
  head.err = jpeg_std_error(&faults.manager);
  faults.manager.error_exit = [](j_common_ptr reader) { std::longjmp(reinterpret_cast<Faults*>(reader->err)->end, 1); };
  faults.manager.emit_message = [](j_common_ptr, int) {};
  jpeg_create_decompress(&head);
  // Zero at the first pass; a fault in a call below arrives here again with 1.
  if (setjmp(faults.end) != 0) {
    jpeg_destroy_decompress(&head);
    return false;
  }
  jpeg_mem_src(&head, bytes.data(), bytes.size());
  jpeg_read_header(&head, true);
  const bool fits = std::max(head.image_width, head.image_height) <= LongestSide;
  jpeg_destroy_decompress(&head);
  return fits;
}

Surface ToSurface(const Texture& texture) {
  const std::vector<uint8_t> pixels = texture.Read();
  const bool rgb = texture.Format() == PixelFormat::Rgb;
  // The view only borrows the pixels, which end with this function. Converting to the same format
  // makes a copy with its own memory, so the result may outlive them.
  const Surface view(SDL_CreateRGBSurfaceWithFormatFrom(
      const_cast<uint8_t*>(pixels.data()), texture.Width(), texture.Height(), rgb ? 24 : 32,
      texture.Width() * (rgb ? 3 : 4), rgb ? SDL_PIXELFORMAT_RGB24 : SDL_PIXELFORMAT_RGBA32));
  return Surface(SDL_ConvertSurfaceFormat(view.get(), view->format->format, 0));
}

// Collects what an encoder writes.
template <class Encode>
std::vector<uint8_t> Collect(Encode encode) {
  // The encoder must close the writer, since only that frees it; both callers ask for it with the
  // 1 they pass.
  std::vector<uint8_t> out;
  SDL_RWops* writer = SDL_AllocRW();
  writer->type = SDL_RWOPS_UNKNOWN;
  writer->hidden.unknown.data1 = &out;
  writer->hidden.unknown.data2 = nullptr;
  writer->write = [](SDL_RWops* self, const void* data, size_t size, size_t count) {
    auto& bytes = *static_cast<std::vector<uint8_t>*>(self->hidden.unknown.data1);
    const auto* start = static_cast<const uint8_t*>(data);
    bytes.insert(bytes.end(), start, start + size * count);
    return count;
  };
  writer->seek = [](SDL_RWops*, Sint64, int) { return Sint64{-1}; };
  writer->size = [](SDL_RWops*) { return Sint64{-1}; };
  writer->read = [](SDL_RWops*, void*, size_t, size_t) { return size_t{0}; };
  writer->close = [](SDL_RWops* self) {
    SDL_FreeRW(self);
    return 0;
  };
  encode(writer);
  return out;
}

SDL_Surface* ReadDrawing(std::span<const uint8_t> bytes, int width, int height) {
  const Source source = Open(bytes);
  return IMG_LoadSizedSVG_RW(source.get(), width, height);
}

}  // namespace

// Counts the bytes of targets and pages too. The destructor takes off the same sum, so sides and
// format must stay as they are.
Texture::Texture(int width, int height, PixelFormat format)
    : width(std::max(1, width)), height(std::max(1, height)), format(format) {
  memoryInUse += Bytes();
}

std::shared_ptr<Texture> Texture::Make(int width, int height, PixelFormat format) {
  std::shared_ptr<Texture> texture(new Texture(width, height, format));
  texture->pixels.resize(static_cast<size_t>(texture->Bytes()));
  texture->staleTo = texture->height;
  return texture;
}

std::shared_ptr<Texture> Texture::Disc(int size, float softness) {
  const float radius = static_cast<float>(size) * 0.5f;
  std::vector<uint8_t> pixels;
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      // 1 at the centre, 0 on the rim, negative in the corners. With size 4 and softness 0.5, the
      // pixel at 0, 1 lies 1.58 from the centre: 1 - 1.58 / 2 is 0.21, and 0.21 / 0.5 gives an
      // opacity of 0.42, stored as 106.
      const float toEdge = 1 - glm::length(Vec2(x, y) + 0.5f - radius) / radius;
      pixels.insert(pixels.end(), {255, 255, 255, static_cast<uint8_t>(Clamp01(toEdge / softness) * 255)});
    }
  std::shared_ptr<Texture> disc = Make(size, size);
  disc->Write(pixels);
  return disc;
}

std::shared_ptr<Texture> Texture::MakeTarget(int width, int height) {
  std::shared_ptr<Texture> texture(new Texture(width, height, PixelFormat::Rgba));
  texture->target = true;
  return texture;
}

std::shared_ptr<Texture> Texture::Decode(std::span<const uint8_t> bytes) {
  const Source source = Open(bytes);
  // The checks look at the bytes and not at the source, so the loader still finds it at its start.
  if (IsPng(bytes)) return Of(IMG_LoadPNG_RW(source.get()));
  if (IsJpeg(bytes)) return Of(IMG_LoadJPG_RW(source.get()));
  return nullptr;
}

std::shared_ptr<Texture> Texture::DecodeDrawing(std::span<const uint8_t> bytes, float scale) {
  // The reader tells the size only by drawing it.
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  const size_t start = text.find("<svg");
  if (start == text.npos) return nullptr;
  const std::string_view head = text.substr(start, text.find('>', start) - start);
  const auto side = [&](std::string_view name) {
    // The blank in the name keeps stroke-width from being taken for width. With scale 1.5 a width
    // of 25 gives 37, the fraction dropped; a missing side gives 0, and the drawing is refused.
    const size_t place = head.find(name), from = place + name.size();
    return place == head.npos ? 0 : static_cast<int>(ToFloat(head.substr(from, head.find('"', from) - from)) * scale);
  };
  const int width = side(" width=\""), height = side(" height=\"");
  if (width <= 0 || height <= 0) return nullptr;
  if (Engine::Settings().drawing) return Of(ReadDrawing(bytes, width, height));
  std::shared_ptr<Texture> texture(new Texture(width, height, PixelFormat::Rgba));
  texture->drawing.assign(bytes.begin(), bytes.end());
  return texture;
}

const std::vector<uint8_t>& Texture::Pixels() const {
  if (drawing.empty()) return pixels;
  // Taking the drawing out first means that it is tried once: if it can't be read, later calls
  // return the empty pixels without another attempt. The bytes live on as a temporary until this
  // statement ends.
  const std::shared_ptr<Texture> made = Of(ReadDrawing(std::exchange(drawing, {}), width, height));
  if (made && made->width == width && made->height == height) pixels = std::move(made->pixels);
  return pixels;
}

// Takes the surface over.
std::shared_ptr<Texture> Texture::Of(SDL_Surface* read) {
  Surface rgba(read);
  // The conversion has to finish before reset frees the surface that it reads. If it fails, the
  // result is null, as after a failed load.
  if (rgba && rgba->format->format != SDL_PIXELFORMAT_RGBA32)
    rgba.reset(SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0));
  if (!rgba) return nullptr;
  std::shared_ptr<Texture> texture = Make(rgba->w, rgba->h);
  // Row by row, since a surface may pad its rows and a texture doesn't.
  for (int y = 0; y < rgba->h; ++y)
    std::memcpy(&texture->pixels[static_cast<size_t>(y) * static_cast<size_t>(rgba->w) * 4],
                static_cast<const uint8_t*>(rgba->pixels) + y * rgba->pitch, static_cast<size_t>(rgba->w) * 4);
  return texture;
}

Texture::~Texture() {
  memoryInUse -= Bytes();
  Atlas::Leave(*this);
  Gpu::Free(*this);
}

int64_t Texture::Bytes() const { return int64_t{width} * height * static_cast<int64_t>(BytesPerPixel(format)); }

void Texture::Write(std::span<const uint8_t> source) {
  // Pixels draws a waiting SVG first and so empties drawing; otherwise a later read would put it
  // over what is written here.
  if (source.size() != Pixels().size()) {
    LogError("{} bytes don't fit a picture of {} x {}", source.size(), width, height);
    return;
  }
  std::copy(source.begin(), source.end(), pixels.begin());
  Changed(0, height);
}

void Texture::Changed(int fromRow, int toRow) {
  ++writes;
  // An empty range means that nothing waits. Otherwise it grows to cover both: rows 2 to 5 and
  // then 10 to 12 become 2 to 12, including those between.
  const bool clean = staleFrom >= staleTo;
  staleFrom = clean ? fromRow : std::min(staleFrom, fromRow);
  staleTo = clean ? toRow : std::max(staleTo, toRow);
  // Its page holds a copy of the old pixels, so from now on Find gives out the texture itself.
  if (atlasPage) changes = true;
}

void Texture::Write(int x, int y, int partWidth, int partHeight, std::span<const uint8_t> source) {
  const size_t pixel = BytesPerPixel(format), row = static_cast<size_t>(partWidth) * pixel;
  if (x < 0 || y < 0 || x + partWidth > width || y + partHeight > height ||
      source.size() < row * static_cast<size_t>(partHeight)) {
    LogError("a part of {} x {} at {}, {} lies outside a picture of {} x {}", partWidth, partHeight, x, y, width,
             height);
    return;
  }
  for (int i = 0; i < partHeight; ++i)
    std::memcpy(&pixels[(static_cast<size_t>(y + i) * static_cast<size_t>(width) + static_cast<size_t>(x)) * pixel],
                source.data() + row * static_cast<size_t>(i), row);
  Changed(y, y + partHeight);
}

std::vector<uint8_t> Texture::Read() const { return target ? Gpu::ReadTarget(*this) : Pixels(); }

Colour Texture::Pixel(int x, int y) const {
  // Also draws a waiting SVG, which the direct use of pixels below relies on. A target has no
  // pixels here and gives the default colour.
  if (Pixels().empty()) return {};
  x = std::clamp(x, 0, width - 1);
  y = std::clamp(y, 0, height - 1);
  const size_t size = BytesPerPixel(format);
  const uint8_t* pixel = &pixels[(static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)) * size];
  return Colour::Bytes(pixel[0], pixel[1], pixel[2], size == 4 ? pixel[3] : 255);
}

std::vector<uint8_t> Texture::EncodePng() const {
  const Surface surface = ToSurface(*this);
  return Collect([&](SDL_RWops* writer) { IMG_SavePNG_RW(surface.get(), writer, 1); });
}

std::vector<uint8_t> Texture::EncodeJpeg(int quality) const {
  const Surface surface = ToSurface(*this);
  return Collect([&](SDL_RWops* writer) { IMG_SaveJPG_RW(surface.get(), writer, 1, quality); });
}

void Texture::SetSmooth(bool on) {
  smooth = on;
  filterStale = true;
}

void Texture::SetRepeat(bool on) {
  repeat = on;
  filterStale = true;
}

std::shared_ptr<Sprite> Sprite::Of(std::shared_ptr<Texture> texture) {
  auto sprite = std::make_shared<Sprite>();
  if (texture) {
    sprite->size = Vec2(texture->Width(), texture->Height());
    sprite->name = texture->name;
  }
  sprite->texture = std::move(texture);
  return sprite;
}

// Atlas

namespace {

// Rows of equal height, filled from left to right.
struct Page {
  std::shared_ptr<Texture> texture;
  struct Shelf {
    int y, height, used;
  };
  std::vector<Shelf> shelves;
  int top = 0;

  // Takes the lowest shelf with room that is high enough but wastes little: for height 30, shelves
  // from 30 to 44 (30 + 10 + 4) will do. If there is none, a new shelf of just this height opens
  // at top; its width isn't checked, so callers must keep to pageSize. False leaves the page
  // unchanged.
  bool Find(int width, int height, int& x, int& y) {
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves)
      if (shelf.height >= height && shelf.height <= height + height / 3 + 4 && Atlas::pageSize - shelf.used >= width &&
          (!best || shelf.height < best->height))
        best = &shelf;
    if (!best) {
      if (top + height > Atlas::pageSize) return false;
      best = &shelves.emplace_back(Shelf{top, height, 0});
      top += height;
    }
    x = best->used;
    y = best->y;
    best->used += width;
    return true;
  }
};

std::vector<Page>& Pages() {
  static std::vector<Page>& pages = *new std::vector<Page>;
  return pages;
}

// Places of pictures that are gone, by their size: most of them come back when their window is opened again.
std::vector<AtlasPlace>& LeftBy(int width, int height) {
  // Never destroyed, since textures that die while the program exits still leave their places
  // here. The key is the size without the frame, and only an exact match is used again.
  static auto& places = *new std::map<std::pair<int, int>, std::vector<AtlasPlace>>;
  return places[{width, height}];
}

}  // namespace

std::shared_ptr<Texture> Atlas::MakePage() {
  std::shared_ptr<Texture> page(new Texture(pageSize, pageSize, PixelFormat::Rgba));
  page->name = "atlas";
  return page;
}

AtlasPlace Atlas::Add(int width, int height, std::span<const uint8_t> pixels) {
  if (width <= 0 || height <= 0 || width + 2 > pageSize || height + 2 > pageSize) return {};
  // One pixel around it repeats its edge, so that neighbours don't shine in.
  const int outerWidth = width + 2, outerHeight = height + 2;
  std::vector<uint8_t> framed(static_cast<size_t>(outerWidth * outerHeight) * 4);
  for (int y = 0; y < outerHeight; ++y)
    for (int x = 0; x < outerWidth; ++x) {
      // For a picture 4 wide, x runs from 0 to 5 and reads columns 0, 0, 1, 2, 3, 3.
      const int fromX = std::clamp(x - 1, 0, width - 1), fromY = std::clamp(y - 1, 0, height - 1);
      std::memcpy(&framed[static_cast<size_t>(y * outerWidth + x) * 4],
                  &pixels[static_cast<size_t>(fromY * width + fromX) * 4], 4);
    }
  const AtlasPlace place = Reserve(width, height);
  // The area is the inner part in fractions of the page. Times pageSize it is back in pixels,
  // rounded against float errors, and one less is the corner of the frame.
  const Vec2 corner = glm::round(place.area.min * static_cast<float>(pageSize)) - 1.0f;
  place.page->parts.push_back(
      {static_cast<int>(corner.x), static_cast<int>(corner.y), outerWidth, outerHeight, std::move(framed)});
  ++Texture::writes;
  return place;
}

AtlasPlace Atlas::Reserve(int width, int height) {
  // A place left behind has a frame of the same size, so the new part covers all of the old
  // picture.
  if (std::vector<AtlasPlace>& left = LeftBy(width, height); !left.empty()) {
    const AtlasPlace place = left.back();
    left.pop_back();
    return place;
  }
  int x = 0, y = 0;
  Page* page = nullptr;
  for (Page& known : Pages())
    if (known.Find(width + 2, height + 2, x, y)) {
      page = &known;
      break;
    }
  if (!page) {
    page = &Pages().emplace_back();
    page->texture = MakePage();
    page->Find(width + 2, height + 2, x, y);
  }
  const float scale = 1.0f / pageSize;
  return {page->texture, {Vec2(x + 1, y + 1) * scale, Vec2(x + 1 + width, y + 1 + height) * scale}};
}

void Atlas::Leave(Texture& texture) {
  if (!texture.atlasPage) return;
  LeftBy(texture.width, texture.height).push_back({std::exchange(texture.atlasPage, nullptr), texture.atlasArea});
}

AtlasPlace Atlas::Find(const std::shared_ptr<Texture>& texture) {
  if (texture->atlasPage && !texture->changes) return {texture->atlasPage, texture->atlasArea};
  // Pages hold RGBA pixels that neither repeat nor change. Whatever differs, or is longer than 512
  // on a side, is drawn from its own texture with the full area.
  if (texture->target || texture->repeat || texture->changes || texture->format != PixelFormat::Rgba ||
      texture->width > 512 || texture->height > 512)
    return {texture, {{0, 0}, {1, 1}}};
  const AtlasPlace place = Add(texture->width, texture->height, texture->pixels);
  texture->atlasPage = place.page;
  texture->atlasArea = place.area;
  return place;
}

AtlasPlace Atlas::White() {
  // 4 x 4 pixels of 4 bytes make the 64. Added once and tied to no texture, so the place is never
  // handed back.
  static const AtlasPlace white = Add(4, 4, std::vector<uint8_t>(64, 255));
  return white;
}
