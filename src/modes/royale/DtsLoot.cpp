// The rule book about things: who gets them, what they do, and what becomes of them.
#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/DTSRoomInfo.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "fight/ChickUpProtocol.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/DtsReferee.h"

namespace {

constexpr float Reach = 5, RobotsReach = 3.5f;  // metres from which things can be taken

float Apart(Vec3 a, Vec3 b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

uint8_t SeatOf(const RoomUserInfo& seat) { return static_cast<uint8_t>(seat.Loc()); }

// Robots know these weapons.
bool CanRobotsFire(const Item& weapon) {
  const auto kind = static_cast<TbItemSubType2>(weapon.Subtype2);
  return kind >= TbItemSubType2::机枪 && kind <= TbItemSubType2::泡泡枪;
}

bool IsBetter(const Item& item, const DTSItem* worn) {
  const Item* const present = worn ? Item::GetItemByID(worn->ItemId) : nullptr;
  return !present || item.PickLevel > present->PickLevel;
}

}  // namespace

// Everybody jumps with the same weapon.
void DtsReferee::Equip() {
  lastBox = static_cast<int16_t>(DtsItems::Boxes(GameCache::RoomInfo->DtsItemPlan).size());
  const Item* const weapon = DTSRoomInfo::DTSInitEquip();
  if (!weapon || !weapon->Is(TbItemSubType1::武器)) return;
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList) DtsItems::Arm(SeatOf(*seat), *weapon);
}

// What the player wishes

void DtsReferee::Grant() {
  ChickUpProtocol::toBackClientClock.clear();
  std::vector<DTSItem> changes;
  for (const DTSItem& wish : std::exchange(ChickUpProtocol::DtsChangeItemCache, {}))
    if (const std::optional<DTSItem> change = Judge(wish)) changes.push_back(*change);
  if (changes.empty()) return;
  DtsItems::Apply(changes);
  for (const DTSItem& change : changes)
    if (change.ItemId == DtsItems::RevivePlate && change.Holder == -change.Index)
      if (const RoomInfo::Seat owner = GameCache::RoomInfo->GetRoomUserByLoc(change.Holder, true); owner && owner->pcm)
        Return(*owner->pcm);
}

std::optional<DTSItem> DtsReferee::Judge(const DTSItem& wish) {
  const RoomInfo::Seat own = GameCache::RoomInfo->GetSelfInfo();
  const DTSItem* const item = DtsItems::Find(wish.Index);
  if (!own || !own->pcm || own->HpDieState != DieState::未死亡 || !item || !item->Effect) return {};
  const uint8_t seat = SeatOf(*own);
  const bool isMine = item->Holder == seat;
  if (wish.Holder == seat) {
    const bool isNear = DtsItems::IsFree(*item) && Apart(item->Point, own->pcm->Position()) <= Reach;
    return isMine || isNear ? std::optional(DtsItems::Move(*item, seat, wish.Equiped)) : std::nullopt;
  }
  if (!isMine) return {};
  if (wish.Effect) return DtsItems::Move(*item, wish.Holder, false);
  const Item* const row = Item::GetItemByID(item->ItemId);
  if (row && row->Is(TbItemSubType1::药包)) {
    const HpUtil& hp = *own->PlayerInfo->Hp;
    if (hp.Cur() >= hp.Max) return {};
    Heal(*own->pcm, hp.Max * static_cast<float>(row->FuncParam) * 0.01f);
  }
  DTSItem used = DtsItems::Move(*item, 0, false);
  used.Effect = false;
  return used;
}

// Somebody carried his plate home: he is back, beside who did.
void DtsReferee::Return(PlayerControllerManager& fighter) {
  RoomUserInfo& seat = *fighter.PlayerInfo->ORoomUserInfo;
  if (seat.HpDieState != DieState::死亡) return;
  lives[seat.gid].place = 0;
  GameCache::RoomInfo->SetAlivePlayerCount(GameCache::RoomInfo->AlivePlayerCount() + 1);
  fighter.WaitViceCharactrerRelive();
  fighter.rpcPlayerManager->DTSwudi();
  if (fighter.PlayerInfo->IsMain()) GameDelegateMgr::CallDTSRelive();
}

// The others

void DtsReferee::Pack(const RoomUserInfo& seat) {
  std::vector<DTSItem> changes;
  ++lastBox;
  for (const DTSItem* item : DtsItems::HeldBy(SeatOf(seat)))
    changes.push_back(DtsItems::Move(*item, 0, false, lastBox));
  DtsItems::Apply(changes);
}

void DtsReferee::LetRobotsTake() {
  std::vector<DTSItem> changes;
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList) {
    if (!seat->isRobot || !seat->pcm || seat->HpDieState != DieState::未死亡) continue;
    const uint8_t loc = SeatOf(*seat);
    const Vec3 place = seat->pcm->Position();
    for (const auto& [index, item] : GameCache::DTSItemList) {
      if (!DtsItems::IsFree(item) || Apart(item.Point, place) > RobotsReach) continue;
      const Item* const row = Item::GetItemByID(item.ItemId);
      if (!row || !(row->Is(TbItemSubType1::护甲) || (row->Is(TbItemSubType1::武器) && CanRobotsFire(*row)))) continue;
      const DTSItem* const worn = DtsItems::Worn(loc, row->Subtype1);
      if (!IsBetter(*row, worn)) continue;
      if (worn) changes.push_back(DtsItems::Move(*worn, 0, false, item.Boxid));
      changes.push_back(DtsItems::Move(item, loc, true));
      break;  // one thing a second
    }
  }
  if (!changes.empty()) DtsItems::Apply(changes);
}

float DtsReferee::Absorb(const PlayerInfo& hurt, float harm) {
  const DTSItem* const armour = DtsItems::Worn(SeatOf(*hurt.ORoomUserInfo), static_cast<int>(TbItemSubType1::护甲));
  const Item* const row = armour ? Item::GetItemByID(armour->ItemId) : nullptr;
  if (!row || row->AdditionParam <= 0) return 0;
  const float taken = harm * static_cast<float>(row->Addition) * 0.01f;
  DTSItem change = *armour;
  const int left = change.HP - std::max(1, Truncate(100 * taken / static_cast<float>(row->AdditionParam) + 0.5f));
  change.HP = static_cast<uint8_t>(std::max(0, left));
  if (left <= 0) change = DtsItems::Move(change, 0, false), change.Effect = false;
  DtsItems::Apply({change});
  return taken;
}
