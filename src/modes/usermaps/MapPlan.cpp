/*
 * Paints a map from above into a picture of fixed size: the ground first, then the things in the
 * order of their tops, each over what is there. Built things are turned rectangles, starts and all
 * others are discs. Each pixel near a thing is taken back into metres and the thing's own axes,
 * where the test is simple.
 */
#include "modes/usermaps/MapPlan.h"

#include <algorithm>

#include "data/GameCache.h"
#include "data/MapRows.h"
#include "engine/render/texture.h"
#include "modes/usermaps/MapItems.h"
#include "modes/usermaps/UGCData.h"

std::shared_ptr<Texture> DrawPlan(const UserMap& map) {
  constexpr int Width = 320, Height = 192;
  // 320 x 192 pixels show 100 x 60 metres about the middle of the map; what lies farther out is
  // cut off.
  constexpr float PixelsAMetre = 3.2f, Dot = 1.6f, Start = 3.5f;  // the last two in metres
  constexpr Vec3 Ground{0.74f, 0.79f, 0.86f}, Left{1, 0.44f, 0.65f}, Right{0.29f, 0.64f, 0.96f},
      Small{0.42f, 0.62f, 0.4f};
  std::vector<uint8_t> pixels;
  for (int i = 0; i < Width * Height; ++i)
    for (const float part : {Ground.x, Ground.y, Ground.z, 1.0f}) pixels.push_back(static_cast<uint8_t>(part * 255));

  // What stands higher lies over the rest, and is brighter.
  std::vector<UGCData> things = map.things;
  const auto top = [](const UGCData& thing) {
    const UgcElement* const row = GameCache::ugcelements.Find(thing.ugcItem);
    return thing.ugcPosition.y + (row ? static_cast<float>(row->high) : 0);
  };
  // Stable, so things of equal height keep the order of their records.
  std::ranges::stable_sort(things, {}, top);
  for (const UGCData& thing : things) {
    const bool isStart = thing.ugcItem == UGCData::Relive1 || thing.ugcItem == UGCData::Relive2;
    const UgcElement* const row = GameCache::ugcelements.Find(thing.ugcItem);
    const bool isBuilt = !isStart && row && row->Long > 0;
    const Vec2 half = isBuilt ? Vec2(row->Long, row->Wide) * Vec2(thing.ugcScale.x, thing.ugcScale.z) * 0.5f
                              : Vec2(isStart ? Start : Dot);
    // A top at 2 gives 0.95 of the colour; from 4.5 on it stays at 1.2.
    const Vec3 colour = isBuilt ? MapItems::ColourOf(thing.ugcItem) * std::min(1.2f, 0.75f + 0.1f * top(thing))
                        : thing.ugcItem == UGCData::Relive1 ? Left
                        : thing.ugcItem == UGCData::Relive2 ? Right
                                                            : Small;
    // Half the diagonal covers the rectangle at every angle: halves of 3 and 4 metres reach 5, so
    // 17 pixels with the one to spare.
    const float angle = glm::radians(thing.ugcEuler.y), reach = glm::length(half) * PixelsAMetre + 1;
    // Rows count downwards while z goes up, hence the minus: x 10, z 10 lands on pixel 192, 64.
    const Vec2 middle = Vec2(thing.ugcPosition.x, -thing.ugcPosition.z) * PixelsAMetre + Vec2(Width, Height) * 0.5f;
    const auto within = [](float value, int most) { return std::clamp(static_cast<int>(value), 0, most); };
    for (int y = within(middle.y - reach, Height); y < within(middle.y + reach, Height); ++y)
      for (int x = within(middle.x - reach, Width); x < within(middle.x + reach, Width); ++x) {
        const Vec2 away = (Vec2(x, y) - middle) * Vec2(1, -1) / PixelsAMetre;
        // Turns the offset back by the thing's angle, so its sides lie along the axes.
        const Vec2 own{away.x * std::cos(angle) - away.y * std::sin(angle),
                       away.x * std::sin(angle) + away.y * std::cos(angle)};
        const bool covers =
            isBuilt ? std::abs(own.x) <= half.x && std::abs(own.y) <= half.y : glm::length(own) <= half.x;
        uint8_t* const pixel = &pixels[static_cast<size_t>((y * Width + x) * 4)];
        // The brightening can lift a part above 1, which wouldn't fit into a byte.
        if (covers)
          for (int i = 0; i < 3; ++i) pixel[i] = static_cast<uint8_t>(std::min(255.0f, colour[i] * 255));
      }
  }
  const auto picture = Texture::Make(Width, Height);
  picture->Write(pixels);
  return picture;
}
