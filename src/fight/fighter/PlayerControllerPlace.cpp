// Where a fighter stands when a fight begins.
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/physics/colliders.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/FightController.h"
#include "fight/flow/LuanDouFuhuodian.h"
#include "fight/flow/ScenesManager.h"

namespace {

// An empty result means not there yet: PosPlayerStart asks again in the next frame. The melee mode
// is tested before the style, so it wins over every style below.
Ref<SceneObject> StartOf(const PlayerInfo& info) {
  const RoomUserInfo& seat = *info.ORoomUserInfo;
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  if (GameCache::RoomInfo->IsDaLuanDouMode()) {
    const Ref<LuanDouFuhuodian> pad = LuanDouFuhuodian::GetFuhuodian(seat.Loc());
    if (!pad) return nullptr;
    pad->ChangeTaiziColor(seat.Loc());
    if (info.IsMain() && DoPathManager::Instance) DoPathManager::Instance->MyFuhuodian = pad->Object();
    return pad->Point;
  }
  if (style == FightStyle::自制地图单人关卡 || style == FightStyle::闯关)
    return FightController::getPTFuhuodianCenter(1);
  if (style != FightStyle::大逃杀) return FightController::getPTFuhuodian(seat.Loc());
  const RoomInfo::Seat own = GameCache::RoomInfo->GetSelfInfo();
  // Only the local player's own team gets numbered starts. Everyone else is put at Center0.
  const bool mate = own && own->teamNumber == seat.teamNumber;
  if (!mate) return SceneObject::FindActive("Center0");
  // Uses the odd numbers: TeamIdx 0 leads to Start1, 1 to Start3 and 2 to Start5.
  const Ref<SceneObject> start = SceneObject::FindActive(Format("Start{}", 2 * seat.TeamIdx + 1));
  if (start) Debuger::Log("大逃杀Start:{}", start->Name());
  return start;
}

// In levels all begin on one pad, beside each other.
Vec3 PlaceOn(const SceneObject& start, const RoomUserInfo& seat) {
  constexpr float Apart = 1.1f;
  const auto& seats = GameCache::RoomInfo->RoomUserList;
  const bool sharesPad = GameCache::RoomInfo->MFightStyle() == FightStyle::闯关 && seats.size() > 1;
  if (!sharesPad) return start.Position();
  // Counts the lower seats instead of using the seat number itself, so gaps between seat numbers
  // leave no gaps in the row.
  const auto before = std::ranges::count_if(seats, [&](const auto& other) { return other->Loc() < seat.Loc(); });
  // Centres the row on the pad: two fighters stand at -0.55 and 0.55, three at -1.1, 0 and 1.1.
  // The offset is in the pad's own axes, so the row turns with it.
  return start.ToWorld({Apart * (static_cast<float>(before) - static_cast<float>(seats.size() - 1) / 2), 0, 0});
}

}  // namespace

// On the root object, so that it runs whatever happens to the fighter's own.
void PlayerControllerManager::PosPlayer() { StartRoutine(*LiveForEver::Instance, PosPlayerStart()); }

Routine PlayerControllerManager::PosPlayerStart() {
  constexpr int LongestWait = 300;  // frames
  co_await NextFrame();
  Ref<SceneObject> start;
  // The scene may not have its pads yet. After 300 tries the fighter stays where it is, and that
  // place becomes its vStartPosition.
  for (int i = 0; i < LongestWait && !(start = StartOf(*PlayerInfo)); ++i) co_await NextFrame();
  if (start) {
    mCharactrerController->Teleport(PlaceOn(*start, *PlayerInfo->ORoomUserInfo));
    Object().SetRotation(start->Rotation());
  }
  vStartPosition = Position();
}

void PlayerControllerManager::DoDTSFly() {
  DTSPosPlayer();
  Debuger::Log("WaitDoDTSFly");
  // The game starts two seconds later even if no landing place was found. Until then OnFrame
  // returns early.
  After(2, [] {
    Debuger::Log("WaitDoDTSFly 2");
    ScenesManager::SetGameStaue(GameStaue::运行);
  });
}

// Team mates land side by side, where their captain wants to.
void PlayerControllerManager::DTSPosPlayer() {
  constexpr Vec3 beside[] = {{0, 0, 1}, {0, 0, -1}, {-1, 0, 0}, {1, 0, 0}};
  constexpr LayerMask noGround = MaskOf(SettingUtil::skyCollider, SettingUtil::enemyBaseObjectLayer,
                                        SettingUtil::waterObjectLayer, SettingUtil::taiziLayer);
  const RoomUserInfo& seat = *PlayerInfo->ORoomUserInfo;
  const auto& seats = GameCache::RoomInfo->RoomUserList;
  const auto captain = std::ranges::find_if(
      seats, [&](const RoomInfo::Seat& other) { return other->isCaptain && other->teamNumber == seat.teamNumber; });
  // A team without a captain has no target, and its fighter stays put.
  if (captain == seats.end()) return;
  // Starts 100 above the place and is 1000 long, so it finds ground down to 900 below it.
  const auto below = [](Vec3 place) { return Physics::Ray(place + Up * 100.0f, -Up, 1000); };
  const Vec3 target = (*captain)->SceneFlyPoint;
  Hit ground = below(target + beside[std::clamp(seat.TeamIdx, 0, 3)]);
  // A team mate whose own spot lies on one of the excluded layers takes the captain's exact point,
  // whatever layer that is on. A ray that hits nothing gets no second try.
  if (ground && (Layer(ground.Object().Layer()) & noGround)) ground = below(target);
  if (!ground) return;
  // Only the local player is seen to fly; the others are set down at once.
  PlayerInfo->IsMain() ? flyController->Fly(ground.point) : mCharactrerController->Teleport(ground.point);
}
