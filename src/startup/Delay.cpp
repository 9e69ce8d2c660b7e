/*
 * Hides its object at the start and shows it again when the timer runs out.
 */
#include "startup/Delay.h"

static const RegisterComponent<Delay> registered;

void Delay::DelayFunc() { Object().SetActive(true); }
