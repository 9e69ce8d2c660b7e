// Tower push as the fight server decides it: what towers and cores can bear, whom they shoot at, who gets the cannon.
#pragma once

#include <optional>
#include <vector>

#include "fight/link/TowerDownProtocol.h"

namespace host {

class TowerPush {
 public:
  // From the room's owner, five numbers for each object: its place among all, its row, and where it stands. First the
  // cores, the left one first, then the left and the right towers, and the cannon.
  void Place(const std::vector<int16_t>& objects);

  struct Opponent {
    int seat;
    Vec3 place;
  };
  void Step(double now, const std::vector<Opponent>& fighters);  // seconds of the fight; those who live
  void Hit(int seat, Vec3 place, float harm);                    // what stands there, for hit points
  void HasBeaten(int seat);                                      // an opponent
  float HarmOf(int loc) const;                                   // one shot of a tower, in hit points

  // What somebody wants of the cannon, and what everybody hears of it; nothing when he mayn't.
  GameObject::Ptr Operate(int seat, const GameObject& wish);

  void Tell(TowerDownProtocol& record) const;
  int Left(int side) const;  // in percent, 1 left, 0 right

 private:
  struct Thing {
    int loc = 0, gun = 0;
    Vec3 place{0};
    float most = 1, hitPoints = 1, reach = 0;
    double shootsAt = 0;
    std::optional<Vec3> target;  // of this picture's shot
    float Share() const { return hitPoints / most; }
  };
  struct Home : Thing {
    float energy = 0;
    std::vector<Thing> guards;
    bool IsOpen() const;  // no tower protects it
  };
  Thing* At(int loc);
  void Strike();

  Home homes[2];  // by side
  int sitter = 0, target = 0;
  double now = 0, sitsSince = 0, strikesAt = 0;  // the last: when the cannon's shot gets there; 0: there is none
};

}  // namespace host
