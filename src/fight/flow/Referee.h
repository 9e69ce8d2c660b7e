// Decides what counts in a fight: hits, deaths and returns, points, the end. Chosen once, when it begins.
#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/GameEnums.h"
#include "engine/base/maths.h"
#include "engine/base/ref.h"
#include "engine/net/game_object.h"
#include "engine/scene/routine.h"

class FightFrames;
class FightLinkClient2;
class NetComponent;
class FightVoice;
class PlayerControllerManager;
class PlayerInfo;
class RoomInfo;
class TextureController;
struct BaseMessage;

struct InkSpot {
  TextureController& picture;
  int x, y, radius;  // pixels
};

struct Blow {
  float harm;
  Vec3 point;
  int skill, message;  // the attacker's count of his actions
  int seat = 0;        // of who did it, if not the attacker: what helps is told by whom it helps
};

class Referee : public Tracked {
 public:
  using Maker = std::unique_ptr<Referee> (*)();
  using ServedMaker = std::unique_ptr<Referee> (*)(const std::string& server);
  struct ForStyle {  // a static one gives a style its own rules, without a server and with one
    ForStyle(FightStyle style, Maker make, ServedMaker served);
  };
  static std::unique_ptr<Referee> Make(const RoomInfo& room);
  virtual Routine Join() = 0;  // until everybody may begin
  virtual void EachFrame();    // of the running fight
  virtual void Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) = 0;
  virtual void Heal(PlayerControllerManager& fighter, float change) = 0;            // ink and buffs, too; kills nobody
  virtual void Fall(PlayerControllerManager& fighter, int killer, int weapon) = 0;  // weapon: a hazard, too
  virtual void Bite(PlayerControllerManager& fighter, int monster, int weapon, float harm) = 0;
  virtual void Tell(const PlayerInfo&, std::shared_ptr<BaseMessage>) {}  // what he does, to the other clients
  virtual bool Paint(const InkSpot&, PlayerInfo&) { return false; }      // true: he did it for everybody
  virtual void Away(bool) {}                                             // the application sleeps, and is back
  virtual void Finish() {}                                               // it is over: whoever decided tells how
  virtual void AfterEnd() {}                                             // each frame, while its scene stands
  virtual void LeaveFightServer() {}                                     // before it is
  virtual void Forgotten() {}                                            // the servers know of no such fight
  static void GiveUp(const std::string& why = {});                       // leads home, where the player hears it
  bool DecidesMode() const;                         // this client says where the car is, whose an area is
  virtual bool Decides(int) const { return true; }  // the role whose client does; others follow
  // The next one, where they are random: people get some that robots can't handle.
  static int RandomWeapon(int current, bool isPerson);

 protected:
  static float HarmOf(const PlayerControllerManager& by, const Blow& blow);

 private:
  static void Burn(PlayerControllerManager& fighter);
};

// This client, when nobody else is there but robots.
class LocalReferee : public Referee {
 public:
  Routine Join() override;
  void EachFrame() override;
  void Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) override;
  void Heal(PlayerControllerManager& fighter, float change) override;
  void Fall(PlayerControllerManager& fighter, int killer, int weapon) override;
  void Bite(PlayerControllerManager& fighter, int monster, int weapon, float harm) override;
  void Away(bool away) override;
  void Finish() override;

 private:
  static void Count();
  static bool IsDecided();
  double LastPauseTime = 0;  // real seconds that no frame counted, when the application went to sleep
};

// A fight server. This client tells it what its own fighters do; what it decides comes with its pictures.
class ServerReferee : public Referee {
 public:
  explicit ServerReferee(std::string server);  // host:port:id:zone
  ~ServerReferee() override;
  Routine Join() override;
  void EachFrame() override;
  void Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) override;
  void Heal(PlayerControllerManager& fighter, float change) override;
  void Fall(PlayerControllerManager& fighter, int killer, int weapon) override;
  void Bite(PlayerControllerManager& fighter, int monster, int weapon, float harm) override;
  void Tell(const PlayerInfo& sender, std::shared_ptr<BaseMessage> message) override;
  bool Paint(const InkSpot& spot, PlayerInfo& painter) override;
  void Away(bool away) override;
  void Finish() override;
  void AfterEnd() override;
  void LeaveFightServer() override;
  void Forgotten() override;
  bool Decides(int role) const override;

 protected:
  // The server ends the fight by telling how it ended. Where that got lost, this client goes on to the end and asks.
  virtual void EndHere();
  Routine GoIn(bool comesBack);  // a place in the fight, for as long as it lasts
  bool wasHere = false;          // who comes back had begun to fight before

 private:
  Routine WaitForOthers();
  Routine WaitForEnd();
  Routine StayJoined(bool comesBack);
  Routine TryToJoin(bool comesBack, GameObject::Ptr& answer);  // null: it can't be reached, or doesn't want him
  void Welcome(const GameObject& answer, bool comesBack, bool anew);
  bool IsGone() const;  // here or there: what is left is the result
  GameObject::Ptr JoinRequest(bool rejoin) const;
  void SendSetFightRoomInfo();
  void TellMode();
  void KeepTime();
  void Obtain(const GameObject& data);
  void OnExtensionCallBack(const std::string& command, const GameObject::Ptr& message);
  void DataForward(const GameObject& message);
  void MoveTo(const std::string& other);
  bool IsSilent(double joinedAt) const;

  std::string server;
  const std::unique_ptr<FightFrames> frames;
  const std::unique_ptr<NetComponent> messages;
  const std::unique_ptr<FightVoice> voice;
  std::unique_ptr<FightLinkClient2> link;
  double endsAt = 0;  // in real seconds, as the server said
  bool endIsNews = false;
  int decider = 0;                 // the role whose client decides what a mode is about
  std::set<int> knowing;           // people who have heard how the mode stands
  bool IsJoinFightServer = false;  // over the present link: only then it is told anything
  bool wasIn = false;              // over this link or an earlier one
  bool forgotten = false;          // by the servers: it is over, or they started anew
};
