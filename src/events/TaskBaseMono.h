// One row for something to work towards: what it is, how far the player got, what it gives, and the button. The part
// "events/TaskRow" has the nodes, "events/TaskList" a list of them.
#pragma once

#include <functional>
#include <vector>

#include "events/Goals.h"
#include "ui/UILogic.h"
#include "ui/UIWarpContent.h"

class TaskBaseMono : public UIMonoBase {
 public:
  Ref<Text> mDecText, mCurAndTargetText;
  Ref<SceneObject> mCostContent, mRewardContent;  // rows of cells: what is handed in for it, what it gives
  Ref<ClaimButton> mClaim;
  static constexpr std::string_view OptionalFields = " ResetBgRectTrans PerspevtiveObj mCurAndTargetText mCostContent ";
  FIELDS_AFTER(UIMonoBase, mDecText, mCurAndTargetText, mCostContent, mRewardContent, mClaim)

  // Who isn't there yet is led to where it is done.
  void Fill(const Goal& goal, ClaimCall claim);
  static void OnClickGoto(const Goal& goal);
};

// Fills a list of such rows, in the order of the goals, and the ClaimAll beside it, if there is one. Those in sight
// fly in when `IsAnim` is set.
void ShowGoals(UIWarpContent& list, std::vector<Goal> goals, std::function<void(const Goal&, OnReply)> claim,
               bool IsAnim = false);
