// Panels that tell of something and lead on to it.
#include "events/PanelHost.h"

#include "data/ActivityRows.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"

namespace {

// When fights bring double experience: "12:00:00-14:00:00" in its condition.
class ActivityDoubleExpMono : public ActivitySubUIBaseMono {
 public:
  Ref<Text> mDoubleTime;
  FIELDS_AFTER(ActivitySubUIBaseMono, mDoubleTime)
};
const RegisterComponent<ActivityDoubleExpMono> doubleView;

// Fills its texts once, when it starts, from two tables: the event's times by the main activity
// id, the hours of double experience by the panel's own id.
class ActivityDoubleExpUI : public Component {
 public:
  void OnStarted() override {
    constexpr size_t Time = 3;
    ActivityDoubleExpMono& panel = *Get<ActivityDoubleExpMono>();
    const ActivityTime* const event = GameCache::actTimes.Find(panel.mMainActivityId);
    const bool isNewYear = event && event->Type == static_cast<int>(ActivityTimeType::春节活动);
    if (isNewYear) panel.mActTime->Set(EventDates(*event));
    const auto row = std::ranges::find(GameCache::actConditions, panel.mActivityId, &ActivityCondition::Type);
    // Without a condition the text for the hours stays as the template has it.
    if (row == GameCache::actConditions.end()) return;
    const auto fields = Split(row->Param, ",");
    // Cut at both signs, "12:00:00-14:00:00" gives six pieces. Numbers 0, 1, 3 and 4 are hours and
    // minutes, so "12:00-14:00" is shown and the seconds are dropped.
    const auto clock = Split(fields.size() > Time ? fields[Time] : std::string_view(), "-:");
    if (clock.size() < 6) return;
    const std::string time = Format("{}:{}-{}:{}", clock[0], clock[1], clock[3], clock[4]);
    panel.mDoubleTime->Set(isNewYear ? Format("每日{}开放双倍经验", time) : time);
  }
};
const RegisterComponent<ActivityDoubleExpUI> doubleExp;

// Takes codes that others gave to the player.
class XnCDKContent : public ActivitySubUIBaseMono {
 public:
  Ref<InputField> input;
  Ref<UIWrapper> getBtn;
  FIELDS_AFTER(ActivitySubUIBaseMono, input, getBtn)
};
const RegisterComponent<XnCDKContent> codeView;

class ActivityCDKInfoUI : public Component {
 public:
  void OnStarted() override {
    Get<XnCDKContent>()->getBtn->BindClick([this] { Redeem(); });
  }

 private:
  // The code is copied before the field is cleared, so the request still has it. A second press
  // then finds the field empty and ends at the message above the request, unless something new was
  // typed.
  void Redeem() {
    constexpr int Code = 2;
    const Ref<InputField> field = Get<XnCDKContent>()->input;
    const std::string code = field->text;
    if (code.empty()) return Msg::ShowMsgErr("请输入CDKey");
    field->Set("");
    // Success is announced only for a reply that tests true; for others this handler does nothing.
    ServerAPI::GiftOP(Code, code, 0, {*this, [](const Reply& reply) {
                                        if (reply) Msg::ShowMsgSucc("CDKey兑换成功");
                                      }});
  }
};
const RegisterComponent<ActivityCDKInfoUI> codes;

}  // namespace
