// Panels of a window that slide in from beside their places, and out again.
//
//   panels.Wait({{View->TopLeft, {-290, 0, 0}}, {View->TopRight, {250, 0, 0}}});
//   panels.In(0.3f, [this] { BindButtons(); });
#pragma once

#include <functional>
#include <vector>

#include "engine/base/maths.h"
#include "engine/base/ref.h"

class SceneObject;

class SlidingPanels {
 public:
  struct Panel {
    Ref<SceneObject> node;
    Vec3 aside;  // from its place
  };
  void Know(std::vector<Panel> given);  // they are at their places
  void Wait(std::vector<Panel> given);  // outside, until they are called in
  void In(float seconds, std::function<void()> done = {}) const { Slide(0, seconds, std::move(done)); }
  void Out(float seconds, std::function<void()> done) const { Slide(1, seconds, std::move(done)); }

 private:
  void Slide(float aside, float seconds, std::function<void()> done) const;
  std::vector<Panel> panels;
  std::vector<Vec3> places;
};
