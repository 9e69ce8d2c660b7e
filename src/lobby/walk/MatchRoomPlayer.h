// Somebody of the team in its lobby. Gestures are made alone, or with another one to whom the first one walks up.
#pragma once

#include <map>
#include <string>

#include "lobby/walk/PlayerController.h"

struct Item;
struct TeamItemData;

class MatchRoomPlayer : public PlayerController {
 public:
  static inline std::map<int, Ref<MatchRoomPlayer>> RoomPlayerDic;  // by role
  static Ref<MatchRoomPlayer> Of(int role);
  // The own one when it is the player's; below `scene`.
  static Ref<MatchRoomPlayer> Make(const TeamItemData& member);

  int RoldID = 0;
  Ref<SceneObject> JHTargetObjTf;  // before him: where somebody stands who greets him
  void Dress(const TeamItemData& member);

  bool IsAnimation() const;  // he makes one, or is on his way to it
  bool isCanMove() const;
  // Who walks away ends it for all who take part.
  void PosChangeInteruptAni();

  void OnStarted() override;
  void OnDestroyed() override;

 protected:
  virtual void StopSomething() {}  // a gesture begins
  float Size() const override { return 1.8f; }
  float NameHeight() const override { return 4.2f; }

 private:
  friend class InteractionLogic;
  void DoAnimation(const Item& gesture, int part, const std::vector<int>& players);
  void OtherAniInterrutAni();  // his own gesture, at once
  void Enter(const TeamItemData& member);

  std::vector<Ref<MatchRoomPlayer>> JHRoomPlayer;  // who takes part, himself included
  Running approach;
  std::string worn;
  double lockedUntil = 0;  // game time
  bool entered = false;
};
