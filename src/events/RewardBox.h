// A chest on the way to something: closed, glowing once it can be opened, and open. Pressing it opens it, or shows what
// is inside before that. The part "events/Box" has the nodes.
#pragma once

#include "engine/ui/widgets.h"
#include "events/Goals.h"
#include "ui/UIWrapper.h"

class RewardBox : public Component {
 public:
  Ref<UIWrapper> mClosed, mOpened;
  Ref<SceneObject> mGlow;
  Ref<Text> mNum;  // what it asks for
  void Show(const Goal& goal, ClaimCall claim);
  FIELDS(mClosed, mOpened, mGlow, mNum)
};
