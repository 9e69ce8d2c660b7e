/*
 * Ends the oldest grenade before a throw would pass the limit.
 */
#include "fight/skills/GrenadeSkill.h"

#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "ui/EffectRecoveryManager.h"

static const BaseSkill::Is<GrenadeSkill> registered("GrenadeSkill");

void GrenadeSkill::Number(SkillMessage& release) {
  if (pcm->PlayerInfo->IsMain()) release.SkillMsgIdx = CountAction();
}

void GrenadeSkill::CreateController(const std::shared_ptr<SkillMessage>& release) {
  // Bombs that are gone or no longer belong to this skill would otherwise count.
  std::erase_if(BaseBombDic, [this](const Ref<BaseBombController>& bomb) { return !bomb || !bomb->IsOf(*this); });
  // Zero or less means no limit. With 2 allowed and 2 out, the front one goes and the new one
  // makes 2 again.
  if (Data.SkillObjMax > 0 && static_cast<int>(BaseBombDic.size()) >= Data.SkillObjMax) {
    const Ref<BaseBombController> oldest = BaseBombDic.front();
    BaseBombDic.erase(BaseBombDic.begin());
    oldest->DoSkillActEnd();
    oldest->Get<RecoveryTime>()->WaitForRecoveryWithTime();
  }
  ThrowSkill::CreateController(release);
  if (throwCollider) BaseBombDic.push_back(throwCollider);
}
