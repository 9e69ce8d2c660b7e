// Nothing hurts the fighter for a while.
#include "data/ArtResource.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"
#include "ui/EffectRecoveryManager.h"

namespace {

// A press and a robot's call meet in UserSkill, which checks and then starts; DoAction also serves
// messages, and repeats none of these checks.
class WuDiSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void UserSkillStart() override {
    const Ref<PlayerBuffController>& buffs = pcm->playerBuffController;
    // Only the press asks for this limit; the call with a target goes straight to UserSkill.
    if (buffs && buffs->limitChangeMode == LimitChangeMode::LimitChangeCuttleFish) return;
    UserSkill();
  }
  void UserSkillStart(Vec3) override { UserSkill(); }
  void UserSkill() override {
    const PlayerInfo& info = *pcm->PlayerInfo;
    // The ink comes last, so a fighter who is dead or barred isn't asked for it.
    if (!info.IsCloudNotDoAct() && !info.Hp->IsDie() && IsEnoughCostInk()) DoAction(Message(SkillState::开始));
  }
  void DoAction(const std::shared_ptr<SkillMessage>& message) override {
    if (pcm->PlayerInfo->IsMain()) pcm->AddSkillMsgToCache(message);
    ActiveInvincible();
    ShowBanner();
    BaseSkill::DoAction(message);
  }

 private:
  Running protection;
  void ActiveInvincible() {
    const Ref<SceneObject> shield = EffectRecoveryManager::GetEffectObject(ArtUrl(Data.SkillEffect2));
    pcm->TempData.HudunEffect = shield;
    constexpr float FishLies = 0.75f;  // lower
    EffectRecoveryManager::ShowOn(pcm->Object(), shield,
                                  {0, pcm->PlayerInfo->Form() == SelfMode::墨鱼 ? -FishLies : 0, 0});
    const float seconds = pcm->PlayerInfo->SetInvicibleAndGetTime();
    // Say it lasts 5 seconds and is used again after 3: the first timer would end the protection
    // at 5 instead of 8.
    protection.Stop();  // a second one lasts as long again
    protection = After(*pcm, seconds, [fighter = pcm] { fighter->PlayerInfo->SetInvicibleDisAppear(); });
    // Holds its own shield and isn't stopped with the protection, so an earlier shield still goes
    // back at its own time.
    After(*pcm, seconds, [shield] {
      if (const auto life = shield ? shield->Get<RecoveryTime>() : nullptr) life->WaitForRecoveryWithTime();
    });
  }
};

const BaseSkill::Is<WuDiSkill> registered("WuDiSkill");

}  // namespace
