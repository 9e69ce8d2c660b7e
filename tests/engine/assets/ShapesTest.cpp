/*
 * Builds five shapes from template text, coarsens their meshes at three tolerances and checks that
 * triangles fall away while the outline stays. Outlines are compared by how far a mesh reaches in
 * a fixed set of directions, so two meshes with quite different vertices can still be measured
 * against each other.
 */
#include "engine/assets/templates.h"
#include "engine/render/renderers.h"
#include "tests/Fixture.h"

namespace {

// How far a mesh reaches each way.
std::vector<float> Reach(const Mesh& mesh) {
  std::vector<float> reach;
  for (float turn = 0; turn < 6.2f; turn += 0.17f)
    for (float height = -0.95f; height < 1; height += 0.19f) {
      // Keeps way at length 1, so the dot product below is a distance: at height 0.6 this is 0.8.
      const float wide = std::sqrt(1 - height * height);
      const Vec3 way(wide * std::sin(turn), height, wide * std::cos(turn));
      float most = -1e9f;
      for (const Vec3& point : mesh.positions) most = std::max(most, glm::dot(point, way));
      reach.push_back(most);
    }
  return reach;
}

class ShapesTest : public ClientTest {};

TEST_F(ShapesTest, FromAfarTheyHaveFewerTrianglesAndTheSameForm) {
  constexpr const char* Shapes[] = {R"(shape="sphere" radius="0.25" segments="24")",
                                    R"(shape="capsule" radius="0.15" height="0.5" segments="20")",
                                    R"(shape="cylinder" radius="0.1" top="0.3" height="0.4" segments="32")",
                                    R"(shape="turned" outline="0.1,0 0.2,0.1 0,0.3" segments="28")",
                                    R"(shape="box" size="0.4,0.3,0.5" rounding="0.1")"};
  for (const std::string shape : Shapes) {
    const auto made = Templates::Parse("<object name=\"shape\"><shape " + shape + "/></object>", "shape", nullptr);
    const Ref<MeshVisual> visual = SceneObject::Copy(*made)->GetBelow<MeshVisual>();
    const std::vector<float> whole = Reach(*visual->mesh);
    size_t triangles = visual->mesh->indices.size();
    // The tolerances must grow, as each count is held against the one before. Every coarse mesh is
    // still made from the full one.
    for (const float metres : {0.004f, 0.012f, 0.05f}) {
      const std::shared_ptr<Mesh> coarse = visual->mesh->coarse(metres);
      EXPECT_LE(coarse->indices.size(), triangles) << shape;
      triangles = coarse->indices.size();
      const std::vector<float> reach = Reach(*coarse);
      for (size_t i = 0; i < reach.size(); ++i) ASSERT_NEAR(reach[i], whole[i], 2 * metres) << shape;
    }
    // By now triangles holds the count at 0.05.
    EXPECT_LT(triangles * 2, visual->mesh->indices.size()) << shape;
  }
}

}  // namespace
