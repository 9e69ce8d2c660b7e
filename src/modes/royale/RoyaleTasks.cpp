// What robots of a battle royale look for and do beyond what all robots know. Their tasks share whom they are after:
// the asset binds `moveToEnemyTransform`.
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"
#include "fight/fighter/BasePlayerMode.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/AICache.h"
#include "modes/robots/CoordinateCalculation.h"
#include "modes/robots/RobotTasks.h"

namespace {

// Leaves height out: somebody on a roof straight above is 0 away. The circles round a robot's
// start are measured like this, the reach of its weapon with Away, where height counts.
float Flat(Vec3 one, Vec3 other) { return glm::length((one - other) * Vec3(1, 0, 1)); }
float Away(const BehaviorTree& brain, const Opponent& other) {
  return glm::distance(other->Position(), brain.Position());
}
float HpOf(const Opponent& other) { return other->PlayerInfo->Hp->GetProportion(); }
bool IsRobot(const Opponent& other) { return GameCache::IsRobot(other->PlayerInfo->UserId); }
bool HasArrived(const BehaviorTree& brain) {
  return brain.isArrived(AICache::patrolArriveDistance * AICache::patrolArriveDistance);
}
const Skill& Gun(const BehaviorTree& brain) { return brain.Fighter().attackSkill->Data; }

// Robots spare people who are nearly beaten.
bool IsWorthIt(const Opponent& other) {
  // A robot is worth it down to its last hit point, a person only above the threshold. Null is
  // allowed and gives false.
  return other && !other->PlayerInfo->Hp->IsDie() &&
         HpOf(other) > (IsRobot(other) ? 0 : AICache::attackPlayerHpThreshold);
}

}  // namespace

// Common ground of the conditions: the enemy they share, and the place where the robot was when
// its tree awoke. That place is never moved afterwards, so patrol and alert circles stay where
// they are while the robot walks about.
class BT_DTS_BaseConditional : public RobotCondition {
 public:
  Variable<Opponent> moveToEnemyTransform;
  FIELDS(moveToEnemyTransform)
  void OnAwake() override {
    RobotCondition::OnAwake();
    startPosition = mBtree->Position();
  }

 protected:
  // BT_DTS_ActDiveInk doesn't change the form back when it ends; the conditions that look for
  // somebody do it here when they start.
  void BecomePerson() { mBtree->ChangeMode(SelfMode::人形); }
  // So near where its tree began.
  bool IsInPatrolCircle(const Opponent& other, float radius) const {
    return Flat(other->Position(), startPosition) < radius;
  }
  // The first in the order of dicEnemys, not the nearest. Entries can be null, so the test that is
  // passed in has to check for that before it looks at one.
  template <class Fits>
  Opponent First(Fits fits) const {
    const auto found = std::ranges::find_if(mBtree->dicEnemys, fits);
    return found == mBtree->dicEnemys.end() ? nullptr : *found;
  }
  // Whom it found is its enemy from now on.
  bool Take(const Opponent& found) {
    // With nobody found the old enemy stays in the shared variable, and the answer is false all
    // the same. Forgetting him is left to other tasks, such as BT_DTS_IsEnemyMissingPerception.
    if (found) *moveToEnemyTransform = found;
    return static_cast<bool>(found);
  }

 private:
  Vec3 startPosition{0};
};

// Looking for somebody

// Far and wide, people first. It forgets him when there is nobody any more.
class BT_DTS_IsScopeOfAlertHasEnemy : public BT_DTS_BaseConditional {
 public:
  void OnStart() override {
    BecomePerson();
    timer = Time::Now();
  }

 protected:
  bool Holds() override {
    // Looks round once per interval, the first time a full interval after the start. In between it
    // answers with whatever the shared variable holds, which other tasks may have set or cleared.
    if (Time::Now() - timer >= AICache::scopeOfAlertCalTime) {
      timer = Time::Now();
      // Each look round also brings one point of ink.
      mBtree->Info().Ink.Add(1);
      const auto find = [this](bool robots) {
        return First([&](const Opponent& other) {
          return other && IsRobot(other) == robots && IsInPatrolCircle(other, AICache::scopeOfAlert) &&
                 HpOf(other) > AICache::attackPlayerHpThreshold;
        });
      };
      // Two passes, so that a person anywhere in the circle goes before a robot that stands
      // earlier in the list. The threshold of hit points counts for both here, unlike in
      // IsWorthIt. When both passes find nobody, null is written and the old enemy is gone.
      const Opponent person = find(false);
      *moveToEnemyTransform = person ? person : find(true);
    }
    return static_cast<bool>(*moveToEnemyTransform);
  }

 private:
  double timer = 0;
};

class BT_DTS_IsEnemyCanBePerception : public BT_DTS_BaseConditional {
 public:
  void OnStart() override { BecomePerson(); }

 protected:
  bool Holds() override {
    return Take(First(
        [this](const Opponent& other) { return IsWorthIt(other) && IsInPatrolCircle(other, AICache::patrolRadius); }));
  }
};

class BT_DTS_IsEnemyMissingPerception : public BT_DTS_BaseConditional {
 protected:
  // Measured from the place where the tree began, not from where the robot is now: an enemy next
  // to it is lost too, once both have gone far enough from there. Holds as well when there was no
  // enemy to begin with.
  bool Holds() override {
    Opponent& enemy = *moveToEnemyTransform;
    if (enemy && IsInPatrolCircle(enemy, AICache::GetPerceptionDistance())) return false;
    enemy = nullptr;
    return true;
  }
};

// Whoever comes very near, or stands within reach of its weapon and behind nothing.
class BT_DTS_IsEnemyWithinShootDistance : public BT_DTS_BaseConditional {
 public:
  void OnStart() override { BecomePerson(); }

 protected:
  bool Holds() override {
    constexpr double Pause = 0.3;
    // The search runs at most every 0.3 seconds, and the last answer stands until then. As
    // checkTimer begins at -1, the first call searches at once.
    if (Time::Now() - checkTimer < Pause) return holds;
    checkTimer = Time::Now();
    const float reach = Gun(*mBtree).AttackDistance;
    return holds = Take(First([this, reach](const Opponent& other) {
             if (!other || !BehaviorTree::IsFair(*other)) return false;
             // Very near, neither hit points nor cover matter, so a person who would be spared
             // farther off is attacked. The check for cover takes the reach squared.
             return Away(*mBtree, other) < AICache::absoluteAttackDistance ||
                    (IsWorthIt(other) &&
                     CoordinateCalculation::CheckEnemyOutsideTheShoot(*mBtree, *other, reach * reach));
           }));
  }

 private:
  double checkTimer = -1;
  bool holds = false;
};

// Whom it has found

class BT_DTS_IsCanShootDistancen : public BT_DTS_BaseConditional {
 protected:
  // Distance alone: a wall between them makes no difference here.
  bool Holds() override {
    return *moveToEnemyTransform && Away(*mBtree, *moveToEnemyTransform) < Gun(*mBtree).AttackDistance;
  }
};

class BT_DTS_IsAttackPlayerHpEnough : public BT_DTS_BaseConditional {
 protected:
  // The same exception as in BT_DTS_IsEnemyWithinShootDistance: a person below the threshold is
  // let go at a distance but fought when very near, as long as he has hit points.
  bool Holds() override {
    const Opponent& enemy = *moveToEnemyTransform;
    return enemy && HpOf(enemy) > 0 && (Away(*mBtree, enemy) < AICache::absoluteAttackDistance || IsWorthIt(enemy));
  }
};

// Chance and time

// Rolled every three seconds; a success holds for a moment.
class BT_DTS_IsProbability : public BT_DTS_BaseConditional {
 public:
  float probabilityInInspector = 0;  // 0: as the settings have it
  FIELDS_AFTER(BT_DTS_BaseConditional, probabilityInInspector)
  void OnStart() override { timer = Time::Now(); }

 protected:
  bool Holds() override {
    constexpr double Pause = 3, Lasts = 0.1;
    // A roll won at second 10 holds until just before 10.1, then the answer is false until the
    // next roll, at 13 or in the first tick after it. After a start, too, three seconds pass
    // before the first roll.
    if (const double since = Time::Now() - timer; since < Pause) return holds = holds && since < Lasts;
    timer = Time::Now();
    return holds = Random::Range(0.0f, 1.0f) <
                   (probabilityInInspector > 0 ? probabilityInInspector : AICache::actProbability);
  }

 private:
  double timer = 0;
  bool holds = false;
};

class BT_DTS_isActWaitTimeOut : public BT_DTS_BaseConditional {
 public:
  void OnStart() override { timer = Time::Now(); }

 protected:
  // The wait is drawn anew after each success, so that robots don't act in a fixed beat: a setting
  // of 2 gives waits of 2 to 7 seconds. A new start sets the clock back but keeps the wait already
  // drawn.
  bool Holds() override {
    if (Time::Now() - timer <= waitTime) return false;
    timer = Time::Now();
    waitTime = Draw();
    return true;
  }

 private:
  static float Draw() { return AICache::freeShootIntervalTimer + Random::Range(0.0f, 5.0f); }
  double timer = 0;
  float waitTime = Draw();
};

// Itself: one fact each. Hit points of the second and ink of the last are no shares.
#define FACT(Name, fact)                       \
  class Name : public BT_DTS_BaseConditional { \
   protected:                                  \
    bool Holds() override { return fact; }     \
  };                                           \
  static const RegisterTask<Name> is##Name

FACT(BT_DTS_IsAIPlayerHpEnugh, mBtree->Info().Hp->GetProportion() > AICache::evadeHpThreshold);
// Holds while fewer than 30 hit points are left: with 29 it does, with 30 it doesn't.
FACT(BT_DTS_IsHpEnough, mBtree->Info().Hp->Cur() < 30);
FACT(BT_DTS_IsInkNotFull, mBtree->Info().Ink.GetProportion() < AICache::chargeInkEnoughThreshold);
FACT(BT_DTS_IsCanDiveInk, mBtree->Info().IsSelfColor());
FACT(BT_DTS_IsInPoison, mBtree->Fighter().isDuQuan());

// Never holds; who is dry gets a drop meanwhile.
class BT_DTS_IsInkNotEnough : public BT_DTS_BaseConditional {
 protected:
  bool Holds() override {
    PropertyUtil& ink = mBtree->Info().Ink;
    // Compares the amount of ink, where BT_DTS_IsInkNotFull compares the share. The threshold of
    // the one can't be used for the other.
    if (ink.Cur < AICache::diveInkThreshold) ink.Add(1);
    return false;
  }
};

// Shooting

// A finger on the fire button: down for some seconds, up for a tick. Who stands gets a drop of ink each time, and looks
// up or down to whom he shoots at.
class BT_DTS_FireButton {
 public:
  // True when it was let go of.
  bool Press(const BehaviorTree& brain, const Opponent& enemy, bool stands) {
    // Called in every tick. One call presses, the following ones wait, and the one after the time
    // is up lets go and returns true; the next call presses again. The turn towards the enemy
    // comes before the aim, which runs along the forward axis.
    const Skill& gun = Gun(brain);
    if (enemy) brain.Fighter().RobotLookAtPos(enemy->Position());
    if (!pressed) {
      // The aim is set once for each press and isn't moved while the button is down. It starts 1.5
      // above the robot's position and goes as far ahead as the weapon reaches; without an enemy
      // it keeps this height.
      Vec3 aim = brain.Position() + Up * 1.5f + brain.Object().ForwardAxis() * gun.AttackDistance;
      if (stands) brain.Info().Ink.Add(1);
      if (enemy && stands) aim.y = enemy->Position().y + 0.5f;
      brain.Fighter().attackSkill->UserSkillStart(aim);
      pressed = Time::Now();
      return false;
    }
    // A weapon that charges is held for its QianyaoTime, any other for three of its CDTime: 0.2
    // gives 0.6 seconds.
    const bool charges = static_cast<SkillEnums>(gun.SkillEnum) == SkillEnums::XunLi;
    if (Time::Now() - *pressed <= (charges ? gun.QianyaoTime : 3 * gun.CDTime)) return false;
    Release(brain);
    return true;
  }
  // May be called with the button up, and does nothing then. Tasks that fire call it in OnEnd, so
  // that a skill which was started is also ended when the tree breaks them off in the middle.
  void Release(const BehaviorTree& brain) {
    if (pressed) brain.Fighter().attackSkill->UserSkillEnd();
    pressed.reset();
  }

 private:
  // When it went down; empty while it is up.
  std::optional<double> pressed;
};

// Tasks that walk let the OnStart and OnUpdate of BtABase run and add to them. Those that attack
// on the spot, wait, dive or give up replace OnStart, OnUpdate and OnEnd without calling the base.
class BT_DTS_BaseAction : public BtABase {
 public:
  Variable<Opponent> moveToEnemyTransform;
  FIELDS(moveToEnemyTransform)

 protected:
  // Empty, so that a task without work of its own in each tick needn't write one.
  void Step() override {}
};

// Where it stands, so many times.
class BT_DTS_ActAttack : public BT_DTS_BaseAction {
 public:
  bool isNeverStop = false;
  FIELDS_AFTER(BT_DTS_BaseAction, isNeverStop)
  void OnStart() override { stopTime = AICache::randomShootTimeInPatrol; }
  Status OnUpdate() override {
    mBtree->attacked = *moveToEnemyTransform;
    // The countdown is reached when the button was let go of, and not at all with isNeverStop.
    // With 3 shots to go, the third release brings it to 0 and ends the task. It ends with
    // Failure, never with Success, which the tree around it has to expect.
    const bool over = fire.Press(*mBtree, *moveToEnemyTransform, true) && !isNeverStop && --stopTime < 1;
    return over ? Status::Failure : Status::Running;
  }
  void OnEnd() override { fire.Release(*mBtree); }

 private:
  BT_DTS_FireButton fire;
  int stopTime = 0;  // that are left
};

// On its way to him, and then to a place round him.
class BT_DTS_ActMoveAttack : public BT_DTS_BaseAction {
 public:
  void OnStart() override {
    BT_DTS_BaseAction::OnStart();
    // From now on, so the first way leads straight to the enemy for a whole refresh interval
    // before a place round him is looked for.
    checkRefreshTime = Time::Now();
    if (*moveToEnemyTransform) mBtree->SetNavAgentDestination((*moveToEnemyTransform)->Position());
  }
  void OnEnd() override {
    fire.Release(*mBtree);
    BT_DTS_BaseAction::OnEnd();
  }

 protected:
  void Step() override {
    const Opponent& enemy = *moveToEnemyTransform;
    if (enemy && Time::Now() - checkRefreshTime > AICache::pursuitRefreshTime) {
      checkRefreshTime = Time::Now();
      const float reach = Gun(*mBtree).AttackDistance;
      const Vec3 goal = mBtree->Object().Get<NavAgent>()->Destination();
      // A goal is kept while it lies within reach of the enemy and the first thing below it isn't
      // in one of the two layers. Otherwise a new one is chosen at half the reach, which leaves
      // room for him to move before he is out of range.
      if (glm::distance(goal, enemy->Position()) > reach || IsOnFloor(goal))
        mBtree->SetNavAgentDestination(PlaceAround(enemy->Position(), reach / 2));
    }
    // Fires in each tick, with or without an enemy. As it doesn't stand, it gets no ink for this
    // and doesn't aim up or down.
    fire.Press(*mBtree, enemy, false);
  }

 private:
  static bool IsOnFloor(Vec3 place) {
    const Hit below = Physics::Ray(place, -Up, 50);
    return below && Layer(below.Object().Layer()) & (SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
  }
  // Tries 16 directions, 22.5 degrees apart, each from 20 above the enemy's height, and takes the
  // usable place that is nearest to the robot, so that it needn't run round him. Empty when none
  // is usable.
  std::optional<Vec3> PlaceAround(Vec3 enemy, float apart) const {
    constexpr int Places = 16;
    std::optional<Vec3> nearest;
    for (int i = 0; i < Places; ++i) {
      const Vec3 way = AngleAxis(360.0f / Places * static_cast<float>(i), Up) * Forward * apart;
      const auto place = CoordinateCalculation::CalcRaycastHitPath(*mBtree, enemy + way + Up * 20.0f);
      if (place &&
          (!nearest || glm::distance(*place, mBtree->Position()) < glm::distance(*nearest, mBtree->Position())))
        nearest = place;
    }
    return nearest;
  }
  BT_DTS_FireButton fire;
  double checkRefreshTime = 0;
};

class BT_DTS_ActWaitAttack : public BT_DTS_BaseAction {
 public:
  void OnStart() override { timer = Time::Now(); }
  // Keeps facing him without shooting. It succeeds when the time is up, even if there is no enemy.
  Status OnUpdate() override {
    if (*moveToEnemyTransform) mBtree->Fighter().RobotLookAtPos((*moveToEnemyTransform)->Position());
    return Time::Now() - timer < AICache::GetShootIntervalTimer() ? Status::Running : Status::Success;
  }
  void OnEnd() override {}

 private:
  double timer = 0;
};

// Ways

class BT_DTS_ActMoveTo : public BT_DTS_BaseAction {
 public:
  void OnStart() override {
    BT_DTS_BaseAction::OnStart();
    // Puts the last refresh far back, so that the first Step needn't wait, unlike in
    // BT_DTS_ActMoveAttack.
    checkRefreshTime = 0;
  }

 protected:
  void Step() override {
    if (!*moveToEnemyTransform || Time::Now() - checkRefreshTime <= AICache::pursuitRefreshTime) return;
    checkRefreshTime = Time::Now();
    mBtree->SetNavAgentDestination((*moveToEnemyTransform)->Position());
  }

 private:
  double checkRefreshTime = 0;
};

class BT_DTS_ActMoveToPosition : public BT_DTS_BaseAction {
 public:
  Variable<Vec3> moveToPos;
  FIELDS_AFTER(BT_DTS_BaseAction, moveToPos)
  void OnStart() override {
    BT_DTS_BaseAction::OnStart();
    // The place is read once, at the start: a later change of the variable counts from the next
    // start on.
    mBtree->SetNavAgentDestination(*moveToPos);
  }
  Status OnUpdate() override {
    // The base has to run for its own work in each tick, but its status is dropped: arrival alone
    // decides.
    BT_DTS_BaseAction::OnUpdate();
    return HasArrived(*mBtree) ? Status::Success : Status::Running;
  }
};

// From one place about its start to the next.
class BT_DTS_ActPatrol : public BT_DTS_BaseAction {
 public:
  void OnAwake() override {
    constexpr int Directions = 12;
    BT_DTS_BaseAction::OnAwake();
    const Vec3 here = mBtree->Position();
    // One more than there are directions: the last entry is the start itself. A direction in which
    // nothing is usable keeps the start as well, so every entry can be walked to.
    patrolPostion.assign(Directions + 1, here);
    for (size_t i = 0; i < Directions; ++i)
      for (const float share : {1.0f, 0.7f, 0.3f}) {
        // Tries the full radius first, then 0.7 and 0.3 of it: with a radius of 10, places at 10,
        // 7 and 3, and the farthest usable one stays.
        const Vec3 way = AngleAxis(360.0f / Directions * static_cast<float>(i), Up) * Forward * AICache::patrolRadius;
        const auto place = CoordinateCalculation::CalcRaycastHitPath(*mBtree, here + way * share + Up * 20.0f);
        if (!place) continue;
        patrolPostion[i] = *place;
        break;
      }
  }

 protected:
  void Step() override {
    if (HasArrived(*mBtree))
      mBtree->SetNavAgentDestination(
          patrolPostion[static_cast<size_t>(Random::Range(0, static_cast<int>(patrolPostion.size())))]);
  }

 private:
  std::vector<Vec3> patrolPostion;
};

// To and fro about where it is, so that it is hard to hit.
class BT_DTS_ActEvade : public BT_DTS_BaseAction {
 public:
  void OnStart() override {
    BT_DTS_BaseAction::OnStart();
    // The centre is kept from the start, so the steps don't add up and carry it away. Straight
    // ones are 5 long, slanting ones about 7.
    evadeCenterPos = mBtree->Position();
  }

 protected:
  void Step() override {
    constexpr float evadeDistance = 5;
    constexpr Vec3 Ways[] = {{-1, 0, 0}, {1, 0, 0}, {0, 0, -1}, {-1, 0, -1}, {1, 0, -1}};
    // Counts on Random::Range leaving out its upper end: five ways, indices 0 to 4.
    if (HasArrived(*mBtree)) mBtree->SetNavAgentDestination(evadeCenterPos + Ways[Random::Range(0, 5)] * evadeDistance);
  }

 private:
  Vec3 evadeCenterPos{0};
};

// Ink

class BT_DTS_ActDiveInk : public BT_DTS_BaseAction {
 public:
  void OnStart() override { mBtree->ChangeMode(SelfMode::墨鱼); }
  Status OnUpdate() override {
    // Per tick, not per second. It never ends by itself; the tree has to break it off.
    mBtree->Info().Ink.Add(AICache::addInkNum);
    return Status::Running;
  }
  void OnEnd() override {}
};

// Succeeds where its own ink is near; a few places in each tick.
class BT_DTS_ActSearchSelfInkArea : public RobotAction {
 public:
  Variable<Vec3> foundSelfInkArea;
  FIELDS(foundSelfInkArea)
  void OnStart() override { searchIndex = 0; }
  Status OnUpdate() override {
    constexpr int InATick = 8, Rings = 4;
    constexpr float Apart = 2.5f;  // metres between rings
    for (int i = 0; i < InATick; ++i, ++searchIndex) {
      // Each tick tries one ring of 8 directions, nearest first, at 2.5, 5, 7.5 and 10 metres; the
      // fifth tick fails. Index 10 is direction 2 on ring 2: 90 + 30 = 120 degrees, 5 metres away.
      // The 15 degrees per ring keep the places from lying in line.
      const int ring = searchIndex / InATick + 1;
      if (ring > Rings) return Status::Failure;
      const Vec3 way =
          AngleAxis(360.0f / InATick * static_cast<float>(i) + 15 * static_cast<float>(ring), Up) * Forward;
      const Vec3 place = mBtree->Position() + way * (Apart * static_cast<float>(ring));
      Vec3 ground;
      // Looks from 5 above the robot's height to 15 below it. Ink to which no path leads doesn't
      // count, and the path is worked out only where the colour is right.
      if (!mBtree->Info().CheckSpecifiedPositionisSelfColor(place + Up * 5.0f, -Up, 20, ground)) continue;
      if (!mBtree->CalculatePath(mBtree->Position(), ground)) continue;
      *foundSelfInkArea = ground;
      return Status::Success;
    }
    return Status::Running;
  }

 private:
  int searchIndex = 0;
};

// At once

// The map's farthest corner, from where it began.
class BT_DTS_ActCalMovePosForsuicide : public RobotAction {
 public:
  Variable<Vec3> _movePos;
  FIELDS(_movePos)
  void OnAwake() override {
    RobotAction::OnAwake();
    const Vec3 here = mBtree->Position();
    Vec3 farthest = here;
    for (int i = 1; i <= 4; ++i) {
      const Ref<SceneObject> corner = SceneObject::FindActive(Format("point{}", i));
      // A corner that isn't in the scene counts as the origin, and can be chosen like the others.
      const Vec3 place = corner ? corner->Position() : Vec3(0);
      if (glm::distance(place, here) > glm::distance(farthest, here)) farthest = place;
    }
    if (_movePos) *_movePos = farthest;
  }
};

class BT_DTS_ActGiveUpToAttackPlayer : public BT_DTS_BaseAction {
 public:
  void OnStart() override {}
  Status OnUpdate() override {
    *moveToEnemyTransform = nullptr;
    return Status::Success;
  }
  void OnEnd() override {}
};

class BT_DTS_ActLog : public RobotAction {
 public:
  std::string logs;
  FIELDS(logs)
};

// A task has to be registered to be found by its name in a tree, so a new class needs a line here;
// those made with FACT bring their own.
static const RegisterTask<BT_DTS_IsScopeOfAlertHasEnemy> alert;
static const RegisterTask<BT_DTS_IsEnemyCanBePerception> perception;
static const RegisterTask<BT_DTS_IsEnemyMissingPerception> missing;
static const RegisterTask<BT_DTS_IsEnemyWithinShootDistance> inReach;
static const RegisterTask<BT_DTS_IsCanShootDistancen> canShoot;
static const RegisterTask<BT_DTS_IsAttackPlayerHpEnough> worthIt;
static const RegisterTask<BT_DTS_IsProbability> probability;
static const RegisterTask<BT_DTS_isActWaitTimeOut> timeOut;
static const RegisterTask<BT_DTS_IsInkNotEnough> dry;
static const RegisterTask<BT_DTS_ActAttack> attack;
static const RegisterTask<BT_DTS_ActMoveAttack> moveAttack;
static const RegisterTask<BT_DTS_ActWaitAttack> waitAttack;
static const RegisterTask<BT_DTS_ActMoveTo> moveTo;
static const RegisterTask<BT_DTS_ActMoveToPosition> moveToPosition;
static const RegisterTask<BT_DTS_ActPatrol> patrol;
static const RegisterTask<BT_DTS_ActEvade> evade;
static const RegisterTask<BT_DTS_ActDiveInk> dive;
static const RegisterTask<BT_DTS_ActSearchSelfInkArea> search;
static const RegisterTask<BT_DTS_ActCalMovePosForsuicide> corner;
static const RegisterTask<BT_DTS_ActGiveUpToAttackPlayer> giveUp;
static const RegisterTask<BT_DTS_ActLog> writes;
