// The last exercise of the training: enemies come out of two doors, a new one for each that was beaten, until the
// player has beaten six.
#pragma once

#include <array>

#include "engine/scene/component.h"

class NewerTrainMonsterManager : public Component {
 public:
  static constexpr int All = 6;
  std::vector<Ref<SceneObject>> Monsters;  // one for each door; copies of it come out
  std::vector<Ref<SceneObject>> Doors;     // they slide up
  FIELDS(Monsters, Doors)

  void CreateEnemy();
  int KillNum() const;
  Event<int> Killed;  // with their number; 0 at the start
  bool IsComplete() const { return _killNum >= All; }
  void OnFrame() override;

 private:
  Routine Transport(size_t door);
  std::array<Ref<SceneObject>, 2> out;
  std::array<bool, 2> busy{};  // one is coming, or was counted
  int created = 0, _killNum = 0;
  bool runs = false;
};
