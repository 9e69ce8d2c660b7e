// Hit points of a fighter, a monster or a shield: the one number that counts. Who shows them looks here.
#pragma once

#include "engine/base/fields.h"

class PlayerControllerManager;

class HpUtil {
 public:
  explicit HpUtil(float max) : cur(max), Max(max), beginMax(max) {}
  HpUtil(PlayerControllerManager& fighter, float max);

  float Cur() const;
  void SetCur(float hp);  // never below 0; a fighter's body shows it
  bool IsDie() const;
  bool IsReliving() const;  // on his way back into the fight
  float GetProportion() const;

  // Damage and healing of a fighter. Counts only on the client that runs the fighter, which may die of it.
  void Add(int AttackID, int killSkillID, float count);
  void Add(float count);  // of monsters and shields: what 0 means is their affair
  void ReliveHp();

 private:
  float cur;

 public:
  float Max;
  float beginMax;  // what Max goes back to when a buff ends
  FIELDS(cur, Max, beginMax)

 private:
  Ref<PlayerControllerManager> pcm;
};
