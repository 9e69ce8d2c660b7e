// The shooting range: targets that come back, every weapon of the shop, and nobody who shoots back.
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

// One hit bursts it, whatever it was worth, and shows how much that is.
class TargetEnemyCtrl : public QiqiuEnemyCtrl {
 public:
  FIELDS_AFTER(QiqiuEnemyCtrl)
  void ReLiveNow();

 protected:
  void DeHit(float hitValue) override;
  void Full() override;

 private:
  int deaths = 0;
};
