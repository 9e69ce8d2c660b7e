// Moves a fighter and changes its form: walking, swimming, climbing walls of its own ink, jumping, falling, being
// pulled; the splashes that go with it; dying and coming back.
#pragma once

#include <vector>

#include "engine/anim/animator.h"
#include "fight/fighter/FightEnums.h"

class LuanDouFuhuodian;
class PlayerControllerManager;
class SkinnedVisual;

// A skill that pulls a fighter to a point.
struct AttractionInfo {
  int AttackID = 0;
  Vec3 AttractionPoint{0};
  float Range = 0;
};

class RPCPlayerManager : public Component {
 public:
  void Init(PlayerControllerManager& fighter);
  void UpdateModel();  // each frame of a running fight
  FIELDS()

  // The stick. Only its direction counts.
  void LeftStart(Vec2 direction);
  void LeftEnd();
  void SetVec(Vec2 direction) { moveVec = direction; }
  bool isMove = false;
  // The right stick turns the fighter and, with it, where "ahead" is.
  void RotateCamera(Vec2 drag);

  bool IsGrounded() const;
  void SetGrounded(bool value) { grounded = value; }
  SkyType skyType = SkyType::结束;
  Vec3 moveDirection{0};  // units per second
  bool isCuttleFishMoveOnWall = false;
  std::vector<AttractionInfo> Attractions;
  void CharactrerControllerMove();

  // Forms
  ChangeState CChangeState = ChangeState::None;
  SelfMode SelfCurrentState = SelfMode::人形;  // that the last change ended in
  void ChangeToCuttle(bool isFight);
  void ChangeToHuman(bool isFight);
  void ChangeModeStart(SelfMode wanted);
  void ChangeModeWithSelfMode(bool isFight);
  void GameOverToHuman();
  void ToFish();
  void ToHuman();
  void FightToHuman();
  void ShowPersonSkin() { SetPersonSkin(true); }
  void HidePersonSkin() { SetPersonSkin(false); }
  Ref<SceneObject> FishToPersonObj;  // what covers it meanwhile
  void MoyuRuShui();                 // it dives where it stands

  // Ink
  void SetIsOnMo(bool isMo, bool isSelfMo);
  bool IsOnMo() const { return onMo; }
  bool IsOnSelfMo() const { return onSelfMo; }
  bool IsOutMoTime = false;  // left ink a moment ago: its feet still leave prints ...
  Colour FootprintColor;     // ... in this colour

  // Jumps
  void PlayerJump() { Run(Jump()); }
  void JumpEffect();
  Routine JumpRuShui();  // after a landing
  void FlyChangeToHuman();

  // Life
  void PlayerDie(int AttackID);
  void HitByBomb();  // of a bombardment
  void Relive();
  void DTSwudi();
  int FuhodianLoc = 1;                                             // brawls: the pad it comes back on
  Vec3 Getfuhuodian() const;                                       // for robots
  static inline int ReliveCountGroup0 = 0, ReliveCountGroup1 = 0;  // on their way back, by side
  void EndRelive();                                                // its pad is calm again

  int CWeaponType = 0;  // family of the weapon, Subtype2

 private:
  void BindForms();
  bool CanMove() const;
  void UpdateMove();
  void LayFishOnGround();
  void GetWillMoveCoordinateSystem();
  void CheckIsGrounded();
  void UpdateSkyType();
  void Fall();
  Vec3 SetAttraction();
  void BrushMoveSytle();
  void StandShootControl();
  Vec3 Along(Vec2 stick) const;  // on the ground, by where the fighter looks
  void SetGround(Vec3 velocity);

  void SetPersonSkin(bool shown);
  void ComeOutPainted(bool onOwnInk);
  void ToHumanChuMo();
  void DiveSplash(bool in);
  void SwimEffects();
  void SwimTrail();
  Ref<SceneObject> ShowEffect(const char* name, const Colour& colour, Vec3 place, Quat turn = Quat(1, 0, 0, 0));
  Ref<SceneObject> ShowEffectOn(const char* name, Ref<SceneObject> parent, Vec3 place = Vec3(0));
  Colour InkColour() const;  // of what is underfoot

  Routine Jump();
  void FlyOff();
  void FlyChange();
  Routine LandFromSky();
  Routine Protected(float seconds);
  Ref<SceneObject> ChooseRelivePoint();
  void SetPadSpeed(float speed);

  Ref<PlayerControllerManager> pcm;
  Ref<Animator> change;  // of FishToPersonObj
  Vec2 moveVec{0}, MVec{0};
  Vec3 lastPos{0};  // where an ink-fish was last
  bool grounded = false, highJump = false, fightChange = false, isShowPerson = true;
  bool onMo = false, onSelfMo = false;
  double OutMoTime = 0, trailTime = 0;
  Ref<SceneObject> surfacing, swimming, ownInkLines;
};
