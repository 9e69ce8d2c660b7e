// Screens of earlier versions, by the names that patches and templates may still use: what does their job now.
#include "fight/flow/MapAction.h"
#include "ui/Screens.h"

namespace {

void City(int) { MapAction::EnterZhucheng(); }

const Screens::Is oldest("ZhuchengUIOld", City), brawl("LdFourTishiUI", [](int) { Screens::Open("FuzionUI"); });

}  // namespace
