// The landmine: lies in wait, along with what it lies on, and bursts below the first opponent, or when its time is up.
#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/flow/IMode.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/SkillMessage.h"

// Waits in the state 黏墙. The skill, the timer and a touch all end the wait through LandBomb, which
// bursts it from that state alone, so whichever comes first wins and the others do nothing.
class LandminesBombController : public BaseBombController {
 public:
  Vec3 BoundSize{1};
  FIELDS(BoundSize)

  void SetPlaceObjTrans() override;
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void DoSkillActEnd() override { LandBomb(); }
  void OnFrame() override;

 protected:
  void Strike(Collider& touched) override;

 private:
  void LandBomb();
  Routine WaitToBomb();
};

static const RegisterComponent<LandminesBombController> registered;

void LandminesBombController::SetPlaceObjTrans() { Object().SetLocalScale(0.5f); }

void LandminesBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  // One that was thrown lies below the hand.
  const Vec3 floor = LibsVector::GetFloorPos(bomb.SkillMsg->StartPos + Up * 0.1f);
  // A floor of exactly zero counts as none found, and the mine stays at its start point.
  Object().SetPosition(floor == Vec3(0) ? bomb.SkillMsg->StartPos : floor);
  Object().SetLocalEuler({0, 1, 0});
  Tween::Scale(Object(), 1, 0.5f);
  // Has to be set before the wait begins, since OnFrame and LandBomb ignore a mine in another
  // state.
  bombState = BombState::黏墙;
  // Where the mode carries things, the mine becomes its child and moves with it.
  if (bomb.SkillMsg->SkillPargam == 2 && IMode::Instance && IMode::Instance->Carries())
    Object().SetParent(IMode::Instance->Object());
  StandOnGround();
  Run(WaitToBomb());
}

// A flower bites, and holds on.
void LandminesBombController::Strike(Collider& touched) {
  BaseBombController::Strike(touched);
  AddBuffs(touched);
}

Routine LandminesBombController::WaitToBomb() {
  co_await Seconds(row.KeepTime);
  LandBomb();
}

void LandminesBombController::OnFrame() {
  if (bombState != BombState::黏墙) return;
  // The mask comes from the mine's own layer, so changing that layer changes whom it waits for.
  if (Touched(BoundSize, QXFight::WillRayForEffectNoFloor(Object().Layer()))) return LandBomb();
  Object().Turn(720 * Time::Delta(), Object().UpAxis());
}

void LandminesBombController::LandBomb() {
  if (bombState == BombState::黏墙) Bomb();
}
