// Moves a fighter and changes its form: walking, swimming, climbing walls of its own ink, jumping, falling, being
// pulled; the splashes that go with it; dying and coming back.
#pragma once

#include <vector>

#include "engine/anim/animator.h"
#include "fight/fighter/FightEnums.h"
#include "fight/fighter/Weight.h"

class LuanDouFuhuodian;
class PlayerControllerManager;
class SkinnedVisual;

// A skill that pulls a fighter to a point.
struct AttractionInfo {
  int AttackID = 0;
  Vec3 AttractionPoint{0};
  float Range = 0;
  double Until = 0;
};

class RPCPlayerManager : public Component {
 public:
  void Init(PlayerControllerManager& fighter);
  void UpdateModel();  // each frame of a running fight
  FIELDS()

  // The stick. Only its direction counts.
  void LeftStart(Vec2 direction);
  void LeftEnd();
  void SetVec(Vec2 direction);
  bool isMove = false;
  // The right stick turns the fighter and, with it, where "ahead" is.
  void RotateCamera(Vec2 drag);
  void Turn(Vec2 degrees);  // right and up

  bool isGrounded() const;
  SkyType skyType = SkyType::结束;
  Vec3 moveDirection{0};  // units per second
  bool isCuttleFishMoveOnWall = false;
  std::vector<AttractionInfo> Attractions;

  // Forms
  CurrentState SelfCurrentState() const { return form; }
  void Enter(CurrentState next);  // the only way from one to the next
  // The same for who wants the other one, if it isn't that already. `isFight`: quickly.
  void ChangeToCuttle(bool isFight);
  void ChangeToHuman(bool isFight);
  void ChangeModeStart(SelfMode wanted);
  void ChangeModeWithSelfMode(bool isFight);  // into the one that the fighter's state has
  void GameOverToHuman();
  void ShowPersonSkin();
  void HidePersonSkin();
  Ref<SceneObject> FishToPersonObj;  // the drop

  // Ink
  void SetIsOnMo(bool isMo, bool isSelfMo);
  bool IsOnMo() const;
  bool IsOnSelfMo() const;
  bool IsOutMoTime = false;  // left ink a moment ago: its feet still leave prints ...
  Colour FootprintColor;     // ... in this colour

  // Jumps
  void PlayerJump();
  void Leap(float speed);  // off the ground, units per second
  void JumpEffect();
  Routine JumpRuShui();  // after a landing
  void FlyChangeToHuman();

  // Life
  void PlayerDie(int AttackID);
  void FaillingToWater();
  void HitByTrain();
  void HitByBomb();  // of a bombardment
  void Relive();
  void DTSwudi();
  void SetTaiziSpeed(float speed);
  int FuhodianLoc = 1;                        // brawls: the number of the pad that it comes back on,
  Ref<LuanDouFuhuodian> LDFuhuodian() const;  // and that pad
  Vec3 Getfuhuodian() const;                  // for robots
  static inline int ReliveCountGroup0 = 0, ReliveCountGroup1 = 0;  // on their pads, by side

  int CWeaponType = 0;  // family of the weapon, Subtype2

 private:
  void BindForms();
  void AddCharacterMotor();
  bool CanMove() const;
  void UpdateFollowed();
  void UpdateMove();
  void LayFishOnGround();
  void GetWillMoveCoordinateSystem();
  void SetOnWall(bool climbs);
  void CheckIsGrounded();
  void UpdateSkyType();
  void Fall();
  void CharactrerControllerMove(Vec3 velocity);
  Vec3 SetAttraction();
  void BrushMoveSytle();
  void StandShootControl();
  Vec3 Along(Vec2 stick) const;  // on the ground, by where the fighter looks
  void SetGround(Vec3 velocity);
  void ShowWeight();  // leans into starts, stops and turns, and splashes

  void TakeBody(SelfMode mode);
  void Cover(const char* change);
  void MoyuRuShui();  // it dives where it stands
  void MoyuToMan(bool onOwnInk);
  void ToHumanChuMo();
  void MoyuRuMoEffect(bool in);
  void MoyuMoveEffect();
  void MoyuSelfMoMoveEffect();
  Ref<SceneObject> ShowEffect(const char* name, const Colour& colour, Vec3 place, Quat turn = Quat(1, 0, 0, 0));
  Ref<SceneObject> ShowEffectOn(const char* name, Ref<SceneObject> parent, Vec3 place = Vec3(0));
  Colour InkColour() const;  // of what is underfoot

  Routine Jump();
  void FlyOff();
  void FlyChange();
  Routine SetSkyDown();
  bool IsNewDanger();  // water and trains strike four times a second
  void Endanger(SkillState cause, SpeSkillId hazard);
  Ref<SceneObject> GetFuhuodian();
  void PosToFuhuodian(Ref<SceneObject> place, bool mayStay);

  Ref<PlayerControllerManager> pcm;
  Ref<Animator> change;  // of the drop
  Vec2 moveVec{0}, MVec{0};
  Vec3 lastPos{0};  // where an ink-fish was last
  Weight weight;
  CurrentState form = CurrentState::Person;
  bool grounded = false, falls = false, highJump = false;
  bool onMo = false, onSelfMo = false;
  double OutMoTime = 0, trailTime = 0, lastFailling = -1;
  Ref<SceneObject> swimming, ownInkLines;
};
