// Monsters that walk or fly about, notice a fighter, follow and attack him, lose him when he hides, and go back. What
// tells them apart are the numbers of their template and of their row.
#pragma once

#include "fight/monsters/MonsterCtrl.h"

class NavAgent;
class PlayerControllerManager;

class PatrolMonster : public MonsterCtrl {
 public:
  PatrolMonster() { monsterType = MonsterType::经常移动物体; }

  Ref<SceneObject> Gun;  // the muzzle; without one it only walks
  bool Flies = false;
  bool Roams = false;             // flies to any place near its own that it sees, not round it
  bool RunsInto = false;          // runs to where it saw somebody and bursts there, or beside him
  float FireFreq = 3;             // seconds between two attacks
  bool LoadsInReach = false;      // it loads only while somebody is in reach, and anew for who comes back
  int randomPre = 50;             // percent of its shots that are aimed
  std::vector<Vec3> PatrolList;   // where it walks to; none: round its place
  std::vector<Vec3> ZhuijiPoint;  // the corners of where it follows; none: round its place, as far as it notices
  FIELDS_AFTER(MonsterCtrl, Gun, Flies, Roams, RunsInto, FireFreq, LoadsInReach, randomPre, PatrolList, ZhuijiPoint)

  int AttType = 1;  // 1: it attacks who is nearest; 0: it takes no notice of anybody

  bool IsGuard() const override { return true; }
  void OnStarted() override;
  void OnFrame() override;

 protected:
  int PanDuanMoShui() const;  // below it: 1 its own ink, -1 that of the players

 private:
  void ScriptUpdate();
  void MoveAlert();
  void Fight();
  void Enter(MonsterStatue state);

  void ChangeTarget();
  static float SqrMagnitude(Vec3 pos1, Vec3 pos2);  // between them, on the ground
  float Distance() const;                           // to the target, on the ground
  float Watches() const;                            // how far
  bool Notices() const;
  bool IsHidden() const;  // the target, in its ink
  bool MayFollow() const;
  bool SeesGrenade();

  bool Attack();  // false: it is too far away
  void ShowAim(float reach, float seconds) const;
  void FireTarget(Vec3 way) override;
  void Shoot(int skill, Vec3 way);
  void Burst();

  std::vector<Vec3> UGCGetPointList(float distance) const;  // round its place
  void ChangeAlertPos();
  bool IsPlaceFree(Vec3 place) const;       // and the way there
  bool Move(Vec3 place, float factor = 1);  // false: it is there
  bool FlyMove(Vec3 place, float speed);
  Vec3 GetHitAfterDirction(Vec3 dir, float maxDistance) const;  // that way, or over what is in it
  void Stand();
  float GetMoveSpeed() const;

  Ref<PlayerControllerManager> Target;
  Ref<NavAgent> legs;
  Vec3 home{0}, AlertPos{0}, goal{0}, RunPoint{0};
  float FireTime = 0, fightWaitTime = 0, patrolTime = 0, pathTime = 0, charge = -1;  // seconds
  Vec3 vDir{0};                                                                      // of a charged shot
  bool runs = false;
};

// Its feet, if it has some, are out as long as they stay clean. Some have a shield before them.
class SquidEnemyCtrl : public PatrolMonster {
 public:
  Ref<SceneObject> FootObj, ShieldObj;
  bool HasFeet = true, HasShields = false;
  FIELDS_AFTER(PatrolMonster, FootObj, ShieldObj, HasFeet, HasShields)
  void OnStarted() override;
  void OnFrame() override;
};
