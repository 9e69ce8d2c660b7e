#include "modes/ModeObject.h"

#include "fight/flow/Fight.h"

void ModeObject::OnDisabled() {
  if (Instance == this) Instance = nullptr;
}

bool ModeObject::Decides() { return Fight::Now() && Fight::Now()->referee->DecidesMode(); }
