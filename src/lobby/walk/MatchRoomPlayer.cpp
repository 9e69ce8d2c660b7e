#include "lobby/walk/MatchRoomPlayer.h"

#include "core/EventHandlerManager.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/TeamInfo.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "figures/EquipsController.h"
#include "lobby/walk/GesturePlayer.h"
#include "lobby/walk/MatchRoomOtherPlayerManager.h"
#include "lobby/walk/MatchRoomPlayerManager.h"

namespace {

constexpr float WalkingSpeed = 3;    // up to a partner
constexpr double LongestWay = 3;     // seconds: nobody waits longer for a partner
constexpr double StandsStill = 0.9;  // seconds of a gesture in which he can't walk away
constexpr float EastWall = 8, WestWall = -7;

void LookAt(MatchRoomPlayer& who, Vec3 place) { who.Object().LookAt({place.x, who.Position().y, place.z}); }

// What he shows when he comes in: the rarest piece that has a gesture.
const Item* GetRuchangID(const TeamItemData& member) {
  const Item* best = nullptr;
  for (const int id : {member.TaozhuangId, member.TitleID, member.WeaponId, member.PendantId, member.TireId,
                       member.ClothId, member.ShoesId})
    if (const Item* const item = Item::GetItemByID(id); item && !item->JHNameEffs.empty())
      if (!best || item->Color > best->Color) best = item;
  return best;
}

}  // namespace

Ref<MatchRoomPlayer> MatchRoomPlayer::Of(int role) {
  const auto found = RoomPlayerDic.find(role);
  return found == RoomPlayerDic.end() ? nullptr : found->second;
}

Ref<MatchRoomPlayer> MatchRoomPlayer::Make(const TeamItemData& member) {
  const Ref<SceneObject> root = SceneObject::Make("Avatar");
  Ref<MatchRoomPlayer> made;
  if (member.Gid == Role::OwnId())
    made = root->Add<MatchRoomPlayerManager>();
  else
    made = root->Add<MatchRoomOtherPlayerManager>();
  made->RoldID = member.Gid;
  made->JHTargetObjTf = SceneObject::Make("JHTarget", root);
  made->JHTargetObjTf->SetLocalPosition({0, 0, 1.8f});
  RoomPlayerDic[member.Gid] = made;
  made->Dress(member);
  return made;
}

void MatchRoomPlayer::Dress(const TeamItemData& member) {
  const std::string wears = member.info + member.equip;
  if (worn == wears) return;
  worn = wears;
  Wear(CharacterLook::Of(member.baseinfo, member));
  if (const Ref<EquipsController> hands = PersonTf ? PersonTf->Get<EquipsController>() : nullptr) hands->StandReady();
  if (!std::exchange(entered, true)) Enter(member);
}

void MatchRoomPlayer::Enter(const TeamItemData& member) {
  constexpr double ToLookAround = 0.4;
  if (const Item* const piece = GetRuchangID(member))
    After(ToLookAround, [this, piece] { DoAnimation(*piece, 0, {}); });
}

void MatchRoomPlayer::OnStarted() {
  EventHandlerManager::OnInteraction.Add(*this, [this](const Item& gesture, const std::vector<int>& players) {
    const auto place = std::ranges::find(players, RoldID);
    if (place != players.end()) DoAnimation(gesture, static_cast<int>(place - players.begin()), players);
  });
}

void MatchRoomPlayer::OnDestroyed() {
  PosChangeInteruptAni();
  if (const auto own = RoomPlayerDic.find(RoldID); own != RoomPlayerDic.end() && own->second.Get() == this)
    RoomPlayerDic.erase(own);
}

// Gestures

bool MatchRoomPlayer::IsAnimation() const { return !approach.Done() || (gestures && gestures->Playing()); }
bool MatchRoomPlayer::isCanMove() const { return Time::Now() >= lockedUntil; }

void MatchRoomPlayer::DoAnimation(const Item& gesture, int part, const std::vector<int>& players) {
  if (!gestures) return;
  StopSomething();
  SetWalk(false);
  JHRoomPlayer.clear();
  for (const int role : players)
    if (const Ref<MatchRoomPlayer> other = Of(role)) JHRoomPlayer.push_back(other);
  lockedUntil = Time::Now() + StandsStill;
  gestures->Play(gesture, part);
}

void MatchRoomPlayer::End() {
  approach.Stop();
  approach = {};
  lockedUntil = 0;
  JHRoomPlayer.clear();
  if (gestures) gestures->Stop();
}

void MatchRoomPlayer::PosChangeInteruptAni() {
  for (const Ref<MatchRoomPlayer>& other : std::exchange(JHRoomPlayer, {}))
    if (other) other->End();
}

void MatchRoomPlayer::DoSingleJH(const Item& JHItem, const std::vector<int>& PlayerIDs) {
  EventHandlerManager::RaiseOnInteraction(JHItem, PlayerIDs);
}

void MatchRoomPlayer::DoDoubleJH(const Item& JHItem, const std::vector<int>& PlayerIDs) {
  const Ref<MatchRoomPlayer> first = PlayerIDs.empty() ? nullptr : Of(PlayerIDs[0]);
  const Ref<MatchRoomPlayer> second = PlayerIDs.size() < 2 ? nullptr : Of(PlayerIDs[1]);
  if (!first || !second || first == second) return;
  for (const Ref<MatchRoomPlayer>& one : {first, second}) {
    one->PosChangeInteruptAni();
    one->End();
    one->StopSomething();
    one->SetWalk(false);
    one->lockedUntil = Time::Now() + LongestWay;
  }
  first->approach = second->approach = StartRoutine(*first, WalkUp(first, second, &JHItem, PlayerIDs));
}

// The first one walks to a place before the second one, who turns so that there is room for it.
Routine MatchRoomPlayer::WalkUp(Ref<MatchRoomPlayer> first, Ref<MatchRoomPlayer> second, const Item* gesture,
                                std::vector<int> players) {
  LookAt(*second, first->Position());
  if (second->JHTargetObjTf->Position().x > EastWall) second->Object().SetEulerDegrees({0, 270, 0});
  if (second->JHTargetObjTf->Position().x < WestWall) second->Object().SetEulerDegrees({0, 90, 0});
  const Vec3 place = second->JHTargetObjTf->Position();
  const float seconds = glm::distance(first->Position(), place) / WalkingSpeed;
  if (seconds > 0.01f && seconds < LongestWay) {
    LookAt(*first, place);
    first->SetWalk(true);
    Tween::Move(first->Object(), place, seconds).Ease(Linear);
    co_await Seconds(seconds);
    first->SetWalk(false);
  }
  if (!second) co_return;
  LookAt(*first, second->Position());
  EventHandlerManager::RaiseOnInteraction(*gesture, players);
}
