// What robots do besides walking: shoot, use their ultimate, dive, wait.
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/RobotTasks.h"

// Paints.
class BtAAttack : public RobotAction {
 public:
  Variable<Opponent> attackEnemy;
  FIELDS(attackEnemy)
  void OnStart() override { mBtree->fsmShoot.InitShootFsm(*mBtree, false); }
  // Has no end of its own: the tree has to break it off, and OnEnd then closes what InitShootFsm
  // opened.
  Status OnUpdate() override {
    mBtree->fsmShoot.Update(nullptr);
    return Status::Running;
  }
  void OnEnd() override { mBtree->fsmShoot.OnEnd(); }
};

class BtAShooting : public RobotAction {
 public:
  Variable<Opponent> shootEnemy;
  FIELDS(shootEnemy)
  void OnStart() override {
    began = Time::Now();
    mBtree->fsmShoot.InitShootFsm(*mBtree, true);
  }
  Status OnUpdate() override {
    constexpr double Reaction = 0.2;
    // Noted afresh on each update, as the variable may name somebody else by now.
    mBtree->attacked = *shootEnemy;
    // For the first 0.2 s the robot has its opponent but doesn't shoot yet, like a player who has
    // to react.
    if (Time::Now() - began > Reaction) mBtree->fsmShoot.Update(*shootEnemy);
    return Status::Running;
  }
  void OnEnd() override {
    mBtree->fsmShoot.OnEnd();
    mBtree->attacked = nullptr;
  }

 private:
  double began = 0;
};

// Until it may act again.
class BtAActive : public RobotAction {
 public:
  Variable<Opponent> shootEnemy;
  FIELDS(shootEnemy)
  void OnStart() override {
    mBtree->StopNavAgent();
    // Two tests: the first for the variable itself, the second for the opponent in it. Without one
    // it uses its ultimate where it looks already.
    if (shootEnemy && *shootEnemy) {
      mBtree->attacked = *shootEnemy;
      mBtree->Fighter().RobotLookAtPos((*shootEnemy)->Position());
    }
    PlayerInfo& info = mBtree->Info();
    // Filled before the ultimate is used, so that a lack of energy can't prevent it.
    info.Energy.Cur = info.Energy.Max;
    // The comma keeps both calls under the if; a semicolon between them would call UserSkillEnd
    // without a skill.
    if (const auto special = mBtree->Fighter().activeSkill) special->UserSkill(), special->UserSkillEnd();
    // Only after the ultimate, so whatever ink that took is made up for.
    info.Ink.Cur = info.Ink.Max;
  }
  Status OnUpdate() override {
    return mBtree->Fighter().attackSkill->IsCanDoSkill() ? Status::Success : Status::Running;
  }
  void OnEnd() override { mBtree->attacked = nullptr; }
};

// It refills as fast as its level allows. Whom a mate helps up meanwhile dives again.
class BtADiving : public RobotAction {
 public:
  FIELDS()
  Status OnUpdate() override {
    constexpr float Usual = 5;
    mBtree->ChangeMode(SelfMode::墨鱼);
    // A reference: the usual 5 seconds are written back into the robot's parameters, and the
    // division below never meets 0.
    float& seconds = mBtree->robotAttenPara.inkChargeTime;
    if (seconds <= 0) seconds = Usual;
    PropertyUtil& ink = mBtree->Info().Ink;
    // Scaled by the frame's time, so the speed doesn't hang on the frame rate: a Max of 100 in 5
    // seconds gives 20 a second.
    ink.Add(ink.Max / seconds * Time::Delta());
    return Status::Running;
  }
  void OnEnd() override { mBtree->ChangeMode(SelfMode::人形); }
};

// Stands still until the tree breaks it off, and leaves it in human form whatever it was before.
class BtAFrezon : public RobotAction {
 public:
  FIELDS()
  void OnStart() override { mBtree->StopNavAgent(); }
  Status OnUpdate() override { return Status::Running; }
  void OnEnd() override { mBtree->ChangeMode(SelfMode::人形); }
};

class BtATransform : public RobotAction {
 public:
  bool isToPerson = true;
  FIELDS(isToPerson)
  Status OnUpdate() override {
    // Done within one update, unlike the tasks that hold a form while they run.
    mBtree->ChangeMode(isToPerson ? SelfMode::人形 : SelfMode::墨鱼);
    return Status::Success;
  }
};

// Somebody or something else moves it.
class BtAIdle : public RobotAction {
 public:
  FIELDS()
  void OnStart() override { mBtree->DisableNavAgent(); }
  Status OnUpdate() override { return Status::Running; }
  // Whoever derives from this and overrides OnEnd has to call it, or the robot stays without its
  // agent.
  void OnEnd() override { mBtree->EnableNavMeshAgent(true); }
};
// Behaves just like its base; the type of its own lets it be registered as a task of its own.
class BtAFlying : public BtAIdle {
 public:
  FIELDS()
};

// Slides and pulls move its body.
class BtASlider : public BtAIdle {
 public:
  FIELDS()
  void OnStart() override {
    // The agent goes off before the controller comes on, and OnEnd does it the other way round, so
    // the two never move the body at once.
    BtAIdle::OnStart();
    mBtree->Fighter().mCharactrerController->SetEnabled(true);
  }
  void OnEnd() override {
    mBtree->Fighter().mCharactrerController->SetEnabled(false);
    BtAIdle::OnEnd();
  }
};

class BtASliderOffset : public RobotAction {
 public:
  float waitTime = 1;
  FIELDS(waitTime)
  void OnStart() override { began = Time::Now(); }
  // Does nothing but let waitTime seconds pass.
  Status OnUpdate() override { return Time::Now() - began > waitTime ? Status::Success : Status::Running; }

 private:
  double began = 0;
};

class BtACharaterControl : public RobotAction {
 public:
  bool isEnable = true;
  FIELDS(isEnable)
  void OnStart() override { mBtree->Fighter().mCharactrerController->SetEnabled(isEnable); }
  Status OnUpdate() override { return Status::Running; }
};

// Its ultimate is due so long after this.
class BtAInit : public RobotAction {
 public:
  // Receives the moment of the start, not a duration; a reader has to subtract it from the present
  // time.
  Variable<float> dazhaoTimer;
  FIELDS(dazhaoTimer)
  Status OnUpdate() override {
    // Off from the start, since the nav agent moves the body until a slide or a pull needs the
    // controller.
    mBtree->Fighter().mCharactrerController->SetEnabled(false);
    *dazhaoTimer = static_cast<float>(Time::Now());
    return Status::Success;
  }
};

// These objects register their tasks at program start; a new task class needs one as well.
static const RegisterTask<BtAAttack> attack;
static const RegisterTask<BtAShooting> shooting;
static const RegisterTask<BtAActive> active;
static const RegisterTask<BtADiving> diving;
static const RegisterTask<BtAFrezon> frozen;
static const RegisterTask<BtATransform> transform;
static const RegisterTask<BtAIdle> idle;
static const RegisterTask<BtAFlying> flying;
static const RegisterTask<BtASlider> slider;
static const RegisterTask<BtASliderOffset> offset;
static const RegisterTask<BtACharaterControl> control;
static const RegisterTask<BtAInit> init;
