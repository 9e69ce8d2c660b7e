// The lobby's sky turns slowly, and from six in the evening to seven in the morning it is night there.
#pragma once

#include "engine/scene/component.h"

class Light;
class Sky;

class DayAndNight : public Component {
 public:
  Ref<Light> sun;
  Ref<Sky> sky;
  Ref<SceneObject> NightBG;  // lamps and whatever else only the night has
  static bool IsNight(int hour) { return hour >= 18 || hour <= 6; }

  void OnStarted() override;
  void OnFrame() override;
  FIELDS(sun, sky, NightBG)

 private:
  float skyAngle = 0;  // degrees
};
