/*
 * Follows one mate, held in watched, with the camera and the small map. Look is the one way to
 * change him after the start: it is called for the first mate, for a choice from the list, and by
 * UpdateBlood when the watched one has died. The window hides the fight's own screen, and a
 * revival brings that back and closes this one. Leave disconnects from the fight server and asks
 * for the settlement.
 */
#include "modes/royale/ui/DTSWatchFightUI.h"

#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/MapView.h"
#include "modes/royale/DaTaoShaModeManager.h"
#include "modes/royale/ui/DTSMapUI.h"
#include "modes/royale/ui/DTSPlayInfoItem.h"
#include "ui/Msg.h"
#include "ui/TishiSelectUI.h"
#include "ui/UITool.h"

static const RegisterComponent<DTSWatchFightUIMono> registered;

void DTSWatchFightUI::Show(const RoomInfo::Seat& mate) {
  // OnStarted and OnFrame both use watched, so it has to be set before either runs.
  Open("dtswatchfightui", [mate](DTSWatchFightUI& window) { window.watched = mate; }, {.once = true});
}

RoomInfo::Seat DTSWatchFightUI::FindFighter() {
  const RoomInfo::Seats& team = GameCache::RoomInfo->MyDtsTeamGroup;
  const auto found = std::ranges::find_if(team, [](const RoomInfo::Seat& seat) {
    // Someone who is down doesn't count, nor does the player himself. Without a match the result
    // is null, which UpdateBlood takes as the end of the team.
    return seat->HpDieState == DieState::未死亡 && seat->pcm && !seat->PlayerInfo->IsMain();
  });
  return found == team.end() ? nullptr : *found;
}

void DTSWatchFightUI::OnStarted() {
  if (FightBaseUI::BInstance) FightBaseUI::BInstance->Object().SetActive(false);
  View->UserInfo_List->Hide();
  View->UserInfo_ChangeBtn->BindClick([this] {
    View->UserInfo_List->SetShow(!View->UserInfo_List->IsShow());
    // Filled on each press, so the rows show the team as it is now.
    CreateUserItem();
  });
  View->BackBtn->BindClick([this] { Leave(); });
  MapView& map = *View->MiniMap;
  DTSMapUI::MarkZone(map, View->CurrentArea, View->TargetArea);
  DTSMapUI::MarkMates(map, View->FightSigns);
  GameDelegateMgr::RegDTSRelive(*this, [this] { DTSReliveCallBack(); });
  Look(watched);
  UpAliveInfo();
}

void DTSWatchFightUI::DTSReliveCallBack() {
  if (FightBaseUI::BInstance) FightBaseUI::BInstance->Object().SetActive(true);
  Close();
}

void DTSWatchFightUI::CreateUserItem() {
  // A copy, since the own seat is erased from it and the shared team has to stay complete.
  RoomInfo::Seats mates = GameCache::RoomInfo->MyDtsTeamGroup;
  std::erase(mates, GameCache::RoomInfo->GetSelfInfo());
  DTSPlayInfoItem::ShowAll(View->UserInfo_UserItem, mates);
  for (const Ref<DTSPlayInfoItem>& row : View->UserInfo_UserItem)
    row->Button->BindClick([this, row] {
      // Tested at the click: the mate may have died since the list was filled.
      if (row->UserInfo()->HpDieState == DieState::死亡) return Msg::ShowMsgErr("队友已阵亡！");
      Look(row->UserInfo());
      View->UserInfo_List->Hide();
    });
}

void DTSWatchFightUI::Look(const RoomInfo::Seat& mate) {
  if (!mate) return;
  watched = mate;
  View->UserInfo_LookName->Set(Plain(mate->name));
  if (mate->pcm) UITool::CameraFollowByLookPlayer(mate->pcm->Object());
}

void DTSWatchFightUI::OnFrame() {
  constexpr float Around = 80;  // metres
  if (watched->pcm) View->MiniMap->Look(watched->pcm->Position(), Around);
  if (Time::Frame() % 15 == 0) UpdateBlood();
}

void DTSWatchFightUI::UpAliveInfo() {
  View->SurplusNum->Set(std::to_string(GameCache::RoomInfo->AlivePlayerCount()));
  if (watched->PlayerInfo) View->KillNum->Set(std::to_string(watched->PlayerInfo->PKill));
}

void DTSWatchFightUI::UpdateBlood() {
  UpAliveInfo();
  if (watched->PlayerInfo) {
    const HpUtil& hp = *watched->PlayerInfo->Hp;
    View->BloodValue_Field->SetFill(hp.GetProportion());
    // Rounded up, so that a fighter with 0.3 left shows 1 and not 0.
    View->BloodValue_Text->Set(Format("{}/{}", Truncate(std::ceil(hp.Cur())), Truncate(hp.Max)));
  }
  // Only death moves the view on; a mate who is down is still watched.
  if (watched->HpDieState != DieState::死亡) return;
  if (const RoomInfo::Seat next = FindFighter())
    Look(next);
  else if (std::exchange(isOnce, false))
    Leave();
}

void DTSWatchFightUI::Leave() {
  // A second press, or the automatic exit, does nothing while a settlement is under way.
  if (std::exchange(isLeaving, true)) return;
  GameCache::LeaveFightServer();
  // The window may be gone when this runs, hence the test. Clearing the flag lets the player try
  // to leave again, while the question offers to go without a settlement.
  DaTaoShaModeManager::Settle(true, [window = Ref<DTSWatchFightUI>(this)] {
    if (window) window->isLeaving = false;
    TishiSelectUI::Show("没有收到结算，要直接离开吗？", [] { GameCache::LeaveFight(); });
  });
}
