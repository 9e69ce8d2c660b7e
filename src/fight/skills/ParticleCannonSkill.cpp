// The vortex: a bomb that pulls every opponent around it for a while.
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/HandBombSkill.h"

namespace {

class ParticleCannonSkill : public HandBombSkill {
 public:
  using HandBombSkill::HandBombSkill;
  void UserSkill() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 private:
  Vec3 Aim() const override { return pcm->GetBombAttackPoint(Data.AttackDistance - 1); }
  void CreateBullet(const std::shared_ptr<SkillMessage>& message);
  void Pull(const SkillMessage& message) const;
};

const BaseSkill::Is<ParticleCannonSkill> registered("ParticleCannonSkill");

}  // namespace

void ParticleCannonSkill::UserSkill() {
  if (IsCanDoSkill() && IsEnoughInk(true)) BeginOnGround();
}

// He pays once he stands, and is free as the bomb leaves. It tells when it begins and ceases to pull.
void ParticleCannonSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  const bool begins = message->CSkillState == SkillState::开始;
  const bool runsHere = pcm->PlayerInfo->RunsHere();  // else it has begun, whatever is known of him here
  if (begins && runsHere && (!IsDoSkillCanDo() || !IsEnoughCostInk())) return Cut();
  if (runsHere) {
    if (begins) message->EndPos = Aim();
    pcm->AddSkillMsgToCache(message);
  }
  if (begins)
    CreateBullet(message);
  else
    Pull(*message);
  BaseSkill::DoAction(message);
}

void ParticleCannonSkill::CreateBullet(const std::shared_ptr<SkillMessage>& message) {
  Data.SetProperty(*pcm);
  Swing(&AnimatorController::BlackHoleSkill, [this, message] {
    hold.Close();
    CreateController(message);
  });
}

// Each client moves those whom it runs. If its thrower leaves, the pull still has an end.
void ParticleCannonSkill::Pull(const SkillMessage& message) const {
  const PlayerInfo& own = *pcm->PlayerInfo;
  for (const auto& [id, other] : GameCache::playerDic) {
    if (!other || other->PlayerInfo->Group == own.Group) continue;
    auto& pulls = other->rpcPlayerManager->Attractions;
    if (message.CSkillState == SkillState::结束)
      std::erase_if(pulls, [&own](const AttractionInfo& pull) { return pull.AttackID == own.UserId; });
    else
      pulls.push_back({own.UserId, message.EndPos, Data.DamageRadius, Time::Now() + Data.KeepTime});
  }
}
