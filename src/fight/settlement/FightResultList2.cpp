/*
 * The lists, the MVP badge and the colours all come from the Score of FightResult12::Instance, so
 * that window must still exist. Winners stand on the left, whichever side the player was on. There
 * are two ways out: Sure goes on to callBack, or to the lobby if there is none, and
 * BackZhuchengClick leaves team or room first. Both use isback as a lock, so that clicks during a
 * slide or a request have no effect.
 */
#include "fight/settlement/FightResultList2.h"

#include "core/Debuger.h"
#include "core/MapAction.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/TeamInfo.h"
#include "engine/scene/tween.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/settlement/FightResult12.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/UIService.h"

static const RegisterComponent<FightResultListMono> registered;

void FightResultList2::Show(std::function<void()> next) {
  Open("fightresultlist", [=](FightResultList2& page) { page.callBack = next; });
}

void FightResultList2::OnStarted() {
  View->SureBtn->BindClick([this] { Sure(); });
  View->BackZhucheng->BindClick([this] { BackZhuchengClick(); });
  ShowScoreList();
}

void FightResultList2::ShowScoreList() {
  const FinalScore& score = FightResult12::Instance->Score;
  Fill(View->WinResultItems, score._winUserList);
  Fill(View->LoseResultItems, score.lost);
  ShowMVP(score._winUserList);
  SetColors(score);
}

void FightResultList2::Fill(const std::vector<Ref<ResultItem>>& rows, const RoomInfo::Seats& seats) {
  // Seats beyond the rows are not shown, and rows beyond the seats stay as they are.
  for (size_t i = 0; i < std::min(rows.size(), seats.size()); ++i) {
    rows[i]->SetRoomUserInfo(seats[i]);
    rows[i]->Object().SetActive(true);
    rows[i]->DoPlayeTween();
  }
}

// The first of the winners with the best index.
void FightResultList2::ShowMVP(const RoomInfo::Seats& winners) {
  constexpr float Above = 60;
  // With indices 3, 5, 5 this is row 1.
  const auto best = std::ranges::max_element(winners, {}, &RoomUserInfo::kdi);
  const auto row = static_cast<size_t>(best - winners.begin());
  // Without winners best is the end, so row is 0 and 0 >= 0 returns here. A winner beyond the last
  // row gets no badge either.
  if (row >= std::min(winners.size(), View->WinResultItems.size())) return;
  After(3, [badge = View->WinResultItems[row]->MVP] {
    // The badge's place in the layout is where it lands; it drops there from 60 above.
    const float place = badge->LocalPosition().y;
    badge->SetActive(true);
    Tween::MoveLocalY(badge, place, 0.5f).From(place + Above).Ease(OutBack);
  });
}

void FightResultList2::SetColors(const FinalScore& score) {
  const PlayerInfo& own = *GameCache::MainPlayer()->PlayerInfo;
  // Colours follow the player's side: if he lost, the swap gives the winners on the left the enemy
  // colour and the losers his own.
  Colour winners = own.SelfTrueColor(), losers = own.EnemyTrueColor();
  if (!score.isWin) std::swap(winners, losers);
  View->Win->SetActive(score.isWin);
  View->Lose->SetActive(!score.isWin);
  View->LeftCamp->Set(score.isWin ? "我方" : "敌方");
  View->RightCamp->Set(score.isWin ? "敌方" : "我方");
  AudioManager::ChangeMusic(score.isWin ? AudioName::战斗胜利 : AudioName::战斗失败);
  // The rows are passed by pointer, so the tuples hold no copies of the lists.
  for (const auto& [title, digits, value, rows, colour] :
       {std::tuple(View->LeftTitleBG, View->LeftScore, score.winners, &View->WinResultItems, winners),
        {View->RightTitleBG, View->RightScore, score.losers, &View->LoseResultItems, losers}}) {
    title->SetColour(colour);
    UIService::GetNumberSpriteName(value, digits, colour, {}, {}, false, {});
    for (const Ref<ResultItem>& row : *rows) row->SetItemColor(colour);
  }
}

// Ways out

void FightResultList2::Sure() {
  if (!callBack) return BackZhuchengClick();
  if (std::exchange(isback, true)) return;
  Tween::MoveLocalY(View->Left, 431, 0.5f);
  // Both halves take 0.5 seconds, so waiting for the right one is enough.
  Tween::MoveLocalY(View->Right, -500, 0.5f).Then([this] {
    // What the level opened is told in the lobby.
    if (FunctionOpenData::Next() != FunctionType::None) {
      // BackZhuchengClick would return at once with the lock still set.
      isback = false;
      return BackZhuchengClick();
    }
    callBack();
    Close();
  });
}

void FightResultList2::BackZhuchengClick() {
  if (std::exchange(isback, true)) return;
  const int team = GameCache::TeamInfos->Tid;
  const auto left = [this](const Reply& reply) {
    isback = static_cast<bool>(reply);  // who could not leave may try again
    if (reply) ToLobby(false);
  };
  // The style is the one FightResult12 kept when the result came in. For 战阶 no request to leave
  // the room is sent: without a team the way to the lobby is free, otherwise it waits for the
  // team's reply.
  if (FightResult12::Instance->CFightStyle == FightStyle::战阶) {
    if (team <= 0) return ToLobby(true);
    return ServerAPI::TeamOPLeaveTeam(team, {*this, left});
  }
  // This reply is not waited for. The one from LeaveGameRoom decides whether the lobby opens or
  // the button works again.
  if (team > 0) ServerAPI::TeamOPLeaveTeam(team);
  ServerAPI::LeaveGameRoom({*this, left});
}

void FightResultList2::ToLobby(bool leavesTeam) {
  GameCache::RoomInfo->isPVE = false;
  // True just for 战阶 without a team; the other ways come here after a server's reply.
  if (leavesTeam) GameCache::TeamInfos->Clean();
  GameCache::RoomInfo->Clean();
  MapAction::EnterMain(LoadingType::退出战斗);
}
