#include "ui/OpenGift.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "ui/EffectRecoveryManager.h"

namespace {

constexpr double Patience = 1, Flight = 0.6;  // seconds: for the answer, for the sparks

double awaits = 0, flies = 0;  // until then, at the most

Routine WaitAndShow(std::function<void()> show) {
  co_await Until([] { return Time::Unscaled() >= std::max(awaits, flies); });
  show();
}

// What was claimed has changed its look by then, and may have moved.
void Fly(Vec3 place) {
  const Ref<SceneObject> sparks =
      EffectRecoveryManager::ShowOn(GameCache::UIParent, EffectRecoveryManager::GetEffectObject("OpenGift"));
  if (!sparks) return;
  sparks->SetIndex(static_cast<int>(GameCache::UIParent->ChildCount()) - 1);  // above windows that came since the last
  sparks->SetPosition(place);
  flies = Time::Unscaled() + Flight;
}

}  // namespace

OnReply OpenGift::On(const Ref<SceneObject>& claimed) {
  awaits = Time::Unscaled() + Patience;
  return {*LiveForEver::Instance, [claimed, place = claimed->Position()](const Reply& reply) {
            awaits = 0;
            if (reply && claimed) Fly(place);
          }};
}

void OpenGift::Then(std::function<void()> show) {
  if (Time::Unscaled() >= std::max(awaits, flies)) return show();
  LiveForEver::Instance->Run(WaitAndShow(std::move(show)));
}
