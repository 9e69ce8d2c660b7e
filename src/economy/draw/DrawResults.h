// What a draw brought: one thing, or ten that are turned up one after the other. A thing that the player owned for good
// turns into what he gets for it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/ShowItemBaseMono.h"
#include "ui/UILogic.h"

struct Prize {
  RewardShowData item;
  RewardShowData instead;  // ItemId 0: nothing
  // "10002,1,7;20002,1,-1,2,40": the last two of an entry stand for what it turned into.
  static std::vector<Prize> Read(std::string_view text);
};

// The part "draws/Results" has the nodes.
class DrawResults : public UIMonoBase {
 public:
  std::vector<Ref<ShowItemBaseMono>> mSlots;
  Ref<ShowItemBaseMono> mSingle;
  Ref<UIWrapper> mBack, mBtn, mAgainBtn;  // away, fine, once more
  Ref<UIWrapper> mWearBtn;                // on, if it is a single thing to wear
  Ref<Text> mAgainText;
  FIELDS_AFTER(UIMonoBase, mSlots, mSingle, mBack, mBtn, mAgainBtn, mWearBtn, mAgainText)

  // `turnedUp` runs for each; `all` after the last one.
  void Show(std::vector<Prize> prizes, const std::string& again, std::function<void(const Prize&)> turnedUp = {},
            std::function<void()> all = {});
  // Nothing is turned up while `covering` is shown.
  void Bind(std::function<void()> close, std::function<void()> again, Ref<SceneObject> covering = {});

 private:
  void Next();
  void SetButtonCanClick(bool on);
  void OfferToWear(const Prize& prize);
  static void TurnInto(const Ref<ShowItemBaseMono>& cell, const Prize& prize);
  std::vector<Prize> waiting;  // those still to be turned up, the next one last
  std::function<void(const Prize&)> turnedUp;
  std::function<void()> all, close;
  size_t shown = 0;
  Ref<SceneObject> covering;
  Scope turning;  // of the present draw
};
