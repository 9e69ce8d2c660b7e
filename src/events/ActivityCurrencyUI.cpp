#include "events/ActivityCurrencyUI.h"

#include "core/GameCache.h"
#include "data/EventTimes.h"
#include "ui/Screens.h"

static const RegisterComponent<ActivityCurrencyUIMono> view;
static const Screens::Is screen("ActivityCurrencyUI", ActivityCurrencyUI::Show);

void ActivityCurrencyUI::OnStarted() {
  View->mBackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  std::string name = "活动", dates;
  for (const ActivityTime& event : GameCache::actTimes)
    if (event.Type == type) name = event.Name, dates = EventDates(event);
  View->mName->Set(name);
  View->mTime->Set(dates);
  View->mPanels->Open(PanelHost::Running(
      [this](const ActivityTime& event) { return type == General ? event.Independent != 1 : event.Type == type; }));
  OpenAnimation();
}
