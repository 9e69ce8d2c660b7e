// The clock of the fight's screen. A fight server may set it at any time, through GameCache::FightTime.
#include <limits>

#include "core/AudioManager.h"
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "core/UtilTool.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/hud/FinishUI.h"
#include "fight/hud/PotUI.h"
#include "fight/settlement/DLDFinishUI2.h"
#include "fight/settlement/FightResult12.h"
#include "fight/skills/BaseSkill.h"
#include "startup/LiveForEver.h"
#include "ui/CountdownUI.h"

namespace {

// So large that taking off a frame's time doesn't change it at all, so such a clock stands still
// unless a new time is set.
constexpr float Unlimited = std::numeric_limits<float>::max();
constexpr int LastMinuteMusic = 60033;

// The order decides. The first group ignores the kind of match; then beginners' matches get 60
// seconds; only then does the style count. So 限时击败 lasts 300 seconds, but 60 in a 新手赛, while 固定武器
// keeps its 180 in both.
float LengthOf(const RoomInfo& room) {
  switch (room.MFightStyle()) {
    case FightStyle::闯关:
    case FightStyle::靶场:
    case FightStyle::大逃杀:
    case FightStyle::自制地图单人关卡:
    case FightStyle::新手引导:
    case FightStyle::训练关卡1:
    case FightStyle::训练关卡2:
      return Unlimited;
    case FightStyle::固定武器:
      return 180;
    default:
      break;
  }
  if (room.MRoomMatchType == RoomMatchType::新手赛 || room.MRoomMatchType == RoomMatchType::第一场战斗) return 60;
  switch (room.MFightStyle()) {
    case FightStyle::限时击败:
    case FightStyle::战阶:
      return 300;
    case FightStyle::目标击败:
      return 900;
    default:
      return 180;
  }
}

// Shown is how long it has been going on; no time ends it.
bool CountsUp(FightStyle style) { return style == FightStyle::目标击败 || style == FightStyle::推塔; }
bool IsEndless(FightStyle style) {
  return CountsUp(style) || style == FightStyle::靶场 || style == FightStyle::新手引导;
}

}  // namespace

// The length also goes into GameCache::FightTime, so the first update takes it up again as if a
// server had sent it, and the first frame costs no time.
void FightingUI::InitFightTime() { GameCache::FightTime = downTime = maxDownTime = LengthOf(*GameCache::RoomInfo); }

void FightingUI::UpdateFightTime() {
  // The guide's time stops both clocks, the one that counts down and the one that counts up.
  if (!isInGuiderTime) {
    downTime -= Time::Delta();
    fightTime += Time::Delta();
  }
  // A value above zero is taken once and set back to zero, so it can't restart the clock in the
  // next frame. It also replaces the full length, from which ResetTime works out what is left.
  if (GameCache::FightTime > 0) downTime = maxDownTime = std::exchange(GameCache::FightTime, 0.0f);
  // Only marks that the time is over; the end itself goes through FinishFight.
  if (downTime <= 0 && !IsEndless(GameCache::RoomInfo->MFightStyle())) isGameTimeOver = true;
}

void FightingUI::UpdateFightTimeUI() {
  const float shown = CountsUp(GameCache::RoomInfo->MFightStyle()) ? fightTime : downTime;
  UITime->SetText(UtilTool::GetTimeFormat(Truncate(shown), UtilTool::TimeType::分));
}

void FightingUI::OnlyTenSecond() {
  const RoomInfo& room = *GameCache::RoomInfo;
  // Truncation makes this start just below 11 seconds: 10.9 becomes 10 and passes, 11.0 doesn't.
  // The flag keeps the countdown from opening again in the following frames.
  if (Truncate(downTime) > 10 || isCountDown || room.IsDaLuanDouMode() || IsEndless(room.MFightStyle())) return;
  isCountDown = true;
  CountdownUI::Show([this] { TimeIsUp(); });
}

// Without a fight server the client ends the fight.
void FightingUI::TimeIsUp() {
  if (GameCache::RoomInfo->state == RoomStatus::战斗)
    FinishUI::Show([] {
      // The banner runs on its own, so the screen may be gone when it ends.
      if (Instance) Instance->FinishFight();
    });
}

void FightingUI::FinishFight() {
  // Several paths can end a fight; only the first call gets past this line.
  if (std::exchange(isFinished, true)) return;
  PotUI::Close();
  isGameTimeOver = true;
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->changeGunSkill) fighter->changeGunSkill->GameOverSkillEnd();
  // Other styles show their result at once. A brawl has to wait for ShowResult, which may also
  // have been called before this.
  if (!GameCache::RoomInfo->IsDaLuanDouMode()) return FightResult12::Show();
  ScenesManager::SetGameStaue(GameStatue::结束);
  Run(WaitContent());
}

void FightingUI::ShowResult(const Json& content) {
  if (_jContent.IsNull()) _jContent = content;
}

// Only the server knows how a brawl ended.
Routine FightingUI::WaitContent() {
  constexpr double LongestWait = 10;
  // The deadline is fixed when the wait begins. After ten seconds without an answer the player
  // leaves the fight, so a silent server can't keep him here.
  co_await Until([this, end = Time::Now() + LongestWait] { return !_jContent.IsNull() || Time::Now() >= end; });
  if (_jContent.IsNull())
    GameCache::LeaveFight();
  else
    FinishUI::Show([content = _jContent] { DLDFinishUI2::Show(content); });
}

void FightingUI::OnlyOneMinute() {
  // The time is tested first: the flag may only be set once the last minute has begun. A fight of
  // 60 seconds changes the music right away.
  if (downTime > 60 || std::exchange(isOneMinute, true)) return;
  AudioManager::ChangeMusic(LastMinuteMusic);
}

// Back from the background: the fight went on meanwhile.

Routine FightingUI::ResetTime() {
  co_await NextFrame();
  if (GameCache::RoomInfo->IsNeedConnectToFightServer()) {
    co_await Seconds(1);
    const float clock = LiveForEver::Instance->ServerMSGClockTime();
    Debuger::Log("ResetTime serverMSGClockTime:{}", clock);
    // With a fight server its clock counts, not the time spent away: of 300 seconds with the clock
    // at 100, 200 are left.
    BackAt(maxDownTime - clock, clock);
  } else {
    Debuger::Log("ResetTime realtimeSinceStartup:{}", Time::Real());
    // Without a server the time since the pause is added to one clock and taken from the other: 30
    // seconds away turn 120 left into 90.
    const auto away = static_cast<float>(Time::Real() - LiveForEver::Instance->LastPauseTime);
    fightTime += away;
    BackAt(downTime - away, fightTime);
  }
}

// The last seconds are always shown.
void FightingUI::BackAt(float left, float passed) {
  constexpr float LastSeconds = 10.1f;
  if (left > 10) {
    downTime = left;
    fightTime = passed;
  } else {
    // Too little is left to jump there, so the countdown still gets its turn: with 120 on the
    // clock and 4 really left, it goes to 10.1, which OnlyTenSecond accepts. A clock already at 7
    // stays at 7.
    downTime = std::min(downTime, LastSeconds);
  }
}
