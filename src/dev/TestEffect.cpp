/*
 * Lets a developer choose an effect and a number with buttons, and keeps up to that many copies
 * playing around one place. Each frame it also writes the frame rate and memory figures, those of
 * textures and shaders only while their toggles are on.
 */
#include "dev/TestEffect.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/device/device.h"
#include "engine/render/gpu.h"
#include "engine/ui/widgets.h"
#include "ui/EffectRecoveryManager.h"

namespace {

const RegisterComponent<TestEffect> registered;
constexpr Vec3 Place{1, 3, -5};

std::string Megabytes(int64_t bytes) { return Format("{:F2}M", static_cast<double>(bytes) / (1 << 20)); }

}  // namespace

void TestEffect::OnStarted() {
  const auto step = [this](const Ref<Button>& button, int& number, int by) {
    button->clicked.Add(*this, [this, &number, by] {
      number += by;
      // Keeps index within the list: 0 to 2 for three effects, 0 for none. The count is not
      // limited here; Play takes a negative one as 0.
      index = std::clamp(index, 0, std::max(static_cast<int>(effects.size()) - 1, 0));
      ShowChoice();
    });
  };
  step(indexUp, index, 1);
  step(indexDown, index, -1);
  step(countUp, count, 1);
  step(countDown, count, -1);
  play->clicked.Add(*this, [this] { Run(Play()); });
  ShowChoice();
}

void TestEffect::ShowChoice() {
  indexText->Set(Format("Index: {}", index));
  countText->Set(Format("Count: {}", count));
}

void TestEffect::OnFrame() {
  fpsText->Set(Format("{:F1}", 1 / Time::Delta()));
  const auto [used, size] = Device::Heap();
  TotalMemoryText->Set(
      Format("Total: {}  Heap: {}  Used: {}", Megabytes(Device::MemoryInUse()), Megabytes(size), Megabytes(used)));
  if (IStt->on) TotalMemoryTextureText->Set(Megabytes(Texture::MemoryInUse()));
  if (ISss->on) TotalShaderText->Set(Megabytes(Gpu::ShaderMemory()));
}

Routine TestEffect::Play() {
  const auto wanted = static_cast<size_t>(std::max(count, 0));
  // Effects that have gone meanwhile leave empty references, which must not count as playing.
  std::erase_if(playing, [](const Ref<SceneObject>& effect) { return !effect; });
  while (playing.size() > wanted) {
    playing.front()->Destroy();
    playing.erase(playing.begin());
  }
  // The number wanted is fixed at the press, but index is read anew after each pause, so a choice
  // changed meanwhile applies to the effects still to come.
  while (playing.size() < wanted && !effects.empty()) {
    const Ref<SceneObject> effect = EffectRecoveryManager::GetEffectObject(effects[static_cast<size_t>(index)]);
    if (!effect) co_return;
    effect->SetPosition(Place + Random::InUnitSphere());
    effect->SetActive(true);
    playing.push_back(effect);
    co_await Seconds(0.1f);
  }
}
