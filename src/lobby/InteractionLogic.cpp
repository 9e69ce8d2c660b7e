/*
 * Plays gestures that are pushed as text. DoInteraction parses the item and the roles, then a
 * gesture for several goes to DoDoubleJH and others are raised at once as an event. For a pair,
 * both players are stopped and locked, the first walks up to the second in WalkUp, and the same
 * event is raised at the end.
 */
#include "lobby/InteractionLogic.h"

#include "core/EventHandlerManager.h"
#include "data/Item.h"
#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "engine/scene/tween.h"
#include "lobby/walk/MatchRoomPlayer.h"

static constexpr double LongestWay = 3;  // seconds: nobody waits longer for a partner

// "12001:5,9": a gesture, and the roles that make it.
void InteractionLogic::DoInteraction(const Json& push) {
  const std::string text = push["mg"].String();
  const auto parts = Split(text, Colons);
  const Item* const gesture = Item::GetItemByID(ToInt(parts[0]));
  if (!gesture || parts.size() < 2) return;
  std::vector<int> players;
  for (const std::string_view id : Split(parts[1], Commas))
    if (const auto role = ParseInt(id)) players.push_back(static_cast<int>(*role));
  if (gesture->Subtype2 == static_cast<int>(TbItemSubType2::多人交互))
    DoDoubleJH(*gesture, players);
  else
    DoSingleJH(*gesture, players);
}

void InteractionLogic::DoLookAt(MatchRoomPlayer& who, Vec3 place) {
  // The target is taken at the player's own height, so he turns without tilting.
  who.Object().LookAt({place.x, who.Position().y, place.z});
}

void InteractionLogic::DoSingleJH(const Item& JHItem, const std::vector<int>& PlayerIDs) {
  EventHandlerManager::RaiseOnInteraction(JHItem, PlayerIDs);
}

void InteractionLogic::DoDoubleJH(const Item& JHItem, const std::vector<int>& PlayerIDs) {
  const Ref<MatchRoomPlayer> first = PlayerIDs.empty() ? nullptr : MatchRoomPlayer::Of(PlayerIDs[0]);
  const Ref<MatchRoomPlayer> second = PlayerIDs.size() < 2 ? nullptr : MatchRoomPlayer::Of(PlayerIDs[1]);
  // Both must be found and be different players; otherwise the gesture is dropped without an
  // event.
  if (!first || !second || first == second) return;
  for (const Ref<MatchRoomPlayer>& one : {first, second}) {
    one->PosChangeInteruptAni();
    one->OtherAniInterrutAni();
    one->StopSomething();
    one->SetWalk(false);
    one->lockedUntil = Time::Now() + LongestWay;
  }
  first->approach = second->approach = StartRoutine(*first, WalkUp(first, second, &JHItem, PlayerIDs));
}

// The first one walks to a place before the second one, who turns so that there is room for it.
Routine InteractionLogic::WalkUp(Ref<MatchRoomPlayer> first, Ref<MatchRoomPlayer> second, const Item* gesture,
                                 std::vector<int> players) {
  constexpr float WalkingSpeed = 3, EastWall = 8, WestWall = -7;
  DoLookAt(*second, first->Position());
  if (second->JHTargetObjTf->Position().x > EastWall) second->Object().SetEulerDegrees({0, 270, 0});
  if (second->JHTargetObjTf->Position().x < WestWall) second->Object().SetEulerDegrees({0, 90, 0});
  // Read after the turns above, since they move the spot in front of the second one.
  const Vec3 place = second->JHTargetObjTf->Position();
  const float seconds = glm::distance(first->Position(), place) / WalkingSpeed;
  // At speed 3 a way of 6 units takes 2 seconds. One of 9 or more would reach the limit, so he
  // stays where he is and the gesture starts from there; the same goes for a way that is next to
  // nothing.
  if (seconds > 0.01f && seconds < LongestWay) {
    DoLookAt(*first, place);
    first->SetWalk(true);
    Tween::Move(first->Object(), place, seconds).Ease(Linear);
    co_await Seconds(seconds);
    first->SetWalk(false);
  }
  // The second one may have gone during the walk.
  if (!second) co_return;
  DoLookAt(*first, second->Position());
  EventHandlerManager::RaiseOnInteraction(*gesture, players);
}
