// Characters in windows: what they wear, how they hold it, and their portraits.
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/DoPathManager.h"
#include "fight/model/AppendObjectController.h"
#include "figures/ClothesController.h"
#include "figures/EquipsController.h"
#include "figures/HujiaController.h"
#include "ui/RTTManager.h"
#include "ui/UITool.h"
#include "ui/UIWrapper.h"

namespace {

void Start(Routine routine) { LiveForEver::Instance->Run(std::move(routine)); }

}  // namespace

void UITool::ChangeEquipDTS(RoomUserInfo* seat) {
  if (!seat || !seat->pcm) return;
  const auto& all = GameCache::GameUserInfo->DTSAllPlayerEquip;
  const auto own = all.find(static_cast<uint8_t>(seat->Loc()));
  if (own == all.end()) return;
  CharacterLook look = CharacterLook::Of(*seat);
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
  const int weapon = look.worn.WeaponID ? look.worn.WeaponID : seat->UserEquips.WeaponID;
  look.worn.WeaponID = weapon;
  seat->UserEquips = look.worn;
  fighter.ClothController->InitWithCharacter(look);
  if (fighter.HJController) fighter.HJController->ChangeHujia(armour);
  if (!weapon || weapon == fighter.EquipController->EquipID) return;
  fighter.EquipController->GenerateWeapon(weapon, fighter.Object().Layer());
  fighter.DTSChangeWeapon(weapon);
  GameDelegateMgr::CallDTSFightWeaponChange();
}

void UITool::SetRoomUserInfo(RoomUserInfo& seat, std::string_view info, std::string_view equipIds) {
  seat.SetInfo(info, equipIds);
}

void UITool::DrawHead(Ref<UIWrapper> node, const RoleInfo& role) { DrawHead(node, CharacterLook::Of(role)); }
void UITool::DrawHead(Ref<Image> image, const RoleInfo& role) { DrawHead(image, CharacterLook::Of(role)); }
void UITool::DrawHead(Ref<Image> image, const CharacterLook& look, std::function<void()> callBack) {
  DrawHead(image ? image->Object().GetOrAdd<UIWrapper>() : nullptr, look, std::move(callBack));
}

void UITool::DrawHead(Ref<UIWrapper> node, const CharacterLook& look, std::function<void()> callBack) {
  const Colour& hair = look.sex == 1 ? RTTManager::DefHairColorBoy : RTTManager::DefHairColorGirl;
  RTTManager::ShowHead(node, look.In(hair), std::move(callBack));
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
  Start(FollowAttacker(fighter));
}

Routine UITool::FollowAttacker(Ref<SceneObject> fighter) {
  co_await Seconds(0.5);
  const Ref<AppendObjectController> nodes = fighter ? fighter->Get<AppendObjectController>() : nullptr;
  if (nodes && DoPathManager::IsOpen()) DoPathManager::Instance->Follow(nodes->CamFlowObj);
}
