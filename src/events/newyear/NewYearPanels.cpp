// The small panels of the New Year: what fights bring, lucky money, and recharging together.
#include "events/TaskBaseMono.h"
#include "events/TaskPanel.h"
#include "events/newyear/NewYear.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/EventTimes.h"
#include "data/Role.h"
#include "net/ServerAPI.h"
#include "ui/ItemCell.h"
#include "ui/Msg.h"
#include "ui/Screens.h"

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
    const auto row = std::ranges::find(GameCache::actConditions, panel.mActivityId, &ActivityCondition::Type);
    if (row != GameCache::actConditions.end()) FillRewards(panel.Reward_Content, row->GetRewardShowDataList());
  }
};
const RegisterComponent<NYearQJZUI> fights;

class NYearYSQUIMono : public ActivitySubUIBaseMono {
 public:
  Ref<Image> ToDayYSQ_JDTField;
  Ref<Text> ToDayYSQ_JDTValue, YesterdayYSQ_Num, Msg;
  Ref<UIWrapper> YesterdayYSQ_GetBtn;
  FIELDS_AFTER(ActivitySubUIBaseMono, ToDayYSQ_JDTField, ToDayYSQ_JDTValue, YesterdayYSQ_Num, Msg, YesterdayYSQ_GetBtn)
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
    panel.Msg->Set(Format("活动期间每日消耗钻石的{}%会存为压岁钱，每日最多{}钻石，次日领取。", money.percent, money.most));
    panel.ToDayYSQ_JDTField->SetFill(static_cast<float>(money.today) / static_cast<float>(std::max(1, money.most)));
    panel.ToDayYSQ_JDTValue->Set(Format("{}/{}", money.today, money.most));
    panel.YesterdayYSQ_Num->Set(std::to_string(money.yesterday));
    panel.YesterdayYSQ_GetBtn->BindClick([money] {
      if (money.claimed || money.yesterday < 1) return Msg::ShowMsgErr("昨日没有可领取的压岁钱哦");
      ServerAPI::NewYearActivityOP(ClaimMoney, Json::Of({{"cid", money.condition}}));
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
  void Draw() override;

 private:
  int payers = 0;
};
const RegisterComponent<NYearNHDTGUI> group;

}  // namespace

void NYearNHDTGUI::OnStarted() {
  View = Get<ActivitySubUIBaseMono>();
  const Ref<Tabs> tabs = View.As<NYearNHDTGUIMono>()->mGroups;
  std::vector<std::string> names;
  for (int size = 1; !GroupGoals(size, 0).empty(); ++size) names.push_back(Format("第{}档", size));
  tabs->SetCaptions(names);
  tabs->Open([this](int) { Draw(); });
  GameDelegateMgr::RegCommonActivityChange(*this, [this](int id) {
    if (id == CommonActivityData::NyearTG_ID) Draw();
  });
  ServerAPI::NewYearActivityOP(Payers, Json::Of({{"cid", 0}}), {*this, [this, tabs, groups = names.size()](const Reply& reply) {
                                 if (!reply) return;
                                 payers = reply["rn"].Int();
                                 int first = 0;
                                 while (first < static_cast<int>(groups) && !AnyReady(GroupGoals(first + 1, payers))) ++first;
                                 tabs->Choose(first < static_cast<int>(groups) ? first : 0);
                               }});
}

void NYearNHDTGUI::Draw() {
  const NYearNHDTGUIMono& panel = *View.As<NYearNHDTGUIMono>();
  const auto& records = GameCache::GameUserInfo->CommonActivityDataList;
  const auto record = records.find(CommonActivityData::NyearTG_ID);
  panel.RechargeNum->Set(Format("我已充值：{}钻石", record == records.end() ? 0 : ToInt(record->second.canDraw)));
  panel.RechargePerson->Set(Format("已有{}人充值", payers));
  std::vector<Goal> goals = GroupGoals(panel.mGroups->Chosen() + 1, payers);
  SortGoals(goals);
  panel.mTaskContent->SetOnInitializeItem([goals](const Ref<SceneObject>& node, int index) {
    const Goal& goal = goals[static_cast<size_t>(index)];
    TaskBaseMono& row = *node->Get<TaskBaseMono>();
    row.Fill(goal, {});
    row.mClaim->Show(goal.Is(), [id = goal.id] { ServerAPI::NewYearActivityOP(ClaimGroup, Json::Of({{"cid", id}})); },
                     [] { Screens::Open("RechargeUI"); });
  });
  panel.mTaskContent->Init(static_cast<int>(goals.size()));
}
