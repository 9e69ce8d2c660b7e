// What one more fight may bring: tasks and achievements that fights count for. Done ones come first, then those that
// the last fight moved. A list in the page after a fight.
#pragma once

#include <functional>
#include <vector>

#include "engine/ui/widgets.h"
#include "events/Goals.h"
#include "ui/UILogic.h"

class ShowItemBaseMono;

class NearGoalMono : public UIMonoBase {
 public:
  Ref<ShowItemBaseMono> mReward;
  Ref<Text> mText, mNum;
  Ref<Image> mFill;
  Ref<UIWrapper> mGet;
  Ref<Text> mFights;  // in place of the button: how many more
  FIELDS_AFTER(UIMonoBase, mReward, mText, mNum, mFill, mGet, mFights)
};

class NearGoals : public UIMonoBase {
 public:
  static void Remember();  // how far everything is, before a fight is paid
  std::vector<Ref<NearGoalMono>> mGoals;
  Ref<Text> mNone;
  Ref<ClaimAll> mAll;
  FIELDS_AFTER(UIMonoBase, mGoals, mNone, mAll)
  void OnStarted() override;

  struct Near {
    Goal goal;
    std::function<void()> claim;
    int left = 0;    // until it is done
    int fights = 0;  // like the last one that takes; 0: the last one was of no use for it
  };
  static std::vector<Near> Find();

 private:
  void Draw();
};
