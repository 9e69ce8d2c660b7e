// What the fight's clock brings: the last minute, the last ten seconds, the end.
#include "core/AudioManager.h"
#include "core/GameCache.h"
#include "core/UtilTool.h"
#include "data/RoomInfo.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/hud/FinishUI.h"
#include "fight/hud/PotUI.h"
#include "fight/settlement/DLDFinishUI2.h"
#include "fight/settlement/FightResult12.h"
#include "fight/skills/BaseSkill.h"
#include "ui/CountdownUI.h"

bool FightingUI::IsGameTimeOver() const { return isFinished || ends || !Fight::Now() || Fight::Now()->IsTimeUp(); }

void FightingUI::UpdateFightTimeUI() {
  const Fight& fight = *Fight::Now();
  const float shown = GameCache::RoomInfo->Rules().countsUp ? fight.passed : fight.Left();
  UITime->SetText(UtilTool::GetTimeFormat(std::max(0, Truncate(shown)), UtilTool::TimeType::分));
}

void FightingUI::OnlyTenSecond() {
  const FightRules& rules = GameCache::RoomInfo->Rules();
  if (Truncate(Fight::Now()->Left()) > 10 || isCountDown) return;
  isCountDown = true;
  constexpr int Horn = 60116;
  if (rules.brawl || rules.countsUp) return Call("还有十秒！", Horn, 2.5);
  CountdownUI::Show([] { return Fight::Now() ? Fight::Now()->Left() : 0; },
                    [] {
                      if (Instance) Instance->TimeIsUp();
                    },
                    UITime->Object());
}

// The results follow the banner. Without a fight server this client has them.
void FightingUI::TimeIsUp() {
  if (!ScenesManager::IsRunning() || std::exchange(ends, true)) return;
  UpdateFightTimeUI();
  FinishUI::Show([] {
    if (Instance) Instance->FinishFight();
  });
}

void FightingUI::FinishFight() {
  if (std::exchange(isFinished, true)) return;
  PotUI::Close();
  FinishUI::CloseWindows();
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->changeGunSkill) fighter->changeGunSkill->GameOverSkillEnd();
  if (!GameCache::RoomInfo->IsDaLuanDouMode()) return FightResult12::Show();
  ScenesManager::SetGameStaue(GameStatue::结束);
  Fight::Now()->referee->Finish();
  Run(WaitContent());
}

void FightingUI::ShowResult(const Json& content) {
  if (_jContent.IsNull()) _jContent = content;
}

bool FightingUI::HasResult() const { return !_jContent.IsNull(); }

// The server tells how a brawl ended.
Routine FightingUI::WaitContent() {
  co_await Until([this] { return HasResult(); });
  FinishUI::Show([content = _jContent] { DLDFinishUI2::Show(content); });
}

// Everybody turns on him.
void FightingUI::TellWhoIsNear() {
  constexpr int Horn = 60116;
  const int wanted = GameCache::RoomInfo->Rules().kills;
  if (wanted == 0) return;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter || fighter->PlayerInfo->PKill != wanted - 1 || nearest == id) continue;
    nearest = id;
    const bool own = fighter->PlayerInfo->IsMain();
    Call(own ? "再击败一个就赢了！" : Format("小心！{}再击败一个就赢了", fighter->PlayerInfo->ORoomUserInfo->name),
         Horn, 2.5);
  }
}

void FightingUI::OnlyOneMinute() {
  constexpr int Horn = 60116, LastMinuteMusic = 60033;
  constexpr double HornAlone = 0.7;  // seconds
  if (Fight::Now()->Left() > 60 || std::exchange(isOneMinute, true)) return;
  After(HornAlone, [] { AudioManager::ChangeMusic(LastMinuteMusic); });
  const int own = OwnInfo()->Group % 2 == 1 ? lead : -lead;
  Call(own > 0 ? "最后一分钟，守住！" : own < 0 ? "最后一分钟，还能翻盘！" : "最后一分钟！", Horn, 2.5);
}
