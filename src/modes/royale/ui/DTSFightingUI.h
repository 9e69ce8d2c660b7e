// The screen of a battle royale: the controls of every fight, and in place of clock and scores what counts here. Who is
// left, how the own team does, where the poison is.
#pragma once

#include "core/GameDelegateMgr.h"
#include "fight/hud/FightBaseUI.h"

class Image;
class ItemRow;
class DTSPlayInfoItem;
class Text;

// What lies over the controls.
class DTSFightingMono : public UIMonoBase {
 public:
  Ref<Text> SurplusNum, KillNum, BloodValue, StandValue;
  Ref<Image> BloodField, AidField;
  Ref<SceneObject> UIStandValue, AidLoadingBar, Marks, TargetArea, CurrentArea, MySign, Line, Grenades;
  // On the small map: the own team, what fell from the sky, and what lies near
  std::vector<Ref<SceneObject>> FightSigns, Airdrops, Boxes;
  std::vector<Ref<DTSPlayInfoItem>> TeamGroup;
  Ref<UIWrapper> UIBagBtn, UIRescueBtn, UIMechBtn, UILeaveMech, HealBtn;
  Ref<SceneObject> RescueInfo, UIHujia;
  Ref<Image> RescueFilledImg, HujiaField;
  Ref<Text> ResuceTimeText;
  Ref<ItemRow> UIChangeWeapon, HujiaIcon, Pack;
  FIELDS_AFTER(UIMonoBase, SurplusNum, KillNum, BloodValue, StandValue, BloodField, AidField, UIStandValue,
               AidLoadingBar, Marks, TargetArea, CurrentArea, MySign, Line, Grenades, FightSigns, Airdrops, Boxes,
               TeamGroup, UIBagBtn, UIRescueBtn, UIMechBtn, UILeaveMech, RescueInfo, UIHujia, RescueFilledImg,
               HujiaField, ResuceTimeText, UIChangeWeapon, HujiaIcon, HealBtn, Pack)
};

class DTSFightingUI : public FightBaseUI {
 public:
  static inline Ref<DTSFightingUI> Instance;
  static void Show();
  static bool IsWinResult();  // nobody stands but members of the own team

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

  void MoveToScreen() override;
  void MoveToOut() override;
  void ToMoyuHurt() override;
  void FinishFight() override;
  void ActivtSkill() override;
  void OnClickRescue();  // carries the plates of dead mates home

 private:
  void ShowCombat(bool able);  // what somebody who is down can't do
  void ShowMap();
  void ShowCounts();
  void TellZone();
  void TellSea();
  void PlaceGrenades();
  void ShowBlood();
  void ShowHelp();
  void ShowWorn();
  void ShowArmour();
  void ShowMech();
  void ShowPacks();
  void LookFromAbove();
  Routine Rescue(float seconds);
  void InterruptRescue();

  Ref<DTSFightingMono> View;
  int left = 0;          // fighters, when it was last told
  double seaToldAt = 0;  // game time
  float reach = 240;     // of the small map, in metres
  bool toldOfPacks = false;
  Running rescue;
};
