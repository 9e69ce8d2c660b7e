// Shows what lies about in a battle royale, dresses fighters in what they took, and tells the player what is within his
// reach.
#pragma once

#include <map>
#include <optional>

#include "data/CharacterRecords.h"
#include "data/DtsRows.h"
#include "engine/scene/component.h"

class DTSMapItemManager : public Component {
 public:
  static inline Ref<DTSMapItemManager> Instance;
  // What the player can take where he stands: one box, or one loose thing.
  static std::vector<CharacterItem> Near();
  std::vector<Vec3> boxes;  // about him, the nearest first
  FIELDS()

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  using Key = std::pair<bool, int>;  // a box by its number, or a loose thing by its own
  static Key KeyOf(const DTSItem& item) { return {item.Boxid != 0, item.Boxid ? item.Boxid : item.Index}; }
  Routine CreatItems();
  Routine PreLoadWeaponAndSkills();
  void Show(Key key);
  void DTSFightItemUDPChangeCallBack(const std::vector<DTSItem>& changes);
  void DTSFightPlayerEquipChangeCallBack(const std::vector<uint8_t>& seats);
  void DTSFightItemChangeCallBack(const DTSMapItemData& point);
  Ref<SceneObject> CreateItemBox(const DTSMapItemData& point);
  std::vector<const DTSItem*> In(Key key) const;
  void LookAround();

  std::map<Key, Ref<SceneObject>> shown;
  // Places of which the room tells as a whole: by their numbers, what is left there, and what shows it.
  std::map<int, std::pair<std::vector<DTSItemData>, Ref<SceneObject>>> points;
  std::optional<Key> near;
  std::vector<CharacterItem> told;  // what lies there
};
