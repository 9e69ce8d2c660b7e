#include "fight/settlement/FightResultList2.h"

#include "core/AudioManager.h"
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "data/FunctionOpenData.h"
#include "data/TeamInfo.h"
#include "engine/scene/tween.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/MapAction.h"
#include "fight/flow/ModeObject.h"
#include "fight/settlement/FightResult12.h"
#include "net/ServerAPI.h"
#include "ui/UIService.h"

static const RegisterComponent<FightResultListMono> registered;

namespace {

int SideOf(const RoomInfo::Seat& seat) { return seat->Loc() % 2; }

int Sum(const RoomInfo::Seats& seats) {
  int sum = 0;
  for (const RoomInfo::Seat& seat : seats) sum += Truncate(seat->score);
  return sum;
}

}  // namespace

void FightResultList2::Show(const Json& settlement, bool isWin, std::function<void()> next) {
  Open("fightresultlist", [=](FightResultList2& page) {
    page._content = settlement;
    page._isWin = isWin;
    page.callBack = next;
  });
}

void FightResultList2::OnStarted() {
  View->SureBtn->BindClick([this] { Sure(); });
  View->BackZhucheng->BindClick([this] { BackZhuchengClick(); });
  ShowScoreList();
}

void FightResultList2::ShowScoreList() {
  RoomInfo::Seats& all = FightResult12::Instance->RoomUserList;
  TakeServerFigures(all);
  std::ranges::stable_sort(all, [](const RoomInfo::Seat& a, const RoomInfo::Seat& b) {
    return std::pair(a->kdi, a->score) > std::pair(b->kdi, b->score);
  });
  const int own = GameCache::MainPlayer()->PlayerInfo->ORoomUserInfo->Loc() % 2;
  const auto split = [&] {
    _winUserList.clear();
    _loseUserList.clear();
    for (const RoomInfo::Seat& seat : all)
      ((SideOf(seat) == own) == _isWin ? _winUserList : _loseUserList).push_back(seat);
  };
  split();
  if (!_content.Has("cnt1") && !_content.Has("cnt2")) {
    const int ownSum = Sum(_isWin ? _winUserList : _loseUserList),
              otherSum = Sum(_isWin ? _loseUserList : _winUserList);
    _isWin = ownSum > otherSum;
    split();
  }
  const Ref<ModeObject> mode = ModeObject::Instance;
  for (const RoomInfo::Seat& seat : all)
    if (const auto score = mode && seat->PlayerInfo ? mode->ScoreOf(*seat->PlayerInfo) : std::nullopt)
      seat->score = static_cast<float>(*score);

  const int rowsOfWinners = Fill(View->WinResultItems, _winUserList);
  const int rowsOfLosers = Fill(View->LoseResultItems, _loseUserList);
  ShowMVP();
  auto [loseScore, winScore] = std::minmax({Truncate(_content["cnt1"].Float()), Truncate(_content["cnt2"].Float())});
  // A mode counts in its own way. Else rows add up to their side's total: the first one takes the difference.
  if (mode && mode->Score()) return SetColors(winScore, loseScore);
  if (rowsOfWinners >= 1) {
    if (winScore < rowsOfWinners)
      winScore = rowsOfWinners;
    else
      View->WinResultItems[0]->ShowScore(Truncate(_winUserList[0]->score) + winScore - rowsOfWinners);
  }
  if (rowsOfLosers >= 1) {
    if (loseScore == 0 || loseScore > rowsOfLosers)
      loseScore = rowsOfLosers;
    else
      View->LoseResultItems[0]->ShowScore(std::max(0, Truncate(_loseUserList[0]->score) + loseScore - rowsOfLosers));
  }
  SetColors(winScore, loseScore);
}

// "id,kills,deaths,score;..."
void FightResultList2::TakeServerFigures(const RoomInfo::Seats& all) const {
  const std::string results = _content["results"].String();
  for (const std::string_view entry : Split(results, ";")) {
    const auto parts = Split(entry, ",");
    if (parts.size() != 4) continue;
    const auto found = std::ranges::find(all, ToInt(parts[0]), &RoomUserInfo::gid);
    if (found == all.end()) continue;
    RoomUserInfo& seat = **found;
    seat.kill = ToInt(parts[1]);
    seat.die = ToInt(parts[2]);
    seat.score = ToFloat(parts[3]);
    seat.kdi = PlayerInfo::KDI(seat.score, seat.kill, seat.die);
  }
}

int FightResultList2::Fill(const std::vector<Ref<ResultItem>>& rows, const RoomInfo::Seats& seats) {
  for (size_t i = 0; i < std::min(rows.size(), seats.size()); ++i) {
    rows[i]->SetRoomUserInfo(seats[i]);
    rows[i]->Object().SetActive(true);
    rows[i]->DoPlayeTween();
  }
  return Sum(seats);
}

// The first of the winners with the best index.
void FightResultList2::ShowMVP() {
  constexpr float Above = 60;
  const auto best = std::ranges::max_element(_winUserList, {}, &RoomUserInfo::kdi);
  const auto row = static_cast<size_t>(best - _winUserList.begin());
  if (row >= std::min(_winUserList.size(), View->WinResultItems.size())) return;
  After(3, [badge = View->WinResultItems[row]->MVP] {
    const float place = badge->LocalPosition().y;
    badge->SetActive(true);
    Tween::MoveLocalY(badge, place, 0.5f).From(place + Above).Ease(OutBack);
  });
}

void FightResultList2::SetColors(int winScore, int loseScore) {
  const PlayerInfo& own = *GameCache::MainPlayer()->PlayerInfo;
  Colour winners = own.SelfTrueColor(), losers = own.EnemyTrueColor();
  if (!_isWin) std::swap(winners, losers);
  View->Win->SetActive(_isWin);
  View->Lose->SetActive(!_isWin);
  View->LeftCamp->Set(_isWin ? "我方" : "敌方");
  View->RightCamp->Set(_isWin ? "敌方" : "我方");
  AudioManager::ChangeMusic(_isWin ? AudioName::战斗胜利 : AudioName::战斗失败);
  for (const auto& [title, score, value, rows, colour] :
       {std::tuple(View->LeftTitleBG, View->LeftScore, winScore, &View->WinResultItems, winners),
        {View->RightTitleBG, View->RightScore, loseScore, &View->LoseResultItems, losers}}) {
    title->SetColour(colour);
    UIService::GetNumberSpriteName(value, score, {.gradient = colour, .image = {1, 1, 1, 1}, .isGradient = false});
    for (const Ref<ResultItem>& row : *rows) row->SetItemColor(colour);
  }
}

// Ways out

void FightResultList2::Sure() {
  if (!callBack) return BackZhuchengClick();
  if (std::exchange(isback, true)) return;
  Tween::MoveLocalY(View->Left, 431, 0.5f);
  Tween::MoveLocalY(View->Right, -500, 0.5f).Then([this] {
    // What the level opened is told in the lobby. Nobody loses his team for it: that can wait.
    if (FunctionOpenData::Next() != FunctionType::None && GameCache::TeamInfos->Tid < 1) {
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
  if (FightResult12::Instance->CFightStyle == FightStyle::战阶) {
    if (team <= 0) return ToLobby(true);
    return ServerAPI::TeamOPLeaveTeam(team, {*this, left});
  }
  if (team > 0) ServerAPI::TeamOPLeaveTeam(team);
  ServerAPI::LeaveGameRoom({*this, left});
}

void FightResultList2::ToLobby(bool leavesTeam) {
  GameCache::RoomInfo->isPVE = false;
  if (leavesTeam) GameCache::TeamInfos->Clean();
  GameCache::RoomInfo->Clean();
  MapAction::EnterMain(LoadingType::退出战斗);
}
