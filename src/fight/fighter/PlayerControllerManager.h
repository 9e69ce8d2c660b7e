// The hub of a fighter, on the root of its model: its parts find each other here. Three kinds use it: the local
// player, a robot that this client runs, and a fighter that another client runs.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "data/Skill.h"
#include "engine/base/own.h"
#include "engine/scene/component.h"
#include "fight/fighter/FightEnums.h"

class AnimatorController;
class AppendObjectController;
class AudioController;
class AudioSource;
class BaseSkill;
class CharacterBody;
class ClothesController;
class EquipsController;
class FighterHead;
class FighterLife;
class FlyController;
class HairController;
class HujiaController;
class PaoPaoMarkController;
class PlayerBuffController;
class PlayerCharatorController;
class PlayerInfo;
class LeftJoyOperating;
class MapItemBehaviour;
class RobotBehaviorManager;
class RoomUserInfo;
class RPCPlayerManager;
struct Buff;
struct Item;
struct MonsterData;
struct SkillMessage;
enum class BuffStatue : int32_t;

// What belongs to a fighter's running actions.
struct TemporaryData {
  std::shared_ptr<SkillMessage> shot;        // the main weapon's running action; state frames send it
  void ResetSkillMSG();                      // with another weapon
  Vec3 FlyPoint{0};                          // where the super jump leads
  std::vector<Ref<SceneObject>> dieNeedObj;  // what falls off a dead fighter
  Ref<SceneObject> HudunEffect;              // the shield around it
};

class PlayerControllerManager : public Component, public SkillUser {
 public:
  Own<::PlayerInfo> PlayerInfo;  // its state; there from Init on
  TemporaryData TempData;

  // Parts. The first ones come with the model, the others are added when it has none.
  Ref<AppendObjectController> appendObjectController;
  Ref<RPCPlayerManager> rpcPlayerManager;
  Ref<PlayerCharatorController> playerCharatorController;
  Ref<CharacterBody> mCharactrerController;
  Ref<::AnimatorController> AnimatorController;
  Ref<::AudioSource> AudioSource;
  Ref<SceneObject> DtsReliveTransform;
  FIELDS(pState, isFish, isNoInk, isEnemyInk, MoveAngle, vStartPosition)
  Ref<::AudioSource> SkillAudioSource;
  Ref<AudioController> audioController;
  Ref<FlyController> flyController;
  Ref<EquipsController> EquipController;
  Ref<ClothesController> ClothController;
  Ref<HairController> mHairController() const;  // of what the head wears; empty on a bare one
  Ref<HujiaController> HJController;
  Ref<RobotBehaviorManager> robotBehaviorManager;  // empty for people
  Ref<PlayerBuffController> playerBuffController;
  Ref<FighterHead> head;  // what others see from afar

  // Set-up
  void Init(RoomUserInfo& seat);
  // An enemy of a level with a fighter's body, which has no seat and isn't found among the fighters.
  void InitWithRobotEnemy(const MonsterData& monsterData, int userId, int sex);
  void InitOtherPlayer();        // follows what another client sends
  void ReMoveComponentUpdate();  // no more

  std::unique_ptr<FighterLife> life;
  Event<int> PlayerDie;  // who killed it
  Event<> PlayerRelive;
  Event<> ComponentUpdate;  // followers, each frame
  Event<> OtherUpdate;      // skills that are held, each frame

  // Skills
  std::shared_ptr<BaseSkill> attackSkill, grenadeSkill, activeSkill, PassiveSkill, jijiaSkill, changeGunSkill;
  void SetSkill(const Item& weapon);
  void RemoveAction();
  void CutSkills();                     // ends what is under way
  void TakeInHand(const Item& weapon);  // the model; its skills follow
  void ChangeAttackSkill(const Item& item);
  void ChangeGrenadeSkill(const Item& item);
  void SetSkillBecauseOfBuff(int skillId);
  // For a while, in the place of its own one of that kind, with full energy. It goes back when it is told to, and one
  // that lasts as long as the energy by itself.
  void LendSkill(int skillId);
  void ReturnSkill();
  void InitTakeJijia(int mechItemId);
  void LeaveJijia();
  std::shared_ptr<BaseSkill> GetSkill(int slotKind) const;  // 3 active, 2 grenade, else the weapon

  // Some ultimates last: the energy, which else comes back, runs down meanwhile, and ends them.
  void BeginActiveSkillTime(BaseSkill& skill);
  bool IsActiveSkillTime() const;
  bool IsActiveSkillTime(const BaseSkill& skill) const;
  void EndActiveSkillTime();
  void UpdateEnergy(float seconds);

  // The left stick, from the screen, a robot's brain or an automatic walk
  JoystickState j1State = JoystickState::无操作;
  int MoveAngle = -90;  // degrees clockwise from ahead; -90: not moving
  void On_JoystickLeftMoveStart(Vec2 vector, bool isClick = false);
  void On_JoystickLeftMove(Vec2 vector);
  void On_JoystickLeftMoveEnd();
  void MoveStart(JoystickState state, Vec2 vector = Vec2(0));
  void MoveIng(JoystickState state, Vec2 vector);
  void MoveEnd(JoystickState state, Vec2 vector = Vec2(0));
  void PlayerJump();
  void OtherPlayerJump();  // of another client: his records tell where it leads him

  // The state word, which travels in every frame, and messages about single actions. Only who runs the fighter writes.
  int pState = 0;  // action and jump, four bits each
  bool isFish = false, isNoInk = false, isEnemyInk = false;
  void SetMsgState(MsgLocation field, int state);
  int GetMsgState(MsgLocation field) const;
  void SetSkillIndex();  // another action
  int GetSkillIndex() const;
  void AddSkillMsgToCache(std::shared_ptr<SkillMessage> message);
  void AddChangeModeMsgToCache();  // the other form, from now on
  void AddBuffModeMsg(const Buff& buff, BuffStatue state, int buffIndexList, int seat);
  void AddBuffBreakOfUpdateMsgToCache(int seat, int buffType, int buffIndexInList, int newValue, int buffId);
  void SendFlyMessage(Vec3 target);
  void SendCanBeSeeToOther();  // outlined from now on

  // Where shots and throws go
  Vec3 GetNormalAttackPoint(const Skill& skill) const;
  Vec3 GetZliudanpaoAttackPoint(const Skill& skill) const;
  Vec3 GetJijiaAttackPoint(const Skill& skill, bool left) const;  // ahead of one barrel of his mech
  static Vec3 PointOfAim(Vec3 from, float distance);              // behind the crosshair, whatever stands before it
  Vec3 GetBombAttackPoint(float distance, Vec2 onScreen = Vec2(0.5f)) const;
  Vec3 GetLongJuanFengPoint() const;
  float GetAngle(Vec3 end, Vec3 from) const;  // how steep that is, as records tell it: degrees up, and 100
  Vec3 ReCountEndPos(Vec3 from, float distance, Vec3 forward, int angle) const;  // where so steep a shot ends
  void RobotLookAtPos(Vec3 point);
  Vec3 RobotAim(float distance) const;

  // Place
  void PosPlayer();  // at its start
  void DoDTSFly();   // battle royale: down to the chosen place
  void LuoxuanMo();  // winds round who takes off for a super jump
  Vec3 vStartPosition{0};

  // Hit points, death and return
  // To the referee: who is hurt, falls, or heals.
  void SendHitOfPlayerMessage(PlayerControllerManager& target, float harm, Vec3 point, int skillId, int messageIndex,
                              int attloc = 0);
  void SendDieToSelf(int attackID, int weaponType);  // hazards: a SpeSkillId as both
  void SendChnageBlood(float change);
  void ShowBlood(float hp);                                                                // as a fight server tells
  void TakeHealth(int percent, int killer, int weaponType, int relivePad, int newWeapon);  // from each picture
  void DoNormalDie(int attacker, int weaponType, int relivePad = 0, int newWeapon = 0);
  void DoDTSHurt();
  void DoDTSDie(int killer);
  void WaitViceCharactrerRelive();
  void WaitViceCharactrerReliveOne();  // when his wait is over
  Routine DieChangeWeapon(int rweapon);
  void SJWQChangeWeapon(int rweapon);
  void DTSChangeWeapon(int rweapon);  // battle royale: the weapon with all its skills
  bool isDuQuan() const;              // stands in the poison
  float robotHarmAtten() const;

  // Slides
  Ref<SceneObject> SlideObjTf;
  void FinisSlide();

  // Item points of a map
  void EnterItemDistence(const MapItemBehaviour& item) const;
  void ExitItemDistence(const MapItemBehaviour& item) const;

  // Bubbles that can be called back, oldest first
  std::vector<Ref<PaoPaoMarkController>> huiXuanBubbles;
  Event<const Skill&> PaopaoHuiXuan;  // with the skill that calls
  void AddHuiXuanPaoPao(size_t max, Ref<PaoPaoMarkController> bubble);
  void RaisePaopaoHuiXuan(const Skill& recall);

  // Frames sent and received
  bool IsOnline = true;
  std::unique_ptr<LeftJoyOperating> oLeftJoyOperating;

  void StandStill();             // ends all that moves or glows about it
  void ClearBuffs(bool ownToo);  // those that came over the network, or all
  Bonus SkillBonus() const override;
  void UseBuffCount(int buffType) override;

  bool isGrounded() const;
  void OnFrame() override;
  void OnDestroyed() override;
  PlayerControllerManager();
  ~PlayerControllerManager() override;

 private:
  void FindParts();
  void SetUpParts();
  void InitPlayerColliders();
  void UpdateFuhuoTime();
  Routine PosPlayerStart();
  Routine TakeSkillsOf(int weaponId, bool passiveToo);
  void ChangeActiveSkill(const Item& item);
  void ChangePassiveSkill(const Item& item);
  static float VectorAngle(Vec2 from, Vec2 to);  // clockwise, 0..360
  void DTSPosPlayer();
  void DieDealWith(int killer, int weaponType, int relivePad, int newWeapon);
  void ChangeBlood(float percent);

  struct Loan {
    std::shared_ptr<BaseSkill> PlayerControllerManager::* slot;
    std::shared_ptr<BaseSkill> own, lent;
  };
  std::optional<Loan> loan;
  std::weak_ptr<BaseSkill> lasting;

  int SMsgIdx = 0;  // counts its actions, 0..254
  double lastUpdateTime = 0;
};
