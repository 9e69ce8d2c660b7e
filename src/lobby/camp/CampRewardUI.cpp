#include "lobby/camp/CampRewardUI.h"

#include "data/ActivityRows.h"
#include "data/CampState.h"
#include "data/CommonActivityData.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/ClaimButton.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UIService.h"

namespace {

const RegisterComponent<CampMatchRewardMono> reward;
const RegisterComponent<CampMatchTishiGetRewardMono> reminder;
const Screens::Is screen("CampMatchTishiGetRewardUI", [](int) { CampMatchTishiGetRewardUI::Show(); });

enum CampOperation { Totals = 6, ClaimResult = 10 };

std::string Least(const WeekendBattle& row) { return Format("至少获得{}胜点才能领取", row.min_num); }

}  // namespace

void CampMatchCampRewardUI::Show() { Open("campmatchreward", {}, {.once = true}); }

void CampMatchCampRewardUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  View->mClaim->Object().SetActive(false);
  const CampState state = CampState::Now();
  const WeekendBattle* const row = state.own ? state.own : state.left;
  if (!row) return;
  View->mTitleText->Set("阵营奖励");
  View->mContent->Set("获胜阵营");
  View->mMiniWinPointText->Set(Least(*row));
  FillRewards(View->mWinItemList, row->GetAwardWinReward(Role::Sex()));
  FillRewards(View->mLoseItemList, row->GetAwardFailReward(Role::Sex()));
}

void CampMatchGetRewardUI::Show(bool isWin) {
  Open("campmatchreward", [isWin](CampMatchGetRewardUI& window) { window.isWin = isWin; }, {.once = true});
}

void CampMatchGetRewardUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  View->mLose->Hide();
  View->mTitleText->Set(isWin ? "恭喜获胜" : "再接再厉");
  View->mContent->Set(isWin ? "经过各位的不懈努力，本阵营获得了胜利，领取各位的奖励吧"
                            : "虽然这次阵营战不幸落败，但是下次还有机会，领取保底奖励吧");
  if (const WeekendBattle* const row = CampState::Now().own)
    FillRewards(View->mWinItemList, isWin ? row->GetAwardWinReward(Role::Sex()) : row->GetAwardFailReward(Role::Sex()));
  GameDelegateMgr::RegCommonActivityChange(*this, [this](int activity) {
    if (activity == CommonActivityData::Camp_ID) ShowClaim();
  });
  ShowClaim();
}

void CampMatchGetRewardUI::ShowClaim() {
  const CampState state = CampState::Now();
  if (!state.own) return;
  const bool enough = state.points >= state.own->min_num;
  View->mMiniWinPointText->Set(enough ? "" : Least(*state.own));
  if (!enough) return View->mClaim->ShowLocked("未达成", [] { Msg::ShowMsgErr("胜点不足，不可领取"); });
  View->mClaim->Show(
      state.Claimed("f") ? ClaimState::Claimed : ClaimState::Ready,
      [camp = state.own->id](OnReply then) { ServerAPI::CampMatchOP(ClaimResult, 0, camp, 0, std::move(then)); });
}

void CampMatchTishiGetRewardUI::Show() {
  const CampState state = CampState::Now();
  if (state.own && state.points >= state.own->min_num) Open("campmatchtishigetreward", {}, {.once = true});
}

void CampMatchTishiGetRewardUI::OnStarted() {
  const CampState state = CampState::Now();
  View->mBackBtn->BindClick([this] { Close(); });
  View->mGetRewardBtn->BindClick([this] {
    CampMatchGetRewardUI::Show(_m_isWin);
    Close();
  });
  for (const auto& [row, icon] : {std::pair(state.left, View->mCampAIcon), {state.right, View->mCampBIcon}})
    if (row) icon->SetSprite(UIService::GetUISprite(row->campicon));
  for (const Ref<UIWrapper>& mark : {View->mCampAWin, View->mCampBWin}) mark->Hide();
  ServerAPI::CampMatchOP(Totals, 0, 0, 0, {*this, [this](const Reply& reply) {
                                             if (reply && reply.json.Has("vp")) ShowWinner(reply.json);
                                           }});
}

void CampMatchTishiGetRewardUI::ShowWinner(const Json& totals) {
  const CampState state = CampState::Now();
  _m_isWin = state.HasWon(CampState::Totals(totals));
  (_m_isWin == (state.camp == 1) ? View->mCampAWin : View->mCampBWin)->Show();
}
