// Behaviour trees: one core for trees that are written in C++ and for tree assets.
//
//   using namespace tree;
//   using R = RobotActor;
//   const TreeNode refill = IfElse([](R& r) { return r.curRobotStatue == DynamicChange; },
//                                  Do(&R::AttackOnceToInkIn),
//                                  Do(&R::InkIn));
//   const bool registered = Register("RobotRoot", Sequence(
//       Do([](R& r) { r.FindNearestArmyTarget(r.alertDistance); }),
//       Selector(Sequence(Do(&R::IsHasEnoughInkToAttack), Do(&R::SkillEBTStatus)), refill)));
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ref.h"

// Invalid is what an operation answers after a fault; it counts as Failure.
enum class Status : uint8_t { Invalid, Success, Failure, Running };

// One place in a tree, shared by all agents that run it. What an agent remembers of it lies in the agent.
struct TreeNode {
  enum Kind : uint8_t {
    Leaf,
    Sequence,  // goes on at the child that was running
    Selector,  // likewise
    IfElse,    // the condition is tested on entry, its branch then kept
    Parallel,  // runs all children in each tick and judges afterwards: one failure fails, all at once succeed
    Chance,    // one child by weight, kept until it finishes
    WaitFrames,
    Not
  } kind = Leaf;
  std::function<Status(Tracked& agent)> run;  // of Leaf, and the condition of IfElse
  std::function<void()> start, end;           // of Leaf: around its runs, `end` also when it is broken off
  std::vector<TreeNode> children;
  std::vector<int> weights;  // of Chance, one per child
  int frames = 0;

  // Conditions left of what is running can break it off: those of the node itself, and those at its beginning while a
  // later sibling runs. Trees written in C++ leave this out.
  bool isCondition = false, watchesOwn = false, watchesLater = false;
  size_t place = 0;  // in the agent's memory
};

// Runs a tree for one agent. Any operation of the tree may stop it, load another one or end its own agent.
class TreeAgent {
 public:
  explicit TreeAgent(Tracked& self) : self(self) {}
  // False when there is no such tree. `forced` starts at the root even if it is the same tree.
  bool Load(std::string_view tree, bool forced = false);
  void Load(std::shared_ptr<const TreeNode> tree);
  // From the root, or from where the last tick stopped. Never two passes in one tick.
  Status Tick();
  // Breaks off what is running; the next tick starts at the root.
  void Stop();

  // Puts a finished tree into the form that agents run.
  static std::shared_ptr<const TreeNode> Prepare(TreeNode root);

 private:
  struct Memory {
    int at = 0;            // Leaf: 1 while it runs; else what the kind has to remember, 0 at the start
    bool started = false;  // since the pass of its parent began
    bool held = false;     // its leading conditions did when it was last run or tested
  };
  enum class Answer : uint8_t { No, Yes, Unknown };

  Status Run(const TreeNode& node);
  Status RunKind(const TreeNode& node, Memory& own);
  Status RunInOrder(const TreeNode& node, Memory& own);
  Answer Test(const TreeNode& node);
  bool HeldWhenItFailed(const TreeNode& node) const;
  void End(const TreeNode& node, bool forget);

  Ref<Tracked> self;
  std::shared_ptr<const TreeNode> root, next;
  std::vector<Memory> memory;
  bool ticking = false, stopped = false;
};

// Robots' rules count ticks: 30 a second, whatever the frame rate.
class TickClock {
 public:
  bool Due();  // asked once per frame

 private:
  double next = 0;
};

namespace tree {

// The class that a member function or a lambda of one parameter works on, and what it answers.
template <class Call>
struct Operation : Operation<decltype(&Call::operator())> {};
template <class Self, class Result>
struct Operation<Result (Self::*)()> {
  using Agent = Self;
};
template <class Self, class Result>
struct Operation<Result (Self::*)() const> {
  using Agent = Self;
};
template <class Lambda, class Self, class Result>
struct Operation<Result (Lambda::*)(Self&) const> {
  using Agent = Self;
};

// An operation of the agent. Its Status counts, or its bool; anything else is a success.
template <class Call>
TreeNode Do(Call call) {
  using Agent = typename Operation<Call>::Agent;
  TreeNode node;
  node.run = [call](Tracked& self) {
    Agent& agent = static_cast<Agent&>(self);
    using Result = std::invoke_result_t<const Call&, Agent&>;
    if constexpr (std::is_same_v<Result, Status>)
      return std::invoke(call, agent);
    else if constexpr (std::is_same_v<Result, bool>)
      return std::invoke(call, agent) ? Status::Success : Status::Failure;
    else
      return std::invoke(call, agent), Status::Success;
  };
  return node;
}
TreeNode Always(Status status);
TreeNode WaitFrames(int frames);  // running for so many ticks, then success

template <class... Nodes>
TreeNode Composite(TreeNode::Kind kind, Nodes... children) {
  TreeNode node{.kind = kind};
  (node.children.push_back(std::move(children)), ...);
  return node;
}
template <class... Nodes>
TreeNode Sequence(Nodes... children) {
  return Composite(TreeNode::Sequence, std::move(children)...);
}
template <class... Nodes>
TreeNode Selector(Nodes... children) {
  return Composite(TreeNode::Selector, std::move(children)...);
}
template <class... Nodes>
TreeNode Parallel(Nodes... children) {
  return Composite(TreeNode::Parallel, std::move(children)...);
}
template <class Condition>
TreeNode IfElse(Condition condition, TreeNode then, TreeNode otherwise) {
  TreeNode node = Composite(TreeNode::IfElse, std::move(then), std::move(otherwise));
  node.run = Do(condition).run;
  return node;
}
struct Weighted {
  int weight;
  TreeNode node;
};
TreeNode Chance(std::vector<Weighted> choices);

// In a static of the tree's .cpp.
bool Register(std::string_view name, TreeNode root);

}  // namespace tree
