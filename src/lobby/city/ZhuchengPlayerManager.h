// The player himself on the square. The floor before a door opens it, and what lies behind that leads in.
#pragma once

#include "lobby/city/CityPerson.h"

class StickWalker;

enum class MenState : uint8_t { 未开门, 开门, 进入房间 };  // shut, open, he is inside

class ZhuchengPlayerManager : public CityPerson {
 public:
  static inline Ref<ZhuchengPlayerManager> Instance;
  MenState CMenState = MenState::未开门;
  void Push(Vec2 stick);
  void SitDown(ChairAndHandrailController& chair);
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  void CheckFloor();
  void OpenDoor(int index) const;  // 1, 3 or 5
  void CloseDoor(int index) const;
  void Enter(void (*open)());
  Ref<StickWalker> legs;
  int index = 0;  // of the door that he came to last
};
