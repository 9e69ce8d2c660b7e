/*
 * Builds the room, the player's account and the scene that fight tests run in, in place of what a
 * server would send. SetUp loads the tables, logs the player in and fills a room of four; a test
 * may then add seats, choose a map or replace the room by MakeIsland. Load starts the change of
 * scene and Enter also waits until the fight runs. StopRobots and PaintedGround need a running
 * fight.
 */
#include "tests/fight/FightFixture.h"

#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "core/SettingUtil.h"
#include "data/ActivityRows.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/behaviour/tasks.h"
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/paint/PaintColorController.h"
#include "startup/SceneFiles.h"
#include "ui/Loading.h"

// Loads no scene yet, so a test can still change the room or the map before it calls Enter.
void FightTest::SetUp() {
  ClientTest::SetUp();
  LiveForEver::Make();
  SceneFiles::Use();
  LoadTables();
  GameCache::ControllerAssetBundle = Bundle::Open(Files::Shipped() + "/Controllers/OverrideController.rs");
  GameCache::PaintTexturesAssetBundle = Bundle::Open(Files::Shipped() + "/UI/PaintTextures.rs");
  LogIn();
  MakeRoom();
}

void FightTest::LogIn() {
  // The leading colons are needed: inside this class Own is the player's id and hides the template
  // of that name.
  GameCache::GameUserInfo = ::Own<Role>::Make();
  GameCache::GameUserInfo->roleInfo = ::Own<RoleInfo>::Make();
  GameCache::GameUserInfo->roleSocial = ::Own<RoleSocial>::Make();
  GameCache::GameUserInfo->roleId = Own;
}

void FightTest::MakeRoom() {
  RoomInfo& room = *GameCache::RoomInfo;
  // AddSeat only appends, so the room is emptied first. EveryArena calls this again for each map.
  room.Clean();
  room.grid = 1;
  room.mapId = 201;
  room.SetMFightStyle(FightStyle::占地);
  room.LeftColor = TeamColours::GetColor(1, 0);
  room.RightColor = TeamColours::GetColor(1, 1);
  room.CenterColor = TeamColours::GetColor(1, 2);
  for (int seat = 1; seat <= 4; ++seat) AddSeat(seat);
}

// Seat 1 is the player with id 7, the others are robots with their seat as a negative id. Weapons
// repeat after four seats: seat 4 has 10004, seat 5 has 10001 again.
void FightTest::AddSeat(int seat) {
  const auto user = std::make_shared<RoomUserInfo>();
  user->gid = seat == 1 ? Own : -seat;
  user->isRobot = seat != 1;
  user->name = seat == 1 ? "小墨" : "机器人";
  user->sex = seat % 2 + 1;
  user->SetLoc(seat);
  user->UserEquips.WeaponID = 10001 + (seat - 1) % 4;
  // Has to follow the line above, as the skills are those of the weapon just set.
  user->TakeWeaponSkills();
  GameCache::RoomInfo->RoomUserList.push_back(user);
}

// Describes the room as JSON and passes it through UpdateInfo, instead of filling the fields as
// MakeRoom does. It replaces the room that SetUp made and must run before Load.
void FightTest::MakeIsland(int fighters, int team, int plan) {
  DataChaneg::DoDataChaneg(
      Json::Of({{"baseConfigList", Json::List({Json::Of({{"id", 16}, {"context", "1001001"}})})}}));
  GameCache::DataAssetBundle = Bundle::Open(Files::Shipped() + "/Data/Data.rs");
  constexpr const char* Tree = "BehaviorAIMoveAttack";
  GameCache::externalBehavior[Tree] =
      Bundle::Open(Files::Shipped() + "/ExternalBehavior/ExternalBehavior.rs")->Load<TreeAsset>(Tree);
  Json users = Json::List({});
  // With teams of four, i = 0 to 3 have tno 1 and i = 4 begins team 2 as its captain. Ids follow
  // AddSeat: i = 1 is -2.
  for (int i = 0; i < fighters; ++i)
    users.Add(Json::Of(
        {{"gid", i ? -i - 1 : Own},
         {"loc", i + 1},
         {"ready", 1},
         {"tno", i / team + 1},
         {"captain", i % team == 0 ? 1 : 0},
         {"info", Format("{};{};{};{};1;0", i ? Format("机器人{}", i) : "小墨", i % 2 + 1, i % 3 + 1, i % 4 + 1)},
         {"equipIds", Format("101,{}", 10001 + i % 4)}}));
  // Load takes the map from this field, not from the room, so both have to be set.
  map = 2402;
  GameCache::RoomInfo->Clean();
  GameCache::RoomInfo->UpdateInfo(Json::Of({{"tp", 9},
                                            {"grid", plan},
                                            {"roomType", 7},
                                            {"model", 7},
                                            {"state", 2},
                                            {"map", map},
                                            {"dtsPlan", plan},
                                            {"dtsItemPlan", plan},
                                            {"users", users}}));
}

std::vector<int> FightTest::Arenas() {
  std::vector<int> maps;
  for (const GameMap& row : GameCache::Map)
    if (row.Type == static_cast<int>(FightStyle::占地) && row.MapSID) maps.push_back(row.ID);
  return maps;
}

void FightTest::Load() {
  const GameMap* const row = GameCache::Map.Find(map);
  // The yard has no row in the map table. Its bundle is registered by hand under the name that
  // comes before the dot in "Yard.Yard", and EnterMap gets a null row.
  if (!row) Loading::SceneAssetbundle["Yard"] = Bundle::Open(Files::Shipped() + "/../course/Scenes/Yard.rs");
  MapAction::EnterMap(row, "Yard.Yard");
}

void FightTest::Enter() {
  Load();
  ASSERT_TRUE(RunUntil([] { return ScenesManager::IsGameRun(); }, 120));
}

void FightPictures::Enter() {
  FightTest::Enter();
  StopRobots();
}

// Halts both what steers a robot and what moves it, while the robot stays in the fight as a
// target. The tree and the agent may be missing, so each is checked before use.
void FightTest::StopRobots() {
  for (const auto& [id, robot] : GameCache::RobotDic) {
    robot->StopNavAgent();
    robot->SetEnabled(false);
    const Ref<TreeRunner> tree = robot->Get<TreeRunner>();
    const Ref<NavAgent> agent = tree ? robot->Get<NavAgent>() : nullptr;
    if (tree) tree->StopTree();
    if (agent) agent->SetEnabled(false);
  }
}

FightTest::Ground FightTest::PaintedGround() {
  constexpr float Apart = 0.5f;
  int red = 0, green = 0, all = 0;
  // Samples the middle of each square of half a metre, from -49.75 on: 200 by 120 rays. A square
  // stands for 0.25 m2, so 400 red ones are 100 m2.
  for (float x = -50 + Apart / 2; x < 50; x += Apart)
    for (float z = -30 + Apart / 2; z < 30; z += Apart) {
      const Hit hit = Physics::Ray({x, 20, z}, -Up, 30, SettingUtil::floorRayLayer);
      // Squares where the ray hits nothing, or something without paint, are left out of the total
      // as well. The ray stops at the first surface from above, so ground below a roof is not
      // counted.
      const std::vector<QxColor> pixels = hit ? PaintColorController::PixelsAt(hit) : std::vector<QxColor>();
      if (pixels.empty()) continue;
      const QxColor& there = pixels[pixels.size() / 2];
      ++all;
      red += QxColor::isEsqualBetween(there, PlayerInfo::RedPaintColor);
      green += QxColor::isEsqualBetween(there, PlayerInfo::GreenPaintColor);
    }
  constexpr float Each = Apart * Apart;
  return {Each * static_cast<float>(red), Each * static_cast<float>(green), Each * static_cast<float>(all)};
}
