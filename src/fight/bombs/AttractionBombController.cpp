// The vortex bomb: sticks where it lands, and a moment later begins to pull. It hurts nobody and leaves no ink.
#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "fight/bombs/StickingBomb.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"
#include "ui/AudioManager.h"

// Flies like other bombs but replaces the burst's harm with a whirl: Work runs the stages,
// bombState tells OnFixedStep and OnFrame which of them turns what, and Tell reports beginning and
// end.
class AttractionBombController : public StickingBomb {
 public:
  Ref<SceneObject> Whirl;  // shown while it pulls, one unit wide
  FIELDS(Whirl)
  void SetPlaceObjTrans() override { Object().SetLocalScale(0.5f); }
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void OnFixedStep() override;
  void OnFrame() override;

 protected:
  // Floor and water both count as ground for it.
  LayerMask Ground() const override {
    return Layer(SettingUtil::floorObjectLayer) | Layer(SettingUtil::waterObjectLayer);
  }
  Routine Work() override;

 private:
  void WillBegin();
  void Tell(SkillState state) const;
};

static const RegisterComponent<AttractionBombController> registered;

// The base has to run first, since it fills the row and bombInfo that Fly reads. Scale and whirl
// are set anew because an earlier use may have left them changed.
void AttractionBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  Object().SetLocalScale(1);
  Whirl->SetActive(false);
  Fly(bomb.SkillMsg->StartPos, row.AttackDistance);
}

void AttractionBombController::OnFixedStep() {
  BaseBombController::OnFixedStep();
  if (bombState == BombState::飞行) Object().Turn(720 * Time::FixedDelta, Object().RightAxis());
}

void AttractionBombController::OnFrame() {
  if (bombState == BombState::爆炸) Whirl->Turn(-400 * Time::Delta(), Whirl->UpAxis());
}

void AttractionBombController::Tell(SkillState state) const {
  // Only the client on which the thrower runs reports the steps, so the others don't repeat them.
  if (!bombInfo.PCM || !bombInfo.PCM->PlayerInfo->RunsHere()) return;
  const auto step = std::make_shared<SkillMessage>();
  step->SkillID = row.ID;
  step->CSkillState = state;
  // Only the beginning carries a place, the one where the bomb lies now.
  if (state == SkillState::释放) step->EndPos = Position();
  bombInfo.CSkillAct->DoAction(step);
}

void AttractionBombController::WillBegin() {
  const Vec3 place = Position();
  Debuger::Log("WillBegin:({}, {}, {})", place.x, place.y, place.z);
  // The whirl is one unit wide, so twice the radius is its scale: a radius of 3 makes it 6 wide.
  Whirl->SetLocalScale(2 * row.DamageRadius);
  Whirl->SetActive(true);
  constexpr int Whirling = 60106;
  AudioManager::PlayLoopOn(Whirling, *Whirl);
  Tell(SkillState::释放);
}

// Waits, pulls for the row's KeepTime, then shows the burst and goes straight to FlyOver. Bomb
// isn't called, which is why nobody is struck and nothing is painted.
Routine AttractionBombController::Work() {
  constexpr double Opens = 1.5;
  co_await Seconds(Opens);
  // From here on OnFrame turns the whirl.
  bombState = BombState::爆炸;
  WillBegin();
  co_await Seconds(row.KeepTime);
  Tell(SkillState::结束);
  Whirl->SetActive(false);
  ShowBurst();
  FlyOver();
}
