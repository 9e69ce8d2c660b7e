/*
 * Holds the rules for everything that can be picked up, all of it in GameCache::DTSItemList under
 * its Index. Fill and Arm put things in as the fight begins, and the queries read them through
 * Where, which leaves out what has no Effect. Take, Drop and the other wishes change nothing
 * there: they wait until Wishes hands them over. The state changes when Apply gets the outcome,
 * rebuilds the lists of the seats concerned and then calls the listeners.
 */
#include "modes/royale/DtsItems.h"

#include <algorithm>
#include <set>

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TableUtil.h"
#include "engine/assets/bundle.h"
#include "fight/ChickUpProtocol.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "ui/Msg.h"
#include "ui/UITool.h"

namespace {

bool IsWearable(const DTSItem& item) { return item.ItemType == static_cast<int>(TbItemType::装备); }

Ref<PlayerControllerManager> FighterAt(uint8_t seat) {
  // Seat 0 is nobody. Callers must expect null, also for a seat without a fighter in the scene.
  const RoomInfo::Seat user = seat ? GameCache::RoomInfo->GetRoomUserByLoc(seat, RoomInfo::InFight) : nullptr;
  return user ? user->pcm : nullptr;
}

DTSItem Make(int index, int itemId, int hp) {
  DTSItem item;
  item.Index = static_cast<int16_t>(index);
  item.ItemId = itemId;
  // HP is one byte: 300 from the table becomes 255, not 44.
  item.HP = item.MaxHP = static_cast<uint8_t>(std::clamp(hp, 0, 255));
  item.Effect = true;
  if (const Item* const row = Item::GetItemByID(itemId)) item.ItemType = row->Type, item.ItemType1 = row->Subtype1;
  return item;
}

// Drinks act on the client of who drinks.
void UsedEnergyDrug(const DTSItem& item, uint8_t seat) {
  const Ref<PlayerControllerManager> fighter = FighterAt(seat);
  const Item* const row = Item::GetItemByID(item.ItemId);
  if (!fighter || !row || !row->Is(TbItemSubType1::能量药剂)) return;
  PropertyUtil& energy = fighter->PlayerInfo->Energy;
  Debuger::Log("使用了能量药剂前:{}", energy.Cur);
  energy.Add(row->AdditionRatio);
  Debuger::Log("使用了能量药剂后:{}", energy.Cur);
}

}  // namespace

// As the fight begins

std::vector<DTSMapItemData> DtsItems::Boxes(int plan) {
  std::vector<DTSMapItemData> boxes;
  if (const auto& data = GameCache::DataAssetBundle)
    boxes = TableUtil::ReadTableOfRS<DTSMapItemData>(data->Text("tb_dts_item_point"));
  std::erase_if(boxes, [plan](const DTSMapItemData& box) { return box.Planid != plan; });
  for (DTSMapItemData& box : boxes) box.Init();
  return boxes;
}

void DtsItems::Fill(int plan, const std::vector<Vec3>& airdrops) {
  constexpr int FromTheSky = 0;  // the plan of what they bring
  std::vector<DTSMapItemData> boxes = Boxes(plan);
  // Boxes count from 1, as 0 means no box. With 40 on the ground the airdrops begin at 41, in the
  // plan's order, and DtsAirdropManager::PlaceOf counts on that.
  FirstAirdrop = static_cast<int>(boxes.size()) + 1;
  const std::vector<DTSMapItemData> brought = Boxes(FromTheSky);
  // Two contents for three drops are used as 0, 1, 0. The test for empty also keeps the remainder
  // from dividing by zero.
  for (size_t i = 0; i < airdrops.size() && !brought.empty(); ++i)
    boxes.emplace_back(brought[i % brought.size()]).MapPosition += airdrops[i];
  int16_t box = 0;
  int index = 0;
  GameCache::DTSWeaponItems.clear();
  for (const DTSMapItemData& point : boxes) {
    ++box;
    for (const DTSItemData& content : point.ItemIdList)
      for (int i = 0; i < content.itemNum; ++i) {
        // Index follows from the order of the tables, and changes name things by it, so another
        // order here would make the same number mean another thing.
        DTSItem item = Make(++index, content.itemId, content.itemValue);
        item.Point = point.MapPosition;
        item.Boxid = box;
        // What an airdrop brings is in the list, but Where passes over it until a change gives it
        // Effect.
        item.Effect = box < FirstAirdrop;
        GameCache::DTSItemList[item.Index] = item;
        const Item* const row = Item::GetItemByID(content.itemId);
        auto& weapons = GameCache::DTSWeaponItems;
        if (!row || !row->Is(TbItemSubType1::武器) || std::ranges::count(weapons, row)) continue;
        weapons.push_back(row);
        Debuger::Log("<color=red>AddItemToWeapons</color>:{}", row->Name);
      }
  }
}

// After the plates, which have the numbers of the seats.
void DtsItems::Arm(uint8_t seat, const Item& weapon) {
  // With 20 seats, say, seat 3 gets -23, clear of its plate at -3 and of the positive numbers from
  // Fill.
  DTSItem item = Make(-Seats - seat, weapon.ID, 100);
  item.Holder = seat;
  item.Equiped = true;
  GameCache::DTSItemList[item.Index] = item;
  ListSeat(seat);
}

// Who holds what

uint8_t DtsItems::OwnSeat() {
  const RoomInfo::Seat own = GameCache::RoomInfo->GetSelfInfo();
  return static_cast<uint8_t>(own ? own->Loc() : 0);
}

DTSItem* DtsItems::Find(int index) {
  const auto found = GameCache::DTSItemList.find(static_cast<int16_t>(index));
  return found == GameCache::DTSItemList.end() ? nullptr : &found->second;
}

static std::vector<const DTSItem*> Where(const std::function<bool(const DTSItem&)>& fits) {
  std::vector<const DTSItem*> found;
  for (const auto& [index, item] : GameCache::DTSItemList)
    if (item.Effect && fits(item)) found.push_back(&item);
  // Who stops at the first fit, as Worn does, thus gets the lowest Index, whatever order the map
  // has.
  std::ranges::sort(found, {}, &DTSItem::Index);
  return found;
}

std::vector<const DTSItem*> DtsItems::InBox(int box) {
  return Where([box](const DTSItem& item) { return item.Boxid == box && IsFree(item); });
}
std::vector<const DTSItem*> DtsItems::HeldBy(uint8_t seat) {
  return Where([seat](const DTSItem& item) { return item.Holder == seat; });
}

const DTSItem* DtsItems::Worn(uint8_t seat, int kind) {
  for (const DTSItem* item : HeldBy(seat))
    if (item->Equiped && item->ItemType1 == kind) return item;
  return nullptr;
}

static const Item* WornRow(int kind, uint8_t seat) {
  const DTSItem* const worn = DtsItems::Worn(seat, kind);
  return worn ? Item::GetItemByID(worn->ItemId) : nullptr;
}

bool DtsItems::IsBetter(const Item& item, uint8_t seat) {
  const Item* const present = WornRow(item.Subtype1, seat);
  // Equal levels are neither better nor worse. With nothing worn everything is better and nothing
  // worse.
  return !present || item.PickLevel > present->PickLevel;
}

bool DtsItems::IsWorse(const Item& item, uint8_t seat) {
  const Item* const present = WornRow(item.Subtype1, seat);
  return present && item.PickLevel < present->PickLevel;
}

const DTSItem* DtsItems::PackFor(uint8_t seat, int percent) {
  const DTSItem* best = nullptr;
  int heals = 0;
  for (const DTSItem* const thing : HeldBy(seat)) {
    const Item* const row = Item::GetItemByID(thing->ItemId);
    if (!row || !row->Is(TbItemSubType1::药包)) continue;
    // While the best is too weak, only a stronger one replaces it; once it suffices, only a weaker
    // one that still does. For 50 percent, packs of 30, 75 and 60 lead from 30 to 75 to 60. If
    // none suffices, the strongest remains.
    if (best && (heals < percent ? row->FuncParam <= heals : row->FuncParam < percent || row->FuncParam >= heals))
      continue;
    best = thing;
    heals = row->FuncParam;
  }
  return best;
}

DTSItem DtsItems::Move(const DTSItem& item, uint8_t holder, bool equiped, int16_t box) {
  DTSItem moved = item;
  moved.Holder = holder;
  moved.Equiped = equiped;
  moved.Boxid = box;
  return moved;
}

void DtsItems::ListSeat(uint8_t seat) {
  if (!GameCache::GameUserInfo) return;
  Role& role = *GameCache::GameUserInfo;
  std::vector<CharacterEquip> worn;
  std::vector<CharacterItem> bag;
  for (const DTSItem* item : HeldBy(seat))
    if (IsWearable(*item))
      worn.push_back({.ID = item->Index, .EquipID = item->ItemId, .IsEquip = item->Equiped, .EquipValue = item->HP});
    else
      bag.push_back({.ID = item->Index, .ItemID = item->ItemId, .Qty = 1});
  // Copied here, because for the own seat worn is moved away below. Everybody's equipment is kept,
  // but only the own bag.
  role.DTSAllPlayerEquip[seat] = worn;
  if (seat != OwnSeat()) return;
  role.DTSCharacterEquipList = std::move(worn);
  role.DTSCharacterItemList = std::move(bag);
}

void DtsItems::Apply(const std::vector<DTSItem>& changes) {
  constexpr uint8_t Nobody = 0;
  std::set<uint8_t> seats, dressed;  // who has something else, and who wears something else
  bool isBagNew = false;
  std::vector<DTSItem> moved;
  for (const DTSItem& change : changes) {
    DTSItem* const item = Find(change.Index);
    if (!item) continue;
    // A copy, since item is overwritten next and the steps below compare old with new.
    const DTSItem before = *item;
    // A dropped thing has the negated seat as its holder: -3 in a byte is 253, which is above
    // Seats and so counts as nobody.
    const uint8_t from = before.Holder <= Seats ? before.Holder : Nobody,
                  to = change.Holder <= Seats ? change.Holder : Nobody;
    item->Effect = change.Effect;
    item->Holder = change.Holder;
    // Take asks for everything to be worn; medicine and the like never are, nor is what nobody
    // holds.
    item->Equiped = change.Equiped && to && IsWearable(*item);
    item->Boxid = change.Boxid;
    item->HP = change.HP;
    // It lies where he stood.
    if (const Ref<PlayerControllerManager> dropper = from != to ? FighterAt(from) : nullptr)
      item->Point = dropper->Position() + dropper->Object().ForwardAxis() + Up;
    if (!change.Effect && before.Effect) UsedEnergyDrug(before, from);
    // A plate that comes home brings its owner back, beside who brought it.
    if (item->ItemId == RevivePlate && to && to == -item->Index && from && from != to)
      if (const Ref<PlayerControllerManager> owner = FighterAt(to), bringer = FighterAt(from); owner && bringer)
        owner->DtsReliveTransform = bringer->Object();
    const bool looksElse = IsWearable(*item) && (from != to || before.Equiped != item->Equiped);
    for (const uint8_t seat : {from, to}) {
      if (seat) seats.insert(seat);
      if (seat && looksElse) dressed.insert(seat);
    }
    isBagNew |= !IsWearable(*item) && (from == OwnSeat() || to == OwnSeat());
    // Holder is compared besides the seats, since 0 and 253 are both nobody. A change of HP or
    // Equiped alone isn't passed on here.
    if (from != to || before.Effect != item->Effect || before.Boxid != item->Boxid || before.Holder != item->Holder)
      moved.push_back(*item);
  }
  // The lists come before the calls, so that listeners already find the new state in them. The
  // last call is made even when nothing moved.
  for (const uint8_t seat : seats) ListSeat(seat);
  if (isBagNew) GameDelegateMgr::CallDTSFightBagChange();
  if (dressed.contains(OwnSeat())) GameDelegateMgr::CallDTSFightEquipChange();
  if (!dressed.empty())
    GameDelegateMgr::CallDTSFightPlayerEquipChange(std::vector<uint8_t>(dressed.begin(), dressed.end()));
  GameDelegateMgr::CallDTSFightItemUDPChange(moved);
}

DtsItems::Load DtsItems::LoadOf(uint8_t seat) {
  constexpr int PersonWeight = 100;
  Load load{0, PersonWeight};
  // Only wearables weigh anything, worn or not. A backpack of weight 10 with room for 50 turns 0
  // of 100 into 10 of 150.
  for (const DTSItem* item : HeldBy(seat))
    if (const Item* const row = IsWearable(*item) ? Item::GetItemByID(item->ItemId) : nullptr) {
      load.mass += row->Weight;
      if (row->Is(TbItemSubType1::背包)) load.most += row->FuncParam;
    }
  return load;
}

// Wishes

bool DtsItems::isCanPickup(int pickupMass) {
  const Load load = LoadOf(OwnSeat());
  return load.mass + pickupMass <= load.most;
}

bool DtsItems::TakeIfLight(int index) {
  const DTSItem* const item = Find(index);
  const Item* const row = item ? Item::GetItemByID(item->ItemId) : nullptr;
  // An unknown thing fails silently; only too much weight gets a message. True means the wish was
  // made, not that he has it.
  if (!row || !isCanPickup(row->Weight)) {
    if (row) Msg::ShowMsgErr("负重太多，请先卸下一些物品！");
    return false;
  }
  Take(index);
  return true;
}

void DtsItems::Wish(int index, uint8_t holder, bool effect, bool equiped) {
  if (!Find(index)) return;
  UITool::DtsChangeItemData(static_cast<int16_t>(index), holder, effect, equiped);
  UITool::DtsToBackClientClock();
}

std::vector<DTSItem> DtsItems::Wishes() {
  ChickUpProtocol::toBackClientClock.clear();
  // Hands the queue over and leaves it empty, so that no wish is given out twice.
  return std::exchange(ChickUpProtocol::DtsChangeItemCache, {});
}

void DtsItems::Take(int index) { Wish(index, OwnSeat(), true, true); }
// Effect stays on, so the thing remains for others to find; the negated seat tells who dropped it.
void DtsItems::Drop(int index) { Wish(index, static_cast<uint8_t>(-OwnSeat()), true, true); }
// The same holder as for Drop, but without Effect: Apply sees it go off and lets an energy drink
// work for its former holder.
void DtsItems::Use(int index) { Wish(index, static_cast<uint8_t>(-OwnSeat()), false, false); }
void DtsItems::Throw(int index) { Wish(index, 0, false, false); }
// A plate's number is its owner's seat negated: -3 goes to seat 3, as Apply expects.
void DtsItems::HandBack(int index) { Wish(index, static_cast<uint8_t>(std::abs(index)), true, false); }
