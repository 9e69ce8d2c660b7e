#include "lobby/ZhuchengController2D.h"

#include "core/AudioManager.h"
#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "core/PrefsService.h"
#include "core/TimeAction.h"
#include "data/CampState.h"
#include "data/FunctionOpenData.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TeamInfo.h"
#include "events/ActivityAdUI.h"
#include "lobby/EverydayRModelUI.h"
#include "lobby/Invitations.h"
#include "lobby/ZJBoxOpenUI.h"
#include "lobby/ZhuChengUI.h"
#include "net/ServerAPI.h"
#include "startup/Loading.h"
#include "tutorial/NewGuiderUI.h"
#include "ui/CharacterModel.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

namespace {

const RegisterComponent<ZhuchengController2D> registered;

bool IsAlone() { return ZhuChengUI::Instance && ZhuChengUI::Instance->IsAlone(); }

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

// One greeting a day is enough, however often he comes.
bool IsFirstToday() {
  const auto day = std::chrono::floor<std::chrono::days>(TimeAction::GetCurSysTime());
  const std::string today = Format("{} {}", Role::OwnId(), day.time_since_epoch().count());
  if (PrefsService::GetGreetedDay() == today) return false;
  PrefsService::SetGreetedDay(today);
  return true;
}

// Each phase of it is told once: the camp's button in the lobby leads there as well.
bool CampBattleWaits() {
  constexpr const char* Result = "f";
  static std::tuple<int, int, int> told;
  const CampState camp = CampState::Now();
  if (!camp.HasFunction()) return false;
  const std::tuple now(Role::OwnId(), GameCache::GameUserInfo->anumber, static_cast<int>(camp.phase));
  if (std::exchange(told, now) == now) return false;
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
  GameDelegateMgr::RegEquipChange(*this, [this] { Dress(); });
  Dress();
  ZhuChengUI::Show();
  Run(ZhuchengOpenGuider());
  Run(ReadAhead());
}

// What the next windows sound like, one a frame.
Routine ZhuchengController2D::ReadAhead() {
  for (const int sound : AudioManager::PreAudiolist) {
    AudioManager::PreLoadAudioSource(sound);
    co_await NextFrame();
  }
}

// Until it is the next one's turn. Friends who ask the player along come first, then what his level has opened.
Routine ZhuchengController2D::Quiet() {
  constexpr double ToOpen = 0.6;  // a window that was asked for takes a moment, also one that the player wants
  for (;;) {
    co_await Until(IsAlone);
    co_await Seconds(ToOpen);
    if (!IsAlone()) continue;
    isTelling = false;
    co_await Until([] { return !Invitations::AreWaiting(); });
    isTelling = true;
    if (!IsAlone()) continue;
    const FunctionType opened = FunctionOpenData::Next();
    if (opened == FunctionType::None) co_return;
    co_await ZhuChengUI::Instance->Introduce(opened);
  }
}

Routine ZhuchengController2D::ZhuchengOpenGuider() {
  constexpr int Beginner = 4;  // level
  const bool newModes = EverydayRModelUI::IsNews();
  CleanLocalRoom();
  // Whoever is here has left his team.
  if (GameCache::TeamInfos->Tid > 0) ServerAPI::TeamOPLeaveTeam(GameCache::TeamInfos->Tid);
  if (const auto next = std::exchange(Next, nullptr)) next();
  co_await NewGuiderUI::AskForName();
  const std::optional<FunctionType> missed = NewGuiderUI::Missed();
  co_await Quiet();
  if (const std::string why = std::exchange(Why, ""); !why.empty()) Msg::ShowMsgErr(why);
  if (missed) {
    NewGuiderUI::ShowAgain(*missed);
    co_await Quiet();
  }
  NewGuiderUI::ShowFirstRoom();
  co_await Quiet();
  bool isTold = false;  // one of these a visit is enough, the next one waits for the next visit
  const bool isNewLogin = std::exchange(GameCache::isNewLogin, false);
  if ((isNewLogin || newModes) && GameCache::GameUserInfo->roleInfo->level > Beginner && IsFirstToday()) {
    isTold = true;
    if (ActivityAdUI::HasPosters()) {
      // They tell of the modes as well. Their pictures may take a while.
      const auto isOver = std::make_shared<bool>(false);
      ActivityAdUI::Show([isOver] { *isOver = true; });
      co_await Until([isOver] { return *isOver || ActivityAdUI::Instance; });
    } else if (newModes) {
      EverydayRModelUI::Show();
    }
    co_await Quiet();
  }
  if (ZJBoxOpenUI::Waits() && !std::exchange(isTold, true)) {
    ZJBoxOpenUI::Show();
    co_await Quiet();
  }
  if (!isTold && CampBattleWaits()) co_await Quiet();
  UITool::CheckRenewTishi();
  co_await Quiet();
  UITool::CheckTrinketLevelUp();
  co_await Quiet();
  Screens::Open("UpgradeUI");
  // What he reaches in the lobby itself
  for (;;) {
    co_await Quiet();
    if (HasAchieved()) {
      Screens::Open("AchieveGetUI");
      continue;
    }
    isTelling = false;
    co_await Until(HasNews);
    isTelling = true;
  }
}

void ZhuchengController2D::Dress() {
  CharacterModel::Make(*this, CharacterLook::Own(), [this](Ref<SceneObject> made) {
    if (!made) return;
    if (figure) figure->DestroyNow();
    figure = made;
    made->SetParent(stand, Keep::Local);
  });
}
