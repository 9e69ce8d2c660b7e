// The boxes of the item battle: each comes after its time, or doesn't. Who walks into one gets what is in it.
#pragma once

#include "fight/flow/IMode.h"

class PopController : public Component {
 public:
  float width = 1.2f, height = 1.2f;  // half of the box that takes a fighter, along x and z
  float effectiveTime = 0;            // seconds of the fight until it is drawn
  std::string willShowIDInList, minRandomValueList, maxRandomValueList;  // buffs, and between which draws of 0..99
  FIELDS(width, height, effectiveTime, willShowIDInList, minRandomValueList, maxRandomValueList)

  int buffID = 0;  // 0: there is nothing in it
  bool Stands() const { return Object().ActiveSelf(); }
  int Draw(int number) const;  // what such a draw puts into it; 0: it doesn't come
  bool isInRange(Vec3 place) const;
  void Show(int buff);
  void TakeBy(PlayerControllerManager& fighter, int number);  // its own among all
  void OnFrame() override;
};

class PopBattleController : public ModeOf<PopBattleController> {
 public:
  FIELDS()
  void InitComplete() override;
  void OnUpdate() override;
  void TellAll() override;
  void Hear(const PlayerInfo& by, const BaseMessage& message) override;
  std::optional<Vec3> Goal(const PlayerControllerManager& fighter) const override;

 private:
  void TellBox(size_t number) const;
  void ShowBuffFromNet(int number, int buff);
  bool isThisBuffPosHasOtherBuff(const PopController& box) const;  // where one has been, too
  std::vector<Ref<PopController>> popsList;                        // in their order in the scene
  std::vector<Ref<PopController>> waiting, alreadyShowPopsList;
  float passed = 0;
};
