// The sticky bomb: spins through the air, sticks to what it touches, and bursts two seconds later; on a fighter at
// once.
#include "engine/base/clock.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/skills/SkillMessage.h"

class MucusBombController : public BaseBombController {
 public:
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void OnFixedStep() override;

 protected:
  void OnCollision(const Contact& contact) override;

 private:
  Routine Stick(Vec3 normal, Ref<SceneObject> touched);
};

static const RegisterComponent<MucusBombController> registered;

void MucusBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  Fly(bomb.SkillMsg->StartPos, row.AttackDistance);
}

void MucusBombController::OnFixedStep() {
  BaseBombController::OnFixedStep();
  // Scaling by the fixed step keeps the spin at 720 a second whatever the step length; once the
  // bomb has stuck or burst, the state stops it.
  if (bombState == BombState::飞行) Object().Turn(720 * Time::FixedDelta, Object().RightAxis());
}

// Both ways end in a burst, but only the fuse way goes through Stick.
void MucusBombController::OnCollision(const Contact& contact) {
  if (IsBombImmediately(contact)) {
    // The body is switched off and the state changed before the burst, so the bomb neither flies
    // on nor spins in later steps.
    cloneRigidbody()->SetEnabled(false);
    bombState = BombState::爆炸;
    Run(WillBomb(0));
  } else {
    // Stick gets its own copy of the normal and a reference to the object, because it goes on
    // after this contact has been handled.
    Run(Stick(contact.normal, contact.Object()));
  }
}

Routine MucusBombController::Stick(Vec3 normal, Ref<SceneObject> touched) {
  co_await MucusOnWall(normal, touched);
  // The 1.5 seconds begin only when MucusOnWall is done, so the time it takes adds to the fuse.
  co_await Seconds(1.5);
  Bomb();
}
