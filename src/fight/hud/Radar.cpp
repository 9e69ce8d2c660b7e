#include "fight/hud/Radar.h"

#include "engine/render/atlas.h"

static const RegisterComponent<Radar> registered;

void Radar::SetScores(std::vector<float> scores) {
  score = std::move(scores);
  Changed();
}

void Radar::Build(GraphicMesh& mesh, const Rectangle& area) {
  constexpr float Radius = 0.92f, Least = 0, Most = 100;  // units for each point; points
  const uint32_t paint = PackColour(colour);
  const AtlasPlace plain = Atlas::White();
  mesh.UseTexture(plain.page);
  mesh.vertices.push_back({Vec3(area.Centre(), 0), plain.area.Centre(), paint});
  const auto corners = static_cast<uint32_t>(score.size());
  for (uint32_t i = 0; i < corners; ++i) {
    const float angle = 2 * Pi * static_cast<float>(i) / static_cast<float>(corners);
    const Vec2 corner = Vec2(std::sin(angle), std::cos(angle)) * Radius * std::clamp(score[i], Least, Most);
    mesh.vertices.push_back({Vec3(area.Centre() + corner, 0), plain.area.Centre(), paint});
    for (const uint32_t point : {0u, i + 1, (i + 1) % corners + 1}) mesh.indices.push_back(point);
  }
}
