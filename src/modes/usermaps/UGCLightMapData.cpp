/*
 * Turns the light map record of one item into a single line of text and back. Each level of
 * nesting has its own separator: "!" between fields, "~" between the entries of a list and ","
 * between the numbers of a renderer, so a light map name must hold none of the first two. Parsing
 * works from the outer level inwards and gives nothing at all when a part it needs is missing.
 */
#include "modes/usermaps/UGCLightMapData.h"

#include "engine/base/text.h"
#include "engine/render/renderers.h"

static const RegisterComponent<UGCLoadItemHelper> registered;

// "0,2,0.5,0.5,0,0.25" gives renderer 0, light map 2 and the vector (0.5, 0.5, 0, 0.25). Fewer
// than six parts give nothing, and parts after the sixth are ignored.
std::optional<RendererInfo> RendererInfo::Parse(std::string_view text) {
  const auto parts = Split(text, ",");
  if (parts.size() < 6) return {};
  return RendererInfo{
      ToInt(parts[0]), ToInt(parts[1]), {ToFloat(parts[2]), ToFloat(parts[3]), ToFloat(parts[4]), ToFloat(parts[5])}};
}

std::string RendererInfo::ToString() const {
  const Vec4& place = lightmapOffsetScale;
  return Format("{},{},{},{},{},{}", rendererIndex, lightmapIndex, FloatText(place.x), FloatText(place.y),
                FloatText(place.z), FloatText(place.w));
}

// Members are initialised in the order the struct declares them. Each count must stay declared
// ahead of its list, since the size is read before the list is moved away.
UGCLightMapData::UGCLightMapData(int item, std::vector<RendererInfo> renderers, std::vector<std::string> names)
    : ugcItem(item),
      rendererInfoCount(static_cast<int>(renderers.size())),
      rendererInfo(std::move(renderers)),
      lightMapCount(static_cast<int>(names.size())),
      lightmapNames(std::move(names)) {}

std::optional<UGCLightMapData> UGCLightMapData::Parse(std::string_view text) {
  const auto fields = Split(text, "!");
  if (fields.size() < 5) return {};
  UGCLightMapData data;
  data.ugcItem = ToInt(fields[0]);
  data.rendererInfoCount = ToInt(fields[1]);
  const auto renderers = Split(fields[2], "~");
  // The written count rules: with 2 and three entries the third is ignored, with 3 and two entries
  // the whole text is refused.
  for (int i = 0; i < data.rendererInfoCount; ++i) {
    const auto place = static_cast<size_t>(i);
    const auto info = place < renderers.size() ? RendererInfo::Parse(renderers[place]) : std::nullopt;
    if (!info) return {};
    data.rendererInfo.push_back(*info);
  }
  data.lightMapCount = ToInt(fields[3]);
  for (const std::string_view name : Split(fields[4], "~")) data.lightmapNames.emplace_back(name);
  return data;
}

std::string UGCLightMapData::ToString() const {
  std::vector<std::string> renderers;
  for (const RendererInfo& info : rendererInfo) renderers.push_back(info.ToString());
  // Works on a copy, so the record keeps its full list. The lower bound stops a negative count
  // from turning into a huge size, and the upper one stops resize from adding empty entries.
  const auto first = [](std::vector<std::string> entries, int count) {
    entries.resize(std::min(entries.size(), static_cast<size_t>(std::max(0, count))));
    return Join(entries, "~");
  };
  return Format("{}!{}!{}!{}!{}", ugcItem, rendererInfoCount, first(renderers, rendererInfoCount), lightMapCount,
                first(lightmapNames, lightMapCount));
}
