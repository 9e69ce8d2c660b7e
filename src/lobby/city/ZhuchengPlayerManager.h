// The player himself on the square. The floor before a door opens it, and what lies behind that leads in.
#pragma once

#include "lobby/city/CityPerson.h"

class StickWalker;

// Doors shut, one open, he is in a room, he is where the levels begin
enum class MenState : uint8_t { 未开门, 开门, 进入房间, 进入pve };

class ZhuchengPlayerManager : public CityPerson {
 public:
  static inline Ref<ZhuchengPlayerManager> Instance;
  MenState CMenState = MenState::未开门;
  std::string CollisionName;  // of the floor below him

  using PlayerController::Move;
  void Move(Vec2 Vec);           // the stick; zero when it was let go
  void RotateCamera(Vec2 drag);  // looks around
  bool FindPathAndMove(Vec3 place);
  void StopMoveMent();
  void GoShopping();                       // to the nearest shop
  bool EnterAgain(std::string_view room);  // false when he isn't there
  void SitDown(ChairAndHandrailController& chair);
  void LeaveChair();
  void GuideWeaponShopCollider(bool enable);  // whether one can step on the threshold
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void CheckFloor();
  void OpenDoor(int index) const;  // 1, 3 or 5
  void CloseDoor(int index) const;
  void Enter(MenState state, void (*open)());
  Ref<StickWalker> legs;
  Ref<SceneObject> neck;  // where the camera follows him; it turns without him
  int index = 0;          // of the door that he came to last; -1: a room without one
};
