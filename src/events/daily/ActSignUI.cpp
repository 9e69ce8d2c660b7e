// Signing in through a month: a panel of the welfare window.
#include "events/DayRewardMono.h"
#include "events/PanelHost.h"
#include "events/RewardBox.h"
#include "events/daily/MonthSign.h"

#include "core/GameDelegateMgr.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/OpenGift.h"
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
    panel.mDays->SetOnInitializeItem([days = sign.days](const Ref<SceneObject>& node, int index) {
      const Goal& day = days[static_cast<size_t>(index)];
      const bool ready = day.Is() == ClaimState::Ready;
      node->GetBelow<DayRewardMono>()->Fill(day, [ready, node, item = day.rewards[0].ItemId] {
        ready ? FightLinkUtil::Send("MonthSignIn", Json::Of({}), OpenGift::On(node))
              : Screens::Open("ItemPropertyUI", item);
      });
    });
    panel.mDays->Init(static_cast<int>(sign.days.size()));
    for (size_t i = 0; i < panel.mSeries.size(); ++i) {
      panel.mSeries[i]->Object().SetActive(i < sign.series.size());
      if (i < sign.series.size())
        panel.mSeries[i]->Show(sign.series[i], [days = sign.series[i].id](OnReply then) {
          FightLinkUtil::Send("GetSeriesSignReward", Json::Of({{"dr", days}}), std::move(then));
        });
    }
  }
};
const RegisterComponent<ActSignUI> panel;

}  // namespace
