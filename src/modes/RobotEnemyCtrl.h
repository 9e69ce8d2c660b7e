// An enemy with the body of a player: it wears what he could wear, and shoots with a weapon of the shop.
#pragma once

#include "modes/PatrolMonster.h"

class RobotEnemyCtrl : public PatrolMonster {
 public:
  int sex = 1;                // as of players
  std::vector<int> equips{};  // items
  FIELDS_AFTER(PatrolMonster, sex, equips)
  void OnCreated() override;

 protected:
  void Play(std::string_view move) const override;
  void Walk(bool walks) const override;
};
