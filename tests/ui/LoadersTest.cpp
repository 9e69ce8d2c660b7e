/*
 * Loads bundles and controllers by name and swaps costly materials for a simple one. Most loads
 * end in a callback some frames later, so the tests run frames until that callback has changed a
 * local variable which it holds by reference. What is missing has to be reported and must not hold
 * up what comes after it. The fixture adds an interface to the client's own set-up.
 */
#include "engine/anim/clip.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/render/renderers.h"
#include "tests/Fixture.h"
#include "ui/AssetBundleLoader.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/SceneObjectShaderToLow.h"

namespace {

class LoadersTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    MakeInterface();
  }
};

TEST_F(LoadersTest, AQueueKeepsItsOrderAndGoesOnWithoutAFile) {
  std::string heard;
  const auto hear = [&](const char* name) {
    return [&heard, name](const std::shared_ptr<Bundle>& bundle) { heard += Format("{}{} ", name, bundle ? "" : "?"); };
  };
  // The third file has no callback, so it leaves no trace in `heard`; the missing second one is
  // heard with a null bundle, as "none?".
  AssetBundleLoader::LoadQueue(scope, SourceType::Both,
                               {{"Resource/msg", hear("msg")}, {"Resource/none", hear("none")}, {"Resource/tipui", {}}},
                               [&] { heard += "end"; });
  EXPECT_TRUE(RunUntil([&] { return heard.ends_with("end"); }));
  EXPECT_EQ(heard, "msg none? end");
  EXPECT_EQ(TakeLog().size(), 1u);
  // Until here `heard` still is "msg none? end". No frame is run before the next check, so it is
  // empty just when the callback came within the call.
  AssetBundleLoader::LoadQueue(scope, SourceType::Both, {}, [&] { heard.clear(); });
  EXPECT_EQ(heard, "") << "nothing to read ends within the call";
}

TEST_F(LoadersTest, ADownloadedControllerCountsAlsoWithoutTheUpdate) {
  BundleStore::downloadedRoot = Files::Data() + "/controllers";
  const auto shipped = Files::Read(Files::Shipped() + "/Controllers/OverrideController.rs");
  ASSERT_TRUE(shipped);
  // Stored in lower case but asked for as "CO_Boy_1": the loader has to find it all the same. No
  // file is written for "CO_Boy_2", which leads to the failure callback.
  Files::Write(BundleStore::downloadedRoot + "/Controllers/co_boy_1", std::span<const uint8_t>(*shipped));
  const Ref<OCAssetBundleLoader> loader = SceneObject::Make("loader")->Add<OCAssetBundleLoader>();
  std::shared_ptr<AnimController> controller;
  loader->LoadOverrideControllerAssetBundle(scope, "CO_Boy_1", [&](auto loaded) { controller = loaded; });
  EXPECT_TRUE(RunUntil([&] { return controller != nullptr; }));
  bool failed = false;
  loader->LoadOverrideControllerAssetBundle(scope, "CO_Boy_2", {}, [&] { failed = true; });
  EXPECT_TRUE(RunUntil([&] { return failed; }));
  TakeLog();
  std::filesystem::remove_all(BundleStore::downloadedRoot);
}

TEST_F(LoadersTest, CostlySurfacesAreMadeSimpleAndKeepTheirPicture) {
  const Ref<SceneObject> hall = SceneObject::Make("hall");
  const auto picture = Texture::Make(1, 1);
  // The first is one of the shaders to be replaced. The second is not and has to keep its name.
  const char* const shaders[] = {"OpenGL ES 3.0/Glass_Opacity", "lit"};
  std::vector<Ref<MeshVisual>> visuals;
  for (const char* shader : shaders) {
    visuals.push_back(SceneObject::Make(shader, hall)->Add<MeshVisual>());
    visuals.back()->OwnMaterial().shader = shader;
    visuals.back()->OwnMaterial().Set("_MainTex", picture);
  }
  hall->Add<SceneObjectShaderToLow>()->ChangeAllShaderToLow();
  EXPECT_EQ(visuals[0]->SharedMaterial()->shader, "Mobile/MoblieUnitLightMapWithChangeColor");
  EXPECT_EQ(visuals[0]->SharedMaterial()->GetTexture("_MainTex"), picture);
  EXPECT_EQ(visuals[1]->SharedMaterial()->shader, "lit");
}

}  // namespace
