// Collect something, and open one chest after the other.
#include "events/RewardBox.h"
#include "events/TaskPanel.h"

#include "core/GameCache.h"
#include "ui/ItemFacts.h"

namespace {

// A chest, and the way to it from the one before.
class ActivityCumulativeCollectionBoxMono : public UIMonoBase {
 public:
  Ref<RewardBox> mBox;
  Ref<Image> mBgFillImage;
  FIELDS_AFTER(UIMonoBase, mBox, mBgFillImage)
};
const RegisterComponent<ActivityCumulativeCollectionBoxMono> box;

class ActivityCumulativeCollectionMono : public ActivitySubUIBaseMono {
 public:
  Ref<Text> mCurCollectNum, mNextCollectNum;
  Ref<Image> mIcon;
  std::vector<Ref<ActivityCumulativeCollectionBoxMono>> mBoxes;
  FIELDS_AFTER(ActivitySubUIBaseMono, mCurCollectNum, mNextCollectNum, mIcon, mBoxes)
};
const RegisterComponent<ActivityCumulativeCollectionMono> view;

class ActivityCumulativeCollectionUI : public TaskPanel {
 protected:
  void Draw() override {
    const std::vector<Goal> goals = Tasks().All();
    ActivityCumulativeCollectionMono& panel = *View.As<ActivityCumulativeCollectionMono>();
    int before = 0;
    for (size_t i = 0; i < panel.mBoxes.size(); ++i) {
      panel.mBoxes[i]->Object().SetActive(i < goals.size());
      if (i >= goals.size()) continue;
      const Goal& goal = goals[i];
      panel.mBoxes[i]->mBox->Show(goal, [tasks = Tasks(), id = goal.id] { tasks.Claim(id); });
      const int way = goal.aim - before;
      panel.mBoxes[i]->mBgFillImage->SetFill(way > 0 ? static_cast<float>(goal.now - before) / static_cast<float>(way)
                                                     : 1);
      before = goal.aim;
    }
    panel.mIcon->Object().SetActive(!goals.empty());
    if (goals.empty()) return panel.mNextCollectNum->Set("所有活动都已经完成！");
    const auto fields = Split(goals.back().condition, Commas);
    const int item = fields.size() > 1 ? ToInt(fields[1]) : 0, now = goals.back().now;
    const std::string name = ItemFacts::Name(item);
    if (auto icon = ItemFacts::Icon(item)) panel.mIcon->SetSprite(std::move(icon));
    panel.mCurCollectNum->Set(Format("已收集{}：<color=#E27C16>{}</color>", name, now));
    const auto next = std::ranges::find_if(goals, [now](const Goal& goal) { return now < goal.aim; });
    panel.mNextCollectNum->Set(next == goals.end() ? std::string("所有活动都已经完成！")
                                                   : Format("再收集{}个{}，就能打开下一个宝箱", next->aim - now, name));
  }
};
const RegisterComponent<ActivityCumulativeCollectionUI> panel;

}  // namespace
