// The two forms of a fighter: the person, who walks and fires, and the ink-fish, which swims in its own ink and hides
// in it. A fighter gets a new one at every change.
#pragma once

#include <memory>

#include "engine/scene/component.h"
#include "fight/fighter/FightEnums.h"
#include "fight/fighter/Property.h"

class MeshVisual;
class PlayerControllerManager;

class BasePlayerMode : public Tracked {
 public:
  static std::shared_ptr<BasePlayerMode> Make(SelfMode form, PlayerControllerManager& fighter);
  explicit BasePlayerMode(PlayerControllerManager& fighter) : pcm(fighter) {}
  virtual ~BasePlayerMode() = default;

  virtual SelfMode GetSelfMode() const = 0;
  virtual float GetJumpSpeed() const = 0;
  virtual bool isCalledJijia() const { return false; }       // drives a mech
  virtual float GetCuttlefishHideTime() const { return 0; }  // seconds it has lain hidden and still
  virtual void ShowCuttlefish() {}
  virtual void HideCuttlefish() {}
  // Speeds and refills for what is underfoot; each frame.
  virtual void UpdateSpeed(Ground ground) = 0;
  virtual void ChangeModeWithSelfMode(bool isFight) = 0;  // models, collider, layers
  // The body shows the enemy's ink, the more the weaker it is.
  void ChangeColorBecauseOfBloodChange();
  void Stain();  // again, when something else coloured it

 protected:
  PlayerControllerManager& pcm;

 private:
  float stain = 0;
};
