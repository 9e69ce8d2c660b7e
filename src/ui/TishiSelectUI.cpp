/*
 * Shows several kinds of question in one dialog. The static openers only store texts, answers and
 * flags, and Fill turns these into what is seen, on start and again after Refresh. A pressed
 * button starts the closing animation and then calls its answer, while the close button calls
 * none.
 */
#include "ui/TishiSelectUI.h"

#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "ui/ChangeSprite.h"
#include "ui/DialogKeys.h"
#include "ui/ItemFacts.h"

static const RegisterComponent<TishiSelectUIMono> registered;

static constexpr std::string_view bundle = "tishiselect";

// As wide as its text, so that it stands in the middle of its row with the icon before it.
static void Write(Text& label, const std::string& text) {
  // The width is that of the text plus 8, up to 420: a text of 100 gets 108, one of 500 gets 420.
  label.Set(text);
  label.Object().GetRect()->SetWidth(std::min(420.0f, Text::Width(text, label.size) + 8));
}

void TishiSelectUIMono::Prefer(bool agreeing) {
  Get<DialogKeys>()->enter = (agreeing ? mOKBtn : mCancelBtn)->Get<Button>();
}

// Showing

void TishiSelectUI::Show(const std::string& msg, Answer sureCallBack, Answer cancleCallBack, const std::string& okMsg,
                         const std::string& cancelMsg, int sortOrder) {
  // The capture copies the strings and answers behind the references, so they hold even if the
  // dialog is set up after the caller has returned.
  Open(bundle,
       [=](TishiSelectUI& dialog) { dialog.Ask(msg, sureCallBack, cancleCallBack, okMsg, cancelMsg, sortOrder); });
}

void TishiSelectUI::Warn(const std::string& msg, Answer sureCallBack, Answer cancleCallBack, const std::string& okMsg,
                         const std::string& cancelMsg, int sortOrder) {
  Open(bundle, [=](TishiSelectUI& dialog) {
    dialog.Ask(msg, sureCallBack, cancleCallBack, okMsg, cancelMsg, sortOrder);
    // Fill passes the opposite of this to Prefer, so Enter then presses the cancel button.
    dialog.warns = true;
  });
}

void TishiSelectUI::Choose(const std::string& msg, Answer sureCallBack, Answer cancleCallBack, const std::string& okMsg,
                           const std::string& cancelMsg, int sortOrder) {
  Open(bundle, [=](TishiSelectUI& dialog) {
    dialog.Ask(msg, sureCallBack, cancleCallBack, okMsg, cancelMsg, sortOrder);
    // Makes Escape press the close button, which gives no answer, where it otherwise presses the
    // cancel button.
    dialog.isChoice = true;
  });
}

// Sets only what a plain question needs and leaves the flags alone. Warn and Choose therefore add
// theirs afterwards, and Refresh has to reset them itself.
void TishiSelectUI::Ask(const std::string& text, Answer agrees, Answer declines, const std::string& ok,
                        const std::string& cancel, int order) {
  msg = text;
  sureCallBack = std::move(agrees);
  cancleCallBack = std::move(declines);
  okmsg = ok;
  cancelmsg = cancel;
  sortOrder = order;
}

void TishiSelectUI::ShowOK(const std::string& msg, Answer cancel, const std::string& cancelMsg, int sortOrder) {
  Open(bundle, [=](TishiSelectUI& dialog) { dialog.Tell(msg, cancel, cancelMsg, sortOrder); });
}

void TishiSelectUI::RsShowOK(const std::string& msg, Answer cancel, const std::string& cancelMsg, int sortOrder) {
  const Ref<TishiSelectUI> dialog =
      OpenBuiltIn("PreUI/TishiSelect", ComponentTypeOf<TishiSelectUI>()).As<TishiSelectUI>();
  // Without a dialog nothing is shown, and the answer is never called.
  if (dialog) dialog->Tell(msg, std::move(cancel), cancelMsg, sortOrder);
}

void TishiSelectUI::Tell(const std::string& text, Answer answer, const std::string& button, int order) {
  msg = text;
  cancleCallBack = std::move(answer);
  cancelmsg = button;
  sortOrder = order;
  // The one button left is the cancel button, which is why the answer and its caption are stored
  // as those of cancelling.
  isShowOk = false;
}

// msg and sortOrder keep their defaults here, an empty text and 200, as a price takes the place of
// the message.
void TishiSelectUI::ShopShow(int costId, const std::string& price, Answer sureCallBack, Answer cancleCallBack,
                             const std::string& lastMsg, const std::string& okMsg, const std::string& cancelMsg) {
  Open(bundle, [=](TishiSelectUI& dialog) {
    dialog.isShop = true;
    dialog.costType = costId;
    dialog.price = price;
    dialog.lastMsg = lastMsg;
    dialog.sureCallBack = sureCallBack;
    dialog.cancleCallBack = cancleCallBack;
    dialog.okmsg = okMsg;
    dialog.cancelmsg = cancelMsg;
  });
}

void TishiSelectUI::ShopShowWithDisCountItem(int costId, const std::string& price, int vItemID, int discountPrice,
                                             VoucherAnswer sureCallBack, Answer cancleCallBack,
                                             const std::string& lastMsg, const std::string& okMsg,
                                             const std::string& cancelMsg) {
  Open(bundle, [=](TishiSelectUI& dialog) {
    dialog.isShop = true;
    dialog.costType = costId;
    dialog.price = price;
    dialog.discountItemId = vItemID;
    dialog.discountPrice = discountPrice;
    dialog.lastMsg = lastMsg;
    // sureCallBack stays empty, so Sure makes just one call, the one that says whether a voucher
    // is used.
    dialog.sureDiscountCallBack = sureCallBack;
    dialog.cancleCallBack = cancleCallBack;
    dialog.okmsg = okMsg;
    dialog.cancelmsg = cancelMsg;
  });
}

void TishiSelectUI::Refresh(const std::string& msg, Answer sureCallBack, Answer cancleCallBack,
                            const std::string& okMsg, const std::string& cancelMsg, int sortOrder) {
  // Changes the newest dialog only; with none open, the question and its answers are dropped.
  if (!Instance) return;
  Instance->Ask(msg, std::move(sureCallBack), std::move(cancleCallBack), okMsg, cancelMsg, sortOrder);
  Instance->sureDiscountCallBack = {};  // whoever answers the new question buys nothing
  Instance->isShop = false;
  Instance->warns = Instance->isChoice = false;
  Tween::KillAll(Instance->Object());  // it may be on its way out
  Instance->Fill();
}

// The dialog itself

void TishiSelectUI::OnStarted() { Fill(); }

// Runs more than once in a dialog that is refreshed, so each step has to set its state in full,
// also back to hidden or plain.
void TishiSelectUI::Fill() {
  OpenAnimation();
  Object().GetOrAdd<Canvas>()->SetOrder(sortOrder);
  View->mNormalMsg->SetActive(!isShop);
  View->mShopMsg->SetActive(isShop);
  if (isShop) ShowPrice();
  View->mMsgText->Set(msg);
  View->mOkText->Set(okmsg);
  View->mCancelText->Set(cancelmsg);
  View->mCloseBtn->BindClick([this] { AnimationClose(); });
  View->mCancelBtn->BindClick([this] { Cancel(); });
  View->mOKBtn->BindClick([this] { Sure(); });
  View->Prefer(!warns);
  View->Get<DialogKeys>()->escape = (isChoice ? View->mCloseBtn : View->mCancelBtn)->Get<Button>();
  View->mOKBtn->SetShow(isShowOk);
  // Beside the other one, or in the middle.
  const Vec2 ok = View->mOKBtn->Object().GetRect()->AnchoredPosition();
  // The cancel button mirrors the other one: with that at x = 120 it stands at -120, and alone it
  // stands at 0. The hidden button's height is used all the same.
  View->mCancelBtn->Object().GetRect()->SetAnchoredPosition({isShowOk ? -ok.x : 0, ok.y});
  ShowVoucher();
}

void TishiSelectUI::ShowPrice() {
  // Types 1 and 2 take pictures 0 and 1 of the ChangeSprite; any other type is an item with its
  // own icon. Where no icon is found the picture stays as it was.
  if (costType == 1 || costType == 2)
    View->mMoneyType->Get<ChangeSprite>()->ChangeSprites(costType - 1);
  else if (auto icon = ItemFacts::Icon(costType))
    View->mMoneyType->Get<Image>()->SetSprite(std::move(icon));
  Write(*View->mMoney, price);
  View->mLastMsg->Set(lastMsg);
  View->mLastMsg->Object().SetActive(!lastMsg.empty());
}

// There are three cases: without a voucher id both the row and the note are hidden, with an id the
// player has none of only the note shows, and with one in hand the row appears, ticked from the
// start.
void TishiSelectUI::ShowVoucher() {
  Toggle& toggle = *View->mSecletedItem;
  const bool owned = discountItemId > 0 && ItemFacts::Owned(discountItemId) > 0;
  toggle.Object().SetActive(owned);
  View->mDiscountItemMsg->Object().Parent()->SetActive(owned);  // the row of both
  View->mNoDiscountItemMsg->Object().SetActive(discountItemId > 0 && !owned);
  toggle.Set(owned);
  if (!owned) return;
  const auto show = [this](bool used) {
    Write(*View->mDiscountItemMsg, Format("{}1张{}减{}{}", std::string_view(used ? "已消耗" : "消耗"),
                                          ItemFacts::Name(discountItemId), discountPrice, ItemFacts::Name(costType)));
    // A price of "100" and a discount of 30 show 70 while ticked and 100 otherwise. The price must
    // therefore be readable as a number here.
    Write(*View->mMoney, used ? std::to_string(ToInt(price) - discountPrice) : price);
  };
  // Fill may run again on the same toggle, and without this an older handler would answer as well.
  toggle.changed.Clear();
  toggle.changed.Add(*this, show);
  // The handler was added after the toggle was set, so the first texts are written by hand.
  show(true);
}

// Answers come while the dialog is still there, and it goes after its animation.

void TishiSelectUI::Sure() {
  AnimationClose();
  if (sureCallBack) sureCallBack();
  // 1 needs both a voucher id and the tick; ShowVoucher unticks the toggle when the player owns
  // none, which gives 0.
  if (sureDiscountCallBack) sureDiscountCallBack(discountItemId > 0 && View->mSecletedItem->on ? 1 : 0);
}

void TishiSelectUI::Cancel() {
  AnimationClose();
  if (cancleCallBack) cancleCallBack();
}

void TishiSelectUI::AnimationClose() {
  CloseAnimation([this] { Close(); });
}

void TishiSelectUI::OpenAnimation(std::function<void()> callBack) {
  // callBack goes with the fade of 0.4 seconds, not with the growth of the panel, which takes 0.6.
  OpenByFade(0.4f, std::move(callBack));
  Tween::Scale(View->RootTf, 1, 0.6f).From(0.0f).Ease(OutBack);
}

void TishiSelectUI::CloseAnimation(std::function<void()> callBack) {
  Tween::Scale(View->RootTf, 0, 0.3f).Ease(InBack);
  CloseByFade(std::move(callBack));
}
