// Opens gifts of one kind, one after the other. What was in them arrives as belongings, and is shown by itself.
#pragma once

#include "ui/UILogic.h"

class Text;
class Toggle;

class GiftOpenMono : public UIMonoBase {
 public:
  Ref<Text> mItemNum;
  Ref<Image> mItemIcon;
  Ref<UIWrapper> mOKBtn, mBackBtn, mOpenBtn;
  Ref<Toggle> mIsPlayAniToggle;  // on: at once, without a show
  FIELDS_AFTER(UIMonoBase, mItemNum, mItemIcon, mOKBtn, mBackBtn, mOpenBtn, mIsPlayAniToggle)
};

class GiftOpenUI : public UISingletonMono<GiftOpenUI, GiftOpenMono> {
 public:
  // And opens the first one; `riid` is shown when there are none of the other. `action` follows unless all were opened.
  static void Show(int ciid, int riid, std::function<void()> action);
  void OnStarted() override;

 private:
  void OpenOne();
  void RefreshItemNum();
  void PlayEffect();  // and opens it
  void SendOpenGift();
  void Lock(bool locked);  // while one is being opened
  int itemId = 0, num = 0;
  std::function<void()> action;
};
