#include "events/ActivityUI.h"

#include "data/EventTimes.h"
#include "events/daily/MonthSign.h"
#include "ui/Screens.h"

static const Screens::Is screen("ActivityUI", [](int) { ActivityUI::Show(); });

void ActivityUI::Show() { Open("activitycurrencyui", {}, {.once = true}); }

void ActivityUI::OnStarted() {
  View->mBackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->mName->Set("福利");
  View->mTime->Set("");
  std::vector<PanelHost::Panel> panels = {{"等级礼包", "actgrade"}, {"每月签到", "actsign"}, {"在线宝箱", "onlinegiftboxui"}};
  for (PanelHost::Panel& event : PanelHost::Running([](const ActivityTime& row) { return row.Independent != 1; }))
    panels.push_back(std::move(event));
  const int first = AnyReady(LevelGifts()) ? 0 : 1;
  View->mPanels->Open(std::move(panels), first);
  OpenAnimation();
}
