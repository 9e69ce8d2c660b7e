/*
 * Runs the older lobby window: trims and shifts its template, binds its buttons and opens screens
 * from it. OnCreated removes nodes before OnStarted moves rows and sets up the rest. Being enabled
 * or disabled uncovers or covers the scene through ZhuchengController2D.
 */
#include "lobby/ZhuCheng2D.h"

#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/ui/rect.h"
#include "fight/hud/ContinuityKillInfoUI.h"
#include "fight/hud/FightJoy.h"
#include "lobby/FightGameList.h"
#include "lobby/LobbyBar.h"
#include "lobby/ZhuchengController2D.h"
#include "lobby/marry/FightModeSelUI.h"
#include "ui/DialogKeys.h"
#include "ui/Screens.h"

// Lets Screens::Open reach this window by name; the argument is ignored.
static const Screens::Is screen("ZhuCheng2D", [](int) { ZhuCheng2D::Show(); });

// What belongs to the square, or leads nowhere from here, goes before the rows are laid out.
void ZhuCheng2D::OnCreated() {
  UISingletonMono::OnCreated();
  // The level button's parent goes, so whatever else hangs under that node goes with it.
  const Ref<SceneObject> royale = View->DTSImg->Object(), levels = View->PVEBtn->Object().Parent();
  for (const Ref<SceneObject>& node : {View->Square, royale, levels}) node->DestroyNow();
}

void ZhuCheng2D::OnEnabled() {
  UISingletonMono::OnEnabled();
  ZhuchengController2D::Uncover();
}

void ZhuCheng2D::OnDisabled() {
  // Mirrors OnEnabled: covered before the base class disables the window, uncovered after it has
  // enabled it.
  ZhuchengController2D::Cover();
  UISingletonMono::OnDisabled();
}

void ZhuCheng2D::Show() { Open("zhucheng", {}, {.once = true}); }

// The bar finishes its introduction before a window opens over it. A function other than these
// three ends with the bar's part.
Routine ZhuCheng2D::Introduce(FunctionType opened) {
  co_await Get<LobbyBar>()->Introduce(opened);
  if (opened == FunctionType::好友) OpenFriend();
  if (opened == FunctionType::邮箱) ShowMail();
  if (opened == FunctionType::背包) BagOpen();
}

void ZhuCheng2D::OpenFriend() { Screens::Open("FriendInfoUI", 1); }
void ZhuCheng2D::ShowMail() { Screens::Open("MailListUI"); }
void ZhuCheng2D::BagOpen() { Screens::Open("BagUI3"); }

void ZhuCheng2D::OnStarted() {
  constexpr int Beginner = 10;  // level
  OpenByFade(0.3f);
  ContinuityKillInfoUI::Forget();
  for (const Ref<SceneObject>& stick : {View->LeftJoy1, View->LeftJoy2}) stick->SetActive(false);
  View->FightRightJoy->Object().SetActive(false);
  View->mBack->Hide();
  for (const char* const row : {"TopLeft", "Chat"}) {  // into its place
    constexpr float ToTheEdge = 70;
    Rect& rect = *(*Window())[row]->Object().GetRect();
    // Moves from where the template put the row, so running this twice would shift it by 140.
    rect.SetAnchoredPosition(rect.AnchoredPosition() - Vec2(ToTheEdge, 0));
  }
  Get<DialogKeys>()->leadsBack = false;
  // Level 10 still gets the pointing finger, level 11 doesn't.
  if (GameCache::GameUserInfo->roleInfo->level <= Beginner) (*View->JJCImg)["Finger"]->Show();
  InitBindClick();
  ZhuchengUIOld::LeaveOrBackToRoom();
}

// What isn't here leads where its template says.
void ZhuCheng2D::InitBindClick() {
  // Servers that answer nothing by name find no match in the older way.
  View->JJCBtn->BindClick(
      [] { GameCache::GameUserInfo->answersByName ? FightModeSelUI::Show() : FightGameList::Show(false); });
  (*Window())["TopLeft"]->BindClick([] { Screens::Open("PersonUI"); });
}
