/*
 * Moves a bullet frame by frame and ends its flight at the first thing that stops it. Both ways of
 * firing meet in Start, which resets the flight. Each frame then moves the bullet, lets a pen
 * write its trail, and sweeps the stretch just covered, either for the bullet itself or for each
 * of its drops. A hit that counts first ends the flight and leaves effects and ink, then goes to
 * HitOther for the damage.
 */
#include "fight/harm/BulletController.h"

#include "core/SettingUtil.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillKinds.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<BulletController> registered;

namespace {

constexpr float Gravity = 12, FastestFall = -40;

// Walls and floors share a layer, so the slope decides: a normal with a y below 0.5 either way
// belongs to a surface steeper than 60 degrees.
bool IsWall(const Hit& hit) {
  return hit.Object().Layer() == SettingUtil::floorObjectLayer && std::abs(hit.normal.y) < 0.5f;
}

}  // namespace

bool BulletController::Is(std::initializer_list<SkillEnums> kinds) const {
  return std::ranges::count(kinds, static_cast<SkillEnums>(bulletInfo.SkillInfo->SkillEnum)) > 0;
}

void BulletController::InitWithWeaponInfo(const BulletInfo& bullet) {
  // A reference into the message: a StartPos moved below is also what Start, Sweep and OnFrame
  // read later.
  SkillMessage& shot = *bullet.SkillMsg;
  Object().SetParent(nullptr);
  if (bullet.PCM) {
    // The target is so near that the muzzle is behind it: hit it at once.
    const SceneObject& fighter = bullet.PCM->Object();
    if (Angle(shot.EndPos - bullet.PCM->playerCharatorController->shootGunPos, fighter.ForwardAxis()) > 90)
      shot.StartPos = shot.EndPos + Normalise(fighter.Position() - shot.EndPos) * 0.01f;
  }
  Start(bullet);
}

void BulletController::InitWitSprinker(const BulletInfo& bullet) {
  Object().SetParent(nullptr);
  Start(bullet);
}

void BulletController::Start(const BulletInfo& bullet) {
  bulletInfo = bullet;
  const SkillMessage& shot = *bullet.SkillMsg;
  const Skill& skill = *bullet.SkillInfo;
  const SkillKind::Fall fall = SkillKind::Of(skill).shot.fall;
  const Vec3 way = Normalise(shot.EndPos - shot.StartPos);
  // Seconds of straight flight: an AttackDistance of 12 with `shortens` 2 at a speed of 20 gives
  // 0.5. With no FlySpeed the fall begins at once.
  time = skill.FlySpeed > 0 ? (skill.AttackDistance - fall.shortens) / skill.FlySpeed : 0;
  // A shot aimed exactly downwards sets off at 0.2 instead of FlySpeed and leaves the rest to
  // gravity.
  speed = way == -Up ? -0.2f * Up : way * skill.FlySpeed;
  downSp = Vec3(0);
  isCalDis = false;
  bulletState = BulletState::飞行;
  fresh = true;
  QXFight::SetEffectObjectLayer(Object(), bullet.AttackUserID);
  Object().SetPosition(shot.StartPos);
  // A zero speed has no direction to turn to, so the rotation is left alone.
  if (speed != Vec3(0)) Object().SetRotation(LookRotation(speed));
  Object().SetActive(true);
  if (selfInstancebject) selfInstancebject->SetActive(true);
  // Reads the object's layer, so it has to come after SetEffectObjectLayer.
  littleBoxPhysical.OnInitWithColliderAndLayer(Object().Layer(), Object().LocalScale());
}

void BulletController::OnFrame() {
  if (bulletState != BulletState::飞行) return;
  const Vec3 before = Position();
  Fly();
  Trail();
  // Comes last of the three, because a hit ends the flight and may destroy the object.
  Sweep(Position() - before);
  if (bulletState != BulletState::飞行) return;
  time -= Time::Delta();
  const Vec3 start = bulletInfo.SkillMsg->StartPos;
  // Taken once per flight. A shot aimed upwards is measured when it is back at its starting
  // height, a level or falling one after its first frame.
  if (!isCalDis && Position().y <= start.y) {
    if (bulletInfo.CSkillAct) bulletInfo.CSkillAct->LuodianDistance = glm::distance(Position(), start) + 1;
    isCalDis = true;
  }
}

void BulletController::Fly() {
  const float frame = Time::Delta();
  if (time <= 0) {
    const SkillKind::Fall fall = SkillKind::Of(*bulletInfo.SkillInfo).shot.fall;
    // `keeps` is the share of speed left after a thirtieth of a second, spread over the real frame
    // time: 0.9 at 60 frames a second gives about 0.95 a frame, and 0.9 after two.
    speed *= std::pow(fall.keeps, frame * 30);
    // The limit is tested before the subtraction, so the last step may pass it slightly.
    if (downSp.y > FastestFall) downSp.y -= Gravity * frame * fall.weight;
  }
  // The fall is kept apart from speed, so that the slowing above does not brake it.
  const Vec3 way = speed + downSp;
  Object().SetPosition(Position() + way * frame);
  if (glm::length(way) > 0.01f) Object().SetRotation(LookRotation(way));
}

void BulletController::Sweep(Vec3 step) {
  // A fling's drops begin up to two metres ahead: what stands before them is met, too.
  const bool first = std::exchange(fresh, false);
  // The state is tested for each drop because the first one to hit ends the flight for the whole
  // bullet.
  for (const Ref<SceneObject>& drop : brushEffectObjects)
    if (bulletState == BulletState::飞行 && drop)
      Touch(drop->Position(), first ? drop->Position() - bulletInfo.SkillMsg->StartPos : step);
  if (brushEffectObjects.empty()) Touch(Position(), step);
}

void BulletController::Touch(Vec3 place, Vec3 step) {
  // Tests the whole way and not just its end: at a speed of 40 and 60 frames a second a bullet
  // covers about 0.67 a frame and could skip something thin.
  const Hit hit = littleBoxPhysical.isCollisionOnWay(place - step, place, Object().Rotation());
  if (!hit || (GameCache::RoomInfo->IsDaLuanDouMode() && CheckHurtSelf(*hit.collider, bulletInfo.PCM))) return;
  // A penetrating bullet flies on through walls, but floors still stop it.
  if (bulletInfo.SkillInfo->IsCanCanPenetration && IsWall(hit)) return;
  FlyOverInBulletHit(hit);
  // A shot with neither a PCM nor an MC leaves its ink but does no damage.
  if (bulletInfo.PCM || bulletInfo.MC)
    HitOther(*hit.collider, bulletInfo, bulletInfo.SkillInfo->CAttackValue, hit.point);
}

// A pen writes while its ink flies: a fan that is two metres wide where it aims.
void BulletController::Trail() {
  if (!Is({SkillEnums::BrushPenShakeInk}) || !bulletInfo.PCM) return;
  PlayerInfo& painter = *bulletInfo.PCM->PlayerInfo;
  const Vec3 from = bulletInfo.PCM->Position();
  // At least 1, since asin takes nothing above 1. An aim 2 metres away gives 30 degrees to each
  // side, one 10 metres away about 6.
  const float far = std::max(1.0f, glm::distance(from, bulletInfo.SkillMsg->EndPos));
  const float wide = glm::degrees(std::asin(1 / far));
  for (const float turn : {0.0f, wide, -wide})
    QXFightRange::DrawInkLeakage(RotateAround(Position(), from, Up, turn), painter);
}

void BulletController::FlyOverInBulletHit(const Hit& hit) {
  bulletState = BulletState::飞行结束;
  if (selfInstancebject) selfInstancebject->SetActive(false);
  // On this layer only the effect is shown; Drop is not called, so no ink is left.
  if (hit.Object().Layer() == SettingUtil::taiziLayer) {
    const Colour colour = bulletInfo.EffColor.ToColor();
    EffectRecoveryManager::ShowAt(hit.point, EffectRecoveryManager::GetEffectGameObject("Non smearing", colour),
                                  FromTo(Up, hit.normal));
  } else {
    // One hit lands the whole fling: each drop leaves ink where it is at that moment, with the
    // normal of the surface that was hit.
    for (const Ref<SceneObject>& drop : brushEffectObjects)
      if (drop) Drop(*drop, drop->Position(), hit.normal);
    if (brushEffectObjects.empty()) Drop(Object(), hit.point, hit.normal);
  }
  if (const Ref<RecoveryTime> life = Get<RecoveryTime>())
    life->WaitForRecoveryWithTime();
  else
    Object().Destroy();
}

void BulletController::Drop(const SceneObject& drop, Vec3 place, Vec3 normal) {
  using enum SkillEnums;
  // What breaks through, and what devices shoot, leaves its ink and no more.
  if (Is({Bullet, Gatling, FlowerTrap, ShakeInk, BrushPenShakeInk, DoubleGun, GatlingGun})) {
    const std::string& impact = ArtUrl(bulletInfo.SkillInfo->SkillEffect3);
    EffectRecoveryManager::ShowAt(
        place, EffectRecoveryManager::GetEffectGameObject(impact, bulletInfo.EffColor.ToColor()), FromTo(Up, normal));
  }
  // Runs for all kinds, with or without the impact effect above.
  QXFightRange::FightWithBulletInfo(bulletInfo, drop, place, normal);
}
