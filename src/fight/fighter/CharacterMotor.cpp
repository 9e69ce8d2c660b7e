#include "fight/fighter/CharacterMotor.h"

#include "core/SettingUtil.h"
#include "engine/physics/colliders.h"

static const RegisterComponent<CharacterMotor> registered;

void CharacterMotor::OnContactBegan(const Contact& contact) {
  if (fallingToWater && contact.Object().Layer() == SettingUtil::waterObjectLayer) fallingToWater();
}
