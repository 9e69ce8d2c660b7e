/*
 * Asks one question in the built-in template, with two answers and a close button; Show stores the
 * texts and answers, and OnStarted puts them into the view.
 */
#include "ui/TishiExitUI.h"

#include "engine/ui/widgets.h"

void TishiExitUI::Show(const std::string& msg, Answer sureCallBack, Answer cancleCallBack, const std::string& okMsg,
                       const std::string& cancelMsg, int sortOrder) {
  // While one is open, a further question is dropped together with its answers.
  if (Instance) return;
  const Ref<TishiExitUI> dialog = OpenBuiltIn("PreUI/TishiSelect", ComponentTypeOf<TishiExitUI>()).As<TishiExitUI>();
  if (!dialog) return;
  // OnStarted reads these fields, so it has to run after they are set here.
  dialog->msg = msg;
  dialog->okMsg = okMsg;
  dialog->cancelMsg = cancelMsg;
  dialog->sureCallBack = std::move(sureCallBack);
  dialog->cancleCallBack = std::move(cancleCallBack);
  dialog->sortOrder = sortOrder;
}

void TishiExitUI::OnStarted() {
  Object().GetOrAdd<Canvas>()->SetOrder(sortOrder);
  View->RootTf->GetOrAdd<UIWrapper>()->OpenAnimation();
  View->mShopMsg->SetActive(false);
  View->mNormalMsg->SetActive(true);
  // Enter gives the cancelling answer.
  View->Prefer(false);
  View->mMsgText->Set(msg);
  View->mOkText->Set(okMsg);
  View->mCancelText->Set(cancelMsg);
  // Closes without calling either answer.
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
