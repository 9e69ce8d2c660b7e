// What the screens of all fights share: sticks, buttons, gauges and warnings. They turn touches into what the own
// fighter does. The other parts of the fight reach the screen of the running one through BInstance.
#pragma once

#include "engine/ui/pointer.h"
#include "ui/UILogic.h"

class BaseSkill;
class FightLeftJoy;
class FightRightJoy;
class Json;
class LongPress;
class PlayerControllerManager;
class PlayerInfo;
class UIAnimatorFight;
struct Skill;

// A button that acts when it is touched, not when it is let go.
class ThrowPress : public PointerHandler {
 public:
  void AddClickEvent(std::function<void()> callBack);
  void OnPointerDown(const PointerEvent&) override {
    if (clickCallBack) clickCallBack();
  }
  FIELDS()

 private:
  std::function<void()> clickCallBack;
};

class FightBaseUI : public UILogic {
 public:
  static inline Ref<FightBaseUI> BInstance;  // of the running fight

  // The fight goes on, and ends
  virtual void MoveToScreen() {}
  virtual void MoveToOut() {}
  virtual bool IsGameTimeOver() const { return false; }
  virtual void StartLoadHeadImages() {}
  virtual void ToMoyuHurt() {}  // battle royale: knocked down
  virtual void FinishFight() {}
  virtual bool IsEnding() const { return false; }  // the banner plays first
  virtual void ShowResult(const Json&) {}          // what the server says of it; the first one counts
  virtual bool HasResult() const { return true; }  // or needs none

  // What everybody should know now, in large letters below the clock and the news. 0: without a sound.
  void Call(const std::string& words, int sound, double seconds = 1.8);
  bool IsCalling() { return (*Window())["Call"]->IsShow(); }

  // While the own fighter can't act, nothing is there to press.
  void ReleaseSticks();
  void ShowControls(bool shown);
  Event<> controlsBack;     // after that
  void Turn(Vec2 degrees);  // by mouse: right and up
  void ChangetFightSet();   // places and sensitivities as the player chose them
  void GetXYSec();
  void SetXuliXYSec();         // through the scope of a charging weapon
  void SetGatlingFireXYSec();  // while a gatling fires

  // Skills
  void InitWithPlayer();        // the buttons show and use what he carries
  void ResetFireButtonEvent();  // it belongs to the own fighter
  void ResetAttackEvent(int weaponID);
  void ChangeSkillButtonImg(int weaponId);
  void ChangeGrenadeButtonImg(int skillId);
  void ResetSkillButtonIMGBecauseOfBuff();  // shows what he has, also what was lent

  // A finger that holds a grenade aims as on the right stick.
  void TouchMoveForDts(Vec2 moved);

  // Walks that no finger leads
  void MoveForward();
  void MoveForwardStop();
  void MoveEndByBuff();

  virtual void ThrowButtonClick();
  virtual void Jump();
  virtual void ActivtSkill() = 0;
  virtual void ChangeMode();

  Ref<::FightLeftJoy> FightLeftJoy;  // the one that the player chose
  Ref<::FightRightJoy> FightRightJoy;
  Ref<LongPress> normalButton;        // fire
  bool firesAnother = false;          // than the own weapon, like the cannon
  std::function<void(float)> steers;  // takes the mouse's steps to the right meanwhile
  Ref<UIWrapper> UILeftJoy1, UILeftJoy2, UIRightJoy, UIJump, UIFight, UIBomb, UISkill, UIChange, UIMiniMap, UICross,
      UIBloodScreen, UIInkNoEnough, UIEngNoEnough, UICannotDown;
  Ref<::UIAnimatorFight> UIAnimatorFight;

 protected:
  static Ref<PlayerControllerManager> Own();
  static PlayerInfo* OwnInfo();  // null when there is no own fighter

  void FindNodes();
  virtual void Init();  // fingers reach the fighter from now on
  void Place(const Ref<UIWrapper>& node, Vec3 (*chosen)(const Vec3& fallback));
  virtual void ShowInkNoEnough(bool shown);

  // Each frame, in this order
  void AutoMove();
  void UpdateInk();
  void UpdateInkUI();
  static void ShowPot();  // while he swims in his own ink
  void UpdateEnergy();
  void UpdateEnergyUI();  // when the screen likes
  void UpdateBombCD();
  void NoEnoughTip();
  void ShowChangeCue();
  void HideWarnings();

  // Draws attention to a button: it swells a few times, then rings run out of it.
  static void Pulse(Ref<SceneObject> swelling, Ref<SceneObject> ring, float size, int times);

  const Skill* BSkill = nullptr;  // shown on the buttons: grenade, ultimate
  const Skill* MSkill = nullptr;
  float changeTime = 0;  // seconds until the form button may draw attention again

 private:
  Running call;
  void SetSensitivity(float x, float y);
  void BindSticks();
  void On_JoystickRightMoveStart(Vec2 place, bool isClick);  // isClick: on the fire button
  void On_JoystickRightMove(Vec2 moved);
  void On_JoystickRightMoveEnd();
  void SetBSkill(const Skill* row);
  void SetMSkill(const Skill* row);

  Ref<UIWrapper> UIInkValue, EnergyJDT, BombJDT, EnergySkillImg, BombSkillImg;
  Ref<SceneObject> FullEnergyObj;
  Vec2 vec{0}, lastvec{0};
  bool IsShowChangeCueFirst = false;
};
