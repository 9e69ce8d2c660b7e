// What robots of a battle royale look for and do beyond what all robots know. There is no base to go home to, everybody
// is somebody's opponent, and outside of the zone nothing else matters.
#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/AICache.h"
#include "modes/robots/RobotTasks.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DtsReferee.h"

namespace {

float Away(const BehaviorTree& brain, const Opponent& other) {
  return glm::distance(other->Position(), brain.Position());
}

// Robots spare people who are nearly beaten, unless those come close.
bool IsWorthIt(const BehaviorTree& brain, const Opponent& other) {
  if (!other || !BehaviorTree::IsFair(*other) || other->PlayerInfo->ORoomUserInfo->HpDieState != DieState::未死亡)
    return false;
  return other->PlayerInfo->ORoomUserInfo->isRobot || Away(brain, other) < AICache::absoluteAttackDistance ||
         other->PlayerInfo->Hp->GetProportion() > AICache::attackPlayerHpThreshold;
}

// Who isn't behind a wall, nor behind its back, nor still in his own ink.
bool Notices(const BehaviorTree& brain, const Opponent& other) {
  constexpr float Hears = 12, Forgotten = 3;  // metres, seconds
  const Vec3 way = other->Position() - brain.Position();
  const bool isAhead = glm::dot(way, brain.Object().ForwardAxis()) > 0 || glm::length(way) < Hears;
  return isAhead && other->PlayerInfo->PlayerMode->GetCuttlefishHideTime() < Forgotten && brain.Sees(*other);
}

Opponent Nearest(const BehaviorTree& brain, float within, bool (*fits)(const BehaviorTree&, const Opponent&)) {
  Opponent nearest;
  for (const Opponent& other : brain.dicEnemys)
    if (IsWorthIt(brain, other) && Away(brain, other) < (nearest ? Away(brain, nearest) : within) && fits(brain, other))
      nearest = other;
  return nearest;
}

bool Anybody(const BehaviorTree&, const Opponent&) { return true; }

}  // namespace

// Opponents

// Somebody far away, wherever he hides: once few are left. It forgets him when he is gone.
class BT_DTS_IsScopeOfAlertHasEnemy : public RobotCondition {
 public:
  Variable<Opponent> moveToEnemyTransform;
  FIELDS(moveToEnemyTransform)

 protected:
  bool Holds() override {
    if (Time::Now() - timer >= AICache::scopeOfAlertCalTime) {
      timer = Time::Now();
      *moveToEnemyTransform = DtsReferee::AreFewLeft() ? Nearest(*mBtree, AICache::scopeOfAlert, Anybody) : nullptr;
    }
    return static_cast<bool>(*moveToEnemyTransform);
  }

 private:
  double timer = -1e9;
};

// Somebody whom it sees.
class BT_DTS_IsEnemyCanBePerception : public RobotCondition {
 public:
  Variable<Opponent> moveToEnemyTransform;
  FIELDS(moveToEnemyTransform)

 protected:
  bool Holds() override {
    constexpr float First = 4, Each = 9;  // metres: each time that the zone shrinks they look farther
    // Asked twice when it breaks something else off, it says the same.
    if (Time::Now() - timer < AICache::scopeOfAlertCalTime) return sees;
    timer = Time::Now();
    const auto shrinks = static_cast<float>(DTSNarrowSafetyRangeManager::Now().shrinks);
    const Opponent near = Nearest(*mBtree, std::min(AICache::patrolRadius, First + Each * shrinks), Notices);
    if (near) *moveToEnemyTransform = near;
    return sees = static_cast<bool>(near);
  }

 private:
  double timer = -1e9;
  bool sees = false;
};

// Somebody at whom it has to shoot while it looks for things: he hit it or a mate beside it, or comes too near.
class BT_DTS_IsEnemyWithinShootDistance : public RobotCondition {
 public:
  Variable<Opponent> moveToEnemyTransform;
  FIELDS(moveToEnemyTransform)

 protected:
  bool Holds() override {
    constexpr double Angry = 5;   // seconds
    constexpr float Beside = 25;  // metres
    known.resize(mBtree->dicFriends.size() + 1);
    Watch(mBtree->Fighter(), known.back());
    for (size_t i = 0; i < mBtree->dicFriends.size(); ++i)
      if (const Opponent& mate = mBtree->dicFriends[i]; mate && Away(*mBtree, mate) < Beside) Watch(*mate, known[i]);
    const Opponent who = Time::Now() - hitAt < Angry ? GameCache::GetPlayerPCM(hitter) : nullptr;
    const bool isInReach = IsWorthIt(*mBtree, who) &&
                           Away(*mBtree, who) < mBtree->Fighter().attackSkill->Data.AttackDistance &&
                           mBtree->Sees(*who);
    const Opponent found = isInReach ? who : Nearest(*mBtree, AICache::absoluteAttackDistance, Notices);
    if (found) *moveToEnemyTransform = found;
    return static_cast<bool>(found);
  }

 private:
  void Watch(const PlayerControllerManager& fighter, float& before) {
    const float hp = fighter.PlayerInfo->Hp->Cur();
    if (hp >= std::exchange(before, hp) || fighter.isDuQuan()) return;
    hitAt = Time::Now();
    hitter = fighter.PlayerInfo->AttackID();
  }
  std::vector<float> known;  // hit points: of mates, and its own
  double hitAt = -1e9;
  int hitter = 0;
};

// He got away, out of sight for some seconds, or isn't worth it any more.
class BT_DTS_IsEnemyMissingPerception : public RobotCondition {
 public:
  Variable<Opponent> moveToEnemyTransform;
  FIELDS(moveToEnemyTransform)
  void OnStart() override { seenAt = Time::Now(); }

 protected:
  bool Holds() override {
    constexpr double Remembers = 5;
    Opponent& enemy = *moveToEnemyTransform;
    if (IsWorthIt(*mBtree, enemy) && Away(*mBtree, enemy) < AICache::GetPerceptionDistance()) {
      if (mBtree->Sees(*enemy)) seenAt = Time::Now();
      if (Time::Now() - seenAt < Remembers) return false;
    }
    enemy = nullptr;
    return true;
  }

 private:
  double seenAt = 0;
};

// Itself

// Rolled every three seconds.
class BT_DTS_IsProbability : public RobotCondition {
 public:
  float probabilityInInspector = 0;  // 0: as the settings have it
  FIELDS(probabilityInInspector)

 protected:
  bool Holds() override {
    constexpr double Pause = 3;
    if (Time::Now() - timer < Pause) return holds;
    timer = Time::Now();
    const float chance = probabilityInInspector > 0 ? probabilityInInspector : AICache::actProbability;
    return holds = Random::Range(0.0f, 1.0f) < chance;
  }

 private:
  double timer = -1e9;
  bool holds = false;
};

class BT_DTS_IsInPoison : public RobotCondition {
 public:
  FIELDS()

 protected:
  bool Holds() override { return mBtree->Fighter().isDuQuan(); }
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
      const int ring = searchIndex / InATick + 1;
      if (ring > Rings) return Status::Failure;
      const Vec3 way =
          AngleAxis(360.0f / InATick * static_cast<float>(i) + 15 * static_cast<float>(ring), Up) * Forward;
      const Vec3 place = mBtree->Position() + way * (Apart * static_cast<float>(ring));
      Vec3 ground;
      if (!mBtree->Info().CheckSpecifiedPositionisSelfColor(place + Up * 5.0f, -Up, 20, ground)) continue;
      if (!mBtree->WayTo(ground)) continue;
      *foundSelfInkArea = ground;
      return Status::Success;
    }
    return Status::Running;
  }

 private:
  int searchIndex = 0;
};

// To and fro about where it is, so that it is hard to hit.
class BT_DTS_ActEvade : public BtABase {
 public:
  FIELDS()
  void OnStart() override {
    BtABase::OnStart();
    evadeCenterPos = mBtree->Position();
    Evade();
  }

 protected:
  void Step() override {
    if (mBtree->IsArrived(0.5f)) Evade();
  }

 private:
  void Evade() {
    constexpr float Distance = 5;
    mBtree->SetNavAgentDestination(
        mBtree->WayTo(evadeCenterPos + AngleAxis(Random::Range(0.0f, 360.0f), Up) * Forward * Distance));
  }
  Vec3 evadeCenterPos{0};
};

static const RegisterTask<BT_DTS_IsScopeOfAlertHasEnemy> alert;
static const RegisterTask<BT_DTS_IsEnemyCanBePerception> perception;
static const RegisterTask<BT_DTS_IsEnemyWithinShootDistance> defence;
static const RegisterTask<BT_DTS_IsEnemyMissingPerception> missing;
static const RegisterTask<BT_DTS_IsProbability> probability;
static const RegisterTask<BT_DTS_IsInPoison> poison;
static const RegisterTask<BT_DTS_ActSearchSelfInkArea> search;
static const RegisterTask<BT_DTS_ActEvade> evade;
