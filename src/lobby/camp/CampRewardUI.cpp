/*
 * Three windows around a camp's prizes: both outcomes' lists beforehand, the own prize with its
 * claim button, and a reminder that leads to it. The first two share one layout and view class,
 * and each hides the part it has no use for. The reminder asks the server for the totals, works
 * out from them whether the own camp has won, and hands that on with the own camp's row. The
 * windows keep pointers to rows, so the rows have to outlive them.
 */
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
// Lets the reminder be opened by name through Screens; the number passed along isn't used.
const Screens::Is screen("CampMatchTishiGetRewardUI", [](int) { CampMatchTishiGetRewardUI::Show(); });

enum CampOperation { Totals = 6, ClaimResult = 10 };

std::string Least(const WeekendBattle& row) { return Format("至少获得{}胜点才能领取", row.min_num); }

}  // namespace

void CampMatchCampRewardUI::Show(const WeekendBattle* vData) {
  Open("campmatchreward", [vData](CampMatchCampRewardUI& window) { window._data = vData; }, {.once = true});
}

void CampMatchCampRewardUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  // Hidden before the row is checked, so the button is gone even when there is no row.
  View->mClaim->Object().SetActive(false);
  if (!_data) return;
  View->mTitleText->Set("阵营奖励");
  View->mContent->Set("获胜阵营");
  View->mMiniWinPointText->Set(Least(*_data));
  FillRewards(View->mWinItemList, _data->GetAwardWinReward(Role::Sex()));
  FillRewards(View->mLoseItemList, _data->GetAwardFailReward(Role::Sex()));
}

void CampMatchGetRewardUI::Show(bool isWin, const WeekendBattle* vData) {
  Open("campmatchreward", [=](CampMatchGetRewardUI& window) { window._m_isWin = isWin, window._m_data = vData; },
       {.once = true});
}

void CampMatchGetRewardUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  // One list is enough here: mWinItemList takes the own prize, after a defeat as well.
  View->mLose->Hide();
  View->mTitleText->Set(_m_isWin ? "恭喜获胜" : "再接再厉");
  View->mContent->Set(_m_isWin ? "经过各位的不懈努力，本阵营获得了胜利，领取各位的奖励吧"
                               : "虽然这次阵营战不幸落败，但是下次还有机会，领取保底奖励吧");
  if (_m_data)
    FillRewards(View->mWinItemList,
                _m_isWin ? _m_data->GetAwardWinReward(Role::Sex()) : _m_data->GetAwardFailReward(Role::Sex()));
  // When the activity's data change, the button is drawn again from the new state, so a claim that
  // was recorded shows as claimed.
  GameDelegateMgr::RegCommonActivityChange(*this, [this](int activity) {
    if (activity == CommonActivityData::Camp_ID) ShowClaim();
  });
  ShowClaim();
}

void CampMatchGetRewardUI::ShowClaim() {
  const CampState state = CampState::Now();
  if (!_m_data) return;
  // The least number itself is enough: with min_num 20, 19 points lock the button and 20 open it.
  const bool enough = state.points >= _m_data->min_num;
  View->mMiniWinPointText->Set(enough ? "" : Least(*_m_data));
  if (!enough) return View->mClaim->ShowLocked("未达成", [] { Msg::ShowMsgErr("胜点不足，不可领取"); });
  if (!state.own) return;
  View->mClaim->Show(
      state.Claimed("f") ? ClaimState::Claimed : ClaimState::Ready,
      [camp = state.own->id](OnReply then) { ServerAPI::CampMatchOP(ClaimResult, 0, camp, 0, std::move(then)); });
}

void CampMatchTishiGetRewardUI::Show() {
  const CampState state = CampState::Now();
  // Without a camp, or with fewer points than the own row asks for, nothing opens.
  if (state.own && state.points >= state.own->min_num) Open("campmatchtishigetreward", {}, {.once = true});
}

void CampMatchTishiGetRewardUI::OnStarted() {
  const CampState state = CampState::Now();
  View->mBackBtn->BindClick([this] { Close(); });
  View->mGetRewardBtn->BindClick([this] {
    CampMatchGetRewardUI::Show(_m_isWin, CampState::Now().own);
    Close();
  });
  for (const auto& [row, icon] : {std::pair(state.left, View->mCampAIcon), {state.right, View->mCampBIcon}})
    if (row) icon->SetSprite(UIService::GetUISprite(row->campicon));
  // Neither camp is marked until the totals are there; a failed reply, or one without "vp", leaves
  // it so.
  for (const Ref<UIWrapper>& mark : {View->mCampAWin, View->mCampBWin}) mark->Hide();
  ServerAPI::CampMatchOP(Totals, 0, 0, 0, {*this, [this](const Reply& reply) {
                                             if (reply && reply.json.Has("vp")) ShowWinner(reply.json);
                                           }});
}

void CampMatchTishiGetRewardUI::ShowWinner(const Json& totals) {
  const CampState state = CampState::Now();
  // The own result and the own side together tell the winner. Camp 1 having won, or the other camp
  // having lost, marks A; the remaining two cases mark B. A member of camp 2 who lost gives false
  // == false, so A gets the mark.
  _m_isWin = state.HasWon(CampState::Totals(totals));
  (_m_isWin == (state.camp == 1) ? View->mCampAWin : View->mCampBWin)->Show();
}
