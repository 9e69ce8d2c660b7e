/*
 * A press picks a random number of frames, and OnFrame then moves the camera about until they are
 * used up.
 */
#include "dev/ShakeCamera.h"

#include "engine/base/random.h"
#include "engine/render/renderers.h"

static const RegisterComponent<ShakeCamera> registered;

void ShakeCamera::OnStarted() {
  AddButton("ShakeWithCount", {0, 0}, {100, 40}, [this] {
    mCurPos = curCamera->Position();
    shakeCount = Random::Range(5, 14);
  });
}

void ShakeCamera::OnFrame() {
  if (shakeCount < 1) return;
  const float r = Random::Range(-radio, radio);
  // One random r shifts all three axes alike; the last frame restores mCurPos.
  curCamera->Object().SetPosition(--shakeCount > 0 ? mCurPos + Vec3(r) : mCurPos);
}
