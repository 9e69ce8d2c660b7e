/*
 * Sorts contacts on the water layer into two callbacks, one for trains and one for water. Each
 * holds a single action, so adding another replaces it.
 */
#include "fight/fighter/CharacterMotor.h"

#include "core/ComponentExpand.h"
#include "core/SettingUtil.h"
#include "engine/physics/colliders.h"
#include "fight/flow/ScenesManager.h"

static const RegisterComponent<CharacterMotor> registered;
static const RegisterComponent<WaryerLayerTypeController> marker;

void CharacterMotor::AddFallingToWaterAction(std::function<void()> action) { fallingToWater = std::move(action); }
void CharacterMotor::AddHitByTrainAction(std::function<void()> action) { hitByTrain = std::move(action); }

// Trains lie on the layer of the water, and are marked.
void CharacterMotor::OnContactStays(const Contact& contact) {
  if (contact.Object().Layer() != SettingUtil::waterObjectLayer) return;
  const Ref<WaryerLayerTypeController> marked = contact.Object().Get<WaryerLayerTypeController>();
  // Unmarked water counts only while the game runs; marked objects are reported at other times
  // too.
  if (!marked && !ScenesManager::IsGameRun()) return;
  // A mark of another type counts as water.
  const auto& hears = marked && marked->type == WaryerLayerType::Train ? hitByTrain : fallingToWater;
  if (hears) hears();
}
