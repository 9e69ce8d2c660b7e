/*
 * Runs behaviour trees whose nodes are shared and never altered by a run; what an agent remembers
 * of a node lies in its own memory at the node's place. Tick takes over a waiting tree and passes
 * from Run to RunKind and, for sequences and selectors, RunInOrder, which uses Test to look again
 * at conditions already passed. End clears what has finished or was broken off. Operations may
 * call back into the agent in the middle of a pass, so `stopped` is asked again after such calls
 * and Running carries the way out up to Tick.
 */
#include "engine/behaviour/tree.h"

#include "engine/base/clock.h"
#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/base/random.h"

namespace {

// A static inside the function exists as soon as the first Register asks for it, whatever order
// the statics of other files are set up in.
std::map<std::string, std::shared_ptr<const TreeNode>, std::less<>>& Trees() {
  static std::map<std::string, std::shared_ptr<const TreeNode>, std::less<>> trees;
  return trees;
}

// Numbers a node before its children, the root being 0. Tick sizes the memory by Count, so both
// have to visit the same nodes.
void Number(TreeNode& node, size_t& count) {
  node.place = count++;
  for (TreeNode& child : node.children) Number(child, count);
}

size_t Count(const TreeNode& node) {
  size_t count = 1;
  for (const TreeNode& child : node.children) count += Count(child);
  return count;
}

// Whether a parent tests the conditions at the beginning of this child while a later one runs.
bool Watched(const TreeNode& parent, const TreeNode& child) {
  const TreeNode& inner = child.kind == TreeNode::Not ? child.children[0] : child;
  return inner.isCondition ? parent.watchesOwn : inner.watchesLater;
}

// With weights 1 and 3, a draw of 0 picks the first; a draw of 2 is not below 1, becomes 1 and
// picks the second. The last weight is not compared, so it takes whatever remains.
size_t Pick(const std::vector<int>& weights) {
  int sum = 0;
  for (const int weight : weights) sum += weight;
  int drawn = Random::Range(0, sum);
  size_t picked = 0;
  while (picked + 1 < weights.size() && drawn >= weights[picked]) drawn -= weights[picked++];
  return picked;
}

}  // namespace

std::shared_ptr<const TreeNode> TreeAgent::Prepare(TreeNode root) {
  auto tree = std::make_shared<TreeNode>(std::move(root));
  size_t count = 0;
  Number(*tree, count);
  return tree;
}

bool TreeAgent::Load(std::string_view tree, bool forced) {
  const auto found = Trees().find(tree);
  if (found == Trees().end()) return false;
  // A tree that waits for the next tick counts as the current one, so asking for it twice changes
  // nothing.
  if (forced || found->second != (next ? next : root)) Load(found->second);
  return true;
}

void TreeAgent::Load(std::shared_ptr<const TreeNode> tree) {
  Stop();
  // Only Tick swaps the tree: a pass under way still holds references into the old nodes and the
  // memory.
  next = std::move(tree);
}

void TreeAgent::Stop() {
  if (root && !stopped) End(*root, true);
  // Outside a tick this stays false, so that the next Tick runs; inside one it holds until Tick
  // has unwound.
  stopped = ticking;  // the tick under way does no more
}

Status TreeAgent::Tick() {
  if (ticking) return Status::Running;
  if (next) {
    root = std::exchange(next, nullptr);
    memory.assign(Count(*root), {});
  }
  if (!root) return Status::Failure;
  ticking = true;
  const Status status = Run(*root);
  ticking = stopped = false;
  return status;
}

Status TreeAgent::Run(const TreeNode& node) {
  if (stopped || !self) return Status::Running;
  Memory& own = memory[node.place];
  Status status = RunKind(node, own);
  if (stopped || status == Status::Running) return Status::Running;
  if (status == Status::Invalid) status = Status::Failure;
  // Has to come before End, which sets back the `at` that HeldWhenItFailed reads.
  own.held = status == Status::Success || HeldWhenItFailed(node);
  End(node, false);
  return status;
}

Status TreeAgent::RunKind(const TreeNode& node, Memory& own) {
  switch (node.kind) {
    case TreeNode::Leaf: {
      Status status = Status::Failure;
      Guarded("behaviour tree", [&] {
        const bool begins = own.at == 0;
        // Set before start is called, so that a Stop from within it still reaches the task's end.
        own.at = 1;
        own.started = true;
        if (begins && node.start) node.start();
        if (!stopped) status = node.run(*self);
      });
      return status;
    }
    case TreeNode::Sequence:
    case TreeNode::Selector:
      return RunInOrder(node, own);
    case TreeNode::IfElse:
      if (!own.at) {
        Status condition = Status::Failure;
        Guarded("behaviour tree", [&] { condition = node.run(*self); });
        own.at = condition == Status::Success ? 1 : 2;
      }
      return Run(node.children[static_cast<size_t>(own.at - 1)]);
    case TreeNode::Parallel: {
      bool failed = false, running = false;
      // No early exit: a child that succeeded while another runs is started again in the next
      // tick. After a failure, the End in Run breaks off those still running.
      for (const TreeNode& child : node.children) {
        const Status status = Run(child);
        failed |= status == Status::Failure;
        running |= status == Status::Running;
      }
      return failed ? Status::Failure : running ? Status::Running : Status::Success;
    }
    case TreeNode::Chance:
      if (!own.at) own.at = static_cast<int>(Pick(node.weights)) + 1;
      return Run(node.children[static_cast<size_t>(own.at - 1)]);
    case TreeNode::WaitFrames:
      // With 2 frames, `at` is 0 and 1 in two running ticks, and the third succeeds; 0 frames
      // succeed at once.
      return own.at++ < node.frames ? Status::Running : Status::Success;
    case TreeNode::Not: {
      const Status status = Run(node.children[0]);
      return status == Status::Success ? Status::Failure : status == Status::Failure ? Status::Success : status;
    }
  }
  return Status::Failure;
}

Status TreeAgent::RunInOrder(const TreeNode& node, Memory& own) {
  const bool all = node.kind == TreeNode::Sequence;
  if (!std::exchange(own.started, true))
    for (const TreeNode& child : node.children) End(child, true);
  // Children before `at` are done in this pass. In a sequence a No fails it at that child; in a
  // selector a change to Yes takes over. With `at` 2 and child 0 turning to Yes, children 0 to 2
  // are ended and the loop below runs child 0.
  for (int i = 0; i < own.at; ++i) {
    const TreeNode& child = node.children[static_cast<size_t>(i)];
    if (!Watched(node, child)) continue;
    const Answer answer = Test(child);
    if (stopped) return Status::Running;
    const bool held = std::exchange(memory[child.place].held, answer == Answer::Yes);
    if (all && answer == Answer::No) {
      own.at = i;
      return Status::Failure;
    }
    // A branch that failed although its conditions held has to wait until they hold anew.
    if (all || held || answer != Answer::Yes) continue;
    for (int later = i; later <= own.at; ++later) End(node.children[static_cast<size_t>(later)], true);
    own.at = i;
  }
  const Status goesOn = all ? Status::Success : Status::Failure;
  for (; own.at < static_cast<int>(node.children.size()); ++own.at) {
    const Status status = Run(node.children[static_cast<size_t>(own.at)]);
    if (status != goesOn) return status;
  }
  return goesOn;
}

// Of a node that has just failed: whether an action failed, and not one of the conditions before it.
bool TreeAgent::HeldWhenItFailed(const TreeNode& node) const {
  const auto held = [this](const TreeNode& child) { return memory[child.place].held; };
  switch (node.kind) {
    case TreeNode::Leaf:
      return !node.isCondition;
    case TreeNode::Sequence:
      // `at` is the child that failed. If a condition failed, the result is false and the branch
      // may take over once it holds; if the action behind it failed, it is true and the branch
      // waits.
      return held(node.children[static_cast<size_t>(memory[node.place].at)]);
    case TreeNode::Selector:
      return std::any_of(node.children.begin(), node.children.end(), held);
    default:
      return false;
  }
}

// Whether the conditions at the beginning of a node hold now. Runs them without starting them anew.
TreeAgent::Answer TreeAgent::Test(const TreeNode& node) {
  if (stopped || !self) return Answer::Unknown;
  switch (node.kind) {
    case TreeNode::Leaf: {
      if (!node.isCondition) return Answer::Unknown;
      Answer answer = Answer::No;
      Guarded("behaviour tree", [&] {
        // Sets `started` but not `at`, so a condition that was merely tested gets no call of its
        // end.
        if (!std::exchange(memory[node.place].started, true) && node.start) node.start();
        if (!stopped && node.run(*self) == Status::Success) answer = Answer::Yes;
      });
      return answer;
    }
    case TreeNode::Not: {
      const Answer answer = Test(node.children[0]);
      return answer == Answer::Yes ? Answer::No : answer == Answer::No ? Answer::Yes : answer;
    }
    case TreeNode::Sequence: {
      // Yes, Yes and then an action give Yes; an action in front gives Unknown, as nothing can be
      // said without running it.
      Answer all = Answer::Unknown;
      for (const TreeNode& child : node.children) {
        const Answer answer = Test(child);
        if (answer == Answer::Unknown) break;
        all = answer;
        if (answer == Answer::No) break;
      }
      return all;
    }
    case TreeNode::Selector:
      for (const TreeNode& child : node.children)
        if (const Answer answer = Test(child); answer != Answer::No) return answer;
      return Answer::No;
    default:
      return Answer::Unknown;
  }
}

// Ends what runs in and below a node. `forget` also drops what is known of its conditions.
void TreeAgent::End(const TreeNode& node, bool forget) {
  for (const TreeNode& child : node.children) End(child, forget);
  Memory& own = memory[node.place];
  // Set back before the callback, so that a Stop from within `end` doesn't call it a second time.
  const bool ran = std::exchange(own.at, 0) != 0;
  if (forget || node.kind != TreeNode::Leaf) own.started = false;
  if (forget) own.held = false;
  if (ran && node.end) Guarded("behaviour tree", node.end);
}

bool TickClock::Due() {
  constexpr double period = 1.0 / 30;
  const double now = Time::Now();
  // A frame up to a quarter period early, about 8 ms, still counts.
  if (now < next - period / 4) return false;
  // Counting on from the planned time keeps the rate even. After a gap the missed ticks are
  // dropped: planned for 1.0 and asked at 1.5, the next is due at about 1.517.
  next = std::max(next + period, now + period / 2);
  return true;
}

namespace tree {

TreeNode Always(Status status) {
  TreeNode node;
  node.run = [status](Tracked&) { return status; };
  return node;
}

TreeNode WaitFrames(int frames) { return {.kind = TreeNode::WaitFrames, .frames = frames}; }

TreeNode Chance(std::vector<Weighted> choices) {
  TreeNode node{.kind = TreeNode::Chance};
  for (Weighted& choice : choices) {
    node.weights.push_back(choice.weight);
    node.children.push_back(std::move(choice.node));
  }
  return node;
}

bool Register(std::string_view name, TreeNode root) {
  // A name that is already taken keeps its first tree, and the answer is false.
  return Trees().emplace(name, TreeAgent::Prepare(std::move(root))).second;
}

}  // namespace tree
