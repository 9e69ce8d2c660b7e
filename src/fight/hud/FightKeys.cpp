#include "fight/hud/FightKeys.h"

#include "engine/device/device.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightJoy.h"
#include "ui/TouchWidgets.h"

namespace {

constexpr int StickFinger = 20, FirstFinger = 21;
constexpr int Space = 32, Shift = 1073742049, FireKey = 'f';

struct ButtonKey {
  int key;
  Ref<UIWrapper> FightBaseUI::* button;
  const char* part;  // of it that takes touches; empty: the button itself
};
constexpr ButtonKey Buttons[] = {{Space, &FightBaseUI::UIJump, ""},
                                 {Shift, &FightBaseUI::UIChange, ""},
                                 {'q', &FightBaseUI::UIBomb, ""},
                                 {'e', &FightBaseUI::UISkill, "EngSkillBtn"}};

Vec2 Direction() {
  const auto axis = [](int more, int less) { return static_cast<float>(Keys::Held(more) - Keys::Held(less)); };
  return Normalise(Vec2(axis('d', 'a'), axis('w', 's')));
}

}  // namespace

void FightKeys::OnStarted() { screen = Get<FightBaseUI>(); }

std::optional<Vec2> FightKeys::PlaceOf(const SceneObject& node) const {
  if (!node.Active()) return {};
  const Vec2 place = Pointers::PixelOf(node);
  const Ref<SceneObject> touched = Pointers::NodeAt(place);
  return touched && touched->IsBelow(Object()) ? std::optional(place) : std::nullopt;
}

void FightKeys::OnFrame() {
  HoldButtons();
  HoldStick();
  HoldFire();
}

void FightKeys::HoldButtons() {
  int finger = FirstFinger;
  for (const auto& [key, button, part] : Buttons) {
    const Ref<UIWrapper> node = (*screen).*button;
    if (Keys::WentDown(key))
      if (const auto place = PlaceOf(*part ? (*node)[part]->Object() : node->Object())) Pointers::Down(finger, *place);
    if (Keys::WentUp(key)) Pointers::Up(finger);
    ++finger;
  }
}

void FightKeys::HoldStick() {
  const FightLeftJoy& stick = *screen->FightLeftJoy;
  const Vec2 wanted = stick.Object().Active() ? Direction() : Vec2(0);
  if (wanted == direction) return;
  if (direction == Vec2(0)) {
    const auto place = PlaceOf(stick.JoyBackObject ? *stick.JoyBackObject : *stick.JoyObject);
    if (!place) return;
    Pointers::Down(StickFinger, stickPlace = *place);
  }
  direction = wanted;
  if (wanted == Vec2(0))
    Pointers::Up(StickFinger);
  else
    Pointers::Move(StickFinger, stickPlace + wanted * FightLeftJoy::MovementRange * Interface::PixelsPerUnit());
}

// Not with a finger of its own: the mouse, too, ends fire when it lets go of the right side.
void FightKeys::HoldFire() {
  LongPress& button = *screen->normalButton;
  const bool wanted = Keys::Held(FireKey) && PlaceOf(button.Object());
  if (wanted && (!fires || Pointers::WentUp())) button.OnPointerDown();
  if (!wanted && fires) button.OnPointerUp();
  fires = wanted;
}
