/*
 * Shows the ladder of levels with the tasks of the chosen one on tab 0, and lists of jump links on
 * the further tabs. OnStarted gathers the levels, installs the ladder's filler and opens the first
 * tab, from where ShowTab fills the lists. ShowLevel moves the choice and ends in
 * LevelTaskChangeCallBack, which also runs by itself when a task changes. The field chosen ties
 * them together: FillStep marks it on the ladder, and the task slots show what belongs to it.
 */
#include "events/levels/LevelTipsUI.h"

#include "data/ArtResource.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "engine/ui/rect.h"
#include "net/ServerAPI.h"
#include "ui/ItemFacts.h"
#include "ui/MenuViews.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<LevelTipsMapItem> step;
static const RegisterComponent<LevelTipsUIGotoItemMono> gotoItem;
static const RegisterComponent<LevelTipsUIMono> view;
static const Screens::Is screen("LevelTipsUI", LevelTipsUI::Show);

namespace {

int PlayersLevel() { return GameCache::GameUserInfo->roleInfo->level; }

// The row that stands for its level, and for its tab.
const LevelMapData* HeadOf(int level) {
  // The result is null for an unknown level and for one without a row whose subtasks is 0.
  const auto* const rows = GameCache::LevelMapDataList.Find(level);
  if (!rows) return nullptr;
  const auto head = std::ranges::find(*rows, 0, &LevelMapData::subtasks);
  return head == rows->end() ? nullptr : &*head;
}

// Up to 30 every tenth level counts, after that every fifth: 20, 30 and 35 do, 25 doesn't.
bool IsMilestone(int level) { return level <= 30 ? level % 10 == 0 : level % 5 == 0; }

// The server counts by which of these ways players go.
void Tell(int function) {
  constexpr int Jumped = 6;
  ServerAPI::UserOP(Json::Of({{"tp", Jumped}, {"webId", function}, {"num", 1}}));
}

void FillLink(LevelTipsUIGotoItemMono& row, const std::string& name, const std::string& text, int function) {
  const FunctionOpenData* const rule = GameCache::functionOpenDataList.Find(function);
  // Without a rule or a sprite the icon stays as it is; name, text and button are set all the
  // same.
  if (auto icon = rule ? UIService::GetUISprite(ArtUrl(rule->Icon)) : nullptr) row.mIcon->SetSprite(std::move(icon));
  row.mName->Set(name);
  row.mDec->Set(text);
  row.mGotoBtn->BindClick([function] {
    // Counted only if the jump reports success.
    if (UITool::GetGotoByFunctionType(static_cast<FunctionType>(function))) Tell(function);
  });
}

}  // namespace

// By turns on the left and on the right.
void LevelTipsMapItem::Place(int index, bool isLast) const {
  constexpr float Aside = 78;
  // Even indexes put the button at -78 and the tip at 78; odd ones swap the two and mirror
  // mMenuGo.
  const float side = index % 2 ? 1 : -1;
  mMenuBtn->Object().GetRect()->SetAnchoredPosition({side * Aside, 0});
  mMenuTipObj->GetRect()->SetAnchoredPosition({-side * Aside, 0});
  mMenuGo->SetLocalScale({-side, 1, 1});
  mMenuGo->SetActive(!isLast);
}

void LevelTipsUI::Show(int tabIndex) {
  Open("leveltipsui", [=](LevelTipsUI& window) { window.first = tabIndex; }, {.once = true});
}

void LevelTipsUI::OnStarted() {
  View->mBackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  // Levels without a head row are left out here, which lets FillStep use the result of HeadOf
  // without a check.
  for (const auto& group : GameCache::LevelMapDataList)
    if (HeadOf(group.key)) levels.push_back(group.key);
  std::vector<std::string> tabs = {"主线任务"};
  for (const auto& group : GameCache::LevelMapTabDataList)
    if (const auto head = std::ranges::find(group.rows, 0, &LevelMapTabData::SubType); head != group.rows.end())
      tabs.push_back(head->TabName);
  // Has to be installed before the tabs are opened below, since ShowTab then calls Init on this
  // list.
  View->mMainTaskContent->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    LevelTipsMapItem& step = *node->Get<LevelTipsMapItem>();
    step.Place(index, index + 1 == static_cast<int>(levels.size()));
    FillStep(step, levels[static_cast<size_t>(index)]);
  });
  View->mFastGetreward->BindClick([this] {
    View->mTabs->Choose(0);
    ShowLevel(NextToClaim());
  });
  GameDelegateMgr::RegLevelTaskChange(*this, [this] { LevelTaskChangeCallBack(); });
  View->mTabs->SetCaptions(tabs);
  View->mTabs->Tab(0)->Object().GetBelow<UITag>()->Watch(TagEnum::等级地图);
  // Ladder is -1 and gives tab 0. The further tabs are numbered from 0, so number 0 becomes tab 1,
  // behind the fixed first caption.
  View->mTabs->Open([this](int tab) { ShowTab(tab); }, first + 1);
  OpenAnimation();
}

int LevelTipsUI::NextToClaim() const {
  int reached = levels.empty() ? 0 : levels.front(), ready = 0;
  for (const int level : levels) {
    // Stopping here relies on levels being in ascending order. With levels 5, 10 and 15 and a
    // player at 12, a waiting task at 5 gives 5, and no waiting task gives 10.
    if (level > PlayersLevel()) break;
    reached = level;
    if (AnyReady(LevelTasks(level))) ready = level;
  }
  return ready ? ready : reached;
}

void LevelTipsUI::ShowTab(int tab) {
  View->mMainTaskParent->SetActive(tab == 0);
  View->mGotoParent->SetActive(tab != 0);
  if (tab == 0) {
    View->mMainTaskContent->Init(static_cast<int>(levels.size()));
    // Comes after Init, as ShowLevel may scroll the ladder and refreshes its steps.
    return ShowLevel(NextToClaim());
  }
  std::vector<const LevelMapTabData*> links;
  int number = 0;
  for (const auto& group : GameCache::LevelMapTabDataList) {
    // Groups without a head row have no caption, so they are passed over before number is raised.
    // This keeps the count in step with the tabs built in OnStarted: tab 2 is the second group
    // that has a head.
    if (std::ranges::find(group.rows, 0, &LevelMapTabData::SubType) == group.rows.end() || ++number != tab) continue;
    for (const LevelMapTabData& row : group.rows)
      if (row.SubType != 0) links.push_back(&row);
  }
  // The filler keeps its own copy of links, which is local here; the pointers in it lead into
  // GameCache.
  View->mGotoContent->SetOnInitializeItem([links](const Ref<SceneObject>& node, int index) {
    const LevelMapTabData& row = *links[static_cast<size_t>(index)];
    FillLink(*node->Get<LevelTipsUIGotoItemMono>(), row.TabName, row.Dec, row.Goto);
  });
  View->mGotoContent->Init(static_cast<int>(links.size()));
  View->mGotoContent->setUpdateRectItem(0);
}

void LevelTipsUI::FillStep(LevelTipsMapItem& node, int level) {
  const LevelMapData& row = *HeadOf(level);
  const std::vector<Goal> tasks = LevelTasks(level);
  const auto claimed = static_cast<size_t>(std::ranges::count(tasks, true, &Goal::claimed));
  const bool reached = level <= PlayersLevel();
  node.mMenuText->Set(std::to_string(level));
  node.mMenuSelImage->SetActive(level == chosen);
  node.mMenuLockImage->SetActive(!reached);
  node.mReady->Watch(TagEnum::等级地图_等级, level);
  node.mMenuTipObj->SetActive(!row.open.empty());
  node.mMenuTipText->Set(row.open);
  // Stars light up from the first, whichever tasks were claimed: two claimed tasks light stars 0
  // and 1.
  for (size_t i = 0; i < node.mStars.size(); ++i) node.mStars[i]->SetActive(i < claimed);
  const std::vector<RewardShowData>& rewards = row.GetFreeReward(Role::Sex());
  const bool marked = IsMilestone(level) && !rewards.empty();
  node.mRewardIcon->Object().SetActive(marked);
  // Only the first of the free rewards is pictured, and only on a milestone.
  if (auto icon = marked ? ItemFacts::Icon(rewards[0].ItemId) : nullptr) node.mRewardIcon->SetSprite(std::move(icon));
  node.mMenuBtn->BindClick([this, level] { ShowLevel(level); });
}

void LevelTipsUI::ShowLevel(int level) {
  const LevelMapData* const row = HeadOf(level);
  if (!row) return;
  // The ladder scrolls only when the choice really changes, and leaves two steps before the chosen
  // one: place 5 scrolls to 3, places 0 to 2 scroll to 0.
  if (std::exchange(chosen, level) != level) {
    const auto place = std::ranges::find(levels, level) - levels.begin();
    View->mMainTaskContent->setUpdateRectItem(static_cast<int>(std::max<ptrdiff_t>(0, place - 2)));
  }
  View->mLevelText->Set(Format("{}级", level));
  // Names and functions are paired by position. An empty or absent name hides its slot, and an
  // absent function becomes 0.
  const auto names = Split(row->open, ","), functions = Split(row->go, ",");
  for (size_t i = 0; i < View->mOpens.size(); ++i) {
    const bool opens = i < names.size() && !names[i].empty();
    View->mOpens[i]->Object().SetActive(opens);
    const int function = i < functions.size() ? ToInt(functions[i]) : 0;
    if (opens) FillLink(*View->mOpens[i], std::string(names[i]), "新功能开启", function);
  }
  // Also needed for the ladder: its refresh moves the selection mark to the new level.
  LevelTaskChangeCallBack();
}

void LevelTipsUI::LevelTaskChangeCallBack() {
  constexpr int Claim = 12;
  const std::vector<Goal> tasks = LevelTasks(chosen);
  for (size_t i = 0; i < View->mLevelTasks.size(); ++i) {
    TaskBaseMono& slot = *View->mLevelTasks[i];
    // Slots beyond the number of tasks are hidden, not left with the tasks of the level shown
    // before.
    slot.Object().SetActive(i < tasks.size());
    if (i >= tasks.size()) continue;
    slot.Fill(tasks[i], [id = tasks[i].id](OnReply then) { ServerAPI::ActivityOPLevel(Claim, id, std::move(then)); });
    slot.mClaim->mGotoBtn->BindClick([condition = tasks[i].condition] {
      if (const int function = UITool::GetAchieveConditionGoto(condition); function > 0) Tell(function);
    });
  }
  View->mMainTaskContent->Refresh();
  // Looks at all reached levels and not just the chosen one, because the button leads to whichever
  // NextToClaim finds.
  View->mFastGetreward->SetShow(
      std::ranges::any_of(levels, [](int level) { return level <= PlayersLevel() && AnyReady(LevelTasks(level)); }));
}
