/*
 * Decides a fight over two cores and the towers before them, with a cannon that either side can
 * use. Place has to come first, as it sets where things stand and what they bear. Step then moves
 * the clock on: it fills the energy, lets towers aim, frees the cannon's seat and lets its shot
 * land. Hits, kills and wishes for the cannon come in between and use the time of the last step.
 * Tell and Left only read the outcome. An odd seat belongs to side 1, the left one, an even seat
 * to side 0.
 */
#include "host/TowerPush.h"

#include "data/CombatRows.h"
#include "data/GameCache.h"

namespace host {

namespace {

constexpr size_t Towers = 4, Numbers = 5, Objects = 2 + 2 * Towers + 1;
constexpr float Full = 100, EnergyEachSecond = 1.8f, EnergyForKill = 5;
constexpr double BetweenShots = 1.5, LongestSeat = 15, Flies = 2;  // seconds
constexpr float CannonTakes = 0.5f;                                // of all hit points

// Rounds up, so that what still stands never shows as 0: a share of 0.001 becomes 1.
uint8_t Percent(float share) { return static_cast<uint8_t>(std::ceil(std::clamp(share, 0.0f, 1.0f) * 100)); }

}  // namespace

bool TowerPush::Home::IsOpen() const {
  return std::ranges::none_of(guards, [](const Thing& guard) { return guard.hitPoints > 0; });
}

void TowerPush::Place(const std::vector<int16_t>& objects) {
  // Taken once only, and only whole: 11 objects with 5 numbers each make 55.
  if (objects.size() != Objects * Numbers || homes[0].loc || homes[1].loc) return;
  const auto read = [&](Thing& thing, size_t at) {
    const int16_t* const told = &objects[at * Numbers];
    thing.loc = told[0];
    // Places come in hundredths: 250 stands for 2.5.
    thing.place = Vec3(told[2], told[3], told[4]) / 100.0f;
    // Without a row the thing keeps 1 hit point and a reach of 0, so it never finds a target.
    if (const MonsterData* const row = GameCache::MonsterDataLists.Find(static_cast<uint16_t>(told[1]))) {
      thing.most = thing.hitPoints = static_cast<float>(std::max(row->Hp, 1));
      thing.gun = row->GunDataID;
      thing.reach = static_cast<float>(row->AttackRange);
    }
  };
  // The left side is told first but has index 1, hence 1 - side: its core is object 0 and its
  // towers 2 to 5, those of side 0 are 1 and 6 to 9.
  for (const size_t side : {1, 0}) {
    Home& home = homes[side];
    read(home, 1 - side);
    home.guards.resize(Towers);
    for (size_t i = 0; i < Towers; ++i) read(home.guards[i], 2 + (1 - side) * Towers + i);
  }
}

TowerPush::Thing* TowerPush::At(int loc) {
  for (Home& home : homes) {
    if (home.loc == loc) return &home;
    for (Thing& guard : home.guards)
      if (guard.loc == loc) return &guard;
  }
  return nullptr;
}

void TowerPush::Step(double time, const std::vector<Opponent>& fighters) {
  const auto passed = static_cast<float>(time - std::exchange(now, time));
  for (const int side : {0, 1}) {
    Home& home = homes[side];
    home.energy = std::min(Full, home.energy + EnergyEachSecond * passed);
    for (Thing& guard : home.guards) {
      // A target lasts for one step, the one in which the tower shoots.
      guard.target.reset();
      if (guard.hitPoints <= 0 || now < guard.shootsAt) continue;
      float nearest = guard.reach;
      // Only opponents count, and nearest begins at the reach, so somebody exactly at its edge
      // isn't shot at.
      for (const auto& [seat, place] : fighters)
        if (const float away = glm::distance(place, guard.place); seat % 2 != side && away < nearest)
          nearest = away, guard.target = place + Up;
      if (guard.target) guard.shootsAt = now + BetweenShots;
    }
  }
  const auto sits = [&](const Opponent& fighter) { return fighter.seat == sitter; };
  // The seat is freed after 15 seconds or when the sitter is no longer among the living, but not
  // while his shot is under way.
  if (sitter && strikesAt == 0 && (now > sitsSince + LongestSeat || std::ranges::none_of(fighters, sits))) sitter = 0;
  if (strikesAt > 0 && now >= strikesAt) Strike();
}

void TowerPush::Strike() {
  strikesAt = 0;
  sitter = 0;
  // Half of the full hit points, not of those left, so two shots bring down anything.
  if (Thing* const thing = At(target)) thing->hitPoints = std::max(0.0f, thing->hitPoints - CannonTakes * thing->most);
}

void TowerPush::Hit(int seat, Vec3 place, float harm) {
  constexpr float Near = 3;
  // The seat is the shooter's, so the harm goes to the other side.
  Home& home = homes[1 - seat % 2];
  Thing* hit = nullptr;
  float nearest = Near;
  const auto look = [&](Thing& thing) {
    if (const float away = glm::distance(thing.place, place); away < nearest) nearest = away, hit = &thing;
  };
  for (Thing& guard : home.guards) look(guard);
  // The core can be hit only once all its towers are down.
  if (home.IsOpen()) look(home);
  if (hit) hit->hitPoints = std::max(0.0f, hit->hitPoints - std::max(0.0f, harm));
}

void TowerPush::HasBeaten(int seat) {
  float& energy = homes[seat % 2].energy;
  energy = std::min(Full, energy + EnergyForKill);
}

float TowerPush::HarmOf(int loc) const {
  const Thing* const thing = const_cast<TowerPush*>(this)->At(loc);
  const Skill* const gun = thing ? GameCache::BaseSkills.Find(thing->gun) : nullptr;
  return gun ? gun->AttackValue : 0;
}

GameObject::Ptr TowerPush::Operate(int seat, const GameObject& wish) {
  const auto answer = std::make_shared<GameObject>();
  const auto loc = static_cast<uint8_t>(seat);
  if (wish.GetBool("isSit")) {
    // Refused while somebody sits there or his side's energy isn't full. This gets an answer,
    // whereas other wishes that can't be granted give null.
    if (sitter || homes[seat % 2].energy < Full) {
      answer->Put("isSit", false).Put("upSitUserLoc", loc);
      return answer;
    }
    sitter = seat;
    sitsSince = now;
    answer->Put("sitUserLoc", loc);
    return answer;
  }
  // Only the sitter may turn or shoot, and not while a shot is flying.
  if (sitter != seat || strikesAt > 0) return nullptr;
  if (wish.Has("turnToMonsterLoc")) {
    target = wish.GetByte("turnToMonsterLoc");
    answer->Put("turnToMonsterLoc", static_cast<uint8_t>(target));
    return answer;
  }
  if (!wish.Has("attackToMonsterLoc")) return nullptr;
  target = wish.GetByte("attackToMonsterLoc");
  // The shot costs all the energy at once, though it lands two seconds later, in Step.
  homes[seat % 2].energy = 0;
  strikesAt = now + Flies;
  answer->Put("isAttack", true).Put("attackToMonsterLoc", static_cast<uint8_t>(target));
  return answer;
}

void TowerPush::Tell(TowerDownProtocol& record) const {
  for (const size_t side : {0, 1}) {
    const Home& home = homes[side];
    record.Homes[side] = {Percent(home.Share()), static_cast<uint8_t>(home.energy)};
    for (size_t i = 0; i < home.guards.size(); ++i) {
      const Thing& guard = home.guards[i];
      record.Guards[side][i] = {Percent(guard.Share()), guard.target.has_value(), guard.target.value_or(Vec3(0))};
    }
  }
  record.Cannon = {static_cast<uint8_t>(sitter), static_cast<uint8_t>(target), strikesAt > 0, strikesAt > 0};
}

int TowerPush::Left(int side) const {
  constexpr float Core = 2;  // counts as much as two towers
  const Home& home = homes[side];
  // A lost core means 0, however many towers stand. Otherwise a full core with two full towers
  // gives 4 of 6, rounded up to 67.
  if (home.hitPoints <= 0) return 0;
  float sum = Core * home.Share();
  for (const Thing& guard : home.guards) sum += guard.Share();
  return Truncate(std::ceil(100 * sum / (Core + Towers)));
}

}  // namespace host
