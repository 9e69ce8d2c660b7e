/*
 * Sets material values on shapes and interface images and checks their effect on pixels of the
 * screen. MakeCamera stands 4 before the origin, Show adds a mesh there, and Seen takes a new
 * picture at every call, so a changed value shows without running a frame. Interface objects hang
 * below Canvas/UIParent and do get frames first, so that they are laid out. The last test only
 * produces a picture to look at.
 */
#include "engine/assets/bundle.h"
#include "engine/assets/templates.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "tests/Fixture.h"

namespace {

class MaterialTest : public ClientTest {
 protected:
  MaterialTest() { drawing = true; }
  void SetUp() override {
    ClientTest::SetUp();
    MakeInterface();
  }
  static Ref<Camera> MakeCamera() {
    const Ref<Camera> camera = SceneObject::Make("camera")->Add<Camera>();
    camera->Object().SetPosition({0, 0, -4});
    camera->clearColour = {0, 0, 0, 1};
    return camera;
  }
  static Ref<MeshVisual> Show(std::shared_ptr<Mesh> mesh) {
    const Ref<MeshVisual> visual = SceneObject::Make("shape")->Add<MeshVisual>();
    visual->mesh = std::move(mesh);
    return visual;
  }
  // Of the screen, from -1 to 1 with y up.
  static Colour Seen(float x, float y) {
    const auto picture = Screen::Picture();
    const Vec2 half = Vec2(picture->Width(), picture->Height()) * 0.5f;
    // Both axes are measured in halves of the height, so the width of the screen doesn't matter: x
    // 0.5 is a quarter of the height right of the middle.
    return picture->Pixel(static_cast<int>(half.x + x * half.y), static_cast<int>(half.y - y * half.y));
  }
};

TEST_F(MaterialTest, InkCoversABody) {
  MakeCamera();
  Material& body = Show(Mesh::Sphere(1))->OwnMaterial();
  body.Set("_PaintColor", Colour{0, 0, 1, 1});
  // The paint is blue, so the more of it covers the body, the less red is left. Red has to fall by
  // over 0.1 at each of the two steps.
  const float clean = Seen(0, 0).r;
  body.Set("_PaintValue", 0.6f);
  const float touched = Seen(0, 0).r;
  body.Set("_PaintValue", 1.0f);
  EXPECT_GT(clean, touched + 0.1f);
  EXPECT_GT(touched, Seen(0, 0).r + 0.1f);
}

TEST_F(MaterialTest, AnOutlineStandsAroundTheShapeAtAnyDistance) {
  MakeCamera();
  const Ref<MeshVisual> ball = Show(Mesh::Sphere(1, 64));
  ball->OwnMaterial().Set("_RimColor", Colour{1, 0, 0, 1});
  for (const float distance : {4.0f, 12.0f}) {
    ball->Object().SetPosition({0, 0, distance - 4});
    // Half the height of the view is tan 30 degrees at distance 1, and the ball's rim appears at
    // the angle asin(1 / distance). That puts the edge at 0.447 for distance 4 and at 0.145 for
    // 12.
    const float edge = std::tan(std::asin(1 / distance)) / std::tan(glm::radians(30.0f));
    ball->OwnMaterial().Set("_Outline", 0.0f);
    // Dark without an outline, which proves that the red found next is not the ball itself.
    EXPECT_LT(Seen(edge + 0.006f, 0).r, 0.1f);
    ball->OwnMaterial().Set("_Outline", 0.007f);
    // The outline of 0.007 covers 0.006 beyond the edge but not 0.02, at both distances. So its
    // width is measured on the screen and doesn't shrink with the ball.
    EXPECT_GT(Seen(edge + 0.006f, 0).r, 0.9f) << distance;
    EXPECT_LT(Seen(edge + 0.02f, 0).r, 0.1f) << distance;
    EXPECT_GT(Seen(0, 0).g, 0.5f) << "only the edge";
  }
}

TEST_F(MaterialTest, AGaugeIsFilledFromBelow) {
  MakeCamera();
  const Ref<MeshVisual> board = Show(Mesh::Plane({2, 2}));
  board->Object().SetEulerDegrees({-90, 0, 0});
  board->OwnMaterial().Set("_OpacityClip_L", 0.6f);
  // The board reaches 0.433 up and down, so 0.6 of it ends at about 0.087, between the two places
  // looked at.
  EXPECT_GT(Seen(0, 0).r, 0.3f);
  EXPECT_LT(Seen(0, 0.3f).r, 0.1f);
  // Otherwise its lower part would still be there at the places checked for the tile.
  board->Object().DestroyNow();

  const Ref<SceneObject> tile = SceneObject::Make("tile", SceneObject::FindPath("Canvas/UIParent"));
  tile->Add<Rect>()->SetSizeDelta({270, 270});  // half of the height
  const Ref<Image> image = tile->Add<Image>();
  image->OwnMaterial().Set("_OpacityClip_L", 0.6f);
  RunFrames();
  // The tile spans -0.5 to 0.5, so 0.6 of it ends at 0.1, and 0.9 further down ends at 0.4.
  EXPECT_GT(Seen(0, 0.05f).r, 0.9f);
  EXPECT_LT(Seen(0, 0.15f).r, 0.1f);
  image->OwnMaterial().Set("_OpacityClip_L", 0.9f);
  EXPECT_GT(Seen(0, 0.35f).r, 0.9f);
  EXPECT_LT(Seen(0, 0.45f).r, 0.1f);
}

TEST_F(MaterialTest, AMaskCutsShapesAsItCutsPictures) {
  MakeCamera();
  const Ref<SceneObject> window = SceneObject::Make("window", SceneObject::FindPath("Canvas/UIParent"));
  window->Add<Rect>()->SetSizeDelta({270, 270});  // half of the height
  const Ref<MeshVisual> ball = SceneObject::Make("ball", window)->Add<MeshVisual>();
  // In interface units, of which 270 make half of the height: the ball reaches 0.74 and so stands
  // out beyond its window, which ends at 0.5.
  ball->mesh = Mesh::Sphere(200);
  RunFrames();
  EXPECT_GT(Seen(0.6f, 0).r, 0.2f);
  // Added only after the ball was seen outside the window, so the mask alone explains the cut.
  window->Add<Mask>();
  RunFrames();
  EXPECT_GT(Seen(0.45f, 0).r, 0.2f);
  EXPECT_LT(Seen(0.55f, 0).r, 0.1f);
}

TEST_F(MaterialTest, PicturesStandUprightAndMoveUp) {
  MakeCamera();
  const Ref<MeshVisual> board = Show(Mesh::Plane({2, 2}));
  board->Object().SetEulerDegrees({-90, 0, 0});
  const auto stripe = Texture::Make(1, 4);
  // Rows are given from the top, and the second of the four is white.
  stripe->Write(std::vector<uint8_t>{0, 0, 0, 255, 255, 255, 255, 255, 0, 0, 0, 255, 0, 0, 0, 255});
  stripe->SetSmooth(false);
  // The offset below reaches beyond the picture, which then has to go on from its other end.
  stripe->SetRepeat(true);
  board->OwnMaterial().shader = "unlit";
  board->OwnMaterial().Set("_MainTex", stripe);
  // 0.433 is the board's upper edge at this distance, so row runs from 0 in the middle to 1 at the
  // top. The white row lies between 0 and 0.5.
  const auto brightness = [](float row) { return Seen(0, 0.433f * row).r; };
  EXPECT_GT(brightness(0.25f), 0.9f);
  EXPECT_LT(brightness(0.75f), 0.1f);
  // A quarter is one row: the stripe moves up from 0.25 to 0.75.
  board->OwnMaterial().textureOffset = {0, -0.25f};
  EXPECT_LT(brightness(0.25f), 0.1f);
  EXPECT_GT(brightness(0.75f), 0.9f);
}

TEST_F(MaterialTest, BakedLightLiesOnItsPartOfTheModel) {
  MakeCamera();
  const Ref<MeshVisual> board = Show(Mesh::Plane({2, 2}));
  board->Object().SetEulerDegrees({-90, 0, 0});
  const float plain = Seen(0, 0).r;
  board->lightmap = Texture::Make(2, 2);  // dark, but for its upper right quarter
  board->lightmap->Write(std::vector<uint8_t>{0, 0, 0, 255, 255, 255, 255, 255, 0, 0, 0, 255, 0, 0, 0, 255});
  board->lightmap->SetSmooth(false);
  // Right of the middle and below it, where the light map is still dark.
  EXPECT_LT(Seen(0.1f, -0.1f).r, plain * 0.5f);
  // Scale and offset of a half each: the whole board now takes its light from the white upper
  // right quarter, and white leaves the plain brightness.
  board->lightmapPlace = {0.5f, 0.5f, 0.5f, 0.5f};
  EXPECT_NEAR(Seen(0.1f, -0.1f).r, plain, 0.05f);
}

TEST_F(MaterialTest, AModelWithTooManyBonesIsNamedOnce) {
  MakeCamera();
  auto mesh = std::make_shared<Mesh>();
  mesh->positions = {{-1, -1, 0}, {0, 1, 0}, {1, -1, 0}};
  mesh->indices = {0, 1, 2};
  for (int i = 0; i < 71; ++i) mesh->bones.push_back("bone" + std::to_string(i));
  const Ref<SkinnedVisual> visual = SceneObject::Make("octopus")->Add<SkinnedVisual>();
  visual->mesh = mesh;
  Screen::Keep(false);
  // Three frames meet the same model, and still only one line may be logged, with the object's
  // name in it.
  RunFrames(3);
  const std::vector<std::string> log = TakeLog();
  ASSERT_EQ(log.size(), 1u);
  EXPECT_THAT(log[0], testing::HasSubstr("octopus"));
}

// Look at it after a change of the shaders.
TEST_F(MaterialTest, Pictures) {
  const Ref<Camera> camera = MakeCamera();
  camera->clearColour = Colour::Hex("#8fd3f2");
  camera->fieldOfView = 40;
  camera->Object().SetPosition({0, 1, -5.5f});
  const auto person = Templates::Parse(R"(<model><use part="figures/Person"/></model>)", "person", nullptr);
  struct Look {
    const char* value;
    float number;
  };
  // The first look has no paint and serves as the one to compare with.
  const Look looks[] = {{"_PaintValue", 0}, {"_PaintValue", 0.3f}, {"_PaintValue", 0.6f},
                        {"_PaintValue", 1}, {"_Outline", 0.005f},  {"_OpacityClip_L", 0.5f}};
  for (size_t i = 0; i < std::size(looks); ++i) {
    const Ref<SceneObject> figure = SceneObject::Copy(*person, {});
    // Six figures 1.1 apart, from -2.75 to 2.75, so the row is centred.
    figure->SetPosition({static_cast<float>(i) * 1.1f - 2.75f, 0, 0});
    figure->SetEulerDegrees({0, 170, 0});
    for (const Ref<Visual>& part : figure->AllBelow<Visual>()) {
      part->OwnMaterial().Set("_PaintColor", Colour::Hex("#22b8ff"));
      part->OwnMaterial().Set("_RimColor", Colour::Hex("#ffe14d"));
      part->OwnMaterial().Set(looks[i].value, looks[i].number);
    }
  }
  for (int i = 0; i <= 4; ++i) {
    const Ref<SceneObject> drop = SceneObject::Make("drop", SceneObject::FindPath("Canvas/UIParent"));
    drop->Add<Rect>()->SetSizeDelta({60, 60});
    drop->GetRect()->SetAnchoredPosition({static_cast<float>(i) * 80 - 160, 225});
    const Ref<Image> image = drop->Add<Image>();
    image->SetSprite(BuiltIn::Load<Sprite>("drop"));
    // Five drops filled by 0, a quarter, a half, three quarters and wholly.
    image->OwnMaterial().Set("_OpacityClip_L", static_cast<float>(i) * 0.25f);
  }
  RunFrames(2);
  Shoot("materials");
}

}  // namespace
