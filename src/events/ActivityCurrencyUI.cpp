#include "events/ActivityCurrencyUI.h"

#include "core/GameCache.h"
#include "data/EventTimes.h"
#include "events/badges/TagRules.h"
#include "ui/Screens.h"

static const RegisterComponent<ActivityCurrencyUIMono> view;
static const Screens::Is screen("ActivityCurrencyUI", ActivityCurrencyUI::Show);
static const Screens::Is levels("ActivityUI", [](int) { ActivityCurrencyUI::Show(ActivityCurrencyUI::LevelGifts); });
static const Screens::Is childrensDay("ActivityDaily61UI", [](int) {
  ActivityCurrencyUI::Show(static_cast<int>(ActivityTimeType::六一节活动));
});
static const Screens::Is newYear("NewYearActsUI",
                                 [](int) { ActivityCurrencyUI::Show(static_cast<int>(ActivityTimeType::春节活动)); });

void ActivityCurrencyUI::OnStarted() {
  View->mBackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  const bool atGifts = type == LevelGifts;
  if (atGifts) type = General;
  std::string name = "活动", dates;
  for (const ActivityTime& event : GameCache::actTimes)
    if (event.Type == type) name = event.Name, dates = EventDates(event);
  View->mName->Set(name);
  View->mTime->Set(dates);
  std::vector<PanelHost::Panel> panels = PanelHost::Running(
      [this](const ActivityTime& event) { return type == General ? event.Independent != 1 : event.Type == type; });
  const auto events = static_cast<int>(panels.size());
  if (type == General)
    panels.insert(panels.end(), {{"等级礼包", "actgrade", 0, TagRules::LevelGift},
                                 {"每月签到", "actsign", 0, TagRules::MonthlySignIn}});
  View->mPanels->Open(std::move(panels), atGifts ? events : 0);
  OpenAnimation();
}
