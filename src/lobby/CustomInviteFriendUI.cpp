/*
 * Lists friends, guild members or people on the square and invites them. The tab chooses the
 * source, Ask fetches it, and SetFriendArray replaces the people and has the rows filled again.
 * SelectIdx points into FriendArray, so the two change together. Invite stops at the first reason
 * that Refusal gives; a good reply leads to InviteCallBack, which notes the person in invitedlist,
 * and rows and buttons follow from that. The match type None stands for the square and changes
 * both where the list comes from and how the call is sent.
 */
#include "lobby/CustomInviteFriendUI.h"

#include "data/ArtResource.h"
#include "data/CampState.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "data/TeamInfo.h"
#include "engine/ui/widgets.h"
#include "lobby/city/SquareFriends.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "social/InviteTool.h"
#include "ui/EmptyList.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/Tabs.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<CustomInviteFriendItem> row;
const RegisterComponent<CustomInviteFriendMono> view;
const Screens::Is screen("CustomInviteFriendUI",
                         [](int kind) { CustomInviteFriendUI::Show(static_cast<RoomMatchType>(kind)); });

constexpr int Fights = 1, Strolls = 2;  // what somebody does now
constexpr const char* NoFriend = "您与对方已经不是好友关系，不可邀请！";

}  // namespace

void CustomInviteFriendUI::Show(RoomMatchType kind) {
  Open("custominvitefriendlist", [kind](CustomInviteFriendUI& window) { window.roomMatchType = kind; }, {.once = true});
}

void CustomInviteFriendUI::OnStarted() {
  const bool onSquare = roomMatchType == RoomMatchType::None;
  for (const Ref<UIWrapper>& close : {View->CloseBtn, View->CancleBtn, View->Back})
    close->BindClick([this] { Close(); });
  View->Empty->Hide();
  View->mCall->SetShow(roomMatchType == RoomMatchType::自定义 || roomMatchType == RoomMatchType::大乱斗);
  View->mCall->BindClick(InviteTool::SendInviteToChat);
  View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) { Fill(*node, index); });
  // ShowInviteBtn hides this button while the list is empty, so the index is valid when it is
  // clicked.
  View->InviteBtn->BindClick([this] { Invite(FriendArray[static_cast<size_t>(SelectIdx)]); });
  View->InviteBtnNo->SetButtonEnable(false);
  // Who was asked comes.
  GameDelegateMgr::RegRoomChange(*this, [this](const Json&) { View->Content->Refresh(); });
  GameDelegateMgr::RegTeamInfoChange(*this, [this] { View->Content->Refresh(); });
  // The square has only one list, so it needs no tabs; elsewhere they wait until the guild
  // function is open.
  View->mTabs->Object().SetActive(!onSquare && FunctionOpenData::IsEnoughToOpenFun(FunctionType::战队));
  // The callback is what fetches a list, so this is needed even when the tabs are hidden. Tab 1 is
  // the guild, any other the friends.
  View->mTabs->Open([this](int tab) { tab == 1 ? GetCorpsInfo() : GetFriendInfo(); });
}

void CustomInviteFriendUI::GetFriendInfo() {
  ofGuild = false;
  Ask([onSquare = roomMatchType == RoomMatchType::None](OnReply done) {
    onSquare ? FightLinkUtil::Send("GetUsers", Json::Of({}), done) : ServerAPI::FriendOPGetOnLineFriendList(done);
  });
}

void CustomInviteFriendUI::GetCorpsInfo() {
  // Refusal reads this: guild members needn't be friends to be invited.
  ofGuild = true;
  Ask([](OnReply done) { ServerAPI::GuildOpOnLineInvite(done); });
}

void CustomInviteFriendUI::Ask(const std::function<void(OnReply)>& ask) {
  View->Empty->Object().GetOrAdd<EmptyList>()->Ask(ask, [this](const Json& reply) { SetFriendArray(reply); });
}

void CustomInviteFriendUI::SetFriendArray(const Json& reply) {
  FriendArray.clear();
  // The sources name their list differently; "invitelist" goes first if both are there.
  const Json& list = reply.Has("invitelist") ? reply["invitelist"] : reply["list"];
  for (const Json& entry : list.Items()) {
    RoleFriend person = RoleFriend::FromJson(entry);
    person.Status = entry["fs"].Int();
    person.camp = entry["camp"].Int();
    // The player himself is left out, and so isn't in the count below either.
    if (person.FriendID != Role::OwnId()) FriendArray.push_back(std::move(person));
  }
  View->FriendCount->Set(Format("在线人数：<color=#EAE28AFF>{}</color>", FriendArray.size()));
  View->Empty->SetShow(FriendArray.empty());
  View->Content->ScrollTo(0);
  // Reset before the rows are filled: an old choice of 7 would lie outside a new list of three.
  SelectIdx = 0;
  View->Content->Init(static_cast<int>(FriendArray.size()));
  ShowInviteBtn();
}

void CustomInviteFriendUI::SelectItem(int index) {
  SelectIdx = index;
  View->Content->Refresh();
  ShowInviteBtn();
}

void CustomInviteFriendUI::ShowInviteBtn() {
  const bool canAsk =
      !FriendArray.empty() && !invitedlist.contains(FriendArray[static_cast<size_t>(SelectIdx)].FriendID);
  View->InviteBtn->SetShow(canAsk);
  View->InviteBtnNo->SetShow(!canAsk);
}

void CustomInviteFriendUI::Fill(SceneObject& node, int index) {
  const RoleFriend& person = FriendArray[static_cast<size_t>(index)];
  CustomInviteFriendItem& item = *node.Get<CustomInviteFriendItem>();
  const bool isInvited = invitedlist.contains(person.FriendID);
  item.PlayerRow::Show(person);
  item.Select(index == SelectIdx);
  const Item* const weapon = Item::GetItemByID(person.WeaponId);
  item.WeaponImg->SetSprite(weapon ? UIService::GetUISprite(ArtUrl(weapon->Icon)) : nullptr);
  item.WeaponImg->Object().SetActive(weapon != nullptr);
  item.StateText->Set(GetUserState(person));
  item.inviteBtn->SetShow(!isInvited);
  item.hasInvite->SetShow(isInvited);
  item.UIItem().BindClick([this, index] { SelectItem(index); });
  // Holds a copy of the person, because FriendArray may be replaced while the row still has this
  // handler. Selecting first makes the big button follow the row.
  item.inviteBtn->BindClick([this, person, index] {
    SelectItem(index);
    Invite(person);
  });
}

std::string CustomInviteFriendUI::GetUserState(const RoleFriend& person) const {
  // Being in the player's team counts as being in the room only for these two kinds; the room
  // itself is asked for all.
  const bool teams = roomMatchType == RoomMatchType::战阶赛 || roomMatchType == RoomMatchType::大逃杀;
  if (GameCache::RoomInfo->GetRoomUser(person.FriendID, RoomInfo::InLobby) ||
      (teams && GameCache::TeamInfos->Find(person.FriendID)))
    return "处于当前房间中";
  // Whatever is neither 1 nor 2 is shown as idle in the main city.
  return person.Status == Fights ? "竞技场战斗中" : person.Status == Strolls ? "也在广场上" : "主城空闲中";
}

// The checks run in order and the first that fails gives the message; an empty text means that the
// person may be invited.
std::string CustomInviteFriendUI::Refusal(const RoleFriend& person) const {
  const auto isOpenTo = [&person](FunctionType function) {
    const FunctionOpenData* const row = GameCache::functionOpenDataList.Find(static_cast<int>(function));
    // A function without a row counts as open to everybody.
    return !row || row->IsEnoughToOpen(person.baseinfo.level);
  };
  // Those whom the battle isn't open to yet have no camp, and may meet anybody.
  const CampState camp = CampState::Now();
  if (roomMatchType != RoomMatchType::None && camp.phase == CampState::Fighting && camp.HasFunction() &&
      isOpenTo(FunctionType::阵营战活动)) {
    // Asked before the comparison, since 0 would otherwise be reported as a different camp.
    if (person.camp == 0) return "您的好友还未加入阵营，不可邀请！";
    if (person.camp != camp.camp) return "您的好友跟您是不同阵营，不可邀请！";
  }
  if (roomMatchType == RoomMatchType::战阶赛 && !isOpenTo(FunctionType::战阶))
    return "对方当前等级不足，尚未开启战阶赛功能！";
  if (!ofGuild && !GameCache::GameUserInfo->FindFriend(person.FriendID)) return NoFriend;
  if (GameCache::TeamInfos->Find(person.FriendID) ||
      GameCache::RoomInfo->GetRoomUser(person.FriendID, RoomInfo::InLobby))
    return "该好友与您处于同一房间！";
  return person.Status == Fights ? "该好友在竞技场战斗中！" : "";
}

void CustomInviteFriendUI::Invite(const RoleFriend& person) {
  if (const std::string why = Refusal(person); !why.empty()) {
    Msg::ShowMsgErr(why);
    // Refusal gives this text only outside the guild's list, so fetching the friends renews the
    // list that is on show.
    if (why == NoFriend) GetFriendInfo();  // the list is an old one
    return;
  }
  // The reply comes later, when the list may be another one, so the person is copied.
  const OnReply told{*this, [this, person](const Reply& reply) {
                       if (reply) InviteCallBack(person);
                     }};
  if (roomMatchType != RoomMatchType::None) return ServerAPI::TeamOPInvite(person.FriendID, told);
  // Without a SquareFriends instance nothing is sent and no message appears.
  if (SquareFriends::Instance) SquareFriends::Instance->Call(person.FriendID, told);
}

void CustomInviteFriendUI::InviteCallBack(const RoleFriend& person) {
  // Kept by ID and not by row, so it still holds after a change of tab or a new list.
  invitedlist.insert(person.FriendID);
  Msg::ShowMsgSucc("邀请成功！");
  View->Content->Refresh();
  ShowInviteBtn();
}
