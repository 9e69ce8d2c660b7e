/*
 * Looks the screen size up among the notched ones and, on an exact match, moves the left and right
 * edge of its node inwards by 44. The margin is static, so others can read it.
 */
#include "ui/ScreenScaleManager.h"

#include "engine/render/renderers.h"
#include "engine/ui/rect.h"

static const RegisterComponent<ScreenScaleManager> registered;

// Screens with a notch, in pixels.
static constexpr int notched[][2] = {{2436, 1125}, {2280, 1080}, {2160, 1080}};

void ScreenScaleManager::OnCreated() {
  for (const auto& [width, height] : notched)
    if (Screen::Width() == width && Screen::Height() == height) offset = {44, 0};
  if (offset == Vec2(0) || !Object().GetRect()) return;
  Object().GetRect()->SetOffsetMin(offset);
  Object().GetRect()->SetOffsetMax(-offset);
}
