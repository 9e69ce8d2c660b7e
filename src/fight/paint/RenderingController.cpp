/*
 * Copies the visual's drawn state into a flag each frame; false without a visual.
 */
#include "fight/paint/RenderingController.h"

static const RegisterComponent<RenderingController> registered;

void RenderingController::OnFrame() {
  const Ref<Visual> visual = Get<Visual>();
  isRenderObject = visual && visual->DrawnSinceLastFrame();
}
