// What is thrown or dropped and stays where it lands.
#pragma once

#include "engine/physics/colliders.h"
#include "fight/bombs/BaseBombController.h"

class StickingBomb : public BaseBombController {
 protected:
  virtual LayerMask Ground() const = 0;  // what it sticks to; it bounces off anything else
  virtual Routine Work() { co_return; }  // from the moment in which it is fixed
  void OnCollision(const Contact& contact) override {
    isColldier = Layer(contact.Object().Layer()) & Ground();
    if (isColldier) Run(Stick(contact.normal, contact.Object()));
  }

 private:
  Routine Stick(Vec3 normal, Ref<SceneObject> touched) {
    co_await MucusOnWall(normal, touched);
    co_await Work();
  }
};
