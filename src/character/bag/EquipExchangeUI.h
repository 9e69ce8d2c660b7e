// Lets the player choose one of several things, and tells the caller which. What he owns can't be chosen.
#pragma once

#include "ui/UILogic.h"

class ShowItemBaseMono;
class TryOn;
class UIWarpContent;

class EquipExchangeItemMono : public UIMonoBase {
 public:
  Ref<ShowItemBaseMono> mItem;
  Ref<SceneObject> mhad;
  FIELDS_AFTER(UIMonoBase, mItem, mhad)
};

class EquipExchangeMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBack, mClose, mExchangeBtn;
  Ref<TryOn> mModel;
  Ref<Text> mresNumber;
  Ref<UIWarpContent> content;
  FIELDS_AFTER(UIMonoBase, mBack, mClose, mExchangeBtn, mModel, mresNumber, content)
};

class EquipExchangeUI : public UISingletonMono<EquipExchangeUI, EquipExchangeMono> {
 public:
  // `exchange` hears 0 when nothing is left to choose. The first number has no use.
  static void Show(int resNumber, std::vector<int> itemIdList, std::function<void(int item)> exchange);
  void OnStarted() override;

 private:
  void OnClickItem(int item);
  int curID = 0;
  std::vector<int> idList;
  std::function<void(int)> exchangeCallback;
};
