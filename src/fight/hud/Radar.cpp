/*
 * Draws scores as a fan of triangles around the centre of its area. SetScores stores the values as
 * given and asks for a rebuild; Build limits them only when it places the corners.
 */
#include "fight/hud/Radar.h"

#include "engine/render/atlas.h"

static const RegisterComponent<Radar> registered;

void Radar::SetScores(float scores_00, float scores_01, float scores_02, float scores_03, float scores_04) {
  score = {scores_00, scores_01, scores_02, scores_03, scores_04};
  Changed();
}

float Radar::ResetScore(float sco) const { return std::clamp(sco, 0.0f, 100.0f); }

void Radar::Build(GraphicMesh& mesh, const Rectangle& area) {
  constexpr float Radius = 0.92f;  // units for each point
  const uint32_t paint = PackColour(colour);
  const AtlasPlace plain = Atlas::White();
  mesh.UseTexture(plain.page);
  // The centre is vertex 0, so score i has vertex i + 1.
  mesh.vertices.push_back({Vec3(area.Centre(), 0), plain.area.Centre(), paint});
  const auto corners = static_cast<uint32_t>(score.size());
  for (uint32_t i = 0; i < corners; ++i) {
    const float angle = 2 * Pi * static_cast<float>(i) / static_cast<float>(corners);
    // Sine for x and cosine for y start at the top and go clockwise. A score of 50 lies 46 units
    // out, one of 120 is held at 100 and lies 92 out.
    const Vec2 corner = Vec2(std::sin(angle), std::cos(angle)) * Radius * ResetScore(score[i]);
    mesh.vertices.push_back({Vec3(area.Centre() + corner, 0), plain.area.Centre(), paint});
    // The remainder closes the shape: the last of five triangles is 0, 5, 1.
    for (const uint32_t point : {0u, i + 1, (i + 1) % corners + 1}) mesh.indices.push_back(point);
  }
}
