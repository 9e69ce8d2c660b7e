// What an item is and can do, with the player's own character trying it on.
#pragma once

#include "ui/UILogic.h"

class ItemProMono;
class SkillInfoMono;
class TryOn;

class ItemPropertyUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBack, mClose;
  Ref<TryOn> mModel;
  Ref<Text> mName, mAboutWhat, mAbout;
  Ref<Image> mIcon, mLarge;  // mLarge: where there is room for it
  std::vector<Ref<ItemProMono>> mProList;
  std::vector<Ref<SkillInfoMono>> mSkillList;
  FIELDS_AFTER(UIMonoBase, mBack, mClose, mModel, mName, mAboutWhat, mAbout, mIcon, mLarge, mProList, mSkillList)
};

class ItemPropertyUI : public UISingletonMono<ItemPropertyUI, ItemPropertyUIMono> {
 public:
  static void Show(int itemID);  // nothing for currencies and unknown items
  void OnStarted() override;

 private:
  int itemId = 0;
};
