// Where a player signs up for one of the two camps, once and for good.
#pragma once

#include "ui/UILogic.h"

class Image;
class Text;
struct CampState;

class CampMatchJoinUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mWenhaoBtn, mRandomJoinBtn;
  std::vector<Ref<UIWrapper>> mJoinBtns, mSelfCamps;  // the left camp first
  std::vector<Ref<Image>> mIcons, mBtnIcons;
  std::vector<Ref<Text>> mNames;
  Ref<Text> mTime;
  Ref<Image> mActivityName;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mWenhaoBtn, mRandomJoinBtn, mJoinBtns, mSelfCamps, mIcons, mBtnIcons, mNames,
               mTime, mActivityName)
};

class CampMatchJoinUI : public UISingletonMono<CampMatchJoinUI, CampMatchJoinUIMono> {
 public:
  CampMatchJoinUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void Refresh();
  void Join(int camp);
};
