#include "ui/TishiExitUI.h"

#include "engine/ui/widgets.h"

void TishiExitUI::Show(const std::string& msg, Answer sureCallBack, Answer cancleCallBack, const std::string& okMsg,
                       const std::string& cancelMsg, int sortOrder) {
  if (std::exchange(isShow, true)) return;
  Open(
      "tishiselect",
      [=](TishiExitUI& dialog) {
        dialog.msg = msg;
        dialog.okMsg = okMsg;
        dialog.cancelMsg = cancelMsg;
        dialog.sureCallBack = sureCallBack;
        dialog.cancleCallBack = cancleCallBack;
        dialog.sortOrder = sortOrder;
      },
      {}, [] { isShow = false; });
}

void TishiExitUI::OnStarted() {
  Object().GetOrAdd<Canvas>()->SetOrder(sortOrder);
  View->RootTf->GetOrAdd<UIWrapper>()->OpenAnimation();
  View->mShopMsg->SetActive(false);
  View->mNormalMsg->SetActive(true);
  View->mMsgText->Set(msg);
  View->mOkText->Set(okMsg);
  View->mCancelText->Set(cancelMsg);
  View->mCloseBtn->BindClick([this] { AnimatorClose(); });
  View->mCancelBtn->BindClick([this] {
    AnimatorClose();
    if (cancleCallBack) cancleCallBack();
  });
  View->mOKBtn->BindClick([this] {
    AnimatorClose();
    if (sureCallBack) sureCallBack();
  });
}

void TishiExitUI::AnimatorClose() {
  View->RootTf->GetOrAdd<UIWrapper>()->CloseAnimation([this] { Close(); });
}

void TishiExitUI::OnDestroyed() {
  UISingletonMono::OnDestroyed();
  isShow = false;
}
