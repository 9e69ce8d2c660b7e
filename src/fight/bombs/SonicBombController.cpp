// The sonic bomb: its nose follows its path, two trails follow it, and its blast puts the skill's buffs on whom it
// reaches.
#include "core/SettingUtil.h"
#include "fight/bombs/LiquidBombController.h"

class SonicBombController : public ThrowCollider {
 public:
  Ref<SceneObject> TrailEff, TrailEff2;
  FIELDS(TrailEff, TrailEff2)

  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void OnFixedStep() override;

 protected:
  void TriggleAfterAction() override { Blast(); }
  void Strike(Collider& touched) override;
  float HarmAt(float distance) const override;

 private:
  void ShowTrailEff(bool shown);
};

static const RegisterComponent<SonicBombController> registered;

void SonicBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  // Off while the bomb is put at its start, so that the trails don't show the jump from where it
  // was before; they come on 0.1 seconds into the throw.
  ShowTrailEff(false);
  ThrowCollider::InitWithBombInfo(bomb, sound);
  After(0.1, [this] { ShowTrailEff(true); });
}

void SonicBombController::ShowTrailEff(bool shown) {
  for (const Ref<SceneObject>& trail : {TrailEff, TrailEff2})
    if (trail) trail->SetActive(shown);
}

void SonicBombController::OnFixedStep() {
  constexpr float FastestFall = -22;
  // After the landing the nose keeps its last direction.
  if (bombState != BombState::飞行) return;
  const Vec3 velocity = cloneRigidbody()->Velocity();
  // Once it falls at 22 or more, the inherited step is left out: at -21 it still runs, at -25 it
  // doesn't. The nose is turned in both cases.
  if (velocity.y > FastestFall) ThrowCollider::OnFixedStep();
  // The point lies ahead on the path; half the speed changes its distance, not the direction.
  Object().LookAt(Position() + velocity * 0.5f);
}

void SonicBombController::Strike(Collider& touched) {
  ThrowCollider::Strike(touched);
  // Buffs come on top of the inherited strike, for the same collider.
  AddBuffs(touched);
}

float SonicBombController::HarmAt(float distance) const {
  // Cuts to whole units before the reduction, so 3.9 costs as much as 3.
  return row.CAttackValue - std::trunc(distance) * row.DamageReduce;
}
