// The player himself on the square.
#pragma once

#include "lobby/city/CityPerson.h"

class StickWalker;

class ZhuchengPlayerManager : public CityPerson {
 public:
  static inline Ref<ZhuchengPlayerManager> Instance;
  void Push(Vec2 stick);
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  Ref<StickWalker> legs;
};
