/*
 * Turns characters into glyph pictures in the texture atlas and measures them for laying out text,
 * using FreeType. One library, face and stroker are set up at first use and shared by everything
 * here. Font::Get draws each combination of character, size, outline and weight once and caches
 * it; advances are cached apart, as shares of the letter height. Without a font, glyphs are empty
 * and measures are 0.
 */
#include "engine/ui/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/base/log.h"

namespace {

// Tried in this order; the first that opens serves for all characters.
constexpr const char* fontFiles[] = {
    "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc",
    "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf",
};

struct Library {
  FT_Library library = nullptr;
  FT_Face face = nullptr;
  FT_Stroker stroker = nullptr;

  Library() {
    FT_Init_FreeType(&library);
    for (const char* file : fontFiles)
      if (FT_New_Face(library, file, 0, &face) == 0) break;
    if (!face) {
      LogError("no font found: texts stay invisible");
      return;
    }
    FT_Stroker_New(library, &stroker);
  }
  // The stroker and the face belong to the library, so they go before it.
  ~Library() {
    if (stroker) FT_Stroker_Done(stroker);
    if (face) FT_Done_Face(face);
    FT_Done_FreeType(library);
  }
};

Library& Fonts() {
  static Library fonts;
  return fonts;
}

// Letters keep whole pixels; the widths of lines are counted at this size for all.
constexpr int measureSize = 64;

Glyph Draw(char32_t character, int size, int outline, bool bold) {
  Glyph result;
  const Library& fonts = Fonts();
  if (!fonts.face) return result;
  // The face is shared with Advance, so the size must be set anew before each load.
  FT_Set_Pixel_Sizes(fonts.face, 0, static_cast<FT_UInt>(size));
  if (FT_Load_Char(fonts.face, character, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return result;
  // Outlines are measured in 64ths of a pixel. Size 30 gives 64, one pixel of extra weight; small
  // sizes get at least 16, a quarter of a pixel.
  if (bold) FT_Outline_Embolden(&fonts.face->glyph->outline, std::max(16, size * 64 / 30));
  FT_Glyph glyph;
  if (FT_Get_Glyph(fonts.face->glyph, &glyph)) return result;
  if (outline > 0) {
    FT_Stroker_Set(fonts.stroker, outline * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Takes the outer border only, filled inside, and replaces the glyph by it, freeing the plain
    // one.
    FT_Glyph_StrokeBorder(&glyph, fonts.stroker, false, true);
  }
  // On success this also replaces the glyph, so the single release at the end fits either form.
  if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
    const auto* picture = reinterpret_cast<FT_BitmapGlyph>(glyph);
    const FT_Bitmap& bitmap = picture->bitmap;
    const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
    // A space has no pixels; its glyph stays empty but is cached like others.
    if (width > 0 && height > 0) {
      // White everywhere, with the coverage as alpha, so that the vertex colour can tint it. Rows
      // of the bitmap are pitch bytes apart, which may be more than its width.
      std::vector<uint8_t> pixels(static_cast<size_t>(width * height) * 4, 255);
      for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
          pixels[static_cast<size_t>(y * width + x) * 4 + 3] = bitmap.buffer[y * bitmap.pitch + x];
      result.place = Atlas::Add(width, height, pixels);
      result.offset = Vec2(picture->left, picture->top);
      result.size = Vec2(width, height);
    }
  }
  FT_Done_Glyph(glyph);
  return result;
}

}  // namespace

const Glyph& Font::Get(char32_t character, int size, int outline, bool bold) {
  // References to elements of an unordered_map survive its growth, so callers may hold on to a
  // glyph.
  static std::unordered_map<uint64_t, Glyph> glyphs;
  // Character from bit 32, size from bit 16, outline from bit 1, bold in bit 0. Sizes must stay
  // below 65536 and outlines below 32768, or different glyphs would share a key.
  const uint64_t key = static_cast<uint64_t>(character) << 32 | static_cast<uint64_t>(size) << 16 |
                       static_cast<uint64_t>(outline) << 1 | (bold ? 1 : 0);
  const auto found = glyphs.find(key);
  return found != glyphs.end() ? found->second : glyphs[key] = Draw(character, size, outline, bold);
}

float Font::Advance(char32_t character) {
  static std::unordered_map<char32_t, float> advances;
  const auto found = advances.find(character);
  if (found != advances.end()) return found->second;
  float advance = 0;
  if (const Library& fonts = Fonts(); fonts.face) {
    FT_Set_Pixel_Sizes(fonts.face, 0, measureSize);
    // The linear advance comes in 65536ths of a pixel: 32 pixels at size 64 give 0.5. Hinting is
    // off so that the result scales to other sizes.
    if (FT_Load_Char(fonts.face, character, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING) == 0)
      advance = static_cast<float>(fonts.face->glyph->linearHoriAdvance) / 65536.0f / measureSize;
  }
  return advances[character] = advance;
}

static float Measure(FT_Short FT_FaceRec_::* value) {
  const Library& fonts = Fonts();
  return fonts.face ? static_cast<float>(fonts.face->*value) / static_cast<float>(fonts.face->units_per_EM) : 0;
}
float Font::Ascent() { return Measure(&FT_FaceRec_::ascender); }
// FreeType counts the descender upwards from the line, so it is negative for parts below; the sign
// is turned here.
float Font::Descent() { return -Measure(&FT_FaceRec_::descender); }
