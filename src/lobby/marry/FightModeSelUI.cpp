/*
 * Lets the player choose what to play and turns a match choice into a team. The day's two styles
 * are taken from GameCache::RoomMode when the window starts, and drive both the look of their
 * buttons and the request sent on a click. Once the server has made the team, this window hides
 * and the team window takes over; leaving the team brings it back through WindowShow.
 */
#include "lobby/marry/FightModeSelUI.h"

#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "lobby/FightGameList.h"
#include "lobby/ZhuchengUIOld.h"
#include "lobby/marry/FightTeamUI.h"
#include "lobby/marry/OprMarry.h"
#include "net/SocketLogic.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

namespace {

const RegisterComponent<FightModeSelUIMono> view;
const Screens::Is screen("FightModeSelUI", [](int) { FightModeSelUI::Show(); });

void ShowStyle(UIWrapper& button, Image& picture, Image& badge, int mode) {
  const auto style = static_cast<FightStyle>(mode);
  // A brawl won by time gets "mode_brawl" with the badge "mode_time", one won by target the badge
  // "mode_target"; the other styles show no badge.
  const bool timed = style == FightStyle::限时击败, brawl = timed || style == FightStyle::目标击败;
  picture.SetSprite(UIService::GetUISprite(brawl                           ? "mode_brawl"
                                           : style == FightStyle::随机武器 ? "mode_random"
                                                                           : "mode_any"));
  badge.Object().SetActive(brawl);
  if (brawl) badge.SetSprite(UIService::GetUISprite(timed ? "mode_time" : "mode_target"));
  button["Name"]->SetText(BattlePatternData::Of(mode).TodaysName());
}

// What calls for attention in the older lobby makes way.
void ShowHints(bool shown) {
  constexpr int Beginner = 10;  // level
  const Ref<ZhuchengUIOld> lobby = ZhuchengUIOld::Instance;
  if (!lobby) return;
  (*lobby->WeekLoginBtn)["Dot"]->SetShow(shown);
  // The level counts only when hints return: at level 10 the finger and effect come back, at 11
  // they stay hidden. Hiding always goes through.
  if (shown && GameCache::GameUserInfo->roleInfo->level > Beginner) return;
  (*lobby->JJCImg)["Finger"]->SetShow(shown);
  if (lobby->JJCEff) lobby->JJCEff->SetActive(shown);
}

}  // namespace

void FightModeSelUI::Show() { Open("fightmodesel"); }

void FightModeSelUI::OnStarted() {
  ShowHints(false);
  // Must come before ShowStyle, which draws from the two values set here.
  RandomType();
  ShowStyle(*View->RanDomBtn1, *View->RanDomBtn1_Img, *View->RanDomBtn1_LDImg, rantp1);
  ShowStyle(*View->RanDomBtn2, *View->RanDomBtn2_Img, *View->RanDomBtn2_LDImg, rantp2);
  View->CloseBtn->BindClick([this] {
    Close();
    ShowHints(true);
  });
  (*View->MatchBtn)["Picture"]->SetSprite(UIService::GetUISprite("mode_turf"));
  View->MatchBtn->BindClick([this] { GetFightTeamUI(static_cast<int>(FightStyle::占地)); });
  View->UserDefinedBtn->BindClick([this] {
    Close();
    FightGameList::Show(false);
  });
  View->RanDomBtn1->BindClick([this] { GetFightTeamUI(rantp1); });
  View->RanDomBtn2->BindClick([this] { GetFightTeamUI(rantp2); });
}

void FightModeSelUI::RandomType() {
  const auto mode = [](size_t i) {
    // If the day's list is missing or too short, the button falls back to the ordinary style.
    return i < GameCache::RoomMode.size() ? GameCache::RoomMode[i] : static_cast<int>(FightStyle::占地);
  };
  rantp1 = mode(0);
  rantp2 = mode(1);
}

void FightModeSelUI::GetFightTeamUI(int modeType) {
  OprMarry::Send(OprMarry_Tpye::创建队伍, Json::Of({{"isGuider", isGuider}, {"mtp", modeType}}),
                 {*this, [this, modeType](const Reply& reply) {
                    if (!reply) return;
                    // Hidden, not closed, so that Instance remains for FightTeamUI::Leave to show
                    // again.
                    Window()->Hide();
                    FightTeamUI::Show(modeType);
                  }});
}

void FightModeSelUI::WindowShow() { Window()->Show(); }
