/*
 * Opens gifts of one item one by one, starting with the first as soon as the window appears.
 * OpenOne either sends the request at once or plays the effect first, and both ways end in
 * SendOpenGift, whose reply counts `num` down.
 */
#include "character/bag/GiftOpenUI.h"

#include "data/GameCache.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"

static const RegisterComponent<GiftOpenMono> registered;

void GiftOpenUI::Show(int ciid, int riid, std::function<void()> action) {
  Open("giftopen",
       [=](GiftOpenUI& window) {
         window.itemId = ItemFacts::Owned(ciid) ? ciid : riid;
         window.action = action;
       },
       {.once = true});
}

void GiftOpenUI::OnStarted() {
  num = ItemFacts::Owned(itemId);
  RefreshItemNum();
  View->mItemIcon->SetSprite(ItemFacts::Icon(itemId));
  for (const Ref<UIWrapper>& way : {View->mOKBtn, View->mBackBtn})
    way->BindClick([this] {
      Close();
      if (action) action();
    });
  View->mOpenBtn->BindClick([this] { OpenOne(); });
  // The toggle means the opposite of the stored flag, hence the negation both here and when it
  // changes.
  View->mIsPlayAniToggle->Set(!GameCache::isPlayEffect);
  View->mIsPlayAniToggle->changed.Add(*this, [](bool on) { GameCache::isPlayEffect = !on; });
  OpenOne();
}

void GiftOpenUI::RefreshItemNum() { View->mItemNum->Set(std::to_string(num)); }

void GiftOpenUI::OpenOne() {
  if (num < 1) return Msg::ShowMsgErr("没有可打开的礼包了！");
  GameCache::isPlayEffect ? PlayEffect() : SendOpenGift();
}

void GiftOpenUI::PlayEffect() {
  // The buttons stay disabled through the effect and the request, until the reply unlocks them.
  Lock(true);
  // Three beats of 0.35 make 1.05 seconds, so the burst comes just as the icon's pulsing ends. The
  // request follows at 2.6.
  constexpr float Beat = 0.35f, Opens = 1.05f, Shown = 2.6f;
  const Ref<SceneObject> icon = View->mItemIcon->Object();
  Tween::Scale(icon, 1, Beat).From(1.2f).Loops(3);
  After(Opens,
        [icon] { EffectRecoveryManager::ShowOn(icon, EffectRecoveryManager::GetEffectObject("OpneFuncReward")); });
  After(Shown, [this] { SendOpenGift(); });
}

void GiftOpenUI::SendOpenGift() {
  constexpr int OpenGift = 6;
  ServerAPI::ItemOp(OpenGift, itemId, 0, 0, {*this, [this](const Reply& reply) {
                                               // Unlocked before the reply is checked, so that a
                                               // failure leaves the buttons usable and the count
                                               // unchanged.
                                               Lock(false);
                                               if (!reply) return;
                                               --num;
                                               RefreshItemNum();
                                               if (num == 0) Close();
                                             }});
}

void GiftOpenUI::Lock(bool locked) {
  for (const Ref<UIWrapper>& button : {View->mOKBtn, View->mBackBtn, View->mOpenBtn}) button->SetButtonEnable(!locked);
}
