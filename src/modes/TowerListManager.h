// Tower push: four towers and a core for each side, and the cannon between them. TowerModeManager leads their fight.
#pragma once

#include "modes/Tower.h"

struct TowerDownProtocol;

enum class CenterTowerControlType : uint8_t { None, Self, Other };  // who sits in the cannon

class TowerListManager : public Component {
 public:
  static inline Ref<TowerListManager> Instance;                  // in that style only
  std::vector<Ref<Tower>> monsterListTeam_1, monsterListTeam_2;  // left, right; the outer ones first
  Ref<BaseCore> baseCore_1, baseCore_2;
  FIELDS(monsterListTeam_1, monsterListTeam_2, baseCore_1, baseCore_2)

  const std::vector<Ref<Tower>>& TowersOf(int side) const { return side ? monsterListTeam_1 : monsterListTeam_2; }
  BaseCore& CoreOf(int side) const { return side ? *baseCore_1 : *baseCore_2; }
  // The first tower of that side that stands, `step` further on; its core when none does.
  Ref<Tower> Next(int side, const Ref<Tower>& from = {}, int step = 0) const;
  Ref<Tower> getMonsterCtrlByLoc(int homeLoc) const;
  static int getLocByID(int attackerID);  // a tower's place among all; 0: it is none

  CenterTowerControlType getCenterTowerControlType() const;
  // What the player does with the cannon. To turn it tells where it aims now: at the next tower of the other side, to
  // the left for less than 0.
  bool isEnergyEnough() const;
  void setIsSit(bool sits) const;
  Vec3 getTargetTowerForMain(float way, bool isSendMsg) const;
  void setIsAttack(bool fires) const;
  Vec3 getTargetTowerForRobot(int seat) const;  // the first one that stands

  void UpdateMessage(const TowerDownProtocol& down) const;  // as the server has them
  std::vector<int16_t> getInitDataShortArray() const;       // as it has to know them
  void BulletFlyOver(Tower& target) const;                  // the cannon's shot is there

  void OnCreated() override;
  void OnEnabled() override { Instance = this; }
  void OnDisabled() override { Instance = nullptr; }
};
