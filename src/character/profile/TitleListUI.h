// All titles that the player could have: he wears one of his, or sees how to earn the others.
#pragma once

#include "ui/UILogic.h"

// Named here without their headers, so code that reaches into these types must include them
// itself.
class Tabs;
class UIWarpContent;
struct Item;

class TitleItemMono : public UIMonoBase {
 public:
  Ref<Image> mTitleIcon;
  Ref<Text> mTitleName, mTitleDec;
  Ref<UIWrapper> mUnloadEquipBtn, mEquipBtn, mLockBtn;
  FIELDS_AFTER(UIMonoBase, mTitleIcon, mTitleName, mTitleDec, mUnloadEquipBtn, mEquipBtn, mLockBtn)
};

class TitleListUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mLookBtn;
  Ref<Image> mTitleIcon, mTitleFill;
  Ref<Text> mTitleFillText;
  Ref<Tabs> mMenus;
  Ref<UIWarpContent> mTitleContent;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mLookBtn, mTitleIcon, mTitleFill, mTitleFillText, mMenus, mTitleContent)
};

class TitleListUI : public UISingletonMono<TitleListUI, TitleListUIMono> {
 public:
  // Runs before any virtual call on the window, so its kind is already set when OnStarted begins.
  TitleListUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void Refresh();
  void onInitializeItem(const Ref<SceneObject>& node, int index);
  // Borrowed pointers: this list does not own the items, so they must outlive their stay in it.
  std::vector<const Item*> shown;
};
