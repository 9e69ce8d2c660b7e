#include "lobby/ZhuCheng2D.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "core/PrefsService.h"
#include "data/Role.h"
#include "fight/hud/ContinuityKillInfoUI.h"
#include "fight/hud/FightJoy.h"
#include "lobby/FightGameList.h"
#include "lobby/ZhuChengUI.h"
#include "lobby/ZhuchengController2D.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"

static const Screens::Is screen("ZhuCheng2D", [](int) { ZhuCheng2D::Show(); });

void ZhuCheng2D::OnEnabled() {
  UISingletonMono::OnEnabled();
  ZhuchengController2D::Uncover();
}

void ZhuCheng2D::OnDisabled() {
  ZhuchengController2D::Cover();
  UISingletonMono::OnDisabled();
}

void ZhuCheng2D::Introduce(FunctionType opened) {
  PrefsService::SetGuiderFunc(opened, true, {});
  GameDelegateMgr::CallRoleInfoChange();
}

void ZhuCheng2D::OnStarted() {
  constexpr int Beginner = 10;  // level
  OpenByFade(0.3f);
  ContinuityKillInfoUI::Forget();
  // What belongs to the square
  for (const Ref<SceneObject>& node : {View->LeftJoy1, View->LeftJoy2, View->Square}) node->SetActive(false);
  View->FightRightJoy->Object().SetActive(false);
  View->mBack->Hide();
  View->DTSImg->Hide();
  if (GameCache::GameUserInfo->roleInfo->level <= Beginner) (*View->JJCImg)["Finger"]->Show();
  InitBindClick();
  ZhuchengUIOld::LeaveOrBackToRoom();
}

// What isn't here leads where its template says.
void ZhuCheng2D::InitBindClick() {
  const auto closed = [] { TishiSelectUI::ShowOK("抱歉！功能还未开放~~", {}, "确定"); };
  View->FriendBtn->BindClick(closed);
  View->ZjsBtn->BindClick(closed);
  View->JJCBtn->BindClick([] { FightGameList::Show(false); });
  View->PVEBtn->BindClick({});
  View->DTSBtn->BindClick(ZhuChengUI::EneterDaTaoSha);
  (*Window())["TopLeft"]->BindClick([] { Screens::Open("PersonUI"); });
}
