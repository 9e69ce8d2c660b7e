#include "startup/Delay.h"

static const RegisterComponent<Delay> registered;
