// What robots see, and how they are.
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/AICache.h"
#include "modes/robots/CoordinateCalculation.h"
#include "modes/robots/RobotTasks.h"

namespace {

float Away(const BehaviorTree& brain, const PlayerControllerManager& other) {
  return glm::distance(other.Position(), brain.Position());
}
// Empty opponents and those that aren't fair count as not there, so callers need no check of their
// own. The limit is passed squared.
bool IsThere(const BehaviorTree& brain, const Opponent& other, float within) {
  return other && BehaviorTree::IsFair(*other) &&
         CoordinateCalculation::isBetweenDistance(other->Position(), brain.Position(), within * within);
}
bool IsHome(const BehaviorTree& brain) {
  // This limit is squared as well: 0.02 means within about 0.14 of the point.
  return CoordinateCalculation::isBetweenDistance(brain.selfFuhuodian, brain.Position(), 0.02f);
}
bool AnyWithin(const BehaviorTree& brain, float distance) {
  return std::ranges::any_of(brain.dicEnemys, [&](const Opponent& other) { return IsThere(brain, other, distance); });
}

}  // namespace

// Opponents

// Who lay still in his ink for five seconds isn't noticed any more.
class BtCPerception : public RobotCondition {
 public:
  Variable<std::vector<Opponent>> aroundEnemyList;
  Variable<Opponent> nearestEnemy;
  FIELDS(aroundEnemyList, nearestEnemy)
  void OnStart() override { looked = -1e9; }

 protected:
  bool Holds() override {
    constexpr double Pause = 0.1;
    constexpr float Forgotten = 5;
    // Between two looks the last answer stands and the outputs stay as they are. OnStart puts the
    // last look far into the past, so the first call after it always looks.
    if (Time::Now() - looked < Pause) return taskStatus;
    looked = Time::Now();
    std::vector<Opponent> around;
    for (const Opponent& other : mBtree->dicEnemys)
      if (IsThere(*mBtree, other, AICache::perceiveDistatnce) &&
          other->PlayerInfo->PlayerMode->GetCuttlefishHideTime() <= Forgotten)
        around.push_back(other);
    const auto nearest =
        std::ranges::min_element(around, {}, [&](const Opponent& other) { return Away(*mBtree, *other); });
    taskStatus = nearest != around.end();
    // The nearest is copied out before the list is moved away below, because the iterator points
    // into that list. When nobody is around, the variable is emptied, so no old opponent stays in
    // it.
    if (nearestEnemy) *nearestEnemy = taskStatus ? *nearest : Opponent();
    if (aroundEnemyList) *aroundEnemyList = std::move(around);
    return taskStatus;
  }

 private:
  double looked = -1e9;
  bool taskStatus = false;  // its last answer
};

// A little farther than it notices them, so that nobody comes and goes at the edge.
class BtCMissPerception : public RobotCondition {
 public:
  Variable<Opponent> nearestEnemy;
  FIELDS(nearestEnemy)

 protected:
  // It also holds as soon as the opponent is gone or no longer fair. The variable must be bound,
  // as it is read without a check.
  bool Holds() override { return !IsThere(*mBtree, *nearestEnemy, AICache::perceiveDistatnce + 3); }
};

class BtCShooting : public RobotCondition {
 public:
  Variable<Opponent> shootEnemy;
  FIELDS(shootEnemy)

 protected:
  bool Holds() override {
    constexpr float Sure = 0.7f;  // of its reach
    // An AttackDistance of 20 and an attackDistanceAtten of 100 give 20 * 0.7 * 100 * 0.01 = 14.
    // The check below takes it squared, as 196.
    const float reach =
        mBtree->Fighter().attackSkill->Data.AttackDistance * Sure * mBtree->robotAttenPara.attackDistanceAtten * 0.01f;
    // This takes the first opponent in the list who passes, not the nearest. A true answer of the
    // check means here that he can be shot at.
    const auto found = std::ranges::find_if(mBtree->dicEnemys, [&](const Opponent& other) {
      return other && CoordinateCalculation::CheckEnemyOutsideTheShoot(*mBtree, *other, reach * reach);
    });
    const bool any = found != mBtree->dicEnemys.end();
    // With no opponents listed at all, the variable keeps what it had; otherwise it gets the one
    // found or is emptied.
    if (shootEnemy && !mBtree->dicEnemys.empty()) *shootEnemy = any ? *found : Opponent();
    return any;
  }
};

class BtCMissShooting : public RobotCondition {
 public:
  Variable<Opponent> shootEnemy;
  FIELDS(shootEnemy)

 protected:
  // The opponent is kept up to the full reach, though BtCShooting takes him only within a part of
  // it. At a reach of 20 and an attackDistanceAtten of 100 he is taken within 14 and dropped
  // beyond 20, so the robot doesn't waver in between.
  bool Holds() override { return !IsThere(*mBtree, *shootEnemy, mBtree->Fighter().attackSkill->Data.AttackDistance); }
};

class BtCFlee : public RobotCondition {
 public:
  FIELDS()

 protected:
  // At home it doesn't flee however near they are, as home is where the flight ends.
  bool Holds() override { return !IsHome(*mBtree) && AnyWithin(*mBtree, AICache::fleeDistatnce); }
};
class BtCFleeEnd : public RobotCondition {
 public:
  FIELDS()

 protected:
  bool Holds() override {
    // Height is left out here, unlike in BtCFlee. Away from home the flight ends only when nobody
    // is within 15 more than the distance that started it, or it would begin again at the next
    // step.
    const bool isHome = CoordinateCalculation::isBetweenDistanceXZ(mBtree->selfFuhuodian, mBtree->Position(), 0.02f);
    return isHome || !AnyWithin(*mBtree, AICache::fleeDistatnce + 15);
  }
};

// Itself

// Fit to fight. With less than half its ink it goes and refills now and then, about once in ten seconds.
class BtCBuff : public RobotCondition {
 public:
  FIELDS()

 protected:
  bool Holds() override {
    constexpr float Refills = 0.1f;  // so often
    const PlayerInfo& info = mBtree->Info();
    const int second = static_cast<int>(Time::Now());
    const bool isLow = info.Ink.GetProportion() < AICache::searchInkThreshold;
    // The flag is cleared at each look, low ink or not. A drawn failure therefore lasts for two
    // looks at most: the one that drew it and this one.
    if (std::exchange(isProbabilityFailure, false) && isLow) return false;
    // There is one draw in a whole second at most: looks at 12.1 and 12.9 both give 12, and only
    // the first can draw. The exchange stands before isLow so that the second is noted even while
    // there is plenty of ink.
    if (second > std::exchange(floorIntTimer, second) && isLow)
      isProbabilityFailure = CoordinateCalculation::IsBetweenProbability(Refills);
    return !isProbabilityFailure && info.Hp->GetProportion() >= AICache::lowHpThreshold &&
           mBtree->Fighter().attackSkill->IsEnoughInk(true);
  }

 private:
  int floorIntTimer = 0;              // the second of its last chance
  bool isProbabilityFailure = false;  // also at the next look
};

class BtCBuffFull : public RobotCondition {
 public:
  FIELDS()

 protected:
  bool Holds() override {
    const PlayerInfo& info = mBtree->Info();
    // Both meters have to be up, and their limits are other constants than those of BtCBuff, so
    // this isn't simply its opposite.
    return info.Hp->GetProportion() >= AICache::normalHp && info.Ink.GetProportion() >= AICache::normalInk;
  }
};

// Own ink on its way home, or home itself.
class BtCFindDiving : public RobotCondition {
 public:
  Variable<Vec3> foundDivingArea;
  FIELDS(foundDivingArea)

 protected:
  bool Holds() override {
    constexpr int Apart = 5, Widest = 60;  // degrees
    const Vec3 here = mBtree->Position(), home = mBtree->selfFuhuodian - here;
    // This near, home itself is the answer, and no ink is looked for.
    if (glm::length(home) < AICache::perceiveDistatnce) return Found(mBtree->selfFuhuodian);
    Vec3 ground;
    // These are 25 directions, fanned out around the way home. The search runs from one edge to
    // the other and takes the first place that fits, not the straightest.
    for (int degrees = -Widest; degrees <= Widest; degrees += Apart) {
      const Vec3 way = AngleAxis(static_cast<float>(degrees), Up) * Normalise(home * Vec3(1, 0, 1));
      const Vec3 place = here + way * Random::Range(AICache::findInkDistatnce - 3, AICache::findInkDistatnce);
      // The ray starts 50 above the place and is 100 long, so it finds ground up to 50 higher or
      // lower. The colour check fills in the ground, so it has to come before the path is
      // calculated to it.
      if (mBtree->Info().CheckSpecifiedPositionisSelfColor(place + Up * 50.0f, -Up, 100, ground) &&
          mBtree->CalculatePath(here, ground))
        return Found(ground);
    }
    return false;
  }

 private:
  bool Found(Vec3 place) {
    if (foundDivingArea) *foundDivingArea = place;
    return true;
  }
};

class BtCCheckDiving : public RobotCondition {
 public:
  Variable<Vec3> foundDivingArea;
  FIELDS(foundDivingArea)

 protected:
  bool Holds() override {
    Vec3 ground;
    // The place was its own colour when it was found, but the ink there can change on the way, so
    // it is checked again with the same ray.
    return mBtree->Info().CheckSpecifiedPositionisSelfColor(*foundDivingArea + Up * 50.0f, -Up, 100, ground);
  }
};

// Slides begin higher up, and not everybody takes them.
class BtCSlider : public RobotCondition {
 public:
  Variable<Vec3> moveToSpecifyPos;
  FIELDS(moveToSpecifyPos)

 protected:
  bool Holds() override {
    const auto one = SceneObject::FindActive("RobotSliderPath1"), other = SceneObject::FindActive("RobotSliderPath2");
    // The draw is 0 to 99 and fails up to 50, so 49 looks in 100 pass. Both ends of the slide must
    // be in the scene, as they are compared below.
    if (!one || !other || mBtree->Info().IsSliding || Random::Range(0, 100) <= 50) return false;
    const Vec3 home = mBtree->selfFuhuodian;
    // The end nearer to home is taken as the start, so one pair of points serves both sides.
    const Vec3 start = glm::distance(one->Position(), home) < glm::distance(other->Position(), home)
                           ? one->Position()
                           : other->Position();
    // Only a robot that stands higher than the start goes there.
    if (mBtree->Position().y <= start.y) return false;
    *moveToSpecifyPos = start + Up * 0.5f;
    return true;
  }
};

// It stands still where the slide ends.
class BtCSlidering : public RobotCondition {
 public:
  FIELDS()
  void OnEnd() override { mBtree->StopNavAgent(); }

 protected:
  bool Holds() override { return mBtree->Info().IsSliding; }
};

// The ultimate: due so many seconds after the last one.
class BtCActive : public RobotCondition {
 public:
  Variable<float> dazhaoTimer;
  FIELDS(dazhaoTimer)
  void OnAwake() override {
    RobotCondition::OnAwake();
    // An unbound timer gets a value of its own, since it is read without a check later. It then
    // starts at the present time, so the first ultimate has to wait too.
    if (!dazhaoTimer) dazhaoTimer.Separate(0);
    *dazhaoTimer = static_cast<float>(Time::Now());
  }
  void OnStart() override { isNewOnStart = true; }

 protected:
  bool Holds() override {
    const bool isDue = !mBtree->Info().Hp->IsDie() && Time::Now() - *dazhaoTimer > activeTime;
    // Only the first look after a start may restart the clock; later looks just report. With an
    // activeTime of 40 and the timer at 100, a start at 141 holds and moves the timer to 141, so
    // the next is due after 181.
    if (std::exchange(isNewOnStart, false) && isDue) dazhaoTimer.Separate(static_cast<float>(Time::Now()));
    return isDue;
  }

 private:
  // Drawn once for each task object, from 35 to 44 seconds, so that robots don't all use theirs at
  // the same moment.
  const int activeTime = Random::Range(35, 45);
  bool isNewOnStart = false;
};

// One fact each
#define FACT(Name, fact)                   \
  class Name : public RobotCondition {     \
   public:                                 \
    FIELDS()                               \
                                           \
   protected:                              \
    bool Holds() override { return fact; } \
  };                                       \
  static const RegisterTask<Name> is##Name

FACT(BtCCanDiving, mBtree->Info().IsSelfColor());
// This is the ink part of BtCBuff alone, without hit points or the random refill.
FACT(BtCBuffInkEnought, mBtree->Fighter().attackSkill->IsEnoughInk(true));
FACT(BtCAIRuning, ScenesManager::IsGameRun() && mBtree->Info().IsOwnerRobot() && !mBtree->Info().Hp->IsDie());
FACT(BtCFrozen, !mBtree->Info().IsCanMove());
FACT(BtCFlying, mBtree->Fighter().flyController->IsFly);
FACT(BtCLimitInk, mBtree->Fighter().playerBuffController->limitLatentInk);
// The object must already have its NavAgent, as the result of Get is used at once.
FACT(BtCOnNavMech, mBtree->Object().Get<NavAgent>()->OnMesh());
FACT(BtCSliderEnd, !mBtree->Info().IsSliding);
FACT(BtCCharaterControl,
     mBtree->Fighter().mCharactrerController->Enabled() && mBtree->Fighter().rpcPlayerManager->Attractions.empty());

// Constructing these objects registers the classes at program start. FACT does so for its own, but
// a class written out in full needs a line here.
static const RegisterTask<BtCPerception> perception;
static const RegisterTask<BtCMissPerception> missPerception;
static const RegisterTask<BtCShooting> shooting;
static const RegisterTask<BtCMissShooting> missShooting;
static const RegisterTask<BtCFlee> flee;
static const RegisterTask<BtCFleeEnd> fleeEnd;
static const RegisterTask<BtCBuff> fit;
static const RegisterTask<BtCBuffFull> full;
static const RegisterTask<BtCFindDiving> findDiving;
static const RegisterTask<BtCCheckDiving> checkDiving;
static const RegisterTask<BtCSlider> slider;
static const RegisterTask<BtCSlidering> sliding;
static const RegisterTask<BtCActive> active;
