// The map that is being built: its records, and what stands for them in the scene. Whatever changes one changes the
// other.
#pragma once

#include <map>

#include "engine/scene/component.h"
#include "modes/usermaps/UGCData.h"

// On everything that was put there.
class UGCItemController : public Component {
 public:
  int UGCID = 0;  // its record
  FIELDS(UGCID)
};

class EditedMap {
 public:
  UserMap map;
  void Begin(Ref<SceneObject> ugcitemTotals,
             std::optional<UserMap> known);  // without one: a place to start for each side
  void Show(const UserMap& other);           // instead of what is there

  // Steps back, of what lies on the map. Whoever changes something remembers what was before.
  void Remember();
  bool Undo();  // false: there is none
  bool IsChanged() const { return map != saved; }
  void Saved() { saved = map; }

  UGCData* Find(int id);
  Ref<SceneObject> Object(int id) const;
  int Add(int item, Vec3 place);  // with its partner, if it has one; 0 when there is no such thing, or no room for more
  void Move(int id, Vec3 place);
  void Turn(int id, float degrees);
  bool MayRemove(int id);                      // places to start stay
  void Remove(int id);                         // with its partner
  static int At(const Ref<SceneObject>& hit);  // what was hit; 0: the bare ground

 private:
  int Put(int item, Vec3 place);
  void Show(const UGCData& record);
  void Link(int id);  // draws the line to its partner anew
  void AddStarts();
  UserMap saved;
  std::vector<std::vector<UGCData>> past;
  Ref<SceneObject> ugcitemTotals;
  std::map<int, Ref<SceneObject>> objects, lines;  // by record; a line belongs to who names the other one
};
