/*
 * Answers a change of armour only by passing its own name to Pending.
 */
#include "character/HujiaController.h"

#include "engine/base/log.h"

void HujiaController::ChangeHujia(const CharacterEquip*) { Pending("HujiaController::ChangeHujia"); }
