// Tower push: the neutral cannon in the middle. A fighter whose core is full may board it, turn it from tower to tower,
// and fire once.
#pragma once

#include "fight/monsters/MonsterCtrl.h"

class PlayerControllerManager;
class Tower;

class CenterTowerManager : public MonsterCtrl {
 public:
  static inline Ref<CenterTowerManager> Instance;  // in that style only
  float TriggerDistance = 6;                       // from where one can board it
  Ref<SceneObject> rotateTransform, Gun, Seat;     // turns; the muzzle; where one sits
  Ref<SceneObject> OnTowerLookAtTarget;            // the view of who sits there
  Ref<SceneObject> fullPrompt, Attack_hints;       // seen when the own side may board it; above the target
  FIELDS_AFTER(MonsterCtrl, TriggerDistance, rotateTransform, Gun, Seat, OnTowerLookAtTarget, fullPrompt, Attack_hints)

  int sitUserLoc = 0;        // the seat of who is in it; 0: nobody
  int turnToMonsterLoc = 0;  // the tower or core that it aims at

  bool isEnergyEnough(int seat) const;           // the core of that side is full
  bool IsReady() const { return sits >= 1.5f; }  // who sits there may fire
  void Begin();
  void EachFrame();

  // For a fighter, by his seat
  static void setIsSit(int seat);
  static void getTargetTowerForMain(int seat,
                                    int step = 0);  // at the first tower of the other side that stands, or another one
  static void setIsAttack(int seat);

  enum class Step : int16_t { Board, Aim, Fire };
  void Operate(const PlayerInfo& by, Step step, int target);  // on each client
  void Hear(int seat);                                        // who sits there where the mode is decided
  void GetDown();                                             // who sits there

  void OnEnabled() override { Instance = this; }
  void OnDisabled() override { Instance = nullptr; }

 private:
  static void Do(int seat, Step step, int target = 0);
  void SitDown(const PlayerInfo& by);
  void AimAt(const Ref<Tower>& target);
  void TowerAttack(int seat);
  void TowerRotate(const Ref<Tower>& target);
  Ref<PlayerControllerManager> rider;
  float sits = 0;  // seconds since somebody boarded or left it
  bool hasFired = false;
  Ref<SceneObject> XuliStart;  // at the muzzle, until it has
  Running leaves;
};
