#include "tests/fight/FightFixture.h"

#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/render/renderers.h"
#include "fight/flow/MapAction.h"
#include "fight/flow/ScenesManager.h"
#include "modes/RobotBehaviorManager.h"
#include "startup/LiveForEver.h"
#include "startup/SceneFiles.h"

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
  GameCache::GameUserInfo = ::Own<Role>::Make();
  GameCache::GameUserInfo->roleInfo = ::Own<RoleInfo>::Make();
  GameCache::GameUserInfo->roleSocial = ::Own<RoleSocial>::Make();
  GameCache::GameUserInfo->roleId = Own;
}

void FightTest::MakeRoom() {
  RoomInfo& room = *GameCache::RoomInfo;
  room.Clean();
  room.grid = 1;
  room.mapId = 201;
  room.SetMFightStyle(FightStyle::占地);
  room.LeftColor = TeamColours::GetColor(1, 0);
  room.RightColor = TeamColours::GetColor(1, 1);
  room.CenterColor = TeamColours::GetColor(1, 2);
  for (int seat = 1; seat <= 4; ++seat) AddSeat(seat);
}

void FightTest::AddSeat(int seat) {
  const auto user = std::make_shared<RoomUserInfo>();
  user->gid = seat == 1 ? Own : -seat;
  user->isRobot = seat != 1;
  user->name = seat == 1 ? "小墨" : "机器人";
  user->sex = seat % 2 + 1;
  user->SetLoc(seat);
  user->UserEquips.WeaponID = 10001 + (seat - 1) % 4;
  user->TakeWeaponSkills();
  GameCache::RoomInfo->RoomUserList.push_back(user);
}

void FightTest::Enter() {
  MapAction::EnterMap(GameCache::Map.Find(map), "");
  Screen::Keep(true);  // nobody looks at the way in
  ASSERT_TRUE(RunUntil([] { return ScenesManager::IsRunning(); }, 120));
  Screen::Keep(false);
}

void FightPictures::Enter() {
  FightTest::Enter();
  StopRobots();
}

void FightTest::StopRobots() {
  for (const auto& [id, robot] : GameCache::RobotDic) {
    robot->StopNavAgent();
    robot->SetEnabled(false);
  }
}
