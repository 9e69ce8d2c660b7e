/*
 * Tells a player whose fighter is out how he did, and lets him watch a mate or leave the battle.
 * The start fills in his name, kills and mates once, while the state of the team and the number of
 * the living are renewed as frames pass. Watching closes the window, and so does the relive
 * callback.
 */
#include "modes/royale/ui/DTSFightResult1.h"

#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerInfo.h"
#include "modes/royale/DaTaoShaModeManager.h"
#include "modes/royale/ui/DTSPlayInfoItem.h"
#include "modes/royale/ui/DTSWatchFightUI.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/RTTManager.h"
#include "ui/TishiSelectUI.h"

static const RegisterComponent<DTSFightResult1Mono> registered;

// Works on a copy, so taking out the own seat leaves the team list of the room as it is. The
// result is empty for somebody without mates, and OnStarted then narrows the window.
static RoomInfo::Seats Mates() {
  RoomInfo::Seats mates = GameCache::RoomInfo->MyDtsTeamGroup;
  std::erase(mates, GameCache::RoomInfo->GetSelfInfo());
  return mates;
}

void DTSFightResult1::Show() { Open("dtsfightresult1", {}, {.once = true}); }

void DTSFightResult1::OnStarted() {
  ShowOwn();
  ShowOthers();
  if (Mates().empty()) ShowAlone();
  DTSPlayInfoItem::ShowAll(View->TeamGroup, Mates());
  for (const Ref<DTSPlayInfoItem>& row : View->TeamGroup)
    if (row->Button) {
      row->Button->SetShow(row->UserInfo() && !row->UserInfo()->isRobot);
      row->Button->BindClick([row] {
        // Gone before the request is sent, so a second tap can't send it again. It stays gone if
        // the reply fails.
        row->Button->Hide();
        ServerAPI::FriendOPAddFriend(row->UserInfo()->gid, [](const Reply& reply) {
          if (reply) Msg::ShowMsgErr("已添加，请等待对方确认！");
        });
      });
    }
  View->LookBtn->BindClick([this] { Watch(); });
  View->ShareBtn->BindClick([] { Msg::ShowMsgErr("当前功能未开放！"); });
  View->CloseBtn->BindClick([this] { Leave(); });
  GameDelegateMgr::RegDTSRelive(*this, [this] { Close(); });
}

void DTSFightResult1::ShowOwn() {
  const RoomInfo::Seat own = GameCache::RoomInfo->GetSelfInfo();
  View->Name->Set(Plain(own->name));
  // Without a PlayerInfo on the seat he gets 0 kills.
  View->KillNumText->Set(Format("淘汰 {}名玩家", own->PlayerInfo ? own->PlayerInfo->PKill : 0));
  RTTManager::ShowHead(View->Head, CharacterLook::Of(*own));
}

// No room for mates whom he doesn't have.
void DTSFightResult1::ShowAlone() {
  constexpr float Narrow = 400;
  View->Panel->SetWidth(Narrow);
  for (const Ref<Rect>& part : {View->Own, Ref<Rect>(View->TeamStateText->Object().GetRect())})
    part->SetAnchoredPosition({0, part->AnchoredPosition().y});
}

// The others go on.
void DTSFightResult1::OnFrame() {
  // At 60 frames a second this makes four looks a second.
  if (Time::Frame() % 15 == 0) ShowOthers();
}

void DTSFightResult1::ShowOthers() {
  const RoomInfo& room = *GameCache::RoomInfo;
  View->TeamStateText->Set(DTSWatchFightUI::FindFighter() ? "你的队友仍在战斗" : "你的队友已全部阵亡");
  View->SurplusNumText->Set(Format("剩余 <color=#FFDE24FF><size=32>{}</size></color>/{}", room.AlivePlayerCount(),
                                   room.FightRoomUserList.size()));
}

void DTSFightResult1::Watch() {
  const RoomInfo::Seat mate = DTSWatchFightUI::FindFighter();
  if (!mate) return Msg::ShowMsgErr("队友已全部阵亡！");
  DTSWatchFightUI::Show(mate);
  Close();
}

// The window stays until the settlement is there: without it he would have no way out.
void DTSFightResult1::Leave() {
  // The exchange returns the former value: the first press passes, and further ones end here until
  // the callback below clears the flag.
  if (std::exchange(isLeaving, true)) return;
  GameCache::LeaveFightServer();
  DaTaoShaModeManager::Settle(false, [window = Ref<DTSFightResult1>(this)] {
    // By now the window may have closed, but the question is asked all the same.
    if (window) window->isLeaving = false;
    TishiSelectUI::Show("没有收到结算，要直接离开吗？", [] { GameCache::LeaveFight(); });
  });
}
