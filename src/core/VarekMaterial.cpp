/*
 * Drives a material that belongs to this object alone: a timer set at the start destroys the
 * object, and each frame writes tint, tiling and scroll.
 */
#include "core/VarekMaterial.h"

#include "engine/base/clock.h"
#include "engine/render/renderers.h"

static const RegisterComponent<VarekMaterial> registered;

void VarekMaterial::VarekDelete() { Object().Destroy(); }

void VarekMaterial::OnStarted() {
  if (life > 0) After(life, [this] { VarekDelete(); });
  myRender = Get<Visual>();
}

void VarekMaterial::OnFrame() {
  if (!myRender) return;
  Material& material = myRender->OwnMaterial();
  // The curve scales the tint's own opacity, read at game time, not at the effect's age.
  material.Set("_TintColor", _TintColor.Alpha(_TintColor.a * AlphaAt(static_cast<float>(Time::Now()))));
  if (UVTile != Vec2(1)) material.textureScale = UVTile;
  material.textureOffset += UVSpeed * Time::Delta();
}

float VarekMaterial::AlphaAt(float time) const {
  for (size_t i = 0; i < alphaCurve.size(); ++i) {
    if (time > alphaCurve[i].x) continue;
    if (i == 0) return alphaCurve[0].y;
    const Vec2 from = alphaCurve[i - 1], to = alphaCurve[i];
    // Here from.x < time <= to.x, so the divisor is above zero even when points share a time. With
    // {0, 1} and {2, 0}, time 0.5 gives 0.75.
    return Lerp(from.y, to.y, (time - from.x) / (to.x - from.x));
  }
  return alphaCurve.empty() ? 1 : alphaCurve.back().y;
}
