// The ink spring: stands where it was dropped, and ink runs out below it again and again, each time farther.
#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "fight/bombs/StickingBomb.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/BaseSkill.h"

// Work keeps the spring's time, StartFire sends the pulses through the skill, and DoSkillActOn
// carries each one out. The state 爆炸 lasts as long as it works, and 等待回收 means that it is over.
class InkSpreadController : public StickingBomb {
 public:
  Ref<SceneObject> EffObj;  // shown from the first pulse on
  FIELDS(EffObj)
  void SetPlaceObjTrans() override;
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void DoSkillActOn(const SkillMessage& message) override;
  void DoSkillActEnd() override;
  void OnFrame() override;

 protected:
  LayerMask Ground() const override { return Layer(SettingUtil::floorObjectLayer) | Layer(SettingUtil::taiziLayer); }
  Routine Work() override;

 private:
  Routine StartFire();
  void DoHurt(float reach);
  Routine Spread(float reach);
};

static const RegisterComponent<InkSpreadController> registered;

void InkSpreadController::SetPlaceObjTrans() { Object().SetLocalScale(0.33f); }

void InkSpreadController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  EffObj->SetActive(false);
  Object().SetRotation(Quat(1, 0, 0, 0));
  Tween::Scale(Object(), 1, 0.5f);
  Drop(bomb.SkillMsg->StartPos + Up * 0.3f);  // from the ground itself it would sink into slopes, and paint nothing
}

void InkSpreadController::OnFrame() {
  if (bombState == BombState::爆炸) Object().Turn(180 * Time::Delta(), Object().UpAxis());
}

Routine InkSpreadController::Work() {
  bombState = BombState::爆炸;
  // Just the copy where the thrower runs gives the beat; otherwise each copy would send pulses of
  // its own.
  if (bombInfo.PCM && bombInfo.PCM->PlayerInfo->RunsHere()) Run(StartFire());
  co_await Seconds(row.KeepTime + 0.5f);
  DoSkillActEnd();
}

// The skill tells everybody of each pulse.
Routine InkSpreadController::StartFire() {
  // Half an interval of slack lets the last pulse through although waits end a little late. With a
  // KeepTime of 6, a CDTime of 2 and a DamageRadius of 2, pulses go out at about 0, 2, 4 and 6
  // seconds, reaching 2, 4, 6 and 8.
  const double end = Time::Now() + row.KeepTime + row.CDTime / 2;
  for (float reach = row.DamageRadius; Time::Now() < end; reach += row.DamageRadius) {
    const auto pulse = std::make_shared<SkillMessage>();
    pulse->SkillID = row.ID;
    pulse->CSkillState = SkillState::持续;
    pulse->SkillPargam = reach;
    // Tells which spring is meant, by the message that made it.
    pulse->SkillMsgIdx = BaseBombID;
    bombInfo.CSkillAct->DoAction(pulse);
    co_await Seconds(row.CDTime);
  }
}

void InkSpreadController::DoSkillActOn(const SkillMessage& message) {
  // A pulse may still come in after the end; it mustn't light up a spring that is on its way to
  // the pool.
  if (bombState == BombState::等待回收 || !bombInfo.PCM) return;
  EffObj->SetActive(false);  // it begins anew
  EffObj->SetActive(true);
  DoHurt(message.SkillPargam);
  Run(Spread(message.SkillPargam));
}

void InkSpreadController::DoHurt(float reach) {
  // With a reach of 6, a CAttackValue of 50 and a DamageReduce of 5, somebody 3.7 away takes 50 -
  // 3 * 5 = 35. From 6 on it is 0.
  HurtAll(*bombInfo.PCM, row.ID, bombInfo.SkillMsgIdx, [&](Vec3 victim) {
    const float distance = glm::distance(victim, Position());
    return distance < reach ? row.CAttackValue - std::trunc(distance) * row.DamageReduce : 0;
  });
}

// Small rings one by one, and then all of it.
Routine InkSpreadController::Spread(float reach) {
  constexpr float Small = 3;
  // From a radius of 1 to a reach of 6 the rings are 1, 2 and 6, one a frame: 2 + 1 is no longer
  // below Small, so the next is the whole reach. After that, ring + 1 exceeds the reach and ends
  // the loop.
  for (float ring = row.DamageRadius; ring <= reach; ring = ring + 1 < Small ? ring + 1 : std::max(ring + 1, reach)) {
    row.InkSpreadDistance = ring;
    if (bombInfo.PCM) QXFightRange::InkSpreadPaintWithRay(bombInfo, Object(), *bombInfo.PCM->PlayerInfo);
    co_await NextFrame();
  }
}

// Both the skill and the end of Work come here. The state lets the first one through, so it goes
// back to the pool once.
void InkSpreadController::DoSkillActEnd() {
  if (bombState == BombState::等待回收) return;
  bombState = BombState::等待回收;
  EffObj->SetActive(false);
  FlyOver();
}
