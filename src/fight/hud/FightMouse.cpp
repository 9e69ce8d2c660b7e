#include "fight/hud/FightMouse.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/device/device.h"
#include "engine/device/window.h"
#include "engine/render/renderers.h"
#include "engine/ui/pointer.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightJoy.h"
#include "ui/DialogKeys.h"
#include "ui/GameKeys.h"

// What lies below all buttons: the areas for thumbs.
static bool IsNothing(const Ref<SceneObject>& node) { return !node || node->Get<FightJoy>(); }

void FightMouse::OnStarted() { screen = Get<FightBaseUI>(); }
void FightMouse::OnDisabled() { Mouse::Capture(false); }

bool FightMouse::IsFights() const {
  const bool isHere = Pointers::PixelOf(Object()).x < static_cast<float>(Screen::Width());  // else it waits out there
  return isHere && !isFree && !DialogKeys::IsOpen() && !GameCache::RoomInfo->isWatchBattleStyle;
}

void FightMouse::OnFrame() {
  if (!Mouse::Exists()) return;
  if (GameKey::WentDown(KeyAct::Pointer)) isFree = !isFree;
  const bool clicks = Pointers::WentUp() && IsNothing(Pointers::NodeAt(Pointers::Position()));
  if (clicks || DialogKeys::IsOpen() || !Window::HasFocus() || Keys::WentDown(Keys::F11)) isFree = false;
  const bool isFights = IsFights();
  Mouse::Capture(isFights);
  const Vec2 steps = Mouse::TakeSteps();
  if (isFights) Turn(steps);
}

void FightMouse::Turn(Vec2 steps) {
  constexpr float DegreesAStep = 0.2f;  // at full sensitivity
  if (screen->steers) return screen->steers(steps.x);
  if (!screen->UIRightJoy->Object().Active()) return;  // he is down, flies, or has yet to learn it
  // As slowly as a thumb while he charges.
  const FightRightJoy& aim = *screen->FightRightJoy;
  screen->Turn(steps * Vec2(aim.SelectSensitivity_x, aim.SelectSensitivity_y) * DegreesAStep);
}
