/*
 * Runs the window of the team's lobby. OnStarted binds the controls and then draws once from
 * GameCache::TeamInfos; after that, news of the team goes through TeamInfoChangeCallBack, which
 * redraws mode, name, seats and figures. Changes of mode, name or password are only sent to the
 * server, and show here when the news comes back. Leaving takes the same road: the request goes
 * out, and a team id of 0 then leads to the main scene.
 */
#include "lobby/team/MatchRoomUI.h"

#include "core/MapAction.h"
#include "data/ArtResource.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/TeamInfo.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/hud/FightJoy.h"
#include "lobby/ModelSelect.h"
#include "lobby/ZhuchengController2D.h"
#include "lobby/walk/MatchRoomPlayerManager.h"
#include "lobby/walk/StickWalker.h"
#include "net/ServerAPI.h"
#include "social/chat/ChatList.h"
#include "ui/AudioManager.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/Tabs.h"
#include "ui/TipUI.h"
#include "ui/UIService.h"
#include "ui/UITool.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<MatchRoomUIPlayerMono> row;
const RegisterComponent<MatchRoomUIMono> view;
const Screens::Is screen("MatchRoomUI", [](int) { MatchRoomUI::Show(); });

constexpr auto Royale = static_cast<int>(FightStyle::大逃杀);

void Invite() {
  const bool royale = GameCache::TeamInfos->teammode == Royale;
  Screens::Open("CustomInviteFriendUI", static_cast<int>(royale ? RoomMatchType::大逃杀 : RoomMatchType::匹配赛));
}

}  // namespace

void MatchRoomUI::Show(std::function<void()> opencallback) {
  Open("matchroomui",
       [opencallback = std::move(opencallback)](MatchRoomUI& window) {
         // A window that is set up already calls back at once. One still being loaded keeps the
         // callback for the end of OnStarted, so the caller can count on a filled window.
         if (window.isInited && opencallback)
           opencallback();
         else if (opencallback)
           window.opencallback = opencallback;
       },
       {.once = true});
}

void MatchRoomUI::OnStarted() {
  View->mBackBtn->BindClick(
      [this] {
        AudioManager::PlayAudio(AudioName::返回);
        Leave();
      },
      false);
  View->mBagBtn->BindClick([] { Screens::Open("BagUI3"); });
  View->mChatBtn->BindClick([] { Screens::OpenChat(ChatType::匹配队伍); });
  View->mListBtn->BindClick([] { Screens::Open("MatchGameList"); });
  View->mInvitBtn->BindClick(Invite);
  // Both conditions must hold. This is set before the seats are first drawn, because ShowFree
  // reads the button's visibility to decide whether a free seat invites.
  View->mInvitBtn->SetShow(PrefsService::GetGuiderFuncOpen(FunctionType::好友) &&
                           FunctionOpenData::IsEnoughToOpenFun(FunctionType::好友));
  View->mModeBtn->BindClick([this] { OnClickModeBtn(); });
  View->mChat->Begin(ChatType::匹配队伍);
  BindEdit();
  // Without a player manager in the scene the stick's movement is dropped.
  StickWalker::Bind(*this, *View->UILeftJoy1, *View->UILeftJoy2, [](Vec2 stick) {
    if (MatchRoomPlayerManager::Instance) MatchRoomPlayerManager::Instance->Move(stick);
  });
  GetJHItems();

  constexpr float Aside = 250, SlideSeconds = 0.5f;
  // True moves the panel to x 250 within half a second and offers the button that brings it back;
  // false does the reverse.
  const auto slide = [this](bool out) {
    View->mInBtn->SetShow(out);
    View->mOutBtn->SetShow(!out);
    Tween::MoveLocalX(View->mRightParent, out ? Aside : 0, SlideSeconds);
  };
  View->mInBtn->BindClick([slide] { slide(false); });
  View->mOutBtn->BindClick([slide] { slide(true); });
  // Puts panel and buttons into a matching state before the first click.
  slide(false);

  // The callback reads the current list each time. With three members and five places, rows 0 to 2
  // show members and 3 and 4 are free.
  View->mPlayerContent->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    const std::vector<TeamItemData>& members = GameCache::TeamInfos->UserList;
    const auto place = static_cast<size_t>(index);
    place < members.size() ? ShowMember(*node, members[place]) : ShowFree(*node);
  });
  room.Bind({.go = View->GameStartBtn,
             .start = View->mGoImg,
             .ready = View->ReadyImg,
             .cancel = View->CancleImg,
             .matching = View->MarryingImg,
             .clock = View->MarryTime,
             .time = View->MarryTime_time,
             .stop = View->MarryTime_close,
             .locked = {View->mInvitBtn, View->mModeBtn, View->mBagBtn, View->mListBtn, View->GameStartBtn},
             .hidden = {View->mBackBtn},
             .notReady = "有队员还没准备好，请所有人都准备好后再开始匹配"});
  GameDelegateMgr::RegTeamInfoChange(*this, [this] { TeamInfoChangeCallBack(); });
  // The first drawing needs the row callback and the bindings above, so it comes after them.
  TeamInfoChangeCallBack();
  InitChatMyInfo();
  // From here on Show calls back by itself; a callback stored before this runs on the next line.
  isInited = true;
  if (opencallback) opencallback();
  UITool::CheckRenewTishi();
  UITool::CheckTrinketLevelUp();
}

void MatchRoomUI::InitChatMyInfo() {
  // The others are announced first and the player last. His name comes from his own data, so his
  // line appears even if the team's list doesn't hold him.
  for (const TeamItemData& member : GameCache::TeamInfos->UserList)
    if (member.Gid != Role::OwnId()) View->mChat->Tell(member.baseinfo.name + "加入了战场");
  View->mChat->Tell(GameCache::GameUserInfo->roleInfo->name + "加入了战场");
}

void MatchRoomUI::SetLeftJoyCanMove(bool isCan) {
  // True needs no work. False lets go of the active sticks as if the finger had been lifted, so
  // that he doesn't keep walking.
  if (isCan) return;
  for (const Ref<SceneObject>& stick : {View->UILeftJoy1, View->UILeftJoy2})
    if (stick->Active()) stick->GetBelow<FightLeftJoy>()->OnPointerUp();
}

void MatchRoomUI::OnDestroyed() {
  // A copy again, so the map may change while the figures are destroyed.
  for (const auto& [role, avatar] : std::map(MatchRoomPlayer::RoomPlayerDic))
    if (avatar) avatar->Object().Destroy();
  UISingletonMono::OnDestroyed();
}

void MatchRoomUI::TeamInfoChangeCallBack() {
  const TeamInfo& team = *GameCache::TeamInfos;
  if (team.Tid == 0) {
    // One way out, however many news of it come.
    if (MapAction::gGammeScenesStat != GammeScenesStat::匹配) return;
    // Only somebody who didn't ask to leave is told that he was removed.
    if (!leaves) ZhuchengController2D::Why = "您被请出了队伍";
    return MapAction::EnterMain(LoadingType::退出战斗);
  }
  ShowMode();
  View->mRoomNameText->Set(Plain(team.teamname));
  UIService::GetNumberSpriteName(team.Tid, View->mRoomNumberText, {}, {}, {}, false, Colour::Bytes(104, 148, 223));
  View->mPassWordImage->SetShow(!team.isPw.empty());
  // Normally there is a row for each place, but a list longer than that still shows everybody:
  // five places and six members give six rows.
  View->mPlayerContent->Init(std::max(team.Places(), static_cast<int>(team.UserList.size())));
  RefreshPlayerModel();
  // Comes last, as it may ask to leave the team just drawn.
  CheckIsOutToMain();
}

void MatchRoomUI::ShowMember(SceneObject& node, const TeamItemData& member) {
  const MatchRoomUIPlayerMono& item = *node.Get<MatchRoomUIPlayerMono>();
  // A row can change between free and taken, so this shows or hides the parts that ShowFree sets
  // the other way.
  item.mFree->Hide();
  item.mHead->Show();
  UITool::DrawHead(item.mHead, CharacterLook::Of(member.baseinfo, member));
  item.mPlayerNameText->Set(Plain(member.baseinfo.name));
  item.mOwner->SetShow(member.Gid == GameCache::TeamInfos->Toid);
  item.mReadyImage->SetShow(member.Ready);
  const Item* const weapon = Item::GetItemByID(member.WeaponId);
  // An unknown weapon hides the frame, and the picture is then left as it was. Battle royale hides
  // the frame even for a known one.
  item.mWeaponBg->SetShow(weapon && GameCache::TeamInfos->teammode != Royale);
  if (weapon) item.mWeaponImage->SetSprite(UIService::GetUISprite(ArtUrl(weapon->Icon)));
  // The id is copied, since the member belongs to a list that may change before the click.
  node.GetOrAdd<UIWrapper>()->BindClick([role = member.Gid] { Screens::Open("PersonUI", role); });
}

void MatchRoomUI::ShowFree(SceneObject& node) {
  const MatchRoomUIPlayerMono& item = *node.Get<MatchRoomUIPlayerMono>();
  for (const Ref<UIWrapper>& part : {item.mHead, item.mOwner, item.mReadyImage, item.mWeaponBg}) part->Hide();
  item.mPlayerNameText->Set("");
  // Whether the seat invites is settled when it is drawn, so text and click agree.
  const bool invites = View->mInvitBtn->IsShow();
  item.mFree->SetText(invites ? "？ 邀请好友" : "？");
  item.mFree->Show();
  node.GetOrAdd<UIWrapper>()->BindClick([invites] {
    if (invites) Invite();
  });
}

// The day's modes have changed: the lobby tells of them, and then the player chooses anew.
void MatchRoomUI::CheckIsOutToMain() {
  // He stays if the team's State isn't 0, if there are no earlier modes to compare with, or if
  // they are the same as today's.
  if (GameCache::TeamInfos->State != 0 || GameCache::olddaymodel.empty() ||
      GameCache::olddaymodel == GameCache::daymodel)
    return;
  Leave();
}

// The way back follows from the news that the team is gone.
void MatchRoomUI::Leave() {
  // A second call while the request is under way does nothing, so only one is sent.
  if (std::exchange(leaves, true)) return;
  ServerAPI::TeamOPLeaveTeam(GameCache::TeamInfos->Tid,
                             {*this, [this](const Reply& reply) {
                                // A refused request clears the flag, and he can try again.
                                leaves = static_cast<bool>(reply);
                                if (leaves)  // the next team hasn't heard what was said in this one
                                  std::erase_if(GameCache::GameUserInfo->roleChat, [](const ChatInfo& line) {
                                    return line.type == static_cast<int>(ChatType::匹配队伍);
                                  });
                              }});
}

// What the team plays

void MatchRoomUI::ShowMode() {
  const BattlePatternData mode = BattlePatternData::Of(GameCache::TeamInfos->teammode);
  // In battle royale the button is hidden, so the mode can't be changed from here.
  View->mModeBtn->SetShow(mode.ID != Royale);
  View->mModeName->Set(mode.TodaysName());
  View->mModeImage->SetSprite(UIService::GetUISprite(mode.TodaysIcon()));
}

void MatchRoomUI::OnClickModeBtn() {
  const TeamInfo& team = *GameCache::TeamInfos;
  if (!team.IsRoomOwner()) return TipUI::Show("您不是房主");
  // The random mode is offered first in any case; the others only if their data is known.
  std::vector<FightStyle> offered{FightStyle::随机模式};
  for (const int mode : GameCache::RoomMode)
    if (GameCache::BattlePatternDatas.Contains(mode)) offered.push_back(static_cast<FightStyle>(mode));
  ModelSelect::Show(*View->mModeBtn, offered, static_cast<FightStyle>(team.teammode), [](FightStyle chosen) {
    ServerAPI::TeamOPEditeTeamInfo(static_cast<int>(chosen), "", "");
    return true;
  });
}

// Name and password

void MatchRoomUI::BindEdit() {
  View->mChangeRoomInfo->Hide();
  View->mEditeBtn->BindClick([this] { OpenEdit(); });
  View->mCancleBtn->BindClick([this] { View->mChangeRoomInfo->Hide(); });
  View->mSureBtn->BindClick([this] { SendEdit(); });
  View->mIsPw->changed.Add(*this, [this](bool on) { ShowPassword(on); });
}

void MatchRoomUI::OpenEdit() {
  const TeamInfo& team = *GameCache::TeamInfos;
  View->mNameInput->Set(team.teamname);
  View->mIsPw->Set(!team.isPw.empty());
  // Fills the password field directly, without relying on the switch to report a change.
  ShowPassword(!team.isPw.empty());
  View->mChangeRoomInfo->Show();
}

void MatchRoomUI::ShowPassword(bool on) {
  // Switching off empties the field, so SendEdit sends no password. Switching on again brings back
  // the team's present one, not what was typed before.
  View->mPWInput->Set(on ? GameCache::TeamInfos->isPw : "");
  View->mPWInput->editable = on;
  View->mPWInput->Object().GetOrAdd<Group>()->SetAlpha(on ? 1 : 0.4f);
}

void MatchRoomUI::SendEdit() {
  // The present mode goes along unchanged with the new name and password. The panel closes without
  // waiting for a reply.
  ServerAPI::TeamOPEditeTeamInfo(GameCache::TeamInfos->teammode, View->mNameInput->text, View->mPWInput->text);
  View->mChangeRoomInfo->Hide();
}
