// Screens of earlier versions, by the names that patches and templates may still use: what does their job now.
#include "fight/flow/MapAction.h"
#include "ui/Screens.h"

namespace {

void Match(int) { MapAction::EnterMatchScene(); }
void City(int) { MapAction::EnterZhucheng(); }

const Screens::Is clock("MarryUI", Match), oldest("ZhuchengUIOld", City),
    brawl("LdFourTishiUI", [](int) { Screens::Open("FuzionUI"); });

}  // namespace
