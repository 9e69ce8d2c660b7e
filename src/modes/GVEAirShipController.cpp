/*
 * Gives each monster that attacks a fighter its own place around him, and turns the ship's guns. A
 * place is worked out once, from the fighter's position and facing at that moment, and kept under
 * fighter and monster, so later calls return the same point. The guns are gathered at the start
 * and addressed by number afterwards.
 */
#include "modes/GVEAirShipController.h"

static const RegisterComponent<GVEAirShipController> registered;

Vec3 GVEAirShipController::GetWillToPosition(int target, float attackRange, int monsterID,
                                             const SceneObject& vTargetTran) {
  std::map<int, Vec3>& taken = localOfDic[target];
  const auto known = taken.find(monsterID);
  if (known != taken.end()) return known->second;
  // The right side of an assignment is evaluated first, so size() is read before the new entry
  // exists: the first monster gets index 0, straight ahead.
  return taken[monsterID] = getPosOfNew(taken.size(), attackRange, vTargetTran);
}

// When all places are taken, two share one.
Vec3 GVEAirShipController::getPosOfNew(size_t newIndex, float attackRange, const SceneObject& vTargetTran) const {
  const float x = xAngle, y = yAngle;
  const Vec2 places[] = {{0, 0}, {-x, 0},  {x, 0},      {y, 0},     {-y, 0},    {-x, y},
                         {x, y}, {-x, -y}, {-2 * x, 0}, {2 * x, 0}, {0, 2 * y}, {0, -2 * y}};
  // There are twelve places, so the thirteenth monster, index 12, gets 12 % 12 = 0 again.
  const Vec2 tilt = places[newIndex % std::size(places)];
  const Vec3 ahead = AngleAxis(tilt.x, Right) * (AngleAxis(tilt.y, Forward) * vTargetTran.ForwardAxis());
  return vTargetTran.Position() + ahead * attackRange;
}

void GVEAirShipController::OnStarted() {
  constexpr size_t Guns = 8;
  const Ref<SceneObject> weapons = Object().Find("Weapons");
  for (size_t i = 0; weapons && i < std::min(Guns, weapons->ChildCount()); ++i) weaponList.push_back(weapons->Child(i));
}

void GVEAirShipController::RotateWeapon(int local, float rot_x, float rot_y, float rot_z) {
  // Numbers start at 1, so gun 1 is weaponList[0]; a number without a gun is ignored.
  if (local >= 1 && local <= std::ssize(weaponList))
    weaponList[static_cast<size_t>(local - 1)]->SetLocalEuler({rot_x, rot_y, rot_z});
}
