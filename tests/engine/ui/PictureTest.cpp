/*
 * Runs the real engine offscreen and looks at what it draws: one test fills a gallery window and
 * keeps its picture, the other swaps pictures in and out and watches the texture memory. Neither
 * has a fixture, so each starts the engine, makes the interface root before it looks up the
 * canvas, steps frames by hand and stops the engine at its end.
 */
#include "engine/assets/files.h"
#include "engine/assets/templates.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "places.h"
#include "tests/Fixture.h"
#include "ui/UIService.h"

namespace {

// Every widget and a model in one window, drawn without a display. Look at the picture after a change of the look.
TEST(Picture, EveryWidget) {
  Engine::Start({.drawing = true, .offscreen = true, .width = 1280, .height = 720, .title = ""});
  Interface::MakeRoot();
  const Ref<SceneObject> root = SceneObject::FindPath("Canvas/UIParent");
  const std::string file = std::string(SOURCE_FOLDER) + "/tests/engine/ui/gallery.xml";
  std::vector<TemplateFault> faults;
  const auto gallery = Templates::Parse(Files::ReadText(file).value(), "gallery.xml", nullptr, &faults);
  // Reports every fault with its file and line and then goes on, so one run shows them all.
  for (const TemplateFault& fault : faults) ADD_FAILURE() << fault.file << ":" << fault.line << ": " << fault.text;
  const Ref<SceneObject> window = SceneObject::Copy(*gallery, root);
  window->GetRect()->Fill();

  const Ref<RecycledList> list = window->GetBelow<RecycledList>();
  // Indices start at 0 and the hats repeat after five: row 7 wears hats[2] and is named number 8.
  list->fill = [](int index, Ref<SceneObject> row) {
    constexpr const char* hats[] = {"hat_octopus", "hat_pirate", "hat_cat", "hat_crown", "hat_shark"};
    row->Find("Icon")->Get<Image>()->SetSprite(UIService::GetUISprite(hats[index % 5]));
    row->Find("Name")->Get<Text>()->Set(Format("第{}名选手", index + 1));
  };
  list->SetCount(1000);
  const char* const weapons[] = {"gun_2", "brush_3", "bubble_4", "sniper_5"};
  const auto& cells = window->Find("Panel/Right/Grid")->Children();
  // The grid in gallery.xml may have at most four cells, as weapons has only four names to index.
  for (size_t i = 0; i < cells.size(); ++i) cells[i]->Get<Image>()->SetSprite(UIService::GetUISprite(weapons[i]));
  const auto person = Templates::Parse(R"(<model><use part="figures/Person"/></model>)", "person", nullptr);
  const Ref<SceneObject> model = SceneObject::Copy(*person, {});
  model->SetEulerDegrees({0, 160, 0});
  window->GetBelow<Stage>()->Show(model);

  for (int i = 0; i < 3; ++i) Engine::Step();
  KeepPicture("gallery.png");
  EXPECT_LT(Interface::BatchCount(), 12);
  // Taken after the window has had three steps to settle. Three more steps without any input must
  // leave the counter where it is.
  const uint32_t changes = Interface::Changes();
  for (int i = 0; i < 3; ++i) Engine::Step();
  EXPECT_EQ(Interface::Changes(), changes) << "an unchanged window costs nothing";
  Engine::Stop();
}

// Windows that are opened again and again read their pictures anew.
TEST(Picture, TakesThePlaceOfOneThatIsGone) {
  Engine::Start({.drawing = true, .offscreen = true, .width = 200, .height = 100, .title = ""});
  Interface::MakeRoot();
  // The image fills the whole parent, so the pixel read at the centre of the 200 by 100 screen
  // belongs to it.
  const auto window = Templates::Parse("<window><image anchors='fill'/></window>", "window", nullptr);
  const Ref<Image> image = SceneObject::Copy(*window, SceneObject::FindPath("Canvas/UIParent"))->GetBelow<Image>();
  // Sixty pictures are more than two pages can take (2 x 25), so the places of earlier ones must
  // be used again if memory is to stay level.
  constexpr int Side = 400, Many = 60;  // a page of the atlas takes 25
  int64_t before = 0;
  for (int i = 0; i < Many; ++i) {
    // Tops out at 59 * 4 = 236 and so fits a byte. Each round has its own shade, which would
    // expose a stale picture.
    const auto shade = static_cast<uint8_t>(i * 4);
    const auto texture = Texture::Make(Side, Side);
    std::vector<uint8_t> pixels(size_t{Side} * Side * 4, 255);
    // Steps over whole pixels of four bytes and sets only the first, red; the others stay at 255.
    for (size_t at = 0; at < pixels.size(); at += 4) pixels[at] = shade;
    texture->Write(pixels);
    image->SetSprite(Sprite::Of(texture));
    Engine::Step();
    // The colour is a fraction of one, so it is scaled to 255 and may be off by one from rounding.
    EXPECT_NEAR(Screen::Picture()->Pixel(100, 50).r * 255, shade, 1);
    // Measured once the third picture has been drawn. The 57 that follow must not raise it.
    if (i == 2) before = Texture::MemoryInUse();
  }
  EXPECT_EQ(Texture::MemoryInUse(), before);
  Engine::Stop();
}

}  // namespace
