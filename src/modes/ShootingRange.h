// The shooting range: targets that come back, every weapon of the bag, and nobody who shoots back.
#pragma once

#include "fight/flow/IMode.h"
#include "modes/QiqiuEnemyCtrl.h"

class ShootingRange : public IMode {
 public:
  FIELDS()
  static void EneterDaBaChang();  // from wherever the player is
  void InitComplete() override;

 private:
  void ChangeWeapon(int item);
  void ChangeFighter(PlayerControllerManager& old, int weapon);
};

// A board. One hit bursts it, whatever it was worth, and shows how much that is.
class TargetEnemyCtrl : public QiqiuEnemyCtrl {
 public:
  bool IsCanRelive = true;  // false: it is gone for good, and tells nothing
  FIELDS_AFTER(QiqiuEnemyCtrl, IsCanRelive)
  void ReLiveNow();

 protected:
  void InitMonster() override;
  void DeHit(float hitValue) override;
  void Full() override;

 private:
  void ShowHUDTest(float damage, bool isDead) const;  // how much it was, above it
  Routine ReLive();                                   // a little later
  int deaths = 0;
};

// The same, and back at once when the weapon changes.
class BallonEnemyCtrl : public TargetEnemyCtrl {
 public:
  FIELDS_AFTER(TargetEnemyCtrl)
};
