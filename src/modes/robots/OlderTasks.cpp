// An older set of tasks. What its robots are about stands in a text that they share: "Seek", "Attack" or "Ink". Hit
// points and ink are amounts here, not shares.
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/CoordinateCalculation.h"
#include "modes/robots/RobotTasks.h"

namespace {

// Between the two, MyHP, MyInk and MySneak leave flag or form as it was, so that a value wavering
// about one limit does not switch them to and fro.
constexpr float Low = 0.2f, Fit = 0.8f;

float Away(const BehaviorTree& brain, Vec3 place) { return glm::distance(place, brain.Position()); }

// Somewhere about it where its own ink lies.
std::optional<Vec3> GetInk(const BehaviorTree& brain) {
  constexpr int Tries = 12;
  constexpr float Depth = 3;
  // Each try takes a random bearing, 2 to 12 away, and looks down from one above it for its own
  // colour. After twelve misses the result is empty, so callers pass on an optional and not a
  // place.
  for (int i = 0; i < Tries; ++i) {
    const auto place = CoordinateCalculation::GetNavAgentPointFromVector(
        brain, brain.Object().ForwardAxis(), Random::Range(-180.0f, 180.0f), Random::Range(2.0f, 12.0f));
    Vec3 there;
    if (place && brain.Info().CheckSpecifiedPositionisSelfColor(*place + Up, -Up, Depth, there)) return place;
  }
  return {};
}

Vec3 Pad(int number) {
  const Ref<SceneObject> pad = SceneObject::FindActive(Format("fuhuodian{}", number));
  // A pad that is not found gives the origin, which callers cannot tell from a real place.
  return pad ? pad->Position() : Vec3(0);
}

}  // namespace

// Watches the nearest opponent, and says what to do.
class Log : public RobotAction {
 public:
  Variable<Opponent> Player;                // itself
  Variable<std::vector<Opponent>> players;  // all who are there as it starts
  Variable<std::string> state;
  Variable<Opponent> Enemy;
  FIELDS(Player, players, state, Enemy)
  void OnStart() override {
    if (Player) *Player = mBtree->Fighter();
    if (!players) return;
    // The shared list may still hold fighters from an earlier start.
    players->clear();
    for (const auto& [id, fighter] : GameCache::playerDic) players->push_back(fighter);
  }
  Status OnUpdate() override {
    constexpr double Pause = 0.1;
    constexpr float Close = 20;  // metres
    const PlayerInfo& own = mBtree->Info();
    mBtree->EnableNavMeshAgent(!own.Hp->IsDie());
    if (Time::Now() - lasttime > Pause) {
      lasttime = Time::Now();
      const auto nearest = std::ranges::min_element(
          mBtree->dicEnemys, {}, [this](const Opponent& other) { return Away(*mBtree, other->Position()); });
      // With no opponents in the list, Enemy keeps whom it had.
      if (nearest != mBtree->dicEnemys.end()) *Enemy = *nearest;
    }
    const float hp = own.Hp->Cur(), ink = own.Ink.Cur;
    const bool near = *Enemy && Away(*mBtree, (*Enemy)->Position()) <= Close;
    const bool isFish = own.Form() == SelfMode::墨鱼;
    // Three tests in a row, and the last that holds wins: dry ink turns "Seek" into "Ink". If none
    // holds, the text of the tick before stays. A fish must have more than 0.8 ink before it
    // seeks.
    if (*Enemy && !near && hp > Low && mBtree->Fighter().attackSkill->isRobotEnoughCost() && (!isFish || ink > Fit))
      *state = "Seek";
    if (alreadyattack && (hp < Low || ink < Low)) *state = "Ink";
    if (near && hp > Low && ink >= Low) *state = "Attack";
    // Set after the test for "Ink", so the first tick near an opponent cannot yet send it away:
    // with ink at 0.1 the text changes one tick later. It is not cleared again here.
    alreadyattack |= near;
    return Status::Running;
  }

 private:
  double lasttime = 0;
  bool alreadyattack = false;
};

// Into its own ink, and out of it when it has enough.
class MySneak : public BtABase {
 public:
  Variable<std::string> state;
  FIELDS(state)

 protected:
  void Step() override {
    constexpr double Pause = 0.2;
    if (*state != "Ink") return;
    const PlayerInfo& own = mBtree->Info();
    const std::shared_ptr<BaseSkill> special = mBtree->Fighter().activeSkill;
    if (special && own.Energy.Cur >= own.Energy.Max)
      special->UserSkill(), special->UserSkillStart(), special->UserSkillEnd();
    // A new random place five times a second at most, since GetInk may probe twelve times.
    if (Time::Now() - lasttime > Pause) {
      lasttime = Time::Now();
      mBtree->SetNavAgentDestination(GetInk(*mBtree));
    }
    const RPCPlayerManager& body = *mBtree->Fighter().rpcPlayerManager;
    // Ink that is not its own drives it out of the fish form whatever the tank holds. Otherwise it
    // rises above 0.8 and dives below 0.2; at 0.5 it keeps the form that it has.
    if (own.Ink.Cur > Fit || (body.IsOnMo() && !body.IsOnSelfMo()))
      mBtree->ChangeMode(SelfMode::人形);
    else if (own.Ink.Cur < Low)
      mBtree->ChangeMode(SelfMode::墨鱼);
  }

 private:
  double lasttime = 0;
};

// To the first pad, or to whom it has seen. Once a second it uses what it has, and now and then it hops.
class MyPatrol : public RobotAction {
 public:
  Variable<Opponent> Enemy;
  FIELDS(Enemy)
  Status OnUpdate() override {
    if (mBtree->Info().Ink.Cur < Low) return Status::Success;
    mBtree->SetNavAgentSpeed();
    mBtree->SetNavAgentDestination(*Enemy ? (*Enemy)->Position() : Pad(1));
    const int second = static_cast<int>(Time::Now());
    // Ticks come faster than seconds, so the exchange lets through only the first tick of a new
    // second.
    if (second != std::exchange(skilltime, second)) UseSkill();
    return Status::Success;
  }

 private:
  void UseSkill() {
    constexpr double Grenades = 3;
    PlayerControllerManager& fighter = mBtree->Fighter();
    fighter.attackSkill->UserSkillStart();
    if (fighter.grenadeSkill && Time::Now() - bmobtime > Grenades && fighter.attackSkill->isRobotEnoughCost()) {
      bmobtime = Time::Now();
      fighter.grenadeSkill->UserSkillStart();
    }
    if (*Enemy) {
      fighter.RobotLookAtPos((*Enemy)->Position());
      if (fighter.activeSkill) fighter.activeSkill->UserSkill();
    }
    // The limit is drawn anew at each call: 2.9 seconds after the last hop it does not hop, after
    // more than 5 it does, and between them chance decides.
    if (Time::Now() - jumptime <= static_cast<double>(Random::Range(3.0f, 5.0f))) return;
    jumptime = Time::Now();
    // The delay is started on the fighter itself, because the callback holds a reference to it.
    fighter.After(Random::Range(2, 5), [&fighter] { fighter.PlayerJump(); });
  }
  int skilltime = 0;
  double bmobtime = 0, jumptime = 0;
};

// Who is hurt runs to its own ink.
class MyEscape : public RobotAction {
 public:
  Variable<std::vector<Opponent>> FriendList, EnemyList;
  FIELDS(FriendList, EnemyList)
  void OnStart() override {
    if (FriendList) *FriendList = mBtree->dicFriends;
    if (EnemyList) *EnemyList = mBtree->dicEnemys;
  }
  Status OnUpdate() override {
    const PlayerInfo& own = mBtree->Info();
    const bool isFish = own.Form() == SelfMode::墨鱼, flees = own.Hp->Cur() < Low && !isFish;
    const bool rises = own.Hp->Cur() > Fit && isFish;
    // Neither hurt in human form nor healed as a fish, and off its own colour: there is nothing to
    // do here.
    if (!flees && !rises && !own.IsSelfColor()) return Status::Success;
    mBtree->SetNavAgentSpeed();
    mBtree->SetNavAgentDestination(GetInk(*mBtree));
    // While it flees it keeps its human form. Above 0.8 a fish rises; the remaining case stands on
    // its own ink, and dives there.
    if (!flees) mBtree->ChangeMode(rises ? SelfMode::人形 : SelfMode::墨鱼);
    return flees || rises ? Status::Running : Status::Success;
  }
};

// From one of the map's places to the next.
class Patrol : public RobotAction {
 public:
  Variable<std::vector<Vec3>> waypoints;
  Variable<bool> randomPatrol;
  Variable<float> waypointPauseDuration;
  FIELDS(waypoints, randomPatrol, waypointPauseDuration)
  void OnStart() override {
    mBtree->SetNavAgentSpeed();
    const auto nearest = std::ranges::min_element(*waypoints, {}, [this](Vec3 place) { return Away(*mBtree, place); });
    // Only the starting index: the first place it is sent to is the one after it. Without places
    // the index is 0, and the count test in OnUpdate keeps it from being used.
    waypointIndex = static_cast<int>(nearest - waypoints->begin());
    waypointReachedTime.reset();
  }
  Status OnUpdate() override {
    const int count = static_cast<int>(waypoints->size());
    if (!count || !mBtree->isArrived(1)) return Status::Success;
    // Stamped once on arrival, so the pause runs from there and not from the latest tick; setting
    // out again clears it.
    if (!waypointReachedTime) waypointReachedTime = Time::Now();
    if (Time::Now() < *waypointReachedTime + (waypointPauseDuration ? *waypointPauseDuration : 0))
      return Status::Success;
    // The remainder wraps round: of four places, index 3 and step 1 give 0. A single place skips
    // the random step and comes back to itself.
    const int step = randomPatrol && *randomPatrol && count > 1 ? Random::Range(1, count) : 1;
    waypointIndex = (waypointIndex + step) % count;
    mBtree->SetNavAgentDestination((*waypoints)[static_cast<size_t>(waypointIndex)]);
    waypointReachedTime.reset();
    return Status::Success;
  }

 private:
  int waypointIndex = 0;
  std::optional<double> waypointReachedTime;
};

// What is low stays low until it is nearly full.

class MyHP : public RobotAction {
 public:
  Variable<bool> Hp;
  FIELDS(Hp)
  Status OnUpdate() override {
    const float now = mBtree->Info().Hp->Cur();
    // At 0.5 the flag stays as it was: false on the way down from full, true on the way up from
    // 0.1.
    if (now < Low || now > Fit) *Hp = now < Low;
    return Status::Success;
  }
};

// The same two limits as MyHP, applied to the tank.
class MyInk : public RobotAction {
 public:
  Variable<bool> ink;
  FIELDS(ink)
  Status OnUpdate() override {
    const float now = mBtree->Info().Ink.Cur;
    if (now < Low || now > Fit) *ink = now < Low;
    return Status::Success;
  }
};

// A condition for the tree: it fails below 0.2 ink, and moves nothing.
class MySearch : public RobotAction {
 public:
  FIELDS()
  Status OnUpdate() override { return mBtree->Info().Ink.Cur < Low ? Status::Failure : Status::Success; }
};

// It is at that one of the two pads that was farther away when it started.
class ReachPoint : public RobotAction {
 public:
  FIELDS()
  void OnStart() override { waypoint = Away(*mBtree, Pad(1)) > Away(*mBtree, Pad(2)) ? Pad(1) : Pad(2); }
  // On the way it fails instead of running, so the tree has to ask again; it does not walk there
  // by itself. The place was fixed at the start.
  Status OnUpdate() override {
    constexpr float Near = 15;
    return Away(*mBtree, waypoint) < Near ? Status::Success : Status::Failure;
  }

 private:
  Vec3 waypoint{0};
};

// Those that only hold their place in a tree
class MyAttact : public RobotAction {
 public:
  Variable<Opponent> Player;  // itself
  FIELDS(Player)
  void OnStart() override {
    if (Player) *Player = mBtree->Fighter();
  }
  Status OnUpdate() override { return Status::Running; }
};
// Without an OnUpdate of its own, it answers whatever RobotAction does.
class MyCanSeeEnemy : public RobotAction {
 public:
  FIELDS()
};
class MyMove : public RobotAction {
 public:
  FIELDS()
  Status OnUpdate() override { return Status::Running; }
};
// Keeps running, as it inherits OnUpdate from MyMove.
class StateType : public MyMove {
 public:
  FIELDS()
};

// The class in the brackets is what counts, not the variable's name: choose stands for Log, hurt
// for MyHP.
static const RegisterTask<Log> choose;
static const RegisterTask<MySneak> sneak;
static const RegisterTask<MyPatrol> attack;
static const RegisterTask<MyEscape> escape;
static const RegisterTask<Patrol> patrol;
static const RegisterTask<MyHP> hurt;
static const RegisterTask<MyInk> dry;
static const RegisterTask<MySearch> search;
static const RegisterTask<ReachPoint> reach;
static const RegisterTask<MyAttact> attact;
static const RegisterTask<MyCanSeeEnemy> sees;
static const RegisterTask<MyMove> move;
static const RegisterTask<StateType> kind;
