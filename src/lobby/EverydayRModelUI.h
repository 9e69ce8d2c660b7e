// Which fight styles there are today. The player may ask not to be told of the same ones again.
#pragma once

#include "ui/UILogic.h"

class Image;
class Text;
class Toggle;

class EveryDayModelItemMono : public UIMonoBase {
 public:
  Ref<Image> mModelIcon, mWeaponIcon;  // the weapon of the day, where there is one
  Ref<Text> mName;
  FIELDS_AFTER(UIMonoBase, mModelIcon, mWeaponIcon, mName)
};

class EverydayRModelUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mCloseBtn;
  Ref<Toggle> mToggle;
  std::vector<Ref<EveryDayModelItemMono>> mModelIten;
  FIELDS_AFTER(UIMonoBase, mCloseBtn, mToggle, mModelIten)
};

class EverydayRModelUI : public UISingletonMono<EverydayRModelUI, EverydayRModelUIMono> {
 public:
  static void Show(std::function<void()> callBack = {});  // which runs once it is closed
  // Whether the player has yet to hear of today's. Asking counts as having told him.
  static bool IsNews();
  void OnStarted() override;

 private:
  void ShowModes();
  std::function<void()> CloseCallBack;
};
