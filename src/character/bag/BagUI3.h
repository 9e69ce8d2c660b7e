// The bag: what the player owns, and what can be done with it. On the shooting range it lends every weapon instead.
#pragma once

#include <functional>
#include <vector>

#include "data/Role.h"
#include "ui/UILogic.h"

class ShowItemBaseMono;
class ItemProMono;
class SkillInfoMono;
class Tabs;
class TryOn;
class UIWarpContent;
enum class TbItemSubType1 : int32_t;

class BagItemMono : public UIMonoBase {
 public:
  Ref<ShowItemBaseMono> mItem;
  Ref<SceneObject> mWorn, Expired;
  FIELDS_AFTER(UIMonoBase, mItem, mWorn, Expired)
};

class BagUI3Mono : public UIMonoBase {
 public:
  Ref<UIWrapper> TopRightBack, ToShop, ToWeapons;
  Ref<SceneObject> Menu;
  Ref<Tabs> mMenuType, mMenuType2;
  Ref<UIWarpContent> mList;
  Ref<SceneObject> ButtomRightTiShi, ButtomRightInfo;
  Ref<TryOn> ModelImg;
  std::vector<Ref<ShowItemBaseMono>> mEquipIcons;  // weapon, head, top, shoes, back, footprint
  // The chosen item
  Ref<Image> mIcon;
  Ref<Text> mName, mNum, mAbout;
  std::vector<Ref<ItemProMono>> mProList;
  std::vector<Ref<SkillInfoMono>> mSkillList;
  Ref<UIWrapper> ButtomRightInfoyzb, ButtomRightInfoEquip, ButtomRightInfoBuy, ButtomRightInfoOpen,
      ButtomRightInfoOtherUse, mRecast;
  FIELDS_AFTER(UIMonoBase, TopRightBack, ToShop, ToWeapons, Menu, mMenuType, mMenuType2, mList, ButtomRightTiShi,
               ButtomRightInfo, ModelImg, mEquipIcons, mIcon, mName, mNum, mAbout, mProList, mSkillList,
               ButtomRightInfoyzb, ButtomRightInfoEquip, ButtomRightInfoBuy, ButtomRightInfoOpen,
               ButtomRightInfoOtherUse, mRecast)
};

class BagUI3 : public UISingletonMono<BagUI3, BagUI3Mono> {
 public:
  BagUI3() { UIType = UITypes::界面; }
  static void Show(std::function<void()> closeBack = {});  // runs when he closes it
  void CloseBag();

  void OnStarted() override;

 private:
  void LendWeapons();
  void ShowKind(TbItemSubType1 next);
  void WipePages(bool in);
  void ItemChangeCallBack();  // the list again, with the same item chosen
  std::vector<RoleItem> Belongings() const;
  void FillCell(const Ref<SceneObject>& cell, int index);
  void ItemClick(int itemId);
  void ShowProperty();
  void ShowActions(const RoleItem& owned);
  void RefreshEquipIcon();
  void ShowWhatFits(int place);  // an empty place leads to what can be worn there
  const RoleItem* Chosen() const;
  void Equip();
  void OpenGift();
  void Use();

  TbItemSubType1 kind{};
  std::vector<RoleItem> list;
  int chosen = 0;         // the item's id
  int weaponOnRange = 0;  // the one in his hands
  std::function<void()> closeBack;
};
