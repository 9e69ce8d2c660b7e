// What the things on user-made maps look like. Blocks, ramps and platforms are made from the measures in their rows,
// all others are copies of templates. They stand on their place.
#pragma once

#include <map>

#include "engine/base/maths.h"
#include "engine/base/ref.h"

class SceneObject;
struct UGCData;

class MapItems {
 public:
  // As the record has it; empty when there is no such thing.
  static Ref<SceneObject> InstanceObject(const UGCData& record, const Ref<SceneObject>& parent);
  static void Join(const UGCData& record, const std::map<int, Ref<SceneObject>>& made);  // with its partner, by ids
  struct Space {
    Vec3 min, max;
  };
  static Space SpaceOf(const SceneObject& thing);  // that it fills in the scene
  static Vec3 ColourOf(int item);                  // of what is built from blocks
  static bool TakesInk(int item);                  // it becomes a part of the map's ground
  // Mechanisms that take ink have a surface of their own: twice the size of its picture. 0 for all others.
  static int GetPaintSize(int item);
};
