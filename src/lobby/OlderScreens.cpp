// Screens of earlier versions, by the names that patches and templates may still use: what does their job now.
#include "core/MapAction.h"
#include "ui/Screens.h"

namespace {

void City(int) { MapAction::EnterZhucheng(); }

const Screens::Is oldest("ZhuchengUIOld", City);

}  // namespace
