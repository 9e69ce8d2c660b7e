// A shape of ink that attacks lay over the map. Each inked point of it sends a ray, and where that meets a surface that
// takes ink, it leaves a stamp. Every attack has its own way to place the shape.
#pragma once

#include <string>

#include "fight/paint/RayVerts.h"

struct Skill;

class PaintTextureController {
 public:
  // `scale` of 1 makes a shape 5 wide; `score` is the factor of the paint score.
  explicit PaintTextureController(const std::string& shapeTextureName);

  // A bullet's splat: straight down around the bullet on floors, into the surface from `vCenter` on walls.
  void GenuarateVertList(const SceneObject& bullet, Vec3 vCenter, Vec3 hitNormal, const Painter& painter, float scale,
                         float score) const;
  void GenuarateVertListWithLineShoot(const SceneObject& shot, const Skill& skill, const Painter& painter) const;
  // From above, whatever is in between.
  void GenuarateVertListWithRocket(Vec3 vCenter, const Painter& painter, float scale, float score) const;
  // A stroke as wide as the brush.
  void GenuarateVertListWithBrush(Vec3 vCenter, Vec3 forward, Vec3 right, const Painter& painter, float scale,
                                  float score) const;
  // The strip below a charged shot, and a splat on what is ahead of its start.
  void GenuarateVertListWithBuildup(Vec3 start, Vec3 forward, Vec3 right, float length, float width, float scale,
                                    const Painter& painter, float score) const;

  // These need no shape. Five drops below a point:
  static void GenuarateVertListInkLeakage(Vec3 pos, const Painter& painter);
  // In all directions, and down. Bombs throw their ink farther up than bubbles.
  static void GenuarateVertListWithBomb(Vec3 pos, float radius, const Painter& painter, float score);
  static void GenuarateVertListWithPaoPao(Vec3 pos, float radius, const Painter& painter, float score);
  // A ring on the surface that the object stands on.
  static void GenuarateVertListWithInkSpread(const SceneObject& centre, float radius, const Painter& painter,
                                             float score);
  // A rectangle from a corner on.
  static void ConfigureDraw(Vec3 corner, Vec3 right, Vec3 forward, Vec3 direction, float length, float width,
                            const Painter& painter);
  // Below the arms of a turning table, in the colour of the other side.
  static void ClockTableDraw(Vec3 centre, const std::vector<Ref<SceneObject>>& arms, float length, float width);

 private:
  struct Shape;
  const Shape* shape;
};
