/*
 * Keeps one window for rooms of different kinds and draws it from GameCache::RoomInfo. Show opens
 * the window, or brings back the hidden one, since leaving hides it and does not destroy it. News
 * of the room reaches RoomChangeCallBack, which redraws through Change while the player still has
 * a seat and otherwise closes the screen. Two flags steer this: isLeft says that the screen is
 * closed although Instance exists, and leaves says that the player asked to go.
 */
#include "lobby/RoomInfoUI.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/render/texture.h"
#include "fight/hud/ScreenChatUI.h"
#include "lobby/CustomInviteFriendUI.h"
#include "lobby/MapListUI.h"
#include "lobby/OutTimeItems.h"
#include "modes/usermaps/DeviceIO.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/Msg.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<RoomInfoPlayerNumManagerItemMono> number;
const RegisterComponent<RoomInfoUIMono> view;

bool IsCreating = false;  // the window is on its way

using enum RoomInfoUIType;
// Kind() dereferences its search without a check, so each type handed to Show needs a row here.
// Fields left out keep the defaults of RoomScreen: 战队 names no invites and so gets None.
const RoomScreen Rows[] = {
    {.type = Normal, .invites = RoomMatchType::自定义, .anyMode = true},
    // For servers that let the owner choose how many play; nothing in the lobby leads there.
    {.type = Custom, .invites = RoomMatchType::自定义, .anyMode = true},
    {.type = 大乱斗,
     .invites = RoomMatchType::大乱斗,
     .modes = {FightStyle::限时击败, FightStyle::目标击败},
     .asksByName = true},
    {.type = 战队,
     .modes = {FightStyle::占地, FightStyle::道具战},
     .begins = RoomScreen::Begin::Match,
     .staysOnBack = true},
    {.type = UGC多人对战赛,
     .modes = {FightStyle::自制地图占地, FightStyle::自制地图多人关卡, FightStyle::自制地图单人关卡},
     .asksByName = true},
};

}  // namespace

// An ordinary room becomes another one when its owner chooses a player's map.
RoomInfoUIType RoomInfoUI::Type() {
  // The range test relies on the three styles of players' maps being neighbours in the enum.
  // rInfoType stays untouched, so a Normal room counts as UGC多人对战赛 while such a style is chosen
  // and as Normal again afterwards.
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  return style >= FightStyle::自制地图占地 && style <= FightStyle::自制地图单人关卡 ? UGC多人对战赛 : rInfoType;
}
const RoomScreen& RoomInfoUI::Kind() { return *std::ranges::find(Rows, Type(), &RoomScreen::type); }

void RoomInfoUI::Show(std::function<void()> LoadedCallBack, RoomInfoUIType type) {
  rInfoType = type;
  LiveForEver::Instance->NameAndTitles->SetActive(false);
  const auto tell = [type](RoomInfoUI& window) {
    if (type == 大乱斗) OutTimeItems::Tell(window, [&window] { window.Change(); });
  };
  if (Instance) {
    Instance->ShowAgain();
    tell(*Instance);
    if (LoadedCallBack) LoadedCallBack();
    return;
  }
  // While the window is loading, another call opens no second one. It has already replaced
  // rInfoType, but its callback is not kept.
  if (IsCreating) return;
  IsCreating = true;
  const auto arrived = [LoadedCallBack = std::move(LoadedCallBack)] {
    // Cleared before the callback, so that a Show from inside the callback is not turned away.
    IsCreating = false;
    if (LoadedCallBack) LoadedCallBack();
  };
  const auto setUp = [arrived, tell](RoomInfoUI& window) {
    arrived();
    tell(window);
  };
  Open("roominfo", setUp, {}, arrived);
}

void RoomInfoUI::ShowAgain() {
  // isLeft has to be false again before news arrives, because RoomChangeCallBack ignores it while
  // IsOpen() is false.
  isLeft = leaves = IsStart = false;
  Window()->SetShow(true);
  View->ChangeRoomPassword->Hide();
  View->Mask->Hide();
  ResetAddRebootTime();
  Change();
}

void RoomInfoUI::OnCreated() {
  UISingletonMono::OnCreated();
  View->RobotAddBtn->SetShow(GameCache::runModel == RunModel::内部测试);
  IsStart = false;
  InitPosAndRotation();
  CreatePlatform();
}

void RoomInfoUI::OnStarted() {
  GameDelegateMgr::RegRoomChange(*this, [this](const Json&) { RoomChangeCallBack(); });
  View->BackBtn->BindClick([this] { OnClickBack(); }, false);
  View->Mask->BindClick([this] {
    constexpr double LongestStart = 15;
    // A touch does nothing until the mask has been up for more than 15 seconds, then it frees the
    // screen if no fight came. Shown at 100, it stays at a touch at 110 and goes at one at 116.
    if (Time::Now() - maskShowTime > LongestStart) View->Mask->Hide();
  });
  BindStart();
  BindSettings();
  Change();
  isInited = true;
}

void RoomInfoUI::OnEnabled() {
  UISingletonMono::OnEnabled();
  ScreenChatUI::FlyOver();
  // The stage is a scene object of its own outside the window, so it must be switched and
  // destroyed along with it by hand.
  if (_platformObj) _platformObj->SetActive(true);
}

void RoomInfoUI::OnDisabled() {
  if (_platformObj) _platformObj->SetActive(false);
  UISingletonMono::OnDisabled();
}

void RoomInfoUI::OnDestroyed() {
  DestroyPlatform();
  UISingletonMono::OnDestroyed();
}

// What is shown

void RoomInfoUI::Change() {
  ModeTypeChange();
  RoomUserAddAndRemove();
  SetRoomname();
  SetOwnerChangeNum();
  SetStartReadyCancelBtn();
  ShowTools();
  MapTypeChange();
  ShowFreeStands(View->LuanDouChangeLocs);
  TimeCountDown();
}

void RoomInfoUI::RoomChangeCallBack() {
  if (!IsOpen()) return;
  // Without a seat of his own the player is out of the room. The message appears just when he did
  // not ask for it himself.
  if (GameCache::RoomInfo->GetSelfInfo()) return Change();
  const bool wasThrownOut = !leaves;
  LeaveLocally();
  if (wasThrownOut) Msg::ShowMsgErr("您被请出了房间");
}

void RoomInfoUI::ModeTypeChange() {
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  ChangeLayout();
  SetBgColor();
  const BattlePatternData* const row = GameCache::BattlePatternDatas.Find(static_cast<int>(style));
  // Without a table row the name comes from FightRules and the icon stays as it was.
  View->ModeTypeCnText->Set(IsUGC() && row ? row->Name : FightRules::NameOf(style));
  if (row) View->ModeTypeIcon->SetSprite(UIService::GetUISprite(row->TodaysIcon()));
}

void RoomInfoUI::MapTypeChange() {
  constexpr int AnyMap = -1;
  const int id = GameCache::RoomInfo->mapId;
  if (id == AnyMap) return View->MapTypeCnText->Set("全图随机");
  const RoomInfo& room = *GameCache::RoomInfo;
  const std::string& built = room.ugcMapName;
  // The new name is stored even when it is empty, which makes late pictures of earlier maps fail
  // the comparison below. If map A is followed by B before A's picture arrives, A no longer equals
  // builtMap and is dropped. An unchanged name fetches nothing again.
  const bool isSame = std::exchange(builtMap, built) == built;
  if (!built.empty()) {
    View->MapTypeCnText->Set(Plain(built));
    if (!isSame)
      DeviceIO::FetchPicture(*this, built, [this, built](std::shared_ptr<Texture> picture) {
        if (built == builtMap) View->MapTypeIcon->SetSprite(Sprite::Of(std::move(picture)));
      });
    return;
  }
  const GameMap* const map = GameCache::Map.Find(id);
  if (!map) return;
  View->MapTypeCnText->Set(map->Name);
  MapListUI::ShowPicture(*View->MapTypeIcon, *map);
}

void RoomInfoUI::SetRoomname() {
  const RoomInfo& room = *GameCache::RoomInfo;
  View->RoomName->Set(Plain(room.name));
  RefreshRoomId();
  View->ClockImg->SetShow(room.isPasswordRoom);
}

void RoomInfoUI::RefreshRoomId() {
  UIService::GetNumberSpriteName(GameCache::RoomInfo->roomNum, View->RoomNameID, {}, {}, {}, false,
                                 Colour::Bytes(104, 148, 223));
}

void RoomInfoUI::ShowMask() {
  if (!Instance) return;
  Instance->maskShowTime = Time::Now();
  Instance->View->Mask->Show();
}

// Leaving

void RoomInfoUI::OnClickBack() {
  AudioManager::PlayAudio(AudioName::返回);
  const auto leave = [] {
    if (!Instance) return;
    // Set before the request, because news of the empty seat may come before the reply and would
    // otherwise be taken for being thrown out.
    Instance->leaves = true;
    ServerAPI::LeaveGameRoom({*Instance, [](const Reply&) { LeaveRoom(); }});
  };
  if (!Kind().staysOnBack) return leave();
  constexpr int OverWindows = 200;
  TishiSelectUI::Choose(
      "请选择操作",
      [] {
        // Hides the screen without telling the server, and the room's data stays in the cache.
        if (Instance) Instance->LeaveRoomHideUI(true);
      },
      leave, "留队返回", "退出小队", OverWindows);
}

void RoomInfoUI::LeaveRoom() {
  if (Instance) Instance->LeaveLocally();
}

void RoomInfoUI::LeaveLocally() {
  if (CustomInviteFriendUI::Instance) CustomInviteFriendUI::Instance->Close();
  if (!IsOpen()) return;  // the reply and the news of it both lead here
  // OnClickBack has already played this sound when the player leaves by himself.
  if (!leaves) AudioManager::PlayAudio(AudioName::返回);
  LeaveRoomHideUI(false);
}

void RoomInfoUI::LeaveRoomHideUI(bool staysInRoom) {
  // From here on IsOpen() is false, so the second of reply and news stops in LeaveLocally.
  isLeft = true;
  ClosePanels();
  LiveForEver::Instance->NameAndTitles->SetActive(true);
  if (!staysInRoom) GameCache::RoomInfo->Clean();
  TimeCountDown();
  Window()->Hide();
}
