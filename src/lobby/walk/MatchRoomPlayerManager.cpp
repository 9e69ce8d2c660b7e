/*
 * Moves the player's own avatar by the stick and tells the server where it is. Move hands the
 * stick to a StickWalker, OnFrame lets that take its step and sets the animation to match, and
 * SendPlayerPos then reports the place. During a gesture OnFrame does neither, so position and
 * reports rest.
 */
#include "lobby/walk/MatchRoomPlayerManager.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "lobby/team/MatchRoomUI.h"
#include "lobby/walk/MatchRoomOtherPlayerManager.h"
#include "lobby/walk/StickWalker.h"
#include "net/ServerAPI.h"

void MatchRoomPlayerManager::OnCreated() {
  constexpr Vec3 Entrance{1.21f, 0.35f, 38.55f};
  constexpr float Around = 1.5f;
  Instance = this;
  lastSendPosTime = Time::Now();
  Object().SetPosition(Entrance + Vec3(Random::Range(-Around, Around), 0, Random::Range(-Around, Around)));
  Object().SetEulerDegrees({0, 0, 0});  // towards the camera
  legs = Object().Add<StickWalker>();
  legs->heading = 180;  // as the camera looks
  legs->SetMeasures(0.6f, 3.2f);
}

void MatchRoomPlayerManager::Move(Vec2 stick) {
  // While a gesture locks him the walker gets zero, so a stick that is still held doesn't carry
  // him off.
  legs->Push(isCanMove() ? stick : Vec2(0));
  if (isCanMove()) PosChangeInteruptAni();
}

void MatchRoomPlayerManager::RotateCamera(Vec2 stick) {
  constexpr float Degrees = 10;  // a second
  // With x at 3 and a frame of 0.02 seconds the heading drops by 0.6 degrees; an x between -1 and
  // 1 turns nothing.
  if (std::abs(stick.x) > 1) legs->heading -= stick.x * Degrees * Time::Delta();
}

void MatchRoomPlayerManager::StopSomething() {
  if (MatchRoomUI::Instance) MatchRoomUI::Instance->SetLeftJoyCanMove(false);
}

void MatchRoomPlayerManager::OnFrame() {
  if (IsAnimation()) return;
  SetWalk(legs->Step());
  SendPlayerPos();
}

void MatchRoomPlayerManager::SendPlayerPos() {
  constexpr double SendPosFreq = 1;  // seconds
  if (MatchRoomOtherPlayerManager::RoomOtherPlayers.empty() || Time::Now() - lastSendPosTime <= SendPosFreq) return;
  // Standing still leaves lastSendPosTime untouched, so after a rest of over a second the first
  // movement is reported without delay.
  if (glm::distance(Position(), lastSendPos) < 1e-5f) return;
  lastSendPosTime = Time::Now();
  lastSendPos = Position();
  ServerAPI::SendPos(lastSendPos);
}
