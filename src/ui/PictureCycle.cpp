/*
 * Switches through a list of pictures by counting frames, one visible at a time.
 */
#include "ui/PictureCycle.h"

static const RegisterComponent<PictureCycle> registered;

void PictureCycle::OnFrame() {
  const int step = std::max(speed, 1);
  // Three pictures at speed 2 change at frames 0, 2 and 4; after 4 the count restarts, so a round
  // takes five frames.
  if (!pictures.empty() && frame % step == 0) {
    const size_t shown = static_cast<size_t>(frame / step);
    for (const Ref<SceneObject>& picture : pictures) picture->SetActive(picture == pictures[shown]);
    if (shown + 1 == pictures.size()) frame = -1;  // the last one gives way at once
  }
  ++frame;
}
