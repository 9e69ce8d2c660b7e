// Tower push: four towers and a core for each side, and the cannon between them. The side whose core falls has lost;
// when the time is up, the one that has less left.
#pragma once

#include "fight/flow/IMode.h"
#include "modes/Tower.h"

class TowerListManager : public ModeOf<TowerListManager> {
 public:
  std::vector<Ref<Tower>> monsterListTeam_1, monsterListTeam_2;  // left, right; the outer ones first
  Ref<BaseCore> baseCore_1, baseCore_2;
  FIELDS(monsterListTeam_1, monsterListTeam_2, baseCore_1, baseCore_2)

  const std::vector<Ref<Tower>>& TowersOf(int side) const { return side ? monsterListTeam_1 : monsterListTeam_2; }
  BaseCore& CoreOf(int side) const { return side ? *baseCore_1 : *baseCore_2; }
  // The first tower of that side that stands, `step` further on; its core when none does.
  Ref<Tower> Next(int side, const Ref<Tower>& from = {}, int step = 0) const;
  Ref<Tower> getMonsterCtrlByLoc(int homeLoc) const;

  void InitComplete() override;
  void EachFrame() override;
  void UpdateMessage(const TowerDownProtocol& down) override;
  void ProcessTowerCannonData(const GameObject& answer) override;
  std::vector<int16_t> getInitDataShortArray() const override;
  void Happen(PlayerInfo& by, const Deed& deed) override;
  std::optional<Standing> Score() const override;
  bool IsOver() const override;
  std::optional<Vec3> Goal(const PlayerControllerManager& fighter) const override;
  std::optional<Vec3> Prey(const PlayerControllerManager& fighter) const override;
  void OnEnabled() override;

 private:
  void GatherEnergy();
  static bool Guards(const PlayerControllerManager& fighter);
  static bool IsBesieged(const Tower& tower);
  int kills[2] = {};  // of each side, that were counted
};
