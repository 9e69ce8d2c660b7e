// The small panels of the New Year: what fights bring, lucky money, and recharging together.
#include "events/TaskBaseMono.h"
#include "events/TaskPanel.h"
#include "events/badges/UITag.h"
#include "events/newyear/NewYear.h"

#include "core/Debuger.h"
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
#include "ui/UITool.h"

namespace {

// Drives three panels: one shows the rewards of fights, one the lucky money, and one the goals of
// recharging together. The first is filled once; the other two draw themselves from the player's
// record and do so again whenever a change of their own part is reported. The last also needs the
// number of payers from the server, and its tabs appear only after that reply. Claims go out with
// the numbers of this enum, which the server has to know, so they must not be renumbered.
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
    // The loop runs to the end on purpose of the result: if several rows have this panel's type,
    // the last one gives the rewards. Without one the content stays as it is.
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
    // Reports come for other parts too, so the id is checked before drawing.
    GameDelegateMgr::RegCommonActivityChange(*this, [this](int id) {
      if (id != CommonActivityData::NyearYSQ_ID) return;
      Draw();
      Debuger::Log("{}", id);
    });
    Draw();
  }

 private:
  // Reads everything anew and binds the button again, so it can be called at any time after the
  // start.
  void Draw() {
    const LuckyMoney money = LuckyMoney::Now();
    const CommonActivityData& own = RecordOf(CommonActivityData::NyearYSQ_ID);
    Debuger::Log("parm1List:{}parm2List:{}", own.canDraw, own.hasDraw);
    // Only for the log. Without a row for lucky money there is nothing to look up.
    if (const ActivityCondition* const row = GameCache::actConditions.Find(money.condition)) {
      constexpr int Kind = CommonActivityData::NyearIDAdd + CommonActivityData::NyearYSQ_ID;
      Debuger::Log("_myHasNum:{}_myNeedNum{}", UITool::GetConditionCurNum(row->Param, Kind),
                   UITool::GetConditionTargetNum(row->Param, Kind));
    }
    NYearYSQUIMono& panel = *Get<NYearYSQUIMono>();
    panel.Msg->Set(Format("活动期间每日消耗的{}%钻石可计入压岁钱，存放压岁钱的上限为{}。次日领取昨日的压岁钱",
                          money.percent, money.most));
    // 30 of 100 fill 0.3 of the bar. The lower bound of 1 keeps a missing limit of 0 from dividing
    // by zero.
    panel.ToDayYSQ_JDTField->SetFill(static_cast<float>(money.today) / static_cast<float>(std::max(1, money.most)));
    panel.ToDayYSQ_JDTValue->Set(Format("{}/{}", money.today, money.most));
    panel.YesterdayYSQ_Num->Set(std::to_string(money.yesterday));
    // Something waits only if it is not claimed and more than 0. The picture and the click both
    // follow this one value.
    const bool waits = !money.claimed && money.yesterday > 0;
    panel.YesterdayYSQ_Bg->SetSprite(waits ? 0 : 1);
    // The handler keeps the values of this Draw. The button also answers when nothing waits, but
    // then with a message and without a request.
    panel.YesterdayYSQ_GetBtn->BindClick([waits, id = money.condition] {
      if (!waits) return ::Msg::ShowMsgErr("昨日没有可领取的压岁钱哦");
      // The panel is not changed here; it is drawn again when the change of the record is
      // reported.
      ServerAPI::YSQOP(ClaimMoney, id);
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

// Groups are numbered from 1, as SubType has them, while tabs count from 0; the methods convert
// between the two.
class NYearNHDTGUI : public TaskPanel {
 public:
  void OnStarted() override;

 protected:
  void CreateItems() override;

 private:
  void CreateMenu();
  static void CreateOneItem(TaskBaseMono& row, const Goal& goal);
  // Stays 0 until the server has answered. Until then no goal can count its people as reached,
  // unless it asks for none.
  int payers = 0;
};
const RegisterComponent<NYearNHDTGUI> group;

}  // namespace

void NYearNHDTGUI::OnStarted() {
  View = Get<ActivitySubUIBaseMono>();
  if (const ActivityTime* const event = GameCache::actTimes.Find(View->mMainActivityId))
    View->mActTime->Set(EventDates(*event));
  // Clears the tabs before the first drawing, so that no group is chosen yet and CreateItems shows
  // only the figures above an empty list.
  View.As<NYearNHDTGUIMono>()->mGroups->SetCaptions({});
  CreateItems();
  GameDelegateMgr::RegCommonActivityChange(*this, [this](int id) {
    if (id != CommonActivityData::NyearTG_ID) return;
    CreateItems();
    Debuger::Log("{}", id);
  });
  // If this fails, CreateMenu is not called and the list stays empty.
  ServerAPI::DTGOP(Payers, 0, {*this, [this](const Reply& reply) {
                                 if (!reply) return;
                                 payers = reply["rn"].Int();
                                 Debuger::Log("活动期间团购人数:{}", payers);
                                 // Stored before CreateMenu, which reports a change at its end;
                                 // whoever reads the number then gets the new one.
                                 CommonActivityData::_newyearrn = payers;
                                 CreateMenu();
                               }});
}

// One tab for each size of groups, by the first row of it. The first one with something to collect is open.
void NYearNHDTGUI::CreateMenu() {
  const Ref<Tabs> tabs = View.As<NYearNHDTGUIMono>()->mGroups;
  std::vector<std::string> names;
  std::optional<int> ready;
  for (const ActivityCondition& row : GameCache::actConditions) {
    // The next group expected. Rows with the groups 1, 1, 2, 2, 3 give three tabs, each from its
    // first row. With 1 and 3 only the first gets a tab, so the numbers must rise without a gap in
    // the order of the rows.
    const int size = static_cast<int>(names.size()) + 1;
    if (row.Type != View->mActivityId || row.SubType != size) continue;
    names.push_back(Format("团购{}人", GroupRule::Of(row.ID).people));
    // Kept as the index of the tab, so one below the group's number. Later groups do not replace
    // it.
    if (!ready && AnyReady(GroupGoals(size, payers))) ready = size - 1;
  }
  tabs->SetCaptions(names);
  // A tab may have no dot. The last argument is the group's number, so each dot looks at its own
  // group.
  for (int i = 0; i < static_cast<int>(names.size()); ++i)
    if (const Ref<UITag> dot = tabs->Tab(i)->Object().GetBelow<UITag>()) dot->Watch(TagEnum::首充团购, -1, i + 1);
  GameDelegateMgr::CallNewYearActChange(CommonActivityData::NyearTG_ID);
  // Opens the first tab if nothing can be collected. From here on a choice of tab draws the list.
  tabs->Open([this](int) { CreateItems(); }, ready.value_or(0));
}

void NYearNHDTGUI::CreateItems() {
  const NYearNHDTGUIMono& panel = *View.As<NYearNHDTGUIMono>();
  panel.RechargeNum->Set(Format("我已充值：{}钻石", OwnRecharge()));
  panel.RechargePerson->Set(Format("已有{}人充值", payers));
  const CommonActivityData& own = RecordOf(CommonActivityData::NyearTG_ID);
  Debuger::Log("parm1List:{}parm2List:{}", own.canDraw, own.hasDraw);
  const int group = panel.mGroups->Chosen() + 1;  // 0: none yet
  std::vector<Goal> goals = group > 0 ? GroupGoals(group, payers) : std::vector<Goal>();
  // False sorts before true, so goals not yet claimed come first, and within both parts the
  // smaller id.
  std::ranges::sort(goals, {}, [](const Goal& goal) { return std::pair(goal.claimed, goal.id); });
  // The callback has its own copy of the goals, because rows are filled after this method has
  // returned.
  panel.mTaskContent->SetOnInitializeItem([goals](const Ref<SceneObject>& node, int index) {
    CreateOneItem(*node->Get<TaskBaseMono>(), goals[static_cast<size_t>(index)]);
  });
  panel.mTaskContent->Init(static_cast<int>(goals.size()));
  // Back to the top after each drawing, also after one that a change of the record caused.
  panel.mTaskContent->setUpdateRectItem(0);
}

void NYearNHDTGUI::CreateOneItem(TaskBaseMono& row, const Goal& goal) {
  row.Fill(goal, {});
  // With 500 diamonds asked and 300 recharged, 200 are missing. At 0 or below the line is left
  // empty.
  const int missing = GroupRule::Of(goal.id).diamonds - OwnRecharge();
  row.mCurAndTargetText->Set(missing > 0 ? Format("还需要充值{}钻石", missing) : std::string());
  // The first action claims this goal by its id and passes the button's callback on to the
  // request; the second leads to the recharge screen.
  row.mClaim->Show(
      goal.Is(), [id = goal.id](OnReply then) { ServerAPI::DTGOP(ClaimGroup, id, std::move(then)); },
      [] { Screens::Open("RechargeUI"); });
}
