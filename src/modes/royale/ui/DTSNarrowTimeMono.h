// When the safe zone shrinks, and whether the player gets into the next one in time.
#pragma once

#include "ui/UILogic.h"

class Image;
class Text;

class DTSNarrowTimeMono : public UIMonoBase {
 public:
  Ref<Image> mNarrowImage, mSafeImage;                  // what the poison has taken of the way, and what is safe
  Ref<SceneObject> mSelfObj;                            // the player between them
  Ref<SceneObject> mNarrowTimeObj, mWaitNarrowTimeObj;  // while it shrinks, and until then
  Ref<Text> mNarrowTimeText, mWaitNarrowTimeText;
  FIELDS_AFTER(UIMonoBase, mNarrowImage, mSafeImage, mSelfObj, mNarrowTimeObj, mWaitNarrowTimeObj, mNarrowTimeText,
               mWaitNarrowTimeText)
  void OnFrame() override;
};
