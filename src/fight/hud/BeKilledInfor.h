// Tells the player who beat him, and with what. With random weapons it then draws the one that he comes back with.
#pragma once

#include "ui/UILogic.h"

class BeKilledInfoMono : public UIMonoBase {
 public:
  Ref<SceneObject> KillInfo, Rweapon;  // what it was; the draw
  Ref<UIWrapper> KillInfoWeapon;
  Ref<UIWrapper> Killer, KillerName;
  Ref<UIWrapper> KillInfoInfor;
  Ref<Image> Image_KillInfoColor;
  std::vector<Ref<SceneObject>> RockerImg;  // the lever as it comes down
  std::vector<Ref<UIWrapper>> RweaponIcon;  // three reels
  Ref<UIWrapper> RweaponName;
  FIELDS_AFTER(UIMonoBase, KillInfo, Rweapon, KillInfoWeapon, Killer, KillerName, KillInfoInfor, Image_KillInfoColor,
               RockerImg, RweaponIcon, RweaponName)
};

class BeKilledInfor : public UISingletonMono<BeKilledInfor, BeKilledInfoMono> {
 public:
  // A skill, a buff, or a hazard: -1 water, -2 train, -3 bombardment.
  static void Show(int skillOrHazard, int attacker);
  static void Hide();

  void OnStarted() override;

 private:
  void ShowCause();
  Routine showRandowWeapon();
  void Spin();
  std::string IconName, InfoStr;
  int attacker = 0;
};
