// Tree assets: XML whose leaves are task classes, and the component that runs a copy of one.
//
//   <tree>
//     <selector>
//       <sequence><BtCFrozen/><BtAFrezon/></sequence>
//       <sequence>
//         <BtCShooting shootEnemy="$enemy"/>
//         <parallel><BtAShooting shootEnemy="$enemy"/><BtAShootingMove enemyTrans="$enemy"/></parallel>
//       </sequence>
//       <BtAPatrol/>
//     </selector>
//   </tree>
//
// Elements: sequence, selector, parallel, not, chance (each child with a weight), wait (frames) and every registered
// task. Attributes of a task set its FIELDS, "$name" binds a Variable. Conditions left of what is running are tested in
// each tick and break it off when their answer changes; watch="own", "later" or "none" on a sequence or selector
// narrows that to its own running child, to later siblings of itself, or to nothing.
#pragma once

#include <any>

#include "engine/behaviour/tree.h"
#include "engine/scene/component.h"

// A value that tasks of one tree share by its name; empty until the asset binds it.
template <class T>
class Variable {
 public:
  T& operator*() const { return *Get(); }
  T* operator->() const { return Get(); }
  explicit operator bool() const { return value != nullptr; }
  // Goes on with a value of its own.
  void Separate(T own) { value = std::make_shared<T>(std::move(own)); }

  // False when the name stands for a value of another type.
  bool Bind(std::any& shared) {
    if (!shared.has_value()) shared = std::make_shared<T>();
    const auto* known = std::any_cast<std::shared_ptr<T>>(&shared);
    if (known) value = *known;
    return known != nullptr;
  }

 private:
  T* Get() const {
    if (!value) ThrowMissing(__PRETTY_FUNCTION__);
    return value.get();
  }
  std::shared_ptr<T> value;
};

// A leaf. One object for each place in the tree and each copy of it.
class TreeTask : public Tracked {
 public:
  virtual void OnAwake() {}  // once, when the tree first starts
  virtual void OnStart() {}
  virtual Status OnUpdate() { return Status::Success; }  // each tick while it runs
  virtual void OnEnd() {}                                // it finished or was broken off
  virtual void OnReset() {}                              // the tree starts again
  SceneObject& Object() const { return *object; }

 private:
  friend class TreeRunner;
  Ref<SceneObject> object;
};
// One that only looks: it may be tested again without a new start while later tasks run.
class TreeCondition : public TreeTask {};

struct TaskType {
  std::string_view name;
  std::shared_ptr<TreeTask> (*make)();
  TypeGetter fields;
  bool (*bind)(TreeTask& task, std::string_view field, std::any& variable);
  bool isCondition;
};
void AddTaskType(const TaskType& type);

// One line in the task's .cpp: static const RegisterTask<BtAPatrol> registered;
template <class T>
struct RegisterTask {
  RegisterTask() {
    AddTaskType({TypeName<T>(), [] { return std::static_pointer_cast<TreeTask>(std::make_shared<T>()); }, &TypeOf<T>,
                 Bind, std::is_base_of_v<TreeCondition, T>});
  }
  static bool Bind(TreeTask& task, std::string_view field, std::any& variable) {
    bool bound = false;
    if constexpr (HasFields<T>)
      T::VisitFields(static_cast<T&>(task), [&]<class Member>(std::string_view name, Member& member) {
        if constexpr (requires { member.Bind(variable); })
          if (name == field) bound = member.Bind(variable);
      });
    return bound;
  }
};

class TreeAsset {
 public:
  // Null, with a log line, when the text is no XML.
  static std::shared_ptr<TreeAsset> Parse(std::string_view xml, std::string name);
  ~TreeAsset();
  const std::string name;

 private:
  friend class TreeRunner;
  struct Document;
  TreeAsset(std::string name, std::unique_ptr<Document> document);
  std::unique_ptr<Document> document;
};

// Runs a tree on its object, 30 ticks a second while it is enabled.
class TreeRunner : public Component {
 public:
  bool restartsWhenComplete = false;

  // Stops the old tree. The new one is a copy of its own; its tasks wake when it first starts.
  void SetTree(std::shared_ptr<const TreeAsset> tree);
  void StartTree();
  void StopTree();  // at once: every running task ends
  bool Running() const { return running; }

  void OnFrame() override;
  FIELDS(restartsWhenComplete)

 private:
  TreeAgent agent{*this};
  TickClock clock;
  std::vector<std::shared_ptr<TreeTask>> tasks;
  std::shared_ptr<const TreeNode> root;
  bool running = false, awake = false;
};
