// Friends who are on the square at the same time see each other's steps and gestures. The logic server passes them on,
// so that nobody learns where another one plays.
#pragma once

#include "engine/scene/component.h"

class CityPlayer;
class Json;

class CityFriends : public Component {
 public:
  static inline Ref<CityFriends> Instance;
  void Greet(const CityPlayer& whom, int role);
  void Hear(const Json& message);

  void OnCreated() override { Instance = this; }
  void OnStarted() override;

 private:
  void Tell();
  Vec3 toldPlace{0}, toldAhead{0};
  bool toldWalk = false;
  double toldAt = -100, heardAt = -100;  // real time
};
