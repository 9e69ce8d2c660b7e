// One hit of a paint ray, on its way to become a stamp of ink.
#pragma once

#include <optional>

#include "core/TeamColours.h"
#include "engine/physics/physics.h"

class PlayerInfo;

// Who paints, and for whom it counts. Fighters turn into one by themselves.
struct Painter {
  QxColor ink;                    // as it lies in the paint textures; none: it cleans
  bool friendly = false;          // on the local player's side
  int seat = 0;                   // Monster: no fighter
  Ref<PlayerInfo> rayPlayerInfo;  // empty for who gets no score

  static constexpr int Monster = 100;
  Painter() = default;
  Painter(const QxColor& ink, bool friendly, int seat = Monster) : ink(ink), friendly(friendly), seat(seat) {}
  Painter(PlayerInfo& fighter);
  static Painter OtherSide();               // the one against the local player
  static Painter OfMonster(int monsterId);  // towers paint for their side, the others for the other side
};

struct RayVerts {
  Ref<SceneObject> rayGameObject;
  Vec2 rayHitCoord{0};  // in the object's paint texture, 0..1
  Vec3 rayHitPoint{0};
  QxColor rayHitColor;
  int round = 0;           // pixels around the middle one, and
  float reach = 0;         // metres that they cover at least, where pixels are finer than usual
  float InkScorePlus = 1;  // factor of the score
  int local = 0;           // the painter's seat
  Ref<PlayerInfo> pInfo;
};

class UVToolsController {
 public:
  // What a hit leaves; nothing when there is no place for ink.
  static std::optional<RayVerts> DetaiBeginWithRaycastHit(const Hit& hit, const Painter& painter, int round,
                                                          float reach, float score);
};

class UVTools {
 public:
  // Where a hit lies in the paint texture of what was hit; 0..1, a little more at the rims.
  static std::optional<Vec2> GetUV(const Hit& hit);
  // Of a point in a triangle's plane: `m` belongs to the third corner, `n` to the second. 0 without an area.
  static void GetMAndN(Vec3 vp1, Vec3 vp2, Vec3 vp3, Vec3 vp0, float& fm, float& fn);
};
