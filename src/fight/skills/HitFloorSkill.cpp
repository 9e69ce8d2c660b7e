// The slam: the fighter jumps and comes down so hard that ink runs out in a ring and hurts every opponent near him.
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "engine/physics/physics.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/BaseHarmController.h"
#include "fight/model/AnimatorController.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/SimpleSkills.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

namespace {

// Two things run side by side: DoAction locks the fighter and ends the skill after the fall, while
// Slam shows the ring, waits as long, and then hurts and paints. Slam works from the place in the
// message, not from where the fighter is by then.
class HitFloorSkill : public StandingSkill {
 public:
  using StandingSkill::StandingSkill;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 private:
  // Once he is a person again.
  bool MayBegin() const override {
    return StandingSkill::MayBegin() && pcm->rpcPlayerManager->SelfCurrentState() == CurrentState::Person;
  }
  static constexpr double Falls = 0.7;  // seconds until he hits the floor
  Routine Slam(Vec3 place);
  void Impact(Vec3 place);
};

const BaseSkill::Is<HitFloorSkill> registered("HitFloorSkill");

void HitFloorSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  if (message->CSkillState != SkillState::开始) return;
  if (pcm->PlayerInfo->RunsHere()) {
    // Set where he runs and used for the ring, the harm and the paint, so these stay together
    // however he moves.
    message->StartPos = pcm->Position();
    pcm->AddSkillMsgToCache(message);
  }
  pcm->PlayerInfo->locks.Add(hold);
  Data.SetProperty(*pcm);
  pcm->AnimatorController->InterruptGatlingGun();
  pcm->AnimatorController->HitFloorSkill({});
  After(hold, Falls, [this] { DoSkillEnd(); });
  // In `bound`, not `hold`: the paint still spreads after the 0.7 seconds at which DoSkillEnd is
  // called.
  StartRoutine(bound, Slam(message->StartPos));
  ShowBanner();
  BaseSkill::DoAction(message);
}

// It comes down even when he is beaten on the way.
Routine HitFloorSkill::Slam(Vec3 place) {
  using Effects = EffectRecoveryManager;
  const Colour colour = pcm->PlayerInfo->SelfTrueColor();
  // Starts one above the place, so that a floor level with his feet is still below it. Without a
  // hit the ring lies flat.
  const Hit ground = Physics::Ray(place + Up, -Up, 10, SettingUtil::floorRayLayer);
  const Ref<SceneObject> ring = Effects::ShowAt(place, Effects::GetEffectGameObject(Data.SkillEffect2, colour),
                                                ground ? FromTo(Up, ground.normal) : Quat(1, 0, 0, 0));
  co_await Seconds(Falls);
  Effects::ShowAt(place, Effects::GetEffectGameObject(Data.SkillEffect3, colour));
  Impact(place);
  // A copy, because the loop below changes its spread and the skill's own row has to stay as it
  // is.
  Skill row = Data;
  BulletInfo ink = BulletInfo::GetBulletInfo(*pcm, Message(SkillState::开始), row, nullptr);
  // One step a frame makes the ink run outwards: a DamageRadius of 4 paints at 1, 2 and 3. A
  // radius of 1 or less paints nothing.
  for (row.InkSpreadDistance = 1; row.InkSpreadDistance < row.DamageRadius; ++row.InkSpreadDistance) {
    QXFightRange::HitFloorPaintWithRay(ink, ring ? *ring : pcm->Object(), *pcm->PlayerInfo);
    co_await NextFrame();
  }
}

void HitFloorSkill::Impact(Vec3 place) {
  BaseHarmController::HurtAll(*pcm, Data.ID, 0, [&](Vec3 victim) {
    const float distance = glm::distance(victim, place);
    // Harm falls by whole units of distance: with 100 to start and 10 less for each, a victim 2.7
    // away takes 80. At the radius itself it is already 0.
    return distance < Data.DamageRadius ? Data.CAttackValue - std::trunc(distance) * Data.DamageReduce : 0;
  });
  if (LiveForEver::CameraFlow && LiveForEver::CameraFlow->ShakeOfBurst(place)) Debuger::Log(" 手雷爆炸》》》》》》");
}

}  // namespace
