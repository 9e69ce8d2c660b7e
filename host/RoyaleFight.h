// A battle royale as its server sees it: who is down and who helps him up, who is out, and who holds what.
#pragma once

#include <set>
#include <unordered_map>

#include "data/CharacterRecords.h"
#include "data/DtsRows.h"
#include "host/ServedFight.h"

enum class DieState : int32_t;

namespace host {

struct Room;

class RoyaleFight : public ServedFight {
 public:
  explicit RoyaleFight(const Room& room, double length = 0);

  std::unique_ptr<MightUpProtocol> Read(std::span<const uint8_t> bytes) override;
  bool Take(int role, const MightUpProtocol& record, const ClientNews& more = {}) override;
  void Step() override;
  void Remove(int role) override;  // what he had lies where he stood
  GameObject::Ptr Picture(bool plain = false) const override;

 private:
  struct Life {
    DieState state{};
    int rescues = 0, hitBy = 0;
    double down = 0, helped = 0, hand = 0;  // seconds; the last while a mate holds on
    int damage = 0;                         // of others, in hundredths of a percent
  };
  void Change(Fighter& fighter, int attacker, int skill, int change) override;
  void Fall(Fighter& fighter, int attacker, int skill) override;
  void Endanger(Fighter& fighter, SpeSkillId hazard) override;
  void Tell(MightDownProtocol& record) const override;

  int LocOf(const Fighter& fighter) const { return static_cast<int>(&fighter - fighters.data()) + 1; }
  int TeamOf(int loc) const override { return (loc - 1) / team; }
  Life& LifeOf(const Fighter& fighter) { return lives[static_cast<size_t>(LocOf(fighter) - 1)]; }
  bool Stands(int loc) const;
  bool HasStandingMate(int loc) const;
  void LetOut(Fighter& fighter, int attacker, int skill);
  void Hold(Fighter& fighter, int mate, int skill);
  void Nurse(Fighter& fighter);
  void Poison();
  void LandAirdrops();
  int Absorb(const Fighter& fighter, int share);  // what his armour and his helmet take of a hit
  DTSItem* Worn(int loc, int kind);
  void Wish(int role, const DTSItem& wish);
  void Give(DTSItem thing, int holder, bool equiped, int box = 0);

  std::vector<Life> lives;  // by seat
  std::unordered_map<int16_t, DTSItem> items;
  std::map<int16_t, int> news;  // for so many pictures more they tell how it stands
  std::set<int16_t> moved;      // ever
  DtsNarrowTimeData plan;
  int team;  // fighters in each
  int16_t lastBox = 0;
  int firstAirdrop = 0;  // its box
  double second = 0;     // the last one in which the poison took its share
};

// Where everybody gathers before it. Nobody is hurt there.
class IslandFight : public ServedFight {
 public:
  using ServedFight::ServedFight;

 private:
  void Change(Fighter&, int, int, int) override {}
  void Endanger(Fighter&, SpeSkillId) override {}
  void Burn(Fighter&) override {}
};

}  // namespace host
