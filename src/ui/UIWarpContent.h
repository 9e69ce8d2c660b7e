// The list of windows: as many rows as are in sight, filled as they come.
#pragma once

#include <map>

#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"

class UIWarpContent : public RecycledList {
 public:
  using OnInitializeItem = std::function<void(Ref<SceneObject> item, int dataIndex)>;

  void SetOnInitializeItem(OnInitializeItem onInitializeItem);
  void Init(int dataCount);
  void setUpdateRectItem(int scrollPerLineIndex);
  // One entry more or less; what is in sight is filled again.
  void AddItem(int dataIndex);
  void DelItem(int dataIndex);
  // What is filled next comes from below, line after line, until the first one has arrived after `seconds`.
  void FlyIn(float seconds = 0.5f);

 private:
  struct Flight {
    int index = 0;
    Tween tween;
  };
  void Fly(const Ref<SceneObject>& row, int index);
  std::map<const SceneObject*, Flight> flights;
  float flightTime = 0;  // 0: they are just there
};

TYPE_ELSEWHERE(UIWarpContent)
