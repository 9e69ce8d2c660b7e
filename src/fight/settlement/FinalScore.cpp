/*
 * Works out the result of a two-sided fight from three sources: what this client saw, the
 * settlement's figures and the mode's own count. Seats are handles to shared records, so a figure
 * written through one list shows in the others. Order matters: ranking and the winner by sums use
 * the client's scores, which are then overwritten.
 */
#include "fight/settlement/FinalScore.h"

#include "data/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/IMode.h"

namespace {

int Sum(const RoomInfo::Seats& seats) {
  int sum = 0;
  for (const RoomInfo::Seat& seat : seats) sum += Truncate(seat->score);
  return sum;
}

// "id,kills,deaths,score;..."
void TakeServerFigures(const std::string& results, const RoomInfo::Seats& fighters) {
  for (const std::string_view entry : Split(results, ";")) {
    const auto parts = Split(entry, ",");
    // An entry without exactly four parts, or with an id nobody here has, is skipped, and that
    // fighter keeps the client's figures.
    if (parts.size() != 4) continue;
    const auto found = std::ranges::find(fighters, ToInt(parts[0]), &RoomUserInfo::gid);
    if (found == fighters.end()) continue;
    RoomUserInfo& seat = **found;
    seat.kill = ToInt(parts[1]);
    seat.die = ToInt(parts[2]);
    seat.score = ToFloat(parts[3]);
  }
}

// Rows add up to their side's total: the first one takes the difference.
void AddUp(const RoomInfo::Seats& seats, int total) {
  // With rows of 40 and 30 and a total of 75, the first becomes 40 + 75 - 70 = 45. The list must
  // not be empty; callers make sure by asking for a sum other than zero first.
  seats[0]->score = static_cast<float>(std::max(0, Truncate(seats[0]->score) + total - Sum(seats)));
}

}  // namespace

FinalScore FinalScore::Of(const Json& settlement, bool isWin, RoomInfo::Seats fighters) {
  std::ranges::stable_sort(fighters, std::greater(),
                           [](const RoomInfo::Seat& seat) { return std::pair(seat->kdi, seat->score); });
  // Even and odd places are the two sides.
  const int own = GameCache::MainPlayer()->PlayerInfo->ORoomUserInfo->Loc() % 2;
  RoomInfo::Seats mates, others;
  for (const RoomInfo::Seat& seat : fighters) (seat->Loc() % 2 == own ? mates : others).push_back(seat);
  const bool isCounted = settlement.Has("cnt1") || settlement.Has("cnt2");
  FinalScore score;
  score.isWin = isCounted ? isWin : Sum(mates) > Sum(others);
  score._winUserList = score.isWin ? mates : others;
  score.lost = score.isWin ? others : mates;

  TakeServerFigures(settlement["results"].String(), fighters);
  const Ref<IMode> mode = IMode::Instance;
  for (const RoomInfo::Seat& seat : fighters)
    if (const auto points = mode && seat->PlayerInfo ? mode->ScoreOf(*seat->PlayerInfo) : std::nullopt)
      seat->score = static_cast<float>(*points);
  // The smaller count goes to the losers, whichever side it was sent for. std::minmax returns
  // references to temporaries here, so the pair is taken apart in the same statement.
  std::tie(score.losers, score.winners) =
      std::minmax(Truncate(settlement["cnt1"].Float()), Truncate(settlement["cnt2"].Float()));
  if (const auto counted = mode ? mode->Score() : std::nullopt) {  // in its own way
    if (GameCache::RoomInfo->MFightStyle() == FightStyle::抢气球)  // by what each client saw burst
      std::tie(score.losers, score.winners) = std::minmax(counted->left, counted->right);
    return score;
  }
  if (const int sum = Sum(score._winUserList)) {
    score.winners = std::max(score.winners, sum);
    AddUp(score._winUserList, score.winners);
  }
  if (const int sum = Sum(score.lost)) {
    // A total of 30 over rows that sum to 50 stays, and the first row gives up 20, though it stops
    // at zero. A total above the sum is lowered to it.
    if (score.losers == 0 || score.losers > sum) score.losers = sum;
    AddUp(score.lost, score.losers);
  }
  return score;
}
