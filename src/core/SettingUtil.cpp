#include "core/SettingUtil.h"

#include "engine/physics/physics.h"
#include "engine/scene/engine.h"

namespace {

using S = SettingUtil;

// What passes through what. Shots and bombs don't touch each other, nor the own side; those of others may touch anyone,
// since there are fights without sides. Nobody is held up by the parts of a body that can be hit. The border of a map
// stops fighters only, a base only those of the other side, and a net only who is no ink-fish. Everything else meets.
constexpr uint32_t Own = MaskOf(S::friendPlayLayer, S::friendFishLayer),
                   Others = MaskOf(S::enemyPlayLayer, S::enemyFishLayer), Fighters = Own | Others;
constexpr std::pair<int, uint32_t> Passes[] = {
    {S::friendlyEffLayer, MaskOf(S::effectObjectLayer, S::friendlyEffLayer, S::enemyEffLayer, S::friendPlayLayer,
                                 S::friendFishLayer, S::friendCollider, S::MechCollider)},
    {S::enemyEffLayer, MaskOf(S::effectObjectLayer, S::enemyEffLayer)},
    {S::skyCollider, MaskOf(S::effectObjectLayer, S::friendlyEffLayer, S::enemyEffLayer)},
    {S::friendlyBaseObjectLayer, ~Others},
    {S::enemyBaseObjectLayer, ~Own},
    {S::friendCollider, Fighters},
    {S::enemyCollider, Fighters},
    {S::moyuEnterLayer, MaskOf(S::friendFishLayer, S::enemyFishLayer)},
};
const InPhase start(Phase::Start, [] {
  for (const auto& [layer, others] : Passes)
    for (int other = 0; other < 32; ++other)
      if (others >> other & 1) Physics::SetLayersMeet(layer, other, false);
});

}  // namespace

int SettingUtil::LayerNamed(std::string_view name) {
  constexpr std::pair<std::string_view, int> Names[] = {{"UI", uiLayer},
                                                        {"Effect", effectObjectLayer},
                                                        {"PlayerLayer", PlayerLayer},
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
