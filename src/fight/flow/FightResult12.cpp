#include "fight/flow/FightResult12.h"

#include "core/GameCache.h"
#include "engine/base/log.h"

// Nobody waits in a fight that is over.
void FightResult12::Show() {
  Pending("FightResult12::Show");
  GameCache::LeaveFight();
}
