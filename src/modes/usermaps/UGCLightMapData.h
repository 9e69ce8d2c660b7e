// Which light maps a thing on a player's map takes: a text beside the map's own.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

class MeshVisual;

struct RendererInfo {
  int rendererIndex = 0, lightmapIndex = 0;
  Vec4 lightmapOffsetScale{0};
  static std::optional<RendererInfo> Parse(std::string_view text);
  std::string ToString() const;
  bool operator==(const RendererInfo&) const = default;
};

struct UGCLightMapData {
  int ugcItem = 0;
  int rendererInfoCount = 0;  // how many of them are written
  std::vector<RendererInfo> rendererInfo;
  int lightMapCount = 0;
  std::vector<std::string> lightmapNames;

  UGCLightMapData() = default;
  UGCLightMapData(int item, std::vector<RendererInfo> renderers, std::vector<std::string> names);
  static std::optional<UGCLightMapData> Parse(std::string_view text);
  std::string ToString() const;
};

// On a thing's template: what of it is drawn.
class UGCLoadItemHelper : public Component {
 public:
  std::vector<Ref<MeshVisual>> allSelfRenderers;
  FIELDS(allSelfRenderers)
};
