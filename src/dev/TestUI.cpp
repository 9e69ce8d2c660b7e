/*
 * Sets a lower frame rate and makes each press copy the button.
 */
#include "dev/TestUI.h"

#include "data/GameCache.h"
#include "engine/device/device.h"

static const RegisterComponent<TestUI> registered;

void TestUI::OnStarted() {
  Device::SetVerticalSync(2);  // 30 frames a second
  const Ref<UIWrapper> button = (*Window())["Button"];
  // Each copy lies 2 units further along y: 2, 4, 6.
  button->BindClick(
      [button] { SceneObject::Copy(button->Object(), GameCache::UIParent)->SetLocalPosition({150, 2 * ++i, 0}); });
}
