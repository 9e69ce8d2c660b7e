// Posters after the login, one after the other, each with a way to what it tells of.
#pragma once

#include "data/ActivityRows.h"
#include "engine/ui/widgets.h"
#include "ui/UILogic.h"

class ActivityAdUIMono : public UIMonoBase {
 public:
  Ref<RawImage> mImage;
  Ref<Text> mWords;
  Ref<UIWrapper> mClose;  // leads to the next one
  FIELDS_AFTER(UIMonoBase, mImage, mWords, mClose)
};

class ActivityAdUI : public UISingletonMono<ActivityAdUI, ActivityAdUIMono> {
 public:
  // Calls back after the last one, at once when there is nothing to show.
  static void Show(std::function<void()> callBack = {});
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void Refresh();  // the next one
  std::vector<ActivityADData> m_list;
  size_t m_index = 0;
  std::function<void()> CloseCallBack;
};
