#include "lobby/ZhuchengController2D.h"

#include "data/CampState.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TeamInfo.h"
#include "engine/render/renderers.h"
#include "events/ActivityAdUI.h"
#include "fight/hud/ScreenChatUI.h"
#include "lobby/EverydayRModelUI.h"
#include "lobby/ZJBoxOpenUI.h"
#include "lobby/ZhuCheng2D.h"
#include "lobby/ZhuChengUI.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/Loading.h"
#include "ui/Msg.h"
#include "ui/NewGuiderUI.h"
#include "ui/RefreshUI.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

namespace {

const RegisterComponent<ZhuchengController2D> registered;

const UILogic* Lobby() {
  if (ZhuCheng2D::Instance) return ZhuCheng2D::Instance.Get();
  return ZhuChengUI::Instance.Get();
}

// Whoever waits for an answer may be about to see the window that comes with it.
bool IsAlone() {
  const bool waits = RefreshUI::Instance && RefreshUI::Instance->Object().Active();
  return !waits && Lobby() && ZhuChengUI::IsClear(Lobby()->Object());
}

bool HasAchieved() {
  return !GameCache::GameUserInfo->lastRoleInfo.showAchieveIds.empty() &&
         FunctionOpenData::IsEnoughToOpenFun(FunctionType::成就);
}

bool HasNews() { return FunctionOpenData::Next() != FunctionType::None || HasAchieved(); }

// A room of robots that only this client knew is over once he is back.
void CleanLocalRoom() {
  RoomInfo& room = *GameCache::RoomInfo;
  if (room.grid < 0 || (room.grid == 0 && !room.RoomUserList.empty())) room.Clean();
}

bool OpenCampBattle() {
  constexpr const char* Result = "f";
  const CampState camp = CampState::Now();
  if (!camp.HasFunction()) return false;
  if (camp.phase == CampState::Rewards && camp.own && !camp.Claimed(Result)) {
    Screens::Open("CampMatchTishiGetRewardUI");
    return true;
  }
  if (!camp.MustJoin()) return false;
  Screens::Open("CampMatchJoinUI");
  return true;
}

}  // namespace

void ZhuchengController2D::OnStarted() {
  constexpr float Near = 125;
  if (GameCache::DeviceEffectLevel == EffectLevel::低级) Camera::Main()->farClip = Near;
  PrefsService::GetZhucheng2D() ? ZhuCheng2D::Show() : ZhuChengUI::Show();
  greetings = Run(ZhuchengOpenGuider());
  // New modes of the day may have come while a window lay over the lobby.
  UILogic::ShownAgain.Add(*this, [this](const std::string& window) {
    const bool isLobby = Lobby() && window == Lobby()->Name();
    if (!isLobby || GameCache::olddaymodel == GameCache::daymodel) return;
    greetings.Stop();
    greetings = Run(ZhuchengOpenGuider());
  });
  Run(ReadAhead());
}

void ZhuchengController2D::Uncover() {
  AudioManager::ChangeMusic(AudioName::主界面);
  ScreenChatUI::FlyOver();
  if (MainCam) MainCam->SetEnabled(true);
}

void ZhuchengController2D::Cover() {
  MainCam = Camera::Main();
  if (MainCam) MainCam->SetEnabled(false);
}

// What the next windows sound like, one a frame.
Routine ZhuchengController2D::ReadAhead() {
  for (const int sound : AudioManager::PreAudiolist) {
    AudioManager::PreLoadAudioSource(sound);
    co_await NextFrame();
  }
}

// Until it is the next one's turn.
Routine ZhuchengController2D::Quiet() {
  constexpr double ToOpen = 0.6;  // a window that was asked for takes a moment, also one that the player wants
  do {
    co_await Until(IsAlone);
    co_await Seconds(ToOpen);
  } while (!IsAlone());
}

void ZhuchengController2D::AchieveChangeCallBack() {
  if (HasAchieved()) Screens::Open("AchieveGetUI");
}

// What his level has opened comes first.
Routine ZhuchengController2D::Introduced() {
  for (;;) {
    co_await Quiet();
    const FunctionType opened = FunctionOpenData::Next();
    if (opened == FunctionType::None) co_return;
    if (ZhuChengUI::Instance)
      co_await ZhuChengUI::Instance->Introduce(opened);
    else
      co_await ZhuCheng2D::Instance->Introduce(opened);
  }
}

Routine ZhuchengController2D::ZhuchengOpenGuider() {
  constexpr int Beginner = 4;  // level
  const bool newModes = EverydayRModelUI::IsNews();
  CleanLocalRoom();
  // Whoever is here has left his team.
  if (GameCache::TeamInfos->Tid > 0) ServerAPI::TeamOPLeaveTeam(GameCache::TeamInfos->Tid);
  co_await NewGuiderUI::AskForName();
  const std::optional<FunctionType> missed = NewGuiderUI::Missed();
  co_await Quiet();
  if (const std::string why = std::exchange(Why, ""); !why.empty()) Msg::ShowMsgErr(why);
  if (GameCache::GameUserInfo->roleInfo->level > Beginner && std::exchange(GameCache::isNewLogin, false)) {
    // Their pictures may take a while.
    const auto isOver = std::make_shared<bool>(false);
    ActivityAdUI::Show([isOver] { *isOver = true; });
    co_await Until([isOver] { return *isOver || ActivityAdUI::Instance; });
    co_await Quiet();
  }
  if (newModes) {
    EverydayRModelUI::Show();
    co_await Quiet();
  }
  co_await Introduced();
  if (missed) {
    NewGuiderUI::ShowAgain(*missed);
    co_await Introduced();
  }
  NewGuiderUI::ShowFirstRoom();
  co_await Introduced();
  if (ZJBoxOpenUI::Waits()) {
    ZJBoxOpenUI::Show();
    co_await Quiet();
  }
  if (HasAchieved()) {
    Screens::Open("AchieveGetUI");
    co_await Quiet();
  }
  if (OpenCampBattle()) co_await Quiet();
  UITool::CheckRenewTishi();
  co_await Quiet();
  UITool::CheckTrinketLevelUp();
  co_await Quiet();
  Screens::Open("UpgradeUI");
  // What he reaches in the lobby itself
  for (;;) {
    co_await Introduced();
    AchieveChangeCallBack();
    co_await Quiet();
    co_await Until(HasNews);
  }
}
