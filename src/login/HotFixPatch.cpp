/*
 * Runs the patch hooks when the component starts, submits the device, settles the advert flag and
 * only then starts the advert SDK.
 */
#include "login/HotFixPatch.h"

#include "data/GameCache.h"
#include "net/LoginServiceManager.h"
#include "net/ZOBRSDKManager.h"

void HotFixPatch::OnStarted() {
  SetIsOtherBehaviorTree();
  SetDebugEnable();
  SendDeviceUnique();
  // Unpatched, this writes the flag back unchanged.
  GameCache::IsShowAdvertisment = SetIsIsShowAdvertisment();
  ZOBRSDKManager::Instance->InitADSDK();
}

// Empty until a script replaces them.
void HotFixPatch::SetIsOtherBehaviorTree() {}
void HotFixPatch::SetDebugEnable() {}
bool HotFixPatch::SetIsIsShowAdvertisment() { return GameCache::IsShowAdvertisment; }

void HotFixPatch::SendDeviceUnique() { LoginServiceManager::SubmitGuid(); }
