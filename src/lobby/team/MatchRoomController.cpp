/*
 * Brings the player from the loading screen into the team's lobby. Enter makes a team if he has
 * none, waits until the cache shows it, and then opens MatchRoomUI; without one it sends him back
 * to the main scene after a message.
 */
#include "lobby/team/MatchRoomController.h"

#include "core/MapAction.h"
#include "data/CampState.h"
#include "data/CommonActivityData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/TeamInfo.h"
#include "engine/base/clock.h"
#include "lobby/ZhuchengController2D.h"
#include "lobby/team/MatchRoomUI.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/Loading.h"
#include "ui/TishiSelectUI.h"
#include "ui/UITool.h"

static const RegisterComponent<MatchRoomController> registered;

void MatchRoomController::OnStarted() {
  AudioManager::ChangeMusic(AudioName::房间);
  GameDelegateMgr::RegCommonActivityChange(*this, CommonActivityChangeCallBack);
  Run(Enter());
}

void MatchRoomController::CommonActivityChangeCallBack(int activity) {
  if (activity == CommonActivityData::Camp_ID && CampState::Now().MustJoin()) GameCache::LeaveFight();
}

// The next visit starts from the random mode, since Enter creates its team with this value.
void MatchRoomController::OnDestroyed() { GameCache::CurSelectedFightStyle = FightStyle::随机模式; }

// A team that never comes must not leave him behind the loading screen.
Routine MatchRoomController::Enter() {
  constexpr double LongestWait = 10;
  const auto hasTeam = [] { return GameCache::TeamInfos->Tid > 0; };
  if (!hasTeam()) {
    // The reply only goes to JoinTeamFaild; success is noticed by the team id in the cache.
    ServerAPI::TeamOPCreatTeam(static_cast<int>(TeamMatchType::More),
                               static_cast<int>(GameCache::CurSelectedFightStyle),
                               [](const Reply& reply) { UITool::JoinTeamFaild(reply); });
    const double end = Time::Now() + LongestWait;
    co_await Until([=] { return hasTeam() || Time::Now() > end; });
  }
  if (MapAction::gGammeScenesStat != GammeScenesStat::匹配) co_return;  // he is on his way back
  if (hasTeam()) {
    // Loading ends in the callback, so its screen stays until the window has been set up.
    MatchRoomUI::Show([] {
      Loading::Finish();
      ZhuchengController2D::AchieveChangeCallBack();
    });
    co_return;
  }
  Loading::Finish();
  TishiSelectUI::ShowOK("队伍没有准备好，请稍后再试", [] { MapAction::EnterMain(LoadingType::退出战斗); });
}
