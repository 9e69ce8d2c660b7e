#include "tests/Fixture.h"

#include "engine/render/particles.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"

namespace {

Ref<SceneObject> Node(const char* name, Ref<SceneObject> parent, Rectangle area) {
  const Ref<SceneObject> node = SceneObject::Make(name, parent);
  node->SetLayer(5);
  const Ref<Rect> rect = node->Add<Rect>();
  rect->SetSizeDelta(area.Size());
  rect->SetAnchoredPosition(area.Centre());
  return node;
}

TEST(Picture, Window) {
  Engine::Start({.drawing = true, .offscreen = true, .width = 1280, .height = 720, .title = ""});
  Interface::MakeRoot();
  const Ref<SceneObject> root = SceneObject::FindPath("Canvas/UIParent");
  const Ref<SceneObject> eye = SceneObject::Make("Main");
  eye->SetTag("MainCamera");
  eye->Add<Camera>()->mask = ~(1u << 5);
  eye->SetPosition({0, 3, -8});
  eye->LookAt({0, 0.5f, 0});
  const Ref<SceneObject> floor = SceneObject::Make("floor");
  floor->Add<MeshVisual>()->mesh = Mesh::Plane({20, 20}, 4);
  floor->Get<MeshVisual>()->OwnMaterial().Set("_Color", Colour{0.8f, 0.85f, 0.9f, 1});
  const std::shared_ptr<Mesh> meshes[] = {Mesh::Box(Vec3(1.5f), 0.3f), Mesh::Sphere(0.8f), Mesh::Capsule(0.4f, 1.8f),
                                          Mesh::Cylinder(0.8f, 0.3f, 1.5f)};
  const Colour colours[] = {Colour::Hex("#ff7a1a"), Colour::Hex("#2fd0c8"), Colour::Hex("#ff3d7f"),
                            Colour::Hex("#7a5cff")};
  for (int i = 0; i < 4; ++i) {
    const Ref<SceneObject> object = SceneObject::Make("shape");
    object->SetPosition({(i - 1.5f) * 2.2f, 1, 0});
    object->Add<MeshVisual>()->mesh = meshes[i];
    object->Get<MeshVisual>()->OwnMaterial().Set("_Color", colours[i]);
  }
  const Ref<SceneObject> panel = Node("Panel", root, {{-200, 60}, {200, 220}});
  panel->Add<Image>()->SetColour(Colour::Hex("#203050c0"));
  const Ref<SceneObject> caption = Node("Text", panel, {{-190, 0}, {190, 70}});
  const Ref<Text> text = caption->Add<Text>();
  text->size = 30;
  text->outline = Colour::Hex("#101830");
  text->Set("墨水大作战 <color=#ffa200>Ink</color>");
  const Ref<SceneObject> small = Node("Small", panel, {{-190, -70}, {190, 0}});
  small->Add<Text>()->Set("每位选手都有自己的颜色，喷满地面就能赢！Paint the map, 2026.");
  const Ref<SceneObject> pie = Node("Pie", root, {{-450, -250}, {-350, -150}});
  pie->Add<Image>()->filled = true;
  pie->Get<Image>()->fillMethod = FillMethod::Radial360;
  pie->Get<Image>()->fillOrigin = 2;
  pie->Get<Image>()->SetFill(0.7f);
  for (int i = 0; i < 3; ++i) Engine::Step();
  EXPECT_TRUE(Screen::Save(testing::TempDir() + "window.png"));
  Engine::Stop();
}

}  // namespace
