// Moves and fades the picture of an effect, and ends the effect after its time.
#pragma once

#include "engine/scene/component.h"

class Visual;

class VarekMaterial : public Component {
 public:
  float life = 0;  // seconds; 0: for ever
  Colour _TintColor{0.5f, 0.5f, 0.5f, 0.5f};
  std::vector<Vec2> alphaCurve{{0, 1}, {2, 1}};  // seconds of game time, factor of the tint's opacity
  Vec2 UVTile{1}, UVSpeed{0};                    // UVSpeed: pictures a second

  void VarekDelete();
  void OnStarted() override;
  void OnFrame() override;
  FIELDS(life, _TintColor, alphaCurve, UVTile, UVSpeed)

 private:
  float AlphaAt(float time) const;
  Ref<Visual> myRender;
};
