// The monsters of the running fight, and what its fighters found.
#pragma once

#include <vector>

#include "fight/monsters/MonsterCtrl.h"

class MonstersManager {
 public:
  static inline std::vector<Ref<MonsterCtrl>> MonsterList;  // in the order in which they came
  static void AddMonster(MonsterCtrl& monster);
  // Gives those of a layout their ids, also to those that come later: the same on all clients.
  static void Number(const SceneObject& layout);
  static void RemoveMonster(const MonsterCtrl& monster);
  static Ref<MonsterCtrl> Find(int userId);
  static Ref<MonsterCtrl> FindTold(int userId);  // the same of one that somebody's client speaks of
  static bool IsGone(
      const Ref<SceneObject>& object);  // a beaten monster, or all of a group; bodies stay a little longer
  // Those that ultimates look for: alive, and none where towers are pushed.
  static std::vector<Ref<MonsterCtrl>> Targets();

  static inline int GoldCount = 0, GoldKeyCount = 0;  // of the own player
  static void AddGold(int count);
  static void AddGoldKey(int count);
};
