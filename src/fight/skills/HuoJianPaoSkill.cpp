/*
 * Fills in the steps of a strike: the target goes into the start message, the launcher is hung on
 * the fighter, and its RocketController gets the bullet before the swing. The static way in does
 * without a fighter and builds its own bullet.
 */
#include "fight/skills/HuoJianPaoSkill.h"

#include "data/ArtResource.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/RocketController.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/SkillServers.h"
#include "ui/EffectRecoveryManager.h"

static const BaseSkill::Is<HuoJianPaoSkill> registered("HuoJianPaoSkill");

void HuoJianPaoSkill::Tell(const std::shared_ptr<SkillMessage>& start) {
  if (!pcm->PlayerInfo->RunsHere()) return;
  // Looked up only where the fighter runs, then passed on in the message.
  start->EndPos = SkillServers::GetSkillPos(pcm->PlayerInfo->UserId);
  pcm->AddSkillMsgToCache(start);
}

void HuoJianPaoSkill::Prepare(const BulletInfo& bullet) {
  TakeDevice(pcm->Object(), {0.023f, 0.127f, -0.056f}, {-0.474f, 9.3f, 2.892f});
  device->Get<RocketController>()->InitWithRocketInfo(bullet);
}

void HuoJianPaoSkill::Swing(AnimatorController& body, std::function<void()> fired) const {
  body.Huojiangpao(std::move(fired));
}

// The controller has had its bullet since Prepare, so only the launcher is hidden here.
void HuoJianPaoSkill::Fire() { device->Get<RocketController>()->HideObj(); }

void HuoJianPaoSkill::HuoJiangPaorRandom(const Skill& row, const Vec3& target) {
  constexpr Vec3 OutOfSight{10000};
  const Ref<SceneObject> launcher =
      EffectRecoveryManager::ShowAt(OutOfSight, EffectRecoveryManager::GetEffectObject(ArtUrl(row.SkillEffect1)));
  if (!launcher) return;
  BulletInfo rocket;
  // Points at the caller's row, which has to last as long as the rocket uses it.
  rocket.SkillInfo = &row;
  rocket.EffColor = TeamColours::GetColor(1, 1);
  rocket.SkillMsg = std::make_shared<SkillMessage>();
  rocket.SkillMsg->EndPos = target;
  // Stands in place of a fighter's id.
  rocket.AttackUserID = RocketController::Bombardment;
  launcher->Get<RocketController>()->InitWithRocketInfo(rocket);
}
