// Two duties in every fight: it protects who stands in the own base, and counts the ink at the end.
#pragma once

#include <functional>
#include <vector>

#include "core/TeamColours.h"
#include "engine/scene/component.h"

class LiveInFightingInstance : public Component {
 public:
  static inline Ref<LiveInFightingInstance> Instance;

  // From now on who is in a base is looked for.
  void SetBaseObject();

  // How many of the colours to count lie on the floor; the others count half.
  int FloorCount = 0;
  // Tells of the two colours and of bare ground, some 60 frames later.
  void CalculateResultWithDelay(std::vector<QxColor> colours, const QxColor& color1, const QxColor& color2,
                                std::function<void(int, int, int)> callback);

  Routine LiveIEnumerator(float seconds, std::function<void()> callback);  // calls it later

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  Routine DelayedGetResult(std::vector<QxColor> colours, QxColor color1, QxColor color2,
                           std::function<void(int, int, int)> callback, int floorCount);
  void CheckBases();
  Ref<SceneObject> base1Object, base2Object;
  bool isCloudUpdate = false;
  int lastUpdateCount = 0;
};
