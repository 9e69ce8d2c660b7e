// What the first recharge brings: for a single one, and for all together.
#pragma once

#include "events/EventTasks.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UILogic.h"

class ChargeGroupMono : public UIMonoBase {
 public:
  Ref<Text> mText;
  Ref<Image> mImage;
  Ref<SceneObject> mContent;
  Ref<ClaimButton> mClaim;
  FIELDS_AFTER(UIMonoBase, mText, mImage, mContent, mClaim)
};

class ChargeFirstUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBgBtn, mClose, mChargeBtn;
  Ref<Text> mPayNumber, mOncePayNumber, mMaxPayNumber;
  std::vector<Ref<ChargeGroupMono>> mGroups;
  FIELDS_AFTER(UIMonoBase, mBgBtn, mClose, mChargeBtn, mPayNumber, mOncePayNumber, mMaxPayNumber, mGroups)
};

class ChargeFirstUI : public UISingletonMono<ChargeFirstUI, ChargeFirstUIMono> {
 public:
  static void Show();
  void OnStarted() override;

 private:
  void RefreshShow();
  void RefreshPayNumber();
  void ShowPayers();
  std::vector<EventTasks> groups;
  static inline int chargeNum = 0;  // players who recharged, as the server told last
};
