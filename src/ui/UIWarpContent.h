// The list of windows: as many rows as are in sight, filled as they come.
#pragma once

#include "engine/ui/widgets.h"

class UIWarpContent : public RecycledList {
 public:
  using OnInitializeItem = std::function<void(Ref<SceneObject> item, int dataIndex)>;

  void SetOnInitializeItem(OnInitializeItem onInitializeItem);
  void Init(int dataCount) { SetCount(dataCount); }
  void setUpdateRectItem(int scrollPerLineIndex) { ScrollTo(scrollPerLineIndex * columns); }
  // One entry more or less; what is in sight is filled again.
  void AddItem(int dataIndex);
  void DelItem(int dataIndex);
};

TYPE_ELSEWHERE(UIWarpContent)
