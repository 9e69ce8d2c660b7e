/*
 * Runs the team window from gathering to the found match. Requests go out from the buttons, while
 * pushes about the room arrive in Follow, which leaves, redraws, or opens and closes the search
 * window by the room's state. Change draws from GameCache::RoomInfo and also refreshes `ruinfo`,
 * the player's own seat, on which DoStart relies. When the match is found, Follow opens the
 * matching room window, and this one closes as soon as that has arrived.
 */
#include "lobby/marry/FightTeamUI.h"

#include "core/ChatInfo.h"
#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "lobby/CustomInviteFriendUI.h"
#include "lobby/RoomName.h"
#include "lobby/RoomScreens.h"
#include "lobby/marry/FightMarryUI.h"
#include "lobby/marry/FightModeSelUI.h"
#include "lobby/marry/OprMarry.h"
#include "net/FightLinkUtil.h"
#include "ui/AudioManager.h"
#include "ui/CharacterModel.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

namespace {

const RegisterComponent<FightTeamUIMono> view;
const Screens::Is screen("FightTeamUI", FightTeamUI::Show);

constexpr struct {
  int style;
  const char* name;
} ModeNames[] = {
    {1, "普通竞技模式"}, {2, "随机模式"}, {3, "乱斗模式(限时击败)"}, {4, "乱斗模式(目标击败)"}, {1102, "塔防模式"}};

}  // namespace

void FightTeamUI::Show(int rantp) {
  // OnStarted and RefreshModeType read `rantp`, so the style is put into the window here.
  Open("fightteamui", [rantp](FightTeamUI& window) { window.rantp = rantp; });
}

void FightTeamUI::Join(int grid) {
  OprMarry::Send(OprMarry_Tpye::加入队伍, Json::Of({{"grid", grid}}), [](const Reply& reply) {
    // The guest doesn't know the style beforehand; it comes with the reply, and a refusal opens
    // nothing.
    if (reply) Show(reply["mtp"].Int());
  });
}

void FightTeamUI::OnStarted() {
  ShowMode(rantp);
  View->Start->BindClick([this] { DoStart(); });
  View->InviteBtn->BindClick([this] {
    FightLinkUtil::Send("InviteFriend", Json::Of({}), {*this, [](const Reply& reply) {
                                                         if (reply) CustomInviteFriendUI::Show(RoomMatchType::匹配赛);
                                                       }});
  });
  View->BackBtn->BindClick([this] {
    OprMarry::Send(OprMarry_Tpye::离开队伍, Json::Of({}), {*this, [this](const Reply& reply) {
                                                             if (reply) Leave();
                                                           }});
  });
  View->ChatBtn->BindClick([] { Screens::OpenChat(ChatType::世界频道); });
  Change();
  OnInputRoomName();
  GameDelegateMgr::RegRoomChange(*this, [this](const Json&) { Follow(); });
}

void FightTeamUI::Leave() {
  Close();
  // There may be no such window, for instance when the player came in through Join.
  if (FightModeSelUI::Instance) FightModeSelUI::Instance->WindowShow();
}

// What is shown

void FightTeamUI::Change() {
  const RoomInfo& room = *GameCache::RoomInfo;
  // A redraw during typing would otherwise wipe out what the owner has entered so far.
  if (!View->InputRoomName->Focused()) View->InputRoomName->Set(room.name);
  View->InputRoomName_ID->Set(std::to_string(room.grid));
  ruinfo = room.GetRoomUser(Role::OwnId(), RoomInfo::InLobby);
  RefreshModeType();
  RefreshReadyState();
  const bool isOwner = room.IsRoomOwner();
  View->InputRoomName->editable = isOwner;
  // Protects the lines below, which read `ruinfo` for everybody but the owner. An owner without a
  // seat may pass, since `isOwner` is tested first there.
  if (!isOwner && !ruinfo) return;
  View->PenImg->SetShow(isOwner);
  View->StartBtn->SetShow(isOwner);
  View->ReadyBtn->SetShow(!isOwner && !ruinfo->Ready);
  View->CancleBtn->SetShow(!isOwner && ruinfo->Ready);
}

void FightTeamUI::ShowMode(int style) {
  // A style that isn't in the table leaves the text as it was.
  for (const auto& mode : ModeNames)
    if (mode.style == style) View->Mode_TypeCn->Set(mode.name);
}

void FightTeamUI::RefreshModeType() {
  ShowMode(static_cast<int>(GameCache::RoomInfo->MFightStyle()));
  View->Item7->SetShow(!FightRules::Of(static_cast<FightStyle>(rantp)).brawl);
}

void FightTeamUI::RefreshReadyState() {
  const auto place = [this](int seat) { return (*Window())[Format("Team/Content/Item{}", seat)]; };
  // Places carry odd numbers. All four go back to empty first, so that a member who left or moved
  // doesn't remain in his old place.
  for (const int seat : {1, 3, 5, 7}) {
    (*place(seat))["Info"]->Hide();
    (*place(seat))["Wenhao"]->Show();
  }
  for (const RoomInfo::Seat& member : GameCache::RoomInfo->RoomUserList) {
    const Ref<UIWrapper> item = place(member->Loc());
    // A seat number without a place in the window is passed over.
    if (!item) continue;
    UIWrapper& info = *(*item)["Info"];
    info.Show();
    (*item)["Wenhao"]->Hide();
    info["Name"]->SetText(Plain(member->name));
    const UserEquipeds& worn = member->UserEquips;
    Debuger::Log("---TeamUI: sex:{}tire:{}cloth:{}characterColor:{}eyeColor:{}Loc:{}", member->sex, worn.TireID,
                 worn.ClothID, member->characterColor, member->eyeColor, member->Loc());
    // Hidden until DrawHead has drawn the new head a frame later, so the former member's face
    // doesn't show in between.
    info["Icon"]->Hide();
    Run(DrawHead(info["Icon"], member));
    info["Own"]->SetShow(member->isOwner);
    // The owner counts as ready whatever his flag says, so "Wait" appears only for others who
    // aren't.
    info["Ready"]->SetShow(member->isOwner || member->Ready);
    info["Wait"]->SetShow(!member->isOwner && !member->Ready);
    info["Icon"]->BindClick([gid = member->gid] { Screens::Open("PersonUI", gid); });
  }
}

// Both arguments are taken by value: the routine goes on after its caller has returned, and the
// shared pointer keeps the member alive even if the room's list changes meanwhile.
Routine FightTeamUI::DrawHead(Ref<UIWrapper> icon, std::shared_ptr<RoomUserInfo> member) {
  co_await NextFrame();
  UITool::DrawHead(icon, CharacterLook::Of(*member));
  icon->Show();
}

// Ready, and start

void FightTeamUI::DoStart() {
  if (GameCache::RoomInfo->IsRoomOwner()) return RoomOwnerStart();
  AudioManager::PlayAudio(AudioName::点击);
  if (!ruinfo) return;
  // One button does both: it sends 1 to withdraw when the player is ready, and 0 to become ready
  // when he isn't.
  OprMarry::Send(OprMarry_Tpye::准备取消准备, Json::Of({{"tp", ruinfo->Ready ? 1 : 0}}),
                 {*this, [this](const Reply& reply) {
                    if (reply) Change();
                  }});
}

void FightTeamUI::RoomOwnerStart() {
  constexpr double Pause = 2;
  // An empty text means that nothing stands in the way; otherwise it is the reason to show.
  if (const std::string why = GameCache::RoomInfo->IsMarryCanStart(); !why.empty()) return Msg::ShowMsgErr(why);
  // After a start at 10.0 a click at 11.5 is dropped and one at 12.0 goes through. Dropped clicks
  // don't set the time, so they don't lengthen the pause.
  if (Time::Now() - lastDoStartTime < Pause) return Debuger::Log("已经点开始");
  lastDoStartTime = Time::Now();
  OprMarry::Send(OprMarry_Tpye::开始匹配, Json::Of({}), [](const Reply& reply) {
    if (reply) OprMarry::LogState();
  });
}

void FightTeamUI::Follow() {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.MRoomMatchType != RoomMatchType::匹配赛 || !room.GetRoomUser(Role::OwnId(), RoomInfo::InLobby))
    return Leave();
  // The old value is kept to notice the change into matching: further pushes during the search
  // don't call Show again.
  const bool wasMatching = std::exchange(isMatching, room.state == RoomStatus::匹配);
  if (isMatching && !wasMatching) FightMarryUI::Show();
  const auto stop = [] {
    if (FightMarryUI::Instance) FightMarryUI::Instance->Close();
  };
  if (room.state != RoomStatus::匹配成功进入房间) {
    if (!isMatching) stop();
    return Change();
  }
  // Runs when the room window is there, so the team stays visible while it loads. It goes through
  // Instance because this window may be gone by then.
  const auto arrived = [stop] {
    stop();
    if (Instance) Instance->Close();
  };
  room.IsDaLuanDouMode() ? FightLDMarryRoomUI::Show(arrived) : FightMarryRoomUI::Show(arrived);
}

// Its name

void FightTeamUI::OnInputRoomName() {
  View->InputRoomName_ID->Set(std::to_string(GameCache::RoomInfo->grid));
  View->InputRoomName->ended.Add(*this, [this](const std::string& text) { Rename(text); });
}

void FightTeamUI::Rename(const std::string& text) {
  constexpr size_t Longest = 20;  // letters
  if (text.empty()) return Msg::ShowMsgErr("名字不能为空！！");
  const std::string name(Trim(text));
  // Counted in code points, not bytes, so that a Chinese character counts as one: 20 pass, 21 are
  // refused.
  const size_t length = ToCodepoints(name).size();
  Debuger::Log("len:{}", length);
  if (length <= Longest) return FightLinkUtil::Send("ModifyGameRoom", Json::Of({{"tp", 1}, {"name", name}}), {});
  RoomName::TellTooLong();
  // Puts the room's present name back in place of the refused one.
  View->InputRoomName->Set(GameCache::RoomInfo->name);
}
