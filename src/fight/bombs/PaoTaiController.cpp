// The turret: looks for the nearest opponent, charges, and fires at him for a while.
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/tween.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/BulletController.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/skills/BaseSkill.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

// Choosing and showing are kept apart. Watch runs only where the owner's fighter is run, and tells
// of sightings and shots through DoAction; DoSkillActOn turns such messages into effects and
// shots, and DoSkillActEnd takes the turret away. OnFrame turns it towards targetPos, which both
// sides feed.
class PaoTaiController : public BaseBombController {
 public:
  Ref<SceneObject> ShootPoint;
  FIELDS(ShootPoint)

  void SetPlaceObjTrans() override;
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void DoSkillActOn(const SkillMessage& message) override;
  void DoSkillActEnd() override;
  void OnFrame() override;

 private:
  Routine FireOver();
  // Searches, charges and fires in turns, without an end of its own.
  Routine Watch();
  using Prey = std::function<std::optional<Vec3>()>;  // where it stands; nothing once it has fallen
  Prey GetTarget() const;
  void DoFire(Vec3 target);
  std::shared_ptr<SkillMessage> Message(SkillState state) const;
  Prey Target;        // where it is chosen
  Vec3 targetPos{0};  // everywhere; 0: none yet
};

static const RegisterComponent<PaoTaiController> registered;

void PaoTaiController::SetPlaceObjTrans() { Object().SetLocalScale(0.4f); }

void PaoTaiController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  row.AttackDistance = row.DamageRadius;  // its shots reach as far as it sees
  // Target and targetPos are cleared so that the turret doesn't turn to somebody from an earlier
  // use.
  Target = nullptr;
  targetPos = Vec3(0);
  Object().Place(bomb.SkillMsg->StartPos, bomb.PCM->Object().Rotation());
  Tween::Scale(Object(), 1, 0.5f);
  StandOnGround();
  // Here 爆炸 means at work: OnFrame turns the turret and DoSkillActEnd accepts an end only in this
  // state.
  bombState = BombState::爆炸;
  Run(FireOver());
  // A second Watch elsewhere would choose its own target and fire its own shots.
  if (bomb.PCM->PlayerInfo->RunsHere()) Run(Watch());
}

std::shared_ptr<SkillMessage> PaoTaiController::Message(SkillState state) const {
  const auto message = std::make_shared<SkillMessage>();
  message->SkillID = row.ID;
  message->CSkillState = state;
  // Names this turret, as the skill's ID alone wouldn't tell two of them apart.
  message->SkillMsgIdx = BaseBombID;
  return message;
}

Routine PaoTaiController::FireOver() {
  // Half a second longer than KeepTime; the end then goes through the skill instead of calling
  // DoSkillActEnd directly.
  co_await Seconds(row.KeepTime + 0.5f);
  bombInfo.CSkillAct->DoAction(Message(SkillState::结束));
}

Routine PaoTaiController::Watch() {
  for (double searched = Time::Now();;) {
    // Searches begin at least a second apart. The wait counts from the last search, so after one
    // at 10.0 and fire until 13.5 the rest is -2.5 and there is nothing left to wait for.
    co_await Seconds(searched + 1 - Time::Now());
    searched = Time::Now();
    Target = GetTarget();
    if (!Target) continue;
    const auto seen = Message(SkillState::持续);
    // Can be read without a check, since GetTarget has just found this one standing. StartPos
    // isn't filled in, which is how DoSkillActOn tells a sighting from a shot.
    seen->PlayerDirction = *Target();
    bombInfo.CSkillAct->DoAction(seen);
    co_await Seconds(row.QianyaoTime);
    // A shot each 0.2 seconds for CDTime: 2 seconds give about ten. The target's place is asked
    // for anew before each one, and its fall ends the round early.
    for (const double end = Time::Now() + row.CDTime; Time::Now() < end; co_await Seconds(0.2)) {
      const std::optional<Vec3> place = Target();
      if (!place) break;
      DoFire(*place);
    }
    // OnFrame stops following, but targetPos stays, so the turret keeps facing where it last
    // aimed.
    Target = nullptr;
  }
}

// The nearest opponent, or the nearest monster.
PaoTaiController::Prey PaoTaiController::GetTarget() const {
  Prey nearest;
  // Starts as the limit of sight and shrinks to the nearest distance found.
  float best = row.DamageRadius;
  const auto consider = [&](const Prey& prey) {
    const std::optional<Vec3> place = prey();
    if (!place) return;
    const float distance = glm::distance(*place, Position());
    // Somebody exactly at the edge still counts while nothing has been found; after that a tie
    // goes to the one found first.
    if (distance > best || (nearest && distance == best)) return;
    nearest = prey;
    best = distance;
  };
  // Fighters come first: a monster is considered only if no opponent is in reach, even if it is
  // nearer.
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->PlayerInfo->Group != bombInfo.PCM->PlayerInfo->Group)
      consider([fighter]() -> std::optional<Vec3> {
        // Asked again at each call, because the fighter may be gone or dead long after he was
        // chosen.
        if (!fighter || fighter->PlayerInfo->Hp->IsDie()) return {};
        return fighter->Position();
      });
  if (nearest) return nearest;
  for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets())
    consider([monster]() -> std::optional<Vec3> {
      if (!monster || MonstersManager::IsGone(monster->Object())) return {};
      return monster->Position();
    });
  return nearest;
}

void PaoTaiController::DoFire(Vec3 target) {
  const auto shot = Message(SkillState::持续);
  const Vec3 muzzle = ShootPoint->Position();
  shot->StartPos = muzzle;
  // The shot always goes the full DamageRadius: with 10 and a target 4 away it ends 10 from the
  // muzzle, past him. The aim is 0.3 above his position, and the random part shifts only the
  // height of the end.
  shot->EndPos = muzzle + Normalise(target + Up * 0.3f - muzzle) * row.DamageRadius + Up * Random::Range(-0.1f, 0.25f);
  shot->PlayerDirction = ShootPoint->EulerDegrees();
  bombInfo.CSkillAct->DoAction(shot);
}

// Without a start it only tells whom the turret has seen.
void PaoTaiController::DoSkillActOn(const SkillMessage& message) {
  constexpr int Charged = 100031, Shot = 60122;
  using Effects = EffectRecoveryManager;
  const Colour colour = bombInfo.PCM->PlayerInfo->SelfTrueColor();
  if (message.StartPos == Vec3(0)) {
    targetPos = message.PlayerDirction;
    After(row.QianyaoTime, [this, colour] {
      // The turret may have been taken away while it charged; then the effect would show on one no
      // longer at work.
      if (bombState == BombState::爆炸) Effects::ShowOn(ShootPoint, Effects::GetEffectGameObject(Charged, colour));
    });
    return;
  }
  // Where Watch doesn't run, the shots themselves keep the turret turned to its target.
  targetPos = message.EndPos;
  const Ref<SceneObject> shot = Effects::GetEffectGameObject(row.SkillEffect1, colour);
  if (!shot) return;
  BulletInfo bullet = bombInfo;
  // The shot gets its own message in a copy of bombInfo, so that the turret's own stays as it was
  // and the caller's needn't outlive the call.
  bullet.SkillMsg = std::make_shared<SkillMessage>(message);
  shot->Get<BulletController>()->InitWitSprinker(bullet);
  AudioManager::PlayAt(Shot, message.StartPos);
}

void PaoTaiController::OnFrame() {
  // Follows the living target frame by frame; once it has fallen, the last place is kept.
  if (Target) targetPos = Target().value_or(targetPos);
  if (bombState != BombState::爆炸 || targetPos == Vec3(0)) return;
  const Vec3 way = targetPos - Position();
  // A target straight above or below leaves no level direction to turn to.
  if (glm::length(Vec2(way.x, way.z)) < 0.01f) return;
  const Quat there = LookRotation(Vec3(way.x, 0, way.z));
  // Covers a share of the remaining turn: about 0.31 in a frame of 0.02 seconds. The cap at 1
  // keeps long frames, from about 0.064 seconds, from turning too far.
  Object().SetRotation(glm::slerp(Object().Rotation(), there, std::min(1.0f, Time::Delta() * 5 * Pi)));
}

void PaoTaiController::DoSkillActEnd() {
  // A second end message finds the state changed and does nothing, so the burst shows once.
  if (bombState != BombState::爆炸) return;
  ShowBurst();
  bombState = BombState::回收;
  FlyOver();
}
