/*
 * Ranks the fighters of a brawl, fills one row for each as far as the rows reach, and sets the
 * outcome and its music.
 */
#include "fight/settlement/LdFightResultList.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "ui/AudioManager.h"

static const RegisterComponent<LdFightResultListMono> registered;

RoomInfo::Seats LdFightResultList::GetWinUserList() {
  RoomInfo::Seats ranking;
  // A fighter who is gone has no figures to take and drops out of the ranking.
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList)
    if (ResultItem::TakeFigures(*seat)) ranking.push_back(seat);
  std::ranges::stable_sort(ranking, std::greater(),
                           [](const RoomInfo::Seat& seat) { return std::pair(seat->kill, seat->kdi); });
  return ranking;
}

void LdFightResultList::Show() { Open("ldfightresultlist"); }

void LdFightResultList::OnStarted() {
  const RoomInfo::Seats ranking = GetWinUserList();
  // The first row has the badge unless the room's MVP turns up in a row below.
  Ref<SceneObject> badge = View->Items[0]->MVP;
  for (size_t i = 0; i < std::min(ranking.size(), View->Items.size()); ++i) {
    ResultItem& row = *View->Items[i];
    // The seat comes first, because the slide-in reads it.
    row.SetRoomUserInfo(ranking[i]);
    row.SetItemColor(TeamColours::GetDLDQxColor(ranking[i]->Loc()).ToColor().Alpha(1));
    row.Object().SetActive(true);
    row.DoPlayeTween();
    if (ranking[i]->gid != GameCache::RoomInfo->MVPgid) continue;
    Debuger::Log("----1mvpID:{}", i);
    badge = row.MVP;
  }
  badge->SetActive(true);
  // With an empty ranking the player has lost.
  const bool won = !ranking.empty() && ranking[0]->gid == Role::OwnId();
  View->Win->SetActive(won);
  View->Lose->SetActive(!won);
  AudioManager::ChangeMusic(won ? AudioName::战斗胜利 : AudioName::战斗失败);
  // The fight is left when the page has slid away, not at the press.
  View->Back->BindClick([this] { Tween::MoveLocalY(View->Left, -500, 0.5f).Then(GameCache::LeaveFight); });
}
