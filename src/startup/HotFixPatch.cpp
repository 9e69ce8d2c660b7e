/*
 * Runs a few start-up steps in a fixed order; the advertisement flag is settled before InitADSDK
 * is called.
 */
#include "startup/HotFixPatch.h"

#include "core/GameCache.h"
#include "login/LoginServiceManager.h"
#include "login/ZOBRSDKManager.h"

void HotFixPatch::OnStarted() {
  SetIsOtherBehaviorTree();
  SetDebugEnable();
  SendDeviceUnique();
  // Unless a script replaces the function, the flag gets its own value back.
  GameCache::IsShowAdvertisment = SetIsIsShowAdvertisment();
  ZOBRSDKManager::Instance->InitADSDK();
}

// Empty until a script replaces them.
void HotFixPatch::SetIsOtherBehaviorTree() {}
void HotFixPatch::SetDebugEnable() {}
bool HotFixPatch::SetIsIsShowAdvertisment() { return GameCache::IsShowAdvertisment; }

void HotFixPatch::SendDeviceUnique() { LoginServiceManager::SubmitGuid(); }
