// A button that asks to be pressed: it swells again and again, and each time a ring runs out of it.
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"

class FightBtnEffect : public Component {
 public:
  Ref<SceneObject> Btn, Quan;  // the button, and the ring around it
  FIELDS(Btn, Quan)

  void OnStarted() override { Swell(); }
  void OnFrame() override;

 private:
  void Swell();
  float time = 0;  // seconds since it swelled last
};

static const RegisterComponent<FightBtnEffect> registered;

void FightBtnEffect::OnFrame() {
  constexpr float Pause = 0.7f;
  if ((time += Time::Delta()) <= Pause) return;
  time = 0;
  Swell();
}

void FightBtnEffect::Swell() {
  constexpr float Shrinks = 0.4f;
  Tween::Scale(Btn, 1.44f, 0.3f).From(1.0f).Ease(InQuad).Then([this] {
    Tween::Scale(Btn, 1, Shrinks).Ease(InQuad);
    Tween::Scale(Quan, 1.22f, Shrinks).From(1.0f).Ease(InQuad);
    Tween::Fade(Quan, 0, Shrinks).From(1.0f).Ease(InQuad);
  });
}
