// Brings what a level holds ready: monsters, doors, effects. It waits for one of its conditions, switches its list on,
// and is done; or it brings a beaten group back.
#pragma once

#include "fight/flow/ReviveActiva.h"

class MonsterDieSummonObject : public Component {
 public:
  std::vector<Ref<SceneObject>> ObjectList;      // what comes
  std::vector<Ref<SceneObject>> MonsterDieList;  // when all of these are gone, or
  Ref<ReviveActiva> TargetSummonObj;             // this checkpoint is lit, or
  float Distance = 0;                            // the player is so near, or
  float TimeCount = 0;                           // so many seconds of the fight have passed
  int Count = 0;                                 // how often the beaten group comes again; it has no ObjectList then
  float SummonTime = 5;                          // seconds until it does
  FIELDS(ObjectList, MonsterDieList, TargetSummonObj, Distance, TimeCount, Count, SummonTime)

  static constexpr int Always = 1000;                                  // times
  static void Repeat(const Ref<SceneObject>& monster, float seconds);  // it comes back so long after each of its deaths

  bool IsActive() const { return isActive; }
  void OnStarted() override;
  void OnFrame() override;

 private:
  bool IsDue();
  bool AreGone() const;
  void BringAgain();
  std::vector<Ref<SceneObject>> models;  // of the group, as it was at the start
  bool isActive = false;
};
