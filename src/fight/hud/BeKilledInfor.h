// Tells the player what beat him. With random weapons it then draws the one that he comes back with.
#pragma once

#include "ui/UILogic.h"

class BeKilledInfoMono : public UIMonoBase {
 public:
  Ref<SceneObject> KillInfo, Rweapon;  // what it was; the draw
  Ref<UIWrapper> KillInfoWeapon, KillInfoInfor;
  Ref<Image> Image_KillInfoColor;
  std::vector<Ref<SceneObject>> RockerImg;  // the lever as it comes down
  std::vector<Ref<UIWrapper>> RweaponIcon;  // three reels, and what the outer ones stop at
  Ref<UIWrapper> RweaponName;
  FIELDS_AFTER(UIMonoBase, KillInfo, Rweapon, KillInfoWeapon, KillInfoInfor, Image_KillInfoColor, RockerImg,
               RweaponIcon, RweaponName)
};

class BeKilledInfor : public UISingletonMono<BeKilledInfor, BeKilledInfoMono> {
 public:
  // A skill, a buff, or a hazard: -1 water, -2 train, -3 bombardment.
  static void SetInfo(int skillID, int attackID);
  static void Show();
  static void HideWindow();

  void OnStarted() override;

 private:
  Routine showRandowWeapon();
  void Spin();
  static inline std::string IconName, InfoStr;  // no words: nothing is known
  static inline bool isMonsterKill = false;
};
