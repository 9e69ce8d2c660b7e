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
#include "modes/robots/CoordinateCalculation.h"
#include "modes/robots/RobotTasks.h"

using Way = CoordinateCalculation;

// Overrides have to call this. Places left from an earlier run would spoil the measurement in
// PathCollection.
void BtABase::OnStart() {
  pathCollectionTimer = Time::Now();
  pathCollectionList.clear();
  isOnOffMeshLink = false;
  mBtree->SetNavAgentSpeed();
}

// The nearest ground to which a way leads from that place.
static std::optional<Vec3> GroundAbout(const BehaviorTree& brain, Vec3 from) {
  // 200 rings, 0.2 metres apart, reach 40 metres out. They are tried from the inside, so the first
  // hit lies on the nearest ring that has one.
  constexpr int Rings = 200;
  constexpr float Apart = 0.2f;
  const Vec3 here = brain.Position();
  for (int ring = 1; ring <= Rings; ++ring)
    for (const Vec3& point : Way::GetDestinationAroundPointList(here + Up, Apart * static_cast<float>(ring), 45)) {
      const Hit ground = Physics::Ray(point, -Up, 100, SettingUtil::floorRayLayer);
      // Floor alone isn't enough: it could be an island from which the robot never gets away.
      if (ground && brain.CalculatePath(from, ground.point)) return ground.point;
    }
  return {};
}

void BtABase::CollectNavMech() {
  Debuger::Log("{}AI角色被完全卡主，开始重新分配位置", mBtree->Name());
  // Asks for ground connected with its own home, so that it can at least walk back from there. If
  // there is none, it stays where it is, and a later check tries again.
  const std::optional<Vec3> ground = GroundAbout(*mBtree, mBtree->selfFuhuodian);
  const bool stands = ground && mBtree->Object().Get<NavAgent>()->Warp(*ground);
  Debuger::Log("{}重新分配位置{}", mBtree->Name(), stands ? "成功" : "失败");
}

// Half a jump would leave it in the air.
void BtABase::OnEnd() {
  // Has to be asked before the agent is stopped, while it still tells whether it is on a link.
  if (mBtree->Object().Get<NavAgent>()->OnLink()) {
    Debuger::Log("{}在跳跃点中间被切换了状态", mBtree->Name());
    CollectNavMech();
  }
  mBtree->StopNavAgent();
}

// The checks come first and Step last, so a destination that Step sets in this frame replaces one
// from FindPath. It never finishes by itself; the tree breaks it off.
Status BtABase::OnUpdate() {
  mBtree->SetNavAgentSpeedOnly();
  BaseOnUpdate();
  Step();
  return Status::Running;
}

void BtABase::BaseOnUpdate() {
  OffMechLinkOffCondition();
  PathCollection();
}

void BtABase::OffMechLinkOffCondition() {
  constexpr double BeforeJump = 0.2;
  NavAgent& agent = *mBtree->Object().Get<NavAgent>();
  // Holds the agent briefly at the foot of a jump. Entering a link at 10.0 s stops it, and the
  // first update after 10.2 lets it go. Leaving the link stops it once more, but stopTimer still
  // holds the old moment, so the next update frees it.
  if (agent.Stopped() && Time::Now() - stopTimer > BeforeJump) agent.SetStopped(false);
  if (agent.OnLink() == isOnOffMeshLink) return;
  isOnOffMeshLink = agent.OnLink();
  agent.SetStopped(true);
  if (isOnOffMeshLink) stopTimer = Time::Now();
}

// From where it was first to the middle of where it has been since.
static Vec3 WayFrom(const std::vector<Vec3>& places) { return Way::CalcAveVector3(places) - places[0]; }

void BtABase::PathCollection() {
  // Ten places, 0.2 s apart, make a check about every two seconds. Compared is the squared
  // distance from the first place to their middle: steps of 0.1 metres put the middle at 0.45,
  // squared about 0.2, which is fast enough. Below 0.06 (some 0.24 metres) it is slow, below 0.001
  // (some 3 centimetres) stuck.
  constexpr double Pause = 0.2;
  constexpr size_t Places = 10;
  constexpr float Stuck = 0.001f, Slow = 0.06f;  // square metres
  if (Time::Now() - pathCollectionTimer < Pause) return;
  pathCollectionTimer = Time::Now();
  const NavAgent& agent = *mBtree->Object().Get<NavAgent>();
  // On a link it is off the mesh by right; only without either does it have to be moved at once.
  if (!agent.OnMesh() && !agent.OnLink()) {
    Debuger::LogError("{}当前AI不在导航位网格位置上", mBtree->Name());
    CollectNavMech();
  }
  pathCollectionList.push_back(mBtree->Position());
  if (pathCollectionList.size() < Places) return;
  // Empties the list even if nothing comes of the check, so the next one starts with fresh places.
  const Vec3 way = WayFrom(std::exchange(pathCollectionList, {}));
  if (mBtree->isArrived(0.3f) || glm::dot(way, way) >= Slow) return;  // who is there may stay
  // Hardly any movement gets it warped; a slow one only gets it another way to walk.
  glm::dot(way, way) < Stuck ? CollectNavMech() : FindPath();
}

void BtABase::FindPath() {
  const Vec3 back = -mBtree->Object().ForwardAxis();
  // Somewhere in the half circle behind it, 3 to 10 metres away, since whatever holds it up is
  // likely ahead.
  mBtree->SetNavAgentDestination(
      Way::GetNavAgentPointFromVector(*mBtree, back, Random::Range(-90.0f, 90.0f), Random::Range(3.0f, 10.0f)));
  Debuger::Log("{}AI角色被小卡，可以在移动范围内移动，开始重新分配位置", mBtree->Name());
}

namespace {

bool IsBrush(const BehaviorTree& brain) {
  // A robot may have no weapon yet, which counts as no brush.
  const Item* const weapon = brain.Info().PWeapon;
  return weapon && static_cast<TbItemSubType2>(weapon->Subtype2) == TbItemSubType2::刷子;
}
// A random turn to either side, up to moveSector degrees.
float Sector() { return Random::Range(-1.0f, 1.0f) * static_cast<float>(AICache::moveSector); }

// Homewards, in steps that don't give it away.
void StepHome(BehaviorTree& brain) {
  constexpr int Tries = 10;
  // Plans only at the end of a step; otherwise it would turn about in each frame.
  if (!brain.isArrived(0.3f)) return;
  const Vec3 way = brain.selfFuhuodian - brain.Position();
  // Close to home it goes straight there. This also keeps Normalise below from getting a way of no
  // length.
  if (glm::length(way) < AICache::perceiveDistatnce) return brain.SetNavAgentDestination(brain.selfFuhuodian);
  for (int i = 0; i < Tries; ++i) {
    const float step = Random::Range(AICache::distanceOnce - 3, AICache::distanceOnce);
    const Vec3 next = brain.Position() + AngleAxis(Sector(), Up) * Normalise(way) * step;
    // Probed from 50 above, so that ground higher than the robot is found too. If ten tries fail,
    // it has no new goal, is still arrived and tries again on the next update.
    const auto place = Way::CalcRaycastHitPath(brain, next + Up * 50.0f);
    if (place) return brain.SetNavAgentDestination(place);
  }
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
  if (!mBtree->isArrived(0.3f)) return;
  const float about = AICache::distanceOnce * 1.6f;
  const auto goal = IMode::Instance ? IMode::Instance->Goal(mBtree->Fighter()) : std::nullopt;
  // A goal from the mode that can't be reached leaves next empty, and the random step below takes
  // over, just as when the map has no route point to offer.
  std::optional<Vec3> next = goal ? Way::CalcRaycastHitPath(*mBtree, *goal + Up * 10.0f)
                                  : mBtree->GetNearestPointFromList(mBtree->enemyFuhuodian);
  if (!next) {
    const Vec3 way = mBtree->enemyFuhuodian - mBtree->Position();
    // Far off, it takes one step roughly towards the opponents' side. Within 1.6 steps of it any
    // direction will do, and the steps are longer, so it roams there instead of pressing on to a
    // single point. With a distanceOnce of 10 that begins at 16 metres.
    const bool there = glm::length(way) < about;
    next = Way::GetNavAgentPointFromVector(*mBtree, way, there ? Random::Range(-180.0f, 180.0f) : Sector(),
                                           there ? about : AICache::distanceOnce);
  }
  mBtree->SetNavAgentDestination(next);
}

// After an opponent. It looks about twice a second whether he has gone on.
class BtAPursuit : public BtABase {
 public:
  Variable<Opponent> enemyTrans;
  FIELDS(enemyTrans)
  void OnStart() override {
    BtABase::OnStart();
    Watch();
  }

 protected:
  // Called with each new plan, so that the opponent's movement is measured from then on and not
  // from before.
  void Watch() {
    enemyPosOffsetTimer = Time::Now();
    enemyPosOffsetList.clear();
  }
  // Needs an opponent, so callers test for one first. True only in the update that takes the fifth
  // look, and only if he moved enough: at 5 metres a second the looks lie at 0, 0.5, 1, 1.5 and 2,
  // their middle is 1 from the first, and 1 exceeds the 0.64 of BtAMoveToEnemy. Then it starts
  // over.
  bool RobotRankEnemyPosOffset(float sqrDistance) {
    constexpr double Pause = 0.1;
    constexpr size_t Looks = 5;
    if (Time::Now() - enemyPosOffsetTimer <= Pause) return false;
    enemyPosOffsetTimer = Time::Now();
    enemyPosOffsetList.push_back((*enemyTrans)->Position());
    if (enemyPosOffsetList.size() < Looks) return false;
    const Vec3 way = WayFrom(std::exchange(enemyPosOffsetList, {}));
    return glm::dot(way, way) > sqrDistance;
  }
  // Well inside the reach, so that he is still in it after a few steps: 6 metres for a weapon of
  // 10.
  float AttackDistance() const { return mBtree->Fighter().attackSkill->Data.AttackDistance * 0.6f; }

 private:
  std::vector<Vec3> enemyPosOffsetList;
  double enemyPosOffsetTimer = 0;
};

// So near that it can hit.
class BtAMoveToEnemy : public BtAPursuit {
 protected:
  void Step() override {
    constexpr int Tries = 20;
    // Plans anew when it has arrived or when he has gone on by more than 0.8 metres; in between it
    // keeps its path.
    if (!*enemyTrans || !(mBtree->isArrived(0.02f) || RobotRankEnemyPosOffset(0.64f))) return;
    Watch();
    mBtree->SetNavAgentDestination(
        Way::GetNavAgentPointAround(*mBtree, (*enemyTrans)->Position(), AttackDistance(), Tries));
  }
};

// About whom it shoots at. Beginners stand still for that; brushes have to be near.
class BtAShootingMove : public BtAPursuit {
 public:
  void OnStart() override {
    BtAPursuit::OnStart();
    timer = Time::Now();
  }
  // Replaces the base's update, so no check for links or for being stuck runs while it shoots.
  Status OnUpdate() override {
    Step();
    return Status::Running;
  }

 protected:
  void Step() override {
    constexpr double Pause = 0.5;
    constexpr int Apart = 15;  // degrees
    if (!*enemyTrans || !(mBtree->robotAttenPara.isCanMoveAttack || IsBrush(*mBtree))) return;
    const Vec3 enemy = (*enemyTrans)->Position(), way = (enemy - mBtree->Position()) * Vec3(1, 0, 1);
    // Turned to him in each update, wherever its path leads. Straight above or below him there is
    // no direction, hence the test.
    if (way != Vec3(0)) mBtree->Object().SetRotation(LookRotation(way));
    mBtree->SetNavAgentSpeedOnly();
    const bool waits = !mBtree->isArrived(0.02f) || Time::Now() - timer <= Pause;
    // Moves on when it has arrived and half a second has passed, or earlier if he has gone more
    // than 0.2 metres.
    if (waits && !RobotRankEnemyPosOffset(0.04f)) return;
    Watch();
    timer = Time::Now();
    mBtree->SetNavAgentDestination(Way::GetFitNavAgentPoint(*mBtree, enemy, GetMoveDistance(), Apart, enemy.y + 2));
  }

 private:
  float GetMoveDistance() const {
    if (IsBrush(*mBtree)) return Random::Range(0.0f, 0.5f);
    const float apart = glm::distance((*enemyTrans)->Position(), mBtree->Position());
    // Keeps its present distance, but no more than 60 percent of its reach and no less than 4
    // metres, then up to a tenth closer. With a reach of 10 it goes from 9 metres to between 5.4
    // and 6, and from 2 metres back to between 3.6 and 4.
    return std::max(4.0f, std::min(apart, AttackDistance())) * Random::Range(0.9f, 1.0f);
  }
  double timer = 0;
};

class BtAMoveToPos : public BtABase {
 public:
  Variable<Vec3> specifyMovingPosition;
  FIELDS(specifyMovingPosition)
  void OnStart() override {
    BtABase::OnStart();
    // Far in the past, so that the first step plans at once, also when the task starts again.
    planned = -1e9;
  }

 protected:
  void Step() override {
    constexpr double Pause = 3;
    // Repeating it every 3 s picks up a changed position and brings it back on its way after
    // FindPath led it elsewhere.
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
    // The list is tested first, because back() must not be called on an empty one.
    if (!mBtree->dicEnemys.empty() && mBtree->isArrived(0.02f))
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
    // Asked in each update, as the colour under it changes while it runs.
    mBtree->ChangeMode(mBtree->Info().IsSelfColor() ? SelfMode::墨鱼 : SelfMode::人形);
    if (mBtree->isArrived(0.03f)) SetFlee();
  }

 private:
  void SetFlee() {
    constexpr int Tries = 15;
    const Vec3 here = mBtree->Position();
    // Near home that is the best refuge, whoever is about.
    if (glm::distance(here, mBtree->selfFuhuodian) < AICache::perceiveDistatnce)
      return mBtree->SetNavAgentDestination(mBtree->selfFuhuodian);
    Opponent nearest;
    for (const Opponent& other : mBtree->dicEnemys)
      if (other && BehaviorTree::IsFair(*other) &&
          (!nearest || glm::distance(other->Position(), here) < glm::distance(nearest->Position(), here)))
        nearest = other;
    // With nobody to flee from it keeps its goal and looks again once it has arrived.
    if (!nearest) return;
    // The angle counts from the way to the opponent: 180 is straight away from him, and the 60
    // degrees on either side of him are left out.
    mBtree->SetNavAgentDestination(
        Way::GetNavAgentPointFromVector(*mBtree, nearest->Position() - here, Random::Range(60.0f, 300.0f),
                                        Random::Range(AICache::fleeDistatnce / 2, AICache::fleeDistatnce), Tries));
  }
};

class BtABackFuhuodian : public BtABase {
 public:
  FIELDS()

 protected:
  // Moves like BtAMoveBack, but with the base's checks for links and for being stuck.
  void Step() override { StepHome(*mBtree); }
};

// Likewise, whether it gets on or not.
class BtAMoveBack : public RobotAction {
 public:
  FIELDS()
  void OnStart() override { mBtree->SetNavAgentSpeed(); }
  Status OnUpdate() override {
    StepHome(*mBtree);
    return Status::Running;
  }
  void OnEnd() override { mBtree->StopNavAgent(); }
};

// Back onto the mesh, from wherever something threw it.
class BtAFindNavPos : public RobotAction {
 public:
  FIELDS()
  Status OnUpdate() override {
    NavAgent& agent = *mBtree->Object().Get<NavAgent>();
    // Who is on the mesh already isn't moved, and the task succeeds either way, so a sequence goes
    // on after it.
    if (!agent.OnMesh()) agent.Warp(OnWayHome());
    return Status::Success;
  }

 private:
  // The first of twenty steps that has ground; without any the nearest place, or it would stay where it is.
  Vec3 OnWayHome() const {
    constexpr int Steps = 20;
    constexpr float Near = 40;
    const Vec3 here = mBtree->Position(), home = mBtree->selfFuhuodian;
    for (int i = 1; i <= Steps; ++i) {
      // The twentieth probe is home itself. The cast matters: whole numbers would divide to 0
      // until the last step. From 20 metres away the probes lie a metre apart.
      const Vec3 probe = glm::mix(here, home, static_cast<float>(i) / Steps);
      const Hit ground = Physics::Ray(probe, -Up, 100, SettingUtil::floorRayLayer);
      if (ground && mBtree->CalculatePath(ground.point, home)) return ground.point;
    }
    return Nav::Sample(here, Near).value_or(home);
  }
};

// Dropped among its opponents' ways, where it stands for a moment.
class BtAOnNavMechCollect : public RobotAction {
 public:
  FIELDS()
  void OnStart() override {
    constexpr float Above = 2;
    began = Time::Now();
    // Off before the body is placed, or the agent could pull it back to the mesh.
    mBtree->DisableNavAgent();
    const std::optional<Vec3> ground = GroundAbout(*mBtree, mBtree->enemyFuhuodian);
    // Without ground it waits out its time where it is; began is set already, and OnEnd gives the
    // agent back.
    if (!ground) return;
    mBtree->Object().SetPosition(*ground + Up * Above);
    mBtree->Fighter().mCharactrerController->SetEnabled(true);
  }
  Status OnUpdate() override { return Time::Now() - began > 1.5 ? Status::Success : Status::Running; }
  void OnEnd() override {
    mBtree->Fighter().mCharactrerController->SetEnabled(false);
    mBtree->EnableNavMeshAgent(true);
  }

 private:
  double began = 0;
};

// Fails when that took too long.
class BtAOnNavMech : public RobotAction {
 public:
  FIELDS()
  void OnStart() override { began = Time::Now(); }
  // Never succeeds by itself: within the 1.5 s the tree has to leave it for another reason.
  Status OnUpdate() override { return Time::Now() - began > 1.5 ? Status::Failure : Status::Running; }

 private:
  double began = 0;
};

// BtAPursuit has no entry, as it serves only as a base for the two tasks that follow an opponent.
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
