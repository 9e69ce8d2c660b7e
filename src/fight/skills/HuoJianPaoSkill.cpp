#include "fight/skills/HuoJianPaoSkill.h"

#include "core/GameCache.h"
#include "data/ArtResource.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/RocketController.h"
#include "fight/model/AnimatorController.h"
#include "modes/MonstersManager.h"
#include "ui/EffectRecoveryManager.h"

static const BaseSkill::Is<HuoJianPaoSkill> registered("HuoJianPaoSkill");

void HuoJianPaoSkill::Tell(const std::shared_ptr<SkillMessage>& start) {
  if (!pcm->PlayerInfo->RunsHere()) return;
  start->EndPos = GetSkillPos();
  pcm->AddSkillMsgToCache(start);
}

// The nearest living opponent; without one, the middle of the map.
Vec3 HuoJianPaoSkill::GetSkillPos() const {
  const Vec3 from = pcm->Position();
  std::optional<Vec3> nearest;
  const auto consider = [&](Vec3 place) {
    if (!nearest || glm::distance(from, place) < glm::distance(from, *nearest)) nearest = place;
  };
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->PlayerInfo->Group != pcm->PlayerInfo->Group && !fighter->PlayerInfo->Hp->IsDie())
      consider(fighter->Position());
  for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets()) consider(monster->Position());
  return nearest.value_or(Vec3(0));
}

void HuoJianPaoSkill::Prepare(const BulletInfo& bullet) {
  TakeDevice(pcm->Object(), {0.023f, 0.127f, -0.056f}, {-0.474f, 9.3f, 2.892f});
  device->Get<RocketController>()->InitWithRocketInfo(bullet);
}

void HuoJianPaoSkill::Swing(AnimatorController& body, std::function<void()> fired) const {
  body.Huojiangpao(std::move(fired));
}

void HuoJianPaoSkill::Fire() { device->Get<RocketController>()->HideObj(); }

void HuoJianPaoSkill::HuoJiangPaorRandom(const Skill& row, const Vec3& target) {
  constexpr Vec3 OutOfSight{10000};
  const Ref<SceneObject> launcher =
      EffectRecoveryManager::ShowAt(OutOfSight, EffectRecoveryManager::GetEffectGameObject(ArtUrl(row.SkillEffect1)));
  if (!launcher) return;
  BulletInfo rocket;
  rocket.SkillInfo = &row;
  rocket.EffColor = TeamColours::GetColor(1, 1);
  rocket.SkillMsg = std::make_shared<SkillMessage>();
  rocket.SkillMsg->EndPos = target;
  rocket.AttackUserID = RocketController::Bombardment;
  launcher->Get<RocketController>()->InitWithRocketInfo(rocket);
}
