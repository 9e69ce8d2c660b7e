// Skills that put their row's buffs on fighters: drinks, drums and injections on who uses them, ultimates on everybody
// of one side around him, passive ones on their fighter for as long as he has them.
#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/SimpleSkills.h"
#include "ui/EffectRecoveryManager.h"

namespace {

using Effects = EffectRecoveryManager;

// Base of the skills that work on their own fighter. The buffs are added only where he runs, while
// the effect is shown wherever DoAction is called, so a copy of the skill looks the same without
// adding buffs a second time. Subclasses change how the others hear of it by overriding Tell.
class SelfBuffSkill : public InstantSkill {
 public:
  using InstantSkill::InstantSkill;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override {
    if (pcm->PlayerInfo->RunsHere()) {
      Tell(message);
      pcm->playerBuffController->AddBuffs(Data);
    }
    Effects::ShowOn(pcm->Object(), Effects::GetEffectGameObject(Data.SkillEffect2, pcm->PlayerInfo->SelfTrueColor()));
    if (Data.SkillType == static_cast<int>(SkillTypes::大招)) ShowBanner();
    BaseSkill::DoAction(message);
  }

 protected:
  virtual void Tell(const std::shared_ptr<SkillMessage>& message) { pcm->AddSkillMsgToCache(message); }
};

// Its buff tells the others.
class EnergyShieldSkill : public SelfBuffSkill {
 public:
  using SelfBuffSkill::SelfBuffSkill;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override {
    // An end takes the row's buffs off again and skips the effect and the banner. Unlike the
    // adding of buffs, this isn't limited to the client that runs the fighter.
    if (message->CSkillState != SkillState::结束) return SelfBuffSkill::DoAction(message);
    pcm->playerBuffController->RemoveBuffs(Data);
    BaseSkill::DoAction(message);
  }

 private:
  void Tell(const std::shared_ptr<SkillMessage>&) override {}
};

// Protects a person: an ink-fish changes first.
class ProtectEnergySkill : public SelfBuffSkill {
 public:
  using SelfBuffSkill::SelfBuffSkill;
  void UserSkill() override {
    // Both tests come before the change of form, so a refused press leaves the fighter as he is.
    if (!IsCanDoSkill() || !IsEnoughCostInk()) return;
    ChangeToPerson();
    DoAction(Message(SkillState::开始));
  }
};

// So cold that it hurts a little.
class RefrigeratorSkill : public SelfBuffSkill {
 public:
  using SelfBuffSkill::SelfBuffSkill;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override {
    constexpr float Cold = 1;
    SelfBuffSkill::DoAction(message);
    // Only the client whose main fighter he is sends this hit on himself; otherwise each client
    // that plays a copy of the skill would send another one.
    if (pcm->PlayerInfo->IsMain()) pcm->SendHitOfPlayerMessage(*pcm, Cold, Vec3(0), Data.ID, 0);
  }
};

// The fighter stops and casts; his move tells when it works, and then the others hear of it. Each client gives the
// buffs to those whom it runs.
class AreaBuffSkill : public StoppingSkill {
 public:
  using StoppingSkill::StoppingSkill;
  // The buffs don't come at the press but at the event of the casting move. The mark taken from
  // hold tells the callback whether the cast has been broken off meanwhile, and then nothing is
  // sent and nobody gets a buff.
  void DoAction(const std::shared_ptr<SkillMessage>& message) override {
    constexpr double Stands = 1.3;
    pcm->PlayerInfo->locks.Add(hold);
    pcm->AnimatorController->InterruptGatlingGun();
    pcm->AnimatorController->HackerSkill([this, message, move = LifeMark(hold)] {
      if (move.Over()) return;
      if (pcm->PlayerInfo->RunsHere()) {
        // The number is written into the message before it goes out, so the copies pass the same
        // index to their buffs as the client that runs the caster.
        message->SkillMsgIdx = CountAction();
        pcm->AddSkillMsgToCache(message);
      }
      Work(message->SkillMsgIdx);
      ShowBanner();
      // The time counts from the event, not from the press: with an event after 0.5 seconds the
      // skill ends after 1.8.
      After(hold, Stands, [this] { DoSkillEnd(); });
    });
    BaseSkill::DoAction(message);
  }

 protected:
  virtual int CastEffect() const { return Data.SkillEffect2; }  // in its own colours
  virtual bool IsFor(const PlayerInfo& other) const { return other.Group != pcm->PlayerInfo->Group; }
  virtual void Reach(PlayerControllerManager& other, const Buff& buff, int index) {
    // What counts is where the reached fighter runs, not the caster. Each client calls this for
    // everybody in range, and so each buff is added by one client only.
    if (other.PlayerInfo->RunsHere()) other.playerBuffController->AddBuff(buff, index);
  }

 private:
  void Work(int index) {
    if (const ArtResource* const art = GameCache::ArtResource.Find(CastEffect()))
      Effects::ShowAt(pcm->Position(), Effects::GetEffectObject(art->Url));
    // Each buff of the row is offered to each living fighter that IsFor accepts. The radius itself
    // is outside: with a DamageRadius of 10, a fighter at 9.9 is reached and one at 10 is not.
    for (const Buff* const buff : Data.SkillBuffs)
      for (const auto& [id, other] : GameCache::playerDic)
        if (other && !other->PlayerInfo->Hp->IsDie() && IsFor(*other->PlayerInfo) &&
            glm::distance(other->Position(), pcm->Position()) < Data.DamageRadius)
          Reach(*other, *buff, index);
  }
};

class HackerSkill : public AreaBuffSkill {
 public:
  using AreaBuffSkill::AreaBuffSkill;

 private:
  int CastEffect() const override { return Data.SkillEffect3; }
};

class TeamPowerSkill : public AreaBuffSkill {
 public:
  using AreaBuffSkill::AreaBuffSkill;

 private:
  // The caster belongs to his own group and is at distance 0, so he gets the buffs too if he is in
  // playerDic and the radius is above 0.
  bool IsFor(const PlayerInfo& other) const override { return other.Group == pcm->PlayerInfo->Group; }
};

// The whole side sees them through walls. Only the row's first buff counts.
class SupervisionSkill : public AreaBuffSkill {
 public:
  using AreaBuffSkill::AreaBuffSkill;

 private:
  void Reach(PlayerControllerManager& other, const Buff& buff, int index) override {
    // The comparison is of addresses, which works because Work passes on the very objects that
    // SkillBuffs points to. For the same reason the list can't be empty here.
    if (&buff != Data.SkillBuffs.front()) return;
    const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
    // The outline is a matter of who is watching: it is shown on the clients whose main player is
    // on the caster's side, wherever the seen fighter runs. The buff itself still goes through the
    // base's test.
    if (own && own->PlayerInfo->Group == pcm->PlayerInfo->Group) other.head->ShowXray(buff.Validity);
    AreaBuffSkill::Reach(other, buff, index);
  }
};

// Every client starts it for every fighter: nobody is told.
class PassiveSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void StartPassive() override {
    Debuger::Log("被动。。");
    pcm->playerBuffController->AddBuffs(Data);
    aura = Effects::ShowOn(pcm->appendObjectController->PersonObject,
                           Effects::GetEffectGameObject(Data.SkillEffect2, pcm->PlayerInfo->SelfTrueColor()));
  }
  void RemoveAction() override {
    // The fighter or his buff controller may be gone by the time of the removal, so both are
    // tested. The aura is emptied as it is handed back, so a second call finds nothing to return.
    if (pcm && pcm->playerBuffController) pcm->playerBuffController->RemoveBuffs(Data);
    if (const Ref<SceneObject> shown = std::exchange(aura, nullptr))
      shown->Get<RecoveryTime>()->WaitForRecoveryWithTime();
    BaseSkill::RemoveAction();
  }

 private:
  Ref<SceneObject> aura;
};

// These objects tie the names to their classes. Two names share SelfBuffSkill, whose buffs and
// effect come from the row.
const BaseSkill::Is<SelfBuffSkill> pool("BuffPoolSkill"), heart("CardiotonicSkill");
const BaseSkill::Is<EnergyShieldSkill> shield("EnergyShieldSkill");
const BaseSkill::Is<ProtectEnergySkill> protection("ProtectEnergySkill");
const BaseSkill::Is<RefrigeratorSkill> soda("RefrigeratorSkill");
const BaseSkill::Is<HackerSkill> hacker("HackerSkill");
const BaseSkill::Is<SupervisionSkill> radar("SupervisionSkill");
const BaseSkill::Is<TeamPowerSkill> team("TeamPowerSkill");
const BaseSkill::Is<PassiveSkill> passive("PassiveSkill");

}  // namespace
