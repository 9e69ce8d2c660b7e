// What a new level has opened: maps, one after the other.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/UILogic.h"

class UpgradeUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Sure;
  Ref<SceneObject> Bg;
  Ref<Text> Name;
  Ref<Image> Icon;
  FIELDS_AFTER(UIMonoBase, Sure, Bg, Name, Icon)
};

class UpgradeUI : public UISingletonMono<UpgradeUI, UpgradeUIMono> {
 public:
  // "1:7,1:9" are maps by their pictures; only the first two are shown. `callBack` comes when they were seen, or at
  // once when there is none.
  static void Show(std::string_view opened, std::function<void()> callBack);
  // What the player's levels have opened since the last call.
  static void Announce();
  void OnStarted() override;

 private:
  void ShowNext();
  std::vector<int> pictures;  // that are still to be shown
  std::function<void()> callBack;
};
