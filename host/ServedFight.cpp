#include "host/ServedFight.h"

#include "engine/base/text.h"
#include "host/Game.h"

namespace {

constexpr int BrawlForTime = 3, BrawlForKills = 4, Rank = 6;
constexpr double ReturnTime = 5;  // seconds
constexpr int ForKill = 100;      // points
constexpr size_t EventSize = 4;

double LengthOf(int style) { return style == BrawlForKills ? 900 : style == BrawlForTime || style == Rank ? 300 : 180; }

// Clocks of 16 bits run around.
bool IsNewer(int16_t clock, int16_t than) { return static_cast<int16_t>(clock - than) > 0; }

std::string Join(const std::string& list, const std::string& entry, const char* between) {
  return list.empty() ? entry : list + between + entry;
}

}  // namespace

ServedFight::ServedFight(int number, int style, int owner, const std::vector<Seat>& seats, double length)
    : number(number), style(style), owner(owner), length(length > 0 ? length : LengthOf(style)) {
  for (const Seat& seat : seats) {
    Fighter* const fighter = At(seat.loc);
    if (!fighter) continue;
    fighter->id = seat.gid;
    fighter->runsIt = seat.gid > 0 ? seat.gid : owner;
    fighter->shown.there = true;
    if (seat.gid <= 0) continue;
    clients[seat.gid];
    people.push_back(seat.gid);
  }
}

ServedFight::Fighter* ServedFight::At(int loc) {
  return loc >= 1 && loc <= MostSeats ? &fighters[static_cast<size_t>(loc - 1)] : nullptr;
}

void ServedFight::Take(int role, const Told& told) {
  const auto found = clients.find(role);
  if (found == clients.end() || found->second.left) return;
  Client& client = found->second;
  const int16_t now = told.record.clock;
  if (client.heard && !IsNewer(now, client.clock)) return;
  client.clock = now;
  client.heard = begun = true;
  for (size_t i = 0; i < fighters.size(); ++i) {
    Fighter& fighter = fighters[i];
    const auto& stand = told.record.seats[i];
    if (!stand || !fighter.shown.there || fighter.runsIt != role) continue;
    fighter.shown.stand = *stand;
    fighter.shown.heard = now;
    fighter.time = told.time;
  }
  // Each client counts its events, so that none is lost and none counts twice.
  const size_t known = static_cast<size_t>(std::max(0, client.events - told.first));
  for (size_t i = known * EventSize; i + EventSize <= told.events.size(); i += EventSize) {
    const int16_t* const event = &told.events[i];
    Happen(role, event[0], event[1], event[2], event[3]);
    client.events = told.first + static_cast<int32_t>(i / EventSize) + 1;
  }
}

// Who attacks or who is hurt must be the client's own.
void ServedFight::Happen(int role, int victim, int attacker, int skill, int change) {
  Fighter* const by = At(attacker);
  Fighter* const hurt = At(victim);
  const bool own = (by && by->runsIt == role) || (hurt && hurt->runsIt == role);
  if (!own || IsOver()) return;
  if (!hurt) {
    constexpr int MostAtOnce = 2000;
    if (by->runsIt == role) by->score += std::clamp(change, 0, MostAtOnce);
    return;
  }
  if (!hurt->shown.there || hurt->back > 0) return;
  hurt->health = std::clamp(hurt->health + change, 0, Full);
  if (hurt->health > 0) return;
  hurt->back = Seconds() + ReturnTime;
  ++hurt->deaths;
  hurt->shown.killer = static_cast<uint8_t>(by ? attacker : 0);
  hurt->shown.killedBy = static_cast<int16_t>(skill);
  if (!by || by == hurt) return;
  ++by->kills;
  by->score += ForKill;
}

void ServedFight::Step() {
  if (!begun) return;
  ++clock;
  for (Fighter& fighter : fighters)
    if (fighter.back > 0 && Seconds() >= fighter.back) {
      fighter.back = 0;
      fighter.health = Full;
    }
}

GameObject::Ptr ServedFight::Picture() const {
  std::array<DownSeat, MostSeats> seats;
  std::vector<int32_t> times;
  for (size_t i = 0; i < seats.size(); ++i) {
    const Fighter& fighter = fighters[i];
    DownSeat& seat = seats[i] = fighter.shown;
    const auto client = clients.find(fighter.runsIt);
    seat.online = client != clients.end() && client->second.online && client->second.heard;
    seat.health = static_cast<uint8_t>((fighter.health + 99) / 100);
    seat.score = static_cast<uint16_t>(std::min(fighter.score, 65535));
    times.push_back(fighter.time);
  }
  const GameObject::Ptr picture = PictureOf(clock, style, seats);
  picture->Put("t", times);
  return picture;
}

bool ServedFight::Has(int role) const {
  const auto client = clients.find(role);
  return client != clients.end() && !client->second.left;
}

bool ServedFight::SetOnline(int role, bool online) {
  const auto client = clients.find(role);
  if (client == clients.end()) return false;
  client->second.online = online;
  client->second.heard = false;  // its records count anew
  return HandOver();
}

void ServedFight::Remove(int role) {
  if (const auto client = clients.find(role); client != clients.end()) client->second.left = true;
}

// The owner's client runs the robots, or the next person's.
bool ServedFight::HandOver() {
  const auto present = [this](int role) {
    const auto client = clients.find(role);
    return client != clients.end() && client->second.online;
  };
  if (const auto next = std::ranges::find_if(people, present); !present(owner) && next != people.end()) owner = *next;
  bool changed = false;
  for (Fighter& fighter : fighters)
    if (fighter.id < 0 && !present(fighter.runsIt) && fighter.runsIt != owner) {
      fighter.runsIt = owner;
      changed = true;
    }
  return changed;
}

bool ServedFight::Deserted() const {
  return std::ranges::none_of(clients, [](const auto& client) { return client.second.online; });
}

std::string ServedFight::Drivers() const {
  std::map<int, std::string> robots;
  for (const Fighter& fighter : fighters)
    if (fighter.id < 0) robots[fighter.runsIt] = Join(robots[fighter.runsIt], std::to_string(fighter.id), ",");
  std::string text;
  for (const auto& [role, list] : robots) text = Join(text, Format("{}:{}", role, list), "#");
  return text;
}

ServedFight::Memory ServedFight::Remember(int role) const {
  Memory memory;
  for (const Fighter& fighter : fighters) {
    if (!fighter.id) continue;
    memory.deaths = Join(memory.deaths, Format("{},{}", fighter.id, fighter.deaths), ";");
    memory.kills = Join(memory.kills, Format("{},{}", fighter.id, fighter.kills), ";");
    if (fighter.id != role || !fighter.shown.heard) continue;
    const Stand::Place& place = fighter.shown.stand.place;
    memory.place = Format("{},{},{}", place[0] / 100.0f, place[1] / 100.0f, place[2] / 100.0f);
  }
  return memory;
}

void ServedFight::Keep(const GameObject::Ptr& message) {
  constexpr size_t Most = 16 << 20;
  if ((keptBytes += message->GetBytes("m").size()) < Most) kept.emplace_back(clock, message);
}

std::vector<GameObject::Ptr> ServedFight::KeptSince(int since) const {
  constexpr int OnTheirWay = 70;  // ticks
  std::vector<GameObject::Ptr> missed;
  for (const auto& [when, message] : kept)
    if (when >= since - OnTheirWay) missed.push_back(message);
  return missed;
}

int ServedFight::Score(int side) const {
  int sum = 0;
  for (size_t i = 0; i < fighters.size(); ++i)
    if (static_cast<int>(i + 1) % 2 == side) sum += fighters[i].score;
  return sum;
}

std::string ServedFight::Results() const {
  std::string text;
  for (const Fighter& fighter : fighters)
    if (fighter.id)
      text = Join(text, Format("{},{},{},{}", fighter.id, fighter.kills, fighter.deaths, fighter.score), ";");
  return text;
}

int ServedFight::DriverOf(int robot) const {
  const auto fighter = std::ranges::find(fighters, robot, &Fighter::id);
  return fighter == fighters.end() ? 0 : fighter->runsIt;
}
