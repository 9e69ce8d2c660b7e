#include "events/FuzionUI.h"

#include "data/EventTimes.h"
#include "data/FunctionOpenData.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<FuzionUIMono> view;
static const Screens::Is screen("FuzionUI", [](int) { FuzionUI::Show(); });

void FuzionUI::OnStarted() {
  const ActivityTime* const event = RunningEvent(ActivityTimeType::大乱斗);
  View->Text_TopTimetime->Set(event ? EventDates(*event) : std::string());
  View->Back->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->TopEliteBtn->BindClick([] { Screens::Open("LdTopUI"); });
  View->FightFighting->BindClick([this] {
    Close();
    UITool::GetGotoByFunctionType(FunctionType::大乱斗);
  });
  OpenAnimation();
}
