/*
 * Draws the same figure with its parts apart and joined, and demands equal pictures. Compare does
 * this by switching the Joined component off and on, and also checks how many groups
 * Joined::Follow returns. It remembers the picture in last, and the next Compare has to differ
 * from that, so a step that changes nothing visible fails. The steps of a test therefore build on
 * each other and can't be reordered freely.
 */
#include "engine/render/joined.h"

#include "engine/render/gpu.h"
#include "tests/Fixture.h"

namespace {

// A figure whose parts are drawn together has to look like one whose parts aren't.
class JoinedTest : public ClientTest {
 protected:
  JoinedTest() { drawing = true; }
  void SetUp() override {
    ClientTest::SetUp();
    camera = SceneObject::Make("camera")->Add<Camera>();
    camera->Object().SetPosition({0, 0, -5});
    camera->clearColour = {0, 0, 0, 1};
    camera->target = Texture::MakeTarget(160, 90);
    figure = SceneObject::Make("figure");
    const Colour colours[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0.3f, 0.3f, 1, 1}};
    for (int i = 0; i < 3; ++i) {
      const Ref<MeshVisual> part = AddPart(i % 2 ? Mesh::Box(Vec3(0.8f)) : Mesh::Sphere(0.5f));
      // Left to right at x -1.2, 0 and 1.2: a ball, a box and a ball.
      part->Object().SetLocalPosition({static_cast<float>(i) * 1.2f - 1.2f, 0, 0});
      part->OwnMaterial().Set("_Color", colours[i]);
    }
  }
  Ref<MeshVisual> AddPart(std::shared_ptr<Mesh> mesh) {
    const Ref<MeshVisual> part = SceneObject::Make("part", figure)->Add<MeshVisual>();
    part->mesh = std::move(mesh);
    // Kept by number even after a part leaves the figure, so tests can go on changing it.
    parts.push_back(part);
    return part;
  }
  std::vector<uint8_t> Picture() {
    // Without a target the camera draws to the screen, and the picture is taken from there.
    if (!camera->target) return Screen::Picture()->Read();
    camera->Draw();
    return camera->target->Read();
  }
  // Draws it joined and apart, and compares.
  void Compare(const char* what, size_t groups = 1) {
    const Ref<Joined> joined = figure->Get<Joined>();
    joined->SetEnabled(false);
    EXPECT_TRUE(Joined::Follow().empty());
    const std::vector<uint8_t> apart = Picture();
    joined->SetEnabled(true);
    EXPECT_EQ(Joined::Follow().size(), groups) << what;
    const std::vector<uint8_t> together = Picture();
    int different = 0;
    // Counts colour bytes, not pixels, and lets rounding differ by up to 2 of 255.
    for (size_t i = 0; i < apart.size(); ++i) different += std::abs(apart[i] - together[i]) > 2;
    EXPECT_EQ(different, 0) << what;
    // At the first call last is still empty, so this can't fail there.
    EXPECT_NE(apart, last) << what << " can be seen";
    last = apart;
  }
  Ref<Camera> camera;
  Ref<SceneObject> figure;
  std::vector<Ref<MeshVisual>> parts;
  std::vector<uint8_t> last;
};

TEST_F(JoinedTest, PartsMayDoWhatTheyLike) {
  figure->Add<Joined>();
  Compare("at rest");
  parts[0]->Object().SetLocalPosition({-1.2f, 0.7f, 0});
  parts[1]->Object().SetLocalScale({1, 2, 0.5f});
  figure->SetEulerDegrees({20, 30, 10});
  Compare("moved");
  parts[2]->OwnMaterial().Set("_Color", Colour{1, 1, 0, 1});
  Compare("coloured");
  parts[0]->visible = false;
  Compare("hidden");
  parts[0]->visible = true;
  parts[1]->Object().SetActive(false);
  Compare("inactive");
  parts[1]->Object().SetActive(true);
  parts[1]->mesh = Mesh::Capsule(0.3f, 1);
  Compare("another mesh");
  AddPart(Mesh::Sphere(0.4f))->Object().SetLocalPosition({0, -1, 0});
  Compare("put on");
  for (const Ref<MeshVisual>& part : parts) {
    part->OwnMaterial().Set("_RimColor", Colour{1, 1, 1, 1});
    part->OwnMaterial().Set("_Outline", 0.02f);
  }
  Compare("with an outline");
  for (const Ref<MeshVisual>& part : parts) part->OwnMaterial().Set("_Outline", 0.0f);
  figure->Get<Joined>()->outline = 0.02f;
  // The outline moved from the parts to the whole, so last, drawn with the parts apart and
  // outlined, has to come out again exactly.
  EXPECT_EQ(Picture(), last) << "one of the whole figure looks the same";
  figure->Get<Joined>()->outline = 0;
  // Parts 0 and 1 are painted, 2 and 3 are not, and the two kinds make two groups.
  for (int i = 0; i < 2; ++i) {
    parts[static_cast<size_t>(i)]->OwnMaterial().Set("_PaintColor", Colour{0, 1, 1, 1});
    parts[static_cast<size_t>(i)]->OwnMaterial().Set("_PaintValue", 0.8f);
  }
  Compare("half of it painted", 2);
  // Part 1 is now the only painted one in the figure. A single part makes no group, so one group
  // is expected although the looks still differ.
  parts[0]->Object().SetParent({});
  parts[0]->Object().SetPosition({0, 1, 0});
  Compare("fallen off");
  parts[1]->Object().DestroyNow();
  Compare("taken off");
  figure->SetActive(false);
  // Picture is used directly, as there is no joined figure left to compare. Only part 0, which
  // fell off earlier, remains in view.
  const std::vector<uint8_t> without = Picture();
  parts[2]->Object().SetParent({});
  EXPECT_NE(Picture(), without) << "what falls off a hidden figure can be seen";
}

TEST_F(JoinedTest, TheirShadowsStay) {
  FineDrawing::Set(true);
  camera->Object().SetTag("MainCamera");
  // From here on Picture reads the screen.
  camera->target = nullptr;
  const Ref<SceneObject> sun = SceneObject::Make("sun");
  sun->Add<Light>()->reach = 10;
  sun->SetEulerDegrees({30, 40, 0});
  // The wall is not below the figure, so it is drawn by itself both times and shows whether the
  // shadows of the parts agree.
  const Ref<MeshVisual> wall = SceneObject::Make("wall")->Add<MeshVisual>();
  wall->mesh = Mesh::Box({8, 8, 0.1f});
  wall->Object().SetPosition({0, 0, 1});
  figure->Add<Joined>();
  Compare("on a wall");
  wall->Object().SetPosition({0, 0, 1.5f});
  // The shadow of a hidden part has to be treated alike in both ways of drawing.
  parts[1]->visible = false;
  Compare("without the middle one");
}

}  // namespace
