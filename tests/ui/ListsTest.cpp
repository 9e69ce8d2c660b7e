// Rows that fly in, and the slider beside their list.
#include "data/GameCache.h"
#include "engine/assets/templates.h"
#include "engine/ui/widgets.h"
#include "tests/Fixture.h"
#include "ui/TouchWidgets.h"
#include "ui/UIWarpContent.h"

namespace {

TEST_F(ClientTest, RowsFlyInAndTheirSliderGoesWithThem) {
  // Has to match the second number of `cell` in the template: row n comes to rest n * 50 below the
  // top.
  constexpr float Height = 50;
  MakeInterface();
  std::vector<TemplateFault> faults;
  const auto source = Templates::Parse(R"(<window name="Window">
    <scroll name="List" rect="0,0,300,400" components="UIWarpContent" row="Viewport/Content/Row" cell="300,50"><image name="Row"/></scroll>
    <use part="ListSlider" rect="160,0,400,12" scroll="/List"/>
  </window>)",
                                       "window", nullptr, &faults);
  for (const TemplateFault& fault : faults) ADD_FAILURE() << fault.line << ": " << fault.text;
  const Ref<SceneObject> window = SceneObject::Copy(*source, GameCache::UIParent);
  const Ref<UIWarpContent> list = window->GetBelow<UIWarpContent>();
  const Ref<Slider> slider = window->GetBelow<Slider>();
  const Ref<SceneObject> rows = list->scroll->content->Object();
  // Positions count upwards, so the sign is turned to get the distance below the top of the
  // content.
  const auto heightOf = [&](const char* row) { return -rows->Find(row)->GetRect()->AnchoredPosition().y; };

  list->SetOnInitializeItem({});
  list->FlyIn();
  list->Init(48);
  RunFrames(2);
  // At rest row 3 is at 150. Two frames after the start it must still be beyond 250.
  EXPECT_GT(heightOf("03"), 3 * Height + 100) << "on its way";
  list->Refresh();
  RunFrames();
  EXPECT_GT(heightOf("03"), 3 * Height + 50) << "filled again, it still is";
  list->ScrollTo(20);
  RunSeconds(2);
  for (const char* const row : {"20", "24", "27"})
    EXPECT_NEAR(heightOf(row), static_cast<float>(std::atoi(row)) * Height, 0.1f) << row;
  // 48 rows are 2400 high and 400 of that is in view, which leaves 2000 to scroll. Row 20 at the
  // top is 1000 of it, so 0.5.
  EXPECT_NEAR(slider->value, 0.5f, 0.01f);

  slider->Set(1);
  RunFrames(2);
  EXPECT_NEAR(heightOf("47"), 47 * Height, 0.1f) << "nothing flies any more";
  // The two scales run against each other: the slider's 1 is the scroll's 0, the end of the list.
  EXPECT_NEAR(list->scroll->Normalised().y, 0, 0.01f);
  // Three rows need 150 of 400, so there is nothing to scroll and the slider hides.
  list->Init(3);
  RunFrames(2);
  EXPECT_FALSE(slider->Object().Active());
}

}  // namespace
