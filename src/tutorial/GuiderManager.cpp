/*
 * Clear hands its own name to Pending and does nothing else.
 */
#include "tutorial/GuiderManager.h"

#include "engine/base/log.h"

void GuiderManager::Clear() { Pending("GuiderManager::Clear"); }
