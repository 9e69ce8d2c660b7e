#include "fight/flow/ScenesManager.h"

#include <map>

#include "character/ClothesController.h"
#include "character/EquipsController.h"
#include "character/PersonColorController.h"
#include "core/AudioManager.h"
#include "core/ChangeColor.h"
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "data/ArtResource.h"
#include "data/CombatRows.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/assets/bundle.h"
#include "engine/scene/component.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/DoPathManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/QXFight.h"
#include "modes/RobotBehaviorManager.h"
#include "startup/EnterMask.h"
#include "startup/LiveForEver.h"
#include "startup/Loading.h"
#include "ui/BundleStore.h"
#include "ui/EffectRecoveryManager.h"

void ScenesManager::SetGameStaue(GameStatue newState) {
  const Ref<Fight> fight = Fight::Now();
  if (!fight) return;
  fight->state = newState;
  Debuger::Log("sGameStaue{}", static_cast<int>(newState));
  if (newState == GameStatue::结束) GameCache::RobotGameOver();
}

GameStatue ScenesManager::SGameStaue() {
  const Ref<Fight> fight = Fight::Now();
  return fight ? fight->state : GameStatue::开始;
}

void ScenesManager::ReSetRoomInfo() {
  GameCache::RoomInfo->CloneList();
  GameCache::RoomInfo->LeftScore = GameCache::RoomInfo->RightScore = 0;
  IsBakeMeshOK = false;
}

// Models

void ScenesManager::GetNewSceneObject(const std::string& assetPath,
                                      const std::function<void(Ref<SceneObject>)>& callBack) {
  static std::map<std::string, std::shared_ptr<SceneObject>> templates;
  std::shared_ptr<SceneObject>& known = templates[assetPath];
  if (!known)
    if (const auto bundle = BundleStore::Open(assetPath)) known = bundle->Load<SceneObject>();
  if (known)
    callBack(SceneObject::Copy(*known));
  else
    LogError("there is no model \"{}\"", assetPath);
}

// Fighters

void ScenesManager::AddPlayerList() {
  isCanPos = false;
  RoomInfo::Seats& seats = GameCache::RoomInfo->FightRoomUserList;
  const auto own =
      std::ranges::find(seats, GameCache::RoomInfo->GetSelfInfo(), [](const RoomInfo::Seat& seat) { return seat; });
  if (own != seats.end()) std::rotate(seats.begin(), own, own + 1);
  StartRoutine(*Fight::Now(), CreateAllPlayer());
}

Routine ScenesManager::CreateAllPlayer() {
  co_await FixedStep();
  const RoomInfo::Seats seats = GameCache::RoomInfo->FightRoomUserList;
  for (const RoomInfo::Seat& seat : seats) {
    if (seat->HpDieState == DieState::死亡) continue;
    AddPlayer(*seat);
    co_await NextFrame();
  }
  IsBakeMeshOK = true;
  co_await Until([] { return isCanPos && FightBaseUI::BInstance; });
  Place();
}

void ScenesManager::AddPlayer(RoomUserInfo& seat) {
  if (GameCache::playerDic.contains(seat.gid)) return;
  GameCache::RoomInfo->SetAlivePlayerCount(GameCache::RoomInfo->AlivePlayerCount() + 1);
  if (seat.isRobot && GameCache::RoomInfo->IsAllRobot()) seat.IsRobotController = true;
  const char* const model = seat.sex == 1 ? "Model/Models/PlayerBoy.rs" : "Model/Models/PlayerGril.rs";
  GetNewSceneObject(model, [&seat](Ref<SceneObject> body) {
    const auto high = static_cast<float>(seat.Loc());
    body->SetPosition({high, 50 + high, high});  // out of sight until it is placed
    PlayerControllerManager& fighter = *body->Get<PlayerControllerManager>();
    fighter.Init(seat);
    if (GameCache::IsRobot(seat.gid)) {
      fighter.robotBehaviorManager = RobotBehaviorManager::Add(fighter);
      GameCache::RobotDic[seat.gid] = fighter.robotBehaviorManager;
    }
    Dress(fighter, seat);
    QXFight::SetPlayerObjectLayer(*body, *fighter.PlayerInfo);
  });
}

void ScenesManager::Dress(PlayerControllerManager& fighter, const RoomUserInfo& seat) {
  const auto colour = [](const auto& palette, int index) {
    return palette[std::clamp(index, 0, static_cast<int>(std::size(palette)) - 1)];
  };
  if (const Ref<PersonColorController> colours = fighter.Get<PersonColorController>()) {
    colours->LoadSkinColor(colour(SettingUtil::skinTrueColors, seat.characterColor));
    colours->LoadEyeColor(colour(SettingUtil::eyeColors, seat.eyeColor));
  }
  fighter.EquipController->GenerateWeapon(seat.UserEquips.WeaponID, fighter.Object().Layer());
}

void ScenesManager::Place() {
  if (!GameCache::RoomInfo->IsDaLuanDouMode() && GameCache::RoomInfo->MFightStyle() != FightStyle::大逃杀) {
    const bool odd = GameCache::MainPlayer()->PlayerInfo->Group % 2;
    for (const auto& [name, friendly] : {std::pair("Base1", odd), std::pair("Base2", !odd)})
      if (const auto base = SceneObject::FindActive(name)) QXFight::SetBaseObjectLayer(*base, friendly);
  }
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) fighter->PosPlayer();
}

// The scene is there

void ScenesManager::EnterSceneInit() {
  isCanPos = true;
  StartRoutine(*Fight::Now(), PreLoadEffects());
  for (const int cry : {60019, 60020}) AudioManager::PreLoadAudioSource(cry);
  ShowProgram();
  RelivePointColor();
}

// One thing a frame, so that none of the first ones stalls.
Routine ScenesManager::PreLoadEffects() {
  for (const RoomInfo::Seat& seat : RoomInfo::Seats(GameCache::RoomInfo->RoomUserList)) {
    const Item* const weapon = Item::GetItemByID(seat->UserEquips.WeaponID);
    for (const int skill : {weapon ? weapon->SkillID1 : 0, seat->trueActiveSkillId, seat->trueGrandeSkillId})
      if (skill) PreLoadEffBySkillID(skill, seat->selfColor);
    co_await NextFrame();
  }
  for (const char* effect : {"Skillopening", "button_eff", "Ready_Go"}) {
    EffectRecoveryManager::InitEffectGameObject(effect, {1, 1, 1, 1});
    co_await NextFrame();
  }
  constexpr const char* common[] = {"InkLeakage",
                                    "Non smearing",
                                    "Diving_Splash",
                                    "FullEnergy",
                                    "dead_eff",
                                    "moyu_rumo",
                                    "my_yd",
                                    "jiaoying huicheng",
                                    "jiaoying moshui",
                                    "jiao bu",
                                    "renxingtai jump",
                                    "rushui yuandi",
                                    "rushui moyu",
                                    "rushui gaochu",
                                    "chumo",
                                    "paopao_mark",
                                    "paodong_gungtong",
                                    "luodian_Miss",
                                    "Sniper_line",
                                    "qiangkou_xuli",
                                    "Other_Hit",
                                    "Me_Hit",
                                    "Fuhuos",
                                    "luoxuan_mo",
                                    "fei_tuowei",
                                    "moyu_feitian",
                                    "kongzhong_shuaimo"};
  for (const char* effect : common) {
    const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
    if (!own || !own->PlayerInfo) co_return;
    EffectRecoveryManager::InitEffectGameObject(effect, own->PlayerInfo->SelfTrueColor());
    co_await NextFrame();
  }
}

void ScenesManager::PreLoadEffBySkillID(int skillID, const Colour& colour) {
  const Skill* const skill = GameCache::BaseSkills.Find(skillID);
  if (!skill) return Debuger::LogError("SkillId：{}不在技能表内", skillID);
  for (const int effect : {skill->SkillEffect1, skill->SkillEffect2, skill->SkillEffect3})
    if (const ArtResource* const art = GameCache::ArtResource.Find(effect))
      EffectRecoveryManager::InitEffectGameObject(art->Url, colour);
}

// A map holds several layouts; the room's keeps one.
void ScenesManager::ShowProgram() {
  const RoomInfo& room = *GameCache::RoomInfo;
  const GameMap* const map = GameCache::Map.Find(room.mapId);
  if (map && ScenesProgram::Instance)
    ScenesProgram::Instance->ShowProgram(room.MFightStyle() == FightStyle::自制地图单人关卡 ? "Monster01"
                                                                                            : map->Monsters);
}

void ScenesManager::RelivePointColor() {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.IsDaLuanDouMode()) return;
  for (const Ref<ChangeColor>& part : ChangeColor::All())
    part->SetColor((part->Group % 2 ? room.LeftColor : room.RightColor).ToColour());
}

// Everything is there

void ScenesManager::InitCameraFlow() {
  const Ref<CameraFlowFighting> camera = CameraFlowFighting::Instance;
  if (!camera) return;
  camera->InitWitRPCPlayerManager(GameCache::MainPlayer()->appendObjectController->CamFlowObj);
  camera->SetEnabled(true);
}

void ScenesManager::EnterScene() {
  InitFightStyle();
  if (FightBaseUI::BInstance) FightBaseUI::BInstance->StartLoadHeadImages();
  if (GameCache::RoomInfo->IsRejoinFight) return StartFight();
  EnterMask::Show(true, StartFight, Loading::Finish);
}

void ScenesManager::InitFightStyle() {
  constexpr int PveMusic = 60057;
  switch (GameCache::RoomInfo->MFightStyle()) {
    case FightStyle::靶场:
      InitCameraFlow();
      if (FightBaseUI::BInstance) FightBaseUI::BInstance->MoveToScreen();
      return SetGameStaue(GameStatue::运行);
    case FightStyle::闯关:
    case FightStyle::训练关卡1:
    case FightStyle::自制地图多人关卡:
    case FightStyle::自制地图单人关卡:
      AudioManager::ChangeMusic(PveMusic);
      [[fallthrough]];
    case FightStyle::训练关卡2:
      SettingUtil::SetPlayerAndNetuareCollider(false);
      return InitCameraFlow();
    default:
      SettingUtil::SetPlayerAndNetuareCollider(true);
  }
}

void ScenesManager::StartFight() {
  switch (GameCache::RoomInfo->MFightStyle()) {
    case FightStyle::靶场:
      return GameCache::InitRobot(true);
    case FightStyle::闯关:
    case FightStyle::训练关卡2:
    case FightStyle::自制地图多人关卡:
    case FightStyle::自制地图单人关卡:
      if (FightBaseUI::BInstance) FightBaseUI::BInstance->MoveToScreen();
      return SetGameStaue(GameStatue::运行);
    default:
      if (GameCache::RoomInfo->isWatchBattleStyle) return GameCache::InitRobot(true);
      if (DoPathManager::Instance) DoPathManager::Instance->Play();
  }
}
