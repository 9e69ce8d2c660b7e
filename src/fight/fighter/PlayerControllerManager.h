#pragma once

#include "fight/PlayerControllerManager.h"
