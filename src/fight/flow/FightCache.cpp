// The names by which everybody reaches the running fight.
#include "data/FightCache.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/DTSRoomInfo.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "data/TeamInfo.h"
#include "engine/net/game_link.h"
#include "engine/physics/colliders.h"
#include "engine/render/particles.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "figures/EquipsController.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/RTTManager.h"
#include "ui/RemindTiShiUI.h"

// A robot is driven by exactly one client. The others see it move as that one says.
struct RobotHandOver {
  // Lasts as long as the program, so changes of control are heard outside fights too; ChangeRobot
  // drops those.
  Scope scope;
  RobotHandOver() { RoomUserInfo::controllerChanged.Add(scope, FightCache::ChangeRobot); }
};
static const RobotHandOver handOver;

Ref<PlayerControllerManager> FightCache::MainPlayer() {
  // Whoever watches has no fighter of his own, so the room owner's stands in. It is looked up at
  // each call and is null while the owner has no seat or no fighter.
  if (!GameCache::RoomInfo->isWatchBattleStyle) return mainPlayer;
  const RoomInfo::Seat owner = GameCache::RoomInfo->GetRoomOwnerInfo(RoomInfo::InLobby);
  return owner ? GetPlayerPCM(owner->cid) : nullptr;
}

void FightCache::SetMainPlayer(Ref<PlayerControllerManager> fighter) {
  mainPlayer = fighter;
  Debuger::Log("Set:::::::{}", fighter ? fighter->Name() : "null");
}

// Null for an unknown id; an entry whose fighter is gone gives an empty reference as well.
Ref<PlayerControllerManager> FightCache::GetPlayerPCM(int UserID) {
  const auto found = playerDic.find(UserID);
  return found == playerDic.end() ? nullptr : found->second;
}

// The fighter needs its PlayerInfo before this. A second one with the same id takes the place of
// the first.
void FightCache::AddPlayerDic(Ref<PlayerControllerManager> fighter) {
  playerDic[fighter->PlayerInfo->UserId] = fighter;
}

void FightCache::InitRobot(bool isEnable) {
  for (const auto& [id, robot] : RobotDic)
    if (robot) isEnable ? robot->InitAndBegin() : robot->DisableBehaviorTree();
}

// Robots without an AI controller are passed over.
void FightCache::RobotGameOver() {
  for (const auto& [id, robot] : RobotDic)
    if (robot && robot->HasAIController()) robot->RobotGameOver();
}

void FightCache::ExtractRoomUserInfoList(const GameObject& data) {
  ServerST(data);
  RobotControllerChange(data);
}

void FightCache::ServerST(const GameObject& data) {
  if (data.Has("sst")) RemindTiShiUI::Show(static_cast<float>(data.GetLong("sst")));
}

// "1001:-3,-5#1002:-4": two robots for role 1001, one for 1002.
void FightCache::RobotControllerChange(const GameObject& data) {
  const std::string& text = data.GetText("robot");
  if (text.empty()) return;
  Debuger::Log("机器人控制改变：{}", text);
  for (const std::string_view group : Split(text, "#")) {
    const auto parts = Split(group, Colons);
    const std::optional<int64_t> role = ParseInt(parts[0]);
    // A group without a readable role or without a colon is skipped, and the groups after it still
    // count.
    if (!role || parts.size() < 2) continue;
    // For "1001:-3,-5" the robots -3 and -5 both get role 1001 as their controller. Robots without
    // a seat are skipped.
    for (const std::string_view robot : Split(parts[1], Commas)) {
      const RoomInfo::Seat seat = GameCache::RoomInfo->GetRoomUser(ToInt(robot), RoomInfo::InLobby);
      if (!seat) continue;
      // Nobody will tell any more when the buffs end that the client before has told of.
      if (seat->pcm && seat->robotControllerID != *role) seat->pcm->ClearBuffs(false);
      // Has to follow the check above, which compares the new role with the controller the seat
      // had until now.
      seat->SetController(static_cast<int>(*role));
    }
  }
}

void FightCache::ChangeRobot(RoomUserInfo& seat) {
  // Outside the fight scene, or before the seat has a fighter, there is nothing to hand over.
  if (MapAction::gGammeScenesStat != GammeScenesStat::战斗 || !seat.pcm) return;
  PlayerControllerManager& fighter = *seat.pcm;
  const Ref<RobotBehaviorManager> robot = fighter.robotBehaviorManager;
  if (!robot || !robot->HasAIController()) return;
  // Buffs go in both directions of a handover, before the new driver takes the robot on.
  fighter.ClearBuffs(!seat.IsRobotController);
  seat.IsRobotController ? ChangeRobotToSelf(*robot) : ChangeRobotToOther(*robot);
}

void FightCache::ChangeRobotToSelf(RobotBehaviorManager& robot) {
  Debuger::Log("<color=green>由别人控制改成我控制~~~</color>");
  // The order matters: the robot learns that this client is in charge, then chooses how it thinks,
  // and only then begins.
  robot.OnChangeOwnerOfRobot();
  robot.OnInit();
  robot.InitAndBegin();
}

// The brain is switched off but not removed, so ChangeRobotToSelf can start it again if control
// comes back.
void FightCache::ChangeRobotToOther(RobotBehaviorManager& robot) {
  Debuger::Log("<color=green>由我控制改成别人控制~~~</color>");
  robot.Get<PlayerControllerManager>()->InitOtherPlayer();
  robot.DisableBehaviorTree();
}

// Cleared comes last, when the fighters, the robots and the main player are already gone from the
// cache.
void FightCache::ClearFightCacheData() {
  RemovePlayerObj();
  RobotDic.clear();
  mainPlayer = nullptr;
  LeaveFightClear();
  Cleared();
}

// Entries may outlive their fighters, hence the check. The map is emptied only after the loop,
// which still walks through it.
void FightCache::RemovePlayerObj() {
  for (const auto& [id, fighter] : playerDic)
    if (fighter) fighter->Object().Destroy();
  playerDic.clear();
}

// What was loaded for it.
void FightCache::LeaveFightClear() {
  GameCache::HeadTexs.clear();
  AudioManager::ClearOtherSound();
}

void FightCache::LeaveFight() {
  Debuger::Log("LeaveFight---");
  const bool isHome = MapAction::gGammeScenesStat == GammeScenesStat::主城;
  // At home with no seats taken there is nothing to leave. With seats, the room is left but no
  // scene is loaded.
  if (isHome && GameCache::RoomInfo->RoomUserList.empty()) return;
  // Comes before the room is left, because that empties the seats while the referee may still have
  // to sign off from the fight.
  LeaveFightServer();
  LeaveRoomServerAPI();
  if (!isHome) MapAction::EnterMain(LoadingType::退出战斗);
}

// Does nothing outside a fight. The referee signs off first; then the state ends the running loop
// in Fight::Run.
void FightCache::LeaveFightServer() {
  const Ref<Fight> fight = Fight::Now();
  if (!fight) return;
  fight->referee->LeaveFightServer();
  ScenesManager::SetGameStaue(GameStaue::结束);
}

// Doesn't wait for the server: the seats are emptied at once, and the reply is only logged.
void FightCache::LeaveRoomServerAPI() {
  // A team id of 0 or less means no team, so no request is sent.
  if (GameCache::TeamInfos->Tid > 0) ServerAPI::TeamOPLeaveTeam(GameCache::TeamInfos->Tid);
  ServerAPI::LeaveGameRoom([](const Reply&) { Debuger::Log("离开房间。。。"); });
  GameCache::RoomInfo->grid = 0;
  GameCache::DTSRoomInfos->Clean();  // and all seats
}

void FightCache::DTSEnterFight() {
  GameCache::RoomInfo->state = RoomStatus::战斗;
  MapAction::TestEnterDaTaoSha();
}

// The root may hang below a camera of the scene and would be destroyed along with it. It is taken
// off first, because only a root without a parent is kept across scenes; below any other parent it
// is left alone.
void FightCache::CameraAndLiveforEver() {
  const Ref<SceneObject> root = LiveForEver::Root(), parent = root->Parent();
  if (parent && parent->Name() == "3rdPersonCamera") root->SetParent(nullptr);
  if (!root->Parent()) root->KeepAcrossScenes();
}

// Needs a main player. His fighter is used up by this: it is stopped, made human and disabled, and
// nothing here turns it on again.
std::shared_ptr<Texture> FightCache::GetRenderHead() {
  constexpr int Size = 700;
  constexpr float FieldOfView = 30;
  PlayerControllerManager& fighter = *MainPlayer();
  fighter.StandStill();
  // Has to happen while the fighter is still enabled, so that the picture shows the human and not
  // the ink-fish.
  fighter.rpcPlayerManager->GameOverToHuman();
  fighter.SetEnabled(false);
  fighter.mCharactrerController->SetEnabled(false);
  // Running effects would otherwise show up in the portrait.
  for (const Ref<Particles>& effect : fighter.Object().AllBelow<Particles>()) effect->Object().SetActive(false);
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::闯关) fighter.EquipController->ShowWeaponObj(false);
  // The user id is also the key by which the unit just created is found again below.
  const std::string name = std::to_string(fighter.PlayerInfo->UserId);
  const std::shared_ptr<Texture> picture =
      RTTManager::CreateUnit(name, Size, Size, {0, 0.9f, 4.13f}, {0, 180, 0}, fighter.Object());
  RTTUnit& stage = *RTTManager::GetUnit(name);
  // Removes the turn that the fighter had in the fight, so that each portrait shows the same side.
  stage.Target()->SetLocalEuler(Vec3(0));
  // An alpha of 0 leaves the background of the picture transparent.
  stage.RTTCamera()->clearColour = {0, 0, 0, 0};
  stage.RTTCamera()->fieldOfView = FieldOfView;
  return picture;
}
