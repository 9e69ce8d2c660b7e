/*
 * Turns events into tabs and shows the chosen panel. Running or ForEverybody gives the list, Open
 * keeps it and hands the tabs a callback, and that calls Show with the entry at the tab's index.
 * Show loads the panel's bundle, copies its object under mPanel and fills in the view. End undoes
 * this both before the next panel and when the host is destroyed, so one panel stands at a time.
 */
#include "events/PanelHost.h"

#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/TextRows.h"
#include "events/badges/UITag.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/MenuViews.h"

static const RegisterComponent<ActivitySubUIBaseMono> view;
static const RegisterComponent<PanelHost> host;

std::vector<PanelHost::Panel> PanelHost::Running(const std::function<bool(const ActivityTime&)>& shows) {
  std::vector<Panel> panels;
  for (const ActivityTime& event : GameCache::actTimes)
    if (shows(event) && Runs(event)) std::ranges::copy(Of(event), std::back_inserter(panels));
  return panels;
}

// Doesn't ask whether the event runs; Running does that first. A type without a row of conditions
// gets no panel.
std::vector<PanelHost::Panel> PanelHost::Of(const ActivityTime& event) {
  std::vector<Panel> panels;
  for (const int type : ListedConditions(event)) {
    // The first row of a type tells the name and the bundle of all.
    const auto row = std::ranges::find(GameCache::actConditions, type, &ActivityCondition::Type);
    if (row != GameCache::actConditions.end()) panels.push_back({row->Name, row->UI, event.ID, type});
  }
  return panels;
}

std::vector<PanelHost::Panel> PanelHost::ForEverybody() {
  return {{"等级礼包", "actgrade", 0, UITag::LevelGift}, {"每月签到", "actsign", 0, UITag::MonthlySignIn}};
}

void PanelHost::Open(std::vector<Panel> list, int first) {
  panels = std::move(list);
  std::vector<std::string> names;
  for (const Panel& panel : panels) names.push_back(panel.name);
  mTabs->SetCaptions(names);
  mEmpty->SetActive(panels.empty());
  // The tabs may need more room than there is in sight.
  if (const Ref<ScrollView> scroll = mTabs->Object().GetAbove<ScrollView>()) {
    const float height = mTabs->Object().Child(0)->GetRect()->Size().y + mTabs->Get<Layout>()->spacing.y;
    // Five tabs of 80 with gaps of 10 make a content of 450. With `first` at 2, the scroll goes to
    // 1 - 2/4 = 0.5.
    scroll->content->SetHeight(height * static_cast<float>(names.size()));
    if (first > 0) scroll->SetNormalised({0, 1 - static_cast<float>(first) / static_cast<float>(names.size() - 1)});
  }
  WatchTabs();
  mTabs->Open([this](int tab) { Show(panels[static_cast<size_t>(tab)]); }, first);
}

// A dot on each tab whose panel has something to collect.
void PanelHost::WatchTabs() {
  for (size_t i = 0; i < panels.size(); ++i)
    if (const Ref<UITag> dot = mTabs->Tab(static_cast<int>(i))->Object().GetBelow<UITag>())
      dot->Watch(TagEnum::活动通用, panels[i].event, panels[i].condition);
}

// Types 4 to 9 count up from 115: 4 gives 119 and 9 gives 124. The others share 119 with type 4.
static int RuleOf(const ActivityTime& event) {
  constexpr int Common = 119, BeforeKinds = 115;
  return event.Type >= 4 && event.Type <= 9 ? BeforeKinds + event.Type : Common;
}

void PanelHost::Show(const Panel& panel) {
  End();
  if (panel.bundle.empty()) return;
  // The panel is captured by value, as the bundle may come after Open has replaced the list it
  // stood in.
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
      choice, panel.bundle, [this, panel](const std::shared_ptr<SceneObject>& source) {
        loaded = panel.bundle;
        shown = SceneObject::Copy(*source, mPanel);
        const Ref<ActivitySubUIBaseMono> head = shown->Get<ActivitySubUIBaseMono>();
        if (!head) return;
        // TaskPanel::OnStarted builds its tasks from these two numbers.
        head->mActivityId = panel.condition;
        head->mMainActivityId = panel.event;
        const ActivityTime* const event = GameCache::actTimes.Find(panel.event);
        // The text in the fresh copy is the format that the time left goes into.
        if (event && head->mActTime) head->mActTime->Set(Format(head->mActTime->text, EventTimeLeft(*event)));
        if (event && head->mActDates) head->mActDates->Set(Replace(EventDates(*event), " ~ ", "—"));
        if (event && head->mActRule) head->mActRule->Set(Ruleread::TextOf(RuleOf(*event)));
      });
}

void PanelHost::End() {
  choice.Close();
  if (shown) shown->Destroy();
  // The name is noted only once a bundle has come, so a second End unloads nothing.
  if (!loaded.empty() && AssetBundleLoaderMgr::Instance) AssetBundleLoaderMgr::Instance->UnLoadAssetBundle(loaded);
  loaded.clear();
}

void PanelHost::OnDestroyed() { End(); }
