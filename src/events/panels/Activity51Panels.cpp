// The panels of May Day: tasks for being active, for recharging on many days, and two packs with a gift.
#include "events/TaskBaseMono.h"
#include "events/TaskPanel.h"

#include "data/ActivityRows.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/ShopRows.h"
#include "engine/ui/rect.h"
#include "figures/TryOn.h"
#include "net/ZOBRSDKManager.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UITool.h"

namespace {

// A number above the tasks
class CountedTasksMono : public TaskPanelMono {
 public:
  Ref<Text> mActCurNum;
  FIELDS_AFTER(TaskPanelMono, mActCurNum)
};
const RegisterComponent<CountedTasksMono> counted;

// The base makes the task rows first. The total above them is then written anew each time the
// items are created, so it keeps up with the progress.
class Activity51huoyueduUI : public StillTaskPanel {
 protected:
  void CreateItems() override {
    StillTaskPanel::CreateItems();
    View.As<CountedTasksMono>()->mActCurNum->Set(
        Format("累计活跃度：{}", UITool::GetConditionCurNum("81,100", CommonActivityData::Activity51_ID)));
  }
};
const RegisterComponent<Activity51huoyueduUI> liveness;

// The longest run of days stands apart.
class Activity51ContinuousRechargeMono : public CountedTasksMono {
 public:
  Ref<TaskBaseMono> mAdditionalReward;
  FIELDS_AFTER(CountedTasksMono, mAdditionalReward)
};
const RegisterComponent<Activity51ContinuousRechargeMono> rechargeView;

// Splits the goals in two: the last one gets a place of its own, and the others fill the scrolling
// list. Both parts claim through the same function.
class Activity51ContinuousRechargeUI : public TaskPanel {
 public:
  // The list is slanted: rows further down stand further to the left.
  void OnFrame() override {
    constexpr float Aside = 13, Height = 102;
    const SceneObject& content = View.As<Activity51ContinuousRechargeMono>()->mTaskContent->scroll->content->Object();
    // The card inside each row is shifted, not the row, whose own position is what the shift is
    // worked out from. So each row needs at least one child.
    for (const SceneObject* const row : content.Children()) {
      Rect& card = *row->Child(0)->GetRect();
      // Adding the content's position makes the slant follow the scrolling. A row at -204 in
      // unscrolled content is moved by -204 / 102 * 13 = -26; once the content has moved up by
      // 102, the same row is moved by -13.
      const float height = row->LocalPosition().y + content.LocalPosition().y;
      card.SetAnchoredPosition({height / Height * Aside, card.AnchoredPosition().y});
    }
  }

 protected:
  void CreateItems() override {
    std::vector<Goal> goals = Tasks().All();
    Activity51ContinuousRechargeMono& panel = *View.As<Activity51ContinuousRechargeMono>();
    panel.mAdditionalReward->Object().Parent()->SetActive(!goals.empty());  // with its frame
    if (goals.empty()) return;
    // Holds the tasks by value, as a claim comes with a later click.
    const auto claim = [tasks = Tasks()](const Goal& goal, OnReply then) { tasks.Claim(goal.id, std::move(then)); };
    // Taken from the end without sorting, so the goals have to arrive with the longest run last.
    // The check above keeps back() from an empty vector.
    const Goal longest = goals.back();
    panel.mActCurNum->Set(Format("已连续充值{}天", longest.now));
    panel.mAdditionalReward->Fill(longest, [=](OnReply then) { claim(longest, std::move(then)); });
    // Otherwise the goal would stand in the list as well. With goals for 1, 3 and 7 days, the list
    // shows 1 and 3; with a single goal it is empty.
    goals.pop_back();
    ShowGoals(*panel.mTaskContent, std::move(goals), claim);
  }
};
const RegisterComponent<Activity51ContinuousRechargeUI> recharge;

class RechargePackMono : public UIMonoBase {
 public:
  Ref<Text> mItemCount, mItemOldPrice, mItemNewPrice;
  Ref<UIWrapper> mItemReCharge;
  FIELDS_AFTER(UIMonoBase, mItemCount, mItemOldPrice, mItemNewPrice, mItemReCharge)
};
const RegisterComponent<RechargePackMono> packView;

class Activity51GotoDrawMono : public ActivitySubUIBaseMono {
 public:
  Ref<Text> mText;
  Ref<SceneObject> mRewards;
  Ref<ShowItemBaseMono> mRechargeItem;
  Ref<TryOn> mModelImage;  // the chest that the key opens
  Ref<UIWrapper> mGotoDrawBtn;
  std::vector<Ref<RechargePackMono>> mPacks;
  FIELDS_AFTER(ActivitySubUIBaseMono, mText, mRewards, mRechargeItem, mModelImage, mGotoDrawBtn, mPacks)
};
const RegisterComponent<Activity51GotoDrawMono> drawView;

// Sets itself up once, from the condition row of its activity: the row gives the text, the rewards
// and, in Reward, the ids of the packs separated by semicolons. The first extra item of the first
// pack is the key that is shown, and the button leads to where that key is used.
class Activity51GotoDrawUI : public Component {
 public:
  void OnStarted() override {
    Activity51GotoDrawMono& panel = *Get<Activity51GotoDrawMono>();
    // The first row of this type counts. Without one the panel stays as it was laid out.
    const auto row = std::ranges::find(GameCache::actConditions, panel.mActivityId, &ActivityCondition::Type);
    if (row == GameCache::actConditions.end()) return;
    panel.mText->Set(row->Dec);
    FillRewards(panel.mRewards, row->GetRewardShowDataList());
    // Ids that the table doesn't know are left out, so this may be shorter than the list in the
    // row.
    std::vector<const ::Recharge*> packs;
    for (const std::string_view id : Split(row->Reward, ";"))
      if (const ::Recharge* const pack = GameCache::Recharge.Find(std::string(id))) packs.push_back(pack);
    // With more than two packs the second place goes to the last one: a;b;c becomes a;c;c, so two
    // places show a and c.
    if (packs.size() > 2) packs[1] = packs.back();
    panel.mModelImage->ShowModel("Model/Models/BoxNpc.rs");
    for (size_t i = 0; i < panel.mPacks.size(); ++i) {
      // Places without a pack are hidden, and Fill runs just for those that have one.
      panel.mPacks[i]->Object().SetActive(i < packs.size());
      if (i < packs.size()) Fill(*panel.mPacks[i], *packs[i]);
    }
    // No pack, or a first pack without extras, means no key: its item is hidden and the button is
    // left unbound.
    const bool hasKey = !packs.empty() && !packs[0]->GetExtendItem().mData.empty();
    panel.mRechargeItem->Object().SetActive(hasKey);
    if (!hasKey) return;
    const int key = packs[0]->GetExtendItem().mData[0].ID;
    panel.mRechargeItem->Refresh(key, 1, 1);
    panel.mGotoDrawBtn->BindClick([key] { UITool::GetGotoByFunctionType(FunctionType::军备, std::to_string(key)); });
  }

 private:
  static void Fill(RechargePackMono& line, const ::Recharge& pack) {
    const auto& extras = pack.GetExtendItem().mData;
    // A pack without extras shows X0.
    line.mItemCount->Set(Format("X{}", extras.empty() ? 0 : extras[0].Num));
    line.mItemOldPrice->Set(Format("原价{}￥", pack.original));
    line.mItemNewPrice->Set(Format("{}￥", pack.Price));
    line.mItemReCharge->BindClick([id = pack.ItemId] { ZOBRSDKManager::Instance->Recharge(id); });
  }
};
const RegisterComponent<Activity51GotoDrawUI> draw;

}  // namespace
