// The lobby's row of events that have a window of their own, in the order in which they began.
#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "engine/ui/rect.h"
#include "events/badges/UITag.h"
#include "ui/UIService.h"
#include "ui/UITool.h"
#include "ui/UIWrapper.h"

namespace {

// On each of its buttons: the kind of event that this one opens.
class ActivityData : public Component {
 public:
  ActivityTimeType mType = ActivityTimeType::劳动节活动;
  std::string icon;
  FIELDS(mType, icon)
};
const RegisterComponent<ActivityData> button;

class ZhuChengSingleActivityBtnMgr : public Component {
 public:
  void OnStarted() override;
  FIELDS()

 private:
  static std::vector<const ActivityTime*> InitActData();  // what runs, the oldest first
  void InitBntShow(const std::vector<const ActivityTime*>& running);
  void ActivityTimeChangeCallBack();
  std::vector<Vec2> _m_btnPosList;  // where the buttons are at first: places for those that show
};
const RegisterComponent<ZhuChengSingleActivityBtnMgr> row;

}  // namespace

void ZhuChengSingleActivityBtnMgr::OnStarted() {
  for (const Ref<ActivityData>& each : Object().AllBelow<ActivityData>()) {
    UIWrapper& node = *each->Object().GetOrAdd<UIWrapper>();
    node.BindClick([type = static_cast<int>(each->mType)] { UIToolForActivity::GotoActivity(type); });
    node["Icon"]->SetSprite(UIService::GetUISprite(each->icon));
    _m_btnPosList.push_back(each->Object().GetRect()->AnchoredPosition());
  }
  GameDelegateMgr::RegActivityTimeChange(*this, [this] { ActivityTimeChangeCallBack(); });
  ActivityTimeChangeCallBack();
}

void ZhuChengSingleActivityBtnMgr::ActivityTimeChangeCallBack() { InitBntShow(InitActData()); }

std::vector<const ActivityTime*> ZhuChengSingleActivityBtnMgr::InitActData() {
  std::vector<const ActivityTime*> running;
  for (const ActivityTime& event : GameCache::actTimes)
    if (Runs(event)) running.push_back(&event);
  std::ranges::sort(
      running, {}, [](const ActivityTime* event) { return std::pair(TimeAction::Parse(event->StartTime), event->ID); });
  return running;
}

void ZhuChengSingleActivityBtnMgr::InitBntShow(const std::vector<const ActivityTime*>& running) {
  const std::vector<Ref<ActivityData>> buttons = Object().AllBelow<ActivityData>();
  for (const Ref<ActivityData>& each : buttons) each->Object().SetActive(false);
  size_t next = 0;
  for (const ActivityTime* const event : running) {
    const auto found = std::ranges::find(buttons, static_cast<ActivityTimeType>(event->Type), &ActivityData::mType);
    if (found == buttons.end()) continue;
    const size_t place = next++;  // a kind that runs twice leaves the second one free
    SceneObject& node = (*found)->Object();
    if (node.ActiveSelf() || place >= _m_btnPosList.size()) continue;
    node.GetRect()->SetAnchoredPosition(_m_btnPosList[place]);
    node.SetActive(true);
    if (const Ref<UITag> dot = node.GetBelow<UITag>(); dot && dot->tagEnum == TagEnum::活动通用)
      dot->Watch(TagEnum::活动通用, event->ID);
  }
}
