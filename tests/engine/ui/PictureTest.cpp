#include "engine/assets/files.h"
#include "engine/assets/templates.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "tests/Fixture.h"

namespace {

// Every widget and a model in one window, drawn without a display. Look at the picture after a change of the look.
TEST(Picture, EveryWidget) {
  Engine::Start({.drawing = true, .offscreen = true, .width = 1280, .height = 720, .title = ""});
  Interface::MakeRoot();
  const Ref<SceneObject> root = SceneObject::FindPath("Canvas/UIParent");
  const std::string file = std::string(SOURCE_FOLDER) + "/tests/engine/ui/gallery.xml";
  std::vector<TemplateFault> faults;
  const auto gallery = Templates::Parse(Files::ReadText(file).value(), "gallery.xml", nullptr, &faults);
  for (const TemplateFault& fault : faults) ADD_FAILURE() << fault.file << ":" << fault.line << ": " << fault.text;
  const Ref<SceneObject> window = SceneObject::Copy(*gallery, root);
  window->GetRect()->Fill();

  const Ref<RecycledList> list = window->GetBelow<RecycledList>();
  list->fill = [](int index, Ref<SceneObject> row) { row->Find("Name")->Get<Text>()->Set(Format("第{}名选手", index + 1)); };
  list->SetCount(1000);
  const Ref<SceneObject> model = SceneObject::Make("model");
  const Colour colours[] = {Colour::Hex("#ff7a1a"), Colour::Hex("#ffd9b8")};
  for (int i = 0; i < 2; ++i) {
    const Ref<SceneObject> part = SceneObject::Make("part", model);
    part->SetLocalPosition({0, i ? 1.65f : 0.7f, 0});
    part->Add<MeshVisual>()->mesh = i ? Mesh::Sphere(0.5f, 24) : Mesh::Capsule(0.45f, 1.4f, 20);
    part->Get<MeshVisual>()->OwnMaterial().Set("_Color", colours[i]);
  }
  window->GetBelow<Stage>()->Show(model);

  for (int i = 0; i < 3; ++i) Engine::Step();
  EXPECT_TRUE(Screen::Save(testing::TempDir() + "gallery.png"));
  EXPECT_LT(Interface::BatchCount(), 12);
  const uint32_t changes = Interface::Changes();
  for (int i = 0; i < 3; ++i) Engine::Step();
  EXPECT_EQ(Interface::Changes(), changes) << "an unchanged window costs nothing";
  Engine::Stop();
}

}  // namespace
