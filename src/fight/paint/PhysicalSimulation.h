// What a moving thing touches: rays laid through its volume once, and cast from wherever it is in each frame. The
// volume is centred on the thing.
#pragma once

#include <optional>
#include <vector>

#include "engine/physics/physics.h"

class PhysicalSimulationRay {
 public:
  virtual ~PhysicalSimulationRay() = default;
  Vec3 boundSize{0};  // at scale 1

  // One of these each time the thing starts, with its layer and its scale in the world. By itself it looks for what the
  // effects of its side hurt, and for floors.
  void OnInitWithColliderAndLayer(int selfLayer, Vec3 scale, std::optional<LayerMask> mask = {});
  void OnInitBrushWithColliderAndLayer(int selfLayer, Vec3 scale);  // no floors
  void OnInitWithColliderFloorLayer(Vec3 scale);                    // floors only

  // The first ray that meets something tells, not the nearest hit.
  Hit isCollisionToOther(Vec3 position, Quat rotation) const;
  // For what flies ahead: the first thing on its way since the last frame, however far that was.
  Hit isCollisionOnWay(Vec3 from, Vec3 to, Quat rotation) const;
  // The same for what falls or floats, whatever way it looks: it touches things beside it, too.
  Hit isCollisionAfter(Vec3 step, Vec3 position, Quat rotation) const;

  struct Ray {
    Vec3 start, direction;
    float length;
  };
  const std::vector<Ray>& Rays() const { return rays; }

 protected:
  explicit PhysicalSimulationRay(Vec3 boundSize) : boundSize(boundSize) {}
  virtual std::vector<Ray> SetRayInfoList(Vec3 size) const = 0;

 private:
  void Lay(Vec3 scale, LayerMask mask);
  std::vector<Ray> rays;
  LayerMask rayLayerValue = 0;
};

// A grid of rays ahead and to the right through a box.
class BoxPhysical : public PhysicalSimulationRay {
 public:
  explicit BoxPhysical(Vec3 boundSize = Vec3(0)) : PhysicalSimulationRay(boundSize) {}
  float posDistanceVeryRay = 0.5f;  // between two rays
  float rayDistance = 0;            // how far they reach out of the box

 protected:
  std::vector<Ray> SetRayInfoList(Vec3 size) const override;
};

// For small boxes: the edges at one corner, there and back.
class LittleBoxPhysical : public PhysicalSimulationRay {
 public:
  explicit LittleBoxPhysical(Vec3 boundSize = Vec3(0.5f)) : PhysicalSimulationRay(boundSize) {}
  bool IsBox = false;  // all three edges instead of those ahead and up

 protected:
  std::vector<Ray> SetRayInfoList(Vec3 size) const override;
};

// Into a ball and out of it; its radius is the x of the size.
class ShperePhysical : public PhysicalSimulationRay {
 public:
  explicit ShperePhysical(Vec3 boundSize) : PhysicalSimulationRay(boundSize) {}

 protected:
  std::vector<Ray> SetRayInfoList(Vec3 size) const override;
};
