// The New Year's event: a menu of its parts. Each opens on a page of its own above the window.
#pragma once

#include "events/PanelHost.h"

class NewYearActsUIMono : public UIMonoBase {
 public:
  Ref<Text> Time;
  Ref<UIWrapper> CloseBtn;
  Ref<Tabs> MenuContent;   // as many buttons as there are parts
  Ref<SceneObject> mPage;  // what each page is a copy of
  FIELDS_AFTER(UIMonoBase, Time, CloseBtn, MenuContent, mPage)
};

class NewYearActsUI : public UISingletonMono<NewYearActsUI, NewYearActsUIMono> {
 public:
  NewYearActsUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void InitMenuItem();
  void CreateActivityItem(const PanelHost::Panel& part, int index);
  void OpenPage(const PanelHost::Panel& part);
};
