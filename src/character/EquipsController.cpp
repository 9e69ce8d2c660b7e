/*
 * Each method here passes its own name to Pending, without regard to weapon ids or layers.
 */
#include "character/EquipsController.h"

#include "engine/base/log.h"

void EquipsController::ShopWeapon(int, int) { Pending("EquipsController::ShopWeapon"); }
void EquipsController::ZhuchengWeapon(int, int) { Pending("EquipsController::ZhuchengWeapon"); }
// Alone among them it hands a callback along, so whether `built` runs is up to Pending.
void EquipsController::DazhaohuWeapon(int, int, std::function<void(int)> built) {
  Pending("EquipsController::DazhaohuWeapon", built);
}
void EquipsController::GenerateWeapon(int, int) { Pending("EquipsController::GenerateWeapon"); }
void EquipsController::BeizhanWeapon(int) { Pending("EquipsController::BeizhanWeapon"); }
void EquipsController::DTSBeizhan() { Pending("EquipsController::DTSBeizhan"); }
void EquipsController::SetIKEnable(bool) { Pending("EquipsController::SetIKEnable"); }
