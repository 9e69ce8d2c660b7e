// Posters after the login, one after the other. Touching one opens what it tells of.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UILogic.h"

struct ActivityADData;

class ActivityAdUIMono : public UIMonoBase {
 public:
  Ref<RawImage> mImage;
  Ref<Text> mWords, mName;  // what it says, and of what it tells
  Ref<UIWrapper> mGo, mClose;
  FIELDS_AFTER(UIMonoBase, mImage, mWords, mName, mGo, mClose)
};

class ActivityAdUI : public UISingletonMono<ActivityAdUI, ActivityAdUIMono> {
 public:
  // Calls back when the last one is closed, at once when there is none.
  static void Show(std::function<void()> callBack = {});
  void OnStarted() override;

 private:
  static std::vector<ActivityADData> Posters();  // that are shown today
  void Next();
  std::vector<ActivityADData> list;
  size_t next = 0;
  std::function<void()> callBack;
};
