// What one worn thing is, on a small card beside the place where it is worn.
#pragma once

#include "ui/UILogic.h"

class ItemProMono;

class ItemInfoUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back;
  Ref<SceneObject> Card;
  Ref<Text> Name, Lv, Msg;
  Ref<Image> Icon;
  std::vector<Ref<SceneObject>> Stars;
  std::vector<Ref<ItemProMono>> mProList;
  FIELDS_AFTER(UIMonoBase, Back, Card, Name, Lv, Msg, Icon, Stars, mProList)
};

class ItemInfoUI : public UISingletonMono<ItemInfoUI, ItemInfoUIMono> {
 public:
  static void Show(int itemID, int index);  // index: of the worn things from above; the lower half has a lower card
  void OnStarted() override;

 private:
  int itemId = 0;
  bool lower = false;
};
