/*
 * Draws small scenes into a texture of 31 by 17 pixels and judges single pixels read back from it.
 * SetUp makes the camera and its target, Show puts a coloured shape before it, Draw renders at
 * once, and Seen reads what the last Draw left. So a change to the scene shows only after another
 * Draw, which some tests wrap together with Seen in a lambda. Odd measures give the target a true
 * middle pixel, (15, 8), straight ahead of the camera.
 */
#include "engine/render/cutaway.h"
#include "engine/render/particles.h"
#include "engine/render/renderers.h"
#include "tests/Fixture.h"

namespace {

// Draws for real, without a display.
class CameraTest : public ClientTest {
 protected:
  // Set in the constructor, so that it holds before ClientTest::SetUp runs.
  CameraTest() { drawing = true; }
  void SetUp() override {
    ClientTest::SetUp();
    camera = SceneObject::Make("camera")->Add<Camera>();
    camera->clearColour = {0, 0, 0, 1};
    camera->target = Texture::MakeTarget(31, 17);
  }

  Ref<MeshVisual> Show(std::shared_ptr<Mesh> mesh, Vec3 place, Colour colour) {
    const Ref<MeshVisual> visual = SceneObject::Make("shape")->Add<MeshVisual>();
    visual->mesh = std::move(mesh);
    visual->Object().SetPosition(place);
    // Without lighting the colour arrives as it was given, so thresholds can be simple. Tests
    // about light choose another shader afterwards.
    visual->OwnMaterial().shader = "unlit";
    visual->OwnMaterial().Set("_Color", colour);
    return visual;
  }
  // Of the target, counted from its top left.
  Colour Seen(int x, int y) {
    const std::vector<uint8_t> pixels = camera->target->Read();
    const size_t at = static_cast<size_t>(y * camera->target->Width() + x) * 4;
    // Alpha is replaced by 255, so comparisons rest on red, green and blue alone. Past the end of
    // the data the answer is an empty Colour, but an x beyond the width reads from the next row.
    return at + 3 < pixels.size() ? Colour::Bytes(pixels[at], pixels[at + 1], pixels[at + 2], 255) : Colour{};
  }
  Ref<Camera> camera;
};

TEST_F(CameraTest, RightIsRightAndUpIsUp) {
  Show(Mesh::Box(Vec3(1)), {2, 1, 5}, {1, 0, 0, 1});
  camera->Draw();
  const Vec3 seen = camera->WorldToScreen({2, 1, 5});
  EXPECT_GT(seen.x, 15.5f);
  EXPECT_GT(seen.y, 8.5f);
  // WorldToScreen counts y from the bottom and Seen from the top, hence 16 - y for 17 rows. The
  // two checks below look at the mirrored and the upturned place, which have to stay dark.
  EXPECT_GT(Seen(static_cast<int>(seen.x), 16 - static_cast<int>(seen.y)).r, 0.5f);
  EXPECT_LT(Seen(31 - static_cast<int>(seen.x), 16 - static_cast<int>(seen.y)).r, 0.1f);
  EXPECT_LT(Seen(static_cast<int>(seen.x), static_cast<int>(seen.y)).r, 0.1f);
}

TEST_F(CameraTest, FrontFacesTurnClockwise) {
  auto triangle = std::make_shared<Mesh>();
  triangle->positions = {{-2, -2, 0}, {0, 3, 0}, {2, -2, 0}};  // clockwise for who looks along z
  triangle->normals.assign(3, {0, 0, -1});
  triangle->indices = {0, 1, 2};
  const Ref<MeshVisual> visual = Show(triangle, {0, 0, 5}, {0, 1, 0, 1});
  camera->Draw();
  EXPECT_GT(Seen(15, 8).g, 0.5f);
  // Half a turn shows the same triangle from behind, where its corners run anticlockwise.
  visual->Object().SetEulerDegrees({0, 180, 0});
  camera->Draw();
  EXPECT_LT(Seen(15, 8).g, 0.1f) << "its back is not drawn";
}

TEST_F(CameraTest, PointsComeBackFromTheScreen) {
  camera->Object().SetPosition({3, 2, -4});
  camera->Object().SetEulerDegrees({20, 130, 0});
  // The picture fills only a part of the target, so both conversions have to account for its
  // offset and its size.
  camera->view = {{0.5f, 0}, {1, 0.5f}};
  for (const bool flat : {false, true}) {
    camera->orthographic = flat;
    // The point is built in the camera's own directions, 6 ahead, so it stays in front however the
    // camera is turned.
    const Vec3 point = camera->Position() + camera->Object().Rotation() * Vec3(1, -0.5f, 6);
    EXPECT_LT(glm::distance(camera->ScreenToWorld(camera->WorldToScreen(point)), point), 0.001f);
  }
}

TEST_F(CameraTest, PicturesOfOddWidthsWithoutAlphaStayStraight) {
  const auto picture = Texture::Make(5, 4, PixelFormat::Rgb);
  std::vector<uint8_t> pixels;
  // A row takes 15 bytes, which is no multiple of 4. Graphics interfaces commonly expect rows
  // padded to 4, and a row read with the wrong length would shift the stripe in column 2 sideways
  // from row to row.
  for (int i = 0; i < 20; ++i) pixels.insert(pixels.end(), {uint8_t(i % 5 == 2 ? 255 : 0), 0, 0});
  picture->Write(pixels);
  picture->SetSmooth(false);
  const auto copy = Texture::Decode(picture->EncodePng());
  ASSERT_TRUE(copy);
  for (int y = 0; y < 4; ++y)
    for (int x = 0; x < 5; ++x) EXPECT_EQ(copy->Pixel(x, y).r, x == 2 ? 1.0f : 0.0f);

  const Ref<MeshVisual> board = Show(Mesh::Plane({5, 4}), {0, 0, 5}, {1, 1, 1, 1});
  board->OwnMaterial().Set("_MainTex", picture);
  // A plane lies flat and faces up; this turns its upper side towards the camera.
  board->Object().SetEulerDegrees({-90, 0, 0});
  camera->orthographic = true;
  camera->orthographicSize = 2;
  camera->Draw();
  // The rows are spread over the height, so a slanting stripe would leave x 15 in some of them.
  // The dark columns are 7 pixels to either side.
  for (const int y : {2, 6, 10, 14}) {
    EXPECT_GT(Seen(15, y).r, 0.5f) << "the stripe in row " << y;
    EXPECT_LT(Seen(8, y).r, 0.1f);
    EXPECT_LT(Seen(22, y).r, 0.1f);
  }
}

TEST_F(CameraTest, FiltersChangeTheWholePictureWhileTheyAreOn) {
  Show(Mesh::Box(Vec3(2.5f)), {0, 0, 5}, {0, 0.5f, 0, 1});
  camera->Draw();
  const std::vector<uint8_t> plain = camera->target->Read();
  for (const FilterKind kind : {FilterKind::FlashWhite, FilterKind::FocusBlur}) {
    const Ref<CameraFilter> filter = camera->Object().Add<CameraFilter>();
    filter->kind = kind;
    RunFrames(15);
    camera->Draw();
    EXPECT_NE(camera->target->Read(), plain);
    EXPECT_NEAR(Seen(15, 8).g, 0.5f, 0.05f) << "clear in the middle";
    // Nothing in the scene is red, so red in the corner can come only from the whitening.
    EXPECT_EQ(Seen(0, 0).r > 0.2f, kind == FilterKind::FlashWhite);
    // Filters of earlier rounds stay on the camera but are off. The picture then has to equal the
    // plain one byte for byte, which also keeps the next round independent.
    filter->SetEnabled(false);
    camera->Draw();
    EXPECT_EQ(camera->target->Read(), plain);
  }
}

TEST_F(CameraTest, WhoIsSeenThroughWallsIsFlatBehindThemAndWholeBeforeThem) {
  const Ref<MeshVisual> wall = Show(Mesh::Box({9, 9, 0.2f}), {0, 0, 5}, {0, 0, 1, 1}),
                        figure = Show(Mesh::Box(Vec3(1)), {0, 0, 7}, {0, 1, 0, 1});
  for (const Ref<MeshVisual>& visual : {wall, figure}) visual->OwnMaterial().shader = "lit";
  figure->OwnMaterial().Set("_RimColor", Colour(1, 0, 0, 1));
  const auto seen = [&] {
    camera->Draw();
    return Seen(15, 8);
  };
  EXPECT_GT(seen().b, 0.3f);
  figure->OwnMaterial().queue = Material::ThroughWalls;
  // The exact rim colour is expected, with no shading in it, although the wall is nearer than the
  // figure.
  EXPECT_EQ(seen(), Colour(1, 0, 0, 1));
  // Now before the wall, the figure has to show its own lit green again and none of the flat red.
  figure->Object().SetPosition({0, 0, 3});
  EXPECT_GT(seen().g, 0.3f);
  EXPECT_LT(seen().r, 0.3f);
}

TEST_F(CameraTest, SceneryAndBurstsDontHideWhomItFollows) {
  const Ref<MeshVisual> post = Show(Mesh::Box({9, 9, 0.2f}), {0, 0, 2}, {0, 1, 0, 1});
  post->OwnMaterial().shader = "scenery";
  const Ref<Particles> burst = SceneObject::Make("burst")->Add<Particles>();
  burst->Object().SetPosition({0, 0, 1});
  burst->burst = 40;
  burst->speed = 0.1f;
  burst->size = 2;
  burst->largest = 9;
  burst->startColour = burst->endColour = {1, 0, 0, 1};
  RunFrames(3);
  const auto seen = [&](int x, int y) {
    camera->Draw();
    return Seen(x, y);
  };
  EXPECT_GT(seen(15, 8).r, 0.9f) << "the burst is before the post";
  const Ref<Cutaway> cut = camera->Object().Add<Cutaway>();
  cut->seen = {0, 0, 6};
  cut->clear = 0.8f;
  // Only the clear colour is left, so both the post at z 2 and the burst at z 1 have gone from the
  // line to z 6.
  EXPECT_EQ(seen(15, 8), Colour(0, 0, 0, 1));
  EXPECT_GT(seen(0, 0).g, 0.3f) << "beside the way to him it stands";
  // Beyond the followed point at z 6 the post is left whole. That it can be seen also shows the
  // burst is still cut out.
  post->Object().SetPosition({0, 0, 7});
  EXPECT_GT(seen(15, 8).g, 0.3f) << "and so does what is behind him";
}

TEST_F(CameraTest, AProjectorDarkensWhatLiesAhead) {
  camera->Object().SetPosition({0, 5, 0});
  camera->Object().SetEulerDegrees({90, 0, 0});
  const Ref<MeshVisual> floor = Show(Mesh::Plane({20, 20}), Vec3(0), {1, 1, 1, 1});
  floor->OwnMaterial().shader = "lit";
  const Ref<Projector> projector = SceneObject::Make("shadow")->Add<Projector>();
  projector->Object().Place({0, 1, 0}, camera->Object().Rotation());
  const auto shaded = [&] {
    camera->Draw();
    // Compares the middle with a spot far to the left in the same row, so the strength of the
    // light doesn't matter.
    return Seen(15, 8).g < Seen(2, 8).g * 0.8f;
  };
  EXPECT_TRUE(shaded());
  // Bits of the mask stand for layers, and the floor is not on the one this leaves.
  projector->mask = 2;
  EXPECT_FALSE(shaded());
  // All layers again, so that the distance alone explains the next result.
  projector->mask = ~0u;
  projector->Object().SetPosition({0, 4.5f, 0});
  EXPECT_FALSE(shaded()) << "out of reach";
  // As near as at first, but below the floor and looking up, so it meets the side that faces away.
  projector->Object().Place({0, -1, 0}, Euler(-90, 0, 0));
  EXPECT_FALSE(shaded()) << "from behind";
}

TEST_F(CameraTest, TheSkyLiesBehindEverything) {
  const Ref<Sky> sky = SceneObject::Make("sky")->Add<Sky>();
  sky->OwnMaterial().Set("_TintColor", Colour{0, 0, 1, 1});
  // Very far off, and still the sky must not cover it.
  Show(Mesh::Box(Vec3(20)), {0, 0, 400}, {0, 1, 0, 1});
  camera->Draw();
  EXPECT_GT(Seen(0, 16).b, 0.9f);
  EXPECT_LT(Seen(15, 8).b, 0.1f);
  // With a clear colour of alpha 0 the sky is left out, so the corner stays without blue.
  camera->clearColour.a = 0;  // what is cut out for a window
  camera->Draw();
  EXPECT_EQ(Seen(0, 16).b, 0);
}

}  // namespace
