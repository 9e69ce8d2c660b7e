// What is bought with money, here without any.
#pragma once

#include "engine/base/json.h"
#include "host/Subject.h"

struct Recharge;

namespace host {

// Somebody has bought a pack, within the change that credits it.
using Recharged = Occasion<Purse&, const Recharge&>;

// An order of a pack, as the login server takes it: {"rid","pid"}. It is credited at once, and nobody has to pay.
Json Order(Game& game, const Json& request);

// He has it, and for good.
bool OwnsForEver(const Purse& purse, int item);

}  // namespace host
