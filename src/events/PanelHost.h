// Shows the panels of events: tabs for their conditions, and the chosen panel beside them. A panel is a bundle of its
// own, which its condition names.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/widgets.h"
#include "ui/Tabs.h"
#include "ui/UILogic.h"

struct ActivityTime;

// The view of every panel. The host sets the numbers before the panel starts.
class ActivitySubUIBaseMono : public UIMonoBase {
 public:
  int mActivityId = 0;            // the type of the conditions that it shows
  int mMainActivityId = 0;        // the event's row of times
  Ref<Text> mActTime;             // how long the event goes on
  Ref<Text> mActDates, mActRule;  // or from when to when, and what it is about
  static constexpr std::string_view OptionalFields = " ResetBgRectTrans PerspevtiveObj mActTime mActDates mActRule ";
  FIELDS_AFTER(UIMonoBase, mActivityId, mMainActivityId, mActTime, mActDates, mActRule)
};

class PanelHost : public Component {
 public:
  struct Panel {
    std::string name, bundle;
    int event = 0, condition = 0;
  };
  // Of the running events that `shows` takes, in the server's order.
  static std::vector<Panel> Running(const std::function<bool(const ActivityTime&)>& shows);
  static std::vector<Panel> Of(const ActivityTime& event);
  static std::vector<Panel> ForEverybody();  // gifts for each level, signing in

  Ref<Tabs> mTabs;                                    // empty: there is one panel
  Ref<SceneObject> mPanel;                            // where the panel stands
  Ref<SceneObject> mEmpty;                            // shown when there is nothing
  void Open(std::vector<Panel> list, int first = 0);  // below 0: none at first
  void Show(const Panel& panel);
  void OnDestroyed() override;
  FIELDS(mTabs, mPanel, mEmpty)

 private:
  void WatchTabs();
  void End();
  std::vector<Panel> panels;
  std::string loaded;
  Ref<SceneObject> shown;
  Scope choice;  // a panel that comes after the next choice isn't shown
};
