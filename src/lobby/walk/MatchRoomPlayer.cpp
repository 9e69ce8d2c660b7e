/*
 * Creates the avatars of a team, dresses them and lets them make gestures together. Make chooses
 * the own or the other kind by role, enters it in RoomPlayerDic and dresses it; the first dressing
 * also schedules an entrance gesture. OnInteraction reaches each avatar, and those named in it
 * play their part and remember all participants, so that one who moves can end it for everybody.
 */
#include "lobby/walk/MatchRoomPlayer.h"

#include "core/EventHandlerManager.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/TeamInfo.h"
#include "engine/base/clock.h"
#include "figures/EquipsController.h"
#include "lobby/walk/GesturePlayer.h"
#include "lobby/walk/MatchRoomOtherPlayerManager.h"
#include "lobby/walk/MatchRoomPlayerManager.h"

namespace {

constexpr double StandsStill = 0.9;  // seconds of a gesture in which he can't walk away

// What he shows when he comes in: the rarest piece that has a gesture.
const Item* GetRuchangID(const TeamItemData& member) {
  // On equal Color the earlier id in the list wins, since only a higher one replaces it.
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
  // These two strings stand for the whole outfit: if they are unchanged, a repeated call costs
  // nothing and leaves the figure alone.
  const std::string wears = member.info + member.equip;
  if (worn == wears) return;
  worn = wears;
  Wear(CharacterLook::Of(member.baseinfo, member));
  if (const Ref<EquipsController> hands = PersonTf ? PersonTf->Get<EquipsController>() : nullptr) hands->StandReady();
  // Only the first dressing counts as coming in; a later change of clothes doesn't repeat the
  // entrance.
  if (!std::exchange(entered, true)) Enter(member);
}

void MatchRoomPlayer::Enter(const TeamItemData& member) {
  constexpr double ToLookAround = 0.4;
  // If the figure still isn't there after the delay, DoAnimation finds no `gestures` and the
  // entrance is skipped.
  if (const Item* const piece = GetRuchangID(member))
    After(ToLookAround, [this, piece] { DoAnimation(*piece, 0, {}); });
}

void MatchRoomPlayer::OnStarted() {
  EventHandlerManager::OnInteraction.Add(*this, [this](const Item& gesture, const std::vector<int>& players) {
    // The position in the list is the part: with players {7, 9}, role 9 plays part 1.
    const auto place = std::ranges::find(players, RoldID);
    if (place != players.end()) DoAnimation(gesture, static_cast<int>(place - players.begin()), players);
  });
}

void MatchRoomPlayer::OnDestroyed() {
  PosChangeInteruptAni();
  // Make may have put a newer avatar under the same role; that entry has to survive the end of
  // this one.
  if (const auto own = RoomPlayerDic.find(RoldID); own != RoomPlayerDic.end() && own->second.Get() == this)
    RoomPlayerDic.erase(own);
}

// Gestures

bool MatchRoomPlayer::IsAnimation() const { return !approach.Done() || (gestures && gestures->Playing()); }
bool MatchRoomPlayer::isCanMove() const { return Time::Now() >= lockedUntil; }

void MatchRoomPlayer::DoAnimation(const Item& gesture, int part, const std::vector<int>& players) {
  if (!gestures) return;
  // Movement has to end before the gesture starts: others drop their path, and the player's own
  // avatar has its stick taken away.
  StopSomething();
  SetWalk(false);
  JHRoomPlayer.clear();
  for (const int role : players)
    if (const Ref<MatchRoomPlayer> other = Of(role)) JHRoomPlayer.push_back(other);
  // Begun at 10.0, the gesture holds him until 10.9; after that moving may break it off.
  lockedUntil = Time::Now() + StandsStill;
  gestures->Play(gesture, part);
}

void MatchRoomPlayer::OtherAniInterrutAni() {
  approach.Stop();
  approach = {};
  // Lifts the lock as well, so he can walk at once.
  lockedUntil = 0;
  JHRoomPlayer.clear();
  if (gestures) gestures->Stop();
}

void MatchRoomPlayer::PosChangeInteruptAni() {
  // The list is taken out first because he is in it himself: OtherAniInterrutAni clears
  // JHRoomPlayer, which would otherwise happen in the middle of this loop.
  for (const Ref<MatchRoomPlayer>& other : std::exchange(JHRoomPlayer, {}))
    if (other) other->OtherAniInterrutAni();
}
