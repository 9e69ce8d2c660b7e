// The small panels of the New Year: what fights bring, lucky money, and recharging together.
#include "events/TaskBaseMono.h"
#include "events/TaskPanel.h"
#include "events/badges/UITag.h"
#include "events/newyear/NewYear.h"

#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "net/ServerAPI.h"
#include "ui/ClaimButton.h"
#include "ui/MenuViews.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"

namespace {

enum Request { Payers = 2, ClaimGroup = 5, ClaimMoney = 7 };

class NYearQJZUIMono : public ActivitySubUIBaseMono {
 public:
  Ref<SceneObject> Reward_Content;
  FIELDS_AFTER(ActivitySubUIBaseMono, Reward_Content)
};
const RegisterComponent<NYearQJZUIMono> fightsView;

class NYearQJZUI : public Component {
 public:
  void OnStarted() override {
    const NYearQJZUIMono& panel = *Get<NYearQJZUIMono>();
    const ActivityCondition* last = nullptr;
    for (const ActivityCondition& row : GameCache::actConditions)
      if (row.Type == panel.mActivityId) last = &row;
    if (last) FillRewards(panel.Reward_Content, last->GetRewardShowDataList());
  }
};
const RegisterComponent<NYearQJZUI> fights;

class NYearYSQUIMono : public ActivitySubUIBaseMono {
 public:
  Ref<Image> ToDayYSQ_JDTField;
  Ref<Image> YesterdayYSQ_Bg;  // another one when nothing waits
  Ref<Text> ToDayYSQ_JDTValue, YesterdayYSQ_Num, Msg;
  Ref<UIWrapper> YesterdayYSQ_GetBtn;
  FIELDS_AFTER(ActivitySubUIBaseMono, ToDayYSQ_JDTField, YesterdayYSQ_Bg, ToDayYSQ_JDTValue, YesterdayYSQ_Num, Msg,
               YesterdayYSQ_GetBtn)
};
const RegisterComponent<NYearYSQUIMono> moneyView;

class NYearYSQUI : public Component {
 public:
  void OnStarted() override {
    GameDelegateMgr::RegCommonActivityChange(*this, [this](int id) {
      if (id == CommonActivityData::NyearYSQ_ID) Draw();
    });
    Draw();
  }

 private:
  void Draw() {
    const LuckyMoney money = LuckyMoney::Now();
    NYearYSQUIMono& panel = *Get<NYearYSQUIMono>();
    panel.Msg->Set(Format("活动期间每日消耗的{}%钻石可计入压岁钱，存放压岁钱的上限为{}。次日领取昨日的压岁钱",
                          money.percent, money.most));
    panel.ToDayYSQ_JDTField->SetFill(static_cast<float>(money.today) / static_cast<float>(std::max(1, money.most)));
    panel.ToDayYSQ_JDTValue->Set(Format("{}/{}", money.today, money.most));
    panel.YesterdayYSQ_Num->Set(std::to_string(money.yesterday));
    const bool waits = !money.claimed && money.yesterday > 0;
    panel.YesterdayYSQ_Bg->SetSprite(waits ? 0 : 1);
    panel.YesterdayYSQ_GetBtn->BindClick([waits, id = money.condition] {
      if (!waits) return ::Msg::ShowMsgErr("昨日没有可领取的压岁钱哦");
      ServerAPI::NewYearActivityOP(ClaimMoney, Json::Of({{"cid", id}}));
    });
  }
};
const RegisterComponent<NYearYSQUI> money;

class NYearNHDTGUIMono : public TaskPanelMono {
 public:
  Ref<Text> RechargeNum, RechargePerson;
  Ref<Tabs> mGroups;
  FIELDS_AFTER(TaskPanelMono, RechargeNum, RechargePerson, mGroups)
};
const RegisterComponent<NYearNHDTGUIMono> groupView;

class NYearNHDTGUI : public TaskPanel {
 public:
  void OnStarted() override;

 protected:
  void CreateItems() override;

 private:
  static void CreateOneItem(TaskBaseMono& row, const Goal& goal);
  int payers = 0;
};
const RegisterComponent<NYearNHDTGUI> group;

}  // namespace

void NYearNHDTGUI::OnStarted() {
  View = Get<ActivitySubUIBaseMono>();
  const Ref<Tabs> tabs = View.As<NYearNHDTGUIMono>()->mGroups;
  std::vector<std::string> names;
  for (int size = 1;; ++size) {
    const std::vector<Goal> goals = GroupGoals(size, 0);
    if (goals.empty()) break;
    names.push_back(Format("团购{}人", GroupRule::Of(goals[0].id).people));
  }
  tabs->SetCaptions(names);
  for (int i = 0; i < static_cast<int>(names.size()); ++i)
    if (const Ref<UITag> dot = tabs->Tab(i)->Object().GetBelow<UITag>()) dot->Watch(TagEnum::首充团购, -1, i + 1);
  tabs->Open([this](int) {
    CreateItems();
    View.As<NYearNHDTGUIMono>()->mTaskContent->setUpdateRectItem(0);
  });
  GameDelegateMgr::RegCommonActivityChange(*this, [this](int id) {
    if (id == CommonActivityData::NyearTG_ID) CreateItems();
  });
  ServerAPI::NewYearActivityOP(Payers, Json::Of({{"cid", 0}}),
                               {*this, [this, tabs, groups = names.size()](const Reply& reply) {
                                  if (!reply) return;
                                  CommonActivityData::_newyearrn = payers = reply["rn"].Int();
                                  GameDelegateMgr::CallNewYearActChange(CommonActivityData::NyearTG_ID);
                                  int first = 0;
                                  while (first < static_cast<int>(groups) && !AnyReady(GroupGoals(first + 1, payers)))
                                    ++first;
                                  tabs->Choose(first < static_cast<int>(groups) ? first : 0);
                                }});
}

void NYearNHDTGUI::CreateItems() {
  const NYearNHDTGUIMono& panel = *View.As<NYearNHDTGUIMono>();
  panel.RechargeNum->Set(Format("我已充值：{}钻石", OwnRecharge()));
  panel.RechargePerson->Set(Format("已有{}人充值", payers));
  std::vector<Goal> goals = GroupGoals(panel.mGroups->Chosen() + 1, payers);
  std::ranges::sort(goals, {}, [](const Goal& goal) { return std::pair(goal.claimed, goal.id); });
  panel.mTaskContent->SetOnInitializeItem([goals](const Ref<SceneObject>& node, int index) {
    CreateOneItem(*node->Get<TaskBaseMono>(), goals[static_cast<size_t>(index)]);
  });
  panel.mTaskContent->Init(static_cast<int>(goals.size()));
}

void NYearNHDTGUI::CreateOneItem(TaskBaseMono& row, const Goal& goal) {
  row.Fill(goal, {});
  const int missing = GroupRule::Of(goal.id).diamonds - OwnRecharge();
  row.mCurAndTargetText->Set(missing > 0 ? Format("还需要充值{}钻石", missing) : std::string());
  row.mClaim->Show(
      goal.Is(),
      [id = goal.id](OnReply then) {
        ServerAPI::NewYearActivityOP(ClaimGroup, Json::Of({{"cid", id}}), std::move(then));
      },
      [] { Screens::Open("RechargeUI"); });
}
