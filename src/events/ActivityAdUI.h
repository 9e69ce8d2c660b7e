// What is on today, told after the login: posters side by side, each with a way to what it tells of.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UILogic.h"

struct ActivityADData;

class PosterMono : public UIMonoBase {
 public:
  Ref<RawImage> mImage;
  Ref<Text> mWords, mName;  // what it says, and of what it tells
  Ref<UIWrapper> mGo;
  FIELDS_AFTER(UIMonoBase, mImage, mWords, mName, mGo)
  void Fill(const ActivityADData& poster);
};

class ActivityAdUIMono : public UIMonoBase {
 public:
  std::vector<Ref<PosterMono>> mPosters;
  Ref<Text> mHello;
  Ref<UIWrapper> mClose, mSure;
  FIELDS_AFTER(UIMonoBase, mPosters, mHello, mClose, mSure)
};

class ActivityAdUI : public UISingletonMono<ActivityAdUI, ActivityAdUIMono> {
 public:
  // Calls back when it is closed, at once when there is nothing to show.
  static void Show(std::function<void()> callBack = {});
  void OnStarted() override;

 private:
  static std::vector<ActivityADData> Posters();  // that are shown today
  std::vector<ActivityADData> list;
  std::function<void()> callBack;
};
