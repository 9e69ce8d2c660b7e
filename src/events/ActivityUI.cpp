#include "events/ActivityUI.h"

#include "data/ActivityRows.h"
#include "engine/scene/tween.h"
#include "events/EventWindow.h"
#include "events/Goals.h"
#include "ui/Screens.h"

static const RegisterComponent<ActivityUIMono> view;
static const Screens::Is screen("ActivityUI", [](int) { ActivityUI::Show(); });

bool ActivityUI::TagGrade() { return AnyReady(LevelGifts()); }

void ActivityUI::OnStarted() {
  EventWindow::WaitToEnable(View->Back);
  View->Back->BindClick([this] { CloseAnimation([this] { Close(); }); });
  std::vector<PanelHost::Panel> panels = PanelHost::ForEverybody();
  std::ranges::copy(PanelHost::Running([](const ActivityTime& event) { return event.Independent != 1; }),
                    std::back_inserter(panels));
  View->mPanels->Open(std::move(panels), TagGrade() ? 0 : -1);
  OpenAnimation();
}

void ActivityUI::OpenAnimation(std::function<void()> callBack) {
  Tween::Scale(Object(), 1, 0.3f).From(0.01f);
  OpenByFade(0.6f, std::move(callBack));
}

void ActivityUI::CloseAnimation(std::function<void()> callBack) {
  Tween::FadeGroup(Object(), 0, 0.3f);
  CloseByScale(std::move(callBack));
}
