// Characters in windows: what they wear, how they hold it, and their portraits.
#include "character/ClothesController.h"
#include "character/EquipsController.h"
#include "character/HairController.h"
#include "character/HujiaController.h"
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "core/SettingUtil.h"
#include "core/UtilTool.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TeamInfo.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/DoPathManager.h"
#include "fight/model/AnimatorBase.h"
#include "fight/model/AppendObjectController.h"
#include "startup/LiveForEver.h"
#include "ui/RTTManager.h"
#include "ui/UITool.h"
#include "ui/UIWrapper.h"

namespace {

constexpr int Show = SettingUtil::friendlyEffLayer;
constexpr double LongestWait = 20;  // seconds; a piece that takes longer won't come

void Start(Routine routine) { LiveForEver::Instance->Run(std::move(routine)); }

// Unless it is playing already.
void Fire(const Ref<Animator>& animator, const char* trigger, AnimName state) {
  if (animator && !(animator->State() == state)) animator->Trigger(trigger);
}

// True once `ready` is, or when nobody waits any more.
Wait UntilWorn(Ref<ClothesController> clothes, bool ClothesController::* ready) {
  return Until([=, end = Time::Unscaled() + LongestWait] {
    return !clothes || clothes.Get()->*ready || Time::Unscaled() > end;
  });
}

}  // namespace

UITool::Preview UITool::LoadModelName(const Item& item) {
  const char* const body = Role::Sex() == 1 ? "Model/Models/Boy.rs" : "Model/Models/Girl.rs";
  switch (static_cast<Item_ID>(item.ID)) {
    case Item_ID::金币:
      return {nullptr, body, true};
    case Item_ID::钻石:
      return {"zuanshi_Skin", body, true};
    case Item_ID::Bingo球:
      return {"binggoqiu_Skin", body, true};
    case Item_ID::军备锤:
      return {"actloginboxnpc", "Model/Models/BoxNpc.rs", false};
    default:
      break;
  }
  switch (static_cast<TbItemSubType1>(item.Subtype1)) {
    case TbItemSubType1::武器:
      return {"weapon_Skin", body, false};
    case TbItemSubType1::背饰:
      return {"pendant_Skin", body, false};
    case TbItemSubType1::头饰:
      return {"tireId_Skin", body, false};
    case TbItemSubType1::上衣:
      return {"cloth_Skin", body, false};
    case TbItemSubType1::鞋子:
      return {"shoes_Skin", body, false};
    case TbItemSubType1::套装:
      return {"Taozhuang_Skin", body, false};
    default:
      return {"other_Skin", body, false};
  }
}

void UITool::ChangeAnimation(int changeID, int itemType, SceneObject& model) {
  const Ref<EquipsController> equips = model.GetBelow<EquipsController>();
  const Ref<ClothesController> clothes = model.GetBelow<ClothesController>();
  const Ref<AppendObjectController> nodes = model.GetBelow<AppendObjectController>();
  const Ref<Animator> animator = model.GetBelow<Animator>();
  const RoleInfo& own = *GameCache::GameUserInfo->roleInfo;
  const auto type = static_cast<TbItemSubType1>(itemType);
  if (clothes && clothes->sac && clothes->sac->rootBone) {
    // A special back piece took the bones over.
    SetObjPerent(clothes->sac->rootBone, clothes->pendantObject);
    if (nodes) SetObjPerent(clothes->pendantObject, nodes->GuanZiObj);
    clothes->ChangePendant(own.PendantId, own.sex, Show, true);
  }
  if (equips && equips->Weapon) {
    const bool inHand = type == TbItemSubType1::武器;
    if (inHand) equips->EquipID = 0;
    equips->Weapon->SetActive(inHand);
    equips->SetIKEnable(inHand);
  }
  const auto idle = [&] {
    if (animator) animator->Trigger("ToIdle");
  };
  if (changeID == 0) return idle();

  isCreatModelOk = false;
  switch (type) {
    case TbItemSubType1::武器:
      if (equips) equips->ShopWeapon(changeID, Show);
      return;
    case TbItemSubType1::头饰:
      Fire(animator, "Head", "HeadChange");
      if (clothes) clothes->ChangeTire(changeID, own.sex);
      return;
    case TbItemSubType1::上衣:
      Fire(animator, "Trunk", "TrunkChange");
      if (clothes) clothes->ChangeClothes(changeID, own.sex);
      return;
    case TbItemSubType1::鞋子:
      Fire(animator, "Foot", "FootChange");
      if (clothes) clothes->ChangeShoes(changeID, own.sex);
      return;
    case TbItemSubType1::背饰:
      if (clothes) clothes->ChangePendant(changeID, own.sex);
      isCreatModelOk = true;
      return Start(WaitCreatOk(model));
    case TbItemSubType1::套装: {
      const Item* const item = Item::GetItemByID(changeID);
      if (const Emboitement* const suit = item ? GameCache::Emboitements.Find(item->Emboitement) : nullptr) {
        const auto either = [](int first, int second) { return first ? first : second; };
        Start(ChangeEquipModel(clothes, either(suit->Hat, own.TireId), either(suit->Clothes, own.ClothId),
                               either(suit->Shoes, own.ShoesId), either(suit->Bag, own.PendantId)));
      }
      return Fire(animator, "Trunk", "TrunkChange");
    }
    case TbItemSubType1::足迹:
      Fire(animator, "FootEff", "FootEffShow");
      if (!nodes) return;
      for (const Ref<FootprintCollisionZhucheng>& foot :
           {nodes->LeftFootprintCollision, nodes->RightFootprintCollision})
        if (foot) foot->InitFootEff(changeID);
      return;
    default:
      return idle();
  }
}

Routine UITool::WaitCreatOk(Ref<SceneObject> model) {
  co_await Until(
      [=, end = Time::Unscaled() + LongestWait] { return isCreatModelOk || !model || Time::Unscaled() > end; });
  if (!model) co_return;
  const Ref<ClothesController> clothes = model->GetBelow<ClothesController>();
  const Ref<Animator> animator = model->GetBelow<Animator>();
  for (const auto ready : {&ClothesController::IsClothOK, &ClothesController::IsPendantOK,
                           &ClothesController::IsShoesOK, &ClothesController::IsTireOK})
    co_await UntilWorn(clothes, ready);
  if (!clothes) co_return;
  if (!clothes->sac || !clothes->sac->isSpecial) {
    Fire(animator, "Trunk", "TrunkChange");
    co_return;
  }
  model->SetActive(false);
  if (const Ref<SceneObject> pose = model->Find("Tpose")) {
    SetObjPerent(clothes->sac->rootBone, pose);
    SetObjPerent(clothes->pendantObject, pose);
  }
  co_await EndOfFrame();
  if (!model || !clothes || !clothes->sac) co_return;
  model->SetActive(true);
  const char* const emote = AnimatorBase::PendantEmote(clothes->sac->ModelName);
  if (!emote) co_return;
  if (animator) animator->Trigger(emote);
  if (clothes->mHairController) clothes->mHairController->animator->Trigger(emote);
}

Routine UITool::ChangeEquipModel(Ref<ClothesController> clothes, int tireId, int clothId, int shoesId, int pendantId) {
  const int sex = Role::Sex();
  isCreatModelOk = false;
  co_await NextFrame();
  if (tireId && clothes) clothes->ChangeTire(tireId, sex, Show);
  co_await UntilWorn(clothes, &ClothesController::IsTireOK);
  if (clothId && clothes) clothes->ChangeClothes(clothId, sex, Show);
  co_await UntilWorn(clothes, &ClothesController::IsClothOK);
  if (shoesId && clothes) clothes->ChangeShoes(shoesId, sex, Show);
  co_await UntilWorn(clothes, &ClothesController::IsShoesOK);
  if (pendantId && clothes) {
    clothes->ChangePendant(pendantId, sex, Show, true);
    co_await UntilWorn(clothes, &ClothesController::IsPendantOK);
  }
  isCreatModelOk = true;
}

void UITool::ChangeEquip(Ref<EquipsController> equips, Ref<ClothesController> clothes, std::string equipIds, int sex,
                         ChangeEquipShowType type) {
  Start(LoadOnCreateCharacterModelImg(equips, clothes, std::move(equipIds), sex, type));
}

Routine UITool::LoadOnCreateCharacterModelImg(Ref<EquipsController> equips, Ref<ClothesController> clothes,
                                              std::string equipIds, int sex, ChangeEquipShowType type) {
  const UserEquipeds worn = UserEquipeds::GetUserEquipeds(equipIds);
  if (clothes) SetMHAType(*clothes, type, worn);
  co_await NextFrame();
  // A fighter's seat knows what it wears.
  const auto seat = [&]() -> UserEquipeds* {
    return equips && equips->pcm ? &equips->pcm->PlayerInfo->ORoomUserInfo->UserEquips : nullptr;
  };
  const auto pendant = [](ClothesController& on, int id, int sex) { on.ChangePendant(id, sex); };
  struct Piece {
    int UserEquipeds::* id;
    void (*put)(ClothesController&, int id, int sex);
    bool ClothesController::* ready;
  };
  const Piece pieces[] = {
      {&UserEquipeds::TireID, [](ClothesController& on, int id, int sex) { on.ChangeTire(id, sex); },
       &ClothesController::IsTireOK},
      {&UserEquipeds::ClothID, [](ClothesController& on, int id, int sex) { on.ChangeClothes(id, sex); },
       &ClothesController::IsClothOK},
      {&UserEquipeds::ShoesID, [](ClothesController& on, int id, int sex) { on.ChangeShoes(id, sex); },
       &ClothesController::IsShoesOK},
      {&UserEquipeds::PendantID, pendant, &ClothesController::IsPendantOK},
      {&UserEquipeds::SuitID, pendant, &ClothesController::IsPendantOK},  // its own back piece
  };
  for (const auto& [id, put, ready] : pieces) {
    if (!clothes) break;
    if (worn.*id == 0) continue;
    if (UserEquipeds* const kept = seat()) kept->*id = worn.*id;
    put(*clothes, worn.*id, sex);
    co_await UntilWorn(clothes, ready);
  }
  if (!equips) co_return;
  switch (type) {
    case ChangeEquipShowType::背包:
      break;
    case ChangeEquipShowType::主城:
    case ChangeEquipShowType::战阶赛:
      equips->ZhuchengWeapon(worn.WeaponID);
      break;
    case ChangeEquipShowType::个人信息:
      equips->DazhaohuWeapon(worn.WeaponID, 0, [clothes](int kind) { Start(WaitHairAnimator(clothes, kind)); });
      break;
    case ChangeEquipShowType::备战房间: {
      const bool isRoyale = GameCache::CurSelectedFightStyle == FightStyle::大逃杀 ||
                            GameCache::TeamInfos->teammode == static_cast<int>(FightStyle::大逃杀);
      isRoyale ? equips->DTSBeizhan() : equips->BeizhanWeapon(worn.WeaponID);
      break;
    }
    case ChangeEquipShowType::战斗:
      if (worn.WeaponID && worn.WeaponID != equips->EquipID) {
        if (UserEquipeds* const kept = seat()) kept->WeaponID = worn.WeaponID;
        equips->GenerateWeapon(worn.WeaponID);
        if (equips->pcm && GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀)
          equips->pcm->DTSChangeWeapon(worn.WeaponID);
        GameDelegateMgr::CallDTSFightWeaponChange();
      }
      if (UserEquipeds* const kept = seat(); kept && worn.HujiaID) kept->HujiaID = worn.HujiaID;
      break;
  }
}

void UITool::SetMHAType(ClothesController& clothes, ChangeEquipShowType type, const UserEquipeds& equips) {
  if (type == ChangeEquipShowType::备战房间) clothes.MHAType = HairAnimationType::备战房间;
  if (type != ChangeEquipShowType::战斗 || equips.WeaponID == 0) return;
  const Item* const weapon = Item::GetItemByID(equips.WeaponID);
  if (!weapon) {
    Debuger::Log("找不到武器，头发动作默认设置为机枪");
    clothes.MHAType = HairAnimationType::同机枪;
    return;
  }
  switch (static_cast<TbItemSubType2>(weapon->Subtype2)) {
    case TbItemSubType2::狙击枪:
      clothes.MHAType = HairAnimationType::狙击枪;
      break;
    case TbItemSubType2::刷子:
      clothes.MHAType = HairAnimationType::刷子;
      break;
    case TbItemSubType2::加特林:
      clothes.MHAType = HairAnimationType::加特林;
      break;
    case TbItemSubType2::榴弹枪:
      clothes.MHAType = HairAnimationType::榴弹炮;
      break;
    case TbItemSubType2::毛笔:
      clothes.MHAType = HairAnimationType::笔刷;
      break;
    case TbItemSubType2::None:
    case TbItemSubType2::机枪:
    case TbItemSubType2::泡泡枪:
      clothes.MHAType = HairAnimationType::同机枪;
      break;
    default:
      break;
  }
}

Routine UITool::WaitHairAnimator(Ref<ClothesController> clothes, int weaponKind) {
  const auto hasHair = [clothes] { return clothes && clothes->mHairController && clothes->mHairController->animator; };
  co_await Until([=, end = Time::Unscaled() + LongestWait] { return !clothes || hasHair() || Time::Unscaled() > end; });
  if (hasHair()) clothes->mHairController->SetDZHArmsType(weaponKind);
}

void UITool::ChangeEquipDTS(RoomUserInfo* seat) {
  if (!seat || !seat->pcm) return;
  const auto& all = GameCache::GameUserInfo->DTSAllPlayerEquip;
  const auto own = all.find(static_cast<uint8_t>(seat->Loc()));
  if (own == all.end()) return;
  const Ref<HujiaController> armour = seat->pcm->Get<HujiaController>();
  std::string worn;
  for (size_t i = own->second.size(); i-- > 0;) {
    const CharacterEquip& equip = own->second[i];
    const Item* const item = equip.IsEquip == 1 ? Item::GetItemByID(equip.EquipID) : nullptr;
    if (!item) continue;
    worn += Format("{}{},{}", worn.empty() ? "" : ";", item->Subtype1, item->ID);
    if (armour && item->Is(TbItemSubType1::护甲)) armour->ChangeHujia(&equip);
  }
  if (worn.empty()) {
    worn = seat->DTSDefaultEquip;
    if (armour) armour->ChangeHujia(nullptr);
  }
  ChangeEquip(seat->pcm->EquipController, seat->pcm->ClothController, worn, seat->sex, ChangeEquipShowType::战斗);
}

void UITool::SetRoomUserInfo(RoomUserInfo& seat, std::string_view info, std::string_view equipIds) {
  seat.SetInfo(info, equipIds);
}

void UITool::DrawHead(Ref<UIWrapper> node, const RoleInfo& role) { DrawHead(node, CharacterModel::HeadLook(role)); }
void UITool::DrawHead(Ref<Image> image, const RoleInfo& role) { DrawHead(image, CharacterModel::HeadLook(role)); }
void UITool::DrawHead(Ref<Image> image, const CharacterLook& look, std::function<void()> callBack) {
  DrawHead(image ? image->Object().GetOrAdd<UIWrapper>() : nullptr, look, std::move(callBack));
}

void UITool::DrawHead(Ref<UIWrapper> node, const CharacterLook& asked, std::function<void()> callBack) {
  constexpr int Size = 128;
  constexpr Vec3 Offset{0.467f, 1.5f, 1.793f}, Angles{0, 195, 0};
  CharacterLook look = asked;
  look.body = look.sex == 1 ? RTTManager::DefHairColorBoy : RTTManager::DefHairColorGirl;
  const std::string key = RTTManager::HeadKey(look);
  if (node) node->awaitedHead = key;  // a row may show another player by then
  // Made and kept also when the window closes.
  RTTManager::CreateHeadTexture(*LiveForEver::Instance, look, Size, Size, Offset, Angles,
                                [=](const std::shared_ptr<Texture>& picture) {
                                  if (node && picture && node->awaitedHead == key) node->SetSprite(Sprite::Of(picture));
                                  if (callBack) callBack();
                                });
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
