// Where robots go: on patrol, after opponents, around them while they shoot, away from them, home.
#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/Item.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/flow/IMode.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/AICache.h"
#include "modes/robots/RobotTasks.h"

void BtABase::OnStart() {
  sampled = Time::Now();
  sample = mBtree->Position();
  mBtree->SetNavAgentSpeed();
}

// From where a way leads home.
void BtABase::CollectNavMech() {
  Debuger::Log("{}AI角色被完全卡主，开始重新分配位置", mBtree->Name());
  constexpr float Step = 0.2f;
  constexpr int Rings = 200, Directions = 8;
  NavAgent& agent = *mBtree->Object().Get<NavAgent>();
  const Vec3 here = mBtree->Position();
  for (int i = 0; i < Rings * Directions; ++i) {
    const float turn = 45 * static_cast<float>(i % Directions), away = Step * static_cast<float>(i / Directions + 1);
    const Hit ground =
        Physics::Ray(here + AngleAxis(turn, Up) * Forward * away + Up, -Up, 100, SettingUtil::floorRayLayer);
    if (!ground || !Nav::Reachable(mBtree->selfFuhuodian, ground.point, agent.mask)) continue;
    const bool stands = agent.Warp(ground.point);
    Debuger::Log("{}重新分配位置{}", mBtree->Name(), stands ? "成功" : "失败");
    if (stands) return;
  }
}

// Half a jump would leave it in the air.
void BtABase::OnEnd() {
  if (mBtree->Object().Get<NavAgent>()->OnLink()) {
    Debuger::Log("{}在跳跃点中间被切换了状态", mBtree->Name());
    CollectNavMech();
  }
  mBtree->StopNavAgent();
}

Status BtABase::OnUpdate() {
  constexpr double Pause = 2, BeforeJump = 0.2;
  constexpr float Stuck = 0.03f, Slow = 0.25f;  // metres in that time
  mBtree->SetNavAgentSpeed();
  NavAgent& agent = *mBtree->Object().Get<NavAgent>();
  if (!std::exchange(isOnOffMeshLink, agent.OnLink()) && agent.OnLink()) stopTimer = Time::Now();
  agent.SetStopped(Time::Now() - stopTimer < BeforeJump);
  if (Time::Now() - sampled > Pause) {
    const Vec3 place = mBtree->Position();
    const float way = mBtree->isArrived(1) ? Slow : glm::distance(place, sample);
    sampled = Time::Now();
    sample = place;
    const bool isOff = !agent.OnMesh() && !agent.OnLink();
    if (isOff) Debuger::LogError("{}当前AI不在导航位网格位置上", mBtree->Name());
    if (way < Stuck || isOff) CollectNavMech();
    if (way < Slow) {
      Debuger::Log("{}AI角色被小卡，可以在移动范围内移动，开始重新分配位置", mBtree->Name());
      const Vec3 back = -mBtree->Object().ForwardAxis();
      mBtree->SetNavAgentDestination(
          mBtree->GetNavAgentPointFromVector(back, Random::Range(-90.0f, 90.0f), Random::Range(3.0f, 10.0f)));
      return Status::Running;
    }
  }
  Step();
  return Status::Running;
}

namespace {

float Reach(const BehaviorTree& brain) { return brain.Fighter().attackSkill->Data.AttackDistance; }
bool IsBrush(const BehaviorTree& brain) {
  const Item* const weapon = brain.Info().PWeapon;
  return weapon && static_cast<TbItemSubType2>(weapon->Subtype2) == TbItemSubType2::刷子;
}
float Sector() { return Random::Range(-1.0f, 1.0f) * static_cast<float>(AICache::moveSector); }

// Homewards, in steps that don't give it away.
void StepHome(BehaviorTree& brain) {
  constexpr float Straight = 25, Arrived = 0.6f;
  if (!brain.isArrived(Arrived)) return;
  const Vec3 way = brain.selfFuhuodian - brain.Position();
  if (glm::length(way) < Straight) return brain.SetNavAgentDestination(brain.selfFuhuodian);
  brain.SetNavAgentDestination(
      brain.GetNavAgentPointFromVector(way, Sector(), Random::Range(AICache::distanceOnce - 3, AICache::distanceOnce)));
}

}  // namespace

// Where the mode leads it; else to the opponents' side, by the map's route points where it has some, and about there.
class BtAPatrol : public BtABase {
 public:
  FIELDS()

 protected:
  void Step() override;
};

void BtAPatrol::Step() {
  constexpr float Arrived = 1;
  const float about = AICache::distanceOnce * 1.6f;
  if (!mBtree->isArrived(Arrived)) return;
  const auto goal = IMode::Instance ? IMode::Instance->Goal(mBtree->Fighter()) : std::nullopt;
  std::optional<Vec3> next = goal ? mBtree->WayTo(*goal) : mBtree->GetNearestPointFromList(mBtree->enemyFuhuodian);
  if (!next) {
    const Vec3 way = mBtree->enemyFuhuodian - mBtree->Position();
    next = glm::length(way) < about ? mBtree->GetNavAgentPointFromVector(way, Random::Range(-180.0f, 180.0f), about)
                                    : mBtree->GetNavAgentPointFromVector(way, Sector(), AICache::distanceOnce);
  }
  mBtree->SetNavAgentDestination(next);
}

// So near that it can hit.
class BtAMoveToEnemy : public BtABase {
 public:
  Variable<Opponent> enemyTrans;
  FIELDS(enemyTrans)

 protected:
  void Step() override {
    constexpr double Pause = 0.5;
    constexpr float Near = 0.6f;  // of its reach
    if (!*enemyTrans || Time::Now() - planned < Pause) return;
    planned = Time::Now();
    const Vec3 enemy = (*enemyTrans)->Position(), way = mBtree->Position() - enemy;
    const float apart = std::min(glm::length(way), IsBrush(*mBtree) ? 0.5f : Reach(*mBtree) * Near);
    const auto point = mBtree->WayTo(enemy + AngleAxis(Sector(), Up) * Normalise(way) * apart);
    mBtree->SetNavAgentDestination(point ? point : mBtree->WayTo(enemy));
  }

 private:
  double planned = -1e9;
};

// Sideways around whom it shoots at. Beginners stand still for that; brushes have to be near.
class BtAShootingMove : public BtABase {
 public:
  Variable<Opponent> enemyTrans;
  FIELDS(enemyTrans)

 protected:
  void Step() override {
    constexpr double Pause = 0.8;
    const bool brush = IsBrush(*mBtree);
    if (!*enemyTrans || !(mBtree->robotAttenPara.isCanMoveAttack || brush)) return mBtree->StopNavAgent();
    Face((*enemyTrans)->Position());
    if (Time::Now() - planned < Pause) return;
    planned = Time::Now();
    const Vec3 enemy = (*enemyTrans)->Position(), way = mBtree->Position() - enemy;
    const float apart =
        brush ? Random::Range(0.0f, 0.5f)
              : std::max(4.0f, std::min(glm::length(way), Reach(*mBtree) * 0.6f)) * Random::Range(0.9f, 1.0f);
    mBtree->SetNavAgentDestination(
        mBtree->WayTo(enemy + AngleAxis(Random::Range(-45.0f, 45.0f), Up) * Normalise(way) * apart));
  }

 private:
  void Face(Vec3 enemy) {
    SceneObject& body = mBtree->Object();
    const Vec3 way = (enemy - body.Position()) * Vec3(1, 0, 1);
    if (glm::length(way) > 0.01f)
      body.SetRotation(RotateTowards(body.Rotation(), LookRotation(way), 360 * Time::Delta()));
  }
  double planned = -1e9;
};

class BtAMoveToPos : public BtABase {
 public:
  Variable<Vec3> specifyMovingPosition;
  FIELDS(specifyMovingPosition)

 protected:
  void Step() override {
    constexpr double Pause = 3;
    if (Time::Now() - planned < Pause) return;
    planned = Time::Now();
    mBtree->SetNavAgentDestination(*specifyMovingPosition);
  }

 private:
  double planned = -1e9;
};

// After the last opponent, wherever he goes: for whoever tries out a map.
class BtAMoveTest : public BtABase {
 public:
  FIELDS()

 protected:
  void Step() override {
    if (!mBtree->dicEnemys.empty() && mBtree->isArrived(0.3f))
      mBtree->SetNavAgentDestination(mBtree->dicEnemys.back()->Position());
  }
};

// Away from the nearest opponent, as an ink-fish where its own ink is.
class BtAFlee : public BtABase {
 public:
  FIELDS()
  void OnStart() override {
    BtABase::OnStart();
    SetFlee();
  }
  void OnEnd() override {
    BtABase::OnEnd();
    mBtree->ChangeMode(SelfMode::人形);
  }

 protected:
  void Step() override {
    mBtree->ChangeMode(mBtree->Info().IsSelfColor() ? SelfMode::墨鱼 : SelfMode::人形);
    if (mBtree->isArrived(0.5f)) SetFlee();
  }

 private:
  void SetFlee() {
    constexpr float NearHome = 25;
    const Vec3 here = mBtree->Position();
    if (glm::distance(here, mBtree->selfFuhuodian) < NearHome)
      return mBtree->SetNavAgentDestination(mBtree->selfFuhuodian);
    Opponent nearest;
    for (const Opponent& other : mBtree->dicEnemys)
      if (other && BehaviorTree::IsFair(*other) &&
          (!nearest || glm::distance(other->Position(), here) < glm::distance(nearest->Position(), here)))
        nearest = other;
    if (!nearest) return;
    mBtree->SetNavAgentDestination(
        mBtree->GetNavAgentPointFromVector(nearest->Position() - here, Random::Range(60.0f, 300.0f),
                                           Random::Range(AICache::fleeDistatnce / 2, AICache::fleeDistatnce)));
  }
};

class BtABackFuhuodian : public BtABase {
 public:
  FIELDS()

 protected:
  void Step() override { StepHome(*mBtree); }
};

class BtAMoveBack : public BtABackFuhuodian {
 public:
  FIELDS()
};

// Back onto the mesh, from wherever something threw it.
class BtAFindNavPos : public RobotAction {
 public:
  FIELDS()
  Status OnUpdate() override {
    constexpr float Near = 40;
    if (!mBtree->Object().Get<NavAgent>()->OnMesh()) mBtree->Object().Get<NavAgent>()->Warp(Nearest(Near));
    return Status::Success;
  }

 private:
  Vec3 Nearest(float within) const { return Nav::Sample(mBtree->Position(), within).value_or(mBtree->selfFuhuodian); }
};

// The same, and it stands there for a moment.
class BtAOnNavMechCollect : public BtAFindNavPos {
 public:
  FIELDS()
  void OnStart() override {
    began = Time::Now();
    BtAFindNavPos::OnUpdate();
  }
  Status OnUpdate() override { return Time::Now() - began > 1.5 ? Status::Success : Status::Running; }

 private:
  double began = 0;
};

// Fails when that took too long.
class BtAOnNavMech : public RobotAction {
 public:
  FIELDS()
  void OnStart() override { began = Time::Now(); }
  Status OnUpdate() override { return Time::Now() - began > 1.5 ? Status::Failure : Status::Running; }

 private:
  double began = 0;
};

static const RegisterTask<BtAPatrol> patrol;
static const RegisterTask<BtAMoveToEnemy> pursue;
static const RegisterTask<BtAShootingMove> circle;
static const RegisterTask<BtAMoveToPos> go;
static const RegisterTask<BtAMoveTest> test;
static const RegisterTask<BtAFlee> flee;
static const RegisterTask<BtABackFuhuodian> home;
static const RegisterTask<BtAMoveBack> back;
static const RegisterTask<BtAFindNavPos> find;
static const RegisterTask<BtAOnNavMechCollect> collect;
static const RegisterTask<BtAOnNavMech> onMesh;
