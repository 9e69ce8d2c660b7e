// What a main weapon is worth in the player's hands: harm against an opponent who stands still, and paint.
#pragma once

#include <vector>

#include "tests/fight/FightFixture.h"

struct Item;

class WeaponTest : public FightTest {
 protected:
  struct Harm {
    double perSecond = 0, kill = 0;  // seconds to `life`; 0: not within four
  };
  struct Paint {
    double perSecond = 0, perTank = 0;  // points
  };

  float life = 101;  // hit points

  static std::vector<const Item*> Kinds(bool royale = false);  // one weapon for each attack
  void Begin();                                                // a fight in which nobody else moves
  void Take(const Item& weapon);
  Harm Shoot(float metres, int tries);
  Paint Cover(double seconds);  // with endless ink; turning around, or walking where it rolls

 private:
  struct Trigger {
    bool down = false;
    double since = -1e9;
  };
  void Pull(Trigger& trigger) const;
  void LetGo(Trigger& trigger);
  void AimAt(Vec3 place);
  Ref<PlayerControllerManager> enemy;
  static constexpr Vec3 Stand{-40, 0.05f, -18}, Ahead{1, 0, 0}, Away{45, 2.2f, 10};
};
