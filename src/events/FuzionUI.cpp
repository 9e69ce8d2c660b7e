#include "events/FuzionUI.h"

#include "data/EventTimes.h"
#include "ui/Screens.h"

static const RegisterComponent<FuzionUIMono> view;
static const Screens::Is screen("FuzionUI", [](int) { FuzionUI::Show(); });

void FuzionUI::OnStarted() {
  const ActivityTime* const event = RunningEvent(ActivityTimeType::大乱斗);
  View->Text_TopTimetime->Set(event ? EventDates(*event) : std::string());
  View->Back->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->TopEliteBtn->BindClick([] { Screens::Open("LdTopUI"); });
  View->FightFighting->BindClick([this] {
    Screens::Open("LuanDouGameList");
    Close();
  });
  OpenAnimation();
}
