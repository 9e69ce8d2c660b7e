/*
 * Takes a fight from its list of seats to its running state, and ends it. The steps share
 * GameCache: RoomInfo gives seats, style and rules, and playerDic holds the fighters that stand
 * for the seats. CreateAllPlayer has to be through before SetBaseSkyCollider and InitCameraFlow,
 * which use the own fighter without a check. Loading is cut into routines that wait a frame
 * between their pieces. The state itself lies in the present Fight, so it goes when that does.
 */
#include "fight/flow/ScenesManager.h"

#include <map>

#include "core/ChangeColor.h"
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "core/SettingUtil.h"
#include "data/ArtResource.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/assets/bundle.h"
#include "engine/scene/component.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/AudioController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/IMode.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/link/LeftJoyOperating.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/LiveInFightingInstance.h"
#include "fight/paint/QXFight.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillServers.h"
#include "figures/ClothesController.h"
#include "figures/EquipsController.h"
#include "figures/PersonColorController.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/AudioManager.h"
#include "ui/CharacterModel.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/EnterMask.h"
#include "ui/Loading.h"

// The new state is stored before anything else happens, so whatever is called from here on already
// finds the fight ended. Without a fight nothing is set. Only 结束 has more to do: robots are
// stopped, and each fighter's sounds and ink are dealt with.
void ScenesManager::SetGameStaue(GameStaue newState) {
  const Ref<Fight> fight = Fight::Now();
  if (!fight) return;
  fight->state = newState;
  Debuger::LogError("sGameStaue{}", EnumName(newState));
  if (newState != GameStaue::结束) return;
  GameCache::RobotGameOver();
  // An entry can be empty, so each loop over playerDic in here tests the fighter before it uses
  // him.
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (fighter && fighter->audioController) fighter->audioController->Silence();
    if (fighter && fighter->oLeftJoyOperating) fighter->oLeftJoyOperating->LayInk();
  }
}

// False outside of fights as well, since SGameStaue gives 开始 there; who asks needn't look for a
// fight first.
bool ScenesManager::IsGameRun() { return SGameStaue() == GameStaue::运行; }

GameStaue ScenesManager::SGameStaue() {
  const Ref<Fight> fight = Fight::Now();
  return fight ? fight->state : GameStaue::开始;
}

// Models

void ScenesManager::GetNewGameObject(const std::string& assetPath,
                                     const std::function<void(Ref<SceneObject>)>& callBack) {
  CharacterModel::MakePlain(assetPath, [&](Ref<SceneObject> made) {
    // Where no model could be made, callBack isn't called at all: a caller gets no sign of it, and
    // AddPlayer then leaves the seat without a body.
    if (made) callBack(made);
  });
}

// Fighters

void ScenesManager::ReSetRoomInfo() {
  GameCache::RoomInfo->CloneList();
  GameCache::RoomInfo->LeftScore = GameCache::RoomInfo->RightScore = 0;
}

Routine ScenesManager::CreateAllPlayer() {
  RoomInfo& room = *GameCache::RoomInfo;
  // Puts one seat in front and keeps the order of the others: A, B, own, C becomes own, A, B, C.
  // Who looks on has the room owner's seat there instead. Later steps lean on this fighter, so he
  // is made first.
  std::ranges::stable_partition(
      room.FightRoomUserList,
      [own = room.isWatchBattleStyle ? room.GetRoomOwnerInfo(RoomInfo::InLobby)
                                     : room.GetSelfInfo()](const RoomInfo::Seat& seat) { return seat == own; });
  for (const RoomInfo::Seat& seat : RoomInfo::Seats(room.FightRoomUserList)) {
    // The wait comes before each seat, the first one too, so this loop adds at most one fighter in
    // a frame.
    co_await NextFrame();
    AddPlayer(*seat);
  }
}

void ScenesManager::AddPlayer(RoomUserInfo& seat) {
  // This test stands before the count is raised, so a seat whose fighter exists isn't counted
  // among the living twice.
  if (GameCache::playerDic.contains(seat.gid)) return;
  GameCache::RoomInfo->SetAlivePlayerCount(GameCache::RoomInfo->AlivePlayerCount() + 1);
  // Where there are only robots, no other player's client could run them, so this one does.
  if (seat.isRobot && GameCache::RoomInfo->IsAllRobot()) seat.IsRobotController = true;
  const char* const model = seat.sex == 1 ? "Model/Models/PlayerBoy.rs" : "Model/Models/PlayerGril.rs";
  GetNewGameObject(model, [&seat](Ref<SceneObject> body) {
    // The seat's number spreads the bodies out: Loc 3 gives {3, 53, 3}, Loc 4 gives {4, 54, 4}.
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
  if (const Ref<PersonColorController> colours = fighter.Get<PersonColorController>())
    colours->InitWithCharactor(seat.characterColor, seat.eyeColor);
  fighter.ClothController->InitWithCharacter(CharacterLook::Of(seat));
  // The weapon gets the layer that the body has at this moment. AddPlayer sets the fighter's
  // layers only after this, and StartFight does so once more.
  fighter.EquipController->GenerateWeapon(seat.UserEquips.WeaponID, fighter.Object().Layer());
}

void ScenesManager::SetBaseSkyCollider() {
  const RoomInfo& room = *GameCache::RoomInfo;
  // Bases matter only where two sides fight and return to them. In a brawl, in battle royale and
  // where people come back at checkpoints, both are switched off below.
  const bool sides = !room.IsDaLuanDouMode() && room.MFightStyle() != FightStyle::大逃杀 &&
                     room.Rules().returns != FightRules::Return::Checkpoint;
  // Sides go by whether the group is odd: for group 3, 3 % 2 is 1, so Base1 is friendly and Base2
  // is not; for group 2 it is the other way round.
  const bool odd = GameCache::MainPlayer()->PlayerInfo->Group % 2;
  for (const auto& [name, friendly] : {std::pair("Base1", odd), std::pair("Base2", !odd)})
    if (const auto base = SceneObject::FindActive(name)) {
      QXFight::SetBaseObjectLayer(*base, friendly);
      base->SetActive(sides);
    }
}

void ScenesManager::NomoraPosPlayer() {
  if (MapAction::IsOnSafeIsland()) return;  // its mode does
  Debuger::Log("NomoraPosPlayer---");
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) fighter->PosPlayer();
}

void ScenesManager::EnterSceneInit() {
  // This only starts the loading and returns. The layout and the colours below are set while
  // effects are still coming in.
  PreLoadEffect();
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀) return;
  ShowProgram();
  RelivePointColor();
}

// Side by side, and each one thing a frame, so that none of the first ones stalls.
void ScenesManager::PreLoadEffect() {
  for (Routine (*const load)() : {PreLoadSkillEff, LoadOtherResources, PreLoadAudio})
    StartRoutine(*Fight::Now(), load());
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(*Fight::Now(), "killinfo", [](const auto&) {});
}

Routine ScenesManager::PreLoadSkillEff() {
  for (const RoomInfo::Seat& seat : RoomInfo::Seats(GameCache::RoomInfo->RoomUserList)) {
    // A weapon that isn't in the table gives skill 0, which the loop passes over; the seat's other
    // two skills are still loaded.
    const Item* const weapon = Item::GetItemByID(seat->UserEquips.WeaponID);
    for (const int skill : {weapon ? weapon->SkillID1 : 0, seat->trueActiveSkillId, seat->trueGrandeSkillId})
      if (skill) PreLoadEffBySkillID(skill, seat->selfColor);
    co_await NextFrame();
  }
  // Here a fighter may get a weapon that no seat has brought, so the effects of all normal attacks
  // and grenades are fetched as well.
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::随机武器) co_await RandomWeaponPreLoadSkillEff();
}

Routine ScenesManager::RandomWeaponPreLoadSkillEff() {
  int count = 0;
  for (const Skill& skill : GameCache::BaseSkills) {
    const auto type = static_cast<SkillTypes>(skill.SkillType);
    // Skipping goes past the wait below, too, so skills of other types cost no frame.
    if (type != SkillTypes::普通攻击 && type != SkillTypes::手雷) continue;
    for (const int effect : {skill.SkillEffect1, skill.SkillEffect2, skill.SkillEffect3}) PreLoadEffObject(effect);
    ++count;
    co_await NextFrame();
  }
  Debuger::Log("<color=yellow>加载随机武特效结束</color>:{}", count);
}

Routine ScenesManager::PreLoadAudio() {
  using A = AudioName;
  // The music may be 0 where the rules name none; the loop tests for that, as StartFight does.
  const std::vector<int> sounds = {
      A::人_男_死亡, A::人_女_死亡, A::场景预览1, A::ReadyGo,  GameCache::RoomInfo->Rules().music,
      A::墨鱼跳跃,   A::人_落地,    A::能量满,    A::数值翻滚, A::战斗结束};
  for (const int sound : sounds) {
    if (sound) AudioManager::PreLoadAudioSource(sound);
    co_await NextFrame();
  }
}

Routine ScenesManager::LoadOtherResources() {
  // These two are prepared in plain white, while those in common take the own fighter's colour.
  for (const char* effect : {"Skillopening", "button_eff"}) {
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
    // Looked up again for each effect, because he may be gone after a frame's wait. Without him
    // there is no colour, and the rest of the list is dropped. For the same reason this has to
    // start after CreateAllPlayer has made him.
    const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
    if (!own || !own->PlayerInfo) co_return;
    EffectRecoveryManager::InitEffectGameObject(effect, own->PlayerInfo->SelfTrueColor());
    co_await NextFrame();
  }
}

// An unknown skill is logged and loads nothing. An effect without a row in ArtResource is passed
// over silently, so slots that a skill leaves unused need no test here.
void ScenesManager::PreLoadEffBySkillID(int skillID, const Colour& colour) {
  const Skill* const skill = SkillServers::GetSkillByID(skillID);
  if (!skill) return Debuger::LogError("SkillId：{}不在技能表内", skillID);
  if (skill->SkillEnum != static_cast<int>(SkillEnums::AlwaysGrenade))
    PreLoadEffObjectWithColor(skill->SkillEffect1, colour);
  PreLoadEffObjectWithColor(skill->SkillEffect2, colour);
  PreLoadEffObjectWithColor(skill->SkillEffect3, colour);
}

void ScenesManager::PreLoadEffObject(int skillEffID) {
  if (const ArtResource* const art = GameCache::ArtResource.Find(skillEffID))
    EffectRecoveryManager::PreLoadEffObject(art->Url);
}

void ScenesManager::PreLoadEffObjectWithColor(int skillEffID, const Colour& colour) {
  if (const ArtResource* const art = GameCache::ArtResource.Find(skillEffID))
    EffectRecoveryManager::InitEffectGameObject(art->Url, colour);
}

// A map holds several layouts; the room's keeps one.
void ScenesManager::ShowProgram() {
  constexpr int FirstUserMade = 10001;
  const RoomInfo& room = *GameCache::RoomInfo;
  const GameMap* const map = GameCache::Map.Find(room.mapId);
  const bool isUserMade = room.mapId >= FirstUserMade;
  if (!ScenesProgram::Instance) return;
  // Map 10000 still counts as built in, 10001 as made by a user. A user's map shows Monster01 only
  // while isUGCForTestVersion is 1, and otherwise no layout is chosen. A built-in map shows
  // Monster01 in the 自制地图单人关卡 style, else the layout its row names; without a row, none.
  if (isUserMade ? GameCache::isUGCForTestVersion == 1 : room.MFightStyle() == FightStyle::自制地图单人关卡)
    ScenesProgram::Instance->ShowProgram("Monster01");
  else if (map && !isUserMade)
    ScenesProgram::Instance->ShowProgram(map->Monsters);
}

void ScenesManager::RelivePointColor() {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.IsDaLuanDouMode()) return;
  // The same rule as for the bases: group 1 gets LeftColor, group 2 RightColor. Whoever changes
  // how groups map to sides has to change both places.
  for (const Ref<ChangeColor>& part : ChangeColor::All())
    part->SetColor((part->Group % 2 ? room.LeftColor : room.RightColor).ToColor());
}

// The camera is switched on only when it has its place and the object it follows. The battle
// royale flight calls this as well, before anybody takes off.
void ScenesManager::InitCameraFlow() {
  if (DoPathManager::Instance) DoPathManager::Instance->Direct(false);
  const PlayerControllerManager& own = *GameCache::MainPlayer();
  CameraFlowFighting& camera = *LiveForEver::CameraFlow;
  camera.StandBehind(own.Object());
  camera.InitWitRPCPlayerManager(own.appendObjectController->CamFlowObj);
  camera.SetEnabled(true);
  LiveForEver::Instance->NameAndTitles->SetActive(true);
}

Routine ScenesManager::EnterScene() {
  // What is fought about is set up first, while the loading screen still hides it.
  InitFightStyle();
  co_await CloseLoading();
}

void ScenesManager::InitFightStyle() {
  SettingUtil::SetPlayerAndNetuareCollider(GameCache::RoomInfo->Rules().start != FightRules::Start::AtOnce);
  FightBaseUI::BInstance->StartLoadHeadImages();
  if (const Ref<IMode> mode = IMode::Instance) {
    mode->InitComplete();
    // Set only after InitComplete: ServerReferee looks at this flag before it tells others how the
    // mode stands or hands it cannon messages, and a mode that is half set up must get neither.
    mode->hasBegun = true;
  }
  if (GameCache::RoomInfo->MFightStyle() != FightStyle::新手引导) return;
  // The first lesson opens like a film, with fireworks where they lie in their own picture.
  EffectRecoveryManager::ShowOn(LiveForEver::CameraFlow->Object(),
                                EffectRecoveryManager::GetEffectObject("Screen_occlusion_movi"));
  if (const auto fireworks = EffectRecoveryManager::GetEffectObject("yanhua_xs")) fireworks->SetActive(true);
}

Routine ScenesManager::CloseLoading() {
  // The fight is noted now and looked at again when the cover calls back. If it is gone by then,
  // this leaves the loading screen alone.
  co_await EnterMask::Cover(true, [fight = Fight::Now()] {
    if (fight) Loading::Finish();
  });
}

void ScenesManager::StartFight() {
  FightBaseUI::BInstance->MoveToScreen();
  FightBaseUI::BInstance->OpenByFade(2);
  // Comes before the robots are started, so that what follows already finds IsGameRun true.
  SetGameStaue(GameStaue::运行);
  // AddPlayer did this when each fighter was made; here it is done again for everybody, by what
  // PlayerInfo says at the start.
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) QXFight::SetPlayerObjectLayer(fighter->Object(), *fighter->PlayerInfo);
  // On the safe island robots aren't started from here, just as NomoraPosPlayer places nobody
  // there.
  if (!MapAction::IsOnSafeIsland()) GameCache::InitRobot(true);
  if (const int music = GameCache::RoomInfo->Rules().music) AudioManager::ChangeMusic(music);
  if (LiveInFightingInstance::Instance) LiveInFightingInstance::Instance->SetBaseObject();
}

void ScenesManager::DTSFlyPlayer() {
  Debuger::Log("DTSFlyPlayer---");
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter) continue;
    if (fighter->PassiveSkill) fighter->PassiveSkill->StartPassive();
    fighter->DoDTSFly();
  }
}

Routine ScenesManager::DTSFlyToTarget() {
  constexpr double FlightTakes = 4.5;
  constexpr Vec3 Nowhere{-10000, 0, -10000};
  InitCameraFlow();
  DTSFlyPlayer();
  // Nothing here hears of a landing, only the time counts. If the flight that DoDTSFly begins
  // takes longer, FlightTakes has to grow with it.
  co_await Seconds(FlightTakes);
  // The points chosen for landing are wiped only after the wait, so they last through the flight.
  // Nowhere lies far outside, where it can't be taken for a chosen place.
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList) {
    seat->UIFlyPoint = Vec2(0);
    seat->SceneFlyPoint = Nowhere;
    seat->isSignPoint = false;
  }
}
