// The screen of a battle royale: the controls of every fight, and in place of clock and scores what counts here. Who is
// left, how the own team does, where the poison is.
#pragma once

#include "data/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "engine/scene/tween.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/hud/FightBaseUI.h"

class Image;
class ItemRow;
class DTSPlayInfoItem;
class Text;

// What lies over the controls.
class DTSFightingMono : public UIMonoBase {
 public:
  Ref<Text> SurplusNum, KillNum, BloodValue, StandValue;
  Ref<Image> BloodField, ShowImage;
  Ref<SceneObject> Zone, UIStandValue, AidLoadingBar, Marks, TargetArea, CurrentArea, MySign, Line, Grenades;
  // On the small map: the own team, what fell from the sky, and what lies near
  std::vector<Ref<SceneObject>> FightSigns, Airdrops, Boxes;
  std::vector<Ref<DTSPlayInfoItem>> TeamGroup;
  Ref<UIWrapper> AidBtn, UIBagBtn, UIWeightJDT, UIRescueBtn, UIMechBtn, UILeaveMech, HealBtn;
  Ref<SceneObject> RescueInfo, UIHujia;
  Ref<Image> RescueFilledImg, HujiaField;
  Ref<Text> ResuceTimeText;
  Ref<ItemRow> UIChangeWeapon, HujiaIcon, Pack;
  FIELDS_AFTER(UIMonoBase, Zone, SurplusNum, KillNum, BloodValue, StandValue, BloodField, ShowImage, UIStandValue,
               AidLoadingBar, Marks, TargetArea, CurrentArea, MySign, Line, Grenades, FightSigns, Airdrops, Boxes,
               TeamGroup, AidBtn, UIBagBtn, UIRescueBtn, UIMechBtn, UILeaveMech, RescueInfo, UIHujia, RescueFilledImg,
               HujiaField, ResuceTimeText, UIChangeWeapon, HujiaIcon, HealBtn, Pack, UIWeightJDT)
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
  void FightingJijiaLeave();

  JiJiaMessageType selectedMechType = JiJiaMessageType::None;  // the mech that he called last, and hasn't left
  FIELDS(selectedMechType)

 private:
  void ShowCombat(bool able);  // what somebody who is down can't do
  void DTSRoominfoChange();
  void DTSFightBagChangeCallBack();  // mates' plates are there to be carried home
  void LetIn();
  void LetOut(int role);
  void ShowTeam();
  void SetMiniMap();
  void ShowWayOut();
  void UpdatePersonInfoUI();
  void TellZone();
  void TellSea();
  void PlaceGrenades();
  void UpdateBloodUI();
  void ShowAid();
  void Aid();
  void ShowWorn();
  void RefreashBagInfo();  // what he carries weighs
  void ShowArmour();
  void SetJiJiaUI();
  void ShowPacks();
  void UpdateMiniMapCameraSize();
  Routine Rescue(float seconds);
  void InterruptRescue();

  Ref<DTSFightingMono> View;
  int left = 0;           // fighters, when it was last told
  double seaToldAt = 0;   // game time
  float OrthoSize = 240;  // of the small map, in metres
  bool toldOfPacks = false;
  Running rescue;
  RoomInfo::Seat aided;  // the mate whom he touches and could help up
  Tween AidTweener;
};
