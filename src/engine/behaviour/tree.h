// Behaviour trees: one core for trees that are written in C++ and for tree assets.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum class Status : uint8_t { Failure, Success, Running };

class TreeAgent;

// One place in a tree; shared by all agents that run it. What an agent remembers of it lies in the agent.
struct TreeNode {
  enum Kind : uint8_t {
    Action,
    Condition,
    Sequence,
    Selector,
    IfElse,
    Parallel,
    Chance,
    WaitFrames,
    Not,
    AlwaysSuccess,
    AlwaysFailure,
    Repeat,
  } kind = Action;
  std::string name;
  std::function<Status(void* self)> run;  // of Action and Condition
  std::vector<TreeNode> children;
  std::vector<int> weights;  // of Chance, one per child
  int frames = 0;
};

class TreeAgent {
 public:
  explicit TreeAgent(void* self) : self(self) {}
  // False when there is no such tree.
  bool Load(std::string_view tree, bool forced = false);
  Status Tick();
  void Stop();

  static void Register(std::string_view name, TreeNode root);

 private:
  void* self;
  const TreeNode* root = nullptr;
  struct Memory;
  std::vector<int> memory;
};
