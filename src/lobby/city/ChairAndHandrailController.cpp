/*
 * Registers each seat under its ID and hands out its places, the lowest free index first.
 */
#include "lobby/city/ChairAndHandrailController.h"

#include "lobby/city/NearOutline.h"

static const RegisterComponent<ChairAndHandrailController> registered;

void ChairAndHandrailController::OnCreated() {
  ChairAndHandrails[ID] = this;
  Object().Add<NearOutline>()->width = 0.005f;
}

int ChairAndHandrailController::Take() {
  for (int place = 0; place < static_cast<int>(SitPoints.size()); ++place)
    if (SitIndexList.insert(place).second) return place;
  return -1;
}
