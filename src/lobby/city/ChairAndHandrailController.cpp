#include "lobby/city/ChairAndHandrailController.h"

static const RegisterComponent<ChairAndHandrailController> registered;

int ChairAndHandrailController::Take() {
  for (int place = 0; place < static_cast<int>(SitPoints.size()); ++place)
    if (SitIndexList.insert(place).second) return place;
  return -1;
}
