// Who is on the square: walks, sits down on a bench and gets up again.
#pragma once

#include "lobby/city/ChairAndHandrailController.h"
#include "lobby/walk/PlayerController.h"

struct Item;

class CityPerson : public PlayerController {
 public:
  bool Sit(ChairAndHandrailController& chair);  // false when it is full
  void Stand();
  bool IsSeated() const { return static_cast<bool>(SitChair); }
  bool SitsOn(const SceneObject& seat) const { return SitChair && &SitChair->Object() == &seat; }
  int sitID() const { return SitChair ? SitChair->ID : -1; }
  void Greet(Vec3 whom);
  void Dance(const Item& gesture);
  void OnDestroyed() override;

 protected:
  void Fidget();  // once a frame: whoever does nothing stretches now and then
  Ref<ChairAndHandrailController> SitChair;

 private:
  int SitIndex = -1;
  double nextMove = 0;
};
