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
  void UserSkill() override {
    if (IsCanDoSkill() && IsEnoughInk(true)) BeginOnGround();
  }
  // He pays once he stands, and is free as the bomb leaves. It tells when it begins and ceases to pull.
  void DoAction(const std::shared_ptr<SkillMessage>& message) override {
    const bool begins = message->CSkillState == SkillState::开始;
    if (begins && !IsEnoughCostInk()) return Cut();
    if (pcm->PlayerInfo->RunsHere()) {
      if (begins) message->EndPos = Aim();
      pcm->AddSkillMsgToCache(message);
    }
    if (begins)
      Launch(message);
    else
      Pull(*message);
    BaseSkill::DoAction(message);
  }

 private:
  Vec3 Aim() const override { return pcm->GetBombAttackPoint(Data.AttackDistance - 1); }
  void Launch(const std::shared_ptr<SkillMessage>& message) {
    Data.SetProperty(*pcm);
    Swing(&AnimatorController::BlackHoleSkill, [this, message] {
      hold.Close();
      CreateController(message);
    });
  }
  // Each client moves those whom it runs. If its thrower leaves, the pull still has an end.
  void Pull(const SkillMessage& message) const {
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
};

const BaseSkill::Is<ParticleCannonSkill> registered("ParticleCannonSkill");

}  // namespace
