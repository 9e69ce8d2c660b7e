/*
 * These camera calls each pass their own name to Pending and use no argument.
 */
#include "fight/DoPathManager.h"

#include "engine/base/log.h"

void DoPathManager::SetCameraLookAt(bool) { Pending("DoPathManager::SetCameraLookAt"); }
void DoPathManager::ToView1() { Pending("DoPathManager::ToView1"); }
void DoPathManager::Follow(Ref<SceneObject>) { Pending("DoPathManager::Follow"); }
