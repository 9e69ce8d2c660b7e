#include "fight/camera/FlyController.h"

#include "engine/base/log.h"

void FlyController::Fly(Vec3) { Pending("FlyController::Fly"); }
