// The state of one fighter: whose side it is on, its colours, hit points, ink and energy, how it does, and what it may
// do. Towers, monsters and bombs that paint have a bare one, with an id and colours only.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "core/PropertyUtil.h"
#include "core/TeamColours.h"
#include "engine/base/ref.h"
#include "fight/fighter/BasePlayerMode.h"
#include "fight/fighter/HpUtil.h"
#include "fight/fighter/Locks.h"
#include "fight/fighter/Property.h"
#include "fight/fighter/RayCollision.h"

class PlayerControllerManager;
class RoomUserInfo;
class WeaponEventController;
struct Item;
struct MonsterData;
struct Hit;
struct BaseMessage;

class PlayerInfo : public Tracked {
 public:
  // What the two sides leave in the paint textures; brawls and battle royale paint in real colours.
  static constexpr QxColor RedPaintColor{255, 0, 0, 0}, GreenPaintColor{0, 255, 0, 0}, BluePaintColor{0, 0, 255, 0};

  void Init(RoomUserInfo& seat, PlayerControllerManager& fighter);
  void InitWithRobotEmeny(PlayerControllerManager& fighter, const MonsterData& monsterData, int userId);
  void SetUserId(int id);

  Ref<RoomUserInfo> ORoomUserInfo;  // his seat
  Ref<PlayerControllerManager> pcm;
  int UserId = 0, Group = 0;  // side
  int robotLevel = 0;
  void ChooseRobotLevel();                // by the player's own
  bool IsMain() const { return isMain; }  // the local player
  bool IsOwnerRobot() const;              // a robot that this client runs
  bool isRobotEnemy = false;              // of a level; each client plays what it does
  bool RunsHere() const { return isMain || IsOwnerRobot() || isRobotEnemy; }
  void Tell(std::shared_ptr<BaseMessage> message) const;  // to the other clients, if this one runs him
  bool IsMainPlayerFriendly = false;

  QxColor SelfColor, OtherColor;  // real ones
  QxColor SelfPaintColor, OtherPaintColor;
  Colour CharacterColor;  // skin
  Colour SelfTrueColor() const { return SelfColor.ToColor().Alpha(1); }
  Colour EnemyTrueColor() const { return OtherColor.ToColor().Alpha(1); }

  // Meters, with their rates per second
  std::optional<HpUtil> Hp;
  PropertyUtil Ink, Energy;
  float BloodSpeed = 0, InkValueSpeed = 10, EnergySpeed = 10;
  float BombFillAmount = 0;                                                  // of the grenade's gauge, 0..1
  float inkTime = 0, engTime = 0, cannotDownTime = 0, coolingTishiTime = 0;  // seconds that a warning stays
  Property property;

  // Deeds
  int PKill = 0, PDie = 0, DisconnectPDie = 0;
  float AddMoScroe = 0, KillScore = 0, PScore = 0;
  static float KDI(float score, int kills, int deaths);  // how well somebody fights
  float PKDI() const { return KDI(PScore, PKill, PDie); }

  // Form, weapon, movement
  std::shared_ptr<BasePlayerMode> PlayerMode;
  SelfMode Form() const { return PlayerMode->GetSelfMode(); }
  int weaponID = 0;
  const Item* PWeapon = nullptr;
  float MoveSpeed = 0, JumpMoveRatio = 0.9f;
  float MoyuJumpMoveRatio = 0.8f, PersionJMoveRatio = 0.9f;
  Vec2 moveVec{0};  // the stick
  bool IsCanJump = true, IsFlying = false, IsSliding = false, IsPaoPaoTujin = false;
  Locks locks;
  bool IsCanMove() const;
  bool IsCanRotate() const;
  bool IsCloudNotDoAct() const;  // may not act
  void SetCannotDoAnything();    // a hazard's victim, until it is back
  void SetCanDoAnything();
  bool DisCharacterMotor = false;
  void SetDisCharacterMotor(bool off);

  // Protection. What switches one on tells for how many seconds.
  bool IsInvincible = false, isShield = false, isProtectEnergy = false;
  float shieldValue = 0, ProtectEnergyValue = 0;
  void SetBaseInOrOut(bool inside);  // of the own base
  float SetInvicibleAndGetTime();
  void SetInvicibleDisAppear();
  float SetShieldAndGetValue();
  void SetShieldDisAppear();
  float SetProtectEnergyAndGetTime();
  void SetProtectEnergyDisAppear();

  // What lies underfoot and around; looked at every fourth frame
  RayCollision PRayCollision;
  bool IsSelfColor() const;
  bool IsEnemyColor() const;
  std::vector<QxColor> GetColors(const Hit& hit) const;
  // Whether the first thing along a ray is in the own ink; then `point` is where.
  bool CheckSpecifiedPositionisSelfColor(Vec3 from, Vec3 direction, float length, Vec3& point) const;
  // Whether what lies right below him has that name: a tower, or what ink-fish can enter.
  bool isStandStation(std::string_view name) const;
  bool isStandMoyuMeshStation(std::string_view name) const;

  // Life
  float fTime = 0;          // seconds until it returns
  double lastFtime = -1e9;  // when it came back last
  double colorTime = -1e9;  // when the hurt overlay got its colour last
  int AttackID() const { return attackID; }
  void SetAttackID(int id);
  bool IsInDuQuan() const { return isInDuQuan; }
  void SetInDuQuan(bool inside);  // battle royale: hurt outside the safe zone
  bool IsCanColor() const;        // brawls: the hurt overlay takes the colour of the ink underfoot
  void UpdateKillAndScore(int AttackerID);
  void DieLoseEnergy();
  void Relive();
  void SetDisconnectPDie();

  void SetChangeMode(std::shared_ptr<BasePlayerMode> form);
  void ChangeColorBecauseOfBloodChange();
  void SetMoyuPorjector(MsgInkLocation ink);
  void ResetBrush();
  void UpdateModel();  // each frame of a running fight
  void CheckCollisionDirction();

 private:
  void SetMeters();
  void SetColours(const RoomUserInfo& seat);
  void UpdateTime();
  void BrushEffect();
  void UpdateSpeed();
  void ChangeSelfModeForSlopmit(bool isLimit45, SelfMode willSelfMode);
  void PersonMoveSpeed();

  enum class Whose : uint8_t { Own, Neutral, Enemy };
  Whose Classify(const std::vector<QxColor>& pixels) const;
  struct Probe;
  void Keep(const Probe& probe);

  bool isMain = false, isInDuQuan = false;
  bool isBaseIn = false, isSkillInvincible = false;
  int attackID = 0;
  int check = 0;  // frames of the probe, 0..3
  bool lastInkEnough = false, lastIsLimit45 = false;
  SelfMode lastSelfMode = SelfMode::人形;
  Ref<WeaponEventController> weaponEventController;
};
