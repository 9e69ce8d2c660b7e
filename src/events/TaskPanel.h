// A panel that lists the tasks of its event. A plain one is a template and one line:
//
//   class ActivityTimeLoginUI : public TaskPanel {};
//
// The template names it beside its view: <node view="TaskPanelMono" components="ActivityTimeLoginUI">.
#pragma once

#include "events/EventTasks.h"
#include "events/PanelHost.h"
#include "ui/UIWarpContent.h"

class TaskPanelMono : public ActivitySubUIBaseMono {
 public:
  Ref<UIWarpContent> mTaskContent;
  FIELDS_AFTER(ActivitySubUIBaseMono, mTaskContent)
};

class TaskPanel : public Component {
 public:
  void OnStarted() override;

 protected:
  virtual void CreateItems();  // whenever something may have changed
  virtual EventTasks Tasks() const;
  // In which order they stand, and how their progress reads: what can be claimed first, and "5/3" where one did more.
  virtual void SortData(std::vector<Goal>& goals);
  virtual void ClickGetBtn(const Goal& goal, OnReply then);
  Ref<ActivitySubUIBaseMono> View;
};

// One whose rows stay where they are once it is open.
class StillTaskPanel : public TaskPanel {
 protected:
  void SortData(std::vector<Goal>& goals) override;
  bool claimedGoDown = false;  // those that are claimed stand below the others

 private:
  std::vector<int> places;
};
