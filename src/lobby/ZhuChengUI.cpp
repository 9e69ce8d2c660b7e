#include "lobby/ZhuChengUI.h"

#include "core/AudioManager.h"
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "core/PrefsService.h"
#include "data/ArtResource.h"
#include "data/FunctionOpenData.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/device/device.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/flow/MapAction.h"
#include "fight/hud/ContinuityKillInfoUI.h"
#include "fight/hud/ScreenChatUI.h"
#include "lobby/FightGameList.h"
#include "lobby/GuildFightListUI.h"
#include "lobby/LobbyBar.h"
#include "lobby/RoomScreens.h"
#include "lobby/TouchRotate.h"
#include "lobby/ZhuchengPlayerManager2D.h"
#include "login/ZOBRSDKManager.h"
#include "net/ServerAPI.h"
#include "net/SocketLogic.h"
#include "social/SystemAnnouncementShow.h"
#include "startup/LiveForEver.h"
#include "startup/Loading.h"
#include "tutorial/NewGuiderUI.h"
#include "ui/BulletinBoardUI.h"
#include "ui/FunctionButton.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

namespace {
const RegisterComponent<ZhuChengUIMono> view;
const bool noticesWait =
    (BulletinBoardUI::isLobbyOpen = [] { return static_cast<bool>(ZhuChengUI::Instance); }) != nullptr;

const Screens::Is advert("VideoAD", [](int) { ZOBRSDKManager::Instance->ShowVideoAD(); });

}  // namespace

void ZhuChengUI::OnEnabled() {
  UISingletonMono::OnEnabled();
  AudioManager::ChangeMusic(AudioName::主界面);
  ScreenChatUI::FlyOver();
  if (MainCam) MainCam->SetEnabled(true);
}

void ZhuChengUI::OnDisabled() {
  MainCam = Camera::Main();
  if (MainCam) MainCam->SetEnabled(false);
  UISingletonMono::OnDisabled();
}

void ZhuChengUI::OnStarted() {
  LeaveOrBackToRoom(CheckLeaveRoomToGuide);
  ContinuityKillInfoUI::Forget();
  (*Window())["Logout"]->BindClick([] {
    TishiSelectUI::Warn(
        "要返回登录界面吗？", [] { ZOBRSDKManager::Instance->DoLogoutBackLogin(); }, {}, "返回登录", "留下");
  });
  View->mJJCImg->SetShow(FunctionOpenData::IsEnoughToOpenFun(FunctionType::竞技场));
  View->mJJCBtn->BindClick([] {
    NewGuiderUI::Forget(FunctionType::竞技场);
    MapAction::EnterMatchScene();
  });
  SetJJCEff();
  BindRows();
  View->mModeBtn->BindClick([] { Screens::Open("FightModeSelUI"); });
  View->mRoomBtn->BindClick([] { FightGameList::Show(false); });
  View->mTurn->OnTurned.Add(*this, [](float degrees) {
    if (ZhuchengPlayerManager2D::Instance) ZhuchengPlayerManager2D::Instance->RotateCamera(degrees);
  });
}

void ZhuChengUI::SetJJCEff() {
  constexpr int Beginner = 10;  // level
  const bool isBeginner = GameCache::GameUserInfo->roleInfo->level <= Beginner;
  View->mJJCFinger->SetActive(isBeginner);
  if (!isBeginner) return;
  Tween::Scale(View->mJJCBtn->Object(), 1.05f, 0.6f).Loops(-1, Loop::BackAndForth);
  Tween::Scale(View->mJJCFinger, 0.8f, 0.6f).Loops(-1, Loop::BackAndForth);
}

void ZhuChengUI::BindRows() {
  LobbyBar::BindSlide(View->mBottomLeftTrf, View->mHideBtn, View->mShowBtn, 650, 0.5f);
  LobbyBar::BindSlide(View->mListBg, View->mInBtn, View->mOutBtn, 290, 0.3f);
}

// Short ways for developers, unless they type.
void ZhuChengUI::UpdateKey() {
  constexpr struct {
    char key;
    void (*go)();
  } Ways[] = {{'b', [] { Screens::Open("ShootingRange"); }},
              {'v', [] { MapAction::EnterTestScene(201, 10001, 5, FightStyle::占地); }},
              {'u', [] { Screens::Open("DTSModelSelectUI"); }},
              {'m', [] { MapAction::EnterTestScene(2402, 10001, 0, FightStyle::大逃杀); }},
              {'c', [] { ZOBRSDKManager::Instance->DoLogoutBackLogin(); }}};
  if (!Debuger::EnableLog || Keys::Writing()) return;
  for (const auto& way : Ways)
    if (Keys::WentDown(way.key)) return way.go();
}

bool ZhuChengUI::IsAlone() const {
  const SceneObject& lobby = Object();
  return lobby.Active() && !Loading::Instance && !NewGuiderUI::IsOpen() &&
         std::ranges::none_of(GameCache::UIParent->Children(), [&](const SceneObject* window) {
           return window->Index() > lobby.Index() && window->Active() && window->Get<UILogic>() &&
                  !window->Get<Msg>() && !window->Get<SystemAnnouncementShow>();
         });
}

Routine ZhuChengUI::Introduce(FunctionType opened) {
  constexpr float Reading = 1.6f, Flight = 0.6f;
  for (const Ref<UIWrapper>& back : {View->mShowBtn, View->mOutBtn})
    if (back->IsShow()) back->Click();  // its button may be in there
  PrefsService::SetGuiderFunc(opened, true, {});
  GameDelegateMgr::CallRoleInfoChange();  // its button takes its place
  UIWrapper& news = *(*Window())["News/Card"];
  const FunctionOpenData& rule = *GameCache::functionOpenDataList.Find(static_cast<int>(opened));
  if (rule.Icon) news["Icon"]->SetSprite(UIService::GetUISprite(ArtUrl(rule.Icon)));
  news["Name"]->SetText(rule.Name);
  news.Object().SetLocalPosition(Vec3(0));
  news.Object().SetLocalScale(1);
  news.Show();
  co_await Seconds(Reading);
  for (const Ref<FunctionButton>& button : Object().AllBelow<FunctionButton>())
    if (button->function == opened) {
      Tween::Move(news.Object(), button->Position(), Flight);
      Tween::Scale(news.Object(), 0.2f, Flight);
      co_await Seconds(Flight);
      break;
    }
  news.Hide();
  co_await Until([this] { return IsAlone(); });
  NewGuiderUI::ShowFunction(opened);
}

// Who comes from the fight of a custom room or of a guild's squad is there again, with the windows that lead there
// below; who built or tried a map, at his maps.
void ZhuChengUI::LeaveOrBackToRoom(bool (*isGuideWaiting)()) {
  const RoomInfo& room = *GameCache::RoomInfo;
  const bool isIn = room.grid && room.state != RoomStatus::匹配成功进入房间;
  if (isIn && isGuideWaiting()) {
    ServerAPI::LeaveGameRoom([](const Reply&) {
      Debuger::LogError("离开房间");
      GameCache::RoomInfo->Clean();
    });
    Loading::Finish();
  } else if (isIn && room.MRoomMatchType == RoomMatchType::自定义 && room.Rules().brawl) {
    LuanDouGameList::Show(room.MFightStyle());
    LuanDouRoomInfoUI::Show(Loading::Finish);
  } else if (isIn && room.MRoomMatchType == RoomMatchType::自定义) {
    FightGameList::Show(false);
    RoomInfoUI::Show(Loading::Finish);
  } else if (isIn && room.MRoomMatchType == RoomMatchType::战队赛) {
    UITool::GetGotoByFunctionType(FunctionType::战队);
    GuildFightListUI::Show();
    GuildTeamUI::Show(Loading::Finish);
  } else {
    if (isIn && room.MRoomMatchType == RoomMatchType::匹配赛) Debuger::Log("---匹配赛结束后回主城---");
    if (const char* const window = std::exchange(Screens::back, nullptr)) {
      FightGameList::Show(false);
      Screens::Open(window);
    }
    Loading::Finish();
  }
}

// What his level has opened is shown here first.
bool ZhuChengUI::CheckLeaveRoomToGuide() {
  return FunctionOpenData::Next() != FunctionType::None || NewGuiderUI::Missed();
}
