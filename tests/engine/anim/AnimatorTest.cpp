/*
 * Drives a small figure of root, body and arm with a controller written as text, and checks
 * states, events and the places of nodes frame by frame. The fixture builds the figure, gives it
 * the controller and listens to the three events, which it collects in one string. Tests set
 * parameters or triggers, let frames pass with Run and compare what was told. The expected values
 * rest on 30 frames to a second.
 */
#include "engine/anim/animator.h"

#include "tests/Fixture.h"

namespace {

// Stand blends "still" and "run" by speed, from 0 to 2. Fly needs both fly and a kind above 1. A
// key is a time in seconds and a value, so "hop" is highest at 0.25 s; the "at" of a way out of a
// state is a share of its clip, so 1 is the end. The second layer may touch only the arm, though
// "shout" has a track for the body as well.
constexpr std::string_view machine = R"(
<controller floats="speed" ints="kind" bools="fly" triggers="hop shout">
  <layer>
    <state name="Stand" by="speed">
      <motion clip="still" at="0"/><motion clip="run" at="2"/>
      <go to="Hop" when="hop" blend="0"/><go to="Fly" when="fly kind>1" blend="0.2"/>
    </state>
    <state name="Hop" clip="hop"><go to="Stand" at="1" blend="0"/></state>
    <state name="Fly" clip="fly"><go to="Stand" when="!fly" blend="0"/></state>
  </layer>
  <layer mask="arm"><state name="None"><go to="Shout" when="shout" blend="0"/></state><state name="Shout" clip="shout"/></layer>
  <clip name="still" loops="true" seconds="1"><node name="body" move="0 0,0,0"/></clip>
  <clip name="run" loops="true" seconds="1"><node name="body" move="0 0,0,4"/></clip>
  <clip name="hop" seconds="0.5"><node name="body" move="0 0; 0.25 0,3,0; 0.5 0"/>
    <event at="0" name="Begin"/><event at="0.3" name="Land" argument="soft"/></clip>
  <clip name="fly" loops="true" seconds="0.2"><node name="body/arm" turn="0 0,90,0"/><event at="0.1" name="Flap"/></clip>
  <clip name="shout" loops="true" seconds="1"><node name="arm" turn="0 0,0,60"/><node name="body" move="0 9"/></clip>
</controller>)";

class AnimatorTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    root = SceneObject::Make("figure");
    body = SceneObject::Make("body", root);
    body->SetLocalPosition({0, 1, 0});
    arm = SceneObject::Make("arm", body);
    animator = root->Add<Animator>();
    animator->SetController(AnimController::Parse(machine, "machine", nullptr));
    for (const char* name : {"Begin", "Land", "Flap"})
      animator->On(name, *root, [this, name](const std::string& argument) { told += name + argument + " "; });
  }
  // Hands over the events and empties the string, so each check sees only those of its own frames.
  std::string Run(int frames) {
    RunFrames(frames);
    return std::exchange(told, "");
  }
  Ref<SceneObject> root, body, arm;
  Ref<Animator> animator;
  std::string told;
};

TEST_F(AnimatorTest, StatesFollowTheirParametersAndClipsDriveNodes) {
  animator->Set("speed", 1.0f);
  animator->Set("speed", 7);       // of another kind
  animator->Set("nothing", true);  // unknown
  Run(1);
  // A speed of 1 lies halfway between 0 and 2: half of run's 4 gives z 2, and y 1 is the body's
  // own place. The two wrong calls above have changed nothing.
  EXPECT_TRUE(Near(body->LocalPosition(), {0, 1, 2}, 1e-4f)) << "half of each clip, on top of its own place";
  animator->Trigger("hop");
  animator->Trigger("hop");
  // Eight frames are about a quarter of a second, near the top of the hop: 3 from the clip and 1
  // of its own make 4. Land, at 0.3 s, is still to come.
  EXPECT_EQ(Run(8), "Begin ");
  EXPECT_EQ(animator->State(), "Hop");
  EXPECT_NEAR(body->LocalPosition().y, 4, 0.1f);
  EXPECT_EQ(Run(9), "Landsoft ");
  EXPECT_EQ(animator->State(), "Stand");
  EXPECT_EQ(Run(20), "") << "a trigger set twice counts once";
}

TEST_F(AnimatorTest, ATriggerWaitsForATransitionThatUsesIt) {
  animator->Set("fly", true);
  animator->Set("kind", 2);
  Run(3);
  EXPECT_EQ(animator->State(), "Fly");
  // The blend takes 0.2 s, or six frames, so it still runs after three.
  EXPECT_TRUE(animator->InTransition());
  // No way out of Fly asks for "hop", so it stays set. Once fly is off, the figure passes through
  // Stand and hops from there.
  animator->Trigger("hop");
  Run(5);
  animator->Set("fly", false);
  Run(2);
  EXPECT_EQ(animator->State(), "Hop");
}

TEST_F(AnimatorTest, EventsComeOnceInEachPassAlsoInLongFrames) {
  animator->Set("fly", true);
  animator->Set("kind", 2);
  Run(1);
  const std::string flaps = Run(30);
  // One second holds five passes of the 0.2 s clip, each with one Flap. The long steps below also
  // add up to one second, and each covers half a pass.
  EXPECT_EQ(std::count(flaps.begin(), flaps.end(), 'F'), 5);
  for (int i = 0; i < 10; ++i) Engine::Step(0.1f);
  EXPECT_EQ(std::count(told.begin(), told.end(), 'F'), 5);
}

TEST_F(AnimatorTest, AFrozenOrLateStartLosesNoEventAndAddsNone) {
  animator->speed = 0;
  animator->Trigger("hop");
  // Time stands still, so even the event at 0 has to wait until speed is back.
  EXPECT_EQ(Run(3), "");
  animator->speed = 1;
  EXPECT_EQ(Run(3), "Begin ");
  // The start is a share of the clip: 0.8 of 0.5 s is 0.4 s, past Land at 0.3 s. Two frames more
  // don't reach the end.
  animator->Play("Hop", 0, 0, 0.8f);
  EXPECT_EQ(Run(2), "") << "what lies before the start is not played";
}

TEST_F(AnimatorTest, ShowingAgainRestartsAndHiddenOnesTakeNothing) {
  animator->Set("speed", 2.0f);
  animator->Trigger("hop");
  Run(3);
  root->SetActive(false);
  // Hiding and showing puts back the first state and the parameters, and a trigger set while
  // hidden is dropped, not kept.
  animator->Trigger("hop");
  root->SetActive(true);
  EXPECT_EQ(animator->State(), "Stand");
  EXPECT_EQ(animator->GetFloat("speed"), 0);
  Run(3);
  EXPECT_EQ(animator->State(), "Stand");
  root->SetActive(false);
  root->SetActive(true);
  animator->Trigger("hop");
  Run(1);
  EXPECT_EQ(animator->State(), "Hop") << "a trigger in the call that shows it counts";
  animator->SetController(nullptr);
  animator->Trigger("hop");
  Run(1);
  // Without a controller the state is empty, and a trigger does nothing.
  EXPECT_EQ(animator->State(), "");
}

TEST_F(AnimatorTest, LayersDriveOnlyWhatTheirMaskHolds) {
  animator->Trigger("shout");
  Run(1);
  EXPECT_NEAR(arm->LocalEuler().z, 60, 0.1f);
  // The clip moves the body too, but the mask keeps that track out.
  EXPECT_TRUE(Near(body->LocalPosition(), {0, 1, 0}, 1e-4f));
  animator->SetLayerWeight(1, 0.5f);
  Run(1);
  EXPECT_NEAR(arm->LocalEuler().z, 30, 0.1f);
}

TEST_F(AnimatorTest, ReparentedNodesAreFoundAgainAndOthersKeepWhatCodeWrites) {
  const Ref<SceneObject> belt = SceneObject::Make("belt", root);
  // Outside the root the arm is no longer driven. Below the belt it is found by its name again,
  // although its parent is another one.
  arm->SetParent({});
  animator->Trigger("shout");
  Run(1);
  EXPECT_NEAR(arm->LocalEuler().z, 0, 0.1f);
  arm->SetParent(belt, Keep::Local);
  belt->SetLocalEuler({5, 0, 0});
  Run(1);
  EXPECT_NEAR(arm->LocalEuler().z, 60, 0.1f);
  // No clip names the belt, so the angle set by code has to stay.
  EXPECT_NEAR(belt->LocalEuler().x, 5, 0.1f);
}

TEST_F(AnimatorTest, OverridesSwapClipsByName) {
  animator->Override("still", AnimClip::Parse(R"(<clip><node name="body" move="0 5,0,0"/></clip>)", "other"));
  Run(1);
  EXPECT_TRUE(Near(body->LocalPosition(), {5, 1, 0}, 1e-4f));
  // Setting the same controller again drops the override, and "still" is itself again.
  animator->SetController(animator->controller);
  Run(1);
  EXPECT_TRUE(Near(body->LocalPosition(), {0, 1, 0}, 1e-4f));
}

TEST_F(AnimatorTest, AnEventMayEndItsAnimator) {
  // The handler destroys the figure while its animator is still telling events. The Ref then reads
  // as empty.
  animator->On("Begin", *root, [this](const std::string&) { root->DestroyNow(); });
  animator->Trigger("hop");
  Run(2);
  EXPECT_FALSE(animator);
}

// In turn: a layer without states, a tag left open, a clip and a condition that don't exist, and a
// key with a time but no value. Each gives null and one line in the log, five in all.
TEST_F(AnimatorTest, BrokenTextsAreRefused) {
  for (const char* text :
       {"<controller><layer/></controller>", "<controller",
        R"(<controller><layer><state name="a" clip="none"/></layer></controller>)",
        R"(<controller><layer><state name="a"><go to="a" when="none"/></state></layer></controller>)"})
    EXPECT_EQ(AnimController::Parse(text, "broken", nullptr), nullptr);
  EXPECT_EQ(AnimClip::Parse(R"(<clip><node name="a" turn="0"/></clip>)", "broken"), nullptr);
  EXPECT_EQ(TakeLog().size(), 5u);
}

}  // namespace
