// The bag of a battle royale: what the player carries, and what lies at his feet. He uses, drops and takes things here.
#pragma once

#include "data/CharacterRecords.h"
#include "ui/UILogic.h"

class Image;
class ItemRow;
class SkillInfoMono;
class Slider;
class Text;
class UIWarpContent;
struct Item;

class DTSFightBagUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> UIBack, UsedBtn, DiscardBtn, PickBtn;
  Ref<UIWarpContent> warpContent_Bag, warpContent_Near;
  Ref<SceneObject> EquipInfo, DiscardTishi, HujiaUI, Empty, NearEmpty;
  std::vector<Ref<SkillInfoMono>> Skills;  // of a weapon that is chosen
  Ref<Image> EquipInfo_Icon, HujiaField;
  Ref<Text> EquipInfo_Name, EquipInfo_Msg, HujiaAddition, HujiaValue, Weight, Value, Max;
  Ref<UIWrapper> DiscardTishi_Sure, DiscardTishi_Cancel, DiscardTishi_Half;
  Ref<Slider> JDTSlider;
  Ref<ItemRow> MainWeaponUI, HujiaIcon;
  FIELDS_AFTER(UIMonoBase, UIBack, UsedBtn, DiscardBtn, PickBtn, warpContent_Bag, warpContent_Near, EquipInfo,
               DiscardTishi, HujiaUI, Empty, NearEmpty, Skills, EquipInfo_Icon, HujiaField, EquipInfo_Name,
               EquipInfo_Msg, HujiaAddition, HujiaValue, Weight, Value, Max, DiscardTishi_Sure, DiscardTishi_Cancel,
               DiscardTishi_Half, JDTSlider, MainWeaponUI, HujiaIcon)
};

class DTSFightBagUI : public UISingletonMono<DTSFightBagUI, DTSFightBagUIMono> {
 public:
  static void Show();
  void OnStarted() override;
  void OnFrame() override;

 private:
  struct Row {
    const Item* item;
    std::vector<int> things;  // their indices
  };
  void RefreashBagInfo();
  void Fill(Ref<SceneObject> node, const Row& row, bool isNear);
  void Select(const Row& row, bool isNear);
  void ShowButtons();
  void RefreshMainWeapon();
  void RefreshHujia();
  void RefreahHujiaFillAmount();  // what is left of the armour
  void ShowProperty(const Item& item);
  void Inspect(const Item& item);  // that he wears
  void Use();
  void AskHowMany();
  int Chosen() const;  // of the question
  void Discard();

  std::vector<Row> bag, around;
  std::optional<Row> selected;
  bool isNearSelected = false;
};
