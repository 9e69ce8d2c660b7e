/*
 * Sends a bubble in a straight line to the end point of its message, dripping ink on the way, and
 * bursts it there or at the first thing it touches. The burst leaves a mark when the fighter's
 * active skill is the one that calls bubbles back.
 */
#include "fight/bombs/BubbleGunController.h"

#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "fight/bombs/PaoPaoMarkController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/harm/InkLeakageController.h"
#include "fight/skills/BaseSkill.h"

static const RegisterComponent<BubbleGunController> registered;

void BubbleGunController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  FlyingBubble::InitWithBombInfo(bomb, sound);
  const Vec3 way = bomb.SkillMsg->EndPos - bomb.SkillMsg->StartPos;
  // The time is way over speed, so 12 at a speed of 6 lasts 2 seconds. The floor of 0.1 keeps a
  // speed of 0 from dividing by zero.
  StartFly(Normalise(way) * row.FlySpeed, Vec3(0), glm::length(way) / std::max(row.FlySpeed, 0.1f));
}

bool BubbleGunController::IsCalledBack() const {
  const std::shared_ptr<BaseSkill> special = bombInfo.PCM ? bombInfo.PCM->activeSkill : nullptr;
  return special && static_cast<SkillEnums>(special->Data.SkillEnum) == SkillEnums::PaoPaoHuiXuan;
}

void BubbleGunController::Drip() {
  constexpr double Apart = 0.03;
  // At 60 frames a second this lets every second frame through.
  if (Time::Now() - lastInkLeakageTime <= Apart) return;
  lastInkLeakageTime = Time::Now();
  if (bombInfo.PCM) InkLeakageController::Leave(*bombInfo.PCM, Position(), Position(), 0);
}

void BubbleGunController::TriggleAfterAction() {
  Blast();
  if (IsCalledBack()) PaoPaoMarkController::AddHuixuanSign(bombInfo, Position());
}

void BubbleGunController::Strike(Collider& touched) {
  const Vec3 way = touched.Position() - Position();
  // Stops 0.01 short of the far end. Either ray meeting a wall spares the victim.
  const float length = glm::length(way) - 0.01f;
  const LayerMask walls = SettingUtil::floorRayLayer;
  if (!Physics::Ray(Position(), way, length, walls) && !Physics::Ray(touched.Position(), -way, length, walls))
    FlyingBubble::Strike(touched);
}
