// The mechs of a battle royale: which parts the player has, and a call for those that are whole.
#pragma once

#include "fight/fighter/JiJiaControl.h"
#include "ui/UILogic.h"

class Image;
class Text;

class MechRow : public UIMonoBase {
 public:
  Ref<Image> Icon;
  Ref<Text> Name, Desc;
  std::vector<Ref<SceneObject>> Parts;  // ticks
  Ref<UIWrapper> Call;
  FIELDS_AFTER(UIMonoBase, Icon, Name, Desc, Parts, Call)
};

class EquipBagUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CancelButton;
  std::vector<Ref<MechRow>> Mechs;
  FIELDS_AFTER(UIMonoBase, CancelButton, Mechs)
};

class EquipBagUI : public UISingletonMono<EquipBagUI, EquipBagUIMono> {
 public:
  static void ShowSelectMechaPanel() { Open("dtsequippanel", {}, {.once = true}); }
  static bool HasWhole();  // any
  void OnStarted() override;

 private:
  void Refresh();
  void SelectJijia(JiJiaType selectedMechType);
};
