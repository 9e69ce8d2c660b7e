/*
 * Checks the shipped figures against their controllers, by picture and by event. Moves opens the
 * bundle of controllers, and Figure parses a model that is copied for each use. DrawClips lays out
 * every clip of a controller on one sheet and makes sure its tracks find their nodes. The other
 * tests read each controller, pull its triggers and listen for the events that game code waits
 * for.
 */
#include "engine/anim/animator.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/assets/templates.h"
#include "engine/render/renderers.h"
#include "tests/Fixture.h"

namespace {

std::shared_ptr<Bundle> Moves() { return Bundle::Open(Files::Shipped() + "/Controllers/OverrideController.rs"); }

// A template and not yet part of a scene. Its root is only a wrapper, so users copy it and take
// the first child.
std::shared_ptr<SceneObject> Figure(std::string_view part) {
  return Templates::Parse(Format(R"(<model><use part="figures/{}"/></model>)", part), "figure", nullptr);
}

// Every clip of a figure at four moments. Look at the picture after a change. The book comes with a satchel.
void DrawClips(std::string_view part, const AnimController& moves, const std::string& file, float size) {
  const auto figure = Figure(part);
  constexpr int perRow = 5, moments = 4;
  // Rounded up, so a last row that isn't full counts: 12 clips make (12 + 4) / 5 = 3 rows.
  const int rows = (static_cast<int>(moves.clips.size()) + perRow - 1) / perRow;
  const Ref<SceneObject> sheet = SceneObject::Make("sheet");
  int index = 0;
  for (const auto& [name, clip] : moves.clips) {
    for (int moment = 0; moment < moments; ++moment) {
      const Ref<SceneObject> copy = SceneObject::Copy(*figure, sheet)->Child(0);
      // Each clip takes five columns, four for its moments and one as a gap. With five clips in a
      // row the columns run from 0 to 23, and taking off 12 puts them around the middle, from -12
      // to 11.
      const auto column = static_cast<float>(index % perRow * (moments + 1) + moment - 12);
      // Rows are centred too, the first on top: with three of them the factors are 1, 0 and -1.
      // Dividing index as a whole number gives the row.
      copy->SetPosition(
          {column * size, (static_cast<float>(rows - 1) * 0.5f - static_cast<float>(index / perRow)) * size * 1.9f, 0});
      copy->SetEulerDegrees({0, 145, 0});
      for (const AnimClip::Track& track : clip->tracks) {
        int found = 0;
        // The comma makes the walk go on after each node, so nodes of the same name are all
        // counted.
        copy->Walk([&](SceneObject& node) { return found += node.Name() == track.node, true; });
        // Compared as a number: a track needs exactly one node, so two of a name fail as well.
        // Only "Book" must have none.
        EXPECT_EQ(found, track.node != "Book") << name << " drives " << track.node;
      }
      // A machine of one layer and one state, so nothing can lead away from the clip being drawn.
      auto machine = std::make_shared<AnimController>();
      machine->clips[name] = clip;
      machine->layers.push_back({"", 1, {{AnimName(name), 0, {{name, {}}}, {}, {}}}, {}});
      copy->Get<Animator>()->SetController(machine);
      // A loop ends where it begins, so its moments are 0, 1/4, 1/2 and 3/4. Other clips are shown
      // at 0, 1/3, 2/3 and 1, with their last pose.
      copy->Get<Animator>()->Play(AnimName(name), 0, 0, static_cast<float>(moment) / (clip->loops ? 4.0f : 3.0f));
    }
    ++index;
  }
  const Ref<Camera> camera = SceneObject::Make("camera", sheet)->Add<Camera>();
  camera->orthographic = true;
  // At least 7 sizes, also for few rows. Taken as half the height, that makes half the width 12.6
  // sizes at 1800 by 1000, enough for all columns.
  camera->orthographicSize = std::max(static_cast<float>(rows) * size, 7 * size);
  camera->Object().SetPosition({0, size * 0.6f, -30});
  SceneObject::Make("sun", sheet)->Add<Light>()->Object().SetEulerDegrees({40, 30, 0});
  for (int i = 0; i < 2; ++i) Engine::Step();
  KeepPicture(file);
  // Copies, camera and sun all hang on the sheet, so the next drawing starts without them.
  sheet->DestroyNow();
}

TEST(Picture, EveryClip) {
  Engine::Start({.drawing = true, .offscreen = true, .width = 1800, .height = 1000, .title = ""});
  const std::shared_ptr<Bundle> moves = Moves();
  DrawClips("Person", *moves->Load<AnimController>("fighter"), "person.png", 1.1f);
  DrawClips("InkFish", *moves->Load<AnimController>("fish"), "fish.png", 1);
  Engine::Stop();
}

using FiguresTest = ClientTest;

TEST_F(FiguresTest, EveryControllerCanBeRead) {
  const std::shared_ptr<Bundle> moves = Moves();
  for (const std::string& name : moves->Names()) EXPECT_TRUE(moves->Load<AnimController>(name)) << name;
}

// Bombs leave the hand and skills begin at these events, so each action has to raise its own.
TEST_F(FiguresTest, ActionsRaiseTheirEvents) {
  // Events stand in the order in which they have to come, with one space between them.
  const struct {
    const char *controller, *trigger, *events;
  } cases[] = {
      {"CO_Boy_1", "Throw", "ThrowEvent"},
      {"CO_Boy_1", "StandThrow", "ThrowEvent"},
      {"CO_Girl_1", "DTSThrowAttack", "ThrowEvent"},
      {"CO_Boy_2", "Turret", "PlaceEvent"},
      {"CO_Boy_2", "Fenghou", "FengHouEvent"},
      {"CO_Boy_4", "HitFloor", "HitFloor"},
      {"CO_Boy_4", "HackerSkill", "HackerSkillEvent"},
      {"CO_Boy_5", "BiologicalBomb", "BiologicalBombUp BiologicalBombThrow"},
      {"CO_Boy_5", "Skill_Inkiness", "Skill_InkinessEvent"},
      {"CO_Boy_6", "Fearbomb", "FearBombThrow"},
      {"CO_Boy_6", "IceBomb", "IceBombThrow"},
      {"CO_Boy_6", "BlackHole", "BlackHole"},
      {"CO_Boy_6", "Skill1", "ActSkill1"},
      {"CO_Boy_6", "Clusterbomb", "ClusterBombEvent"},
      {"CO_Boy_1", "ChangeWeapon", "ChangeWeapon"},
      {"CO_Boy_3", "fireDown", "FireEndEvent"},
      {"fish", "Fly", "FishFly FishHumanFly"},
      {"change", "ToFish", "ShowFish"},
      {"change", "FToHuman", "ShowWeapon ShowPerson"},
      {"change", "ToHuman", "ShowGZ ShowPerson ShowWeapon Hide"},
  };
  const std::shared_ptr<Bundle> moves = Moves();
  const auto person = Figure("Person");
  for (const auto& [controller, trigger, events] : cases) {
    const Ref<SceneObject> figure = SceneObject::Copy(*person)->Child(0);
    const Ref<Animator> animator = figure->Get<Animator>();
    animator->SetController(moves->Load<AnimController>(controller));
    // Only the events of the case are listened to, so others don't disturb it. One that is
    // missing, doubled or out of order makes the text differ.
    std::string told;
    for (const std::string_view event : Split(events, " "))
      animator->On(event, *figure, [&told, event](const std::string&) { (told += told.empty() ? "" : " ") += event; });
    RunFrames(3);
    animator->Trigger(trigger);
    // The whole action has to raise its events within this time.
    RunSeconds(1.2);
    EXPECT_EQ(told, events) << controller << " " << trigger;
    // Takes the wrapper along with the figure, and the handlers go before the string they write
    // to.
    figure->Root()->DestroyNow();
  }
}

TEST_F(FiguresTest, AGunFiresAfterItsRiseEvenWhenTheButtonWasLetGo) {
  const Ref<SceneObject> figure = SceneObject::Copy(*Figure("Person"))->Child(0);
  const Ref<Animator> animator = figure->Get<Animator>();
  animator->SetController(Moves()->Load<AnimController>("CO_Boy_1"));
  int shots = 0;
  animator->On("FireEvent", *figure, [&](const std::string&) { ++shots; });
  animator->Set("Fire", true);
  animator->Set("zSpeed", 1.0f);
  RunFrames(1);
  // The button is down for a single frame. The shot must still come, once, and the arms on layer 1
  // must end in "Hold", while zSpeed keeps layer 0 moving.
  animator->Set("Fire", false);
  RunFrames(20);
  EXPECT_EQ(shots, 1);
  EXPECT_EQ(animator->State(1), "Hold");
  EXPECT_EQ(animator->State(0), "Move") << "the legs run on";
}

}  // namespace
