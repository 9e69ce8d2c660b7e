/*
 * Counts hits down from Blood to 0, each hit as one, and shows the progress as ink in the colour
 * of whoever hit. DeHit does the counting and calls Count and Full, which a kind overrides for
 * what it does at each hit and at the end. Reset has to run before the first hit, as left starts
 * at 0, which means full.
 */
#include "modes/QiqiuEnemyCtrl.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "ui/AudioManager.h"

static const RegisterComponent<QiqiuEnemyCtrl> counter;
static const RegisterComponent<BoxEnemyCtrl> box;

void QiqiuEnemyCtrl::InitMonster() {
  MonsterCtrl::InitMonster();
  Reset();
}

void QiqiuEnemyCtrl::Reset() {
  left = Blood;
  dead = false;
  if (Skin) Skin->OwnMaterial().Set("_PaintValue", 0.0f);
}

void QiqiuEnemyCtrl::DeHit(float) {
  if (dead) return;
  const bool wasFull = left == 0;
  left = std::max(0, left - 1);
  if (const Ref<PlayerInfo> by = currentPlayerInfo(); Skin && by) {
    Skin->OwnMaterial().Set("_PaintColor", by->SelfTrueColor());
    // With Blood 3, the first hit leaves 2 and paints a third.
    Skin->OwnMaterial().Set("_PaintValue", 1 - Left());
  }
  // Hits on a full one that isn't dead still recolour it, but don't set off Full again.
  if (wasFull) return;
  Count();
  left == 0 ? Full() : Play("Shouji");
}

void BoxEnemyCtrl::DeHit(float hitValue) {
  // Only a hit as strong as all its health breaks it: left becomes 1 and the base takes it to 0.
  // Weaker ones go 3, 2, 1 and then stay at 1.
  left = hitValue <= -Hp->Max ? 1 : std::max(left, 2);
  QiqiuEnemyCtrl::DeHit(hitValue);
}

void BoxEnemyCtrl::Count() {
  const Ref<PlayerInfo> by = currentPlayerInfo();
  const bool isOwn = by && by->RunsHere();
  constexpr int Lives = 2, Dies = 3;
  Debuger::Log("{} -----{}{}箱子  :  {}  Blood  :    {}   MonsterBeHurtDieType : {}", isOwn ? "发起消息" : "接收消息",
               GameCache::MainPlayer()->PlayerInfo->UserId, isOwn ? "  攻击    " : "", UserId, left,
               left ? Lives : Dies);
}

void BoxEnemyCtrl::Full() {
  constexpr int Breaks = 60067;
  dead = true;
  EffectToTfPosition("Bomb_xiangzi", GameCache::MainPlayer()->PlayerInfo->SelfTrueColor());
  AudioManager::PlayAudio(Breaks);
  DeathDropItem();
  Object().Destroy();
}
