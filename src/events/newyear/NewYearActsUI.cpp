/*
 * Opens the window of the event and builds its menu from the parts that the event's row names.
 * OnStarted calls InitMenuItem, which makes one button for each part, and CreateActivityItem gives
 * it its dot and its click. A click copies the page template and lets the PanelHost on it show the
 * part.
 */
#include "events/newyear/NewYearActsUI.h"

#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "events/badges/UITag.h"
#include "ui/MenuViews.h"
#include "ui/Screens.h"

static const RegisterComponent<NewYearActsUIMono> view;
// Lets other code open the window by its name; the number passed along is ignored.
static const Screens::Is screen("NewYearActsUI", [](int) { NewYearActsUI::Show(); });

void NewYearActsUI::Show() { Open("newyearactsui", {}, {.once = true}); }

void NewYearActsUI::OnStarted() {
  View->CloseBtn->BindClick([this] { Close(); });
  InitMenuItem();
  OpenAnimation([] {});
}

// The first row of its kind tells what there is, also before and after the event.
void NewYearActsUI::InitMenuItem() {
  const auto event =
      std::ranges::find(GameCache::actTimes, static_cast<int>(ActivityTimeType::春节活动), &ActivityTime::Type);
  std::vector<PanelHost::Panel> parts;
  // Without such a row the time is left alone and the menu gets no buttons.
  if (event != GameCache::actTimes.end()) {
    View->Time->Set(EventDates(*event));
    parts = PanelHost::Of(*event);
  }
  std::vector<std::string> names;
  for (const PanelHost::Panel& part : parts) names.push_back(part.name);
  // Has to come before the loop, which fetches the buttons by index.
  View->MenuContent->SetCaptions(names);
  for (size_t i = 0; i < parts.size(); ++i) CreateActivityItem(parts[i], static_cast<int>(i));
}

void NewYearActsUI::CreateActivityItem(const PanelHost::Panel& part, int index) {
  // The parts whose button has a dot to watch. A part that is not listed here keeps its button
  // without one.
  constexpr std::pair<ActivityType, TagEnum> Dots[] = {{ActivityType::新年活动年夜饭, TagEnum::年夜饭活动},
                                                       {ActivityType::新年活动充值团购, TagEnum::首充团购},
                                                       {ActivityType::新年活动消费返利, TagEnum::消费返利}};
  const Ref<CommonMenuMono> button = View->MenuContent->Tab(index);
  const auto* const dot =
      std::ranges::find(Dots, static_cast<ActivityType>(part.condition), &std::pair<ActivityType, TagEnum>::first);
  if (dot != std::end(Dots)) button->Object().GetBelow<UITag>()->Watch(dot->second);
  // The part is copied into the handler, as the vector it comes from ends with InitMenuItem.
  button->mMenuBtn->BindClick([this, part] { OpenPage(part); });
}

// Each call makes a new copy, and closing destroys it, so no state of a page lasts until the next
// opening.
void NewYearActsUI::OpenPage(const PanelHost::Panel& part) {
  const Ref<SceneObject> page = SceneObject::Copy(*View->mPage, Object());
  UIWrapper& node = *page->GetOrAdd<UIWrapper>();
  node["Panel/Title"]->SetText(part.name);
  node["Panel/Close"]->BindClick([page] { page->Destroy(); });
  page->SetActive(true);
  page->Get<PanelHost>()->Show(part);
}
