// Tower push: the side whose core falls has lost; when the time is up, the one that has less left.
#pragma once

#include "fight/flow/IMode.h"

class Tower;
class TowerListManager;

class TowerModeManager : public IMode {
 public:
  FIELDS()
  void OnCreated() override;
  void InitComplete() override;
  void OnUpdate() override;
  void ReceiveMseeagePerFrame(const TowerDownProtocol& down) override;
  void ProcessTowerCannonData(const GameObject& answer) override;
  std::vector<int16_t> getInitDataShortArray() const override;
  std::optional<Standing> Score() const override;
  bool IsOver() const override;
  std::optional<Vec3> Goal(const PlayerControllerManager& fighter) const override;
  std::optional<Vec3> Prey(const PlayerControllerManager& fighter) const override;

 protected:
  void Happen(PlayerInfo& by, const Deed& deed) override;

 private:
  void GatherEnergy();
  static bool Guards(const PlayerControllerManager& fighter);
  static bool IsBesieged(const Tower& tower);
  Ref<TowerListManager> list;
  int kills[2] = {};  // of each side, that were counted
};
