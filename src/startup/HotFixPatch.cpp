#include "startup/HotFixPatch.h"

#include "net/LoginServiceManager.h"

void HotFixPatch::OnStarted() {
  SetIsOtherBehaviorTree();
  SetDebugEnable();
  SendDeviceUnique();
  SetIsIsShowAdvertisment();
}

// Empty until a script replaces them.
void HotFixPatch::SetIsOtherBehaviorTree() {}
void HotFixPatch::SetDebugEnable() {}
void HotFixPatch::SetIsIsShowAdvertisment() {}

void HotFixPatch::SendDeviceUnique() { LoginServiceManager::SubmitGuid(); }
