// The sprinkler: sticks where it lands, turns and sprays ink all around.
#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "fight/bombs/StickingBomb.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/BulletController.h"
#include "fight/skills/BaseSkill.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

// Work starts when it is fixed. StartFire runs only where the owner's fighter is run and sends the
// shots as messages; DoSkillActOn makes ink and spray of them.
class SprinklerController : public StickingBomb {
 public:
  std::vector<Ref<SceneObject>> GunPointTfs;  // nozzles, which take turns
  FIELDS(GunPointTfs)

  void SetPlaceObjTransForDts() override;
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void DoSkillActOn(const SkillMessage& message) override;
  void OnFrame() override;

 protected:
  LayerMask Ground() const override { return SettingUtil::LandMindRayLayer; }
  Routine Work() override;

 private:
  Routine StartFire();
  void DoFire();
  size_t gunPointIdx = 0;  // of the next shot
};

static const RegisterComponent<SprinklerController> registered;

void SprinklerController::SetPlaceObjTransForDts() {
  Object().SetLocalPosition({-0.051f, -0.064f, -0.108f});
  Object().SetLocalEuler({96.53f, 0, 0});
  Object().SetLocalScale(0.5f);
}

void SprinklerController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  Fly(bomb.SkillMsg->StartPos, row.AttackDistance);
}

Routine SprinklerController::Work() {
  // OnFrame turns the sprinkler only from this moment on.
  bombState = BombState::爆炸;
  constexpr int Spray = 60110;
  AudioManager::PlayLoopOn(Spray, Object());
  // Fired from one place only, otherwise each client would send its own shots.
  if (bombInfo.PCM && bombInfo.PCM->PlayerInfo->RunsHere()) Run(StartFire());
  // Outlasts the spraying by half a second.
  co_await Seconds(row.KeepTime + 0.5f);
  FlyOver();
}

Routine SprinklerController::StartFire() {
  // The owner is checked again in each round, as DoFire reaches the skill through bombInfo and he
  // may be gone after a wait.
  for (const double end = Time::Now() + row.KeepTime; bombInfo.PCM && Time::Now() < end;) {
    // Two shots a round, from neighbouring nozzles: with a KeepTime of 5 and a CDTime of 0.5 that
    // makes about ten rounds and twenty shots.
    DoFire();
    DoFire();
    co_await Seconds(row.CDTime);
  }
}

void SprinklerController::DoFire() {
  // Needs at least one nozzle in the list, as the index is wrapped by its size.
  const SceneObject& nozzle = *GunPointTfs[gunPointIdx];
  // Wraps around: three nozzles fire as 0, 1, 2, 0.
  gunPointIdx = (gunPointIdx + 1) % GunPointTfs.size();
  const auto shot = std::make_shared<SkillMessage>();
  shot->SkillID = row.ID;
  shot->CSkillState = SkillState::持续;
  shot->StartPos = nozzle.Position();
  // A single random number shifts all three axes alike, so the end moves along one diagonal by up
  // to 0.5 on each axis.
  shot->EndPos = shot->StartPos + nozzle.ForwardAxis() * row.DamageRadius + Vec3(Random::Range(-0.5f, 0.5f));
  shot->PlayerDirction = nozzle.EulerDegrees();
  bombInfo.CSkillAct->DoAction(shot);
}

void SprinklerController::DoSkillActOn(const SkillMessage& message) {
  const Colour colour = bombInfo.PCM->PlayerInfo->SelfTrueColor();
  BulletInfo bullet = bombInfo;
  // A copy of its own for the drop; bombInfo keeps the message of the throw.
  bullet.SkillMsg = std::make_shared<SkillMessage>(message);
  // Drop and spray are fetched separately, so one still shows when the other can't be had.
  if (const auto drop = EffectRecoveryManager::GetEffectGameObject(row.SkillEffect1, colour))
    drop->Get<BulletController>()->InitWitSprinker(bullet);
  if (const auto spray = EffectRecoveryManager::GetEffectGameObject("Shower_nozzle", colour)) {
    spray->Place(message.StartPos, Euler(message.PlayerDirction));
    spray->SetActive(true);
  }
}

void SprinklerController::OnFrame() {
  // Goes round its own up axis, so on a wall it turns in the plane of the wall; the nozzles turn
  // along and spread the ink.
  if (bombState == BombState::爆炸) Object().Turn(150 * Time::Delta(), Object().UpAxis());
}
