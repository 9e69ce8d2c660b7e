/*
 * Puts the panels for everybody and those of the running events into one list and hands it to the
 * panel host. The two static checks need no open window.
 */
#include "events/ActivityUI.h"

#include "data/ActivityRows.h"
#include "events/Goals.h"
#include "events/daily/MonthSign.h"
#include "ui/Screens.h"

static const RegisterComponent<ActivityUIMono> view;
static const Screens::Is screen("ActivityUI", [](int) { ActivityUI::Show(); });

bool ActivityUI::TagGrade() { return AnyReady(LevelGifts()); }
bool ActivityUI::TagSign() { return !MonthSign::Now().today; }

void ActivityUI::Show() { Open("activity", {}, {.once = true}); }

void ActivityUI::OnStarted() {
  WaitToEnable(View->Back);
  View->Back->BindClick([this] { CloseByShrinking([this] { Close(); }); });
  // These go in first and the events are appended, so the order of the list is fixed here.
  std::vector<PanelHost::Panel> panels = PanelHost::ForEverybody();
  std::ranges::copy(PanelHost::Running([](const ActivityTime& event) { return event.Independent != 1; }),
                    std::back_inserter(panels));
  View->mPanels->Open(std::move(panels), TagGrade() ? 0 : -1);
  OpenByGrowing();
}
