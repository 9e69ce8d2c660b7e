#include "lobby/walk/MatchRoomPlayerManager.h"

#include "core/GameCache.h"
#include "data/Role.h"
#include "data/TeamInfo.h"
#include "engine/base/clock.h"
#include "lobby/walk/MatchRoomOtherPlayerManager.h"
#include "lobby/walk/StickWalker.h"
#include "net/ServerAPI.h"

// Members who come in stand beside each other.
static Vec3 OwnPlace() {
  constexpr Vec3 Entrance{1.21f, 0.35f, 38.55f};
  constexpr float Beside[] = {0, -1.6f, 1.6f, -3.2f};
  const auto& members = GameCache::TeamInfos->UserList;
  const auto own = std::ranges::find(members, Role::OwnId(), &TeamItemData::Gid) - members.begin();
  return Entrance + Right * Beside[own % 4];
}

void MatchRoomPlayerManager::OnCreated() {
  Instance = this;
  lastSendPosTime = Time::Now();
  Object().SetPosition(OwnPlace());
  Object().SetEulerDegrees({0, 0, 0});  // towards the camera
  legs = Object().Add<StickWalker>();
  legs->heading = 180;  // as the camera looks
  legs->SetMeasures(0.6f, 3.2f);
}

void MatchRoomPlayerManager::Move(Vec2 stick) {
  legs->Push(CanMove() ? stick : Vec2(0));
  if (CanMove()) PosChangeInteruptAni();
}

void MatchRoomPlayerManager::OnFrame() {
  if (IsAnimation()) return;
  SetWalk(legs->Step());
  SendPlayerPos();
}

void MatchRoomPlayerManager::SendPlayerPos() {
  constexpr double SendPosFreq = 1;  // seconds
  if (MatchRoomOtherPlayerManager::RoomOtherPlayers.empty() || Time::Now() - lastSendPosTime <= SendPosFreq) return;
  if (glm::distance(Position(), lastSendPos) < 1e-5f) return;
  lastSendPosTime = Time::Now();
  lastSendPos = Position();
  ServerAPI::SendPos(lastSendPos);
}
