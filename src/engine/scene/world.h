// What runs in the scene: the engine's own book-keeping, of no use to game code.
#pragma once

#include <array>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/engine.h"

struct World {
  static World& Get();

  // Sets the effective activity below `roots` to what flags and ancestors say, and runs the hooks that follow from it:
  // all OnCreated first, then the rest.
  void UpdateActivity(const std::vector<SceneObject*>& roots);
  // Starts or stops the hooks of one component after a change of its flag or its object's activity.
  void UpdateRunning(Component& component);
  void Create(Component& component);

  void DestroyLater(SceneObject& object);
  void DestroyNow(SceneObject& object);
  void DestroyNow(Component& component);
  void Remove(Component& component);

  static SceneObject* MakeBare(std::string_view name, SceneObject* parent, bool inScene);
  // The source's tree as new objects in the scene, not active yet.
  static SceneObject* CopyBare(const SceneObject& source);

  void StartPending();
  void RunFrameHooks();
  void RunLateHooks();
  void RunFixedHooks();
  void RunApplicationHooks(void (Component::*hook)(), const char* name);
  void FinishDestroying();
  void Clear();  // ends everything
  void MarkRootsMoved();

  std::vector<SceneObject*> roots;

 private:
  enum { FrameList, LateList, FixedList, ApplicationList, ListCount };
  void Enlist(Component& component);
  void Delist(Component& component);
  void RunList(int list, void (Component::*hook)(), const char* name);

  std::array<std::vector<Component*>, ListCount> lists;
  bool lateListSorted = true;
  std::vector<Ref<Component>> toStart;
  std::vector<Ref<SceneObject>> toDestroy;
  std::vector<SceneObject*> deadObjects;  // ended, freed at the end of the frame: one of their methods may still run
  std::vector<Component*> deadComponents;
};

// Routines and delayed calls.
void RunRoutines();
void BeginFixedStepOfRoutines();
void RunFixedRoutines();
void RunEndOfFrameRoutines();
void RunMainThreadCalls();
void EndAllRoutines();
