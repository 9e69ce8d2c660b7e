// One cell for an item, wherever one is shown. Templates take the part "ShowItemBaseMono" of style.xml, or name nodes
// of their own; all but the picture may be missing.
//
//   cell.Refresh(reward);                       // "X5", "7天", "永久"; a click tells what the item is
//   cell.Refresh(owned);                        // of the player: how many, and the time that is left
//   FillRewards(View->mRewards, goal.rewards);  // a row that holds one cell; it is copied as often as needed
#pragma once

#include <functional>
#include <vector>

#include "data/Rewards.h"
#include "engine/ui/widgets.h"
#include "ui/UIWrapper.h"

struct RoleItem;

class ShowItemBaseMono : public Component {
 public:
  Ref<Image> mItemIamge;
  Ref<Text> mItemName;
  Ref<UIWrapper> mItemTime;            // how many, or for how long: a text, or a row for digit pictures
  Ref<SceneObject> mItemTime_Forever;  // digits have no word for it
  Ref<Text> mCurNum, mTargetNum;       // what the player has of it, and what is asked or given
  Ref<SceneObject> mChosen;
  static constexpr std::string_view OptionalFields =
      " mItemName mItemTime mItemTime_Forever mCurNum mTargetNum mChosen ";

  // Nothing happens for items that the game doesn't know. Below one day: for ever.
  void Refresh(int vItemId, int vtargetNum, int vTime);
  void Refresh(const RewardShowData& reward);
  void Refresh(const RoleItem& owned);  // red on its last day
  void SetChosen(bool chosen);
  void BindClick(std::function<void()> call);  // in place of the item's card
  FIELDS(mItemIamge, mItemName, mItemTime, mItemTime_Forever, mCurNum, mTargetNum, mChosen)

 private:
  void ShowTime(const std::string& text, const std::string& digits, bool forever);
};

// What the game doesn't know is left out. In a view that scrolls sideways the row is as wide as its cells; a strip with
// arrows begins at its first page.
void FillRewards(const Ref<SceneObject>& row, const std::vector<RewardShowData>& rewards);
void FitRow(const SceneObject& row, size_t cells);  // only the width
