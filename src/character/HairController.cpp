#include "character/HairController.h"

void HairController::SetDZHArmsType(int weaponKind) {
  constexpr int FirstKind = 10100;
  animator->Set("DZHWeaponType", weaponKind - FirstKind);
  animator->Trigger("DaZhaoHu");
}
