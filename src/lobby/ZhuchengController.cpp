#include "lobby/ZhuchengController.h"

#include "core/GameCache.h"
#include "core/PrefsService.h"

void ZhuchengController::OnCreated() {
  Instance = this;
  PrefsService::EffectLevelChanged.Add(*this, [this] {
    if (CCityShadow) CCityShadow->Object().SetActive(GameCache::DeviceEffectLevel != EffectLevel::低级);
  });
}
