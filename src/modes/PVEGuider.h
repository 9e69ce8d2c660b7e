// Steps of the guide through a level: each waits until the player comes near what it is about, explains it, and stays
// until he has done it. They run in levels that he hasn't passed.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;
class ReviveActiva;
class UIWrapper;

// Rows of the guide's texts.
ENUM(PVEGuideName, 前方状态说明 = 1, 野怪击杀说明, 潜墨翻墙操作提醒, 野怪特性说明, 通关点说明1, 箱子内的特殊武器,
     特殊武器详情与使用, 通关点说明2, 金币功能说明, 风扇台移动到指定地点的指引, 风扇台射击操作指引, 风扇台结束语,
     海绵块射击操作指引, 海绵块移动翻越指引, 海绵块结束语, 移动台的操作指引, 移动台的结束语, 爱心道具的说明与获得,
     爱心道具的说明与获得的结束语, 透明块射击操作指引, 透明块指引结束语, 大摆钟机关的说明, 大摆钟机关的说明的结束语,
     大摆钟机关的跳跃说明, 大摆钟机关跳跃说明的结束语, 钥匙道具获得提醒, 钥匙道具的功能指引, 圆筒锁道具的功能指引,
     触碰解开圆筒锁, 触碰圆筒锁, 食墨狗的功能指引, 移动物件的跳跃操作指引, 移动台躲避铁网的指引, 通关点说明3,
     爆破手的说明, 飞行员的说明, 墨鱼骑士的说明, 战队试炼的说明, 弹射台的说明)

// What a step is about.
ENUM(PVEGuideKind, Start, Gold, Sweeper, Monster, Xin, GoldKey, LockCylinder, TransparentTable, FanTable, SpongeTable,
     Rock, ClockTable, BigRock, Box, Fuben)

class PVEGuider : public Component {
 public:
  PVEGuideKind kind = PVEGuideKind::Start;
  PVEGuideName PVEGuideDesc = PVEGuideName::前方状态说明;  // what it begins with
  Ref<ReviveActiva> reviveActiva;                          // it begins when this one is lit, or
  Ref<SceneObject> TargetTf;                               // when the player is near this; the mark is above it, too
  Ref<SceneObject> MoveTarget;                             // where he gets by doing it
  Ref<SceneObject> JiantouEffect;                          // the way up a wall, shown when it matters
  float Distance = 16;                                     // so near, in square metres
  FIELDS(kind, PVEGuideDesc, reviveActiva, TargetTf, MoveTarget, JiantouEffect, Distance)

  static bool isNeedGuide();
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  struct Course;
  Routine StartGuide();
  Routine Start(), Wait(), Beat(), Take(), Lock(), Shoot(), Fan(), Sponge(), Ride(), Clock(), Rock(), Box(), Wall();

  void Show(PVEGuideName guide, Ref<SceneObject> target = {}, Ref<UIWrapper> button = {});
  void Hide() const;
  static bool IsNear(const Ref<SceneObject>& place, float metres);
  bool StandsOnTarget() const;
  PVEGuideName Next() const { return static_cast<PVEGuideName>(static_cast<int>(PVEGuideDesc) + 1); }
  PVEGuideName shown = PVEGuideName::前方状态说明;
  int lastAct = 0;  // of the player
};
