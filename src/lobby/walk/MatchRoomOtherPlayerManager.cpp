/*
 * Walks another member's avatar to the places that arrive through OnPositionChange, with a
 * NavAgent finding the way. A new place first breaks off a gesture, then sets the path, and
 * OnFrame derives the walking animation from whether a path is left. While a match is looked for,
 * paths are dropped each frame.
 */
#include "lobby/walk/MatchRoomOtherPlayerManager.h"

#include "core/EventHandlerManager.h"
#include "engine/nav/nav.h"
#include "lobby/team/TeamRoom.h"

void MatchRoomOtherPlayerManager::OnCreated() {
  constexpr Vec3 goPosList[] = {{0, 0.35f, 34}, {6, 0.35f, 34}, {-6, 0.35f, 34}};
  // Shared by all these avatars and not reset: the fourth one made gets the first place again.
  static size_t goPosIndex = 0;
  Object().SetPosition(goPosList[goPosIndex++ % std::size(goPosList)]);
  PAgent = Object().Add<NavAgent>();
  PAgent->speed = 2.5f;
  RoomOtherPlayers.emplace_back(this);
}

void MatchRoomOtherPlayerManager::OnStarted() {
  MatchRoomPlayer::OnStarted();
  EventHandlerManager::OnPositionChange.Add(*this, [this](int role, const Vec3& place) {
    // A place that comes during the locked start of a gesture is dropped, not kept for later.
    if (role != RoldID || !isCanMove()) return;
    PosChangeInteruptAni();
    if (!TeamRoom::IsMatching()) FindPathAndMove(place);
  });
}

void MatchRoomOtherPlayerManager::OnDestroyed() {
  std::erase_if(RoomOtherPlayers, [this](const auto& other) { return !other || other.Get() == this; });
  MatchRoomPlayer::OnDestroyed();
}

void MatchRoomOtherPlayerManager::FindPathAndMove(Vec3 place) {
  constexpr float Near = 0.4f;
  if (glm::distance(Position(), place) < Near) return;
  if (PAgent->SetDestination(place)) return;
  // When the agent doesn't accept the place, the avatar jumps there; the old path is cleared first
  // so that it doesn't lead him away again.
  StopMoveMent();
  Object().SetPosition(place);
}

void MatchRoomOtherPlayerManager::StopSomething() { StopMoveMent(); }

void MatchRoomOtherPlayerManager::OnFrame() {
  if (TeamRoom::IsMatching()) StopMoveMent();
  // Walking would stop the gesture, so the animation is left alone while one is on.
  if (!IsAnimation()) SetWalk(!IsArrive());
}
