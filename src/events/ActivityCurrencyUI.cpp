/*
 * Shows the panels of the running events of one kind, or with General those of mixed kinds, in a
 * bundle that depends on the kind. Show puts the kind into the window's type, and InitActivityData
 * takes title, dates and panels from it, so type must be set before OnStarted runs.
 */
#include "events/ActivityCurrencyUI.h"

#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "ui/Screens.h"

static const RegisterComponent<ActivityCurrencyUIMono> view;
static const Screens::Is screen("ActivityCurrencyUI", ActivityCurrencyUI::Show);

void ActivityCurrencyUI::Show(int vActivityType) {
  Open(GetActivityMainUI(vActivityType), [=](ActivityCurrencyUI& window) { window.type = vActivityType; });
}

std::string ActivityCurrencyUI::GetActivityMainUI(int vActivityType) {
  switch (static_cast<ActivityTimeType>(vActivityType)) {
    case ActivityTimeType::劳动节活动:
      return "Act51UI";
    case ActivityTimeType::六一节活动:
      return "Act61UI";
    case ActivityTimeType::情人节活动:
      return "actvalentineui";
    default:
      return "activitycurrencyui";
  }
}

void ActivityCurrencyUI::OnStarted() {
  View->mBackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  InitActivityData();
  Slides(View->mLiftBg, {-250, 0}, 0.4f, InBack, OutBack);
  OpenAnimation();
}

void ActivityCurrencyUI::InitActivityData() {
  std::string name = "活动", dates;
  // The last event of the kind wins. If none matches, the general title and empty dates stay.
  for (const ActivityTime& event : GameCache::actTimes)
    if (event.Type == type) name = event.Name, dates = EventDates(event);
  View->mName->Set(name);
  if (View->mTime) View->mTime->Set(dates);
  // Independent counts only for General; a window of one kind takes its events whatever stands
  // there.
  std::vector<PanelHost::Panel> panels = PanelHost::Running(
      [this](const ActivityTime& event) { return type == General ? event.Independent != 1 : event.Type == type; });
  if (type == General) std::ranges::copy(PanelHost::ForEverybody(), std::back_inserter(panels));
  View->mPanels->Open(std::move(panels));
}
