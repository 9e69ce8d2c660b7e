/*
 * Runs a charged shot through its stages. InitWithWeaponInfo clears what an earlier use left,
 * places and aims the object, and casts the ray for the direct hit. OnFrame then lengthens the jet
 * until its time is up, and BeginDown releases the drops along it. Landed drops and a timer both
 * lead to Over, which paints once and then starts the recovery. The drops call back into the shot,
 * and its timers live in `flight`, which the next use closes.
 */
#include "fight/harm/BuildupController.h"

#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/BaseSkill.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<BuildupController> shot;
static const RegisterComponent<BuildupLittleCollider> drop;

// The drops

void BuildupLittleCollider::AddColliderEvent(const BulletInfo& bullet, float charge, std::function<void()> landed) {
  bInfo = bullet;
  pre = charge;
  colliderAction = std::move(landed);
  speed = {0, -5, 0};
  falling = true;
  const Skill& skill = *bullet.SkillInfo;
  QXFight::SetEffectObjectLayer(Object(), bullet.AttackUserID);
  littleBoxPhysical.IsBox = true;
  // The box grows with the ratio of the two widths: AttackWidth 3 and DyeingWidth 2 make it 1.5
  // times as large. A DyeingWidth of 0 would divide by zero, so the size then stays as it is.
  littleBoxPhysical.boundSize = boundSize * (skill.DyeingWidth > 0 ? skill.AttackWidth / skill.DyeingWidth : 1);
  littleBoxPhysical.OnInitWithColliderAndLayer(Object().Layer(), Object().Scale());
}

void BuildupLittleCollider::OnFrame() {
  constexpr float Gravity = 10;
  if (!falling) return;
  const Vec3 step = speed * Time::Delta();
  Object().SetPosition(Position() + step);
  speed.y -= Gravity * Time::Delta();
  const Hit hit = littleBoxPhysical.isCollisionAfter(step, Position(), Object().Rotation());
  if (!hit || (GameCache::RoomInfo->IsDaLuanDouMode() && CheckHurtSelf(*hit.collider, bInfo.PCM))) return;
  // Cleared before the hit and the callback, so that one fall reports a single landing.
  falling = false;
  // The charge scales the damage: a CAttackValue of 40 at a charge of 0.5 does 20.
  HitOther(*hit.collider, bInfo, bInfo.SkillInfo->CAttackValue * pre, hit.point);
  Object().SetActive(false);
  colliderAction();
}

// The shot

void BuildupController::InitWithWeaponInfo(const BulletInfo& bullet) {
  // Timers from an earlier use would otherwise paint or recover the new shot midway.
  flight.Close();
  bulletInfo = bullet;
  const SkillMessage& message = *bullet.SkillMsg;
  const float reach = bullet.SkillInfo->AttackDistance;
  // An EndPos of zero means no aim: the shot keeps the object's present rotation and takes the
  // full AttackDistance as its length.
  const bool aimed = message.EndPos != Vec3(0);
  length = aimed ? glm::distance(message.StartPos, message.EndPos) : reach;
  Object().SetParent(nullptr);
  Object().SetPosition(message.StartPos);
  if (aimed) Object().LookAt(message.EndPos);
  Object().SetLocalScale(1);
  Object().SetActive(true);
  // A shorter jet takes less time, so its tip moves at the same pace: a length of 10 with a reach
  // of 20 takes half of XuliScaleTime. Without a reach the time is 0 and the jet has its full
  // length on the next frame.
  totalThisTimeFlyTime = reach > 0 ? SettingUtil::XuliScaleTime * length / reach : 0;
  thisTimeFlyTime = 0;
  downCount = 0;
  isUpRun = false;
  buildupState = BuildupState::持续并发射;
  // Switching a drop off also ends its fall, through OnDisabled.
  for (const Ref<BuildupLittleCollider>& piece : objectsInEffect)
    if (piece) piece->Object().SetActive(false);
  // The thinning begun by BeginDown could still be running and would shrink the new jet.
  Tween::KillAll(*selfInstancebject);
  selfInstancebject->SetActive(true);
  Stretch(0);
  // Has to follow the placing and turning above, as the ray starts at this object and runs along
  // its forward axis.
  HitAtOnce();
}

void BuildupController::HitAtOnce() {
  constexpr float IntoTheTarget = 1;  // the aim ends at its skin
  const LayerMask victims = bulletInfo.PCM ? QXFight::willRayHarmLayer(*bulletInfo.PCM->PlayerInfo)
                            : QXFight::IsFriendlyMonster(bulletInfo.AttackUserID) ? SettingUtil::enemyHarmRayLayer
                                                                                  : SettingUtil::friendHarmRayLayer;
  // Floor and taizi layers are in the mask so that the ray can end on them instead of on a victim
  // behind.
  const Hit hit = Physics::Ray(Position(), Object().ForwardAxis(), length + IntoTheTarget,
                               victims | SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
  if (!hit) return;
  BulletInfo direct = bulletInfo;
  // The direct hit takes its skill data and damage from CSkillAct if there is one; the drops keep
  // those of bulletInfo.
  if (bulletInfo.CSkillAct) direct.SkillInfo = &bulletInfo.CSkillAct->Data2;
  HitOther(*hit.collider, direct, direct.SkillInfo->AttackValue * bulletInfo.SkillMsg->SkillPargam, hit.point);
}

void BuildupController::Stretch(float share) {
  // Keeps the scale between 0.01 and the full length, so it never reaches zero. With a length of
  // 8, a share of 0.25 gives 2.
  selfInstancebject->SetLocalScale({1, 1, std::max(0.01f, length * std::min(share, 1.0f))});
}

void BuildupController::OnFrame() {
  if (buildupState != BuildupState::持续并发射) return;
  thisTimeFlyTime += Time::Delta();
  Stretch(totalThisTimeFlyTime > 0 ? thisTimeFlyTime / totalThisTimeFlyTime : 1);
  if (thisTimeFlyTime > totalThisTimeFlyTime) BeginDown();
}

void BuildupController::BeginDown() {
  constexpr float Thins = 0.25f;
  constexpr double Latest = 1.2;  // seconds until it paints, whatever has landed
  constexpr size_t Enough = 2;    // drops on the ground
  // Set first, as it stops OnFrame from stretching the jet against the tween or beginning the fall
  // again.
  buildupState = BuildupState::开始落地;
  Tween::Scale(selfInstancebject, {0, 0, length}, Thins);
  const float pieces = static_cast<float>(objectsInEffect.size());
  for (size_t i = 0; i < objectsInEffect.size(); ++i) {
    BuildupLittleCollider& piece = *objectsInEffect[i];
    // Puts each drop in the middle of its equal part of the jet: four drops on a length of 8 start
    // at 1, 3, 5 and 7.
    piece.Object().SetLocalPosition({0, 0, length * (static_cast<float>(i) + 0.5f) / pieces});
    piece.Object().SetActive(true);
    piece.AddColliderEvent(bulletInfo, bulletInfo.SkillMsg->SkillPargam, [this] {
      if (++downCount >= Enough) Over();
    });
  }
  ::After(flight, Latest, [this] { Over(); });
}

void BuildupController::Over() {
  // The second landing, later landings and the timer can all get here; only the first call goes
  // on.
  if (std::exchange(isUpRun, true)) return;
  // Without a painter nothing is painted, but the recovery below still follows.
  const Vec3 ahead = Object().ForwardAxis();
  if (const std::optional<Painter> painter = QXFightRange::PainterOf(bulletInfo))
    QXFightRange::BuildupPaintWithRay(bulletInfo, *painter, Object().RightAxis(), ahead, Position() + ahead * length);
  ::After(flight, 1, [this] { Get<RecoveryTime>()->WaitForRecoveryWithTime(); });
}
