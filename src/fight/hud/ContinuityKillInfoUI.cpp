/*
 * Counts each fighter's kills since his last death and announces streaks that are reached or
 * ended. Show counts the kill at once and leaves the words to delayed calls, which look at
 * KillInfoList again when they run, so that outdated news is dropped. The list outlives the single
 * calls and is emptied by Forget.
 */
#include "fight/hud/ContinuityKillInfoUI.h"

#include <map>

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/scene/routine.h"
#include "engine/ui/widgets.h"
#include "fight/hud/FightLine.h"

namespace {

constexpr int Top = 12;

struct News {
  int kills;
  const char* words;
};
// Must rise by kills, here and in the list below, because NewsOf keeps the last entry that fits.
constexpr News Reached[] = {{3, "已经不留情面！"}, {5, "已经惨绝人寰！"},  {7, "如同天神护佑！"},
                            {9, "开始嗜杀超神！"}, {11, "如同毁天灭地！"}, {Top, "我的天，快来人阻止他的疯狂吧！！"}};
constexpr News Ended[] = {
    {7, "的天神护佑已被终结！"}, {9, "的嗜杀超神已被终结！"}, {11, "的毁天灭地已被终结！"}, {Top, "的疯狂已经被终结"}};

struct ContinuityKillInfo {
  int killNumber = 0, lastShowKillNumber = 0;
};
std::map<int, ContinuityKillInfo> KillInfoList;  // by user id

// The highest one that is reached.
const News* NewsOf(std::span<const News> list, int kills) {
  // With the first list 4 kills give the entry for 3, 8 give the one for 7, and 2 give null.
  const News* found = nullptr;
  for (const News& news : list)
    if (news.kills <= kills) found = &news;
  return found;
}

void Say(const std::string& name, const News& news) {
  constexpr Vec2 Place{0, 400}, BesideBoard{334, 380};  // a board would cover them
  static FightLine::Kind streakLines{4, {}, {}};
  // Set at each call, since the rules may differ from one room to the next while the static stays.
  streakLines.place = GameCache::RoomInfo->Rules().hasBoard ? BesideBoard : Place;
  FightLine::Show(streakLines, [words = Plain(name) + news.words] { return words; });
}

}  // namespace

void ContinuityKillInfoUI::WaitForShowKill(int attackId, const std::string& attackName, int killNumber,
                                           float waitTime) {
  After(*LiveForEver::Instance, waitTime, [=] {
    ContinuityKillInfo& streak = KillInfoList[attackId];
    const News* const news = NewsOf(Reached, killNumber);
    // Silent if the count has changed during the wait, or if this step was already told: after the
    // news at 3, a fourth kill says nothing. From 12 on every kill is told.
    if (streak.killNumber != killNumber || !news || (streak.lastShowKillNumber == news->kills && news->kills != Top))
      return;
    streak.lastShowKillNumber = news->kills;
    Say(attackName, *news);
  });
}

void ContinuityKillInfoUI::WaitForShowBeKill(int beKillId, const std::string& beKillName, int beKillPlayerKillNumber,
                                             float waitTime) {
  After(*LiveForEver::Instance, waitTime, [=] {
    // Clears the last step told as well, so his next streak is announced from 3 again.
    KillInfoList[beKillId] = {};
    if (const News* const news = NewsOf(Ended, beKillPlayerKillNumber)) Say(beKillName, *news);
  });
}

void ContinuityKillInfoUI::Show(int attackId, const std::string& attackName, int beKillId,
                                const std::string& beKillName) {
  // The victim's count is read here, before the delayed call sets it back to 0. An id not seen
  // before starts at 0.
  const int kills = ++KillInfoList[attackId].killNumber, ended = KillInfoList[beKillId].killNumber;
  // His own news may still be waiting out its 2 seconds and would find the count reset, so it is
  // asked for before the end of his streak.
  WaitForShowKill(beKillId, beKillName, ended, 0);  // what was still to be said
  WaitForShowKill(attackId, attackName, kills, 2);
  WaitForShowBeKill(beKillId, beKillName, ended, 0);
  // Exactly 9, so a streak counts once, and each client counts for its own player.
  if (kills != 9 || attackId != Role::OwnId()) return;
  // His room may have lost him by now.
  if (const RoomInfo::Seat own = GameCache::RoomInfo->GetRoomUser(attackId, RoomInfo::InFight)) ++own->GodKillNumber;
}

// A streak still waiting to be told then finds a count of 0 and stays silent.
void ContinuityKillInfoUI::Forget() { KillInfoList.clear(); }
