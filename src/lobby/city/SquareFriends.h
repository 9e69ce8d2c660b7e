// What friends on the square tell each other: steps, gestures, and calls to those who are elsewhere. The logic server
// passes it on, so that nobody learns where another one plays.
#pragma once

#include "engine/scene/component.h"
#include "net/SocketLogic.h"

class OtherPlayerController;
class Json;
struct Item;

class SquareFriends : public Component {
 public:
  static inline Ref<SquareFriends> Instance;  // on the square
  void Greet(const OtherPlayerController& whom);
  void Dance(const Item& gesture);
  void Call(int role, OnReply done);  // to the player's side
  void Hear(const Json& message);

  void OnCreated() override { Instance = this; }
  void OnStarted() override;

 private:
  void Tell();
  Vec3 toldPlace{0}, toldAhead{0};
  bool toldWalk = false;
  double toldAt = -100, heardAt = -100;  // real time
};
