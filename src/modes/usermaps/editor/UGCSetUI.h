// A map's name, what is played on it, what lies around it and what is heard; saving it, and the way out of the editor.
#pragma once

#include "ui/UILogic.h"

class InputField;
class Toggle;

class UGCSetMono : public UIMonoBase {
 public:
  Ref<InputField> Name;
  std::vector<Ref<Toggle>> Modes;  // turf, levels for several and for one
  std::vector<Ref<Toggle>> Nums;   // of players: one, four, eight
  std::vector<Ref<Toggle>> Environs, Musics;
  Ref<UIWrapper> Save, Exc, Close;
  FIELDS_AFTER(UIMonoBase, Name, Modes, Nums, Environs, Musics, Save, Exc, Close)
};

class UGCSetUI : public UISingletonMono<UGCSetUI, UGCSetMono> {
 public:
  static void Show();
  void OnStarted() override;

 private:
  void Save();  // asks before it takes another map's place
  void Take();  // what was chosen stays, saved or not
  void Keep(const std::string& name);
};
