// The tasks of robots that fight as beginners do: they run at the nearest opponent, shoot until nothing comes out, and
// only then look for ink to hide in. What they are about stands in a text that they share: "Seek", "Attack" or "Ink".
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/RobotTasks.h"

namespace {

constexpr float Close = 20;  // metres

float Away(const BehaviorTree& brain, Vec3 place) { return glm::distance(place, brain.Position()); }

// Somewhere about it where its own ink lies.
std::optional<Vec3> InkNear(const BehaviorTree& brain) {
  constexpr int Tries = 12;
  constexpr float Depth = 3;
  for (int i = 0; i < Tries; ++i) {
    const auto place =
        brain.WayAhead(brain.Object().ForwardAxis(), Random::Range(-180.0f, 180.0f), Random::Range(2.0f, 12.0f));
    Vec3 there;
    if (place && brain.Info().CheckSpecifiedPositionisSelfColor(*place + Up, -Up, Depth, there)) return place;
  }
  return {};
}

std::optional<Vec3> Anywhere(const BehaviorTree& brain) {
  return brain.WayAhead(brain.Object().ForwardAxis(), Random::Range(-180.0f, 180.0f), Random::Range(5.0f, 15.0f));
}

}  // namespace

// Watches the nearest opponent, and says what to do.
class Log : public RobotAction {
 public:
  Variable<std::string> state;
  Variable<Opponent> Enemy;
  FIELDS(state, Enemy)
  Status OnUpdate() override {
    constexpr double Pause = 0.1;
    if (Time::Now() - lasttime > Pause) {
      lasttime = Time::Now();
      Opponent nearest;
      for (const Opponent& other : mBtree->dicEnemys)
        if (other && BehaviorTree::IsFair(*other) &&
            (!nearest || Away(*mBtree, other->Position()) < Away(*mBtree, nearest->Position())))
          nearest = other;
      *Enemy = nearest;
    }
    const bool canPay = mBtree->Fighter().attackSkill->isRobotEnoughCost();
    const bool near = *Enemy && Away(*mBtree, (*Enemy)->Position()) <= Close;
    if (!canPay)
      *state = "Ink";
    else if (*state != "Ink")
      *state = near ? "Attack" : "Seek";
    return Status::Running;
  }

 private:
  double lasttime = 0;
};

// Into its own ink, until it is full again; who finds none soon goes on and refills as he walks.
class MySneak : public BtABase {
 public:
  Variable<std::string> state;
  FIELDS(state)

 protected:
  void Step() override {
    constexpr float Fresh = 0.8f, Refill = 5;
    constexpr double Patience = 4, Pause = 1;
    PlayerInfo& own = mBtree->Info();
    if (*state != "Ink") {
      since = Time::Now();
      return;
    }
    mBtree->fsmShoot.OnEnd();
    const bool givesUp = Time::Now() - since > Patience && !own.IsSelfColor();
    if (own.Ink.GetProportion() > Fresh || givesUp) {
      mBtree->ChangeMode(SelfMode::人形);
      if (givesUp) own.Ink.Cur = std::max(own.Ink.Cur, own.Ink.Max / 4);
      *state = "Seek";
      return;
    }
    mBtree->ChangeMode(SelfMode::墨鱼);
    if (own.IsSelfColor()) return own.Ink.Add(own.Ink.Max / Refill * Time::Delta());
    if (Time::Now() - lasttime < Pause) return;
    lasttime = Time::Now();
    const std::optional<Vec3> ink = InkNear(*mBtree);
    mBtree->SetNavAgentDestination(ink ? ink : Anywhere(*mBtree));
  }

 private:
  double lasttime = 0, since = 0;
};

// To the opponents' side, or to whom it has seen; it shoots on the way, and hops.
class MyPatrol : public BtABase {
 public:
  Variable<std::string> state;
  Variable<Opponent> Enemy;
  FIELDS(state, Enemy)
  void OnStart() override {
    BtABase::OnStart();
    mBtree->fsmShoot.Init(*mBtree, false);
  }

 protected:
  void Step() override {
    constexpr double Pause = 1;
    constexpr float Arrived = 3;
    if (*state == "Ink") return;
    const Opponent other = *state == "Attack" ? *Enemy : Opponent();
    if (Time::Now() - turned > Pause) {
      turned = Time::Now();
      const Vec3 goal = other ? other->Position() : mBtree->enemyFuhuodian;
      mBtree->SetNavAgentDestination(Away(*mBtree, goal) > Arrived ? mBtree->WayTo(goal) : Anywhere(*mBtree));
    }
    const bool sees = other && mBtree->Sees(*other);
    mBtree->attacked = sees ? other : Opponent();
    mBtree->fsmShoot.Update(mBtree->attacked);
  }

 private:
  double turned = -1;
};

// Who is hurt runs away, over its own ink as a fish.
class MyEscape : public BtABase {
 public:
  FIELDS()

 protected:
  void Step() override {
    constexpr float Arrived = 1;
    mBtree->ChangeMode(mBtree->Info().IsSelfColor() ? SelfMode::墨鱼 : SelfMode::人形);
    if (mBtree->IsArrived(Arrived)) mBtree->SetNavAgentDestination(mBtree->WayTo(mBtree->selfFuhuodian));
  }
  void OnEnd() override {
    BtABase::OnEnd();
    mBtree->ChangeMode(SelfMode::人形);
  }
};

// From one of the mode's places to the next, and over the map where it has none.
class Patrol : public BtABase {
 public:
  FIELDS()

 protected:
  void Step() override {
    constexpr float Arrived = 1;
    if (mBtree->IsArrived(Arrived)) mBtree->SetNavAgentDestination(Anywhere(*mBtree));
  }
};

// Conditions. What is low stays low until it is nearly full.

// At home it heals; but opponents may have painted that, too, and then it fights on.
class MyHP : public RobotCondition {
 public:
  FIELDS()

 protected:
  bool Holds() override {
    constexpr float Low = 0.2f, Fit = 0.8f;
    constexpr double Patience = 12;
    const float left = mBtree->Info().Hp->GetProportion();
    if (left >= Fit) hurtSince.reset();
    if (left < Low && !hurtSince) hurtSince = Time::Now();
    return hurtSince && Time::Now() - *hurtSince < Patience;
  }

 private:
  std::optional<double> hurtSince;
};

class MyInk : public RobotCondition {
 public:
  FIELDS()

 protected:
  bool Holds() override {
    const float left = mBtree->Info().Ink.GetProportion();
    return low = left < (low ? 0.8f : 0.2f);
  }

 private:
  bool low = false;
};

class MySearch : public RobotCondition {
 public:
  FIELDS()

 protected:
  bool Holds() override { return mBtree->Info().Ink.GetProportion() >= 0.2f; }
};

class MyCanSeeEnemy : public RobotCondition {
 public:
  Variable<Opponent> Enemy;
  FIELDS(Enemy)

 protected:
  bool Holds() override { return *Enemy && mBtree->Sees(**Enemy); }
};

// It is at the far end of the map.
class ReachPoint : public RobotCondition {
 public:
  FIELDS()

 protected:
  bool Holds() override {
    constexpr float Near = 15;
    return Away(*mBtree, mBtree->enemyFuhuodian) < Near;
  }
};

static const RegisterTask<Log> choose;
static const RegisterTask<MySneak> sneak;
static const RegisterTask<MyPatrol> attack;
static const RegisterTask<MyEscape> escape;
static const RegisterTask<Patrol> patrol;
static const RegisterTask<MyHP> hurt;
static const RegisterTask<MyInk> dry;
static const RegisterTask<MySearch> search;
static const RegisterTask<MyCanSeeEnemy> sees;
static const RegisterTask<ReachPoint> reach;
