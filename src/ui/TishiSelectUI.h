// The question box: a message or a price, with one or two buttons. Each call shows one more; the newest is Instance.
#pragma once

#include "ui/UILogic.h"

class Text;
class Toggle;

class TishiSelectUIMono : public UIMonoBase {
 public:
  Ref<SceneObject> RootTf;  // the panel that grows and shrinks
  Ref<UIWrapper> mOKBtn, mCancelBtn, mCloseBtn;
  Ref<Text> mMsgText, mOkText, mCancelText;
  Ref<SceneObject> mNormalMsg, mShopMsg;  // the message, or the price
  Ref<SceneObject> mMoneyType;
  Ref<Text> mMoney, mLastMsg;
  Ref<Toggle> mSecletedItem;  // use the discount voucher
  Ref<Text> mDiscountItemMsg, mNoDiscountItemMsg;
  FIELDS_AFTER(UIMonoBase, RootTf, mOKBtn, mCancelBtn, mCloseBtn, mMsgText, mOkText, mCancelText, mNormalMsg, mShopMsg,
               mMoneyType, mMoney, mLastMsg, mSecletedItem, mDiscountItemMsg, mNoDiscountItemMsg)

  void Prefer(bool agreeing);  // which answer Enter gives: that, or to leave all as it is
};

class TishiSelectUI : public UISingletonMono<TishiSelectUI, TishiSelectUIMono> {
 public:
  using Answer = std::function<void()>;
  using VoucherAnswer = std::function<void(int useVoucher)>;  // 1 or 0

  static void Show(const std::string& msg, Answer sureCallBack, Answer cancleCallBack = {},
                   const std::string& okMsg = "确定", const std::string& cancelMsg = "取消", int sortOrder = 200);
  // Before what can't be taken back. Who presses keys in haste changes nothing.
  static void Warn(const std::string& msg, Answer sureCallBack, Answer cancleCallBack = {},
                   const std::string& okMsg = "确定", const std::string& cancelMsg = "取消", int sortOrder = 200);
  // Between two things that both change something: Esc does neither.
  static void Choose(const std::string& msg, Answer sureCallBack, Answer cancleCallBack, const std::string& okMsg,
                     const std::string& cancelMsg, int sortOrder = 200);
  static void ShowOK(const std::string& msg, Answer cancel = {}, const std::string& cancelMsg = "确定",
                     int sortOrder = 200);
  // From the built-in template, at once: before any bundle can be read.
  static void RsShowOK(const std::string& msg, Answer cancel = {}, const std::string& cancelMsg = "确定",
                       int sortOrder = 200);
  static void ShopShow(int costId, const std::string& price, Answer sureCallBack, Answer cancleCallBack = {},
                       const std::string& lastMsg = {}, const std::string& okMsg = "买买买",
                       const std::string& cancelMsg = "不了");
  static void ShopShowWithDisCountItem(int costId, const std::string& price, int vItemID, int discountPrice,
                                       VoucherAnswer sureCallBack, Answer cancleCallBack = {},
                                       const std::string& lastMsg = {}, const std::string& okMsg = "买买买",
                                       const std::string& cancelMsg = "不了");

  // Another question in the open dialog, which keeps its buttons; nothing when there is none.
  static void Refresh(const std::string& msg, Answer sureCallBack, Answer cancleCallBack,
                      const std::string& okMsg = "确定", const std::string& cancelMsg = "取消", int sortOrder = 200);
  void AnimationClose();  // without any answer

  void OnStarted() override;
  void OpenAnimation(std::function<void()> callBack = {}) override;
  void CloseAnimation(std::function<void()> callBack) override;

 private:
  void Ask(const std::string& text, Answer agrees, Answer declines, const std::string& ok, const std::string& cancel,
           int order);
  void Tell(const std::string& text, Answer answer, const std::string& button, int order);  // one button
  void Fill();
  void ShowPrice();
  void ShowVoucher();
  void Sure();
  void Cancel();

  std::string msg, okmsg, cancelmsg, price, lastMsg;
  Answer sureCallBack, cancleCallBack;
  VoucherAnswer sureDiscountCallBack;
  bool isShop = false, isShowOk = true, warns = false, isChoice = false;
  int costType = 0, sortOrder = 200;
  int discountItemId = 0, discountPrice = 0;  // below 1: no voucher; what one takes off the price
};
