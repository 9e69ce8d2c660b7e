#include "core/GameCache.h"
