// Items of a battle royale change hands: each client tells the others with the next frame that it sends.
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/physics/physics.h"
#include "engine/ui/widgets.h"
#include "fight/ChickUpProtocol.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/flow/DoPathManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/HuoJianPaoSkill.h"
#include "figures/ClothesController.h"
#include "figures/EquipsController.h"
#include "figures/HujiaController.h"
#include "ui/CharacterModel.h"
#include "ui/UITool.h"

namespace {

int KindOf(const CharacterEquip& equip) {
  const Item* const item = Item::GetItemByID(equip.EquipID);
  return item ? item->Subtype1 : 0;
}

// The player's things in this fight.
const std::vector<CharacterEquip>& Bag(uint8_t seat) {
  // The empty bag is static because the function returns a reference, which must outlive the call
  // even for a seat that has no entry.
  static const std::vector<CharacterEquip> none;
  const auto& bags = GameCache::GameUserInfo->DTSAllPlayerEquip;
  const auto found = bags.find(seat);
  return found == bags.end() ? none : found->second;
}

// Searches from the front. The result points into the bag, so it must not be kept once the bag
// changes.
const CharacterEquip* FindOther(const std::vector<CharacterEquip>& bag, int index, int kind) {
  const auto other = std::ranges::find_if(
      bag, [&](const CharacterEquip& equip) { return equip.ID != index && KindOf(equip) == kind; });
  return other == bag.end() ? nullptr : &*other;
}

DTSItem Change(int index, uint8_t holder, bool effect, bool equiped) {
  DTSItem change;
  change.Index = static_cast<int16_t>(index);
  change.Holder = holder;
  change.Effect = effect;
  change.Equiped = equiped;
  return change;
}

}  // namespace

void UITool::DtsChangeItemData(int16_t vIndex, uint8_t Holder, bool Effect, bool Equiped) {
  // The seat's negative, wrapped to a byte: seat 3 gives 253. As a Holder it marks what this
  // player gives away, so it must be cast the same way wherever the two are compared.
  const auto own = static_cast<uint8_t>(GameCache::RoomInfo->GetSelfInfo()->Loc()), given = static_cast<uint8_t>(-own);
  std::vector<DTSItem>& pending = ChickUpProtocol::DtsChangeItemCache;
  DTSItem main = Change(vIndex, Holder, Effect, Equiped);
  const auto onMap = GameCache::DTSItemList.find(vIndex);
  const DTSItem* const mapItem = onMap == GameCache::DTSItemList.end() ? nullptr : &onMap->second;
  const Item* const row = mapItem ? Item::GetItemByID(mapItem->ItemId) : nullptr;
  // True only if both mapItem and row were found. The branches below rely on this when they use
  // either without a test.
  const bool isWearable = row && row->Type == static_cast<int>(TbItemType::装备);
  const std::vector<CharacterEquip>& bag = Bag(own);

  if (Holder == own && isWearable) {
    // One worn piece of a kind: the new one takes its place.
    const CharacterEquip *worn = nullptr, *other = nullptr;
    // Goes from the back and stops at the first other piece of this kind, so `worn` is known only
    // if a worn one turned up by then. With worn 10 alone in the bag, taking 20 finds 10 as both,
    // and 10 is given away.
    for (size_t i = bag.size(); i-- > 0 && !other;) {
      if (KindOf(bag[i]) != row->Subtype1) continue;
      if (bag[i].IsEquip == 1) worn = &bag[i];
      if (bag[i].ID != vIndex) other = &bag[i];
    }
    if (other && worn) {
      pending.push_back(Change(worn->ID, given, true, false));
    } else if (other && row->Is(TbItemSubType1::武器)) {
      // A weapon that already lies in his bag is put on, and the other one stays his but is taken
      // off. One that comes from elsewhere goes into the bag unworn. FindOther can't fail here,
      // since `other` has shown that there is one.
      if (mapItem->Holder == own && !mapItem->Equiped)
        pending.push_back(Change(FindOther(bag, vIndex, row->Subtype1)->ID, own, true, false));
      else
        main.Equiped = false;
    }
  } else if (Holder == given) {
    // What he gives away is no longer worn. If he wore it until now, the first other piece of its
    // kind in the bag is put on instead.
    main.Equiped = false;
    if (isWearable && mapItem->Equiped)
      if (const CharacterEquip* const next = FindOther(bag, vIndex, row->Subtype1))
        pending.push_back(Change(next->ID, own, true, true));
  }
  // The main change goes before everything that waits, its companion stays at the end: with x
  // pending, main m and companion s the list becomes m, x, s.
  pending.insert(pending.begin(), main);
  if (!Debuger::EnableLog) return;
  std::string data;  // the last one first
  for (const DTSItem& change : pending)
    data =
        Format("{}:{}:{}:{}:{}:/n/r", change.Index, change.Boxid, change.Holder, change.Effect, change.Equiped) + data;
  Debuger::LogError("data->>{}", data);
}

void UITool::DtsToBackClientClock() {
  // One past sentClock, cut to 16 bits: after 41 it queues 42.
  ChickUpProtocol::toBackClientClock.push_back(static_cast<int16_t>(ChickUpProtocol::sentClock + 1));
}

void UITool::HitRandom(int skillid, const Vec3& position) {
  constexpr float Above = 100, Depth = 99999;
  Skill* const row = Skill::GetHeroSkillByID(skillid);
  if (!row) return;
  // Both calls prepare the row that the rocket code gets below, so they must come before it.
  row->SetDamageRange();
  row->SetBuffPool();
  // The ray starts 100 above the position, so it also finds a floor that lies a little higher than
  // the point itself. Without a hit the position is used as it came.
  const Hit floor = Physics::Ray(position + Up * Above, -Up, Depth, SettingUtil::floorRayLayer);
  HuoJianPaoSkill::HuoJiangPaorRandom(*row, floor ? floor.point : position);
}

// Others in it: what they wear now, and the view of who follows one

void UITool::ChangeEquipDTS(RoomUserInfo* seat) {
  if (!seat || !seat->pcm) return;
  const auto& all = GameCache::GameUserInfo->DTSAllPlayerEquip;
  const auto own = all.find(static_cast<uint8_t>(seat->Loc()));
  if (own == all.end()) return;
  CharacterLook look = CharacterLook::Of(*seat);
  // The look starts from the default clothes and not from the current ones, so a piece that was
  // taken off disappears. The worn pieces are then laid over it one by one, from the back of the
  // bag to its front.
  look.worn = UserEquipeds::GetUserEquipeds(seat->DTSDefaultEquip);
  const CharacterEquip* armour = nullptr;
  for (size_t i = own->second.size(); i-- > 0;) {
    const CharacterEquip& piece = own->second[i];
    const Item* const item = piece.IsEquip == 1 ? Item::GetItemByID(piece.EquipID) : nullptr;
    if (!item) continue;
    look = look.With(item->ID);
    if (item->Is(TbItemSubType1::护甲)) armour = &piece;
  }
  PlayerControllerManager& fighter = *seat->pcm;
  // Must be read before UserEquips is overwritten below: if neither the default clothes nor the
  // bag names a weapon, he keeps the one he has.
  const int weapon = look.worn.WeaponID ? look.worn.WeaponID : seat->UserEquips.WeaponID;
  look.worn.WeaponID = weapon;
  seat->UserEquips = look.worn;
  fighter.ClothController->InitWithCharacter(look);
  if (fighter.HJController) fighter.HJController->ChangeHujia(armour);
  // The model is built again and the change announced only for a different weapon. By then
  // UserEquips already holds the new look for whoever listens.
  if (!weapon || weapon == fighter.EquipController->EquipID) return;
  fighter.EquipController->GenerateWeapon(weapon, fighter.Object().Layer());
  fighter.DTSChangeWeapon(weapon);
  GameDelegateMgr::CallDTSFightWeaponChange();
}

void UITool::CameraFollowByLookPlayer(Ref<SceneObject> fighter) {
  if (!fighter) return;
  const auto showName = [](const Ref<SceneObject>& of, bool show) {
    const Ref<PlayerControllerManager> hub = of ? of->Get<PlayerControllerManager>() : nullptr;
    if (!hub) return;
    hub->head->IsShowName = show;
    SetGameObjectActive(hub->head->NameObj, show);
  };
  showName(fighter, true);
  if (DoPathManager::IsOpen() && DoPathManager::Instance->attackPlayer) {
    showName(DoPathManager::Instance->attackPlayer, false);
    DoPathManager::Instance->SetCameraLookAt(false);
  }
  // The follower runs on LiveForEver, as this function is no coroutine and can't wait itself.
  LiveForEver::Instance->Run(FollowAttacker(fighter));
}

Routine UITool::FollowAttacker(Ref<SceneObject> fighter) {
  Debuger::LogError("lookPlayer:{}", fighter->Name());
  co_await Seconds(0.5);
  if (FightBaseUI::BInstance && FightBaseUI::BInstance->IsGameTimeOver()) co_return;
  // The fighter is tested again, because half a second has passed since the caller made sure of
  // him.
  const Ref<AppendObjectController> nodes = fighter ? fighter->Get<AppendObjectController>() : nullptr;
  if (nodes && DoPathManager::IsOpen()) DoPathManager::Instance->Follow(nodes->CamFlowObj);
}
