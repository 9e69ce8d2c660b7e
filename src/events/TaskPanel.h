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
  virtual void Draw();  // whenever something may have changed
  virtual EventTasks Tasks() const;
  Ref<ActivitySubUIBaseMono> View;
};
