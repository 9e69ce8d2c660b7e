// What everything that teaches is made of: waits for what the player has to do, and hints that show him how. It stands
// on the window that teaches, and a step reads like what happens in it:
//
//   Routine Walk(Ref<Lesson> l) {
//     l->PointAt("Vortex");
//     l->Pitch(-15);
//     co_await l->Enters("Landing");
//   }
//
// Places, marks and targets are nodes of the map, so that a map can move them.
#pragma once

#include <string>

#include "engine/scene/component.h"
#include "fight/fighter/BasePlayerMode.h"
#include "ui/UIWrapper.h"

// A place of a map, as a box around its node.
class AreaTrigger : public Component {
 public:
  Vec3 size{4, 3, 4};  // metres
  FIELDS(size)
  bool Holds(Vec3 point) const;

  // One that can be anywhere: `action` runs once when the own fighter comes in. The next one takes its place.
  static void Show(Vec3 pos, Vec3 size, std::function<void()> action);
  void OnFrame() override;

 private:
  static inline Ref<AreaTrigger> Instance;
  std::function<void()> TriggerCallBack;
};

class Lesson : public Component {
 public:
  FIELDS()

  // Until he has done it
  Routine Enters(std::string area);
  // So many of the targets below that node; 0: all. Hidden ones come one after the other. `tells` hears how many it
  // were.
  Routine Beats(std::string group, size_t count, std::function<void(size_t beaten)> tells = {});
  Routine Bombs(std::string group);              // a grenade hurts one of them, or nobody is left to be hurt
  Routine Aims(std::string target, bool fires);  // at it; the weapon fires by itself while he does
  Routine Paints(std::string points);            // the ground below each of that node's children; those go out
  Routine Becomes(SelfMode form);
  Routine Does(int operation);  // uses that control; see GameDelegateMgr's DoOperation
  Routine UsesUltimate();       // which is full now

  // What shows him how, until the step ends
  void Show(const char* mark);     // a node of the map that is hidden until then
  void PointAt(const char* mark);  // shows it, with an arrow above the fighter
  void Pulse(Ref<UIWrapper> button);
  void Pitch(float degrees);  // where the camera looks; below 0: down
  void EndStep();

  void OnDisabled() override { EndStep(); }

  static Ref<SceneObject> Node(const std::string& name);  // of the map, hidden ones too; empty when there is none

 private:
  std::vector<Ref<SceneObject>> shown;
  std::vector<std::pair<Ref<SceneObject>, Vec3>> pulsing;  // and their sizes before
};
