// Signing in through a month: a panel of the welfare window.
#include "events/DayRewardMono.h"
#include "events/PanelHost.h"
#include "events/RewardBox.h"
#include "events/daily/MonthSign.h"

#include "core/GameDelegateMgr.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/Screens.h"
#include "ui/UIWarpContent.h"

namespace {

class ActSignUIMono : public ActivitySubUIBaseMono {
 public:
  Ref<Text> mCount;
  Ref<UIWarpContent> mDays;
  std::vector<Ref<RewardBox>> mSeries;
  FIELDS_AFTER(ActivitySubUIBaseMono, mCount, mDays, mSeries)
};
const RegisterComponent<ActSignUIMono> view;

class ActSignUI : public Component {
 public:
  void OnStarted() override {
    constexpr int ColumnsInSight = 6;
    GameDelegateMgr::RegConfigChange(*this, [this] { Draw(); });
    Draw();
    Get<ActSignUIMono>()->mDays->setUpdateRectItem(MonthSign::Now().count / ColumnsInSight);
  }

 private:
  void Draw() {
    const MonthSign sign = MonthSign::Now();
    ActSignUIMono& panel = *Get<ActSignUIMono>();
    panel.mCount->Set(Format("本月已累计签到{}次", sign.count));
    panel.mDays->SetOnInitializeItem([this, days = sign.days](const Ref<SceneObject>& node, int index) {
      const Goal& day = days[static_cast<size_t>(index)];
      const bool ready = day.Is() == ClaimState::Ready;
      node->GetBelow<DayRewardMono>()->Fill(day, [this, ready, item = day.rewards[0].ItemId] {
        ready ? Ask("MonthSignIn", Json::Of({})) : Screens::Open("ItemPropertyUI", item);
      });
    });
    panel.mDays->Init(static_cast<int>(sign.days.size()));
    for (size_t i = 0; i < panel.mSeries.size(); ++i) {
      panel.mSeries[i]->Object().SetActive(i < sign.series.size());
      if (i < sign.series.size())
        panel.mSeries[i]->Show(
            sign.series[i], [this, days = sign.series[i].id] { Ask("GetSeriesSignReward", Json::Of({{"dr", days}})); });
    }
  }
  void Ask(const char* command, const Json& request) {
    FightLinkUtil::Send(command, request, {*this, [](const Reply&) {}});  // its counters come with a push
  }
};
const RegisterComponent<ActSignUI> panel;

}  // namespace
