#include "events/ActivityCurrencyUI.h"

#include "core/GameCache.h"
#include "data/EventTimes.h"
#include "events/badges/TagRules.h"
#include "ui/Screens.h"

static const RegisterComponent<ActivityCurrencyUIMono> view;
static const Screens::Is screen("ActivityCurrencyUI", ActivityCurrencyUI::Show);
static const Screens::Is everything("ActivityUI", [](int) { ActivityCurrencyUI::Show(ActivityCurrencyUI::General); });
static const Screens::Is childrensDay("ActivityDaily61UI", [](int) {
  ActivityCurrencyUI::Show(static_cast<int>(ActivityTimeType::六一节活动));
});
static const Screens::Is newYear("NewYearActsUI",
                                 [](int) { ActivityCurrencyUI::Show(static_cast<int>(ActivityTimeType::春节活动)); });

void ActivityCurrencyUI::OnStarted() {
  View->mBackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  constexpr int Chests = 2;  // the tab
  const int first = type == OnlineGifts ? Chests : 0;
  if (first) type = General;
  std::string name = "活动", dates;
  for (const ActivityTime& event : GameCache::actTimes)
    if (event.Type == type) name = event.Name, dates = EventDates(event);
  View->mName->Set(name);
  View->mTime->Set(dates);
  std::vector<PanelHost::Panel> panels;
  if (type == General)
    panels = {{"等级礼包", "actgrade", 0, TagRules::LevelGift},
              {"每月签到", "actsign", 0, TagRules::MonthlySignIn},
              {"在线宝箱", "onlinegiftboxui"}};
  for (PanelHost::Panel& panel : PanelHost::Running(
           [this](const ActivityTime& event) { return type == General ? event.Independent != 1 : event.Type == type; }))
    panels.push_back(std::move(panel));
  View->mPanels->Open(std::move(panels), first);
  OpenAnimation();
}
