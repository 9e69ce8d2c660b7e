// Collect something, and open one chest after the other.
#include "events/RewardBox.h"
#include "events/TaskPanel.h"

#include "core/Debuger.h"
#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "economy/GetItemUI.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"

namespace {

// A chest, and the way to it from the one before. The last one looks better.
class ActivityCumulativeCollectionBoxMono : public UIMonoBase {
 public:
  Ref<RewardBox> mBox;
  Ref<Image> mBgImage, mBgFillImage;
  FIELDS_AFTER(UIMonoBase, mBox, mBgImage, mBgFillImage)
};
const RegisterComponent<ActivityCumulativeCollectionBoxMono> box;

class ActivityCumulativeCollectionMono : public ActivitySubUIBaseMono {
 public:
  Ref<Text> mCurCollectNum, mNextCollectNum;
  Ref<Image> mIcon;
  Ref<UIWarpContent> mBoxListContent;
  FIELDS_AFTER(ActivitySubUIBaseMono, mCurCollectNum, mNextCollectNum, mIcon, mBoxListContent)
};
const RegisterComponent<ActivityCumulativeCollectionMono> view;

// CreateItems fetches the goals once and gives the same copy to both halves, so the chests and the
// texts above them agree. RefreshShow fills the list of chests, and UpFill tells what was
// collected and how much is missing for the next chest.
class ActivityCumulativeCollectionUI : public TaskPanel {
 protected:
  void CreateItems() override;

 private:
  void RefreshShow(const std::vector<Goal>& goals) const;
  void UpFill(const std::vector<Goal>& goals) const;
};
const RegisterComponent<ActivityCumulativeCollectionUI> panel;

}  // namespace

void ActivityCumulativeCollectionUI::CreateItems() {
  const std::vector<Goal> goals = Tasks().All();
  RefreshShow(goals);
  UpFill(goals);
}

// Begins with the first that wasn't taken.
void ActivityCumulativeCollectionUI::RefreshShow(const std::vector<Goal>& goals) const {
  constexpr int InSight = 4;
  UIWarpContent& list = *View.As<ActivityCumulativeCollectionMono>()->mBoxListContent;
  const auto count = static_cast<int>(goals.size());
  // Tasks and goals are captured by value, because rows are filled and chests clicked after this
  // method has returned.
  list.SetOnInitializeItem([tasks = Tasks(), goals](const Ref<SceneObject>& node, int index) {
    const auto place = static_cast<size_t>(index);
    const Goal& goal = goals[place];
    // Each aim counts from the start, so a chest's own stretch is the difference to the one
    // before. With aims 10 and 30 and 15 collected, the second bar is (15 - 10) / 20 = 0.25 full.
    // A stretch of 0 or less would divide badly and is shown as full.
    const int before = place ? goals[place - 1].aim : 0, way = goal.aim - before;
    const bool last = place + 1 == goals.size();
    ActivityCumulativeCollectionBoxMono& box = *node->Get<ActivityCumulativeCollectionBoxMono>();
    // The bool serves as the number of the sprite: 1 for the last chest, 0 for the others.
    box.mBgImage->SetSprite(last);
    box.mBgFillImage->SetSprite(last);
    box.mBgFillImage->SetFill(way > 0 ? static_cast<float>(goal.now - before) / static_cast<float>(way) : 1);
    box.mBox->Show(goal, [tasks, id = goal.id](OnReply then) { tasks.Claim(id, std::move(then)); });
    box.mBox->mOpened->BindClick([] { Msg::ShowMsgErr("已领取该奖励！"); });
    // Just a chest that can't be claimed yet shows its rewards on a click. The goal is copied, as
    // the click comes later.
    if (goal.Is() == ClaimState::Going)
      box.mBox->mClosed->BindClick([goal] {
        Debuger::Log("mActivityConditionId:{}RewardShow{}", goal.id, GameCache::actConditions[goal.id].RewardShow);
        GetItemUI::Preview(goal.rewards);
      });
  });
  list.Init(count);
  // If all were taken, this equals the number of goals, which the clamp below brings back into the
  // list.
  const auto next = std::ranges::find(goals, false, &Goal::claimed) - goals.begin();
  // With 10 goals the list starts at 10 - 4 - 1 = 5 at the latest, even if the first untaken one
  // is at 7. The inner max keeps the upper bound from falling below 0, which clamp doesn't allow.
  list.setUpdateRectItem(std::clamp(static_cast<int>(next), 0, std::max(0, count - InSight - 1)));
  Debuger::Log("mBoxListContent:{}", list.scroll->content->AnchoredPosition().x);
}

void ActivityCumulativeCollectionUI::UpFill(const std::vector<Goal>& goals) const {
  const ActivityCumulativeCollectionMono& shown = *View.As<ActivityCumulativeCollectionMono>();
  // The item is the second field of the last goal's condition, and the last goal's progress stands
  // for all. This holds as long as the goals of one event collect the same item.
  const auto fields = Split(goals.empty() ? std::string_view() : std::string_view(goals.back().condition), Commas);
  const int item = fields.size() > 1 ? ToInt(fields[1]) : 0, now = goals.empty() ? 0 : goals.back().now;
  const std::string name = ItemFacts::Name(item);
  if (auto icon = ItemFacts::Icon(item)) shown.mIcon->SetSprite(std::move(icon));
  // Without goals, or with a condition that names no item, the item is 0, and the icon is hidden
  // if there is no such item.
  shown.mIcon->Object().SetActive(ItemFacts::Exists(item));
  shown.mCurCollectNum->Set(Format("已收集{}：<color=#E27C16>{}</color>", name, now));
  // The first aim still above the number: with 15 collected and aims 10 and 30, 15 more are asked
  // for. An aim met exactly counts as reached.
  const auto next = std::ranges::find_if(goals, [now](const Goal& goal) { return now < goal.aim; });
  shown.mNextCollectNum->Set(next == goals.end() ? std::string("所有活动都已经完成！")
                                                 : Format("再收集{}个{}，就能打开下一个宝箱", next->aim - now, name));
}
