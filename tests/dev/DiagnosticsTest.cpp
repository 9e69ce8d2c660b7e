// The developers' tools: each in a picture, and what its controls do.
#include <SDL_events.h>

#include "data/GameCache.h"
#include "dev/DebugUILine.h"
#include "dev/LogUiPanel.h"
#include "dev/Screenshot.h"
#include "dev/ShakeCamera.h"
#include "dev/ShowFPS.h"
#include "dev/TestEffect.h"
#include "dev/TestFPSUI.h"
#include "dev/TestReadouts.h"
#include "dev/TestScenes.h"
#include "dev/TestUI.h"
#include "engine/assets/files.h"
#include "engine/assets/templates.h"
#include "engine/device/device.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "figures/ClothData.h"
#include "figures/TestChangeCloth.h"
#include "places.h"
#include "tests/Fixture.h"
#include "ui/UIWrapper.h"

namespace {

class Diagnostics : public ClientTest {
 protected:
  // Set in the constructor because googletest calls SetUp only after it, so the base's SetUp
  // already finds the wish to draw.
  Diagnostics() { drawing = true; }
  void SetUp() override {
    ClientTest::SetUp();
    MakeInterface();
  }
  template <class T>
  Ref<T> Add(std::string_view name) {
    return SceneObject::Make(name)->Add<T>();
  }
  // The upper left corner of the screen, where none of the tools stands.
  int RedPixels() {
    const std::shared_ptr<Texture> picture = Screen::Picture();
    int count = 0;
    for (int y = 0; y < picture->Height(); ++y)
      for (int x = 0; x < picture->Width(); ++x) {
        const Colour colour = picture->Pixel(x, y);
        // Only nearly pure red counts, and the comparison adds 1 or 0. The blue button of the next
        // test therefore can't be taken for an outline.
        count += colour.r > 0.9f && colour.g < 0.1f && colour.b < 0.1f;
      }
    return count;
  }
};

TEST_F(Diagnostics, F8OutlinesWhatTakesTouches) {
  const Ref<SceneObject> button = SceneObject::Make("Button", GameCache::UIParent);
  button->Add<Rect>()->SetSizeDelta({200, 60});
  button->Add<Image>()->SetColour({0, 0, 1, 1});
  DebugUILine::Show();
  // Sends the key through SDL's own queue, the way a real one arrives. Down and up each get two
  // frames, so that the event is taken in and its effect drawn before the pixels are counted.
  const auto press = [this] {
    for (const Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
      SDL_Event event{};
      event.type = type;
      event.key.keysym.sym = SDLK_F8;
      SDL_PushEvent(&event);
      RunFrames(2);
    }
  };
  RunFrames(2);
  EXPECT_EQ(RedPixels(), 0);
  press();
  EXPECT_GT(RedPixels(), 500);
  Shoot("dev_outlines");
  press();
  EXPECT_EQ(RedPixels(), 0);
}

TEST_F(Diagnostics, ReadoutsOverTheScreen) {
  ShowFPS::PingTime = 150;
  ShowFPS::Show();
  RunFrames(2);
  // The readout has no figure right after Show, so the test waits for its text and not for a fixed
  // number of frames.
  ASSERT_TRUE(RunUntil([this] { return Contains(TextOf("Canvas/ShowFPS/Window"), "FPS:"); }));
  // It covers the way back, which still takes touches, and its last line drags it.
  const Ref<SceneObject> window = SceneObject::FindPath("Canvas/ShowFPS/Window");
  EXPECT_FALSE(Pointers::NodeAt(Pointers::PixelOf(*window)));
  EXPECT_EQ(Pointers::NodeAt(Pointers::PixelOf(*window->Find("Memory"))), window->Find("Memory"));
  const Ref<UITestUV> uv = Add<UITestUV>("UITestUV");
  RunFrames();
  uv->SetUV({0.25f, 0.5f}, {0.125f, 1});
  LogUiPanel::GetInstance().OutPutLog("角色 7", false);
  LogUiPanel::GetInstance().OutPutLog(" 进入战斗", true);
  RunFrames(2);
  Shoot("dev_readouts");
}

TEST_F(Diagnostics, WindowsOfTheirOwn) {
  const std::string file = std::string(SOURCE_FOLDER) + "/tests/dev/diagnostics.xml";
  // Faults in the template are collected and each is reported with its place, so that one run
  // shows them all.
  std::vector<TemplateFault> faults;
  const auto source = Templates::Parse(Files::ReadText(file).value(), "diagnostics.xml", nullptr, &faults);
  for (const TemplateFault& fault : faults) ADD_FAILURE() << fault.file << ":" << fault.line << ": " << fault.text;
  const Ref<SceneObject> window = SceneObject::Copy(*source, GameCache::UIParent);
  window->GetRect()->Fill();
  RunFrames(2);

  EXPECT_TRUE(Press(window->Find("Effects/CountUp")));
  EXPECT_TRUE(Press(window->Find("Effects/Play")));
  RunSeconds(0.5);
  EXPECT_EQ(window->Find("Effects/Count")->Get<Text>()->text, "Count: 2");

  // Three parts of a screen, the last of them hidden.
  const Ref<SceneObject> hud = SceneObject::Make("HUD", GameCache::UIParent);
  std::vector<Ref<SceneObject>> parts;
  for (const char* const name : {"Root", "Map", "Clock", "Hidden"}) {
    parts.push_back(SceneObject::Make(name, hud));
    parts.back()->Add<UIWrapper>();
  }
  parts[3]->SetActive(false);
  const Ref<TestFPSUI> control = window->Find("Parts")->Get<TestFPSUI>();
  control->AddObjectInList(hud);
  // Adding the same object again must not list its parts twice: the count below stays at 4, one
  // for each child.
  control->AddObjectInList(hud);
  // ActiveSelf asks for the part's own switch, whatever its parents do, and the order of names is
  // that of creation.
  const auto shown = [&] {
    std::string names;
    for (const Ref<SceneObject>& part : parts) names += part->ActiveSelf() ? part->Name() + " " : "";
    return names;
  };
  EXPECT_EQ(control->countText->text, "4");
  std::vector<std::string> steps;
  // Root stays on while each click shows one other part in turn: Map, Clock, Hidden. The fourth
  // click brings back what was on at the start, without Hidden, and the fifth begins the round
  // again, so five clicks prove that it closes.
  for (int i = 0; i < 5; ++i) {
    control->Button3333_Click();
    steps.push_back(shown());
  }
  EXPECT_THAT(steps, testing::ElementsAre("Root Map ", "Root Clock ", "Root Hidden ", "Root Map Clock ", "Root Map "));
  Shoot("dev_tools");

  const Ref<SceneObject> view = SceneObject::Make("Eye"), box = SceneObject::Make("Box");
  view->SetTag("MainCamera");
  view->SetPosition({500, 3, -20});
  view->Add<Camera>();
  box->SetPosition({500, 0, 0});
  box->Add<MeshVisual>()->mesh = Mesh::Box({60, 1, 60});
  box->Get<MeshVisual>()->SetMaterial(std::make_shared<Material>());
  box->Get<MeshVisual>()->OwnMaterial().Set("_Color", Colour{0, 0.3f, 0.5f, 1});
  // Switching this on hangs one child on the camera tagged as the main one, as the next check
  // shows.
  control->ImageToggle->Set(true);
  EXPECT_EQ(view->ChildCount(), 1u);
  // The window would otherwise cover the picture of the fog.
  window->SetActive(false);
  RunFrames(2);
  Shoot("dev_fog");
}

TEST_F(Diagnostics, ToolsOfScenes) {
  // The screenshot tool writes below the data folder, so this has to point to a temporary one
  // before anything is pressed.
  Files::SetData(testing::TempDir() + "diagnostics");
  const Ref<SceneObject> view = SceneObject::Make("ImgCamera");
  view->SetPosition({0, 0, -4});
  const Ref<Camera> camera = view->Add<Camera>();

  const Ref<SceneObject> ball = SceneObject::Make("Ball");
  ball->Add<MeshVisual>()->mesh = Mesh::Sphere(1);
  const auto material = std::make_shared<Material>();
  const auto grey = Texture::Make(1, 1);
  material->Set("_MainTex", grey);
  ball->Get<MeshVisual>()->SetMaterial(material);
  ball->Add<TestShader>();
  const Ref<Screenshot> shot = Add<Screenshot>("Screenshot");
  shot->RenderCamera = camera;
  const Ref<TestPing> ping = Add<TestPing>("Ping");
  ping->IP = "127.0.0.1";
  ping->port = 1;  // nobody is there: that is an answer as well
  // This list with its single line is the pattern for the labels. TestMinMap gets it further down
  // and shows a copy under UIParent, which is the one whose lines are counted at the end.
  const Ref<SceneObject> list = SceneObject::Make("List", GameCache::UIParent);
  list->Add<Rect>();
  const Ref<TestShowLabel> lines = list->Add<TestShowLabel>();
  lines->grid = list->GetRect();
  const Ref<SceneObject> line = SceneObject::Make("Line", list);
  line->Add<Rect>();
  lines->label = line->Add<Text>();
  RunFrames(2);

  // Asks for the material anew at each check, because the toggle may put another one on the ball
  // and a kept pointer would show the old one.
  const auto surface = [&] { return ball->Get<MeshVisual>()->SharedMaterial(); };
  const std::string_view shaderToggle = "Canvas/Ball/更换shader到默认的shader";
  // Off means the default: shader "lit" and no texture. Switched on again further down, the ball
  // must be back at "ink" with the very texture it had, so the tool has to remember it.
  EXPECT_TRUE(Press(shaderToggle));
  EXPECT_EQ(surface()->shader, "lit");
  EXPECT_FALSE(surface()->GetTexture("_MainTex"));
  EXPECT_TRUE(Press("Canvas/Screenshot/AAAA"));
  EXPECT_TRUE(Files::Exists(Files::Data() + "/UI/DTSMap/DTS_..png"));
  // Without a target the camera draws on the screen again, which the picture taken below needs.
  camera->target = nullptr;
  // What the ping answers depends on the machine's network, so both outcomes are accepted, each
  // only in its own case.
  const bool online = Device::Reachability() != Network::None;
  EXPECT_TRUE(RunUntil([&] { return TextOf("Canvas/Ping").starts_with(online ? "ping:" : "460"); }));
  Shoot("dev_scene");
  SceneObject::FindPath(shaderToggle)->Get<Toggle>()->Set(true);
  EXPECT_EQ(surface()->shader, "ink");
  EXPECT_EQ(surface()->GetTexture("_MainTex"), grey);

  Add<TestMinMap>("Map")->perfabShowLabelObject = list;
  RunFrames(2);
  SceneObject::FindPath("Canvas/Map/保存地图")->Get<Toggle>()->Set(true);
  const std::shared_ptr<Texture> map = camera->target;
  ASSERT_TRUE(map);
  // Takes the target away as if it had been lost. The pause must put back the same texture and not
  // make a new one.
  camera->target = nullptr;
  Engine::SetPaused(true);
  EXPECT_EQ(camera->target, map);
  Engine::SetPaused(false);
  EXPECT_EQ(SceneObject::FindPath("Canvas/UIParent/List(Clone)")->ChildCount(), 5u) << "a line for each change";
}

TEST_F(Diagnostics, AShakenCameraComesBack) {
  const Ref<ShakeCamera> tool = Add<ShakeCamera>("Shaker");
  tool->curCamera = Add<Camera>("Shaken");
  RunFrames(2);
  EXPECT_TRUE(Press("Canvas/Shaker/ShakeWithCount"));
  RunFrames(2);
  EXPECT_NE(tool->curCamera->Position(), Vec3(0));
  // After 2 + 14 = 16 frames the shake is over. The comparison is exact, so the camera must be set
  // back to where it stood: opposite moves added up could leave a small rest.
  RunFrames(14);
  EXPECT_EQ(tool->curCamera->Position(), Vec3(0));
}

TEST_F(Diagnostics, OtherClothesFindTheirBones) {
  const Ref<SceneObject> figure = SceneObject::Make("Figure"), hips = SceneObject::Make("Hips", figure);
  const Ref<SceneObject> spine = SceneObject::Make("Spine", hips), body = SceneObject::Make("Body", figure);
  const Ref<SceneObject> clothes = SceneObject::Make("Clothes");
  const Ref<ClothData> data = clothes->Add<ClothData>();
  data->mesh = Mesh::Box(Vec3(1));
  // Clothes know their bones only by name, and the tool finds them below the figure. The order
  // here differs from the figure's own, and must be kept in the result, because the vertices of a
  // skinned mesh refer to bones by their index.
  data->bonesInfo = {"Spine", "Hips"};
  data->rootBone = "Hips";
  const Ref<TestChangeCloth> tool = figure->Add<TestChangeCloth>();
  tool->clothObj = clothes;
  tool->ClothSkinMeshRender = body->Add<SkinnedVisual>();
  RunFrames(2);
  EXPECT_TRUE(Press("Canvas/Figure/Change"));
  const SkinnedVisual& worn = *body->Get<SkinnedVisual>();
  EXPECT_EQ(worn.mesh, data->mesh);
  EXPECT_EQ(worn.rootBone, hips);
  EXPECT_THAT(worn.bones, testing::ElementsAre(spine, hips));
}

TEST_F(Diagnostics, ButtonsAddUp) {
  const Ref<SceneObject> window = SceneObject::Make("TestUI", GameCache::UIParent);
  window->Add<Rect>();
  const Ref<SceneObject> button = SceneObject::Make("Button", window);
  button->Add<Rect>();
  button->Add<Image>();
  button->Add<Button>();
  window->Add<TestUI>();
  RunFrames(2);
  // The test adds no UIWrapper itself: it has to be on the button by now, after the components
  // above and two frames.
  button->Get<UIWrapper>()->Click();
  // The click leaves a copy of the button under UIParent, not in the window, and names it with the
  // suffix of copies.
  const Ref<SceneObject> added = SceneObject::FindPath("Canvas/UIParent/Button(Clone)");
  ASSERT_TRUE(added);
  EXPECT_TRUE(Near(added->LocalPosition(), {150, 2, 0}));
}

}  // namespace
