/*
 * Keeps the server's state of one fight and judges what clients tell. Take checks a record, copies
 * the fighters its sender runs, and sends hits through Change to Fall and Die; the first record it
 * accepts begins the fight. Step moves the clock and brings back the dead, and Picture puts the
 * state together for the clients. Robots are run by players' clients, and ShareRobots divides them
 * anew. Places count from 1 and sides alternate by place, though subclasses may form other teams.
 */
#include "host/ServedFight.h"

#include "data/FightRules.h"
#include "data/RoomInfo.h"
#include "engine/base/text.h"
#include "engine/net/bytes.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Referee.h"
#include "fight/link/InFightMessages.h"
#include "fight/link/ModeMessages.h"
#include "fight/link/TowerUpProtocol.h"
#include "host/Room.h"
#include "host/Royale.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int Silence = 45;  // ticks, three seconds: who isn't heard so long is gone

const FightRules& RulesOf(int style) { return FightRules::Of(static_cast<FightStyle>(style)); }

// Clocks of 16 bits run around.
bool IsNewer(int16_t clock, int16_t than) { return static_cast<int16_t>(clock - than) > 0; }

// What kills at once, as the action that it comes from tells.
std::optional<SpeSkillId> HazardOf(SkillState action) {
  if (action == SkillState::落水) return SpeSkillId::落水;
  if (action == SkillState::撞火车) return SpeSkillId::撞火车;
  if (action == SkillState::轰炸伤害) return SpeSkillId::轰炸;
  return {};
}

std::string Join(const std::string& list, const std::string& entry, const char* between) {
  return list.empty() ? entry : list + between + entry;
}

}  // namespace

// A length above 0 wins over the style's own; a style that counts up has no end by time.
ServedFight::ServedFight(int number, int style, int owner, const std::vector<Seat>& seats, double length)
    : number(number),
      style(style),
      fighters(MightDownProtocol::Make(Style())->PlayerAndRobots.size()),
      owner(owner),
      decider(owner),
      length(length > 0                ? length
             : RulesOf(style).countsUp ? FightRules::Endless
                                       : RulesOf(style).seconds) {
  for (const Seat& seat : seats) {
    Fighter* const fighter = At(seat.loc);
    if (!fighter) continue;
    fighter->id = seat.gid;
    // Robots have negative ids and begin with nobody running them, until ShareRobots below finds
    // somebody.
    fighter->runsIt = std::max(seat.gid, 0);
    fighter->shown.isThere = true;
    if (seat.gid <= 0) continue;
    clients[seat.gid];
    people.push_back(seat.gid);
  }
  // These modes are decided by a standing from the start. Without one, Score adds up what the
  // fighters did.
  if (Style() == FightStyle::运输 || Style() == FightStyle::占点 || IsLevel()) standing = {0, 0, false};
  ShareRobots();
}

// Null for places outside the range; 0 is used for nobody, and callers count on that.
ServedFight::Fighter* ServedFight::At(int loc) {
  return loc >= 1 && loc <= Places() ? &fighters[static_cast<size_t>(loc - 1)] : nullptr;
}

void ServedFight::Equip(int loc, const RoomUserInfo& worn) {
  Fighter* const fighter = At(loc);
  if (!fighter) return;
  // Must come before the wait is worked out from the same property: a relive time of 5.5 gives 0.9
  // * 6 = 5.4 seconds.
  fighter->property.Init(worn);
  fighter->weapon = worn.UserEquips.WeaponID;
  // His client shows the whole wait, and brings him to his pad before its end.
  fighter->returns = 0.9f * (fighter->property.getReliveTime() + 0.5f);
}

std::unique_ptr<MightUpProtocol> ServedFight::Read(std::span<const uint8_t> bytes) {
  auto record = MightUpProtocol::Make(Style());
  // Null if the bytes don't make a record of this style.
  return record->FromBytes(bytes) ? std::move(record) : nullptr;
}

bool ServedFight::Take(int role, const MightUpProtocol& record, const ClientNews& more) {
  const auto found = clients.find(role);
  if (found == clients.end() || found->second.left) return false;
  Client& client = found->second;
  // Packets may come late or twice, and neither counts. The difference wraps, so -32768 is newer
  // than 32767 by 1.
  if (!IsNewer(record.UpClientClock, client.clock)) return false;
  client.clock = record.UpClientClock;
  client.heardAt = clock;
  client.heard = begun = true;
  // Such a client's fighters are left out when Step burns, so ink isn't counted here for them.
  client.tellsMore = more.t != 0;
  // That he is back may get lost with the link to the logic server; what he had sent before he went may come late.
  constexpr int Late = 14;  // ticks
  if (clock - client.wentAt > Late) client.online = true;
  for (size_t i = 0; i < std::min(fighters.size(), record.PlayerAndRobotsAtLoc.size()); ++i) {
    Fighter& fighter = fighters[i];
    const auto& item = record.PlayerAndRobotsAtLoc[i];
    // A client moves only the fighters it runs; what it says of others is passed over.
    if (!item || !fighter.shown.isThere || fighter.runsIt != role) continue;
    // Compared before the copy below overwrites the old state. A hazard told again in the next
    // records thus strikes only once.
    const bool isNews = !fighter.told || fighter.shown.SMsgIdx != item->SMsgIdx || fighter.shown.PState != item->PState;
    // Only what clients tell is copied; the server's own fields, such as who killed him, stay.
    static_cast<UpProtocolItem&>(fighter.shown) = *item;
    fighter.told = true;
    fighter.shown.BackClientClock = client.clock;
    fighter.time = more.t;
    // A percentage; 0 leaves the last charge in place.
    if (item->AttPre) fighter.charge = item->AttPre / 100.0f;
    if (!IsOver()) fighter.score += fighter.points.Take(item->AddMoScore, Seconds());
    if (const auto hazard = HazardOf(item->Action()); hazard && isNews) Endanger(fighter, *hazard);
  }
  size_t told = 0;
  // Harm comes as one list in the order of the hits. Once it is used up the cost is worked out
  // here.
  const auto next = [&] {
    return told < more.harm.size() ? std::optional(std::max<int>(0, more.harm[told++])) : std::nullopt;
  };
  for (const HitData& hit : record.hitDatas) {
    const Fighter* const by = At(hit.fromUserLoc);
    const bool isHis = by && by->runsIt == role;
    // A hit on no fighter may strike a tower. Its harm is told in tenths: 125 is 12.5.
    if (!hit.toUserLocs) {
      const std::optional<int> harm = next();
      const Skill* const row = HitData::SkillOf(hit.SkillID);
      if (isHis) towers.Hit(hit.fromUserLoc, hit.EndPos, harm ? *harm / 10.0f : row ? row->AttackValue : 0);
    }
    for (int loc = 1; loc <= Places(); ++loc) {
      if (!hit.getToUserLoc(loc)) continue;
      // Taken even for a hit that isn't his, or all later hits would get the wrong harm.
      const std::optional<int> harm = next();
      if (isHis) Change(*At(loc), hit.fromUserLoc, hit.SkillID, -(harm ? *harm : CostOf(hit, *by, *At(loc))));
    }
  }
  // Monsters' hits count only against the fighters whose client reports them.
  if (const auto* const tower = dynamic_cast<const TowerUpProtocol*>(&record))
    for (const auto& [monster, loc] : tower->GuardHitDatas)
      if (Fighter* const fighter = At(loc); fighter && fighter->runsIt == role)
        Change(*fighter, 0, 0, -ShareOf(*fighter, towers.HarmOf(monster)));
  // Three numbers each: place, change, skill. {3, -200, 7} takes 200 from place 3; an incomplete
  // rest is ignored.
  for (size_t i = 0; i + 3 <= more.hp.size(); i += 3)
    if (Fighter* const fighter = At(more.hp[i]); fighter && fighter->runsIt == role)
      Change(*fighter, 0, more.hp[i + 2], more.hp[i + 1]);
  return true;
}

void ServedFight::Hear(int role, const GameObject& message) {
  constexpr int Whole = 100, AtTheStart = 99;
  const bool hasCar = Style() == FightStyle::运输, hasArea = Style() == FightStyle::占点;
  if ((!hasCar && !hasArea && Style() != FightStyle::抢气球) || IsOver()) return;
  for (const std::shared_ptr<BaseMessage>& told : InFightMessages::ReadAll(message.GetBytes("m")).messages) {
    // The second number is the id of who burst it. It counts only if the sender runs that fighter.
    const auto* const burst = dynamic_cast<const ItemDieMessage*>(told.get());
    if (const auto by = std::ranges::find(fighters, burst ? burst->intVector2.y : 0, &Fighter::id);
        burst && by != fighters.end())
      by->balloons += by->runsIt == role;
    // All clients see the same car or area, but only one may tell how it stands.
    if (role != decider) continue;
    if (const auto* const area = dynamic_cast<const GrabLandScoreMessage*>(told.get()); area && hasArea)
      standing = {area->leftScore, area->rightScore, std::max(area->leftScore, area->rightScore) >= Whole};
    // With 40 left it was pushed 60; 99 and more count as not moved at all.
    const auto pushed = [](int left) { return left >= AtTheStart ? 0 : Whole - left; };
    if (const auto* const car = dynamic_cast<const StationValueMessage*>(told.get()); car && hasCar)
      standing = {pushed(car->LeftValue), pushed(car->RightValue), car->LeftValue <= 0 || car->RightValue <= 0};
  }
}

bool ServedFight::IsLevel() const { return Style() == FightStyle::闯关 || Style() == FightStyle::自制地图多人关卡; }

void ServedFight::Pass(int role) {
  if (begun && IsLevel() && role == decider) standing = {1, 0, true};
}

// Of all that he has, in hundredths of a percent.
int ServedFight::ShareOf(const Fighter& fighter, float hitPoints) {
  const float most = fighter.property.getBloodMax();
  // 50 hit points of 200 are 2500. Without a maximum nothing can be divided, and the share is 0.
  return most > 0 ? Truncate(hitPoints / most * Full) : 0;
}

int ServedFight::CostOf(const HitData& hit, const Fighter& by, const Fighter& victim) {
  const Skill* const row = HitData::SkillOf(hit.SkillID);
  if (!row || row->AttackValue <= 0) return 0;  // what helps him is told like a hit
  const auto type = static_cast<SkillTypes>(row->SkillType);
  // Main and deputy weapons have their own factor, other skills none; the fixed part is added
  // after it.
  float harm = row->AttackValue * (type == SkillTypes::普通攻击 ? by.property.GetMainAttackPre()
                                   : type == SkillTypes::手雷   ? by.property.GetDeputyAttackPre()
                                                                : 1);
  harm += by.property.GetAttackFixed();
  if (row->SkillEnum == static_cast<int>(SkillEnums::XunLi)) harm *= by.charge;
  // A blast hurts less farther away.
  harm -= std::trunc(2 * glm::distance(Vec3(hit.EndPos), Vec3(victim.shown.Pos))) * row->DamageReduce;
  // Not below 0, or a blast from far away would heal.
  return ShareOf(victim, std::max(harm, 0.0f));
}

int ServedFight::Allowance::Take(int wanted, double now) {
  // The allowance refills with time up to most. With 200 left and 1000 a second, half a second
  // later 700 may be taken, and a wish for 900 gets 700.
  left = std::min<double>(most, left + perSecond * (now - std::exchange(since, now)));
  const int taken = std::clamp(wanted, 0, static_cast<int>(left));
  // Fractions stay for the next time.
  left -= taken;
  return taken;
}

// A client may say what it likes: harm has an end, and little comes from afar or from the dead.
int ServedFight::Allowed(Fighter& hurt, Fighter* by, int change) const {
  constexpr float Farthest = 4500;  // hundredths of a metre
  constexpr double Flies = 3;       // seconds that a last shot is on its way
  // Healing has its own allowance, whoever it comes from.
  if (change >= 0) return hurt.healing.Take(change, Seconds());
  // Harm by nobody or by himself has no limit, so that hazards can take all at once.
  if (!by || by == &hurt) return change;
  const Centimetres &from = by->shown.Pos, &to = hurt.shown.Pos;
  // Height is left out, and both places must have been told, or else a distance would mean
  // nothing.
  const bool isFar = by->told && hurt.told && std::hypot(from.PosX - to.PosX, from.PosZ - to.PosZ) > Farthest;
  // Taking the wait off the time of his return gives the moment he died.
  const bool isDead = by->back > 0 && Seconds() > by->back - by->returns + Flies;
  // Suspicious harm isn't refused, but draws on an allowance of its own.
  return -(isFar || isDead ? by->farHarm : by->harm).Take(-change, Seconds());
}

void ServedFight::Change(Fighter& fighter, int attacker, int skill, int change) {
  // The dead, empty places and a fight that is over don't change any more.
  if (!fighter.shown.isThere || fighter.back > 0 || IsOver()) return;
  Fighter* const by = At(attacker);
  fighter.health = std::clamp(fighter.health + Allowed(fighter, by, change), 0, Full);
  // Subclasses may override Fall, so running out of health needn't mean death.
  if (fighter.health <= 0) Fall(fighter, attacker, skill);
}

void ServedFight::Endanger(Fighter& fighter, SpeSkillId hazard) { Change(fighter, 0, static_cast<int>(hazard), -Full); }

void ServedFight::Fall(Fighter& fighter, int attacker, int skill) {
  // The death counts in any case; what follows is for the attacker, and nobody earns it by killing
  // himself.
  Die(fighter, attacker, skill);
  Fighter* const by = At(attacker);
  if (!by || by == &fighter) return;
  // Counted when the row reaches exactly 9, so a longer row adds nothing until a death starts it
  // anew.
  constexpr int Godlike = 9;
  ++by->kills;
  by->godlike += ++by->inARow == Godlike;
  by->score += fighter.property.killScore;
  towers.HasBeaten(attacker);
}

// What ink underfoot does to him: the own one heals, an opponent's hurts, but kills nobody.
void ServedFight::Burn(Fighter& fighter) {
  constexpr int Spared = Full / 10;
  const DownProtocolItem& item = fighter.shown;
  if (!fighter.told || fighter.back > 0) return;
  const Ground ground = item.isNoInk ? NoInk : item.isEnemyInk ? EnemyInk : OwnInk;
  const int change = ShareOf(fighter, fighter.property.BloodSpeed(item.isFish, ground) * static_cast<float>(Tick));
  // Written directly, without Change, so it uses up no healing allowance and lets nobody fall. At
  // 1000 or less only healing goes on.
  if (change > 0 || fighter.health > Spared) fighter.health = std::min(fighter.health + change, Full);
}

void ServedFight::Die(Fighter& fighter, int attacker, int skill) {
  // A back above 0 marks him as dead until Step sets it to 0.
  fighter.back = Seconds() + fighter.returns;
  ++fighter.deaths;
  fighter.inARow = 0;
  DownProtocolItem& shown = fighter.shown;
  shown.KillMeUserLoc = static_cast<uint8_t>(attacker);
  shown.KillMeSkillId = static_cast<int16_t>(skill);
  // A new weapon at each death; it is kept as well, for Remember to tell.
  if (Style() == FightStyle::随机武器)
    shown.randomWeaponId = fighter.weapon = Referee::RandomWeapon(fighter.weapon, fighter.id > 0);
  // Pads go round: with 4 of them 1, 2, 3, 4, then 1 again.
  shown.randomLivePoint = static_cast<uint8_t>(lastPad = lastPad % pads + 1);
}

void ServedFight::PushTowers() {
  std::vector<TowerPush::Opponent> alive;
  // Towers get to know only living fighters whose place has been told.
  for (size_t i = 0; i < fighters.size(); ++i)
    if (fighters[i].told && fighters[i].back == 0) alive.push_back({static_cast<int>(i + 1), fighters[i].shown.Pos});
  towers.Step(Seconds(), alive);
  // Side 1 is the left one, as in Score. The fight ends when either has no towers left.
  const int left = towers.Left(1), right = towers.Left(0);
  standing = {left, right, !left || !right};
}

bool ServedFight::IsOver() const {
  const int wanted = RulesOf(style).kills;
  if (standing && standing->isOver) return true;
  // Time and kills count only once it began; a wanted number of 0 sets no limit.
  return begun &&
         (Seconds() >= length || (wanted > 0 && std::ranges::max(fighters, {}, &Fighter::kills).kills >= wanted));
}

void ServedFight::Step() {
  // The clock stands until the first record is accepted.
  if (!begun) return;
  ++clock;
  if (Style() == FightStyle::推塔) PushTowers();
  // Whose player is away waits for him: he would stand there defenceless.
  const auto isRun = [this](const Fighter& fighter) {
    const auto client = clients.find(fighter.runsIt);
    // Who has no client, such as a robot nobody runs, needn't wait for one.
    return client == clients.end() || IsThere(client->second);
  };
  for (Fighter& fighter : fighters) {
    // If his player is away longer than the wait, he returns at the first step after the player is
    // back.
    if (fighter.back > 0 && Seconds() >= fighter.back && isRun(fighter)) {
      fighter.back = 0;
      fighter.health = Full;
    }
    if (const auto client = clients.find(fighter.runsIt); client != clients.end() && !client->second.tellsMore)
      Burn(fighter);
  }
}

void ServedFight::Tell(MightDownProtocol& record) const {
  if (auto* const down = dynamic_cast<TowerDownProtocol*>(&record)) towers.Tell(*down);
}

GameObject::Ptr ServedFight::Picture(bool plain) const {
  const std::unique_ptr<MightDownProtocol> record = MightDownProtocol::Make(Style());
  const bool hasTowers = Style() == FightStyle::推塔;
  record->ServerClock = clock;
  std::vector<int32_t> times;
  std::vector<int16_t> deeds;  // kills, deaths
  for (size_t i = 0; i < fighters.size(); ++i) {
    const Fighter& fighter = fighters[i];
    // Works on a copy, so that nothing set here gets back into the fighter.
    DownProtocolItem& item = record->PlayerAndRobots[i] = fighter.shown;
    const auto client = clients.find(fighter.runsIt);
    item.isOnline = fighter.told && client != clients.end() && client->second.heard && IsThere(client->second);
    if (hasTowers) item.isThere = item.isOnline;  // it tells of no others
    // Rounded up: 1 of 10000 still shows as 1, and only the dead show 0.
    item.Blood = static_cast<uint8_t>((fighter.health + 99) / 100);
    item.AddScore = static_cast<uint16_t>(std::min(fighter.score, 65535));
    times.push_back(fighter.time);
    for (const int count : {fighter.kills, fighter.deaths}) deeds.push_back(static_cast<int16_t>(count));
  }
  // Must follow the loop, since subclasses overwrite what it has filled in.
  Tell(*record);
  const GameObject::Ptr picture = record->ToObject(Style());
  if (!plain) picture->Put("t", times).Put("kd", deeds);
  return picture;
}

std::vector<int> ServedFight::Audience() const {
  std::vector<int> roles(spectators.begin(), spectators.end());
  // Who is merely offline still belongs to it.
  for (const auto& [role, client] : clients)
    if (!client.left) roles.push_back(role);
  return roles;
}

bool ServedFight::Has(int role) const {
  const auto client = clients.find(role);
  return IsWatchedBy(role) || (client != clients.end() && !client->second.left);
}

void ServedFight::SetOnline(int role, bool online) {
  const auto client = clients.find(role);
  if (client == clients.end()) return;
  client->second.online = online;
  if (!online) client->second.wentAt = clock;
  // Until the next record he is shown as offline, though his link is there again.
  client->second.heard = false;  // its records count anew
  // Gives him the full time of silence from now on.
  client->second.heardAt = clock;
}

void ServedFight::Remove(int role) {
  spectators.erase(role);
  SetOnline(role, false);
  // The entry stays, marked as left, so that records still on their way are refused.
  if (const auto client = clients.find(role); client != clients.end()) client->second.left = true;
}

// Until it begins, everybody is on his way.
bool ServedFight::IsThere(const Client& client) const {
  return !client.left && (!begun || (client.online && clock - client.heardAt < Silence));
}

void ServedFight::SetRoomInfo(int role, const GameObject& info) {
  constexpr int Most = 100;
  if (role != owner) return;
  // Never 0, because Die takes the remainder by it.
  if (info.Has("mlc")) pads = std::clamp(info.GetInt("mlc"), 1, Most);
  if (const auto* const objects = info.Get<std::vector<int16_t>>("pos")) towers.Place(*objects);
}

GameObject::Ptr ServedFight::UseCannon(int role, const GameObject& wish) {
  const Fighter* const fighter = At(wish.GetByte("loc"));
  // The place in the wish must be that of a living fighter whom the sender runs.
  const bool may = Style() == FightStyle::推塔 && fighter && fighter->runsIt == role && fighter->back == 0;
  return may ? towers.Operate(wish.GetByte("loc"), wish) : nullptr;
}

int ServedFight::SideOf(int role) const {
  // Counts from 0, so place 1 gives 0, while Score has place 1 on side 1. Compare its results only
  // with each other.
  return static_cast<int>((std::ranges::find(fighters, role, &Fighter::id) - fighters.begin()) % 2);
}

std::vector<int> ServedFight::MatesOf(int role) const {
  const auto sideOf = [&](int person) {
    // TeamOf is virtual, so mates are right also where teams are larger than one of two sides.
    return TeamOf(static_cast<int>(std::ranges::find(fighters, person, &Fighter::id) - fighters.begin()) + 1);
  };
  std::vector<int> mates;
  // In a brawl nobody has mates, and neither has one who isn't among the players.
  if (RulesOf(style).brawl || !std::ranges::count(people, role)) return mates;
  for (const int person : people)
    if (person != role && sideOf(person) == sideOf(role)) mates.push_back(person);
  return mates;
}

// Those of the own side first: nobody shall have all his opponents near, and all others far away.
bool ServedFight::ShareRobots() {
  std::vector<std::pair<int, int>> robotsOf;  // by role
  for (const int role : people)
    if (IsThere(clients[role])) robotsOf.emplace_back(role, 0);
  // With nobody there all stays as it is, and the next call finds the robots still waiting.
  if (robotsOf.empty()) return false;
  const auto find = [&](int role) { return std::ranges::find(robotsOf, role, &std::pair<int, int>::first); };
  // Who comes back doesn't know how it stands, be he the owner.
  const int decided = std::exchange(decider, find(decider) != robotsOf.end() ? decider : robotsOf.front().first);
  const auto give = [&](Fighter& robot, std::pair<int, int>& to) {
    // The former runner is remembered, since MaySpeakFor still accepts his messages on their way.
    robot.ranIt = std::exchange(robot.runsIt, to.first);
    ++to.second;
  };
  std::vector<Fighter*> alone;
  for (Fighter& fighter : fighters) {
    if (fighter.id >= 0) continue;
    // Robots stay with a runner who is still there; this keeps the changes few.
    if (const auto runs = find(fighter.runsIt); runs != robotsOf.end())
      ++runs->second;
    else
      alone.push_back(&fighter);
  }
  bool changed = !alone.empty() || decided != decider;
  for (Fighter* const robot : alone) {
    const int side = SideOf(robot->id);
    // The number of robots decides first, and the side only between equals: a client with 1 on the
    // other side comes before one with 2 on the own.
    give(*robot, *std::ranges::min_element(robotsOf, {}, [&](const auto& client) {
      return std::pair(client.second, SideOf(client.first) != side);
    }));
  }
  for (;;) {
    const auto [least, most] = std::ranges::minmax_element(robotsOf, {}, &std::pair<int, int>::second);
    // Evens out until the difference is below 2: 5 and 1 become 4 and 2, then 3 and 3.
    if (most->second - least->second < 2) return changed;
    const int side = SideOf(least->first);
    // Any robot of the busiest will do, but one of the receiver's side is preferred. There is
    // always one, as he has at least 2.
    Fighter* moved = nullptr;
    for (Fighter& fighter : fighters)
      if (fighter.id < 0 && fighter.runsIt == most->first && (!moved || SideOf(fighter.id) == side)) moved = &fighter;
    --most->second;
    give(*moved, *least);
    changed = true;
  }
}

bool ServedFight::Deserted() const {
  // Also true for a fight without any players.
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
  // The later of two clocks is taken: a client at 100 gives (100 + 2) * 3 / 2 = 153.
  Memory memory{.clock = clock};
  // The client's own clock runs slower, and shall go on from where it was.
  if (const auto client = clients.find(role); client != clients.end())
    memory.clock = std::max(clock, static_cast<int16_t>((client->second.clock + 2) * 3 / 2));
  for (const Fighter& fighter : fighters) {
    // An id of 0 is an empty place.
    if (!fighter.id) continue;
    memory.deaths = Join(memory.deaths, Format("{},{}", fighter.id, fighter.deaths), ";");
    memory.kills = Join(memory.kills, Format("{},{}", fighter.id, fighter.kills), ";");
    if (Style() == FightStyle::随机武器)
      memory.weapons = Join(memory.weapons, Format("{},{}", fighter.id, fighter.weapon), ";");
    // Pad and place are told only for the one who comes back, and only if his place was ever
    // known.
    if (fighter.id != role || !fighter.told) continue;
    memory.pad = fighter.shown.randomLivePoint;
    const Vec3 place = fighter.shown.Pos;
    memory.place = Format("{},{},{}", place.x, place.y, place.z);
  }
  return memory;
}

// What a fighter painted becomes few long messages: who comes late would get ten thousands of short ones.
void ServedFight::Keep(const GameObject& message) {
  constexpr size_t Most = 16 << 20, Longest = 8000;  // bytes
  ByteReader packet(message.GetBytes("m"));
  const int sender = packet.I32();
  const int16_t count = packet.I16();
  const size_t head = packet.Position();
  // Walks over all messages, each with its length before it. A broken length or anything left over
  // drops the packet before it is stored.
  for (int left = count; left > 0; --left) packet.Raw(packet.U16());
  if (packet.Failed() || packet.Left() > 0) return;
  const auto added = std::span(message.GetBytes("m")).subspan(head);
  // The limit is for the whole fight; beyond it new paint isn't kept.
  if (keptBytes + added.size() > Most) return;
  keptBytes += added.size();
  std::vector<Kept>& all = kept[sender];
  // Checked before adding, so one message may grow past the limit by the last packet.
  if (all.empty() || all.back().messages.size() > Longest) all.push_back({});
  Kept& last = all.back();
  last.until = clock;
  last.time = message.GetInt("t");
  last.count = static_cast<int16_t>(last.count + count);
  last.messages.insert(last.messages.end(), added.begin(), added.end());
}

std::vector<GameObject::Ptr> ServedFight::KeptSince(int since) const {
  constexpr int OnTheirWay = 70;  // ticks
  std::vector<GameObject::Ptr> missed;
  for (const auto& [sender, all] : kept)
    for (const Kept& ink : all) {
      // A message goes whole or not at all, by the time of its last part. With until at 100 it is
      // sent for a since of 170, but not for 171.
      if (ink.until + OnTheirWay < since) continue;
      ByteWriter packet;
      // The same layout that Keep reads: sender, count, then the messages with their lengths.
      packet.I32(sender);
      packet.I16(ink.count);
      packet.Raw(ink.messages);
      missed.push_back(std::make_shared<GameObject>());
      missed.back()->Put("m", packet.bytes).Put("t", ink.time);
    }
  return missed;
}

int ServedFight::Score(int side) const {
  constexpr int ForBalloon = 1, ForOpponent = 2;
  // Where there is a standing it alone counts. Side 1 is left and has the odd places.
  if (standing) return side ? standing->left : standing->right;
  int score = 0;
  for (size_t i = 0; i < fighters.size(); ++i) {
    const Fighter& fighter = fighters[i];
    if (static_cast<int>(i + 1) % 2 == side)
      score +=
          Style() == FightStyle::抢气球 ? fighter.balloons * ForBalloon + fighter.kills * ForOpponent : fighter.score;
  }
  return score;
}

bool ServedFight::HasWon(int role) const {
  const auto own = std::ranges::find(fighters, role, &Fighter::id);
  if (own == fighters.end()) return false;
  if (RulesOf(style).brawl) {  // who beat the most, and fell less often
    // Deaths are negated, so that fewer of them make the greater pair.
    const auto figures = [](const Fighter& fighter) { return std::pair(fighter.kills, -fighter.deaths); };
    // Equals at the top have all won, but nobody without a kill.
    return own->kills > 0 && figures(*own) == figures(std::ranges::max(fighters, {}, figures));
  }
  const int side = static_cast<int>(own - fighters.begin() + 1) % 2;
  // With equal scores neither side has won.
  return Score(side) > Score(1 - side);
}

void ServedFight::Report(int role, FightReport& report) const {
  const auto own = std::ranges::find(fighters, role, &Fighter::id);
  if (own == fighters.end()) return;
  const auto figures = [](const Fighter& fighter) {
    return PlayerInfo::KDI(static_cast<float>(fighter.score), fighter.kills, fighter.deaths);
  };
  report.kills = own->kills, report.deaths = own->deaths, report.godlike = own->godlike;
  report.rank = report.sideRank = 1;
  // Begins with the victory; the loop takes it away if a mate did better, so only a winner can be
  // best.
  report.best = HasWon(role);
  for (size_t i = 0; i < fighters.size(); ++i) {
    const Fighter& other = fighters[i];
    const bool isMate = static_cast<int>(i) % 2 == (own - fighters.begin()) % 2;
    // Only more kills push him down, so equals share a rank: 5, 5 and 3 give 1, 1 and 3.
    report.rank += other.kills > own->kills;
    report.sideRank += isMate && other.kills > own->kills;
    // In a brawl who has won is the best one.
    if (isMate && !RulesOf(style).brawl && figures(other) > figures(*own)) report.best = false;
  }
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
  // 0 both for an unknown id and for a robot without a runner.
  return fighter == fighters.end() ? 0 : fighter->runsIt;
}

bool ServedFight::MaySpeakFor(int role, int id) const {
  const auto fighter = std::ranges::find(fighters, id, &Fighter::id);
  // The one who ran it before counts as well, since his messages may arrive after it changed
  // hands.
  return fighter != fighters.end() && (fighter->runsIt == role || fighter->ranIt == role);
}

}  // namespace host
