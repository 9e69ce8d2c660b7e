#include "lobby/walk/MatchRoomPlayerManager.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "lobby/walk/MatchRoomOtherPlayerManager.h"
#include "net/ServerAPI.h"

void MatchRoomPlayerManager::OnCreated() {
  constexpr Vec3 Entrance{1.21f, 0.35f, 38.55f};
  constexpr float Around = 1.5f;
  Instance = this;
  lastSendPosTime = Time::Now();
  Object().SetPosition(Entrance + Vec3(Random::Range(-Around, Around), 0, Random::Range(-Around, Around)));
  Object().SetEulerDegrees({0, 0, 0});  // towards the camera
  body = Object().Add<CharacterBody>();
  body->SetRadius(0.6f);
  body->SetMeasures(3.2f, {0, 1.6f, 0});
}

// The camera looks from the other side: ahead is towards smaller z.
void MatchRoomPlayerManager::Move(Vec2 stick) {
  moveVec = CanMove() ? -Normalise(stick) : Vec2(0);
  if (CanMove()) PosChangeInteruptAni();
}

void MatchRoomPlayerManager::OnFrame() {
  if (IsAnimation()) return;
  UpdateMove();
  SendPlayerPos();
}

void MatchRoomPlayerManager::UpdateMove() {
  constexpr float Speed = 2.6f, Fall = 10, TurningSpeed = 240;  // a second
  SetWalk(moveVec != Vec2(0));
  if (moveVec == Vec2(0)) return;
  const Vec3 ahead(moveVec.x, 0, moveVec.y);
  const float wanted = glm::degrees(std::atan2(ahead.x, ahead.z)), now = Object().EulerDegrees().y;
  const float way = std::remainder(wanted - now, 360.0f), most = TurningSpeed * Time::Delta();
  Object().SetEulerDegrees({0, now + std::clamp(way, -most, most), 0});
  body->Move((ahead * Speed + Vec3(0, -Fall, 0)) * Time::Delta());
}

void MatchRoomPlayerManager::SendPlayerPos() {
  constexpr double SendPosFreq = 1;  // seconds
  if (MatchRoomOtherPlayerManager::RoomOtherPlayers.empty() || Time::Now() - lastSendPosTime <= SendPosFreq) return;
  if (glm::distance(Position(), lastSendPos) < 1e-5f) return;
  lastSendPosTime = Time::Now();
  lastSendPos = Position();
  ServerAPI::SendPos(lastSendPos);
}
