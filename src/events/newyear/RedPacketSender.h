// The page over the panel of red packets on which one is sent.
#pragma once

#include <functional>

#include "engine/ui/widgets.h"
#include "events/newyear/RedPacket.h"
#include "ui/UIWrapper.h"

class RedPacketSender : public Component {
 public:
  Ref<Text> mNeed, mLeft, mMsg;
  Ref<Image> mIcon;
  Ref<UIWrapper> mMore, mLess, mMoreCopies, mLessCopies, mSend, mClose, mRecharge;
  Ref<InputField> mValue, mCopies, mWish;
  void Show(int sentToday, std::function<void(const RedPacket& packet)> sent);
  FIELDS(mNeed, mLeft, mMsg, mIcon, mMore, mLess, mMoreCopies, mLessCopies, mSend, mClose, mRecharge, mValue, mCopies,
         mWish)

 private:
  int MostCopies(int items) const;
  void Set(int need, int copies);
  void TakeValue(int diamonds);
  void TakeCopies(int number);
  void SendIt();
  RedPacketRules rules;
  // What would be sent: need counts items, each worth rules.worth diamonds, and copies counts
  // shares. Change them through Set, or the texts no longer match. The third, left, may fall below
  // 0.
  int need = 1, copies = 1, left = 0;
  // May be empty; SendIt checks before calling it.
  std::function<void(const RedPacket&)> sent;
  // Holds the handlers on mValue and mCopies.
  Scope editing;
};
