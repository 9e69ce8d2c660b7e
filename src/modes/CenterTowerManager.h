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

  bool IsReady() const { return sits >= 1.5f; }  // who sits there may fire
  void Begin();
  void EachFrame();

  enum class Step : int16_t { Board, Aim, Fire };
  static void Ask(int seat, Step step, int target = 0);  // for who has that seat
  void Operate(int seat, Step step, int target);         // where no server decides

  // As it was decided
  void UpdateMessageSitLoc(int seat);  // 0: whoever sits there gets down
  void UpdateMessageTurnToMonsterLoc(int homeLoc);
  void UpdateMessageAttack(bool isAttack, int homeLoc);
  void Hear(int seat);  // who sits there, again and again

  void OnEnabled() override { Instance = this; }
  void OnDisabled() override { Instance = nullptr; }

 private:
  void SitDown(const Ref<PlayerControllerManager>& fighter);
  void GetDown();
  void TowerAttack();
  void TowerRotate(const Ref<Tower>& target);
  Ref<PlayerControllerManager> rider;
  float sits = 0;  // seconds since somebody boarded or left it
  bool hasFired = false;
  Ref<SceneObject> XuliStart;  // at the muzzle, until it has
  Running leaves;
};
