// Offers to renew everything that ran out, at once.
#pragma once

#include <map>
#include <vector>

#include "data/Role.h"
#include "ui/Price.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UILogic.h"
#include "ui/UIWarpContent.h"

class RenewTishiListUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mRenewBtn, mCancelBtn;
  Ref<UIWarpContent> mItems;
  Ref<Text> mRenewItemCount;
  std::vector<Ref<PriceTag>> mCosts;  // for each currency
  FIELDS_AFTER(UIMonoBase, mRenewBtn, mCancelBtn, mItems, mRenewItemCount, mCosts)
};

class RenewTishiListUI : public UISingletonMono<RenewTishiListUI, RenewTishiListUIMono> {
 public:
  static void Show(const std::vector<RoleItem>& items);
  void OnStarted() override;

 private:
  void RefreshListShow();
  void RenewAll();
  void GiveUp();
  std::string Ids() const;  // of exactly what is shown
  std::vector<int> items;
  std::map<int, int> costs;  // by currency
};
