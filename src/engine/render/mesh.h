// Triangles, kept readable in memory: physics, paint and navigation work from the same lists.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/maths.h"

struct Mesh {
  struct Part {                     // one per material
    uint32_t first = 0, count = 0;  // indices
  };
  struct Weights {  // up to four bones per vertex
    uint8_t bone[4]{};
    uint8_t weight[4]{};  // of 255
  };

  std::string name;
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uv, uv2;  // y down, as in textures; uv2: where paint lies
  std::vector<Colour> colours;
  std::vector<uint32_t> indices;  // front faces turn clockwise, seen from outside
  std::vector<Part> parts;        // none: all indices, one material
  std::vector<Weights> weights;
  std::vector<std::string> bones;  // names, in the order the weights count
  std::vector<Mat4> bindPoses;

  // Makes the same shape out of fewer triangles, which lie at most so many metres beside these. None: it has no other.
  std::function<std::shared_ptr<Mesh>(float metres)> coarse;

  void Changed() {  // after lists were written
    ++version;
    coarse = nullptr;
  }
  void ComputeNormals();
  void Bounds(Vec3& min, Vec3& max) const;
  void Append(const Mesh& other, const Mat4& place);

  static std::shared_ptr<Mesh> Box(Vec3 size, float rounding = 0, int steps = 3);
  // A box whose top covers only this part of it, in shares of its width and depth: roofs, ramps, hulls.
  static std::shared_ptr<Mesh> Tapered(Vec3 size, const Rectangle& top);
  static std::shared_ptr<Mesh> Sphere(float radius, int segments = 16);
  static std::shared_ptr<Mesh> Capsule(float radius, float height, int segments = 12);
  static std::shared_ptr<Mesh> Cylinder(float bottom, float top, float height, int segments = 16);
  // Turned about the y axis: radius and height of its outline, from the bottom up.
  static std::shared_ptr<Mesh> Turned(const std::vector<Vec2>& outline, int segments = 20);
  static std::shared_ptr<Mesh> Plane(Vec2 size, int cells = 1);

  Mesh() = default;
  Mesh(const Mesh&) = delete;
  ~Mesh();

  uint32_t version = 1;

 private:
  friend class Gpu;
  uint32_t uploaded = 0;  // the version that the card has
  uint32_t handles[3]{};
  mutable uint32_t boundsVersion = 0;
  mutable Vec3 boundsMin{0}, boundsMax{0};
};
