/*
 * Each of these calls hands its own name to Pending and uses none of its arguments, so nothing in
 * the fighter's fields is changed directly here.
 */
#include "fight/PlayerControllerManager.h"

#include "engine/base/log.h"

void PlayerControllerManager::DTSChangeWeapon(int) { Pending("PlayerControllerManager::DTSChangeWeapon"); }
void PlayerControllerManager::InitOtherPlayer() { Pending("PlayerControllerManager::InitOtherPlayer"); }
void PlayerControllerManager::StandStill() { Pending("PlayerControllerManager::StandStill"); }
void PlayerControllerManager::ClearBuffs(bool) { Pending("PlayerControllerManager::ClearBuffs"); }
void PlayerControllerManager::UseBuffCount(int) { Pending("PlayerControllerManager::UseBuffCount"); }
