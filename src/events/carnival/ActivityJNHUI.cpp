/*
 * Shows the carnival's days as tabs, the tasks of the chosen day as a list, and the next stage of
 * the big reward with its bar. OnStarted takes the carnival into a field that the other methods
 * share, and each activity change redraws the marks, the chosen day and the stage from it. A
 * second window lists all the stages for reading only.
 */
#include "events/carnival/ActivityJNHUI.h"

#include "core/UtilTool.h"
#include "data/GameDelegateMgr.h"
#include "events/TaskBaseMono.h"
#include "events/badges/UITag.h"
#include "net/ServerAPI.h"
#include "ui/FunctionButton.h"
#include "ui/OpenGift.h"
#include "ui/Screens.h"

static const RegisterComponent<ActivityJNHUIMono> view;
static const RegisterComponent<JNHFinalRewardListUIMono> stagesView;
static const Screens::Is screen("ActivityJNHUI", [](int) { ActivityJNHUI::Show(); });

// Until he has taken everything, after his first days or of what there is so far.
static const FunctionButton::While button("carnival", [] {
  const Carnival carnival = Carnival::Now();
  // The red dot's rule is asked directly, with -1 for any day, so a carnival that is over or done
  // for now keeps its button while the rule still finds something waiting.
  return carnival.event != 0 && (!(carnival.IsOver() || carnival.IsDoneForNow()) || UITag::JNHHDChangeCallBack(-1, -1));
});

void ActivityJNHUI::Show() { Open("activityjnhui", {}, {.once = true}); }

void ActivityJNHUI::OnStarted() {
  carnival = Carnival::Now();
  View->mBackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->mShow->Show();
  View->mRewardListButton->BindClick([] { JNHFinalRewardListUI::Show(); });
  GameDelegateMgr::RegActivityChange(*this, [this] {
    MarkDays();
    ShowDay(View->mDays->Chosen());
    ShowStage();
  });
  // Tomorrow can be looked at, later days not yet.
  std::vector<std::string> names;
  // Days count from 0, so today + 2 takes in tomorrow: on the third day today is 2 and four tabs
  // are made, or fewer if the carnival has fewer days.
  const size_t count = std::min(carnival.days.size(), static_cast<size_t>(carnival.today) + 2);
  for (size_t day = 0; day < count; ++day) names.push_back(Format("第{}天", day + 1));
  View->mDays->SetCaptions(names);
  MarkDays();
  View->mDays->Open([this](int day) { ShowDay(day); }, carnival.today);
  ShowStage();
  Every(*this, 0, 1, [this] {
    // Taken anew from the clock at each tick; once the end has passed, max below holds the text at
    // zero.
    const auto left = std::chrono::duration_cast<std::chrono::seconds>(carnival.end - TimeAction::GetCurSysTime());
    View->mSurplusText->Set(UtilTool::GetTimeString(std::max<int64_t>(0, left.count())));
  });
  OpenAnimation();
}

// Whose tasks are all claimed, and the one that opens tomorrow.
void ActivityJNHUI::MarkDays() {
  for (int day = 0; day < static_cast<int>(View->mDays->Object().ChildCount()); ++day) {
    const Ref<SceneObject> tab = View->mDays->Object().Child(static_cast<size_t>(day));
    // Both tests are needed: tomorrow's tab exists but stays locked, and a tab beyond the last day
    // would reach outside the list of days.
    const bool opened = day <= carnival.today && day < static_cast<int>(carnival.days.size());
    const std::vector<Goal> goals =
        opened ? EventTasks(carnival.event, carnival.days[static_cast<size_t>(day)]).All() : std::vector<Goal>();
    // all_of is true for an empty list, so without the test of opened a locked tab would also be
    // marked as over. With today at 1, tabs 0 and 1 are judged by their tasks and tab 2 gets the
    // lock.
    tab->Find("Over")->SetActive(opened && std::ranges::all_of(goals, &Goal::claimed));
    tab->Find("Lock")->SetActive(!opened);
  }
}

void ActivityJNHUI::ShowDay(int day) {
  // A choice outside the days, such as -1, leaves the list as it was.
  if (day < 0 || day >= static_cast<int>(carnival.days.size())) return;
  const EventTasks tasks(carnival.event, carnival.days[static_cast<size_t>(day)]);
  std::vector<Goal> goals = tasks.All();
  // False sorts before true, so ready tasks come first, then unfinished ones, then claimed ones,
  // each group by id: (false, false, 7) stands before (false, true, 2), and (true, false, 1) after
  // both.
  std::ranges::sort(goals, {}, [](const Goal& goal) { return std::tuple(goal.claimed, goal.now < goal.aim, goal.id); });
  for (Goal& goal : goals) goal.count = Format("{}/{}", goal.now, goal.aim);
  const bool closed = day > carnival.today;
  // The handler stays with the list after this method has returned, so it holds copies of the
  // goals and tasks, not references.
  View->mActivityContent->SetOnInitializeItem([=](const Ref<SceneObject>& node, int index) {
    const Goal& goal = goals[static_cast<size_t>(index)];
    TaskBaseMono& row = *node->Get<TaskBaseMono>();
    row.Fill(goal, [=](OnReply then) { tasks.Claim(goal.id, std::move(then)); });
    row.mCurAndTargetText->Object().SetActive(!closed);
    // Has to follow Fill, which hands the row its claim action; tomorrow's tasks can be read but
    // not claimed.
    if (closed) row.mClaim->ShowLocked("明天开启");
  });
  View->mActivityContent->Init(static_cast<int>(goals.size()));
}

// The first one that wasn't taken.
void ActivityJNHUI::ShowStage() {
  const std::vector<Goal> stages = CarnivalStages(carnival.TasksDone());
  if (stages.empty()) return;
  const auto next = std::ranges::find(stages, false, &Goal::claimed);
  // With every stage claimed, the last one stays on show and its text says that all is done.
  const Goal& stage = next == stages.end() ? stages.back() : *next;
  const bool ready = stage.Is() == ClaimState::Ready;
  // 3 of 12 fills a quarter; max keeps an aim of 0 from dividing by zero.
  View->mFilledImage->SetFill(static_cast<float>(stage.now) / static_cast<float>(std::max(1, stage.aim)));
  View->mFilledText->Set(stage.claimed ? std::string("全部完成") : Format("{}/{}", stage.now, stage.aim));
  View->mGetRewardBtn->SetShow(ready);
  View->mRewardListButton->SetShow(!ready);
  // The id is copied, because stage refers into a local list that is gone by the time of the
  // press.
  View->mGetRewardBtn->BindClick([this, id = stage.id] {
    constexpr int Stage = 3;
    ServerAPI::ActivityOPIndex(Stage, id, OpenGift::On(View->mGetRewardBtn->Object()));
  });
  View->mAdImage->SetSprite(stage.id);
  // exchange stores the new item and hands back the old one, so the figure changes only when the
  // two differ. A refresh that brings the same item leaves it alone.
  if (!stage.rewards.empty() && std::exchange(presented, stage.rewards[0].ItemId) != stage.rewards[0].ItemId)
    View->mShow->ChangeAnimation(presented);
}

void JNHFinalRewardListUI::Show() { Open("jnhfinalrewardlistui", {}, {.once = true}); }

void JNHFinalRewardListUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  // Read once at opening; this window subscribes to nothing, so the list keeps that state until it
  // is opened again.
  const std::vector<Goal> stages = CarnivalStages(Carnival::Now().TasksDone());
  View->mAchieveList->SetOnInitializeItem([stages](const Ref<SceneObject>& node, int index) {
    const Goal& stage = stages[static_cast<size_t>(index)];
    TaskBaseMono& row = *node->Get<TaskBaseMono>();
    // No claim action is given, and even a stage that is ready shows as not yet taken, since
    // claiming is done in the carnival's own window.
    row.Fill(stage, {});
    if (!stage.claimed) row.mClaim->ShowLocked("未领取");
  });
  View->mAchieveList->Init(static_cast<int>(stages.size()));
}
