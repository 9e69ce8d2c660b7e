/*
 * Compares the heights of content and viewport late in the frame and switches the mark
 * accordingly.
 */
#include "ui/MoreBelow.h"

#include "engine/ui/widgets.h"

static const RegisterComponent<MoreBelow> registered;

void MoreBelow::OnLateFrame() {
  constexpr float Margin = 6;
  const ScrollView& scroll = *Get<ScrollView>();
  const float hidden = scroll.content->Size().y - scroll.viewport->Size().y;
  // With 200 hidden and a position of 0.02, only 4 remain below, so the mark goes.
  mark->SetActive(hidden > Margin && scroll.Normalised().y * hidden > Margin);
}
