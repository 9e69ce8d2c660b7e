/*
 * Pins down when hooks, routines, delayed calls, events and scene changes take effect, and what
 * ends them. Most object tests hang a Witness on a scene object; its hooks append lines to the
 * shared list told, and the test takes them out with Told() to compare both their text and their
 * order. Timing is driven by hand through RunFrames and RunSeconds, so an expectation placed
 * before the next run tells what happened inside the call itself.
 */
#include "tests/Fixture.h"

#include "engine/base/log.h"
#include "engine/scene/scenes.h"

namespace {

// Lives outside the fixture because a Witness has no pointer to the test it runs in.
std::vector<std::string> told;

// Tells which of its hooks ran.
class Witness : public Component {
 public:
  std::string name = "w";
  Ref<SceneObject> friendly;
  std::function<void()> inFrame;

  void OnCreated() override { Tell("created"); }
  void OnEnabled() override { Tell("enabled"); }
  void OnStarted() override { Tell("started"); }
  void OnFrame() override {
    // Counts before inFrame runs, so a step that throws is counted too; AFaultEndsOneCallOnly
    // needs this to see 3 frames on the broken object.
    ++frames;
    if (inFrame) inFrame();
  }
  void OnDisabled() override { Tell("disabled"); }
  void OnDestroyed() override { Tell("destroyed"); }
  // The template test expects both of these again in a copy, with friendly turned to the copy's
  // own child.
  FIELDS(name, friendly)

  int frames = 0;

 private:
  void Tell(const char* what) const { told.push_back(name + " " + what); }
};

class SceneTest : public ClientTest {
 protected:
  // The list outlives a single test, so lines left by an earlier one must go first.
  SceneTest() { told.clear(); }
  using Lines = std::vector<std::string>;
  // Empties the list as it hands it out, so each check sees just the lines since the one before.
  static Lines Told() { return std::exchange(told, {}); }
};

// Counts first and waits afterwards, so the first step falls into the call that starts it. After
// reaching the limit it still needs one more frame to notice and return.
Routine CountTo(int limit, int* count) {
  while (*count < limit) {
    ++*count;
    co_await NextFrame();
  }
}

Routine Outer(std::vector<int>* steps, int* count) {
  steps->push_back(1);
  co_await CountTo(3, count);
  steps->push_back(2);
  co_await Seconds(0.1);
  steps->push_back(3);
}

// Waits a frame first, so that the exception comes out of a later step and not out of
// StartRoutine.
Routine Throws() {
  co_await NextFrame();
  throw std::runtime_error("broken");
}

TEST_F(SceneTest, HooksRunInOrderAndStartComesBeforeTheFirstFrame) {
  const Ref<SceneObject> object = SceneObject::Make("a");
  const Ref<Witness> witness = object->Add<Witness>();
  EXPECT_EQ(Told(), (Lines{"w created", "w enabled"}));
  witness->name = "late";  // stored between creation and start
  RunFrames();
  EXPECT_EQ(Told(), (Lines{"late started"}));
  EXPECT_EQ(witness->frames, 1);
  object->SetActive(false);
  // The repeated call must change nothing: a single "late disabled" is expected at the end.
  object->SetActive(false);
  RunFrames();
  EXPECT_EQ(witness->frames, 1);
  // Destroy takes effect with the next frame, so the references still hold right after it;
  // DestroyNow does not wait.
  object->Destroy();
  EXPECT_TRUE(witness);
  RunFrames();
  EXPECT_FALSE(witness);
  EXPECT_FALSE(object);
  EXPECT_EQ(Told(), (Lines{"late disabled", "late destroyed"}));
}

TEST_F(SceneTest, InactiveObjectsWaitForTheirFirstActivation) {
  const Ref<SceneObject> parent = SceneObject::Make("parent");
  parent->SetActive(false);
  SceneObject::Make("child", parent)->Add<Witness>();
  RunFrames();
  EXPECT_EQ(Told(), Lines{});
  // Creation was put off along with enabling, and both are made up for inside this call, before
  // any frame.
  parent->SetActive(true);
  EXPECT_EQ(Told(), (Lines{"w created", "w enabled"}));
}

TEST_F(SceneTest, CopiesPointIntoThemselves) {
  const std::shared_ptr<SceneObject> source = SceneObject::MakeTemplate("Row");
  const Ref<SceneObject> inner = SceneObject::Make("inner", *source);
  source->Add<Witness>()->friendly = inner;
  source->Get<Witness>()->name = "copy";
  EXPECT_EQ(Told(), Lines{}) << "nothing runs in a template";
  const Ref<SceneObject> copy = SceneObject::Copy(*source);
  EXPECT_EQ(copy->Name(), "Row(Clone)");
  // A reference to something inside the template must lead to its counterpart inside the copy, not
  // back into the template.
  EXPECT_EQ(copy->Get<Witness>()->friendly, copy->Find("inner"));
  EXPECT_NE(copy->Get<Witness>()->friendly, inner);
  EXPECT_EQ(Told(), (Lines{"copy created", "copy enabled"}));
}

TEST_F(SceneTest, AFaultEndsOneCallOnly) {
  const Ref<Witness> broken = SceneObject::Make("broken")->Add<Witness>(),
                     fine = SceneObject::Make("fine")->Add<Witness>();
  // The empty reference makes every step of this object fail, while its neighbour must still get
  // all 3 frames.
  broken->inFrame = [] { Ref<SceneObject>()->SetActive(false); };
  RunFrames(3);
  EXPECT_EQ(fine->frames, 3);
  EXPECT_EQ(broken->frames, 3);
  const Lines log = TakeLog();
  ASSERT_FALSE(log.empty());
  EXPECT_THAT(log[0], testing::HasSubstr("OnFrame of \"broken\": used a missing SceneObject"));
}

TEST_F(SceneTest, AnObjectMayEndItselfInItsOwnStep) {
  const Ref<SceneObject> object = SceneObject::Make("a");
  const Ref<Witness> witness = object->Add<Witness>();
  // The function being run belongs to the component it destroys, and a second frame then has to
  // pass without the object.
  witness->inFrame = [object] { object->DestroyNow(); };
  RunFrames(2);
  EXPECT_FALSE(object);
  EXPECT_EQ(Told().back(), "w destroyed");
}

// Tries to slip out from under its parent while the parent is being destroyed, as disabling is
// part of that.
struct Leaver : Component {
  void OnDisabled() override { Object().SetParent(nullptr); }
};

TEST_F(SceneTest, NobodyLeavesAnObjectThatEnds) {
  const Ref<SceneObject> parent = SceneObject::Make("parent"), child = SceneObject::Make("child", parent);
  child->Add<Leaver>();
  parent->DestroyNow();
  EXPECT_FALSE(child);
  RunFrames();
}

TEST_F(SceneTest, RoutinesEndWithTheirHost) {
  const Ref<SceneObject> object = SceneObject::Make("host");
  const Ref<Witness> host = object->Add<Witness>();
  int count = 0;
  // The count goes to 1 here and up by one in each of 3 frames, which makes 4.
  const Running running = host->Run(CountTo(100, &count));
  EXPECT_EQ(count, 1) << "the first part runs inside the call";
  RunFrames(3);
  EXPECT_EQ(count, 4);
  object->SetActive(false);
  object->SetActive(true);
  RunFrames(3);
  EXPECT_EQ(count, 4) << "deactivation ends it for good";
  EXPECT_TRUE(running.Done());
  Scope scope;
  // Goes on from 4 and reaches 5 inside the call; closing the scope before the next frame keeps it
  // there.
  StartRoutine(scope, CountTo(100, &count));
  scope.Close();
  RunFrames(2);
  EXPECT_EQ(count, 5);
}

TEST_F(SceneTest, RoutinesAwaitRoutinesAndTimes) {
  Scope scope;
  std::vector<int> steps;
  int count = 0;
  StartRoutine(scope, Outer(&steps, &count));
  EXPECT_EQ(steps, (std::vector<int>{1}));
  EXPECT_EQ(count, 1);
  // CountTo makes 2 and 3 in the first two frames and returns in the third, where Outer goes
  // straight on to its second step. The 0.1 seconds that follow are three frames, so the last step
  // is missing after two and there after one more.
  RunFrames(3);
  EXPECT_EQ(steps, (std::vector<int>{1, 2}));
  RunFrames(2);
  EXPECT_EQ(steps.size(), 2u);
  RunFrames(1);
  EXPECT_EQ(steps.size(), 3u);
  StartRoutine(scope, Throws());
  // The exception ends the routine and leaves one line in the log instead of reaching the test.
  RunFrames(2);
  EXPECT_EQ(TakeLog().size(), 1u);
}

TEST_F(SceneTest, DelayedCallsSurviveDeactivationAndDieWithTheirObject) {
  const Ref<SceneObject> object = SceneObject::Make("a");
  const Ref<Witness> host = object->Add<Witness>();
  int calls = 0;
  host->After(0.1, [&] { ++calls; });
  object->SetActive(false);
  RunSeconds(0.2);
  EXPECT_EQ(calls, 1);
  // The object is still inactive. Calls at 0.1, 0.2 and 0.3 seconds add 3 to the 1 from before.
  Every(*host, 0.1, 0.1, [&] { ++calls; });
  RunSeconds(0.3);
  EXPECT_EQ(calls, 4);
  object->Destroy();
  RunSeconds(0.5);
  EXPECT_EQ(calls, 4);
}

TEST_F(SceneTest, EventsCallASnapshotButNeverADeadOwner) {
  Event<int> event;
  Scope first, second;
  std::vector<int> heard;
  // Closes the second owner and adds a listener in the middle of the same Raise. A -1 in the
  // result would mean that a closed owner was called, a 100 that the newcomer was called too
  // early.
  event.Add(first, [&](int value) {
    heard.push_back(value);
    second.Close();
    event.Add(first, [&](int) { heard.push_back(100); });
  });
  event.Add(second, [&](int) { heard.push_back(-1); });
  event.Raise(5);
  EXPECT_EQ(heard, (std::vector<int>{5}));
}

TEST_F(SceneTest, PlacesFollowTheirParents) {
  const Ref<SceneObject> parent = SceneObject::Make("parent"), child = SceneObject::Make("child", parent);
  parent->SetPosition({10, 0, 0});
  parent->SetEulerDegrees({0, 90, 0});
  // The yaw of 90 degrees turns (0, 0, 2) into (2, 0, 0), and the parent's 10 makes 12.
  child->SetLocalPosition({0, 0, 2});
  EXPECT_TRUE(Near(child->Position(), {12, 0, 0}, 1e-4f)) << "a positive yaw turns forward to the right";
  child->SetParent({}, Keep::World);
  parent->SetPosition({0, 0, 0});
  EXPECT_TRUE(Near(child->Position(), {12, 0, 0}, 1e-4f));
  // Without a parent its local position was (12, 0, 0); Keep::Local carries those numbers over,
  // whatever place they now mean.
  child->SetParent(parent, Keep::Local);
  EXPECT_TRUE(Near(child->LocalPosition(), {12, 0, 0}, 1e-4f));
}

// Stands in for the stored scenes: it knows one path and answers null for others, which makes Load
// fail and leaves the present scene alone.
std::shared_ptr<SceneObject> TwoObjects(std::string_view path) {
  if (path != "test.two") return nullptr;
  auto scene = SceneObject::MakeTemplate("scene");
  const Ref<SceneObject> first = SceneObject::Make("first", *scene), second = SceneObject::Make("second", *scene);
  first->Add<Witness>()->friendly = second;
  return scene;
}

TEST_F(SceneTest, LoadingASceneEndsTheOldOneButForKeptObjects) {
  const Ref<SceneObject> old = SceneObject::Make("old"), kept = SceneObject::Make("kept");
  kept->KeepAcrossScenes();
  Scenes::SetSource(TwoObjects);
  EXPECT_FALSE(Scenes::Load("test.none"));
  EXPECT_TRUE(old);
  TakeLog();
  EXPECT_TRUE(Scenes::Load("test.two"));
  EXPECT_FALSE(old);
  EXPECT_TRUE(kept);
  // The path "second" has no template name in front, so the template's children have become roots,
  // and the link between them was carried over to the new objects.
  EXPECT_EQ(SceneObject::FindActive("first")->Get<Witness>()->friendly, SceneObject::FindPath("second"));
}

}  // namespace
