#include "fight/paint/RenderingController.h"

void RenderingController::OnFrame() {
  const Ref<Visual> visual = Get<Visual>();
  isRenderObject = visual && visual->DrawnSinceLastFrame();
}
