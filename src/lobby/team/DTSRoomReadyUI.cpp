/*
 * Keeps the window of a battle royale team in step with the shared GameCache::TeamInfos. Show sets
 * the type that OnStarted reads to lay out the buttons, and TeamRoom takes over the start button.
 * From then on news of the team runs Change, which opens or closes the matching window and redraws
 * the seats, or closes this window once the team is gone.
 */
#include "lobby/team/DTSRoomReadyUI.h"

#include "data/DTSRoomInfo.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "lobby/team/MarryUI.h"
#include "net/ServerAPI.h"
#include "ui/CharacterModel.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<DTSRoomUserItemMono> seatView;
static const RegisterComponent<DTSRoomReadyUIMono> view;

void DTSRoomUserItemMono::Show(const TeamItemData* member) {
  Info->SetShow(member != nullptr);
  Wenhao->SetShow(!member);
  if (!member) return;
  Info_Name->Set(Plain(member->baseinfo.name));
  Info_Own->SetShow(member->Gid == GameCache::TeamInfos->Toid);
  Info_Ready->SetShow(member->Ready);
  Info_Wait->SetShow(!member->Ready);
  // The portrait is drawn again only when info and equip together differ from the last ones; the
  // exchange stores the new text in the same step.
  if (const std::string worn = member->info + member->equip; std::exchange(drawn, worn) != worn)
    UITool::DrawHead(Info_Head, CharacterLook::Of(member->baseinfo, *member));
}

void DTSRoomReadyUI::Show(TeamMatchType type) {
  Open("dtsroomreadyui", [=](DTSRoomReadyUI& window) { window._type = type; }, {.once = true});
}

void DTSRoomReadyUI::OnStarted() {
  constexpr Vec2 Middle{0, 80};
  const bool isTeam = _type == TeamMatchType::More;
  View->InviteBtn->SetShow(isTeam);
  if (!isTeam) View->Start->Get<Rect>()->SetAnchoredPosition(Middle);
  room.Bind({.go = View->Start,
             .start = View->StartImg,
             .ready = View->ReadyImg,
             .cancel = View->CancleImg,
             .matching = View->MarryingImg,
             .locked = {View->BackBtn, View->InviteBtn},
             .several = isTeam});
  View->BackBtn->BindClick([this] { Leave(); });
  View->InviteBtn->BindClick([] {
    if (!GameCache::TeamInfos->IsRoomOwner()) return Msg::ShowMsgErr("你不是房主！");
    Screens::Open("CustomInviteFriendUI", static_cast<int>(RoomMatchType::大逃杀));
  });
  GameDelegateMgr::RegTeamInfoChange(*this, [this] { Change(); });
  GameDelegateMgr::RegDTSRoomInfoChange(*this, [this] { RefieshDTSRoomUserInfo(); });
  // Fills the seats from what the cache holds already, without waiting for the next news.
  Change();
}

void DTSRoomReadyUI::Change() {
  const std::vector<TeamItemData>& members = GameCache::TeamInfos->UserList;
  // This comes before the test for a lost team, so that the matching window can still be closed
  // when this one closes too.
  if (TeamRoom::IsMatching())
    MarryUI::Show();
  else if (MarryUI::Instance)
    MarryUI::Instance->Close();
  if (GameCache::TeamInfos->Tid < 1) return Close();  // removed from it
  // With two members and four seats, seats 2 and 3 get null and show as empty.
  for (size_t i = 0; i < View->DTSRoomItem.size(); ++i)
    View->DTSRoomItem[i]->Show(i < members.size() ? &members[i] : nullptr);
}

// He has his place in a fight: the match is found.
void DTSRoomReadyUI::RefieshDTSRoomUserInfo() {
  const auto change = static_cast<DTSRoomOprType>(GameCache::DTSRoomInfos->vTp);
  const bool isPlaced = change == DTSRoomOprType::加入大逃杀房间 || change == DTSRoomOprType::加入大逃杀队伍;
  if (isPlaced && !GameCache::RoomInfo->RoomUserList.empty() && MarryUI::Instance) MarryUI::Instance->Close();
}

void DTSRoomReadyUI::Leave() {
  constexpr int Present = 1;  // the servers know its number
  ServerAPI::TeamOPLeaveTeam(Present, {*this, [this](const Reply& reply) {
                                         // A failed request leaves the window open, so he can try
                                         // again.
                                         if (reply) Close();
                                       }});
}
