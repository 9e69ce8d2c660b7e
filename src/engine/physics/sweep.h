// How far an upright capsule or a ball gets among triangles and round pieces. Geometry only: it knows no scene.
#pragma once

#include <vector>

#include "engine/base/maths.h"

class Collider;

// A part of a collider, in coordinates near whoever asks: they stay exact far from the scene's origin.
struct Piece {
  Vec3 a{0}, b{0}, c{0};  // a triangle's corners, or a round piece's axis from a to b
  Vec3 front{0};          // out of a triangle; nothing touches it from behind. Zero: a round piece
  float radius = 0;       // of a round piece
  Vec3 min{0}, max{0};
  Collider* collider = nullptr;
  int triangle = -1;  // in the mesh's own list
};

// The axis of a capsule, upwards from its lower end; of a ball when the length is 0.
struct Axis {
  Vec3 low{0};
  float length = 0;
};

struct Clearance {
  float distance;  // from the piece's surface to the axis; negative when it crosses the surface
  Vec3 normal;     // away from the piece
};
Clearance Measure(const Axis& axis, const Piece& piece);

struct Stop {
  float fraction = 1;  // of the way
  Vec3 normal{0};
  const Piece* piece = nullptr;  // null: nothing was in the way
};
// Pieces that are overlapped at the start stop only what goes deeper into them.
Stop Sweep(const Axis& axis, float radius, Vec3 way, const std::vector<Piece>& pieces);
