/*
 * Moves a bubble by hand each frame, without the fall of other bombs, until its time runs out.
 * StartFly has to be called after the set-up, or the bubble stays where it is. A touch merely sets
 * the time to 0, so both ends of a flight share one way into the burst.
 */
#include "fight/bombs/FlyingBubble.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFightRange.h"

void FlyingBubble::GiveRadius(Skill& row) {
  constexpr float Usual = 10;
  if (row.DamageRangeType != static_cast<int>(DamageRangeType::半径范围内伤害)) row.DamageRadius = Usual;
}

void FlyingBubble::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  GiveRadius(row);
  littleBoxPhysical.IsBox = true;
  littleBoxPhysical.OnInitWithColliderAndLayer(Object().Layer(), Object().LocalScale());
}

void FlyingBubble::OnDisabled() {
  // Cleared first, so that a bubble taken from the pool again rests until its next StartFly.
  flying = false;
  BaseBombController::OnDisabled();
}

void FlyingBubble::StartFly(Vec3 speed, Vec3 gain, float seconds) {
  this->speed = speed;
  this->gain = gain;
  time = seconds;
  flying = true;
}

void FlyingBubble::OnFrame() {
  if (!flying) return;
  const float frame = Time::Delta();
  const Vec3 step = speed * frame;
  Object().SetPosition(Position() + step);
  speed += gain * frame;
  Drip();
  // Looks along the step just made, from the new position. In that mode a touch for which
  // CheckHurtSelf says yes doesn't end the flight.
  const Hit hit = littleBoxPhysical.isCollisionAfter(step, Position(), Object().Rotation());
  if (!hit)
    time -= frame;
  else if (!GameCache::RoomInfo->IsDaLuanDouMode() || !CheckHurtSelf(*hit.collider, bombInfo.PCM))
    time = 0;
  if (time <= 0) FlyOverHit();
}

void FlyingBubble::FlyOverHit() {
  flying = false;
  Bomb();
}

void FlyingBubble::Paint(PlayerInfo& painter) const { QXFightRange::PaoPaoPaintWithRay(bombInfo, Position(), painter); }
