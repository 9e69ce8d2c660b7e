// Seasons of rank battles, and the badge that goes with each.
#pragma once

struct ActivityTime;

namespace host {

class Purse;

// Who had a step in the last one finds a box in the lobby.
void BeginSeason(Purse& purse, const ActivityTime& season);
void BeginBadge(Purse& purse);  // without levels, rewards and tasks

}  // namespace host
