/*
 * Flies a shell from the start to the end point of its skill message and decides when it bursts.
 * InitWithBombInfo resets the countdown and the bounce count, OnCollision counts bounces and may
 * burst it at once, and OnFrame bursts it for too many bounces or too long a wait. All of it
 * happens only in the state 飞行.
 */
#include "fight/bombs/ZliudanpaoController.h"

#include "core/Debuger.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/SkillMessage.h"

static const RegisterComponent<ZliudanpaoController> registered;

void ZliudanpaoController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  const float way = glm::distance(bomb.SkillMsg->StartPos, bomb.SkillMsg->EndPos);
  Fly(bomb.SkillMsg->StartPos, way);
  time = way / row.FlySpeed;
  hittime = 0;
  HitCount = 0;
}

void ZliudanpaoController::OnFrame() {
  constexpr int Bounces = 2;
  constexpr float Lies = 2;
  if (bombState != BombState::飞行) return;
  time -= Time::Delta();
  // The third bounce is one too many. For time, a way of 20 at speed 10 starts at 2 and bursts
  // below -2, some four seconds after launch.
  if (HitCount > Bounces || time < -Lies) Bomb();
}

void ZliudanpaoController::OnCollision(const Contact& contact) {
  constexpr double Apart = 0.1;  // two touches of one bounce
  if (bombState != BombState::飞行) return;
  isColldier = false;
  if (Time::Now() - hittime > Apart) {
    const Vec3 velocity = cloneRigidbody()->Velocity();
    Debuger::Log("velocity:({:F1}, {:F1}, {:F1})", velocity.x, velocity.y, velocity.z);
    hittime = Time::Now();
    HitCount += 1;
    cloneRigidbody()->gravity = true;  // heavier from now on
  }
  if (Meets(contact)) Bomb();
}

// A fighter of the shooter's own group does not set it off. Where no fighter is met, or the
// shooter is gone, IsBombImmediately decides alone.
bool ZliudanpaoController::Meets(const Contact& contact) const {
  const Ref<PlayerControllerManager> met = contact.Object().GetAbove<PlayerControllerManager>(), own = bombInfo.PCM;
  return IsBombImmediately(contact) && !(met && own && met->PlayerInfo->Group == own->PlayerInfo->Group);
}
