// What robots of a battle royale look for and do beyond what all robots know. There is no base to go home to, everybody
// is somebody's opponent, and outside of the zone nothing else matters.
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/AICache.h"
#include "modes/robots/RobotTasks.h"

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

Opponent Nearest(const BehaviorTree& brain, float within) {
  Opponent nearest;
  for (const Opponent& other : brain.dicEnemys)
    if (IsWorthIt(brain, other) && Away(brain, other) < (nearest ? Away(brain, nearest) : within)) nearest = other;
  return nearest;
}

}  // namespace

// Opponents

// Somebody far away: the end of a fight. It forgets him when he is gone.
class BT_DTS_IsScopeOfAlertHasEnemy : public RobotCondition {
 public:
  Variable<Opponent> moveToEnemyTransform;
  FIELDS(moveToEnemyTransform)

 protected:
  bool Holds() override {
    if (Time::Now() - timer >= AICache::scopeOfAlertCalTime) {
      timer = Time::Now();
      *moveToEnemyTransform = Nearest(*mBtree, AICache::scopeOfAlert);
    }
    return static_cast<bool>(*moveToEnemyTransform);
  }

 private:
  double timer = -1e9;
};

// Somebody near.
class BT_DTS_IsEnemyCanBePerception : public RobotCondition {
 public:
  Variable<Opponent> moveToEnemyTransform;
  FIELDS(moveToEnemyTransform)

 protected:
  bool Holds() override {
    const Opponent near = Nearest(*mBtree, AICache::patrolRadius);
    if (near) *moveToEnemyTransform = near;
    return static_cast<bool>(near);
  }
};

// He got away, or isn't worth it any more.
class BT_DTS_IsEnemyMissingPerception : public RobotCondition {
 public:
  Variable<Opponent> moveToEnemyTransform;
  FIELDS(moveToEnemyTransform)

 protected:
  bool Holds() override {
    Opponent& enemy = *moveToEnemyTransform;
    if (IsWorthIt(*mBtree, enemy) && Away(*mBtree, enemy) < AICache::GetPerceptionDistance()) return false;
    enemy = nullptr;
    return true;
  }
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
static const RegisterTask<BT_DTS_IsEnemyMissingPerception> missing;
static const RegisterTask<BT_DTS_IsProbability> probability;
static const RegisterTask<BT_DTS_IsInPoison> poison;
static const RegisterTask<BT_DTS_ActSearchSelfInkArea> search;
static const RegisterTask<BT_DTS_ActEvade> evade;
