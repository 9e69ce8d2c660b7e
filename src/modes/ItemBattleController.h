// The balloon battle: balloons appear all over the map. Who bursts one gets a point, and two for an opponent.
#pragma once

#include <map>

#include "fight/flow/IMode.h"
#include "modes/QiqiuEnemyCtrl.h"

class BattleItemEnemyCtrl : public QiqiuEnemyCtrl {
 public:
  FIELDS_AFTER(QiqiuEnemyCtrl)
  void Rise();  // a new one
  bool Stands() const { return Object().ActiveSelf() && !dead; }
  void DeadByOhter(const PlayerInfo& by);

 protected:
  void DeHit(float change) override;
  void Count() override;
  void Full() override;

 private:
  void Burst(const PlayerInfo& by);
};

class ItemBattleController : public ModeOf<ItemBattleController> {
 public:
  std::vector<Ref<BattleItemEnemyCtrl>> list;  // one in each place
  int maxItemNumber = 10, minItemNumber = 3;   // balloons at once; at the start
  float itemAddSpeed = 1;                      // seconds until the next one
  int hitOneItemScore = 1, hitOnePlayerScore = 2;
  FIELDS(list, maxItemNumber, minItemNumber, itemAddSpeed, hitOneItemScore, hitOnePlayerScore)

  void InitComplete() override;
  void OnUpdate() override;
  void TellAll() override;
  void Hear(const PlayerInfo& by, const BaseMessage& message) override;
  std::optional<Standing> Score() const override;
  std::optional<Vec3> Goal(const PlayerControllerManager& fighter) const override;
  std::optional<Vec3> Prey(const PlayerControllerManager& fighter) const override;
  std::optional<int> ScoreOf(const PlayerInfo& fighter) const override { return GetPlayerScore(fighter); }
  int GetPlayerScore(const PlayerInfo& playerInfo) const;
  void ItemDeadCallBack(const BattleItemEnemyCtrl& balloon, const PlayerInfo& attackPlayerInfo);

 private:
  int32_t GenerateOne();  // in that place; below 0: none is free
  static void TellPlaces(std::vector<int32_t> places);
  std::optional<Vec3> Nearest(const PlayerControllerManager& fighter) const;
  std::map<int, int> itemScoreDic;  // burst by each fighter
  float wait = 0;
};
