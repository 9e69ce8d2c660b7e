// Floors that move, turn, grow or throw people, most of them when they are hit. Levels and built maps stand them up.
#pragma once

#include "modes/QiqiuEnemyCtrl.h"

class PlayerControllerManager;
class TextureController;

class MapTable : public MonsterCtrl {
 public:
  // What the builder of a map chose, in the order of the element's attributes.
  virtual void InitProperty(int, int, int) {}

 protected:
  void Flinch() override {}
};

ENUM(FanDirction, Forward = 0, Back = 1, Left = 2, Right = 3, Up = 4, Down = 5)

// Each hit blows it along its way for a while, then it glides back.
class FanTable : public MapTable {
 public:
  FanDirction moveDirection = FanDirction::Forward;
  float moveDistance = 20;     // metres
  float backTime = 3;          // seconds that a push lasts
  Ref<SceneObject> Flabellum;  // the blades
  Ref<SceneObject> EffObj;     // the wind while it blows
  Ref<SceneObject> fanEffObj;  // what the blades draw into the air while they are fast
  FIELDS_AFTER(MonsterCtrl, moveDirection, moveDistance, backTime, Flabellum, EffObj)
  void InitProperty(int mDir, int mDis, int mback) override;
  void OnStarted() override;
  void OnFrame() override;

 protected:
  void DeHit(float hitValue) override;

 private:
  Vec3 originPosition{0}, speed{0};
  float moveSpeed = 0;
};

// Goes to and fro, at the same time for everybody.
class RockTable : public MapTable {
 public:
  FanDirction moveDirection = FanDirction::Forward;
  float moveDistance = 10;
  float DelayTime = 0, Period = 0.4f;  // seconds; of each metre
  FIELDS_AFTER(MonsterCtrl, moveDirection, moveDistance, DelayTime, Period)
  void OnStarted() override;
  void OnFrame() override;

 private:
  Vec3 originPosition{0};
};

// Full of ink it throws whoever steps on it to another place.
class FlyTable : public QiqiuEnemyCtrl {
 public:
  Ref<SceneObject> mFlyTrigger;
  FIELDS_AFTER(QiqiuEnemyCtrl, mFlyTrigger)

 protected:
  void Full() override;
};

// Takes the ink of who hits it, and does nothing else with it.
class TaiziCloudPaintController : public QiqiuEnemyCtrl {
 public:
  FIELDS_AFTER(QiqiuEnemyCtrl)

 protected:
  void Full() override {}
};

// A block of glass: one hit, and everybody sees where it is.
class TransparentTable : public TaiziCloudPaintController {
 public:
  static inline bool IsGuideHit = false;  // any of them, from here, since a lesson asked for it

 protected:
  void DeHit(float hitValue) override;  // also when it is full
};

// Turns, and paints the ground below its arms for the right side.
class ClockTable : public MapTable {
 public:
  int rotateDirection = 0, rotateSpeed = 1;  // 1: the other way round
  std::vector<Ref<SceneObject>> StartObjs;   // the ends of its arms
  Ref<SceneObject> EndObj;                   // its middle
  FIELDS_AFTER(MonsterCtrl, rotateDirection, rotateSpeed, StartObjs, EndObj)
  void InitProperty(int rDir, int rSpeed, int) override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  Quat home{1, 0, 0, 0};
};

// Grows in three steps, and shrinks again when nobody hits it. Whoever stands on it can hardly aim at
// it: each of his shots counts.
class SpongeTable : public MapTable {
 public:
  float targetScale = 4, recoveryTime = 4;
  int deHitCount = 3;
  Ref<Visual> Skin;  // soaks up the ink
  FIELDS_AFTER(MonsterCtrl, targetScale, recoveryTime, deHitCount, Skin)
  void InitProperty(int tScale, int rTime, int hCount) override;
  void OnFrame() override;
  int ScaleStep() const { return step; }
  bool IsFull() const { return step == Steps; }

 protected:
  void DeHit(float hitValue) override;

 private:
  static constexpr int Steps = 3;
  void Become(int newStep);
  TextureController* Ink() const;  // on maps that players make it takes some like the ground; else null
  void FeelShots();                // of the own player above
  int step = 0, hits = 0;
  double lastShot = 0;
  float left = 0;  // seconds until it shrinks
};

// Opens for who comes with a key, which it keeps.
class LockCylinder : public MonsterCtrl {
 public:
  Ref<SceneObject> OpenEff;
  FIELDS_AFTER(MonsterCtrl, OpenEff)
  void OnFrame() override;

 protected:
  void DeHit(float hitValue) override;
};

// Rolls after who comes near, and bursts on him.
class BallEnemyCtrl : public MonsterCtrl {
 public:
  BallEnemyCtrl() { monsterType = MonsterType::偶尔移动物体; }

  float AlertRangle = 10;
  FIELDS_AFTER(MonsterCtrl, AlertRangle)
  void OnFrame() override;
  void FireTarget(Vec3) override;  // it bursts

 private:
  static constexpr float Touch = 1.1f;  // metres
};
