/*
 * Plays a key press as a touch on the parent button. OnFrame watches the key, Press sends the
 * pointer down, and Release sends it up, if holds says that one is still due.
 */
#include "ui/KeyCap.h"

#include "engine/device/device.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"

static const RegisterComponent<KeyCap> registered;

int KeyCap::Finger() const {
  constexpr int First = 21;
  // Its own pointer for each act, so keys held together do not mix: act 3 becomes finger 24.
  return First + static_cast<int>(act);
}

void KeyCap::OnStarted() {
  const Ref<Text> text = Object().GetBelow<Text>();
  if (!text) return;
  text->Set(GameKey::Of(act).name);
  Object().GetRect()->SetWidth(Text::Width(text->text, text->size) + text->size);
}

void KeyCap::OnFrame() {
  Object().GetOrAdd<Group>()->SetAlpha(Mouse::Exists() ? 1 : 0);
  if (presses && GameKey::WentDown(act)) Press();
  if (GameKey::WentUp(act)) Release();
}

void KeyCap::Press() {
  const Ref<SceneObject> button = Object().Parent();
  const Vec2 place = Pointers::PixelOf(*button);
  const Ref<SceneObject> touched = Pointers::NodeAt(place);
  if (!touched || !touched->IsBelow(*button)) return;
  holds = true;
  Pointers::Down(Finger(), place);
  if (button->Get<Button>()) Release();  // there is nothing to hold
}

void KeyCap::Release() {
  // Clearing the flag here makes a second call harmless, as when the key rises after a click or
  // the component is disabled.
  if (std::exchange(holds, false)) Pointers::Up(Finger());
}
