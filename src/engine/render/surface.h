// How the present camera sees a surface: from where, in which light, with which material.
#pragma once

#include "engine/render/programs.h"

class Camera;
class Material;
class Visual;

constexpr float Unlimited = 1e9f;
inline const Mat4 Nowhere = [] {
  Mat4 outside(0);
  outside[3] = Vec4(9, 9, 9, 1);
  return outside;
}();

// What is drawn into.
struct DrawnPicture {
  uint32_t number = 0;  // counts what cameras draw
  Vec2 size{1};
  bool flipped = false;  // targets are drawn upside down, so that their row 0 is the top
  Mat4 shadowPlace = Nowhere;
};
inline DrawnPicture picture;

Mat4 ViewProjection(const Camera& camera);
float MetresOfPixel(const Camera& camera, float away);  // what one shows of things so many metres away
// What is the same for all that a camera draws is told once.
void Use(Program& program, const Camera& camera);
// Makes the surface ready to draw with; the caller adds where it lies.
const Program& UseMaterial(const Camera& camera, const Visual& visual, const Material& material,
                           Form form = Form::Whole);
