// One running fight as its server sees it: a state for each seat, and what counts. It knows no map. What clients tell
// beyond their records counts, and where they don't, the game's tables.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "fight/fighter/Property.h"
#include "fight/link/FightProtocol.h"
#include "fight/link/MightDownProtocol.h"
#include "host/TowerPush.h"

namespace host {

struct FightReport;
struct Seat;

class ServedFight {
 public:
  static constexpr double Tick = MightDownProtocol::Pause;

  // `length` in seconds; 0: as long as such fights last.
  ServedFight(int number, int style, int owner, const std::vector<Seat>& seats, double length = 0);
  virtual ~ServedFight() = default;

  void Equip(int loc, const RoomUserInfo& worn);  // what he wears counts
  // What a client tells of its fighters. What it says of others is dropped, and so is what comes late or twice.
  // False: nothing of it counts.
  virtual bool Take(int role, const MightUpProtocol& record, const ClientNews& more = {});
  virtual std::unique_ptr<MightUpProtocol> Read(std::span<const uint8_t> bytes);  // null when they are malformed

  // What he tells the others of a mode says how it stands.
  void Hear(int role, const GameObject& message);
  void Pass(int role);  // his client saw that the level is passed

  virtual void Step();  // each tick, from the first record on
  bool HasBegun() const { return begun; }
  // What the room's owner knows of the map: on how many places one may come back in a brawl, and the towers.
  void SetRoomInfo(int role, const GameObject& info);
  GameObject::Ptr UseCannon(int role, const GameObject& wish);  // what everybody hears of it; null: nothing
  bool IsOver() const;
  double SecondsLeft() const { return length - Seconds(); }
  virtual GameObject::Ptr Picture(bool plain = false) const;  // plain: nothing but the record

  std::vector<int> Audience() const;         // who hears of it
  bool Has(int role) const;                  // he fights here, or looks on
  std::vector<int> MatesOf(int role) const;  // the people of his side but himself; in a brawl he has none
  void Watch(int role) { spectators.insert(role); }
  bool IsWatchedBy(int role) const { return spectators.contains(role); }
  const std::set<int>& Spectators() const { return spectators; }
  void SetOnline(int role, bool online);
  virtual void Remove(int role);  // for good
  // Everybody who is there runs about as many robots. Whether some changed their client.
  bool ShareRobots();
  int Decider() const { return decider; }  // the role whose client decides what a mode is about
  bool Deserted() const;                   // nobody is online
  std::string Drivers() const;             // "1001:-3,-5#1002:-4": who runs which robots
  int DriverOf(int robot) const;
  bool MaySpeakFor(int role, int fighter) const;  // it runs him, or did before somebody else took over

  // Ink, for those who were away. Where it lies doesn't depend on its order.
  void Keep(const GameObject& message);
  std::vector<GameObject::Ptr> KeptSince(int clock) const;

  // Of a client that comes back.
  struct Memory {
    std::string place, deaths, kills, weapons;
    int pad = 0;
    int16_t clock = 0;
  };
  Memory Remember(int role) const;

  int Score(int side) const;  // 1 left, 0 right
  bool HasWon(int role) const;
  void Report(int role, FightReport& report) const;          // his deeds, and how they compare
  std::string Results() const;                               // id, kills, deaths, score of everybody
  const std::vector<int>& People() const { return people; }  // in the order in which they take over robots

  const int number, style;
  FightStyle Style() const { return static_cast<FightStyle>(style); }
  int Places() const { return static_cast<int>(fighters.size()); }

 protected:
  static constexpr int Full = 10000;  // hundredths of a percent
  // So much at once, and so much more each second: what honest clients need, and no more.
  class Allowance {
   public:
    Allowance(int most, int perSecond) : most(most), perSecond(perSecond), left(most) {}
    int Take(int wanted, double now);  // as much as there is

   private:
    int most, perSecond;
    double left, since = 0;
  };
  struct Fighter {
    int id = 0, runsIt = 0, ranIt = 0;  // robots: the role whose client does, and did before
    DownProtocolItem shown;
    bool told = false;  // where it stands
    int32_t time = 0;
    Property property;   // of what he wears
    float charge = 1;    // of his last charged shot
    int32_t weapon = 0;  // in his hands
    double returns = 5;  // seconds that he is dead
    int health = Full;
    int score = 0, kills = 0, deaths = 0, balloons = 0;
    int inARow = 0, godlike = 0;  // kills since he fell last, and how often there were nine
    double back = 0;              // when it returns; 0: it lives
    // Hundredths of a percent of what others have: from nearby, and by what was left somewhere or comes from the sky.
    Allowance harm{6 * Full, 3 * Full}, farHarm{4 * Full, Full / 5}, healing{2 * Full, Full};
    Allowance points{1000, 60};
  };
  struct Client {
    bool online = false, heard = false, left = false;
    bool tellsMore = false;           // than its record
    int16_t clock = -1, heardAt = 0;  // its own, and when that was
    int16_t wentAt = 0;               // when it was lost, the last time
  };
  double Seconds() const { return clock * Tick; }
  bool IsLevel() const;
  Fighter* At(int loc);
  int SideOf(int role) const;
  virtual int TeamOf(int loc) const { return loc % 2; }
  bool IsThere(const Client& client) const;
  static int ShareOf(const Fighter& fighter, float hitPoints);
  static int CostOf(const HitData& hit, const Fighter& by, const Fighter& victim);
  virtual void Change(Fighter& fighter, int attacker, int skill, int change);
  virtual void Fall(Fighter& fighter, int attacker, int skill);  // he has no hit points left
  virtual void Endanger(Fighter& fighter, SpeSkillId hazard);
  virtual void Tell(MightDownProtocol& record) const;  // what such fights have beside the fighters
  virtual void Burn(Fighter& fighter);
  void PushTowers();
  int Allowed(Fighter& hurt, Fighter* by, int change) const;
  void Die(Fighter& fighter, int attacker, int skill);

  std::vector<Fighter> fighters;  // by seat
  struct Kept {
    int16_t until;  // the clock at its last message
    int32_t time;
    int16_t count;
    Bytes messages;
  };
  std::map<int, std::vector<Kept>> kept;  // by sender
  size_t keptBytes = 0;
  std::map<int, Client> clients;
  std::vector<int> people;
  std::set<int> spectators;
  int owner, decider;
  struct Standing {
    int left = 0, right = 0;
    bool isOver = false;
  };
  std::optional<Standing> standing;  // of a mode; nothing: ground and kills count
  TowerPush towers;                  // where they are pushed
  int pads = 1, lastPad = 0;
  double length;
  bool begun = false;
  int16_t clock = 0;
};

}  // namespace host
