// How each kind of attack leaves its ink. One call paints it all; the ink shows within a few frames.
#pragma once

#include <string>

#include "fight/paint/RayVerts.h"

class AudioSource;
class BulletInfo;
struct Buff;
struct Skill;

class QXFightRange {
 public:
  static std::optional<Painter> PainterOf(const BulletInfo& bullet);  // nobody when the attacker is gone
  // A bullet that hit a surface; the painter is who fired it, if still there.
  static void FightWithBulletInfo(const BulletInfo& bullet, const SceneObject& shot, Vec3 hitPosition, Vec3 hitNormal);
  static void DrawWithBulletInfo(const SceneObject& shot, Vec3 hitPosition, Vec3 hitNormal);  // the tutorial's own shot
  static void LineGunPaintWithRay(const BulletInfo& bullet, const SceneObject& shot, const Painter& painter);
  static void DrawInkLeakage(Vec3 position, const Painter& painter);
  static void BrushPaintWithRay(Vec3 position, const SceneObject& brush, const Skill& skill, const Painter& painter);
  // A charged shot from the start of its message to where it ended, or as far as it reaches.
  static void BuildupPaintWithRay(const BulletInfo& bullet, const Painter& painter, Vec3 right, Vec3 forward,
                                  std::optional<Vec3> end = {});
  static void BombPaintWithRay(const BulletInfo& bullet, Vec3 position, const Painter& painter);
  static void PaoPaoPaintWithRay(const BulletInfo& bullet, Vec3 position, const Painter& painter);
  static void BlastBuffPaintWithRay(const Buff& buff, Vec3 position, const Painter& painter);
  // A ring around an object on its surface: what spreads, and who slams the ground.
  static void InkSpreadPaintWithRay(const BulletInfo& bullet, const SceneObject& centre, const Painter& painter);
  static void HitFloorPaintWithRay(const BulletInfo& bullet, const SceneObject& centre, const Painter& painter);
  // What falls from the sky: a tornado at a place, a rocket at the end of its message.
  static void FightWithLongJuanFeng(Vec3 position, const BulletInfo& bullet);
  static void FightWithRocket(const BulletInfo& bullet);

  // The mark of a drop that landed, without ink.
  static void ShowNoPaintEff(Vec3 normal, Vec3 position, const Colour& colour, Ref<AudioSource> sound);
};

class LibsDyeInk {
 public:
  // A splat from above, such as a dead fighter leaves.
  static void DyeInk(const Painter& painter, const std::string& textureName, Vec3 position, float scale);
};

class LibsVector {
 public:
  // Floor or platform below; zero when there is none.
  static Vec3 GetFloorPos(Vec3 position);
  static Vec3 GetDownPos(const SceneObject& object);  // along its own down axis
};
