// The rule book about things: who gets them, what they do, and what becomes of them.
#include "data/DTSRoomInfo.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/random.h"
#include "fight/ChickUpProtocol.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/BehaviorTree.h"
#include "modes/robots/CoordinateCalculation.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DaTaoShaModeManager.h"
#include "modes/royale/DtsAirdropManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/DtsReferee.h"

namespace {

constexpr float Reach = 5, RobotsReach = 3.5f;  // metres from which things can be taken

// Height is left out, so a thing on the floor above or below counts as near as one right beside
// him.
float Apart(Vec3 a, Vec3 b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

uint8_t SeatOf(const RoomUserInfo& seat) { return static_cast<uint8_t>(seat.Loc()); }

// Robots know these weapons.
bool CanRobotsFire(const Item& weapon) {
  // Passes whatever is numbered from the first to the last of these, both included, so a new kind
  // put between them in the enum is one that robots will pick up.
  const auto kind = static_cast<TbItemSubType2>(weapon.Subtype2);
  return kind >= TbItemSubType2::机枪 && kind <= TbItemSubType2::泡泡枪;
}

int CountOf(TbItemSubType1 kind, uint8_t seat) {
  return static_cast<int>(std::ranges::count(DtsItems::HeldBy(seat), static_cast<int>(kind), &DTSItem::ItemType1));
}

// Head, trunk and legs have the numbers after the mech's.
JiJiaType MechOf(int part) {
  // A type numbered 100 would own the parts 101 to 103; 100 itself and 104 don't belong to it.
  constexpr int Parts = 3;
  for (const JiJiaType type : JiJiaControl::Types)
    if (const int number = part - static_cast<int>(type); number >= 1 && number <= Parts) return type;
  return JiJiaType::None;
}

// Each collects one mech, by its seat, and no part twice.
bool DoesRobotMiss(int part, uint8_t seat) {
  // The remainder of the seat picks the mech: were there 3 types, seat 7 would collect Types[1].
  // It stays the same for the whole fight, so the parts add up to one set.
  return MechOf(part) == JiJiaControl::Types[seat % std::size(JiJiaControl::Types)] &&
         !std::ranges::count(DtsItems::HeldBy(seat), part, &DTSItem::ItemId);
}

// Of a robot that fights: its opponent, when it sees him.
Ref<PlayerControllerManager> OpponentOf(const RoomUserInfo& seat) {
  // Null also for a seat without a fighter, so whoever gets an opponent back may use seat.pcm
  // without asking again, as LetRobotsThrow does. The check takes the distance squared.
  const Ref<BehaviorTree> brain = seat.pcm ? seat.pcm->Get<BehaviorTree>() : nullptr;
  const float sight = AICache::GetPerceptionDistance();
  const bool fights = brain && brain->attacked && seat.HpDieState == DieState::未死亡 && seat.PlayerInfo->RunsHere() &&
                      CoordinateCalculation::CheckEnemyOutsideTheShoot(*brain, *brain->attacked, sight * sight);
  return fights ? brain->attacked : nullptr;
}

// What is better than what it wears, and a few things for later.
bool DoRobotsWant(const DTSItem& thing, uint8_t seat) {
  // Packs and grenades are capped by number: with two packs in hand a third is refused. Mech parts
  // go by DoesRobotMiss. The rest must be a weapon it can fire or one of the worn kinds, and
  // better than what it has; other kinds are left lying, as is a thing without a row.
  constexpr int Packs = 2, Grenades = 2;
  constexpr TbItemSubType1 worn[] = {TbItemSubType1::护甲, TbItemSubType1::头盔, TbItemSubType1::背包};
  const Item* const row = Item::GetItemByID(thing.ItemId);
  if (!row) return false;
  if (row->Is(TbItemSubType1::药包)) return CountOf(TbItemSubType1::药包, seat) < Packs;
  if (row->Is(TbItemSubType1::手雷)) return CountOf(TbItemSubType1::手雷, seat) < Grenades;
  if (row->Is(TbItemSubType1::机甲部件)) return DoesRobotMiss(thing.ItemId, seat);
  const bool fits = row->Is(TbItemSubType1::武器)
                        ? CanRobotsFire(*row)
                        : std::ranges::any_of(worn, [row](auto kind) { return row->Is(kind); });
  return fits && DtsItems::IsBetter(*row, seat);
}

}  // namespace

// Everybody jumps with the same weapon.
void DtsReferee::Equip() {
  // lastBox climbs to the highest number in use, since Pack counts on from there: if the boxes end
  // at 40, the first who is out leaves number 41. This has to come before the return below, which
  // a fight without a starting weapon takes.
  for (const auto& [index, thing] : GameCache::DTSItemList) lastBox = std::max(lastBox, thing.Boxid);
  const Item* const weapon = DTSRoomInfo::DTSInitEquip();
  if (!weapon || !weapon->Is(TbItemSubType1::武器)) return;
  std::vector<uint8_t> seats;
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList) {
    seats.push_back(SeatOf(*seat));
    DtsItems::Arm(seats.back(), *weapon);
  }
  // One call for all seats, after the last of them is armed.
  GameDelegateMgr::CallDTSFightPlayerEquipChange(seats);
}

// While following, nothing changes here: the things only queue up in DtsChangeItemCache. Otherwise
// they are applied at once and their numbers kept in moved, by which LandAirdrops knows what has
// been in play before.
void DtsReferee::Change(const std::vector<DTSItem>& things) {
  if (follows) return void(std::ranges::copy(things, std::back_inserter(ChickUpProtocol::DtsChangeItemCache)));
  if (things.empty()) return;
  DtsItems::Apply(things);
  for (const DTSItem& thing : things) moved.insert(thing.Index);
}

// What somebody wishes

void DtsReferee::Wish(RoomUserInfo& by, const DTSItem& wish) {
  // While following, the wish goes out unjudged. Otherwise Judge turns it into the change that
  // really happens, or into nothing.
  if (follows) return Change({wish});
  const std::optional<DTSItem> change = Judge(by, wish);
  if (!change) return;
  Change({*change});
  // The number of a plate is its owner's seat, negated: plate -7 in the hands of seat 7 has come
  // home. For other things the work ends here.
  if (change->ItemId != DtsItems::RevivePlate || change->Holder != -change->Index) return;
  const RoomInfo::Seat owner = GameCache::RoomInfo->GetRoomUserByLoc(change->Holder, RoomInfo::InFight);
  // A living owner who picks up his own plate just holds it; only who is out comes back.
  if (!owner || !owner->pcm || owner->HpDieState != DieState::死亡) return;
  LetIn(*owner->pcm);
  // What he had lies in a box. He begins anew with the weapon of the jump, unless somebody took it.
  const DTSItem* const first = DtsItems::Find(-DtsItems::Seats - owner->Loc());
  // For seat 7 that weapon has the number -32 - 7 = -39.
  if (first && DtsItems::IsFree(*first)) Change({DtsItems::Move(*first, SeatOf(*owner), true, 0)});
}

// The wish is read in this order: his own seat as holder means to take, equip or put away; Effect
// still set means to hand on or lay down; Effect cleared means to use up. Empty means refused. A
// pack heals already in here, so this must be called just once for a wish.
std::optional<DTSItem> DtsReferee::Judge(RoomUserInfo& by, const DTSItem& wish) {
  const DTSItem* const item = DtsItems::Find(wish.Index);
  // Out of play is both what has been used up and what hasn't landed yet, so neither can be wished
  // for.
  if (!by.pcm || by.HpDieState != DieState::未死亡 || !item || !item->Effect) return {};
  const uint8_t seat = SeatOf(by);
  const bool isHis = item->Holder == seat;
  if (wish.Holder == seat) {
    // The distance matters only for things that lie about; what he already holds he may equip or
    // put away anywhere.
    const bool isNear = DtsItems::IsFree(*item) && Apart(item->Point, by.pcm->Position()) <= Reach;
    return isHis || isNear ? std::optional(DtsItems::Move(*item, seat, wish.Equiped)) : std::nullopt;
  }
  if (!isHis) return {};
  // Holder 0 lays it down, a mate's seat hands it over. Either way it is no longer equiped.
  if (wish.Effect) return DtsItems::Move(*item, wish.Holder, false);
  const Item* const row = Item::GetItemByID(item->ItemId);
  if (row && row->Is(TbItemSubType1::药包)) {
    const HpUtil& hp = *by.PlayerInfo->Hp;
    // With full hit points the wish is refused, and so the pack stays his.
    if (hp.Cur() >= hp.Max) return {};
    // FuncParam is a percentage of the maximum: 30 with 200 hit points asks for 60.
    Heal(*by.pcm, hp.Max * static_cast<float>(row->FuncParam) * 0.01f);
  }
  DTSItem used = DtsItems::Move(*item, 0, false);
  // IsFree asks for Effect first, so nobody can pick this up although its holder is 0.
  used.Effect = false;
  return used;
}

// The others

void DtsReferee::Pack(const RoomUserInfo& seat) {
  // The moves are gathered as copies and applied together, after the walk over what he holds. The
  // new box has a number above the earlier ones, so his things don't mix with theirs.
  std::vector<DTSItem> changes;
  ++lastBox;
  for (const DTSItem* item : DtsItems::HeldBy(SeatOf(seat)))
    changes.push_back(DtsItems::Move(*item, 0, false, lastBox));
  Change(changes);
}

void DtsReferee::LandAirdrops() {
  if (!DTSNarrowSafetyRangeManager::Instance) return;
  const std::vector<int64_t>& times = DTSNarrowSafetyRangeManager::Instance->Plan().AirdropTimeList;
  // The clock counts seconds, the plan milliseconds. A drop timed at 60000 that falls for 10
  // seconds lands when the clock shows 70: now is then 60, and 60000 no longer exceeds 1000 * 60.
  const double now = static_cast<double>(Fight::Now()->ServerMSGClockTime) - DtsAirdropManager::Falls;
  std::vector<DTSItem> landed;
  for (const auto& [index, thing] : GameCache::DTSItemList) {
    // A box before the first airdrop gives a negative number, which turns huge as size_t, so the
    // one comparison with the size rejects both sides.
    const auto drop = static_cast<size_t>(thing.Boxid - DtsItems::FirstAirdrop);  // others lie beyond the list
    // What is in moved and has no Effect was used up; without this test it would fall from the sky
    // again.
    if (thing.Effect || drop >= times.size() || moved.contains(index)) continue;
    if (static_cast<double>(times[drop]) > 1000 * now) continue;
    // Copied out instead of changed in place, so that DTSItemList isn't written while the loop
    // walks it.
    landed.push_back(thing);
    landed.back().Effect = true;
  }
  Change(landed);
}

// Gives the first match in the order of the list, not the nearest or the best. The pointer leads
// into DTSItemList, so it should be used before the next Change.
const DTSItem* DtsReferee::WantedNear(const RoomUserInfo& robot) {
  for (const auto& [index, item] : GameCache::DTSItemList)
    if (DtsItems::IsFree(item) && Apart(item.Point, robot.pcm->Position()) <= RobotsReach &&
        DoRobotsWant(item, SeatOf(robot)))
      return &item;
  return nullptr;
}

// One thing a second
void DtsReferee::LetRobotsTake() {
  std::vector<DTSItem> changes;
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList) {
    if (!seat->isRobot || !seat->pcm || !seat->PlayerInfo->RunsHere() || seat->HpDieState != DieState::未死亡) continue;
    const DTSItem* const item = WantedNear(*seat);
    if (!item) continue;
    const uint8_t loc = SeatOf(*seat);
    constexpr TbItemSubType1 Carried[] = {TbItemSubType1::药包, TbItemSubType1::手雷, TbItemSubType1::机甲部件};
    // All but these three kinds take the place of something worn. The old thing goes out first,
    // into the box the new one came from; a robot without a helmet simply takes one.
    const bool isWorn = !std::ranges::count(Carried, static_cast<TbItemSubType1>(item->ItemType1));
    if (const DTSItem* const worn = isWorn ? DtsItems::Worn(loc, item->ItemType1) : nullptr)
      changes.push_back(DtsItems::Move(*worn, 0, false, item->Boxid));
    changes.push_back(DtsItems::Move(*item, loc, isWorn));
  }
  // Applied once, after the loop, because the pointers used in it lead to things that Apply may
  // rewrite.
  Change(changes);
}

// Whom nobody has hit for a while uses a pack when it pays.
void DtsReferee::LetRobotsHeal() {
  constexpr float Quiet = 4, Hurt = 0.5f;  // seconds; of all hit points
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList) {
    if (!seat->isRobot || !seat->pcm || !seat->PlayerInfo->RunsHere() || seat->HpDieState != DieState::未死亡) continue;
    // Both must hold: 50 of 100 hit points or fewer, and at least 4 seconds since the last hit
    // noted in hitAt.
    if (seat->PlayerInfo->Hp->GetProportion() > Hurt ||
        Fight::Now()->ServerMSGClockTime - lives[seat->gid].hitAt < Quiet)
      continue;
    for (const DTSItem* const thing : DtsItems::HeldBy(SeatOf(*seat)))
      if (thing->ItemType1 == static_cast<int>(TbItemSubType1::药包)) {
        UseUp(*seat, *thing);
        // One pack a round. The list was made before UseUp changed things, so it isn't read any
        // further.
        break;
      }
  }
}

// Makes the wish that Judge reads as using up, with holder 0 and Effect cleared. As it goes
// through Wish, a robot's pack is judged like the player's, and while following it is sent on
// instead.
void DtsReferee::UseUp(RoomUserInfo& by, const DTSItem& thing) {
  DTSItem used = DtsItems::Move(thing, 0, false);
  used.Effect = false;
  Wish(by, used);
}

// Now and then, at somebody who is far enough away.
void DtsReferee::LetRobotsThrow() {
  constexpr float Nearest = 4, Farthest = 13, Often = 0.3f;
  constexpr int Free = 0;
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList) {
    const Ref<PlayerControllerManager> opponent = seat->isRobot ? OpponentOf(*seat) : nullptr;
    // The dice fall once a second, so a robot with an opponent in range throws about every 3.3
    // seconds while its grenades last.
    if (!opponent || seat->pcm->appendObjectController->JiJiaObject || Random::Range(0.0f, 1.0f) > Often) continue;
    const float away = Apart(opponent->Position(), seat->pcm->Position());
    if (away < Nearest || away > Farthest) continue;
    const std::vector<const DTSItem*> things = DtsItems::HeldBy(SeatOf(*seat));
    const auto grenade = std::ranges::find(things, static_cast<int>(TbItemSubType1::手雷), &DTSItem::ItemType1);
    const Item* const row = grenade == things.end() ? nullptr : Item::GetItemByID((*grenade)->ItemId);
    if (!row) continue;
    seat->pcm->ChangeGrenadeSkill(*row);
    // Asked only after ChangeGrenadeSkill, which is given the grenade just found. Without a skill
    // the grenade is kept.
    if (!seat->pcm->grenadeSkill) continue;
    seat->pcm->grenadeSkill->Data.CostType = Free;
    seat->pcm->grenadeSkill->UserSkillStart(opponent->Position() + Up * 0.3f);
    UseUp(*seat, **grenade);
  }
}

// Who has all parts calls his mech when a fight begins. It doesn't last: two mechs side by side miss each other.
void DtsReferee::LetRobotsBoard() {
  constexpr size_t Parts = 3;
  constexpr int Lasts = 25;  // seconds
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList) {
    if (!seat->isRobot || !seat->pcm || !seat->PlayerInfo->RunsHere()) continue;
    if (seat->pcm->appendObjectController->JiJiaObject) {
      int& drives = lives[seat->gid].drives;
      // Decide comes by once a second, so drives counts seconds: the 26th round ends the ride and
      // sets the count back for the next one.
      if (++drives > Lasts) drives = 0, DaTaoShaModeManager::Board(*seat->PlayerInfo, JiJiaType::None);
      continue;
    }
    if (!OpponentOf(*seat)) continue;
    std::vector<const DTSItem*> parts = DtsItems::HeldBy(SeatOf(*seat));
    std::erase_if(parts, [](const DTSItem* thing) { return MechOf(thing->ItemId) == JiJiaType::None; });
    // DoesRobotMiss lets a robot pick up the parts of one mech only, and none twice, so three of
    // them make a whole set and the first one tells which mech it is.
    if (parts.size() < Parts) continue;
    const JiJiaType mech = MechOf(parts[0]->ItemId);
    for (const DTSItem* part : parts) UseUp(*seat, *part);
    DaTaoShaModeManager::Board(*seat->PlayerInfo, mech);
  }
}

// Who finds nothing more about him, and has no mates who would have to follow, looks elsewhere.
std::optional<DTSTransferController::Trip> DtsReferee::TripOf(const RoomUserInfo& robot) const {
  constexpr float Looks = 80, Walks = 70;  // metres
  constexpr float Pause = 90;              // seconds; before, the zone hasn't shrunk yet
  const auto life = lives.find(robot.gid);
  // Who has never travelled counts from 0, so no robot leaves before the clock shows 90.
  const float last = life == lives.end() ? 0 : life->second.travelledAt;
  if (Fight::Now()->ServerMSGClockTime < last + Pause || HasStandingMate(robot)) return {};
  if (FindLoot(robot, robot.pcm->Position(), Looks)) return {};
  const auto trip = DTSTransferController::From(robot.pcm->Position());
  return trip && Apart(trip->pad, robot.pcm->Position()) < Walks ? trip : std::nullopt;
}

void DtsReferee::LetRobotsTravel() {
  constexpr float OnPad = 2.5f;
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList) {
    if (!seat->isRobot || !seat->pcm || seat->HpDieState != DieState::未死亡 || !seat->PlayerInfo->RunsHere()) continue;
    if (seat->pcm->flyController->IsFly || seat->pcm->appendObjectController->JiJiaObject) continue;
    const auto trip = TripOf(*seat);
    // Nothing here walks the robot to the pad; it only jumps once it stands there. The pause
    // begins with the jump, so until then TripOf can go on naming a trip.
    if (!trip || Apart(trip->pad, seat->pcm->Position()) > OnPad) continue;
    lives[seat->gid].travelledAt = Fight::Now()->ServerMSGClockTime;
    seat->pcm->flyController->Jump(trip->landing);
  }
}

// First everybody looks for things of his own, instead of fighting for the same ones.
static bool IsAnotherThere(const RoomUserInfo& robot, Vec3 place) {
  constexpr float Near = 25;  // metres
  // Mates and the dead don't count, but an enemy who is down does.
  return std::ranges::any_of(GameCache::RoomInfo->FightRoomUserList, [&](const RoomInfo::Seat& other) {
    return other->teamNumber != robot.teamNumber && other->pcm && other->HpDieState != DieState::死亡 &&
           Apart(place, other->pcm->Position()) < Near;
  });
}

std::optional<Vec3> DtsReferee::FindLoot(const RoomUserInfo& robot, Vec3 around, float within) const {
  // The zone to come, not the present one, so that robots aren't drawn to things that the next
  // shrink leaves outside.
  const Circle& zone = DTSNarrowSafetyRangeManager::Now().next;
  const bool isEarly = DTSNarrowSafetyRangeManager::Now().NarrowSafetyRangeNum == 0;
  float least = std::numeric_limits<float>::max();
  std::optional<Vec3> nearest;
  for (const auto& [index, thing] : GameCache::DTSItemList) {
    if (!DtsItems::IsFree(thing) || Apart(thing.Point, around) > within) continue;
    // The search is bounded around the given place, but the nearest is measured from the robot
    // itself. The two differ when it searches around somewhere else.
    const float away = Apart(thing.Point, robot.pcm->Position());
    if (away >= least || !zone.Holds(thing.Point) || !DoRobotsWant(thing, SeatOf(robot))) continue;
    if (isEarly && IsAnotherThere(robot, thing.Point)) continue;
    least = away;
    nearest = thing.Point;
  }
  return nearest;
}

// Gives back how much of the harm is spared. With harm 40, a helmet of 20 percent and armour of
// 50: the helmet spares 8, the armour 16 of the remaining 32, together 24, and 16 go through. Only
// the armour wears out.
float DtsReferee::Absorb(const PlayerInfo& hurt, float harm) {
  const uint8_t seat = SeatOf(*hurt.ORoomUserInfo);
  const auto worn = [seat](TbItemSubType1 kind) { return DtsItems::Worn(seat, static_cast<int>(kind)); };
  float spared = 0;
  if (const DTSItem* const helmet = worn(TbItemSubType1::头盔))
    if (const Item* const row = Item::GetItemByID(helmet->ItemId))
      spared = harm * static_cast<float>(row->FuncParam) * 0.01f;
  const DTSItem* const armour = worn(TbItemSubType1::护甲);
  const Item* const row = armour ? Item::GetItemByID(armour->ItemId) : nullptr;
  // Armour without a positive AdditionParam neither spares nor wears, and the division below never
  // meets a zero.
  if (!row || row->AdditionParam <= 0) return spared;
  const float taken = (harm - spared) * static_cast<float>(row->Addition) * 0.01f;
  DTSItem change = *armour;
  // With an AdditionParam of 80, taking 16 costs the armour 20 of its HP. Halves round up, and
  // even the slightest hit costs 1. The sum is done in int, since HP as uint8_t would wrap below
  // zero.
  const int left = change.HP - std::max(1, Truncate(100 * taken / static_cast<float>(row->AdditionParam) + 0.5f));
  change.HP = static_cast<uint8_t>(std::max(0, left));
  // The hit that breaks the armour is still softened in full; after it the armour belongs to
  // nobody and is out of play.
  if (left <= 0) change = DtsItems::Move(change, 0, false), change.Effect = false;
  Change({change});
  return spared + taken;
}
