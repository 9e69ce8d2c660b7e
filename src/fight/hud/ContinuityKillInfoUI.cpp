#include "fight/hud/ContinuityKillInfoUI.h"

#include <map>

#include "core/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/scene/routine.h"
#include "engine/ui/widgets.h"
#include "fight/hud/FightLine.h"
#include "startup/LiveForEver.h"

namespace {

constexpr int Top = 12;

struct News {
  int kills;
  const char* words;
};
constexpr News Reached[] = {{3, "已经不留情面！"}, {5, "已经惨绝人寰！"},  {7, "如同天神护佑！"},
                            {9, "开始嗜杀超神！"}, {11, "如同毁天灭地！"}, {Top, "我的天，快来人阻止他的疯狂吧！！"}};
constexpr News Ended[] = {
    {7, "的天神护佑已被终结！"}, {9, "的嗜杀超神已被终结！"}, {11, "的毁天灭地已被终结！"}, {Top, "的疯狂已经被终结"}};

struct Streak {
  int kills = 0, told = 0;
};
std::map<int, Streak> streaks;  // by user id

// The highest one that is reached.
const News* NewsOf(std::span<const News> list, int kills) {
  const News* found = nullptr;
  for (const News& news : list)
    if (news.kills <= kills) found = &news;
  return found;
}

// In the corner below the own numbers, or a battle royale's team: who has the time reads there what others do.
void Say(const std::string& name, const News& news) {
  constexpr float Usual = -164, BelowTheTeam = -276;
  static FightLine::Spot corner{{1, 1}, {-136, Usual}, 0.75f, 4, {}};
  corner.place.y = GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀 ? BelowTheTeam : Usual;
  FightLine::Show(corner, Plain(name) + news.words);
}

// Unless he scored again meanwhile, or fell.
void Tell(const RoomUserInfo& fighter, int kills, double delay) {
  After(*LiveForEver::Instance, delay, [id = fighter.gid, name = fighter.name, kills] {
    Streak& streak = streaks[id];
    const News* const news = NewsOf(Reached, kills);
    if (streak.kills != kills || !news || (streak.told == news->kills && news->kills != Top)) return;
    streak.told = news->kills;
    Say(name, *news);
  });
}

void End(const RoomUserInfo& fighter, int kills) {
  After(*LiveForEver::Instance, 0, [id = fighter.gid, name = fighter.name, kills] {
    streaks[id] = {};
    if (const News* const news = NewsOf(Ended, kills)) Say(name, *news);
  });
}

}  // namespace

void ContinuityKillInfoUI::Show(RoomUserInfo& killer, const RoomUserInfo& victim) {
  const int kills = ++streaks[killer.gid].kills, ended = streaks[victim.gid].kills;
  Tell(victim, ended, 0);  // what was still to be said
  Tell(killer, kills, 2);
  End(victim, ended);
  if (kills == 9 && killer.gid == Role::OwnId()) ++killer.GodKillNumber;
}

void ContinuityKillInfoUI::Forget() { streaks.clear(); }
