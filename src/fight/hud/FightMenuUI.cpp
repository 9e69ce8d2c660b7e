/*
 * Offers the way back, the settings and the way out while a fight runs, and closes itself once
 * HasFight no longer holds. Leaving goes through AskToLeave, which picks between the lesson's own
 * exit, leaving at once and a question first.
 */
#include "fight/hud/FightMenuUI.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "fight/flow/Fight.h"
#include "ui/Loading.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"

bool FightMenuUI::HasFight() {
  const Ref<Fight> fight = Fight::Now();
  return fight && fight->state != GameStaue::结束 && !Loading::Instance;
}

void FightMenuUI::Show() {
  if (HasFight()) Open("fightmenu", {}, {.once = true});
}

void FightMenuUI::OnStarted() {
  UIWrapper& panel = *(*Window())["Panel"];
  panel["GoOn"]->BindClick([this] { Close(); });
  panel["Set"]->BindClick([] { Screens::Open("SetUI"); });
  if (skipLesson) (*panel["Leave"])["Text"]->SetText("跳过教学");
  panel["Leave"]->BindClick([this] {
    Close();
    AskToLeave();
  });
}

void FightMenuUI::OnFrame() {
  if (!HasFight()) Close();
}

void FightMenuUI::AskToLeave() {
  if (skipLesson) return skipLesson();
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.isWatchBattleStyle || room.MFightStyle() == FightStyle::靶场)
    return GameCache::LeaveFight();  // nothing is lost
  TishiSelectUI::Warn("你确定要退出战局吗?退出后将不会获得任何奖励。", [] {
    // The fight goes on behind the question and may have ended before the answer.
    if (HasFight()) GameCache::LeaveFight();
  });
}
