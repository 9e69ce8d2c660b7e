/*
 * Fills rows for goals and passes their claims back to whoever made the list. ShowGoals hands the
 * list a function that calls Fill for a row by its index, and offers the ready goals together to
 * ClaimAll. Fill gives the button the goal's state, the claim and the way to go.
 */
#include "events/TaskBaseMono.h"

#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UITool.h"

static const RegisterComponent<TaskBaseMono> registered;

void TaskBaseMono::Fill(const Goal& goal, ClaimCall claim) {
  mDecText->Set(goal.text);
  // A count set beforehand goes first; else the progress stops at the aim, so 5 of 3 reads 3/3.
  if (mCurAndTargetText)
    mCurAndTargetText->Set(goal.count.empty() ? Format("{}/{}", std::min(goal.now, goal.aim), goal.aim) : goal.count);
  if (mCostContent) FillRewards(mCostContent, goal.costs);
  FillRewards(mRewardContent, goal.rewards);
  std::function<void()> go;
  // Without costs or a condition there is nowhere to lead, and `go` stays empty.
  if (!goal.costs.empty() || !goal.condition.empty()) go = [goal] { OnClickGoto(goal); };
  mClaim->Show(goal.Is(), std::move(claim), std::move(go));
  if (goal.Is() == ClaimState::Going && !goal.locked.empty()) mClaim->ShowLocked(goal.locked);
}

void TaskBaseMono::OnClickGoto(const Goal& goal) {
  if (!goal.costs.empty()) return Screens::Open("FightGameList");  // fights bring what is handed in
  UITool::GetAchieveConditionGoto(goal.condition);
}

void ShowGoals(UIWarpContent& list, std::vector<Goal> goals, std::function<void(const Goal&, OnReply)> claim,
               bool IsAnim) {
  // Counted before the goals are moved into the row function.
  const int count = static_cast<int>(goals.size());
  if (const Ref<ClaimAll> all = list.Object().Parent()->GetBelow<ClaimAll>()) {
    std::vector<std::function<void()>> ready;
    for (const Goal& goal : goals)
      if (goal.Is() == ClaimState::Ready) ready.push_back([=] { claim(goal, [](const Reply&) {}); });
    all->Offer(std::move(ready));
  }
  list.SetOnInitializeItem([=, goals = std::move(goals)](const Ref<SceneObject>& row, int index) {
    const Goal& goal = goals[static_cast<size_t>(index)];
    row->Get<TaskBaseMono>()->Fill(goal, [=](OnReply then) { claim(goal, std::move(then)); });
  });
  if (IsAnim) list.FlyIn();
  list.Init(count);
}
