#include "ui/DialogKeys.h"

#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"

static const RegisterComponent<DialogKeys> registered;

static std::vector<DialogKeys*> open;  // the newest last

void DialogKeys::OnEnabled() {
  since = Time::Real();
  open.push_back(this);
}
void DialogKeys::OnDisabled() { std::erase(open, this); }

static bool IsShown(const Ref<Button>& button) { return button && button->Object().Active(); }

// As a finger would: not while the window comes or goes, nor through what lies over it. The middle of a cover is below
// its own panel.
static void Press(const Ref<Button>& button) {
  if (!IsShown(button)) return;
  const SceneObject& node = button->Object();
  const Rectangle area = node.GetRect()->Local();
  for (const float across : {0.5f, 0.1f}) {
    const Vec2 place(area.min.x + area.Size().x * across, area.Centre().y);
    const Ref<SceneObject> touched = Pointers::NodeAt(Interface::ToPixels(Vec2(node.ToWorld(Vec3(place, 0)))));
    if (touched && touched->IsBelow(node)) return button->OnPointerClick({});
  }
}

bool DialogKeys::IsOpen() { return !open.empty(); }

// Whoever presses Enter twice in haste means one window, not the next one, too, which he hasn't read.
bool DialogKeys::Answer() {
  constexpr double Unread = 0.35;
  if (open.empty()) return false;
  // Questions lie over whatever comes after them.
  const auto order = [](const DialogKeys* window) {
    const Ref<Canvas> canvas = window->Object().GetAbove<Canvas>();
    return canvas ? canvas->order : 0;
  };
  const DialogKeys& top = **std::max_element(
      open.rbegin(), open.rend(), [&](const auto* one, const auto* other) { return order(one) < order(other); });
  const Ref<Button> on = top.enter, back = top.escape;  // an answer may end the window
  if (Keys::WentDown(Keys::Enter) && Time::Real() - top.since > Unread) Press(!on || IsShown(on) ? on : back);
  if (!Keys::WentDown(Keys::Escape)) return true;
  if (!IsShown(back) && !top.leadsBack) return false;
  Press(IsShown(back) ? back : on);
  return true;
}
