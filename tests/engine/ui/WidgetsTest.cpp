/*
 * Drives the widgets as a player would, with fingers and keys at given places, and checks what
 * they report, hold and show. Node builds visible nodes, Listen puts an Ear on them, and all ears
 * write into one list of the fixture, so the order across nodes can be tested. Input is handled in
 * frames, so a test has to run frames between an action and its check. ListTest adds a scrolling
 * list on top of the same fixture.
 */
#include "engine/base/random.h"
#include "engine/device/device.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "tests/Fixture.h"

namespace {

using testing::ElementsAre;

// Says what happened to it.
class Ear : public DragHandler {
 public:
  std::string name;
  // Belongs to the fixture and must outlive the ear. While it is null, nothing is noted.
  std::vector<std::string>* heard = nullptr;
  std::function<void()> onDown;
  void OnPointerDown(const PointerEvent& event) override {
    Say("down", event);
    // Runs after the note is made, and last, because the callback may destroy this very ear.
    if (onDown) onDown();
  }
  void OnPointerUp(const PointerEvent& event) override { Say("up", event); }
  void OnPointerExit(const PointerEvent& event) override { Say("exit", event); }
  void OnPointerClick(const PointerEvent& event) override { Say("click", event); }
  void OnDragBegan(const PointerEvent& event) override { Say("drag", event); }
  void OnDragEnded(const PointerEvent& event) override { Say("end", event); }

 private:
  void Say(const char* what, const PointerEvent& event) {
    // Gives lines such as "high0 down": the node's name, the finger's number and the event.
    if (heard) heard->push_back(Format("{}{} {}", name, event.finger, what));
  }
};

class WidgetsTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    MakeInterface();
    // Can be found only once MakeInterface has run.
    root = SceneObject::FindPath("Canvas/UIParent");
  }
  // A visible node around a point of the screen's middle.
  Ref<SceneObject> Node(const char* name, Vec2 place, Vec2 size, Ref<SceneObject> parent = {}) {
    const Ref<SceneObject> node = SceneObject::Make(name, parent ? parent : root);
    node->Add<Rect>()->SetSizeDelta(size);
    node->GetRect()->SetAnchoredPosition(place);
    node->Add<Image>();
    return node;
  }
  Ref<Ear> Listen(Ref<SceneObject> node) {
    const Ref<Ear> ear = node->Add<Ear>();
    ear->name = node->Name();
    ear->heard = &heard;
    return ear;
  }
  static Vec2 Pixel(Vec2 units) { return Interface::ToPixels(units); }
  // Runs frames after the press and again after the release, so each has taken effect before the
  // next step of a test.
  void Tap(Vec2 units) {
    Pointers::Down(0, Pixel(units));
    RunFrames();
    Pointers::Up(0);
    RunFrames();
  }
  // Hands over the list and leaves it empty, so each check sees only what happened since the last
  // one.
  std::vector<std::string> Heard() { return std::exchange(heard, {}); }

  Ref<SceneObject> root;
  std::vector<std::string> heard;
};

// Rectangles

TEST_F(WidgetsTest, RectanglesAreRightAtAnyTime) {
  const Ref<SceneObject> panel = Node("Panel", {100, 50}, {200, 100});
  const Ref<SceneObject> inner = Node("Inner", {}, {}, panel);
  Rect& rect = *inner->GetRect();
  rect.SetAnchors({0, 0}, {1, 0.5f});
  rect.SetOffsetMin({10, 5});
  rect.SetOffsetMax({-20, 0});
  // The anchors span the panel's full width and half its height: 200 - 10 - 20 = 170 and 50 - 5 =
  // 45.
  EXPECT_EQ(rect.Size(), Vec2(170, 45));
  Vec3 corners[4];
  rect.WorldCorners(corners);
  EXPECT_EQ(corners[0], Vec3(10, 5, 0));
  EXPECT_EQ(corners[2], Vec3(180, 50, 0));

  panel->GetRect()->SetWidth(300);
  // Only the width follows: 300 - 10 - 20 = 270.
  EXPECT_EQ(rect.Size(), Vec2(270, 45)) << "a stretched child follows";
  const Vec3 before = inner->LocalPosition();
  inner->SetLocalPosition(before + Vec3(7, 0, 0));
  EXPECT_EQ(rect.Size(), Vec2(270, 45)) << "moving keeps the size";
  // The left offset moves along with the node, 10 + 7 = 17.
  EXPECT_EQ(rect.OffsetMin(), Vec2(17, 5));
  rect.SetHeight(80);
  EXPECT_EQ(rect.Size(), Vec2(270, 80));
  EXPECT_NEAR(inner->LocalPosition().y, before.y, 1e-4f) << "the pivot stays";
}

// Fingers

TEST_F(WidgetsTest, TheTopmostNodeIsPressed) {
  // The two overlap from -50 to 100, and the one made later lies on top. The first taps at 50 hit
  // both.
  const Ref<SceneObject> low = Node("low", {0, 0}, {200, 200}), high = Node("high", {50, 0}, {200, 200});
  Listen(low), Listen(high);
  // Has no ear of its own and covers the tapped point, so the press must climb to its parent.
  Node("label", {0, 0}, {50, 50}, high);
  Tap({50, 0});
  EXPECT_THAT(Heard(), ElementsAre("high0 down", "high0 up", "high0 click")) << "a label hands on to its button";
  low->Add<Canvas>()->SetOrder(5);
  Tap({50, 0});
  EXPECT_THAT(Heard(), ElementsAre("low0 down", "low0 up", "low0 click")) << "its canvas lies higher";
  low->Add<Group>()->SetTakesTouches(false);
  Tap({50, 0});
  EXPECT_THAT(Heard(), ElementsAre("high0 down", "high0 up", "high0 click"));
  high->SetRotation(Euler(0, 180, 0));
  // Lies inside high, which reaches to 150, but beyond low, which ends at 100.
  Tap({140, 0});
  EXPECT_EQ(Heard().size(), 3u) << "mirrored nodes are hit where they are seen";
  const Ref<SceneObject> window = Node("window", {0, 0}, {60, 60});
  window->Add<Mask>();
  // Reaches from 50 to 150, while the mask around it ends at 30. The tap at 100 is on the node but
  // outside the mask.
  Listen(Node("far", {100, 0}, {100, 100}, window));
  // Taken away because it covers the tapped point too and would be heard instead.
  high->SetActive(false);
  Tap({100, 0});
  EXPECT_THAT(Heard(), ElementsAre()) << "what a mask hides can't be pressed";
}

TEST_F(WidgetsTest, WhatWentAwayUnderTheFingerIsNotClicked) {
  const Ref<SceneObject> button = Node("buy", {0, 0}, {100, 100});
  Listen(button);
  Pointers::Down(0, Pixel({0, 0}));
  RunFrames();
  button->SetActive(false);
  Pointers::Up(0);
  RunFrames();
  // The release is still told, so a button can undo its pressed look, but it isn't a click.
  EXPECT_THAT(Heard(), ElementsAre("buy0 down", "buy0 up")) << "hidden";
  button->SetActive(true);
  Pointers::Down(0, Pixel({0, 0}));
  RunFrames();
  // Made while the finger is down, and as the newest node it covers the button when the finger
  // lifts.
  Node("dialog", {0, 0}, {400, 400});
  Pointers::Up(0);
  RunFrames();
  EXPECT_THAT(Heard(), ElementsAre("buy0 down", "buy0 up")) << "covered";
}

TEST_F(WidgetsTest, EachFingerHasItsNode) {
  Listen(Node("stick", {-200, 0}, {100, 100}));
  Listen(Node("fire", {200, 0}, {100, 100}));
  Pointers::Down(0, Pixel({-200, 0}));
  Pointers::Down(1, Pixel({200, 0}));
  Pointers::Move(0, Pixel({0, 0}));
  RunFrames();
  // The finger moved to the middle, outside both nodes, yet its events still go to the node it
  // pressed first.
  EXPECT_THAT(Heard(), ElementsAre("stick0 down", "fire1 down", "stick0 exit", "stick0 drag"));
  // A fight ends while two fingers are on the screen.
  Pointers::SetManyFingers(false);
  Pointers::Up(1);
  Pointers::Up(0);
  RunFrames();
  // Fingers that were already down finish normally after the switch. The stick gets no click
  // because it was dragged.
  EXPECT_THAT(Heard(), ElementsAre("fire1 up", "fire1 click", "stick0 end", "stick0 up"));
  Pointers::Down(0, Pixel({-200, 0}));
  Pointers::Down(1, Pixel({200, 0}));
  RunFrames();
  EXPECT_THAT(Heard(), ElementsAre("stick0 down")) << "one finger only";
  // The setting belongs to Pointers and not to the fixture, so it is put back for whatever runs
  // next.
  Pointers::SetManyFingers(true);
}

TEST_F(WidgetsTest, AHandlerMayDestroyItsNodeAtOnce) {
  const Ref<SceneObject> node = Node("node", {0, 0}, {100, 100});
  const Ref<Ear> first = Listen(node);
  // The second ear on the same node must stay silent, because the first destroys the node before
  // its turn.
  Listen(node);
  first->onDown = [node] { node->DestroyNow(); };
  Tap({0, 0});
  EXPECT_THAT(Heard(), ElementsAre("node0 down"));
  EXPECT_FALSE(node);
}

// Widgets

TEST_F(WidgetsTest, ValuesStayInTheirRangeAndTellChangesOnce) {
  const Ref<Slider> slider = Node("slider", {0, 0}, {100, 20})->Add<Slider>();
  slider->whole = true;
  slider->max = 2.6f;
  std::vector<float> values;
  slider->changed.Add(scope, [&](float value) { values.push_back(value); });
  slider->Set(9);
  slider->Set(9);
  Tap({-48, 0});
  // Set(9) stops at 2, the highest whole number below 2.6, and the repeated call tells nothing.
  // The tap, 2 units from the left end, gives 0.
  EXPECT_THAT(values, ElementsAre(2, 0));

  const Ref<InputField> field = Node("field", {0, 100}, {100, 20})->Add<InputField>();
  field->kind = InputKind::Number;
  field->limit = 3;
  field->Set("房间 12-34");
  // Letters, space and dash are dropped before the limit counts: 1234 is left and cut to three.
  EXPECT_EQ(field->text, "123");
  const Ref<InputField> next = Node("next", {0, 130}, {100, 20})->Add<InputField>();
  Tap({0, 100});
  Keys::Press(Keys::Tab);
  RunFrames(2);
  Keys::Release(Keys::Tab);
  Keys::Type("墨");
  RunFrames(2);
  EXPECT_EQ(next->text, "墨") << "the tab key leads on";

  const Ref<SceneObject> choices = Node("choices", {0, 200}, {100, 20});
  choices->Add<ToggleGroup>();
  std::vector<Ref<Toggle>> toggles;
  for (int i = 0; i < 3; ++i) {
    toggles.push_back(Node("toggle", {100.0f * static_cast<float>(i), 0}, {50, 20}, choices)->Add<Toggle>());
    toggles.back()->group = choices->Get<ToggleGroup>();
  }
  toggles[0]->Set(true);
  // The second tap would switch a lone toggle off again. In a group the chosen one has to stay on.
  Tap({100, 200});
  Tap({100, 200});
  EXPECT_FALSE(toggles[0]->on);
  EXPECT_TRUE(toggles[1]->on) << "one of a group stays on";
}

// All in one frame: however slow the machine is, no key gets lost.
TEST_F(WidgetsTest, AFieldIsEditedAsOnAnyDesktop) {
  const Ref<InputField> field = Node("field", {0, 0}, {200, 30})->Add<InputField>();
  field->limit = 6;
  const auto keys = [](std::initializer_list<int> strokes) {
    // Presses and releases without a frame between them, so a whole series of strokes lands in one
    // frame.
    for (const int key : strokes) Keys::Press(key), Keys::Release(key);
  };
  // Holds one key, such as Shift, down while the others are struck.
  const auto with = [&](int held, std::initializer_list<int> strokes) {
    Keys::Press(held);
    keys(strokes);
    Keys::Release(held);
  };
  // Each step goes on from the text and caret the one before left, so their order matters. In the
  // first, the limit of 6 counts letters and not bytes: "ab中cde" gets in, and two backspaces leave
  // "ab中c". In the fourth, Left drops the selection and puts the caret at its start, so "1" goes
  // in front and replaces nothing.
  const std::pair<std::function<void()>, const char*> steps[] = {
      {[&] { Keys::Type("ab中cde多"), keys({Keys::Backspace, Keys::Backspace}); }, "ab中c"},
      {[&] { keys({Keys::Home, Keys::Delete, Keys::Right}), Keys::Type("文"); }, "b文中c"},
      {[&] { with(Keys::Shift, {Keys::Left, Keys::Left}), Keys::Type("x"); }, "x中c"},
      {[&] { keys({Keys::End}), with(Keys::Shift, {Keys::Home}), keys({Keys::Left}), Keys::Type("1"); }, "1x中c"},
      {[&] { with(Keys::Control, {'a'}), Keys::Type("新"); }, "新"},
      {[&] { keys({Keys::Tab}), Keys::Type("的"); }, "新的"},  // there is no other field
  };
  // Gives the field the focus; without it the strokes would not reach it.
  Tap({0, 0});
  for (const auto& [act, text] : steps) {
    act();
    RunFrames(1);
    EXPECT_EQ(field->text, text);
  }
  EXPECT_TRUE(Keys::Writing());
  keys({Keys::Enter});
  RunFrames(1);
  EXPECT_FALSE(field->Focused() || Keys::Writing());
}

TEST_F(WidgetsTest, ADropDownClosesWhenSomethingElseIsPressed) {
  const Ref<DropDown> menu = Node("menu", {0, 0}, {100, 20})->Add<DropDown>();
  menu->SetOptions({"一", "二", "三"});
  Tap({0, 0});
  // Stops the test here if the list didn't open, as the next tap needs it.
  ASSERT_TRUE(menu->Object().Find("Options"));
  Tap({0, -44});  // the second
  EXPECT_EQ(menu->value, 1);
  EXPECT_FALSE(menu->Object().Find("Options"));
  Tap({0, 0});
  // Far from the menu and its options, so it closes the list and leaves the value alone.
  Tap({300, 200});
  EXPECT_FALSE(menu->Object().Find("Options"));
  EXPECT_EQ(menu->value, 1);
}

// Lists

class ListTest : public WidgetsTest {
 protected:
  void SetUp() override {
    WidgetsTest::SetUp();
    const Ref<SceneObject> view = Node("view", {0, 0}, {200, 100});
    view->Add<Mask>();
    scroll = view->Add<ScrollView>();
    const Ref<SceneObject> content = SceneObject::Make("Content", view);
    // Hangs the content from the top edge at full width. Its y is therefore 0 at the start of the
    // list and grows as the list is scrolled down.
    content->Add<Rect>()->SetAnchors({0, 1}, {1, 1});
    content->GetRect()->SetPivot({0.5f, 1});
    content->GetRect()->SetSizeDelta({0, 0});
    content->GetRect()->SetAnchoredPosition({0, 0});
    scroll->content = content->GetRect();
    scroll->viewport = view->GetRect();
    list = view->Add<RecycledList>();
    list->scroll = scroll;
    list->cell = {100, 30};
    list->columns = 2;
    list->row = Node("row", {0, 0}, {100, 30}, content);
    // Tags each row object with the index it now shows, which lets ExpectRows compare place and
    // content. The counter shows how much work the list does.
    list->fill = [this](int index, Ref<SceneObject> row) {
      row->SetTag(std::to_string(index));
      ++fills;
    };
  }
  // Every place in sight shows the row that belongs there.
  void ExpectRows() {
    const float top = scroll->content->AnchoredPosition().y;
    std::map<std::pair<int, int>, int> shown;
    for (const SceneObject* row : scroll->content->Object().Children())
      if (row->ActiveSelf()) {
        const Vec2 place = row->GetRect()->AnchoredPosition();
        shown[{Truncate(place.x / 100 + 0.5f), Truncate(-place.y / 30 + 0.5f)}] = ToInt(row->Tag());
      }
    for (int index = 0; index < list->Count(); ++index) {
      const float y = static_cast<float>(index / 2) * 30;
      if (y + 30 <= top || y >= top + 100) continue;
      const auto found = shown.find({index % 2, index / 2});
      ASSERT_NE(found, shown.end()) << "row " << index << " is missing at " << top;
      ASSERT_EQ(found->second, index);
    }
    // No active row may show an index past the end, such as one left over after the count shrank.
    for (const auto& [place, index] : shown) ASSERT_LT(index, list->Count());
  }
  Ref<ScrollView> scroll;
  Ref<RecycledList> list;
  int fills = 0;
};

TEST_F(ListTest, ShowsTheRightRowsWhateverHappens) {
  // A fixed seed repeats the same moves in each run, so a failure can be reproduced.
  Random::Seed(3);
  for (int i = 0; i < 400; ++i) {
    switch (Random::Range(0, 4)) {
      case 0:
        // Mixes long lists with very short ones, where rows that were in use have to disappear.
        list->SetCount(Random::Range(0, 4) ? Random::Range(0, 2000) : Random::Range(0, 5));
        break;
      case 1:
        // The index may lie beyond the current count, which the list has to bear.
        list->ScrollTo(Random::Range(0, 2000));
        break;
      case 2:
        scroll->SetNormalised({0, Random::Range(0.0f, 1.0f)});
        break;
      default:
        scroll->Scroll({0, Random::Range(-200.0f, 200.0f)});
    }
    RunFrames(Random::Range(1, 4));
    ExpectRows();
    // An ASSERT inside ExpectRows only leaves that method, so the loop has to stop by itself.
    if (HasFatalFailure()) return;
  }
}

TEST_F(ListTest, AListCanGoSideways) {
  scroll->horizontal = true;
  scroll->vertical = false;
  // Puts the pivot at the left edge, so that x is 0 at the start and falls as the list moves on.
  scroll->content->SetPivot({0, 1});
  scroll->content->SetAnchoredPosition({0, 0});
  list->SetCount(99);
  // Sideways, the 2 counts the lines within a column: 99 cells need 50 columns of 100 units.
  EXPECT_EQ(scroll->content->Size().x, 5000);
  list->ScrollTo(40);
  RunFrames();
  EXPECT_EQ(scroll->content->AnchoredPosition().x, -2000);
  std::set<std::string> at;
  for (const SceneObject* row : scroll->content->Object().Children())
    if (row->ActiveSelf() && row->GetRect()->AnchoredPosition() == Vec2(2000, -30)) at.insert(row->Tag());
  // Index 40 begins column 20, at x 2000. The place one line down holds 20 * 2 + 1 = 41.
  EXPECT_EQ(at, std::set<std::string>{"41"});
}

TEST_F(ListTest, AThrownListRollsOutAndComesBackFromItsEnd) {
  list->SetCount(1000);
  Listen(list->scroll->content->Object().Child(1));
  RunFrames();
  // Forgets the rows filled at the start, so that only those of the throw are counted.
  fills = 0;
  Pointers::Down(0, Pixel({-50, -30}));
  for (int i = 0; i < 6; ++i) {
    RunFrames();
    // Moves 15 units a frame and 75 in all. The steady pace gives the list its speed when the
    // finger lifts.
    Pointers::Move(0, Pixel({-50, -30 + 15.0f * static_cast<float>(i)}));
  }
  Pointers::Up(0);
  RunFrames();
  const float released = scroll->content->AnchoredPosition().y;
  EXPECT_GT(released, 40);
  RunSeconds(3);
  EXPECT_GT(scroll->content->AnchoredPosition().y, released + 50) << "it rolls on";
  EXPECT_LT(fills, 60) << "only what comes into sight is filled";
  for (const std::string& what : Heard()) EXPECT_FALSE(what.ends_with("click")) << "a drag is no click";
  ExpectRows();

  // Goes back to the top, where pulling downwards leads out of the list.
  scroll->SetNormalised({0, 1});
  Pointers::Down(0, Pixel({-50, 0}));
  Pointers::Move(0, Pixel({-50, -20}));
  Pointers::Move(0, Pixel({-50, -80}));
  RunFrames();
  EXPECT_LT(scroll->content->AnchoredPosition().y, -10) << "it gives way beyond its end";
  Pointers::Up(0);
  RunSeconds(2);
  // Must be exactly 0 again, not merely close.
  EXPECT_EQ(scroll->content->AnchoredPosition().y, 0);
}

// Text

TEST_F(WidgetsTest, TagsStyleAndPlayersTagsDoNot) {
  const float one = Text::Advance(U'墨', 20);
  EXPECT_NEAR(one, 20, 1);
  // Three letters at 20 and one at 40, twice as wide, make five. Tags count in either case and
  // take no room themselves.
  EXPECT_NEAR(Text::Width("墨<Color=#ff0000>墨<SIZE=40>墨</size></COLOR>墨", 20), 5 * one, 0.01f);
  EXPECT_NEAR(Text::Width("墨\r\n", 20), one + Text::Advance(U'\n', 20), 0.01f) << "no box for carriage returns";
  const std::string name = "<size=90>墨</size>";
  float width = 0;
  // Adds up every letter of the tag itself, as Plain must keep them from being read as a style.
  for (const char32_t letter : ToCodepoints(name)) width += Text::Advance(letter, 20);
  EXPECT_NEAR(Text::Width(Plain(name), 20), width, 0.01f) << "it is shown as it was written";
}

// Down to three quarters of their size, and then with "…" where the room ends.
TEST_F(WidgetsTest, LongTextsShrinkALittleAndEndWithDots) {
  const Ref<SceneObject> node = SceneObject::Make("Text", root);
  node->Add<Rect>();
  const Ref<Text> text = node->Add<Text>();
  text->size = 20;
  text->shrink = true;
  constexpr struct {
    const char* text;
    bool wrap;
    Vec2 room;
    bool ends;
  } Rows[] = {{"海边的阿明", false, {100, 30}, false},
              {"一二三四五六", false, {100, 30}, false},  // just a little smaller
              {"一二三四五六七八", false, {100, 30}, true},
              {"一二三四五六七八", true, {100, 60}, false},
              {"一二三四五六七八九十一二三四五六七八九十", true, {100, 44}, true},
              {"墨", false, {2, 30}, false}};
  for (const auto& row : Rows) {
    text->wrap = row.wrap;
    text->Set(row.text);
    node->GetRect()->SetSizeDelta(row.room);
    const std::vector<Vec2> dots = text->PlacesOf(U'…');
    // Names the height as well, because two rows share the same text.
    EXPECT_EQ(dots.size(), row.ends ? 1u : 0u) << row.text << " " << row.room.y;
    for (const Vec2& place : dots) EXPECT_TRUE(node->GetRect()->Local().Holds(place)) << row.text;
  }
}

TEST_F(WidgetsTest, LinesBreakAsPeopleRead) {
  const Ref<Text> text = SceneObject::Make("text", root)->Add<Text>();
  // One unit more than five letters of 20 need, so rounding can't push the fifth onto a new line.
  text->Object().Add<Rect>()->SetSizeDelta({101, 100});
  const auto lines = [&](std::string_view words) {
    text->Set(words);
    // Takes 20 units for the first line and 24 for each further one, rounded to the nearest: a
    // height of 44 gives 2.
    return Truncate((text->Measure().y - 20) / 24 + 1.5f);
  };
  EXPECT_EQ(lines("一二三四五"), 1);
  EXPECT_EQ(lines("一二三四五六"), 2);
  EXPECT_EQ(lines("一二三四五。"), 2);
  // Wide enough for all the letters, so only the line breaks in the text count.
  text->Object().GetRect()->SetSizeDelta({400, 100});
  EXPECT_EQ(lines("一\n二\n三"), 3);
}

}  // namespace
