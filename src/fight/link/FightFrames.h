// What a fight's clients tell each other about its fighters, by way of the fight server: ten times a second how those
// stand that this client runs, and whom they hit; 15 times a second how everybody does.
#pragma once

#include <deque>
#include <map>

#include "engine/net/game_object.h"
#include "fight/link/MightDownProtocol.h"
#include "fight/link/TowerUpProtocol.h"

class PlayerControllerManager;
struct Blow;

class FightFrames {
 public:
  ~FightFrames();
  void SendPlayerAndRobotData();  // each frame
  void Take(const GameObject& picture);
  static UpProtocolItem ItemOf(const PlayerControllerManager& fighter);  // one that this client runs
  int16_t ServerClock() const { return serverMSGClock; }                 // of the last picture
  void GoOnFrom(int16_t serverClock);  // the server hears this client again, or another run of it
  uint32_t ServerTime() const;         // milliseconds since the fight began there, as far as this client can tell
  double HeardAt() const { return heardAt; }  // real seconds, of the last picture; 0: there was none

  // A fighter of this client hit somebody: the server says what comes of it. `harm` in hit points.
  void SaveHitInfoInCache(const PlayerControllerManager& by, const PlayerControllerManager& victim, const Blow& blow,
                          float harm);
  // Or a tower that stands there. And towers hit, too: `loc` is the place of one among all.
  void SaveHitInfoInCache(const PlayerControllerManager& by, Vec3 place, float harm);
  void AddHitInfo(int loc, const PlayerControllerManager& victim);
  // Hit points that one of them loses or wins otherwise. `weapon`: a skill, or 0.
  void Change(const PlayerControllerManager& fighter, int weapon, float points);

 private:
  struct Hit {
    HitData data;
    std::map<int, float> harm;  // by seat, in hundredths of a percent; 0: a tower, in tenths of hit points
  };
  GameObject::Ptr Fill(MightUpProtocol& record);
  void Forget(int16_t heard);
  bool CheckToBack(PlayerControllerManager& fighter);
  void Apply(const GameObject& picture);
  void TakeThings(const GameObject& picture);  // of one that was overtaken

  std::unique_ptr<MightDownProtocol> down;
  int16_t ClientClock = 0, serverMSGClock = 0;  // the next record's, the last picture's
  int16_t ReceiveCount = 0;                     // the next record's when the server last confirmed one
  std::map<int, Vec3> LastMsgPos;               // by seat: where the server saw those that this client runs
  std::vector<Hit> hitDataCache;                // since the last record
  std::vector<GuardHitData> guardHits;
  std::map<std::pair<int, int>, float> changed;            // by seat and weapon
  std::deque<std::pair<int16_t, GameObject::Ptr>> before;  // records that the server hasn't confirmed, by their clocks
  double next = 0;                                         // record, in real seconds
  double heardAt = 0, beganAt = 0;
};
