#include "core/SettingUtil.h"

#include "engine/physics/physics.h"

int SettingUtil::LayerNamed(std::string_view name) {
  constexpr std::pair<std::string_view, int> Names[] = {{"UI", uiLayer},
                                                        {"Effect", effectObjectLayer},
                                                        {"friendlyEffLayer", friendlyEffLayer},
                                                        {"friendPlayLayer", friendPlayLayer}};
  for (const auto& [known, layer] : Names)
    if (known == name) return layer;
  return 0;
}

void SettingUtil::SetPlayerAndNetuareCollider(bool isIgnore) {
  for (const int fighter : {friendPlayLayer, enemyPlayLayer, friendFishLayer, enemyFishLayer})
    Physics::SetLayersMeet(neutralObjectLayer, fighter, !isIgnore);
}
