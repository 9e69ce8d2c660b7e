#include "core/MapAction.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/ArtResource.h"
#include "data/CampState.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TableUtil.h"
#include "data/TeamInfo.h"
#include "data/TextRows.h"
#include "engine/assets/bundle.h"
#include "engine/net/game_object.h"
#include "engine/scene/object.h"
#include "fight/flow/ScenesManager.h"
#include "fight/link/ServerEventListener.h"
#include "modes/usermaps/DeviceIO.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/AudioManager.h"
#include "ui/Loading.h"
#include "ui/Msg.h"
#include "ui/NewGuiderUI.h"
#include "ui/Screens.h"
#include "ui/SystemAnnouncementShow.h"

namespace {

// A player without a camp signs up first. The lobby asks him, too, so the way out of a fight leads there.
bool ToCampBattle() {
  if (!CampState::Now().MustJoin()) return false;
  if (Fight::Now())
    MapAction::EnterMain(LoadingType::退出战斗);
  else
    Screens::Open("CampMatchJoinUI");
  return true;
}

// Behind the loading screen, where nobody sees what ends.
void Change(bool toFight) {
  LiveForEver::Instance->ScreenChats->SetActive(false);  // the lobby shows it again
  MapAction::CleanUI();
  Fight::End();
  if (toFight)
    Fight::Begin();
  else if (GameCache::RoomInfo->grid == 0)
    GameCache::RoomInfo->SetMFightStyle(FightStyle::默认);  // nobody fights any more
  if (MapAction::gGammeScenesStat == GammeScenesStat::登录界面) GameCache::EndSession();
}

void Enter(GammeScenesStat place, const std::string& scene, LoadingType type) {
  MapAction::gGammeScenesStat = place;
  ScenesManager::SetGameStaue(GameStaue::结束);
  Loading::Show([toFight = Loading::LeadsToFight(type)] { Change(toFight); }, scene, type);
}

}  // namespace

void MapAction::BackLogin() {
  if (const Ref<SocketLogic> link = SocketLogic::Instance) {
    link->IsLogined = false;
    link->CloseReceiveThread();
  }
  SystemAnnouncementShow::Messages.clear();
  Screens::back = nullptr;
  Enter(GammeScenesStat::登录界面, "", LoadingType::返回登录);
}

void MapAction::EnterMain(LoadingType type) { Enter(GammeScenesStat::主城, "zhucheng2D_2017.zhucheng2D_2017", type); }

void MapAction::BackToMain() { Fight::Now() ? GameCache::LeaveFight() : EnterMain(LoadingType::退出战斗); }

void MapAction::EnterZhucheng() { Enter(GammeScenesStat::主城, "zhucheng.zhucheng", LoadingType::退出战斗); }

void MapAction::EnterMatchScene() {
  if (GameCache::TeamInfos->Tid >= 0 && ToCampBattle()) return;
  Enter(GammeScenesStat::匹配, "Combat_Room.Combat_Room", LoadingType::匹配场景);
}

void MapAction::EnterZhanJieScene() {
  if (!PrefsService::GetGuiderFuncOpen(FunctionType::战阶)) return Msg::ShowMsgErr("战阶赛开启等级等级未达到！");
  if (!NewGuiderUI::IsOpen() && ToCampBattle()) return;
  Enter(GammeScenesStat::战阶赛, "zhucheng2D_2017.Insignia", LoadingType::战阶房间);
}

void MapAction::EnterDaBaChang() {
  const auto range = std::ranges::find(GameCache::Map, static_cast<int>(FightStyle::靶场), &GameMap::Type);
  if (range == GameCache::Map.end()) return;
  GameCache::RoomInfo->mapId = range->ID;
  EnterMap(&*range);
}

static void EnterEditor(const std::string& name, LoadingType type) {
  GameCache::RoomInfo->ugcChangeMapName = name;
  Screens::back = "UGCMapInfoUI";
  Enter(GammeScenesStat::战斗, "UGC.UGC_Create", type);
}
void MapAction::EnterUGCCreate() { EnterEditor("", LoadingType::UGC创建); }
void MapAction::EnterUGCChangeCreate(const std::string& name) { EnterEditor(name, LoadingType::UGC修改); }

// Levels have inks of their own.
static void TakeColours(const GameMap& level) {
  const auto& data = GameCache::DataAssetBundle;
  if (!data) return;
  for (const PVEColor& row : TableUtil::ReadTableOfRS<PVEColor>(data->Text("PVEColor"))) {
    if (row.MapID != level.ID) continue;
    const auto ink = [](const std::string& text) {
      return text.empty() ? QxColor{255, 255, 255, 255} : QxColor::FromText(text + ",255").value_or(QxColor());
    };
    RoomInfo& room = *GameCache::RoomInfo;
    room.LeftColor = ink(row.PlayerColorStr);
    room.RightColor = ink(row.MonsterColorStr);
    room.CenterColor = ink(row.OtherColorStr);
  }
}

void MapAction::EnterMap(const GameMap* map, const std::string& address) {
  const ArtResource* const scene = map ? GameCache::ArtResource.Find(map->ModelID) : nullptr;
  if (map && !scene) {
    Debuger::Log("资源不存在：{} Url: {}", map->Name, map->ModelID);
    if (address.empty()) return;
  }
  if (map && map->Type == static_cast<int>(FightStyle::闯关)) TakeColours(*map);
  Enter(GammeScenesStat::战斗, scene ? scene->Url : address, LoadingType::进入战斗);
}

void MapAction::EnterUGCLoad() { Enter(GammeScenesStat::战斗, "UGC_PVE.UGC_PVE4", LoadingType::UGC战斗); }

void MapAction::FetchUGC() {
  DeviceIO::Fetch(*LiveForEver::Instance, GameCache::RoomInfo->ugcMapName, [](bool) { EnterUGCLoad(); });
}

void MapAction::EnterDaTaoSha() {
  Enter(GammeScenesStat::大逃杀安全岛, "Ready_pour.Ready_pour", LoadingType::进入战斗);
}

bool MapAction::IsOnSafeIsland() { return gGammeScenesStat == GammeScenesStat::大逃杀安全岛; }

void MapAction::PlayAudio(int audioID) { AudioManager::PlayAudio(audioID); }

void MapAction::SendToGetMapData() {
  const auto room = std::make_shared<GameObject>();
  room->Put("gr", GameCache::RoomInfo->grid);
  FightLinkUtil::SendFightMessage2("ASKMapData", room);
}

void MapAction::TestEnterDaTaoSha() { EnterMap(GameCache::Map.Find(GameCache::RoomInfo->mapId)); }

void MapAction::EnterTestScene(int mapId, int WeaponId, int robotNum, FightStyle modelType) {
  RoomInfo& room = RoomInfo::MakeLocal(modelType, RoomMatchType::匹配赛);
  room.state = RoomStatus::匹配成功进入房间;
  room.grid = room.roomNum = -1;
  room.mapId = mapId;
  RoomUserInfo& own = room.AddSelf();
  own.teamNumber = own.teamColorIdx = own.Loc() % 2 + 1;
  room.AddRobots(robotNum);
  for (const RoomInfo::Seat& seat : room.RoomUserList) {
    if (!seat->isRobot) continue;
    seat->UserEquips.WeaponID = WeaponId;
    seat->TakeWeaponSkills();
  }
  ServerEventListener::EnterFight();
}

static void CleanBut(std::span<const std::string_view> kept) {
  const std::vector<SceneObject*> windows = GameCache::UIParent->Children();
  for (SceneObject* const window : windows)
    if (std::ranges::find(kept, window->Name()) == kept.end()) window->Destroy();
}
static constexpr std::string_view Kept[] = {"NameAndTitles",         "LogBtn",          "SystemAnnouncementUI(Clone)",
                                            "ScreenChats",           "Zhucheng(Clone)", "RoomInfo(Clone)",
                                            "LuanDouRoomInfo(Clone)"};
void MapAction::CleanUI() { CleanBut(std::span(Kept).first(4)); }
void MapAction::CleanUIWithoutZhucheng() { CleanBut(Kept); }
