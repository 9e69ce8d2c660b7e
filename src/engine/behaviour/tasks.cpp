/*
 * Turns behaviour tree XML into running trees. TreeAsset::Parse keeps the parsed document, and
 * each SetTree has a Copier walk it afresh, so that runners of one asset share neither nodes nor
 * tasks. Composite elements become nodes with children; other names are looked up among the types
 * given to AddTaskType, which must be there before SetTree, because an unknown name becomes a node
 * that always fails. StartTree wakes or resets the tasks and loads the root into the agent, and
 * OnFrame ticks it until it completes.
 */
#include "engine/behaviour/tasks.h"

#include <pugixml.hpp>

#include "engine/assets/bundle.h"
#include "engine/base/guard.h"
#include "engine/base/log.h"

struct TreeAsset::Document {
  pugi::xml_document xml;
};

namespace {

std::map<std::string_view, TaskType>& TaskTypes() {
  static std::map<std::string_view, TaskType> types;
  return types;
}

const std::map<std::string_view, TreeNode::Kind> composites = {
    {"sequence", TreeNode::Sequence}, {"selector", TreeNode::Selector}, {"parallel", TreeNode::Parallel},
    {"not", TreeNode::Not},           {"chance", TreeNode::Chance},     {"wait", TreeNode::WaitFrames},
};

// Makes one copy of an asset: its nodes, its tasks and the values that they share.
class Copier {
 public:
  explicit Copier(const std::string& file) : file(file) {}

  TreeNode Make(const pugi::xml_node& element) {
    const auto kind = composites.find(element.name());
    return kind == composites.end() ? MakeTask(element) : MakeComposite(element, kind->second);
  }

  std::vector<std::shared_ptr<TreeTask>> tasks;

 private:
  TreeNode MakeComposite(const pugi::xml_node& element, TreeNode::Kind kind) {
    TreeNode node{.kind = kind, .frames = element.attribute("frames").as_int()};
    for (const pugi::xml_node& child : element.children()) {
      if (child.type() != pugi::node_element) continue;
      node.children.push_back(Make(child));
      // Pushed together with the child, so that one index serves both lists.
      node.weights.push_back(child.attribute("weight").as_int(1));
    }
    const std::string_view watch = element.attribute("watch").as_string("both");
    // Without the attribute both are on; a text other than both, own or later turns both off.
    node.watchesOwn = watch == "both" || watch == "own";
    node.watchesLater = watch == "both" || watch == "later";
    const bool needsChild = kind == TreeNode::Not || kind == TreeNode::Chance;
    if (!needsChild || !node.children.empty()) return node;
    LogError("{}: <{}> is empty", file, element.name());
    return tree::Always(Status::Failure);
  }

  TreeNode MakeTask(const pugi::xml_node& element) {
    const auto found = TaskTypes().find(element.name());
    if (found == TaskTypes().end()) {
      LogError("{}: there is no task {}", file, element.name());
      return tree::Always(Status::Failure);
    }
    const TaskType& type = found->second;
    const std::shared_ptr<TreeTask> task = tasks.emplace_back(type.make());
    // MakeComposite reads the weight for the parent, so it is no field of the task.
    for (const pugi::xml_attribute& attribute : element.attributes())
      if (std::string_view(attribute.name()) != "weight" && !Set(type, *task, attribute.name(), attribute.value()))
        LogError("{}: {} takes no {}=\"{}\"", file, type.name, attribute.name(), attribute.value());
    TreeNode node;
    node.isCondition = type.isCondition;
    // The closures share ownership, so the task lives as long as its node, even after the runner
    // has cleared its list.
    node.start = [task] { task->OnStart(); };
    node.run = [task](Tracked&) { return task->OnUpdate(); };
    node.end = [task] { task->OnEnd(); };
    return node;
  }

  bool Set(const TaskType& type, TreeTask& task, std::string_view field, std::string_view text) {
    // Equal names within one copy reach the same entry, which the first use creates empty.
    if (text.starts_with("$")) return type.bind(task, field, variables[std::string(text)]);
    const Field* known = type.fields().Find(field);
    return known && FromText(known->type(), reinterpret_cast<char*>(&task) + known->offset, text);
  }

  const std::string& file;
  std::map<std::string, std::any> variables;
};

const AssetParser<TreeAsset> parser([](const Bytes& bytes, const std::string& name, Bundle&) {
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  // "patrol.xml" becomes "patrol"; a name without a dot stays whole.
  return std::static_pointer_cast<void>(TreeAsset::Parse(text, name.substr(0, name.rfind('.'))));
});

const RegisterComponent<TreeRunner> registered;

}  // namespace

void AddTaskType(const TaskType& type) { TaskTypes()[type.name] = type; }

TreeAsset::TreeAsset(std::string name, std::unique_ptr<Document> document)
    : name(std::move(name)), document(std::move(document)) {}
TreeAsset::~TreeAsset() = default;

std::shared_ptr<TreeAsset> TreeAsset::Parse(std::string_view xml, std::string name) {
  auto document = std::make_unique<Document>();
  const pugi::xml_parse_result parsed = document->xml.load_buffer(xml.data(), xml.size());
  // The tree is the first child of the document's first element. pugixml gives null nodes for
  // missing ones, so the chain also works on an empty document.
  if (parsed && document->xml.first_child().first_child())
    return std::shared_ptr<TreeAsset>(new TreeAsset(std::move(name), std::move(document)));
  LogError("tree {}: {}", name, std::string_view(parsed ? "it is empty" : parsed.description()));
  return nullptr;
}

void TreeRunner::SetTree(std::shared_ptr<const TreeAsset> tree) {
  // Stops the old tree while its nodes and tasks are still held. Clearing `awake` then makes
  // StartTree call OnAwake on the new tasks.
  StopTree();
  awake = false;
  root = nullptr;
  tasks.clear();
  if (!tree) return;
  Copier copier(tree->name);
  root = TreeAgent::Prepare(copier.Make(tree->document->xml.first_child().first_child()));
  tasks = std::move(copier.tasks);
  for (const auto& task : tasks) task->object = Object();
}

void TreeRunner::StartTree() {
  if (running || !root) return;
  running = true;
  const bool first = !std::exchange(awake, true);
  const auto all = tasks;  // a task may set another tree
  for (const auto& task : all) Guarded("behaviour tree", [&] { first ? task->OnAwake() : task->OnReset(); });
  agent.Load(root);
}

void TreeRunner::StopTree() {
  running = false;
  agent.Stop();
}

void TreeRunner::OnFrame() {
  if (!running || !clock.Due()) return;
  // Holding the old root keeps its address from being reused, so the comparison reliably shows
  // whether a task set another tree. `running` then belongs to that tree and is left alone.
  const std::shared_ptr<const TreeNode> ticked = root;
  if (agent.Tick() == Status::Running || ticked != root) return;
  // A stop during the tick has cleared `running`, and it stays cleared even when the tree
  // restarts.
  running = running && restartsWhenComplete;
}
