// Volleys: the fighter stops while six bombs leave one after the other. The demon attack sends them out of a
// launcher on his back, spread around the crosshair, the high-pressure burst out of his hand, after the crosshair.
#include "engine/scene/object.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/SimpleSkills.h"
#include "fight/skills/ThrowSkill.h"
#include "figures/EquipsController.h"
#include "ui/EffectRecoveryManager.h"

namespace {

// Where the fighter runs, Begin lets Raise call StartFire, which makes a message for each bomb and
// puts it through DoAction. Other clients get the same messages and create their bombs from them,
// without a StartFire of their own. A subclass decides where the bombs leave, where they go and
// how long to wait.
class VolleySkill : public StoppingSkill {
 public:
  using StoppingSkill::StoppingSkill;
  void UserSkill() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 protected:
  static constexpr size_t Bombs = 6;
  virtual void Raise(std::function<void()> ready) = 0;  // what they leave
  // Nothing means that this bomb is left out; the others still go.
  virtual std::optional<Vec3> Muzzle(size_t bomb) const = 0;
  virtual Vec3 Aim(size_t bomb) const = 0;
  virtual double Pause(size_t bomb) const = 0;  // after it
  // Ends the skill on this client only; a subclass that wants to tell the others sends a message.
  virtual void AllOut() { Cut(); }

 private:
  void Begin();
  Routine StartFire();
  void CreateGrenade(const std::shared_ptr<SkillMessage>& message);
};

// He stands from the press on, while he becomes a person, too.
void VolleySkill::UserSkill() {
  StoppingSkill::UserSkill();
  // Only if the base class really began. Begin adds the same hold again, for clients that know of
  // it by message alone.
  if (Holds()) pcm->PlayerInfo->locks.Add(hold);
}

void VolleySkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  constexpr float Overhead = 3;
  if (pcm->PlayerInfo->RunsHere()) {
    if (message->CSkillState == SkillState::开始) message->EndPos = pcm->Position() + Up * Overhead;
    pcm->AddSkillMsgToCache(message);
  }
  if (message->CSkillState == SkillState::开始) Begin();
  if (message->CSkillState == SkillState::持续) CreateGrenade(message);
  if (message->CSkillState == SkillState::结束) Cut();
  BaseSkill::DoAction(message);
}

void VolleySkill::Begin() {
  constexpr double Longest = 2;  // until he is free, also on clients that don't run him
  pcm->PlayerInfo->locks.Add(hold);
  Data.SetProperty(*pcm);
  pcm->AnimatorController->InterruptGatlingGun();
  // Also ends a volley whose Raise never calls back.
  After(hold, Longest, [this] { Cut(); });
  ShowBanner();
  Raise([this, move = LifeMark(hold)] {
    // A callback that comes after a cut starts nothing, and clients that don't run him wait for
    // the messages.
    if (!move.Over() && pcm->PlayerInfo->RunsHere()) StartRoutine(hold, StartFire());
  });
}

Routine VolleySkill::StartFire() {
  for (size_t bomb = 0; bomb < Bombs; ++bomb) {
    // A pause of 0 joins a bomb to the next one. For the demon attack, bomb 1 follows Pause(0) = 0
    // and goes unchecked, while bomb 2 follows Pause(1) = 0.1 and is checked, so a pair isn't torn
    // apart.
    const bool isSecondOfPair = bomb > 0 && Pause(bomb - 1) == 0;
    if (!isSecondOfPair && !IsDoSkillCanDo()) co_return Cut();
    const auto message = Message(SkillState::持续, Aim(bomb));
    // The bomb's number travels in the message, so that each client can find the same muzzle.
    message->SkillPargam = static_cast<float>(bomb);
    DoAction(message);
    co_await Seconds(Pause(bomb));
  }
  AllOut();
}

void VolleySkill::CreateGrenade(const std::shared_ptr<SkillMessage>& message) {
  // The number comes out of a message as a float. Below zero it would turn into a huge size_t, so
  // it is raised to 0 first.
  const std::optional<Vec3> muzzle = Muzzle(static_cast<size_t>(std::max(0, Truncate(message->SkillPargam))));
  if (!muzzle) return;
  message->StartPos = *muzzle;
  if (const Ref<BaseBombController> bomb = BaseBombController::Take(*pcm, Data))
    bomb->InitWithBombInfo(BulletInfo::GetBulletInfo(*pcm, message, Data, nullptr), pcm->AudioSource);
}

// Demons

class WeaponClusterBomb : public Component {
 public:
  std::vector<Ref<SceneObject>> StartPoint;  // where they leave the launcher
  FIELDS(StartPoint)
};
const RegisterComponent<WeaponClusterBomb> launcher;

class DenonAttackSkill : public VolleySkill {
 public:
  using VolleySkill::VolleySkill;
  void Cut() override {
    // Emptied before use: the end message and the time limit may both call Cut, but the launcher
    // goes back once. Without it Muzzle gives nothing, so later messages create no bombs.
    if (const Ref<SceneObject> shown = std::exchange(weaponObj, nullptr))
      shown->Get<RecoveryTime>()->WaitForRecoveryWithTime();
    BaseSkill::Cut();
  }

 private:
  void Raise(std::function<void()> ready) override {
    using Effects = EffectRecoveryManager;
    // Shown before the move starts, because Muzzle needs the launcher as soon as ready is called.
    weaponObj = Effects::ShowOn(pcm->Object(),
                                Effects::GetEffectGameObject(Data.SkillEffect1, pcm->PlayerInfo->SelfTrueColor()));
    pcm->AnimatorController->ClusterBomb(std::move(ready));
  }
  std::optional<Vec3> Muzzle(size_t bomb) const override {
    const Ref<WeaponClusterBomb> nests = weaponObj ? weaponObj->Get<WeaponClusterBomb>() : nullptr;
    // A launcher with fewer nests than bombs sends only as many as it has.
    if (!nests || bomb >= nests->StartPoint.size()) return {};
    return nests->StartPoint[bomb]->Position();
  }
  // Beside the middle of the player's screen; a robot's go ahead and down, so many degrees aside.
  Vec3 Aim(size_t bomb) const override {
    constexpr Vec2 onScreen[Bombs] = {{0.49f, 0.5f},  {0.51f, 0.5f},  {0.45f, 0.55f},
                                      {0.55f, 0.55f}, {0.45f, 0.45f}, {0.55f, 0.45f}};
    constexpr float aside[Bombs] = {-3, 3, 4, -4, 5, -5}, Down = 0.4f;
    if (pcm->PlayerInfo->IsMain()) return pcm->GetBombAttackPoint(Data.AttackDistance - 1, onScreen[bomb]);
    // With an AttackDistance of 10 a robot's bomb aims 10 ahead of its muzzle and 4 below it,
    // turned aside by its angle.
    const Vec3 way = AngleAxis(aside[bomb], Up) * pcm->Object().ForwardAxis() - Up * Down;
    return Muzzle(bomb).value_or(pcm->Position()) + way * Data.AttackDistance;
  }
  // Bomb 0 waits 0 and bomb 1 waits 0.1, so the three pairs take about 0.3 seconds in all.
  double Pause(size_t bomb) const override { return bomb % 2 ? 0.1 : 0; }  // two at a time
  // DoAction cuts here and passes the end on, so other clients needn't wait for the time limit.
  void AllOut() override { DoAction(Message(SkillState::结束)); }
  Ref<SceneObject> weaponObj;
};

// The burst

class HighPressureProjectileSkill : public VolleySkill {
 public:
  using VolleySkill::VolleySkill;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override {
    constexpr double Emptied = 0.4;  // seconds that his hand is free for each bomb
    pcm->EquipController->ShowWeaponObj(false);
    // Each message starts the 0.4 seconds anew. Bombs follow every 0.1, so the weapon stays hidden
    // between them.
    showing.Stop();
    showing = After(hold, Emptied, [this] { pcm->EquipController->ShowWeaponObj(true); });
    // Replaces the bomb's number, which this skill can spare: its Muzzle is the hand for all six.
    if (pcm->PlayerInfo->RunsHere()) message->SkillPargam = ThrowSkill::GrenadeIsOnTransport(*Muzzle(0));
    if (message->CSkillState == SkillState::持续) pcm->RobotLookAtPos(message->EndPos);
    VolleySkill::DoAction(message);
  }

 private:
  // There is no move to wait for, so the firing starts from within Begin.
  void Raise(std::function<void()> ready) override { ready(); }
  std::optional<Vec3> Muzzle(size_t) const override { return pcm->appendObjectController->BombPosObj->Position(); }
  Vec3 Aim(size_t) const override { return pcm->GetBombAttackPoint(Data.AttackDistance); }
  double Pause(size_t) const override { return 0.1; }
  Running showing;
};

const BaseSkill::Is<DenonAttackSkill> demons("DenonAttackSkill");
const BaseSkill::Is<HighPressureProjectileSkill> burst("HighPressureProjectileSkill");

}  // namespace
