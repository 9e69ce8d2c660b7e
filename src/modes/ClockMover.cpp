#include "modes/ClockMover.h"

#include "core/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"

static const RegisterComponent<ClockMover> registered;

void ClockMover::OnStarted() {
  startPos = Object().LocalPosition();
  startAngles = EulerAngles(Object().LocalRotation());
}

void ClockMover::OnFrame() {
  const Ref<Fight> fight = Fight::Now();
  if (!fight || fight->passed <= 0) return;
  if (targetPos != startPos && Duration > 0) {
    const float legs = fight->passed / Duration, part = legs - std::floor(legs);
    const bool back = !startsOver && static_cast<int>(legs) % 2;
    Object().SetLocalPosition(glm::mix(startPos, targetPos, back ? 1 - part : part));
  }
  if (mSpeed != Vec3(0)) Object().SetLocalRotation(Euler(startAngles + mSpeed * fight->passed));
  if (deadly != Vec3(0) && ScenesManager::IsRunning()) RunOver();
}

void ClockMover::RunOver() const {
  constexpr int Train = -2;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter || !fighter->PlayerInfo->RunsHere() || fighter->PlayerInfo->Hp->IsDie()) continue;
    const Vec3 way = glm::abs(glm::inverse(Object().Rotation()) * (fighter->Position() + Up - Position()));
    if (way.x > deadly.x || way.y > deadly.y || way.z > deadly.z) continue;
    fighter->SetMsgState(MsgLocation::攻击状态, static_cast<int>(SkillState::撞火车));
    fighter->SetSkillIndex();
    fighter->SendDieToSelf(Train, Train);
  }
}
