/*
 * Keeps a room window in step with GameCache::TeamInfos. Bind stores the nodes, hooks up the
 * clicks and subscribes to team changes; from then on each change runs Refresh, which sets the
 * locks, the clock and the face of the large button. A press goes to Go, which checks the
 * conditions and sends a request without touching the nodes, so the look follows once the team
 * data has changed.
 */
#include "lobby/team/TeamRoom.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "core/UtilTool.h"
#include "data/Role.h"
#include "data/TeamInfo.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/RefreshUI.h"
#include "ui/UIWrapper.h"

bool TeamRoom::IsMatching() { return GameCache::TeamInfos->State == static_cast<int>(RoomStatus::匹配中); }

void TeamRoom::Bind(Nodes given) {
  nodes = std::move(given);
  nodes.go->BindClick([this] { Go(); });
  if (nodes.stop) nodes.stop->BindClick([] { ServerAPI::TeamOPMatchingStop(GameCache::TeamInfos->Tid); });
  GameDelegateMgr::RegTeamInfoChange(*this, [this] { Refresh(); });
  Refresh();
}

void TeamRoom::Refresh() {
  const TeamInfo& team = *GameCache::TeamInfos;
  const bool matching = IsMatching();
  for (const Ref<UIWrapper>& node : nodes.locked)
    if (node) node->SetButtonEnable(!matching);
  for (const Ref<UIWrapper>& node : nodes.hidden) node->SetShow(!matching);
  if (nodes.clock) nodes.clock->SetShow(matching);
  if (nodes.stop) nodes.stop->SetShow(team.IsRoomOwner() && team.mstate < 1);
  if (!matching) {
    counting.Stop();
  } else if (counting.Done()) {
    // TimeCut counts up before it shows, so starting at -1 makes the direct call below show 0. The
    // Done() check keeps a further team change during the same search from setting the clock back.
    seconds = -1;
    TimeCut();
    counting = Every(*this, 1, 1, [this] { TimeCut(); });
  }

  // Without an own entry in the team the faces stay as they were; locks and clock are already up
  // to date by then.
  const TeamItemData* const self = GameCache::TeamInfos->Find(Role::OwnId());
  if (!self) return;
  const Ref<UIWrapper>& face = matching             ? nodes.matching
                               : team.IsRoomOwner() ? nodes.start
                               : self->Ready        ? nodes.cancel
                                                    : nodes.ready;
  for (const Ref<UIWrapper>& other : {nodes.start, nodes.ready, nodes.cancel, nodes.matching})
    other->SetShow(other == face);
}

void TeamRoom::TimeCut() {
  constexpr int CheckEvery = 60;  // a push may have been lost
  ++seconds;
  if (nodes.time) nodes.time->SetText(UtilTool::GetTimeFormat(seconds, UtilTool::TimeType::分));
  const RefreshUI::Unasked unasked;
  // Asks at 60, 120 and so on; 0 has to be excluded because 0 % 60 is 0 too.
  if (seconds > 0 && seconds % CheckEvery == 0) ServerAPI::TeamOPCheck();
}

void TeamRoom::Go() {
  TeamInfo& team = *GameCache::TeamInfos;
  const TeamItemData* const self = team.Find(Role::OwnId());
  if (!self || IsMatching()) return;
  if (!team.IsRoomOwner()) return ServerAPI::TeamOPSetReafy(team.Tid, self->Ready ? 0 : 1);
  if (nodes.several && team.UserList.size() < 2)
    return Msg::ShowMsgColor("多人匹配需要2人以上才可开始比赛！",
                             {{"多人匹配需要", 1}, {"2", 6}, {"人以上才可开始比赛！", 1}});
  // The owner's own entry is in the list as well, so his Ready has to be set like everybody
  // else's.
  if (!std::ranges::all_of(team.UserList, &TeamItemData::Ready)) return Msg::ShowMsgErr(nodes.notReady);
  ServerAPI::TeamOPMatchingStart(team.Tid);
}
