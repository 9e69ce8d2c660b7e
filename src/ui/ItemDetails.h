// What an item can do, as values; and the rows that show it: the parts items/Bar and items/Skill.
//
//   const ItemDetails details = ItemDetails::Of(itemId);
//   details.UpDateProListShow(View->mProList);      // rows without a value hide
//   details.ShowSkills(View->mSkillList);
#pragma once

#include <string>
#include <vector>

#include "ui/UILogic.h"

struct Skill;

class ItemProMono;
class SkillInfoMono;

struct ItemDetails {
  struct Bar {
    std::string name;
    float value = 0, full = 1;
  };
  std::vector<Bar> bars;
  std::vector<const Skill*> skills;  // of a weapon: the special one, the grenade

  static ItemDetails Of(int itemId);     // a suit counts with all its parts
  static ItemDetails OfOwn(int itemId);  // with the skills that the player drew for his weapon
  void UpDateProListShow(const std::vector<Ref<ItemProMono>>& rows) const;
  void ShowSkills(const std::vector<Ref<SkillInfoMono>>& rows) const;
};

class ItemProMono : public UIMonoBase {
 public:
  Ref<Text> mProName, mProNum;
  Ref<Image> mProFill;
  void Fill(const ItemDetails::Bar& bar);
  FIELDS_AFTER(UIMonoBase, mProName, mProNum, mProFill)
};

class SkillInfoMono : public UIMonoBase {
 public:
  Ref<Text> mItemName, mItemDec;
  Ref<Image> mItemIcon;
  void Fill(const Skill& skill);
  FIELDS_AFTER(UIMonoBase, mItemName, mItemDec, mItemIcon)
};
