/*
 * Opens the mask and runs it as a chain of tweens, in which each Then starts the next step.
 * OnStarted picks one of two ways: the octopus plays for about 1.1 seconds, or the flash rises,
 * Bright announces Covered, and the flash falls again. Both lead to End, which closes the mask and
 * calls back.
 */
#include "ui/EnterMask.h"

#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"

void EnterMask::Show(bool isSmall, bool isOctopus, std::function<void()> action, std::function<void()> OnLoaded) {
  Open(
      "entermask",
      [=](EnterMask& mask) {
        if (OnLoaded) OnLoaded();
        mask._isSmall = isSmall;
        mask._isOctopus = isOctopus;
        mask._callBack = action;
      },
      {.aboveWindows = true},
      [=] {
        // Without a mask both callbacks still run, in the usual order, so whoever waits for
        // `action` isn't left waiting.
        if (OnLoaded) OnLoaded();
        if (action) action();
      });
}

Routine EnterMask::Cover(bool isOctopus, std::function<void()> OnLoaded) {
  // Shared, because the callback may still be held when the waiting routine is gone.
  const auto over = std::make_shared<bool>(false);
  Show(false, isOctopus, [over] { *over = true; }, std::move(OnLoaded));
  co_await Until([over] { return *over; });
}

void EnterMask::OnStarted() {
  _bg = Object().Find("Mask");
  _octopus = Object().Find("Octopus");
  // Without its two pictures nothing can be played; ending at once still runs the callback.
  if (!_bg || !_octopus) return End();
  _octopus->SetActive(_isOctopus);
  if (_isOctopus) return PlayOctopus();
  // 0.4 seconds up to full white, then Bright holds it for 0.4 and fades for 0.4: 1.2 seconds in
  // all.
  Flash(0.2f, 1, 0, [this] { Bright(); });
}

void EnterMask::PlayOctopus() {
  const float size = _isSmall ? 0.5f : 1;
  _bg->Get<Graphic>()->SetColour({30.0f / 255, 0, 0, 1});  // nothing shines through
  Tween::Tint(_bg, {0, 0, 0, 1}, 0.5f).RealTime().Then([this] { Tween::Tint(_bg, {0, 0, 0, 0.6f}, 0).RealTime(); });
  Tween::Scale(_octopus, 0.8f * size, 1).From(0.1f).RealTime();
  Tween::SpinLocal(_octopus, {0, 0, 540}, 1).From(Vec3(0, 0, 180)).RealTime();
  // This one-second fade sets the pace: when it is done the octopus grows from 0.8 to 2 times
  // `size` in 0.1 seconds, and the end of that growth ends the mask.
  Tween::Tint(_octopus, {1, 1, 1, 0.1f}, 1).RealTime().Then([this, size] {
    Tween::Fade(_bg, 0.1f, 0.1f).RealTime();
    Tween::Scale(_octopus, 2 * size, 0.1f).RealTime().Then([this] { End(); });
  });
}

void EnterMask::Flash(float from, float to, float delay, std::function<void()> then) {
  _bg->Get<Graphic>()->SetColour({1, 1, 1, from});
  Tween::Fade(_bg, to, 0.4f).From(from).Ease(Linear).Delay(delay).RealTime().Then(std::move(then));
}

void EnterMask::Bright() {
  // Called at full white; listeners have the 0.4 seconds of delay before the view shows through
  // again.
  Covered();
  Flash(1, 0, 0.4f, [this] { End(); });
}

void EnterMask::End() {
  Close();
  if (_callBack) _callBack();
}
