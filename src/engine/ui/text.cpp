/*
 * Turns a string with colour and size tags into letters, lines and finally textured quads.
 * ReadTags gives each letter its style, BreakLines divides the letters, SetLetters shrinks or
 * shortens them to fit the room, and Walk hands out their places. Build, PlacesOf and Gaps all go
 * through SetLetters and Walk, so they agree for the same room; Measure and Width stop earlier and
 * neither shrink nor shorten. Lengths are in interface units until Build picks the pixel size of
 * the glyphs.
 */
#include "engine/base/text.h"

#include "engine/ui/font.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"

namespace {

const RegisterComponent<Text> registered;

// `size` is in units before shrinking; the scale of the whole text is applied later.
struct Letter {
  char32_t character;
  uint32_t colour;
  float size;
};

// Characters that begin no line.
constexpr std::u32string_view notFirst = U"，。！？；：、）》」』”’】…—,.!?;:)]}%";

// Takes no room and is never drawn: it parts the "<" of players from what would make it a tag.
constexpr char32_t noSpace = U'\u200B';

struct NamedColour {
  std::string_view name;
  Colour colour;
};
constexpr NamedColour namedColours[] = {
    {"white", {1, 1, 1, 1}},         {"black", {0, 0, 0, 1}},      {"red", {1, 0, 0, 1}},
    {"green", {0, 0.5f, 0, 1}},      {"blue", {0, 0, 1, 1}},       {"yellow", {1, 0.92f, 0, 1}},
    {"cyan", {0, 1, 1, 1}},          {"magenta", {1, 0, 1, 1}},    {"grey", {0.5f, 0.5f, 0.5f, 1}},
    {"gray", {0.5f, 0.5f, 0.5f, 1}}, {"orange", {1, 0.65f, 0, 1}}, {"lime", {0, 1, 0, 1}},
};

// Names have to match exactly in lower case, which holds because ReadTags lowers the tag first.
std::optional<Colour> ReadColour(std::string_view text) {
  if (!text.empty() && text[0] == '#') {
    if (!FromHex(text.substr(1)) || (text.size() != 7 && text.size() != 9)) return std::nullopt;
    return Colour::Hex(text);
  }
  for (const NamedColour& named : namedColours)
    if (named.name == text) return named.colour;
  return std::nullopt;
}

// Tags are resolved here. What is no whole tag stays as it is.
std::vector<Letter> ReadTags(std::string_view text, float size, const Colour& colour) {
  struct Style {
    char tag;
    uint32_t colour;
    float size;
  };
  // The bottom entry is the text's own style. It is never popped, so `back()` is valid throughout.
  std::vector<Style> styles = {{0, PackColour(colour), size}};
  std::vector<Letter> letters;
  // Closes only the innermost tag. In "<size=20><color=red>a</size>" the last tag doesn't match
  // and stays visible as text.
  const auto close = [&](char tag) {
    if (styles.size() < 2 || styles.back().tag != tag) return false;
    styles.pop_back();
    return true;
  };
  for (size_t i = 0; i < text.size();) {
    if (text[i] == '<') {
      const size_t end = text.find('>', i);
      if (end != std::string_view::npos) {
        const std::string tag = Lower(text.substr(i + 1, end - i - 1));
        Style style = styles.back();
        bool known = false;
        if (tag == "/color") {
          known = close('c');
        } else if (tag == "/size") {
          known = close('s');
        } else if (tag.starts_with("color=")) {
          if (const auto read = ReadColour(Replace(tag.substr(6), "\"", ""))) {
            // A tag replaces the colour but not the fading: alpha 1 in the tag on a text with
            // alpha 0.5 gives 0.5.
            style = {'c', PackColour(Colour{read->r, read->g, read->b, read->a * colour.a}), style.size};
            styles.push_back(style);
            known = true;
          }
        } else if (tag.starts_with("size=")) {
          // The size is absolute, not relative to the text's. Outside 0 to 400, both excluded, the
          // tag remains text.
          if (const auto read = ParseFloat(tag.substr(5)); read && *read > 0 && *read < 400) {
            style.tag = 's';
            style.size = static_cast<float>(*read);
            styles.push_back(style);
            known = true;
          }
        }
        if (known) {
          i = end + 1;
          continue;
        }
      }
    }
    // Reached by plain characters and by a "<" that begins no known tag. Only that one character
    // is taken, so in "a < <color=red>b" the real tag is still found. Bytes of the form 10xxxxxx
    // continue a UTF-8 character and are taken along.
    size_t next = i + 1;
    while (next < text.size() && (static_cast<uint8_t>(text[next]) & 0xC0) == 0x80) ++next;
    const std::u32string character = ToCodepoints(text.substr(i, next - i));
    // Without the carriage return, "\r\n" counts as one line break.
    if (character[0] != U'\r' && character[0] != noSpace)
      letters.push_back({character[0], styles.back().colour, styles.back().size});
    i = next;
  }
  return letters;
}

// Letters from `first` up to but not including `end`. A line break character belongs to no line.
struct Line {
  size_t first, end;
  float width, size;  // size: of its largest letter
};

// Fills each line as far as it goes. `wordStart` is the last place where a break is allowed and
// `wordUsed` the width up to there. The result has at least one line, even for no letters, and no
// line is lower than the plain size.
std::vector<Line> BreakLines(const std::vector<Letter>& letters, float width, bool wrap, float scale, float plainSize) {
  std::vector<Line> lines;
  size_t first = 0, wordStart = 0;
  float used = 0, wordUsed = 0, size = plainSize * scale;
  const auto finish = [&](size_t end, float lineWidth) {
    lines.push_back({first, end, lineWidth, size});
    first = end;
    size = plainSize * scale;
  };
  for (size_t i = 0; i < letters.size(); ++i) {
    const Letter& letter = letters[i];
    if (letter.character == U'\n') {
      finish(i, used);
      first = wordStart = i + 1;
      used = wordUsed = 0;
      continue;
    }
    const float advance = Font::Advance(letter.character) * letter.size * scale;
    // Latin words stay whole; Chinese may break anywhere but before closing marks.
    const bool latin = letter.character > U' ' && letter.character < 0x2000 && i > first &&
                       letters[i - 1].character > U' ' && letters[i - 1].character < 0x2000;
    // A closing mark sets no new break place, so it takes the character before it along: with room
    // for two, "你好，" becomes "你" and "好，".
    if (!latin && notFirst.find(letter.character) == std::u32string_view::npos) {
      wordStart = i;
      wordUsed = used;
    }
    // With letters 10 wide and a width of 55, "abc def" overflows at "e": the cut goes before "d",
    // the first line keeps 40, and "d" starts the next with 10 used. A word with no break place in
    // its line is cut at the current letter. The `i > first` leaves at least one letter in each
    // line, or a narrow width would make empty ones.
    if (wrap && used + advance > width + 0.01f && i > first && letter.character != U' ') {
      const size_t cut = wordStart > first ? wordStart : i;
      const float kept = wordStart > first ? wordUsed : used;
      finish(cut, kept);
      used -= kept;
      wordStart = cut;
      wordUsed = 0;
    }
    used += advance;
    size = std::max(size, letter.size * scale);
  }
  finish(letters.size(), used);
  return lines;
}

Vec2 Extent(const std::vector<Line>& lines, float spacing) {
  Vec2 extent(0);
  for (size_t i = 0; i < lines.size(); ++i) {
    extent.x = std::max(extent.x, lines[i].width);
    // Spacing counts from the second line on: three lines of 20 with spacing 1.5 are 20 + 30 + 30
    // = 80 high.
    extent.y += lines[i].size * (i ? spacing : 1.0f);
  }
  return extent;
}

// Letters in their lines, as they stand in a rectangle.
struct Typeset {
  std::vector<Letter> letters;
  std::vector<Line> lines;
  float scale = 1;
};

// Calls `visit(letter, left edge, middle of its line, size of the line)` for each letter.
template <class Visit>
void Walk(const Typeset& set, const Rectangle& area, Align align, float spacing, const Visit& visit) {
  // Align counts row by row from the upper left: 5 gives column 2 and row 1, the right edge at
  // middle height.
  const int column = static_cast<int>(align) % 3, row = static_cast<int>(align) / 3;
  const float height = Extent(set.lines, spacing).y;
  float top = row == 0 ? area.max.y : row == 1 ? area.Centre().y + height * 0.5f : area.min.y + height;
  for (size_t i = 0; i < set.lines.size(); ++i) {
    const Line& line = set.lines[i];
    // The extra space goes above the line, matching Extent; otherwise middle and bottom alignment
    // would be off.
    if (i) top -= line.size * (spacing - 1);
    const float free = area.Size().x - line.width;
    float pen = area.min.x + (column == 0 ? 0 : column == 1 ? free * 0.5f : free);
    for (size_t k = line.first; k < line.end; ++k) {
      visit(set.letters[k], pen, top - line.size * 0.5f, line.size);
      pen += Font::Advance(set.letters[k].character) * set.letters[k].size * set.scale;
    }
    top -= line.size;
  }
}

constexpr float Smallest = 0.75f;  // of their size; what would have to be smaller can't be read

// A single line may be higher than its node.
bool Fits(const Typeset& set, const Text& text, Vec2 room) {
  // The half unit in both directions forgives rounding.
  const Vec2 extent = Extent(set.lines, text.lineSpacing);
  return extent.x <= room.x + 0.5f && (set.lines.size() == 1 || extent.y <= room.y + 0.5f);
}

// What is too long even in small letters.
void EndWithDots(Typeset& set, const Text& text, Vec2 room) {
  constexpr char32_t Dots = U'…';
  const Typeset whole = set;
  const auto keep = [&](size_t count) {
    set.letters.assign(whole.letters.begin(), whole.letters.begin() + static_cast<std::ptrdiff_t>(count));
    set.letters.push_back({Dots, set.letters.back().colour, text.size});
    set.lines = BreakLines(set.letters, room.x, text.wrap, set.scale, text.size);
    return Fits(set, text, room);
  };
  size_t kept = 0;
  // `kept` letters fit, or it is 0; `tooMany` is taken as too long. If 6 of 10 fit, it tries 5, 7
  // and 6. The middle is at least 1, so `keep` finds a last letter to take the colour from.
  for (size_t tooMany = whole.letters.size(); kept + 1 < tooMany;) {
    const size_t middle = (kept + tooMany) / 2;
    (keep(middle) ? kept : tooMany) = middle;
  }
  // The last try may have been one that was too long, so the best count is set once more.
  kept ? static_cast<void>(keep(kept)) : static_cast<void>(set = whole);  // there may be no room at all
}

Typeset SetLetters(const Text& text, const Colour& colour, Vec2 room) {
  Typeset set{ReadTags(text.text, text.size, colour), {}, 1};
  set.lines = BreakLines(set.letters, room.x, text.wrap, set.scale, text.size);
  // Goes down in steps of 0.05 and breaks the lines anew each time, since smaller letters may need
  // fewer lines. Without `shrink` the text simply runs over.
  while (text.shrink && set.scale > Smallest && !Fits(set, text, room)) {
    set.scale = std::max(Smallest, set.scale - 0.05f);
    set.lines = BreakLines(set.letters, room.x, text.wrap, set.scale, text.size);
  }
  if (text.shrink && !Fits(set, text, room)) EndWithDots(set, text, room);
  return set;
}

}  // namespace

// The added character keeps the "<" from starting a known tag, and ReadTags drops it again, so
// players' text shows as typed.
std::string Plain(std::string_view text) { return Replace(std::string(text), "<", "<\u200B"); }

void Text::Set(std::string_view newText) {
  if (text == newText) return;
  text = newText;
  Changed();
}

float Text::Advance(char32_t character, float size) { return Font::Advance(character) * size; }

// All on one line at full size; tags take no width and the colour plays no part.
float Text::Width(std::string_view text, float size) {
  float width = 0;
  for (const Letter& letter : ReadTags(text, size, {})) width += Font::Advance(letter.character) * letter.size;
  return width;
}

// The extent at full size, with lines broken at the node's present width.
Vec2 Text::Measure() const {
  const float width = Object().GetRect() ? Object().GetRect()->Size().x : 0;
  return Extent(BreakLines(ReadTags(text, size, colour), width, wrap, 1, size), lineSpacing);
}

// Letters are drawn anew only for texts that are shown much larger; a text that grows from nothing has its last size
// from the start.
float Text::Enlargement() const {
  // Coarse steps, so that a growing text is redrawn at few sizes: 0.1 gives 1, 1.5 gives 2, 2.5
  // gives 3.
  const float scale = std::abs(Object().Scale().y);
  return scale > 2 ? 3.0f : scale > 1.25f ? 2.0f : 1.0f;
}

bool Text::IsStale() const { return drawnFor != Interface::PixelsPerUnit() * Enlargement(); }

void Text::Build(GraphicMesh& mesh, const Rectangle& area) {
  // Noted before the early return, or an empty text would stay stale.
  drawnFor = Interface::PixelsPerUnit() * Enlargement();
  if (text.empty()) return;
  // `shade` darkens only the text's own colour; colours from tags take over nothing but the alpha.
  const Typeset set = SetLetters(*this, {colour.r * shade, colour.g * shade, colour.b * shade, colour.a}, area.Size());

  const float pixels = Interface::PixelsPerUnit() * Enlargement();
  const uint32_t outlineColour = PackColour(outline.Alpha(outline.a * colour.a));
  const uint32_t shadowColour = PackColour(shadow.Alpha(shadow.a * colour.a));
  // A visible outline is at least one pixel wide, however small the scale.
  const int border = outline.a > 0 ? std::max(1, Truncate(outlineWidth * pixels + 0.5f)) : 0;

  // Shadows and outlines lie under all letters.
  struct Layer {
    bool plain;
    int border;
    uint32_t colour;
    Vec2 moved;
  };
  std::vector<Layer> layers;
  // The shadow uses the same border as the outline, so it has the shape of the outlined letter.
  if (shadow.a > 0) layers.push_back({false, border, shadowColour, Vec2(0, -1.5f)});
  if (border > 0) layers.push_back({false, border, outlineColour, Vec2(0)});
  layers.push_back({true, 0, 0, Vec2(0)});

  for (const Layer& layer : layers)
    Walk(set, area, align, lineSpacing, [&](const Letter& letter, float pen, float middle, float lineSize) {
      const float letterSize = letter.size * set.scale;
      // The clamp bounds the glyph size, and `unit` below makes up for it: 300 units at 2 pixels
      // each would be 600, so a glyph of 400 is drawn at 0.75 units per pixel.
      const int pixelSize = std::clamp(Truncate(letterSize * pixels + 0.5f), 6, 400);
      const Glyph& glyph = Font::Get(letter.character, pixelSize, layer.border, bold);
      if (!glyph.place.page) return;
      // The letters' middle stands in the line's middle.
      const float baseline = middle - lineSize * (Font::Ascent() - Font::Descent()) * 0.5f * 0.92f;
      // Whole pixels keep letters crisp.
      const float unit = letterSize / static_cast<float>(pixelSize);
      // Rounded to the glyph's pixels before offset and layer shift are added, so all layers of a
      // letter start from the same place. With a unit of 0.5, a pen at 10.3 goes to 10.5.
      const Vec2 place = glm::round(Vec2(pen, baseline) / unit) * unit + glyph.offset * unit + layer.moved;
      const Rectangle quad{{place.x, place.y - glyph.size.y * unit}, {place.x + glyph.size.x * unit, place.y}};
      mesh.UseTexture(glyph.place.page);
      mesh.Quad(quad, glyph.place.area, layer.plain ? letter.colour : layer.colour);
    });
}

// Middles of each such letter, around the node's pivot. The node must have a rectangle, and
// letters cut off for the dots have no place.
std::vector<Vec2> Text::PlacesOf(char32_t character) const {
  const Rectangle area = Object().GetRect()->Local();
  const Typeset set = SetLetters(*this, colour, area.Size());
  std::vector<Vec2> places;
  Walk(set, area, align, lineSpacing, [&](const Letter& letter, float pen, float middle, float) {
    if (letter.character != character) return;
    places.emplace_back(pen + Font::Advance(character) * letter.size * set.scale * 0.5f, middle);
  });
  return places;
}

// Left edges of all letters set, then the end of the last one: one more than there are letters in
// the lines. Needs a rectangle too.
std::vector<Vec2> Text::Gaps() const {
  const Rectangle area = Object().GetRect()->Local();
  const Typeset set = SetLetters(*this, colour, area.Size());
  std::vector<Vec2> gaps;
  // Stands if there are no letters: left edge, middle or right edge, by the alignment's column.
  Vec2 end(Lerp(area.min.x, area.max.x, static_cast<float>(static_cast<int>(align) % 3) / 2), area.Centre().y);
  Walk(set, area, align, lineSpacing, [&](const Letter& letter, float pen, float middle, float) {
    gaps.emplace_back(pen, middle);
    end = {pen + Font::Advance(letter.character) * letter.size * set.scale, middle};
  });
  gaps.push_back(end);
  return gaps;
}

TYPE_HERE(Text)
