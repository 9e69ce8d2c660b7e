// One day's reward in a calendar: still to come, today's, or taken. The part "events/Day" has the nodes.
#pragma once

#include <functional>

#include "events/Goals.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UILogic.h"

class DayRewardMono : public UIMonoBase {
 public:
  Ref<ShowItemBaseMono> mItem;
  Ref<Text> mDay;
  Ref<SceneObject> mReady, mTaken;
  FIELDS_AFTER(UIMonoBase, mItem, mDay, mReady, mTaken)

  // Shows the goal's first reward.
  void Fill(const Goal& goal, std::function<void()> press);
};
