/*
 * Plays the draw's person and chest together. OpenBox and RestartBox fire one trigger on both
 * animators, and events within the chest's animation call back to switch the effects and hide the
 * chest. The effects are fetched only if the draw's window exists when this is created; elsewhere
 * the figures move without them.
 */
#include "economy/draw/BoxNpcController.h"

#include "economy/draw/LuckyDrawUI.h"
#include "engine/anim/animator.h"
#include "engine/base/clock.h"
#include "figures/QXRunTimeAnimator.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<BoxNpcController> registered;

// Elsewhere it is only looked at.
static bool IsDrawn() { return static_cast<bool>(LuckyDrawUI::Instance); }

static void SetShown(const Ref<SceneObject>& effect, bool shown) {
  // Effects that were not fetched are empty, and this check lets the same calls run without them.
  if (effect) effect->SetActive(shown);
}

void BoxNpcController::OnCreated() {
  QXRunTimeAnimator::SetOverrideController(PersonAnimator, "draw_smith");
  QXRunTimeAnimator::SetOverrideController(BoxAnimator, "draw_chest");
  BoxAnimator->On("OpenEvent", *this, [this](const std::string&) { OpenEvent(); });
  BoxAnimator->On("BoxShowEvent", *this, [this](const std::string&) { BoxShowEvent(); });
  BoxAnimator->On("LuodiEvent", *this, [this](const std::string&) { LuodiEvent(); });
  // The events are bound before this exit because OpenEvent has to lower the chest outside the
  // draw as well.
  if (!IsDrawn()) return;
  const auto take = [this](const char* name, Vec3 place, Vec3 turn = Vec3(0)) {
    const Ref<SceneObject> effect = EffectRecoveryManager::GetEffectObject(name);
    // Each effect is placed on the chest once and hidden at once, to be switched on when its
    // moment comes.
    SetShown(EffectRecoveryManager::ShowOn(BoxAnimator->Object(), effect, place, turn), false);
    return effect;
  };
  openEffObj = take("The chest_Open", {0.3f, 1.68f, 2.84f});
  boxShowEffObj = take("The chest_Glow", {1, 0.09f, 0.71f});
  luodiEffObj = take("The chest_Luodi", {1.05f, 0.16f, 0.24f}, {270, 0, 0});
  hitEffObj = take("The chest_Trail", {0.35f, 0.09f, 1.14f});
  spotlightObj = take("Spotlight_The chest", {2.07f, 2.81f, 1.64f});
  SetLuckyNpcInstance();
  OpenLuckyDrawUI();
}

void BoxNpcController::SetLuckyNpcInstance() { Instance = this; }
void BoxNpcController::OpenLuckyDrawUI() { SetShown(spotlightObj, true); }

void BoxNpcController::Play(const char* trigger) {
  // OpenEvent has left the chest below the floor, so it is brought back before it moves again.
  BoxAnimator->Object().SetLocalPosition(Vec3(0));
  BoxAnimator->Trigger(trigger);
  PersonAnimator->Trigger(trigger);
  // The glow of the last round goes out here, and BoxShowEvent lights it again.
  SetShown(boxShowEffObj, false);
}

void BoxNpcController::OpenBox() {
  Play("Hit");
  // The trail stays on until OpenEvent ends it.
  SetShown(hitEffObj, true);
}

void BoxNpcController::RestartBox() { Play("Restart"); }

// It bursts: nothing of it is left.
void BoxNpcController::OpenEvent() {
  if (IsDrawn()) {
    SetShown(openEffObj, true);
    SetShown(hitEffObj, false);
  }
  BoxAnimator->Object().SetLocalPosition({0, -5, 0});
}

void BoxNpcController::BoxShowEvent() {
  if (IsDrawn()) SetShown(boxShowEffObj, true);
}

void BoxNpcController::LuodiEvent() {
  constexpr double Pause = 2;
  // Landings within two seconds of the last accepted one are ignored. After one at 10.0, one at
  // 11.5 is dropped and one at 12.5 counts.
  if (Time::Now() - lastLuodi <= Pause) return;
  lastLuodi = Time::Now();
  if (IsDrawn()) SetShown(luodiEffObj, true);
}
