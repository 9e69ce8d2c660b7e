#include "fight/bombs/BubbleGunController.h"

#include "core/SettingUtil.h"
#include "fight/bombs/PaoPaoMarkController.h"
#include "fight/harm/InkLeakageController.h"
#include "fight/skills/SkillMessage.h"

static const RegisterComponent<BubbleGunController> registered;

void BubbleGunController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  FlyingBubble::InitWithBombInfo(bomb, sound);
  const Vec3 way = bomb.SkillMsg->EndPos - bomb.SkillMsg->StartPos;
  StartFly(Normalise(way) * row.FlySpeed, Vec3(0), glm::length(way) / std::max(row.FlySpeed, 0.1f));
}

void BubbleGunController::AddHuixuanSign() const { PaoPaoMarkController::Leave(bombInfo, Position()); }

void BubbleGunController::Drip() {
  if (bombInfo.PCM) InkLeakageController::Leave(*bombInfo.PCM, Position(), Position(), 0);
}

void BubbleGunController::TriggleAfterAction() {
  Blast();
  if (const auto action = std::exchange(FlyOverAction, nullptr)) action();
}

void BubbleGunController::Strike(Collider& touched) {
  const Vec3 way = touched.Position() - Position();
  const float length = glm::length(way) - 0.01f;
  const LayerMask walls = SettingUtil::floorRayLayer;
  if (!Physics::Ray(Position(), way, length, walls) && !Physics::Ray(touched.Position(), -way, length, walls))
    FlyingBubble::Strike(touched);
}
