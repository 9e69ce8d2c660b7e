/*
 * Counts the time spent looking for a match by adding up frame times, and asks the server to
 * cancel when the button is pressed.
 */
#include "lobby/marry/FightMarryUI.h"

#include "core/UtilTool.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "lobby/RoomInfoUI.h"
#include "lobby/marry/OprMarry.h"
#include "net/SocketLogic.h"
#include "ui/Screens.h"

static const RegisterComponent<FightMarryUIMono> view;
static const Screens::Is screen("FightMarryUI", [](int) { FightMarryUI::Show(); });

void FightMarryUI::Show() { Open("fightmarryui"); }

void FightMarryUI::OnStarted() {
  // The ordinary room window gives way to the search.
  if (RoomInfoUI::IsOpen()) RoomInfoUI::Instance->Close();
  View->ExcBtn->BindClick([this] {
    OprMarry::Send(OprMarry_Tpye::取消匹配, Json::Of({}), {*this, [this](const Reply& reply) {
                                                             // A refused cancel leaves the window open, as the
                                                             // search still runs.
                                                             if (!reply) return;
                                                             Close();
                                                             OprMarry::LogState();
                                                           }});
  });
}

void FightMarryUI::OnFrame() {
  // Drawn before the frame is added, and cut to whole seconds: 59.9 is passed on as 59.
  View->Time->Set(UtilTool::GetTimeFormat(static_cast<int>(nowtime), UtilTool::TimeType::分));
  nowtime += Time::Delta();
}
