// The dialog in which everything of the shop's table is bought, whichever window offers it.
#pragma once

#include "ui/UILogic.h"

class Image;
class ItemProMono;
class PriceTag;
class SkillInfoMono;
class Text;
class UIAnimator4;
struct Item;
struct Shop;

class TishiBuyUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mOkBtn, mPlayVoiceBtn;
  std::vector<Ref<UIWrapper>> mBuyBtns;  // one for each price
  std::vector<Ref<PriceTag>> mPrices;
  Ref<Text> mItemName, mItemDec, mOkBtnText;
  Ref<Image> mItemIcon;
  Ref<Image> mLarge;  // for what has neither values nor skills
  Ref<Text> mOwned;
  Ref<UIAnimator4> mWaves;  // while a voice line plays
  std::vector<Ref<ItemProMono>> mProList;
  std::vector<Ref<SkillInfoMono>> mSkillList;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mOkBtn, mPlayVoiceBtn, mBuyBtns, mPrices, mItemName, mItemDec, mOkBtnText,
               mItemIcon, mLarge, mOwned, mWaves, mProList, mSkillList)
};

class TishiBuyUI : public UISingletonMono<TishiBuyUI, TishiBuyUIMono> {
 public:
  static void Show(const Shop* vShop);  // nothing without a row; tells why when it can't be bought now
  static void ShowItem(int itemId);     // its first offer
  void OnStarted() override;

 private:
  void RefreshBtnShow();
  void ToggleVoice();
  void Buy(int index);
  const Shop* shop = nullptr;
  const Item* item = nullptr;
  Running voice;  // until the line has ended
};
