/*
 * Shows a gesture as a trigger on the figure's animators together with its effects, and tidies up
 * afterwards. Play ends what is still running, shows the effects of the given part and starts Run,
 * which watches the body's animator until it stands again. Whichever way a gesture ends, Clear
 * hides the effects collected in `effects`.
 */
#include "lobby/walk/GesturePlayer.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "engine/anim/animator.h"
#include "engine/base/clock.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<GesturePlayer> registered;

void GesturePlayer::Play(const Item& gesture, int part) {
  // A gesture without parts is ignored before Stop, so one that is running goes on.
  if (gesture.JHNameEffs.empty()) return;
  Stop();
  const auto last = static_cast<int>(gesture.JHNameEffs.size()) - 1;
  // With two parts, 0 and 1 pick their own, 5 picks the second and a negative number the first.
  const JHNameAndEff& own = gesture.JHNameEffs[static_cast<size_t>(std::clamp(part, 0, last))];
  for (const int art : own.JHEffs) ShowEffect(art);
  running = StartRoutine(*this, Run(own.JHName));
}

void GesturePlayer::Stop() {
  if (!Playing()) return;
  // A stopped routine doesn't get to its own ending, so the trigger back to idle and the clearing
  // are done here.
  running.Stop();
  Trigger("ToIdle");
  Clear();
}

// The figure's own animator, and those of what it wears.
void GesturePlayer::Trigger(const std::string& name) const {
  for (const Ref<Animator>& animator : Object().AllBelow<Animator>()) animator->Trigger(name.c_str());
}

// Some moves lead back to standing, others go on until they are ended.
Routine GesturePlayer::Run(std::string move) {
  constexpr double Longest = 5, ToBegin = 0.5;
  const AnimName standing("Move"), strolling("Stroll");
  const Ref<Animator> body = Object().GetBelow<Animator>();
  if (!body) co_return;
  // A body that has gone meanwhile counts as standing, so the waits below still end.
  const auto stands = [=] { return !body || body->State() == standing || body->State() == strolling; };
  Trigger(move);
  const double begin = Time::Now();
  // The trigger needs a moment to take effect. Without this wait the next one would find the
  // figure still standing and end the gesture at once; a move that doesn't begin is given up after
  // half a second.
  co_await Until([=] { return !stands() || Time::Now() > begin + ToBegin; });
  // The five seconds count from the trigger, not from the moment the move began.
  co_await Until([=] { return stands() || Time::Now() > begin + Longest; });
  if (!stands()) Trigger("ToIdle");
  Clear();
}

// At the figure's place, and not moving with it, unless it lends the figure a bone.
void GesturePlayer::ShowEffect(int art) {
  const ArtResource* const row = GameCache::ArtResource.Find(art);
  const Ref<SceneObject> effect = row ? EffectRecoveryManager::GetEffectObject(row->Url) : nullptr;
  if (!effect) return;
  const Ref<RecoveryTime> pooled = effect->Get<RecoveryTime>();
  if (pooled && pooled->AniBoneTf) {
    effect->SetActive(true);
    pooled->ChangeAniBoneToPerson(Object());
  } else {
    EffectRecoveryManager::ShowAt(Position(), effect, Object().Rotation());
  }
  effects.push_back(effect);
}

void GesturePlayer::Clear() {
  // The list is emptied before the loop, so a second Clear finds nothing to do.
  for (const Ref<SceneObject>& effect : std::exchange(effects, {}))
    if (effect) {
      if (const Ref<RecoveryTime> pooled = effect->Get<RecoveryTime>(); pooled && pooled->AniBoneTf)
        pooled->AniBoneReset();
      effect->SetActive(false);
    }
}
