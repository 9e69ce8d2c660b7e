// Decides what counts in a fight: hits, deaths and returns, points, the end. Chosen once, when it begins.
#pragma once

#include <memory>

#include "engine/base/maths.h"
#include "engine/base/ref.h"
#include "engine/scene/routine.h"

class PlayerControllerManager;
class PlayerInfo;
class RoomInfo;
struct InFightMessage;

struct Blow {
  float harm;
  Vec3 point;
  int skill, message;  // the attacker's count of his actions
};

class Referee : public Tracked {
 public:
  static std::unique_ptr<Referee> Make(const RoomInfo& room);
  virtual Routine Join() = 0;  // until everybody may begin
  virtual void EachFrame() {}  // of the running fight
  virtual void Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) = 0;
  virtual void Heal(PlayerControllerManager&, float) {}     // ink and buffs, too; kills nobody
  virtual void Fall(PlayerControllerManager&, int, int) {}  // killer, and his weapon
  virtual void Tell(std::shared_ptr<InFightMessage>) {}     // what a fighter does, to the other clients
  virtual void Away(bool) {}                                // the application sleeps, and is back
  virtual void Finish() {}                                  // the time is up
  virtual void Leave() {}                                   // before it is
};

// This client, when nobody else is there but robots.
class LocalReferee : public Referee {
 public:
  Routine Join() override;
  void EachFrame() override;
  void Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) override;
  void Heal(PlayerControllerManager& fighter, float change) override;
  void Fall(PlayerControllerManager& fighter, int killer, int weapon) override;
  void Away(bool away) override;
  void Finish() override;

 private:
  static void Burn(PlayerControllerManager& fighter);
  static void Count();
  static int RandomWeapon(const PlayerInfo& info);
  double unseen = 0;  // real seconds that no frame counted, when the application went to sleep
};

// A fight server. What it decides comes with its frames.
class ServerReferee : public Referee {
 public:
  Routine Join() override;
  void Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) override;
  void Tell(std::shared_ptr<InFightMessage> message) override;
  void Away(bool away) override;
  void Leave() override;
};
