/*
 * Fills one window with three tabs: rewards for points, the ranking, and rewards for places. The
 * open tab is kept in `type`; choosing a tab or a change in the camp activity leads to Draw, which
 * shows either the reward list or the ranking page. Reward pages are built at once from CampState,
 * while the ranking is asked of the server and filled when the reply comes. The row callbacks read
 * `bands` and `ranking` by index, so each vector is filled before Init gets its size.
 */
#include "lobby/camp/CampMatchPopUI.h"

#include "data/ActivityRows.h"
#include "data/CommonActivityData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/ClaimButton.h"
#include "ui/Msg.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/Tabs.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<CampMatchRankItemMono> rankRow;
const RegisterComponent<CampMatchRewardItem> rewardRow;
const RegisterComponent<CampMatchPopUIMono> view;

enum CampOperation { ClaimPoints = 8, ClaimRank = 9 };

}  // namespace

void CampMatchRankItemMono::Fill(int rank, const std::string& name, int points, int wins) const {
  // A rank below 1 means no place, so the 0 that ShowRanking starts with reads as 未上榜.
  mRankText->Set(rank < 1 ? "未上榜" : std::to_string(rank));
  mNameText->Set(Plain(name));
  mWinPointText->Set(std::to_string(points));
  mWinCount->Set(std::to_string(wins));
}

void CampMatchPopUI::Show(CampMatchPopUIType page) {
  // OnStarted opens the tabs at this page, so it has to be set by then.
  Open("campmatchpopui", [page](CampMatchPopUI& window) { window.type = page; }, {.once = true});
}

void CampMatchPopUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  View->mRewardList->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    FillReward(*node->Get<CampMatchRewardItem>(), bands[static_cast<size_t>(index)]);
  });
  View->mRankList->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    const Json& line = ranking[static_cast<size_t>(index)];
    node->Get<CampMatchRankItemMono>()->Fill(line["rank"].Int(), line["name"].String(), line["vp"].Int(),
                                             line["vn"].Int());
  });
  // An empty reply clears the list and gives the own row 未上榜 and zeros until the server has
  // answered.
  ShowRanking({});
  GameDelegateMgr::RegCommonActivityChange(*this, [this](int activity) {
    if (activity == CommonActivityData::Camp_ID) Draw();
  });
  View->mTabs->Open(
      [this](int tab) {
        // The tab's index becomes the page, so the tabs have to stand in the order of the enum's
        // values.
        type = static_cast<CampMatchPopUIType>(tab);
        Draw();
      },
      static_cast<int>(type));
}

void CampMatchPopUI::Draw() {
  const bool isRanking = type == CampMatchPopUIType::胜点排行;
  View->mRankPage->SetShow(isRanking);
  View->mRewardList->Object().GetAbove<ScrollView>()->Object().SetActive(!isRanking);
  if (!isRanking) return ShowRewards();
  View->mGetRewardTime->Set("");
  ServerAPI::CampMatchRank({*this, [this](const Reply& reply) {
                              // The player may have changed the tab before the answer comes; then
                              // it is dropped. A failed reply leaves the former ranking standing.
                              if (reply && type == CampMatchPopUIType::胜点排行) ShowRanking(reply.json);
                            }});
}

// What can be claimed stands first, what was claimed last.
void CampMatchPopUI::ShowRewards() {
  const CampState state = CampState::Now();
  const bool byPoints = type == CampMatchPopUIType::胜点奖励;
  // Without an own camp the list stays empty.
  bands.clear();
  if (state.own) bands = byPoints ? state.own->GetWinPointReward(Role::Sex()) : state.own->GetRankReward(Role::Sex());
  // Tuples compare from the left, and false sorts before true. With 50 points and bands from 10
  // (claimed), 30 and 60, the order is 30, 60, 10. For places the own band leads and the others
  // follow by their last place: rank 5 with bands 1, 2-3 and 4-10 gives 4-10, 1, 2-3.
  std::ranges::stable_sort(bands, {}, [&](const IntervalRewardData& band) {
    const bool own = state.rank >= band.min && state.rank <= band.max;
    return byPoints ? std::tuple(state.Claimed(Format("v{}", band.min)), state.points < band.min, band.min)
                    : std::tuple(!own, false, band.max);
  });
  View->mGetRewardTime->Set(byPoints ? Format("我的当前胜点：{}", state.points)
                                     : "领奖时间：" + CampState::DateText(state.fightEnd) + "-" +
                                           CampState::DateText(state.end));
  View->mRewardList->Init(static_cast<int>(bands.size()));
}

void CampMatchPopUI::FillReward(CampMatchRewardItem& row, const IntervalRewardData& band) const {
  const CampState state = CampState::Now();
  const bool byPoints = type == CampMatchPopUIType::胜点奖励;
  const bool own = state.rank >= band.min && state.rank <= band.max;
  row.mRewardDec->Set(byPoints               ? Format("获得{}胜点", band.min)
                      : band.min == band.max ? Format("排行第{}名", band.min)
                                             : Format("排行第{}--{}名", band.min, band.max));
  FillRewards(row.mItemList, band.datalist);
  // Points can be claimed from the fighting phase on, places only from the rewards phase on, and
  // then just in the band that holds the own rank.
  const bool reached = byPoints ? state.points >= band.min && state.phase >= CampState::Fighting
                                : own && state.phase >= CampState::Rewards;
  // Each band of points has its own mark, such as "v30" for the one from 30. All places share the
  // mark "r", so it counts only for the own band.
  const bool claimed = byPoints ? state.Claimed(Format("v{}", band.min)) : own && state.Claimed("r");
  if (!claimed && !reached) return row.mClaim->ShowLocked("未达成", [] { Msg::Show("未达成领取条件"); });
  // The claim comes later than this call, and a redraw clears `bands` meanwhile, so the callback
  // holds copies of the numbers instead of the band. For a place the target sent is 0.
  row.mClaim->Show(claimed ? ClaimState::Claimed : ClaimState::Ready, [=, camp = state.own ? state.own->id : 0,
                                                                       target = band.min](OnReply then) {
    ServerAPI::CampMatchOP(byPoints ? ClaimPoints : ClaimRank, 0, camp, byPoints ? target : 0, std::move(then));
  });
}

void CampMatchPopUI::ShowRanking(const Json& reply) {
  ranking.clear();
  int rank = 0, points = 0, wins = 0;
  for (const Json& line : reply["list"].Items()) {
    // Lines without a place are left out of the list, but the player's own line is still read
    // below, so his points and wins show even when he has no rank.
    if (line["rank"].Int() > 0) ranking.push_back(line);
    if (line["id"].Int() == Role::OwnId())
      rank = line["rank"].Int(), points = line["vp"].Int(), wins = line["vn"].Int();
  }
  View->mRankList->Init(static_cast<int>(ranking.size()));
  // The name comes from the local cache, so the own row is complete even if the reply has no line
  // for him.
  View->mSelfRank->Fill(rank, GameCache::GameUserInfo->roleInfo->name, points, wins);
}
