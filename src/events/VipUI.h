// The grades of those who recharge, with a gift for each, and diamonds to get there.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/Tabs.h"
#include "ui/TouchWidgets.h"
#include "ui/UILogic.h"
#include "ui/UIWarpContent.h"

class RechargeItemMono;
struct Goal;
struct GoldShop;

// What one grade brings, and its gift.
class VipPageMono : public UIMonoBase {
 public:
  Ref<Text> CurLV, CurLVRequire;
  std::vector<Ref<UIWrapper>> InfoItem;
  Ref<SceneObject> VipBox, Eff, mInside;  // Eff: it can be opened
  Ref<UIWrapper> OpenBtn;
  FIELDS_AFTER(UIMonoBase, CurLV, CurLVRequire, InfoItem, VipBox, Eff, mInside, OpenBtn)
};

class VipUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn;
  Ref<Text> mLevel, mNextLevel, mNeed, mPaid;
  Ref<Image> mFilled;
  Ref<Tabs> mTabs;  // diamonds, what the grades bring
  Ref<UIWarpContent> mGold;
  Ref<ButtonGesture> mSwipe;  // over the pages
  Ref<SceneObject> mPages;    // side by side; the first one is copied
  Ref<UIWrapper> Leftbtn, Rightbtn;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mLevel, mNextLevel, mNeed, mPaid, mFilled, mTabs, mGold, mSwipe, mPages, Leftbtn,
               Rightbtn)
};

class VipUI : public UISingletonMono<VipUI, VipUIMono> {
 public:
  VipUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void OnRefreshCurVipLvInfo();
  void OnCreateRecharge();  // the diamonds
  static void OnRefreshVIPItemInfo(const GoldShop& offer, RechargeItemMono& card);
  void OnCreateVipPre();  // the pages
  static void OnRefreshPerItemInfo(VipPageMono& page, const Goal& grade);
  void BindSwipes();
  void TurnTo(int next);
  int page = 0, maxPage = 0;
  float way = 0;       // of the finger, when it moved last
  double movedAt = 0;  // on the real clock
};
