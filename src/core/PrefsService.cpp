/*
 * Reports music as on, after passing its own name to Pending.
 */
#include "core/PrefsService.h"

#include "engine/base/log.h"

bool PrefsService::getMusic() {
  Pending("PrefsService::getMusic");
  return true;
}
