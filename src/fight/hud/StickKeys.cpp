#include "fight/hud/StickKeys.h"

#include "engine/device/device.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "fight/hud/FightJoy.h"

static const RegisterComponent<StickKeys> registered;

static constexpr int Finger = 20;

void StickKeys::OnFrame() {
  const auto axis = [](int more, int less) { return static_cast<float>(Keys::Held(more) - Keys::Held(less)); };
  const Vec2 wanted = Normalise(Vec2(axis('d', 'a'), axis('w', 's')));
  if (wanted == Vec2(0))
    types = false;
  else if (!Keys::Typed().empty())
    types = true;
  Hold(types ? Vec2(0) : wanted);
}

void StickKeys::OnDisabled() { Hold(Vec2(0)); }

void StickKeys::Hold(Vec2 wanted) {
  if (wanted == direction) return;
  if (direction == Vec2(0)) {
    const FightLeftJoy& stick = *Get<FightLeftJoy>();
    const Vec2 middle = Pointers::PixelOf(stick.JoyBackObject ? *stick.JoyBackObject : *stick.JoyObject);
    const Ref<SceneObject> touched = Pointers::NodeAt(middle);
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
