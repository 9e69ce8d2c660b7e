#include "ui/OpenGift.h"

#include "core/GameCache.h"
#include "engine/base/clock.h"
#include "ui/EffectRecoveryManager.h"

namespace {

constexpr double Patience = 1, Flight = 0.6;  // seconds: for the answer, for the sparks

double awaits = 0, flies = 0;  // until then, at the most

Routine WaitAndShow(std::function<void()> show) {
  co_await Until([] { return Time::Unscaled() >= std::max(awaits, flies); });
  show();
}

// What was claimed changes its look, so they don't stay on it.
void Fly(const Ref<SceneObject>& claimed) {
  if (!claimed || !claimed->Active()) return;
  const Ref<SceneObject> sparks =
      EffectRecoveryManager::ShowOn(claimed, EffectRecoveryManager::GetEffectGameObject("OpenGift"));
  if (!sparks) return;
  sparks->SetParent(GameCache::UIParent);
  flies = Time::Unscaled() + Flight;
}

}  // namespace

OnReply OpenGift::On(const Ref<SceneObject>& claimed) {
  awaits = Time::Unscaled() + Patience;
  return {SocketLogic::Make(), [claimed](const Reply& reply) {
            awaits = 0;
            if (reply) Fly(claimed);
          }};
}

void OpenGift::Then(std::function<void()> show) {
  if (Time::Unscaled() >= std::max(awaits, flies)) return show();
  SocketLogic::Make().Run(WaitAndShow(std::move(show)));
}
