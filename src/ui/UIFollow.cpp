#include "ui/UIFollow.h"

#include "engine/render/renderers.h"
#include "engine/ui/interface.h"

void UIFollow::Follow() {
  const Ref<Camera> camera = Camera::Main();
  if (!target || !camera) return;
  Object().SetPosition(Vec3(Interface::ToUnits(Vec2(camera->WorldToScreen(target->Position()))), 0));
}
