// The mechs of a battle royale: which parts the player has. He chooses one of those that are whole, and calls it.
#pragma once

#include "fight/fighter/JiJiaControl.h"
#include "ui/UILogic.h"

class Image;
class Text;
class ToggleGroup;

class MechRow : public UIMonoBase {
 public:
  Ref<Image> Icon;
  Ref<Text> Name, Desc;
  std::vector<Ref<SceneObject>> Parts;  // ticks
  FIELDS_AFTER(UIMonoBase, Icon, Name, Desc, Parts)
};

class EquipBagUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CallButton, CancelButton;
  Ref<ToggleGroup> Kinds;
  std::vector<Ref<MechRow>> Mechs;
  FIELDS_AFTER(UIMonoBase, CallButton, CancelButton, Kinds, Mechs)
};

class EquipBagUI : public UISingletonMono<EquipBagUI, EquipBagUIMono> {
 public:
  static void ShowSelectMechaPanel();
  static bool HasWhole();  // any
  void OnStarted() override;
  void SetJijiaMech(const ToggleGroup& tg);  // the kind whose toggle is on
  void SelectJijia();                        // tells the fight's screen, and the mech comes

  JiJiaType SelectJijiaType = JiJiaType::None;

 private:
  void Refresh();
};
