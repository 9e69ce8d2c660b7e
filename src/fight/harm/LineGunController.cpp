/*
 * Flies one box-shaped shot. InitWithWeaponInfo takes speed and flight time from the message,
 * OnFrame sweeps the box along each step, and BombOfOver ends the flight at a hit or when the time
 * is up. `flying` keeps OnFrame idle from the burst until the object is set up again.
 */
#include "fight/harm/LineGunController.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/SkillMessage.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<LineGunController> registered;

void LineGunController::InitWithWeaponInfo(const BulletInfo& bullet) {
  bulletInfo = bullet;
  const SkillMessage& shot = *bullet.SkillMsg;
  const float pace = bullet.SkillInfo->FlySpeed;
  speed = Normalise(shot.EndPos - shot.StartPos) * pace;
  // 30 units at 60 a second give 0.5 seconds. Without pace the time is 0, and it bursts in its
  // first frame.
  time = pace > 0 ? glm::distance(shot.StartPos, shot.EndPos) / pace : 0;
  flying = true;
  QXFight::SetEffectObjectLayer(Object(), bullet.AttackUserID);
  Object().SetParent(nullptr);
  Object().SetLocalScale(1);
  Object().SetPosition(shot.StartPos);
  Object().LookAt(shot.EndPos);
  Object().SetActive(true);
  if (selfInstancebject) selfInstancebject->SetActive(true);
  // The box is set up with the object's layer and scale, so both have to be set before this.
  boxPhysical.boundSize = boundSize;
  boxPhysical.OnInitWithColliderAndLayer(Object().Layer(), Object().Scale());
}

void LineGunController::OnFrame() {
  if (!flying) return;
  const Vec3 before = Position();
  Object().SetPosition(before + speed * Time::Delta());
  // Sweeps from the old to the new position, so a fast shot cannot jump over something thin.
  if (const Hit hit = boxPhysical.isCollisionOnWay(before, Position(), Object().Rotation())) {
    // In this mode the shot flies on through its own fighter.
    if (GameCache::RoomInfo->IsDaLuanDouMode() && CheckHurtSelf(*hit.collider, bulletInfo.PCM)) return;
    BombOfOver();
    return HitOther(*hit.collider, bulletInfo, bulletInfo.SkillInfo->CAttackValue, hit.point);
  }
  time -= Time::Delta();
  if (time <= 0) BombOfOver();
}

void LineGunController::BombOfOver() {
  constexpr float Back = 0.2f;
  constexpr double Rests = 5;  // seconds until it can fly again
  // Set first, so that the object, which stays active for another five seconds, neither moves nor
  // hits again.
  flying = false;
  if (selfInstancebject) selfInstancebject->SetActive(false);
  const auto burst =
      EffectRecoveryManager::GetEffectGameObject(bulletInfo.SkillInfo->SkillEffect3, bulletInfo.EffColor.ToColor());
  if (burst) {
    burst->SetParent(nullptr);
    burst->Place(Position(), Quat(1, 0, 0, 0));
    burst->SetActive(true);
  }
  // Follows the placing of the burst: that stays where the flight ended, while the paint starts
  // 0.2 short of it.
  Object().SetPosition(Position() - Object().ForwardAxis() * Back);
  // Without a painter the burst is still seen, but leaves no ink.
  if (const std::optional<Painter> painter = QXFightRange::PainterOf(bulletInfo))
    QXFightRange::LineGunPaintWithRay(bulletInfo, Object(), *painter);
  After(Rests, [this] { Get<RecoveryTime>()->WaitForRecoveryWithTime(); });
}
