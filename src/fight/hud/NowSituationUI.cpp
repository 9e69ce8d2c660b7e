/*
 * Fills a score window with one row for each fighter who has a seat in the room. Opening it runs
 * RefreshInfo, which sets the team headings and then rebuilds the rows from GameCache. The seat
 * number decides everything about placing: its parity gives the side, the number itself the row.
 */
#include "fight/hud/NowSituationUI.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "ui/Gradient.h"
#include "ui/RTTManager.h"

void NowSituationUI::Show() { Open("nowsituation", {}, {.once = true}); }

void NowSituationUI::OnStarted() {
  (*Window())["Frame/Back"]->BindClick([this] { Close(); });
  RefreshInfo();
}

void NowSituationUI::RefreshInfo() {
  ShowTeams();
  // All rows are hidden first, because ShowRow only ever shows them; otherwise a seat that has
  // emptied would keep its old row on a refresh.
  for (const char* const side : {"Frame/LeftItem", "Frame/RightItem"})
    for (SceneObject* const row : (*Window())[side]->Object().Children()) row->SetActive(false);
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->PlayerInfo->ORoomUserInfo) ShowRow(*fighter, *fighter->PlayerInfo->ORoomUserInfo);
}

void NowSituationUI::ShowTeams() {
  const bool brawl = GameCache::RoomInfo->IsDaLuanDouMode();
  UIWrapper& top = *(*Window())["Frame/TopBg"];
  top["DLDImg"]->SetShow(brawl);
  const PlayerInfo& own = *GameCache::MainPlayer()->PlayerInfo;
  // Odd seats are on the left, the same rule that ShowRow uses, so the headings match the columns
  // below.
  const bool ownIsLeft = own.ORoomUserInfo->Loc() % 2 == 1;
  for (const auto& [side, isOwn] : {std::pair("LeftImg", ownIsLeft), {"RightImg", !ownIsLeft}}) {
    // In a brawl one common picture takes the place of both team headings.
    top[side]->SetShow(!brawl);
    top[side]->SetImageColor(isOwn ? own.SelfTrueColor() : own.EnemyTrueColor());
    (*top[side])["Text"]->SetText(isOwn ? "我方得分" : "敌方得分");
  }
}

void NowSituationUI::ShowRow(PlayerControllerManager& fighter, const RoomUserInfo& seat) {
  const PlayerInfo& info = *fighter.PlayerInfo;
  // Rows are named after their seat: 3 is "Frame/LeftItem/3", 4 is "Frame/RightItem/4". The window
  // needs a node for each seat in use.
  UIWrapper& row = *(*Window())[Format("Frame/{}/{}", seat.Loc() % 2 ? "LeftItem" : "RightItem", seat.Loc())];
  row.Show();
  const Colour ink = info.SelfTrueColor();
  constexpr float Shade = 50 / 255.0f;
  // Lightens or darkens all three channels alike, so the band runs from a lighter to a darker tone
  // of the fighter's colour.
  const auto shaded = [ink](float by) { return Colour(ink.r + by, ink.g + by, ink.b + by, ink.a); };
  Gradient& band = *row["Color"]->Get<Gradient>();
  band.setStartColor(shaded(Shade));
  band.setEndColor(shaded(-Shade));
  for (const char* const text : {"Name", "Score"}) {
    row[text]->Get<Gradient>()->setEndColor(ink);
    row[Format("Bg/{}Bg", text)]->SetImageColor(ink.Alpha(200 / 255.0f));
  }
  row["Name"]->SetText(Plain(seat.name));
  row["Score"]->SetText(Format("{} / {} / {}", info.PKill, info.PDie, Truncate(info.PScore)));
  RTTManager::ShowHead(row["Head"], CharacterLook::Of(seat).In(ink));
}
