/*
 * Lets the player pick a camp, or have one picked, and asks him to confirm before the server is
 * told. What the window shows comes from the camp state, read anew at each refresh. Once he has a
 * side and the fight is on, a refresh replaces this window with the main one.
 */
#include "lobby/camp/CampMatchJoinUI.h"

#include "data/ActivityRows.h"
#include "data/CampState.h"
#include "data/CommonActivityData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "engine/base/random.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/RuleTishiUI.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIService.h"

namespace {

const RegisterComponent<CampMatchJoinUIMono> view;
const Screens::Is screen("CampMatchJoinUI", [](int) { CampMatchJoinUI::Show(); });

}  // namespace

void CampMatchJoinUI::Show() { Open("campmatchjoinui", {}, {.once = true}); }

void CampMatchJoinUI::OnStarted() {
  constexpr int Rules = 127;
  View->mBackBtn->BindClick([this] { Close(); });
  View->mWenhaoBtn->BindClick([] { RuleTishiUI::Show(Rules); });
  View->mRandomJoinBtn->BindClick([this] { Join(Random::Range(1, 3)); });
  // Camps count from 1, so the button at index 0 joins camp 1, the left one.
  for (size_t i = 0; i < View->mJoinBtns.size(); ++i)
    View->mJoinBtns[i]->BindClick([this, camp = static_cast<int>(i) + 1] { Join(camp); });
  // Joining doesn't redraw anything itself; the window follows when the activity's data change.
  GameDelegateMgr::RegCommonActivityChange(*this, [this](int activity) {
    if (activity == CommonActivityData::Camp_ID) Refresh();
  });
  Refresh();
}

void CampMatchJoinUI::Refresh() {
  const CampState state = CampState::Now();
  // Both rows are needed, as the loop below reads them without a check.
  if (!state.left || !state.right) return;
  View->mActivityName->SetSprite(UIService::GetUISprite(state.left->titleicon));
  size_t i = 0;
  for (const WeekendBattle* const row : {state.left, state.right}) {
    View->mIcons[i]->SetSprite(UIService::GetUISprite(row->campicon));
    View->mBtnIcons[i]->SetSprite(UIService::GetUISprite(row->campbtnicon));
    View->mNames[i]->Set(row->camp_name);
    View->mSelfCamps[i]->SetShow(state.camp == static_cast<int>(i) + 1);
    // The index moves on here, in the last use of the round, so a new line for the same camp must
    // stand above this one.
    View->mJoinBtns[i++]->SetShow(state.camp == 0);
  }
  View->mRandomJoinBtn->SetShow(state.camp == 0);
  if (state.phase == CampState::Joining)
    View->mTime->Set("战斗时间：" + CampState::DateText(state.fightStart) + "-" + CampState::DateText(state.fightEnd));
  // The fight has begun, and now he has a side.
  if (state.camp == 0 || state.phase != CampState::Fighting) return;
  Screens::Open("CampMatchMainUI");
  Close();
}

void CampMatchJoinUI::Join(int camp) {
  constexpr int JoinCamp = 7, OverWindows = 200;
  const CampState state = CampState::Now();
  if (state.phase == CampState::Before) return Msg::Show("报名时间还没到");
  // Relies on the order of the phases: signing up is possible while joining and still during the
  // fight, but not after it.
  if (state.phase > CampState::Fighting) return Msg::Show("报名时间已经结束");
  if (!state.left || !state.right) return;
  // Copied out of the row, because the question and the server's answer both come after this
  // method has returned.
  const std::string name = (camp == 1 ? state.left : state.right)->camp_name;
  // Holds nothing of this window, and the answer is tied to the parent of the UI, so the
  // congratulation can still appear when a refresh has closed the window.
  const auto join = [camp, name] {
    ServerAPI::CampMatchOP(
        JoinCamp, camp, 0, 0,
        {*GameCache::UIParent, [name](const Reply& reply) {
           if (reply)
             TishiSelectUI::ShowOK("恭喜加入" + name + "吗？\n您获得的胜点将会加入您的所在阵营\n为了胜利战斗吧!");
         }});
  };
  TishiSelectUI::Show("确认加入" + name + "吗？\n确认加入后本次活动无法更换且无法与对立阵营的好友组队!", join, {},
                      "确定", "我再想想", OverWindows);
}
