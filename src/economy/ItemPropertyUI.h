// What an item is and can do, with the player's own character trying it on.
#pragma once

#include "ui/UILogic.h"

struct Attribute;
struct Item;
struct Skill;

class ItemPropertyUI : public UISingleton<ItemPropertyUI> {
 public:
  static constexpr float MaxAttackSpeed = 100, MaxInkConsumption = 100, MaxCoatingArea = 100;

  static void Show(int itemID);  // nothing for currencies and unknown items

  void OnStarted() override;
  void ShowProperty(int itemid);
  void ShowModel(bool v, const Item* item = nullptr);
  void ChangeAnimation(int changeID, int itemType, const std::string& modelName);
  // Fills the bar "Pro<index>" below the node, if it has that one; returns the number of the next.
  static int UpDateProListShow(UIWrapper& ui, std::string_view _msg, float _value, float _maxValue, int index);

  static Colour GetTextColorByType(const Item& it);
  static Colour GetItemColorByType(const Item& it) { return GetTextColorByType(it); }

 private:
  void ShowWeapon(const Item& item);
  void ShowSuit(const Item& item);
  void ShowOutfit(const Item& item);
  void ShowPlain(const Item& item);
  UIWrapper& Open(std::string_view panel, const Item& item);  // its "Info"

  Ref<SceneObject> _playerModel;
};

// Rows of windows that list what an item gives.
class ItemProMono : public UIMonoBase {
 public:
  Ref<Text> mProName;
  Ref<Image> mProFill;
  Ref<SceneObject> mProNumParent;
  FIELDS_AFTER(UIMonoBase, mProName, mProFill, mProNumParent)
};
class SkillInfoMono : public UIMonoBase {
 public:
  Ref<Text> mItemName, mItemDec;
  Ref<Image> mItemIcon;
  FIELDS_AFTER(UIMonoBase, mItemName, mItemDec, mItemIcon)
};
