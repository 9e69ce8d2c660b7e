/*
 * Builds one crowded scene for a person to look at, and checks that copied objects don't share
 * later changes of a material. The fight asserts nothing about its pictures: it runs frames so the
 * effects fill the scene, then hands three pictures to Shoot, one plain and two under a filter.
 */
#include "engine/assets/templates.h"
#include "engine/render/particles.h"
#include "engine/render/renderers.h"
#include "tests/Fixture.h"

namespace {

class FrameTest : public ClientTest {
 protected:
  FrameTest() { drawing = true; }
};

// Hills under ink of two teams, eight figures and forty effects. Look at the picture after a change of the shaders.
TEST_F(FrameTest, ATypicalFight) {
  const Ref<Camera> camera = SceneObject::Make("camera")->Add<Camera>();
  camera->Object().SetPosition({0, 7, -13});
  camera->Object().SetEulerDegrees({25, 0, 0});

  // 158 cells each way with two triangles in each make 49,928.
  const auto ground = Mesh::Plane({40, 40}, 158);  // 50,000 triangles
  for (Vec3& point : ground->positions) point.y = 0.6f * std::sin(point.x * 0.5f) * std::cos(point.z * 0.4f);
  // The plane's own normals no longer fit once its points have moved. They are computed before
  // Changed, so that it announces the finished mesh.
  ground->ComputeNormals();
  ground->Changed();
  const auto paint = Texture::Make(257, 257, PixelFormat::Rgb);
  std::vector<uint8_t> ink;
  for (int y = 0; y < 257; ++y)
    for (int x = 0; x < 257; ++x) {
      const float wave = std::sin(static_cast<float>(x) * 0.13f) * std::sin(static_cast<float>(y) * 0.11f);
      // The two channels exclude each other: above 0.2 a spot is red, below -0.2 green, and
      // between them neither.
      ink.insert(ink.end(), {uint8_t(wave > 0.2f ? 255 : 0), uint8_t(wave < -0.2f ? 255 : 0), 0});
    }
  paint->Write(ink);
  const Ref<MeshVisual> map = SceneObject::Make("map")->Add<MeshVisual>();
  // The projectors below have only the bit of this layer in their mask, so the shadows fall on the
  // ground and not on the figures.
  map->Object().SetLayer(11);
  map->mesh = ground;
  Material& surface = map->OwnMaterial();
  surface.shader = "ink";
  surface.Set("_MainTex", paint);
  surface.Set("_Color", Colour::Hex("#d9dee8"));
  surface.Set("_Color_1", Colour::Hex("#ff5fa2"));
  surface.Set("_Color_2", Colour::Hex("#37c978"));

  const auto person = Templates::Parse(R"(<model><use part="figures/Person"/></model>)", "person", nullptr);
  for (int i = 0; i < 8; ++i) {
    const Ref<SceneObject> figure = SceneObject::Copy(*person, {});
    // Two rows of four: figure 5 has column 1 and row 1, so it stands at x -1.5 and z 1.
    figure->SetPosition({static_cast<float>(i % 4) * 3 - 4.5f, 0.6f, static_cast<float>(i / 4) * 4 - 3});
    figure->SetEulerDegrees({0, 150.0f + static_cast<float>(i) * 10, 0});
    // As a child of the figure it moves along, 1.2 above its origin and looking straight down.
    const Ref<SceneObject> shadow = SceneObject::Make("shadow", figure);
    shadow->SetLocalPosition({0, 1.2f, 0});
    shadow->SetLocalEuler({90, 0, 0});
    shadow->Add<Projector>()->mask = 1 << 11;
  }
  for (int i = 0; i < 40; ++i) {
    const Ref<Particles> drops = SceneObject::Make("drops")->Add<Particles>();
    // Eight columns and five rows, from x -10 to 11 and z -4 to 8.
    drops->Object().SetPosition({static_cast<float>(i % 8) * 3 - 10, 1, static_cast<float>(i / 8) * 3 - 4});
    drops->looping = true;
    drops->rate = 30;
    drops->size = 0.2f;
    drops->SetStartColour(Colour::Hex(i % 2 ? "#ff5fa2" : "#37c978"));
  }
  RunFrames(30);
  Shoot("fight");
  const Ref<CameraFilter> filter = camera->Object().Add<CameraFilter>();
  for (const FilterKind kind : {FilterKind::FocusBlur, FilterKind::FlashWhite}) {
    // One filter changes its kind, so the blur doesn't lie under the flash.
    filter->kind = kind;
    RunFrames(10);
    Shoot(kind == FilterKind::FocusBlur ? "fight_blur" : "fight_flash");
  }
}

TEST_F(FrameTest, ACopyKeepsItsLookWhenTheOriginalChanges) {
  const Ref<MeshVisual> original = SceneObject::Make("original")->Add<MeshVisual>();
  original->OwnMaterial().Set("_Color", Colour{1, 0, 0, 1});
  const Ref<MeshVisual> copy = SceneObject::Copy(original->Object(), {})->Get<MeshVisual>();
  // Written after the copy was made, so it must not reach the copy. The last check makes sure the
  // write did arrive at the original.
  original->OwnMaterial().Set("_Color", Colour{0, 1, 0, 1});
  EXPECT_EQ(copy->SharedMaterial()->GetColour("_Color").r, 1);
  EXPECT_EQ(original->SharedMaterial()->GetColour("_Color").g, 1);
}

}  // namespace
