// Gives the costly surfaces of an object one simple look.
#pragma once

#include <string_view>

#include "engine/scene/component.h"

// The shaders that are replaced.
class WillChangeShaderNames {
 public:
  // Compared as whole names, so an entry covers neither variants nor longer names that begin with
  // it.
  static constexpr std::string_view shaderNames[] = {
      "OpenGL ES 3.0/Refraction_Glass",
      "Legacy Shaders/Transparent/Cutout/Diffuse",
      "OpenGL ES 3.0/Glass_Opacity",
      "Morvanti_shader/led/blend colors",
      "Morvanti_shader/Effect/Lg_Emission",
      "OpenGL ES 3.0/led/Rotator-3",
      "Morvanti_shader/Effect/xuanwo_Opacity",
      "Morvanti_shader/yanjing",
      "Morvanti_shader/bingzhu",
      "Morvanti_shader/Effect/dandao",
      "Morvanti_shader/Effect/glass_box",
      "Legacy Shaders/Diffuse",
      "Morvanti_shader/Effect/jiaoyin_Vertex Color",
      "Particles/Alpha Blended Smoothstep Blood Lit",
      "Morvanti_shader/Effect/dandao_Vertex Color",
      "Morvanti_shader/Effect/rj_Vertex Color_Opaque",
      "Morvanti_shader/Effect/qiangkou_Screen",
      "Morvanti_shader/Effect/Melt_Particle_Opaque_Color Blend",
      "Morvanti_shader/Emission_Glass",
  };
};

// Does nothing by itself: someone has to call it once the model's visuals are there, as those
// added later aren't reached.
class SceneObjectShaderToLow : public Component {
 public:
  // Covers mesh visuals only. A second call finds nothing more to do, since the simple shader
  // isn't in the list.
  void ChangeAllShaderToLow();  // pictures stay
};
