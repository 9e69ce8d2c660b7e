/*
 * Runs small behaviour trees tick by tick and checks which hooks are called, and in what order.
 * The test tasks write to the shared text told and take their results from the shared map answers,
 * so a test sets answers, ticks and compares the text. Trees are parsed from markup whose tags are
 * the names of the task classes.
 */
#include "engine/behaviour/tasks.h"

#include "tests/Fixture.h"

// Assets name these classes, so they stand in no namespace.
static std::string told;
// Read with [], so a name that is not listed gets the zero value of Status.
static std::map<std::string, Status> answers;

// Tells its hooks: "name+" woken, "name(" started, "name" updated, "name)" ended.
template <class Base>
class Told : public Base {
 public:
  std::string name;
  void OnAwake() override { told += name + "+ "; }
  void OnStart() override { told += name + "( "; }
  Status OnUpdate() override {
    told += name + " ";
    return answers[name];
  }
  void OnEnd() override { told += name + ") "; }
  FIELDS(name)
};
class TestAct : public Told<TreeTask> {};
class TestIs : public Told<TreeCondition> {};

class TestShares : public TreeTask {
 public:
  Variable<Vec3> place;
  Variable<float> time;
  float adds = 0;
  Status OnUpdate() override {
    place->x += adds;
    // With 2 and 1.5 added in turn, place first passes 3 at 3.5; before that, time reads as false.
    if (place->x > 3) time.Separate(1);
    told += Format("{} {} ", place->x, time ? "bound" : "free");
    return Status::Success;
  }
  FIELDS(place, time, adds)
};

namespace {

class TasksTest : public ClientTest {
 protected:
  static void SetUpTestSuite() {
    // Has to come before a tree is parsed, as the tags are looked up by class name.
    RegisterTask<TestAct>();
    RegisterTask<TestIs>();
    RegisterTask<TestShares>();
  }
  void SetUp() override {
    ClientTest::SetUp();
    runner = SceneObject::Make("robot")->Add<TreeRunner>();
  }
  void Start(const std::string& body) {
    runner->SetTree(TreeAsset::Parse("<tree>" + body + "</tree>", "test"));
    // A tree that has finished starts again in the next tick. Variables keep their values over
    // this.
    runner->restartsWhenComplete = true;
    runner->StartTree();
  }
  std::string Tick() {
    RunFrames();
    // Empties told as well, so each tick returns only its own calls.
    return std::exchange(told, "");
  }
  Ref<TreeRunner> runner;
};

constexpr auto yes = Status::Success, no = Status::Failure, busy = Status::Running;

TEST_F(TasksTest, ConditionsLeftOfARunningActionBreakItOff) {
  answers = {{"hurt", no}, {"hide", busy}, {"sees", yes}, {"shoot", busy}, {"walk", busy}};
  Start(R"(<selector>
    <sequence><TestIs name="hurt"/><TestAct name="hide"/></sequence>
    <sequence><TestIs name="sees"/><TestAct name="shoot"/></sequence>
    <TestAct name="walk"/></selector>)");
  // All tasks are woken when the tree starts, in tree order, even those whose turn may never come.
  EXPECT_EQ(told, "hurt+ hide+ sees+ shoot+ walk+ ");
  told.clear();
  // hurt fails, so hide is not reached. shoot is still running and has no closing bracket.
  EXPECT_EQ(Tick(), "hurt( hurt hurt) sees( sees sees) shoot( shoot ");
  EXPECT_EQ(Tick(), "hurt sees shoot ") << "tested again without a new start";
  answers["sees"] = no;
  // A bare "sees" is only a test of the condition. As it fails now, shoot is ended and the
  // selector goes on to walk.
  EXPECT_EQ(Tick(), "hurt sees shoot) walk( walk ");
  answers["sees"] = yes;
  // The earlier branch breaks off walk, and only then does sees run properly, with its start and
  // end.
  EXPECT_EQ(Tick(), "hurt sees walk) sees( sees sees) shoot( shoot ");
  answers["hurt"] = yes;
  // hurt stands before sees, so once it holds, sees is not even asked.
  EXPECT_EQ(Tick(), "hurt shoot) hurt( hurt hurt) hide( hide ");
}

TEST_F(TasksTest, ABranchThatFailedByItsActionWaitsUntilItsConditionHoldsAnew) {
  answers = {{"sees", yes}, {"shoot", no}, {"walk", busy}};
  Start(
      R"(<selector><sequence><TestIs name="sees"/><TestAct name="shoot"/></sequence><TestAct name="walk"/></selector>)");
  told.clear();
  Tick();
  // sees held all along, and it was shoot that failed. Entering again just because sees holds
  // would try shoot in each tick.
  EXPECT_EQ(Tick() + Tick(), "sees walk sees walk ");
  answers["sees"] = no;
  // One tick with the condition false is needed, so that it can turn true anew.
  Tick();
  answers["sees"] = yes;
  EXPECT_THAT(Tick(), testing::HasSubstr("walk) sees( sees sees) shoot( "));
}

// Whether it would go on there only shows when it is there.
TEST_F(TasksTest, AWayOutOfABranchKeepsNobodyFromEnteringIt) {
  // lost stays at no throughout. Inside the branch it is just one of two ways to go on, so its
  // failure must not count against entering once sees holds.
  answers = {{"sees", no}, {"lost", no}, {"shoot", busy}, {"walk", busy}};
  Start(R"(<selector>
    <sequence watch="later"><TestIs name="sees"/><selector><TestIs name="lost"/><TestAct name="shoot"/></selector></sequence>
    <TestAct name="walk"/></selector>)");
  Tick();
  answers["sees"] = yes;
  EXPECT_THAT(Tick(), testing::HasSubstr("shoot( "));
}

TEST_F(TasksTest, WatchingCanBeNarrowed) {
  answers = {{"finds", yes}, {"goes", busy}};
  Start(R"(<sequence watch="later"><TestIs name="finds"/><TestAct name="goes"/></sequence>)");
  Tick();
  answers["finds"] = no;
  // With watch="later" the condition can still break off what stands after the sequence, as above,
  // but is not asked again while the sequence's own action runs.
  EXPECT_EQ(Tick(), "goes ");
}

TEST_F(TasksTest, StoppingEndsTheRunningTasksAtOnceAndStartingAgainWakesNone) {
  answers = {{"a", busy}, {"b", busy}};
  Start(R"(<parallel><TestAct name="a"/><TestAct name="b"/></parallel>)");
  Tick();
  runner->SetEnabled(false);
  // Disabling only halts the tree; the tasks stay open until StopTree ends them, without waiting
  // for a frame.
  EXPECT_EQ(Tick(), "");
  runner->StopTree();
  EXPECT_EQ(std::exchange(told, ""), "a) b) ");
  runner->StartTree();
  runner->SetEnabled(true);
  // No "a+" or "b+": waking happens once per tree, not once per start.
  EXPECT_EQ(Tick(), "a( a b( b ");
}

TEST_F(TasksTest, TasksShareVariablesByName) {
  Start(R"(<sequence><TestShares place="$p" adds="2"/><TestShares place="$p" time="$t" adds="1.5"/></sequence>)");
  // Both tasks have the same $p: 0 + 2, then 2 + 1.5.
  EXPECT_EQ(Tick(), "2 free 3.5 bound ");
  EXPECT_EQ(Tick(), "5.5 bound 7 bound ") << "it restarts in the next tick and keeps its values";
  // $p is a Vec3 first and then a float. Both faults are logged, and neither stops the parsing.
  Start(R"(<sequence><TestShares place="$p"/><TestShares time="$p"/><Nothing/></sequence>)");
  EXPECT_EQ(TakeLog().size(), 2u) << "one name for two types, and an unknown task";
}

}  // namespace
