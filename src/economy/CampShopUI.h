// What the camp battle's tokens buy, and what helps in it.
#pragma once

#include "ui/UILogic.h"

class GoodsList;

class CampShopUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn;
  Ref<GoodsList> mItemList;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mItemList)
};

class CampShopUI : public UISingletonMono<CampShopUI, CampShopUIMono> {
 public:
  static void Show();
  void OnStarted() override;
};
