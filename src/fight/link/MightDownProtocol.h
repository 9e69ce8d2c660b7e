// The picture of a fight that its server sends to everybody. Not each record tells everything: what it leaves out is as
// the one before said.
#pragma once

#include <vector>

#include "core/GameEnums.h"
#include "engine/net/game_object.h"
#include "fight/link/MightUpProtocol.h"

struct DownProtocolItem : UpProtocolItem {
  bool isThere = false;  // on this seat
  bool isOnline = false;
  int16_t BackClientClock = 0;  // the last record that the server has heard from who runs him
  uint8_t Blood = 100;          // percent
  uint16_t AddScore = 0;        // what the server has counted for him
  // While he is dead
  uint8_t KillMeUserLoc = 0;    // a seat; 0: nobody
  int16_t KillMeSkillId = 0;    // a skill's low 16 bits, or a hazard
  int32_t randomWeaponId = 0;   // what he comes back with, where weapons are random
  uint8_t randomLivePoint = 0;  // and where, in brawls

  int KillMeUserId() const;  // who that is in this room; 0: nobody
  void PassScore(auto& queue) {
    auto score = static_cast<int16_t>(AddScore);
    queue(score);
    AddScore = static_cast<uint16_t>(score);
  }
  void PassKiller(auto& queue) {
    if (Blood == 0) return queue(KillMeUserLoc), queue(KillMeSkillId);
    KillMeUserLoc = randomLivePoint = 0;
    KillMeSkillId = 0;
    randomWeaponId = 0;
  }
};

struct MightDownProtocol {
  static constexpr double Pause = MightUpProtocol::Frequency / 1.5;  // seconds between two pictures

  int16_t ServerClock = 0;
  bool hasSeats = true;                                         // else it tells nothing but its clock
  std::vector<DownProtocolItem> PlayerAndRobots{MightMaxUser};  // by seat

  static std::unique_ptr<MightDownProtocol> Make(FightStyle style);
  virtual ~MightDownProtocol() = default;
  virtual bool FromBytes(const GameObject& record, FightStyle style);  // false when it is malformed
  virtual GameObject::Ptr ToObject(FightStyle style) const;

 protected:
  void PassSeats(auto& queue) {
    for (DownProtocolItem& item : PlayerAndRobots) queue(item.isThere);
  }
  // How each player's record begins; false where it ends with that, as he has lost the connection.
  static bool PassOnline(auto& queue, DownProtocolItem& item) {
    queue(item.isOnline);
    if (item.isOnline)
      PassForm(queue, item);
    else
      item.PState = 0;
    return item.isOnline;
  }
  static void PassForm(auto& queue, DownProtocolItem& item) {
    queue(item.BackClientClock);
    bool isDead = item.Blood == 0;  // told once more with the blood
    queue(isDead);
    item.PassStand(queue);
    item.PassForm(queue);
  }
  void Each(auto pass) {
    for (DownProtocolItem& item : PlayerAndRobots)
      if (item.isThere) pass(item);
  }

 private:
  void Pass(auto& queue, FightStyle style);
};
