/*
 * Turns held movement keys into a finger on the stick. Each frame the keys give a direction, and
 * Hold presses, moves or lifts the finger when it differs from the last one. `direction` is also
 * the pressed state: zero means that no finger is down.
 */
#include "fight/hud/StickKeys.h"

#include "engine/device/device.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"
#include "fight/hud/FightJoy.h"

static const RegisterComponent<StickKeys> registered;

static constexpr int Finger = 20;

void StickKeys::OnFrame() {
  // Who has keys needs no stick to see.
  Object().Parent()->GetOrAdd<Group>()->SetAlpha(Mouse::Exists() ? 0 : 1);
  const auto held = [](int key, int arrow) { return static_cast<float>(Keys::Held(key) || Keys::Held(arrow)); };
  const Vec2 wanted(held('d', Keys::Right) - held('a', Keys::Left), held('w', Keys::Up) - held('s', Keys::Down));
  Hold(Keys::Writing() ? Vec2(0) : Normalise(wanted));
}

void StickKeys::OnDisabled() { Hold(Vec2(0)); }

void StickKeys::Hold(Vec2 wanted) {
  if (wanted == direction) return;
  if (direction == Vec2(0)) {
    const FightLeftJoy& stick = *Get<FightLeftJoy>();
    const Vec2 middle = Pointers::PixelOf(stick.JoyBackObject ? *stick.JoyBackObject : *stick.JoyObject);
    const Ref<SceneObject> touched = Pointers::NodeAt(middle);
    // Both returns leave `direction` at zero, so the press is tried again next frame while the
    // keys stay held, and no move is sent for a finger that never went down.
    if (middle.x > static_cast<float>(Screen::Width())) return;  // it waits out there for the start
    if (!touched || !touched->IsBelow(Object())) return;         // something lies over it
    Pointers::Down(Finger, place = middle);
  }
  direction = wanted;
  if (wanted == Vec2(0))
    Pointers::Up(Finger);
  else
    Pointers::Move(Finger, place + wanted * FightLeftJoy::MovementRange * Interface::PixelsPerUnit());
}
