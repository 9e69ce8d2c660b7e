/*
 * Checks how behaviour trees pass ticks to their children, keep their place while a child runs,
 * and are loaded. Each test loads a tree of operations into a robot's agent, sets the answers
 * those operations give, and compares the letters written down with the expected order. Operations
 * look up their answer when they are ticked, so a test can change it between two ticks without
 * loading the tree again.
 */
#include "engine/behaviour/tree.h"

#include "engine/base/random.h"
#include "tests/Fixture.h"

namespace {

using namespace tree;

// An agent whose operations answer what the test wants, and are written down.
class Robot : public Tracked {
 public:
  std::map<char, Status> answers;
  std::string told;
  bool flag = false;
  TreeAgent agent{*this};

  std::string Tick() {
    last = agent.Tick();
    // The exchange empties what the operations wrote, so each returned string covers one tick.
    return std::exchange(told, "");
  }
  Status last = Status::Invalid;
};

TreeNode Op(char name) {
  return Do([name](Robot& robot) {
    robot.told += name;
    const auto answer = robot.answers.find(name);
    return answer == robot.answers.end() ? Status::Success : answer->second;
  });
}

class TreeTest : public ClientTest {
 protected:
  void Load(TreeNode root) { robot.agent.Load(TreeAgent::Prepare(std::move(root))); }
  Robot robot;
};

TEST_F(TreeTest, SequencesAndSelectorsGoOnAtTheRunningChild) {
  Load(Sequence(Op('a'), Selector(Op('b'), Op('c')), Op('d')));
  robot.answers = {{'b', Status::Failure}, {'c', Status::Running}};
  EXPECT_EQ(robot.Tick(), "abc");
  EXPECT_EQ(robot.Tick(), "c");
  robot.answers['c'] = Status::Success;
  EXPECT_EQ(robot.Tick(), "cd") << "one pass, and never a second one";
  EXPECT_EQ(robot.last, Status::Success);
  robot.answers['a'] = Status::Invalid;
  EXPECT_EQ(robot.Tick(), "a");
  EXPECT_EQ(robot.last, Status::Failure);
}

TEST_F(TreeTest, IfElseTestsItsConditionOnEntryOnly) {
  // The condition clears the flag as it reads it, so a second look while 'a' is running would
  // choose 'b'.
  Load(IfElse([](Robot& robot) { return std::exchange(robot.flag, false); }, Op('a'), Op('b')));
  robot.flag = true;
  robot.answers['a'] = Status::Running;
  EXPECT_EQ(robot.Tick() + robot.Tick(), "aa");
  robot.answers['a'] = Status::Success;
  EXPECT_EQ(robot.Tick() + robot.Tick(), "ab");
}

TEST_F(TreeTest, ParallelRunsAllChildrenAndJudgesAfterwards) {
  Load(Parallel(Op('a'), Sequence(Op('b'), Op('c'))));
  robot.answers = {{'a', Status::Failure}, {'c', Status::Running}};
  EXPECT_EQ(robot.Tick() + robot.Tick(), "abcabc") << "the broken-off sibling starts anew";
  EXPECT_EQ(robot.last, Status::Failure);
  robot.answers['a'] = Status::Success;
  // The first tick is abc, with c still running; in the second, a starts again while the sequence
  // goes on at c.
  EXPECT_EQ(robot.Tick() + robot.Tick(), "abcac") << "a finished child starts again in the next tick";
  EXPECT_EQ(robot.last, Status::Running);
  robot.answers['c'] = Status::Success;
  robot.Tick();
  EXPECT_EQ(robot.last, Status::Success);
}

TEST_F(TreeTest, ChanceKeepsItsPickUntilItFinishes) {
  Random::Seed(5);
  Load(Chance({{25, Op('a')}, {50, Op('b')}, {0, Op('x')}}));
  robot.answers = {{'a', Status::Running}, {'b', Status::Running}};
  const std::string first = robot.Tick();
  for (int i = 0; i < 20; ++i) EXPECT_EQ(robot.Tick(), first);
  // Without answers the kept pick succeeds, so the next tick ends it and the later ones draw anew.
  robot.answers.clear();
  robot.Tick();
  std::string drawn;
  for (int i = 0; i < 3000; ++i) drawn += robot.Tick();
  // Weights 25 and 50 give 'a' one draw in three, so about 1000 of 3000.
  EXPECT_NEAR(std::count(drawn.begin(), drawn.end(), 'a'), 1000, 100);
  EXPECT_FALSE(Contains(drawn, "x"));
}

TEST_F(TreeTest, WaitingCountsTicks) {
  Load(Sequence(WaitFrames(3), Op('a')));
  EXPECT_EQ(robot.Tick() + robot.Tick() + robot.Tick(), "");
  EXPECT_EQ(robot.Tick(), "a");
  EXPECT_EQ(robot.Tick(), "");
}

TEST_F(TreeTest, AnOperationMayLoadAnotherTreeOrThrow) {
  Load(Parallel(Do([](Robot& robot) {
                  robot.told += 'a';
                  robot.agent.Load(TreeAgent::Prepare(Op('z')));
                }),
                Op('b')));
  EXPECT_EQ(robot.Tick(), "a") << "the old tree does no more";
  EXPECT_EQ(robot.Tick(), "z");
  // Using an empty Ref throws; the selector takes that as a failure and goes on to b, and one
  // entry is logged.
  Load(Selector(Do([](Robot&) { Ref<SceneObject>()->Destroy(); }), Op('b')));
  EXPECT_EQ(robot.Tick(), "b");
  EXPECT_EQ(TakeLog().size(), 1u);
}

TEST_F(TreeTest, TreesAreLoadedByName) {
  Register("TestRoot", Sequence(Op('a'), Op('b')));
  EXPECT_FALSE(robot.agent.Load("none"));
  EXPECT_TRUE(robot.agent.Load("TestRoot"));
  robot.answers['b'] = Status::Running;
  robot.Tick();
  // Loading the tree that is already running keeps its place at b, unless the second argument asks
  // for a fresh start.
  robot.agent.Load("TestRoot");
  EXPECT_EQ(robot.Tick(), "b");
  robot.agent.Load("TestRoot", true);
  EXPECT_EQ(robot.Tick(), "ab");
  Register("OtherRoot", Op('c'));
  robot.agent.Load("OtherRoot");
  robot.agent.Load("TestRoot");
  EXPECT_EQ(robot.Tick(), "ab") << "the last one counts";
}

}  // namespace
