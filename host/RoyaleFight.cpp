/*
 * Runs a battle royale on top of the ordinary served fight. Records come in through Read and Take,
 * which lead hits to Change and requests about things to Wish. Step moves the clocks of those who
 * are down, and about once a second deals out poison and lands airdrops. Fall and LetOut take a
 * fighter from standing to down to out; Nurse and Wish can bring him back. Changes to things go
 * through Give, which also notes them for Tell.
 */
#include "host/RoyaleFight.h"

#include "data/DTSRoomInfo.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "data/TableUtil.h"
#include "engine/assets/bundle.h"
#include "fight/ChickUpProtocol.h"
#include "fight/link/ChickDownProtocol.h"
#include "host/Room.h"
#include "host/Royale.h"
#include "modes/royale/DtsAirdropManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/ZoneAt.h"

namespace host {

namespace {

constexpr double LivesDown = 20, HelpTakes = 5;    // seconds
constexpr float HelpReach = 2.5f, Reach = 5;       // metres: of a mate, and from which things can be taken
constexpr float UpWith = 10;                       // hit points
constexpr int PoisonTakes = 100, SeaTakes = 2500;  // hundredths of a percent of all hit points
// The first two stand in for a skill; being negative, they make Fall let a fighter out at once.
constexpr int Poisoned = -4, Gone = -5, MostRescues = 4;
constexpr double Never = 1e9;

const Item* RowOf(const DTSItem* thing) { return thing ? Item::GetItemByID(thing->ItemId) : nullptr; }

}  // namespace

// As each client lays it out: plates, what lies in boxes, the weapon with which everybody jumps.
RoyaleFight::RoyaleFight(const Room& room, double length)
    : ServedFight(room.number, RoyaleStyle, room.owner, room.seats, length),
      lives(fighters.size()),
      team(room.royale.team) {
  // Without the tables the fight goes on with no things and no airdrops.
  const auto& data = GameCache::DataAssetBundle;
  if (!data) return;
  for (const DtsNarrowTimeData& row : TableUtil::ReadTableOfRS<DtsNarrowTimeData>(data->Text("tb_dts_circle_plan")))
    if (row.ID == room.royale.zone) plan = row;
  plan.Init(0);
  // The shared list is only a workbench: emptied here, filled, and moved into items at the end.
  GameCache::DTSItemList.clear();
  DtsItems::Fill(room.royale.things, plan.AirdropPosList);
  firstAirdrop = DtsItems::FirstAirdrop;
  const Item* const weapon = DTSRoomInfo::DTSInitEquip();
  for (const Seat& seat : room.seats) {
    const auto loc = static_cast<uint8_t>(seat.loc);
    // A plate's index is its owner's place with a minus, so place 3 has plate -3. Wish tells by
    // this whose it is.
    DTSItem plate{.Index = static_cast<int16_t>(-seat.loc), .ItemId = DtsItems::RevivePlate, .Effect = true};
    plate.Holder = loc;
    if (const Item* const row = RowOf(&plate)) plate.ItemType = row->Type, plate.ItemType1 = row->Subtype1;
    GameCache::DTSItemList[plate.Index] = plate;
    if (weapon && weapon->Is(TbItemSubType1::武器)) DtsItems::Arm(loc, *weapon);
  }
  items = std::exchange(GameCache::DTSItemList, {});
  // LetOut counts on from the highest box laid out, so its new boxes don't mix with these.
  for (const auto& [index, thing] : items) lastBox = std::max(lastBox, thing.Boxid);
}

// What a record tells of a thing depends on its kind.
std::unique_ptr<MightUpProtocol> RoyaleFight::Read(std::span<const uint8_t> bytes) {
  // Reading needs this fight's things in the shared list; the second swap puts both back, also
  // when the record can't be read.
  std::swap(items, GameCache::DTSItemList);
  auto record = ServedFight::Read(bytes);
  std::swap(items, GameCache::DTSItemList);
  return record;
}

bool RoyaleFight::Take(int role, const MightUpProtocol& record, const ClientNews& more) {
  if (!ServedFight::Take(role, record, more)) return false;
  if (const auto* const chick = dynamic_cast<const ChickUpProtocol*>(&record))
    for (const DTSItem& wish : chick->DtsChangeItem) Wish(role, wish);
  return true;
}

void RoyaleFight::Step() {
  ServedFight::Step();
  for (Fighter& fighter : fighters)
    if (LifeOf(fighter).state == DieState::倒地) Nurse(fighter);
  // Give starts a count at 30; each step takes one off, and at 0 the thing is no longer news.
  for (auto told = news.begin(); told != news.end();) told = --told->second > 0 ? std::next(told) : news.erase(told);
  if (Seconds() < second + 1) return;
  second = Seconds();
  Poison();
  LandAirdrops();
}

void RoyaleFight::Remove(int role) {
  for (Fighter& fighter : fighters)
    if (fighter.id == role && fighter.shown.isThere && LifeOf(fighter).state != DieState::死亡)
      LetOut(fighter, LifeOf(fighter).hitBy, Gone);
  ServedFight::Remove(role);
}

void RoyaleFight::Tell(MightDownProtocol& record) const {
  constexpr size_t Most = 200;
  auto* const down = dynamic_cast<ChickDownProtocol*>(&record);
  // The lower four bits become the action of one who lies there; the upper four stay as they were.
  for (size_t i = 0; i < lives.size(); ++i)
    if (uint8_t& state = record.PlayerAndRobots[i].PState; lives[i].state == DieState::倒地)
      state = static_cast<uint8_t>((state & 0xF0) | static_cast<int>(SkillState::受伤倒地));
  const auto tell = [&](int16_t index) { down->receiveDtsItemData.push_back(items.at(index)); };
  for (const auto& [index, left] : news)
    if (down->receiveDtsItemData.size() < Most) tell(index);
  // And one after the other all that ever changed hands, for who comes late.
  if (!moved.empty()) tell(*std::next(moved.begin(), record.ServerClock % std::ssize(moved)));
}

GameObject::Ptr RoyaleFight::Picture(bool plain) const {
  const GameObject::Ptr picture = ServedFight::Picture(plain);
  // Shares of 10000 become hit points: 5000 with a maximum of 200 make 100.
  std::vector<int16_t> damage;  // in hit points
  constexpr float Most = 32767;
  for (size_t i = 0; i < lives.size(); ++i)
    damage.push_back(static_cast<int16_t>(
        std::min(static_cast<float>(lives[i].damage) / Full * fighters[i].property.getBloodMax(), Most)));
  if (!plain) picture->Put("dm", damage);
  return picture;
}

// Down, up and out

bool RoyaleFight::Stands(int loc) const {
  const auto at = static_cast<size_t>(loc - 1);
  return fighters[at].shown.isThere && lives[at].state == DieState::未死亡;
}

bool RoyaleFight::HasStandingMate(int loc) const {
  for (int mate = 1; mate <= Places(); ++mate)
    if (mate != loc && TeamOf(mate) == TeamOf(loc) && Stands(mate)) return true;
  return false;
}

void RoyaleFight::Change(Fighter& fighter, int attacker, int skill, int change) {
  Life& life = LifeOf(fighter);
  // Hits from his own team, himself included, cost no health.
  if (attacker && TeamOf(attacker) == TeamOf(LocOf(fighter))) return Hold(fighter, attacker, skill);
  if (life.state == DieState::倒地 && !attacker && skill >= 0) return;  // neither ink nor buffs help him
  // Armour and the attacker's tally count only while he stands: of 2000 with 500 absorbed, 1500 go
  // on. One who is down takes the hit in full.
  if (attacker && change < 0) {
    life.hitBy = attacker;
    if (life.state == DieState::未死亡) {
      change += Absorb(fighter, -change);
      LifeOf(*At(attacker)).damage += std::min(fighter.health, -change);
    }
  }
  ServedFight::Change(fighter, attacker, skill, change);
}

// Who has nobody to help him, or fell where nobody could, is out at once.
void RoyaleFight::Fall(Fighter& fighter, int attacker, int skill) {
  Life& life = LifeOf(fighter);
  if (life.state == DieState::倒地 || skill < 0 || !HasStandingMate(LocOf(fighter)) || life.rescues >= MostRescues)
    return LetOut(fighter, attacker, skill);
  life.state = DieState::倒地;
  life.down = life.helped = life.hand = 0;
  // Counted when he goes down, not when he is helped up, so the fifth fall is final.
  ++life.rescues;
  // One unit is left, so that the next harm brings him to Fall again, which then lets him out.
  fighter.health = 1;
}

void RoyaleFight::LetOut(Fighter& fighter, int attacker, int skill) {
  const int loc = LocOf(fighter);
  // Set before all else: the search for standing mates and the recursion below must find him out
  // already.
  LifeOf(fighter).state = DieState::死亡;
  fighter.health = 0;
  ServedFight::Fall(fighter, attacker, skill);
  // Must follow the base's Fall, which sets a time for his return.
  fighter.back = Never;
  ++lastBox;
  // The loop runs over a copy, since Give writes into items.
  for (const auto& [index, thing] : std::unordered_map(items))
    if (thing.Holder == loc && thing.Effect) Give(thing, 0, false, lastBox);
  if (HasStandingMate(loc)) return;
  // With the last one who stands his mates are lost as well.
  for (Fighter& mate : fighters)
    if (TeamOf(LocOf(mate)) == TeamOf(loc) && LifeOf(mate).state == DieState::倒地)
      LetOut(mate, LifeOf(mate).hitBy, skill);
}

// A mate hits without a weapon: he gives him a hand.
void RoyaleFight::Hold(Fighter& fighter, int mate, int skill) {
  constexpr double Lasts = 1.5;  // seconds without another word
  const float apart = glm::distance(Vec3(At(mate)->shown.Pos), Vec3(fighter.shown.Pos));
  // Each such hit sets the hold to 1.5 seconds anew; holds don't add up.
  if (skill == 0 && mate != LocOf(fighter) && Stands(mate) && apart < HelpReach) LifeOf(fighter).hand = Lasts;
}

// Time stands still for who is being helped.
void RoyaleFight::Nurse(Fighter& fighter) {
  Life& life = LifeOf(fighter);
  // When the hold ends, the help so far is lost, but the seconds he already lay there still count.
  if ((life.hand -= Tick) <= 0) {
    life.helped = 0;
    if ((life.down += Tick) > LivesDown) LetOut(fighter, life.hitBy, 0);
  } else if ((life.helped += Tick) >= HelpTakes) {
    life.state = DieState::未死亡;
    fighter.health = ShareOf(fighter, UpWith);
  }
}

void RoyaleFight::Poison() {
  // At least 1, so that poison always costs something: 100 is one percent a second, and a factor
  // of 3 makes three.
  const int shrinks = std::max(1, ZoneAt(plan.DtsNarrowList, static_cast<float>(Seconds())).NarrowSafetyRangeNum);
  for (Fighter& fighter : fighters)
    if (fighter.told && fighter.shown.isDuQuan && LifeOf(fighter).state != DieState::死亡)
      ServedFight::Change(fighter, 0, Poisoned, -PoisonTakes * shrinks);
}

// The sea throws him back to the shore as long as he can bear it.
void RoyaleFight::Endanger(Fighter& fighter, SpeSkillId hazard) {
  // Water takes a quarter while more than that is left; with exactly 2500 he loses all.
  const bool isThrown =
      hazard == SpeSkillId::落水 && fighter.health > SeaTakes && LifeOf(fighter).state == DieState::未死亡;
  // The base is called directly, since this class's Change can pass over one who is down.
  ServedFight::Change(fighter, 0, static_cast<int>(hazard), isThrown ? -SeaTakes : -Full);
}

// Things

void RoyaleFight::Give(DTSItem thing, int holder, bool equiped, int box) {
  constexpr int Pictures = 30;
  // A thing leaves from where its holder stands; without a holder it keeps its place.
  if (const Fighter* const from = At(thing.Holder)) thing.Point = from->shown.Pos;
  thing = DtsItems::Move(thing, static_cast<uint8_t>(holder), equiped, static_cast<int16_t>(box));
  items[thing.Index] = thing;
  news[thing.Index] = Pictures;
  moved.insert(thing.Index);
}

DTSItem* RoyaleFight::Worn(int loc, int kind) {
  for (auto& [index, thing] : items)
    if (thing.Effect && thing.Equiped && thing.Holder == loc && thing.ItemType1 == kind) return &thing;
  return nullptr;
}

int RoyaleFight::Absorb(const Fighter& fighter, int share) {
  const int loc = LocOf(fighter);
  const Item* const helmet = RowOf(Worn(loc, static_cast<int>(TbItemSubType1::头盔)));
  // The helmet takes its percentage first, the armour its own of the rest. Of 2000, with 10 and 50
  // percent, they take 200 and 900.
  const int spared = helmet ? share * helmet->FuncParam / 100 : 0;
  DTSItem* const armour = Worn(loc, static_cast<int>(TbItemSubType1::护甲));
  const Item* const row = RowOf(armour);
  if (!row || row->AdditionParam <= 0) return spared;
  const float taken = static_cast<float>(share - spared) * static_cast<float>(row->Addition) * 0.01f;
  const float hitPoints = taken / Full * fighter.property.getBloodMax();
  DTSItem left = *armour;
  // Armour wears by at least 1 a hit. Those 900 are 18 hit points of 200; with an AdditionParam of
  // 100 it loses 18.
  const int rest = left.HP - std::max(1, Truncate(100 * hitPoints / static_cast<float>(row->AdditionParam) + 0.5f));
  left.HP = static_cast<uint8_t>(std::max(0, rest));
  left.Effect = rest > 0;
  Give(left, rest > 0 ? loc : 0, rest > 0);
  return spared + Truncate(taken);
}

void RoyaleFight::Wish(int role, const DTSItem& wish) {
  const auto found = items.find(wish.Index);
  if (found == items.end() || !found->second.Effect) return;
  const DTSItem thing = found->second;
  // A client speaks for the fighters it runs, robots too, and only while they stand.
  const auto speaksFor = [&](int loc) { return At(loc) && At(loc)->runsIt == role && Stands(loc); };
  const bool isHis = speaksFor(thing.Holder);
  if (speaksFor(wish.Holder)) {
    const Vec3 way = Vec3(At(wish.Holder)->shown.Pos) - thing.Point;
    // Height doesn't count. For what he holds already no distance is asked, so he can put it on or
    // off.
    const bool isNear = DtsItems::IsFree(thing) && glm::length(Vec2(way.x, way.z)) <= Reach;
    if (thing.Holder == wish.Holder || isNear) Give(thing, wish.Holder, wish.Equiped);
    return;
  }
  // What follows gives a thing away or uses it up, so he must hold it.
  if (!isHis) return;
  if (wish.Effect) {
    Give(thing, wish.Holder, false, wish.Boxid);
    // A plate that comes home brings its owner back.
    Fighter* const owner =
        thing.ItemId == DtsItems::RevivePlate && wish.Holder == -thing.Index ? At(wish.Holder) : nullptr;
    if (!owner || LifeOf(*owner).state != DieState::死亡) return;
    LifeOf(*owner).state = DieState::未死亡;
    // The base takes a back above 0 for dead, so it must go along with the state.
    owner->back = 0;
    owner->health = Full;
    // What he had lies in a box. He begins anew with the weapon of the jump, unless somebody took it.
    const auto first = items.find(static_cast<int16_t>(-DtsItems::Seats - wish.Holder));
    if (first != items.end() && DtsItems::IsFree(first->second)) Give(first->second, wish.Holder, true);
    return;
  }
  Fighter& by = *At(thing.Holder);
  const Item* const row = RowOf(&thing);
  // At full health the medicine is kept. Otherwise FuncParam is a percentage: 6000 and 50 would
  // make 11000, cut to 10000.
  if (row && row->Is(TbItemSubType1::药包)) {
    if (by.health >= Full) return;
    by.health = std::min(Full, by.health + Full / 100 * row->FuncParam);
  }
  DTSItem used = thing;
  used.Effect = false;
  Give(used, 0, false);
}

void RoyaleFight::LandAirdrops() {
  const double now = Seconds() - DtsAirdropManager::Falls;
  for (const auto& [index, thing] : std::unordered_map(items)) {
    // A lower box gives a negative number, which becomes huge as size_t and fails the check too.
    const auto drop = static_cast<size_t>(thing.Boxid - firstAirdrop);  // others lie beyond the list
    // Without moved, a thing that landed and was used up would land again.
    if (thing.Effect || drop >= plan.AirdropTimeList.size() || moved.contains(index)) continue;
    if (static_cast<double>(plan.AirdropTimeList[drop]) > 1000 * now) continue;
    DTSItem landed = thing;
    landed.Effect = true;
    Give(landed, 0, false, thing.Boxid);
  }
}

}  // namespace host
