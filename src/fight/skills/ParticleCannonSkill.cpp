// The vortex: a bomb that pulls every opponent around it for a while.
#include "core/GameCache.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/skills/HandBombSkill.h"

namespace {

class ParticleCannonSkill : public HandBombSkill {
 public:
  using HandBombSkill::HandBombSkill;
  void UserSkill() override {
    if (IsCanDoSkill() && IsEnoughInk(true)) BeginOnGround();
  }
  // He pays once he stands. The bomb tells when it begins to pull; each client moves those whom it runs.
  void DoAction(const std::shared_ptr<SkillMessage>& message) override {
    if (message->CSkillState == SkillState::开始 && !IsEnoughCostInk()) return Cut();
    if (message->CSkillState != SkillState::释放) return HandBombSkill::DoAction(message);
    const PlayerInfo& own = *pcm->PlayerInfo;
    if (own.RunsHere()) pcm->AddSkillMsgToCache(message);
    for (const auto& [id, other] : GameCache::playerDic)
      if (other && other->PlayerInfo->Group != own.Group)
        other->rpcPlayerManager->Attractions.push_back(
            {own.UserId, message->EndPos, Data.DamageRadius, Time::Now() + Data.KeepTime});
  }

 protected:
  Vec3 Aim() const override { return pcm->GetBombAttackPoint(Data.AttackDistance - 1); }
};

const BaseSkill::Is<ParticleCannonSkill> registered("ParticleCannonSkill");

}  // namespace
