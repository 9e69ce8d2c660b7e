// What a gun spills while it fires: a drop that flies with each shot, and now and then a drip ahead of the fighter.
#pragma once

#include "engine/base/maths.h"

class PlayerControllerManager;
struct Skill;
struct SkillMessage;

class InkSpill {
 public:
  // `dripsAtMuzzle`: instead of a drop that wouldn't fly.
  explicit InkSpill(bool dripsAtMuzzle = false) : dripsAtMuzzle(dripsAtMuzzle) {}
  // The same for every client, by the shot's number: how far its spilt ink flies.
  static float getRandowValue(int messageIndex);
  void Begin() { fDis = 1; }
  // `leap`: how often the gun's reach a drop may fly. `drips`: how far ahead of the fighter it drips.
  void FireWithInkLeakage(PlayerControllerManager& fighter, const SkillMessage& shot, const Skill& gun, float leap,
                          float drips);

 private:
  bool dripsAtMuzzle;
  float fDis = 1;  // of the next drip, ahead of the fighter
};
