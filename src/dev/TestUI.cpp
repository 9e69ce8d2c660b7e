#include "dev/TestUI.h"

#include "data/GameCache.h"

static const RegisterComponent<TestUI> registered;

void TestUI::OnStarted() {
  const Ref<UIWrapper> button = (*Window())["Button"];
  button->BindClick(
      [button] { SceneObject::Copy(button->Object(), GameCache::UIParent)->SetLocalPosition({150, 2 * ++i, 0}); });
}
