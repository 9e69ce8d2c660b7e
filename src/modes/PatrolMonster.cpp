/*
 * Steers a monster through a small state machine: it patrols, fights, waits for someone who hid,
 * goes back to its post or stares at a grenade. OnFrame runs the timers, picks the nearest fighter
 * and calls ScriptUpdate, which acts for the current state; Enter changes it and clears the timers
 * that belong to it. ScriptUpdate and what it calls read Target, so it runs only once there is
 * one. Walkers move by a NavAgent, while flying ones have none and are moved directly. A second
 * class adds feet and shields to the same behaviour.
 */
#include "modes/PatrolMonster.h"

#include "core/MathUtil.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/Skill.h"
#include "engine/anim/animator.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/NearestFighter.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/paint/PaintColorController.h"
#include "fight/paint/QXFight.h"
#include "modes/EnemyMachineGunSkill.h"
#include "modes/LevelController.h"
#include "modes/MonsterSymboManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<PatrolMonster> registered;
static const RegisterComponent<SquidEnemyCtrl> squid;

namespace {

constexpr float Patience = 5;           // seconds that it waits for one who hid
constexpr float BetweenGoals = 5;       // of a patrol, and
constexpr float BetweenStrolls = 3.5f;  // of who has no weapon
constexpr float BetweenWays = 0.5f;     // until it looks for a new way to somebody who moves
constexpr float Arrived = 1;
constexpr float Raises = 0.2f;    // seconds until the gun is up
constexpr int LosesWhoHides = 2;  // a ViewType
constexpr int Thinking = 3;       // frames between two looks around

Vec3 Flat(Vec3 way) { return {way.x, 0, way.z}; }

// Every third frame, but not all in the same one.
bool IsItsTurn(const MonsterCtrl& monster) { return (Time::Frame() + monster.UserId) % Thinking == 0; }

}  // namespace

void PatrolMonster::OnStarted() {
  home = AlertPos = Position();
  const auto reach = static_cast<float>(Data.Vigilance);
  // home must be set by now, as these rings lie around it. Without lists of its own and with a
  // Vigilance of 20, it patrols on a ring of 10 and may chase within one of 20.
  if (PatrolList.empty()) PatrolList = UGCGetPointList(reach / 2);
  if (ZhuijiPoint.empty()) ZhuijiPoint = UGCGetPointList(reach);
  PatrolList.push_back(home);
  // Unarmed ones stroll off at once; the others stand at home for five seconds first.
  patrolTime = Data.GunDataID ? BetweenGoals : 0;
  if (!Flies) {
    legs = Object().GetOrAdd<NavAgent>();
    legs->avoidsOthers = true;
    // MonsterRotate does the turning, so the agent must not.
    legs->turningSpeed = 0;
  }
}

std::vector<Vec3> PatrolMonster::UGCGetPointList(float distance) const {
  std::vector<Vec3> points;
  // Six points in turning order, so that they also serve as the outline that MayFollow tests.
  for (float turn = 0; turn < 360; turn += 60) points.push_back(home + AngleAxis(turn, Up) * Vec3(0, 0, distance));
  return points;
}

void PatrolMonster::OnFrame() {
  if (!Decides()) return GoAsTold();
  if (!ScenesManager::IsGameRun()) return;
  Recover();
  // Those with LoadsInReach count down in Attack instead, only while the target is in range.
  if (!LoadsInReach) FireTime -= Time::Delta();
  patrolTime -= Time::Delta();
  pathTime -= Time::Delta();
  if (IsItsTurn(*this)) ChangeTarget();
  if (Target) ScriptUpdate();
}

// What it does

void PatrolMonster::ScriptUpdate() {
  switch (monsterStatue) {
    case MonsterStatue::巡逻:
      if (IsItsTurn(*this)) {
        if (AttType && Notices()) return Enter(MonsterStatue::战斗);
        if (SeesGrenade()) return Enter(MonsterStatue::看手雷);
      }
      return MoveAlert();
    case MonsterStatue::战斗:
      if (IsHidden() && !RunsInto) return Enter(MonsterStatue::战斗等待);
      return Fight();
    case MonsterStatue::战斗等待:
      Stand();
      fightWaitTime += Time::Delta();
      // Back to the fight by distance alone; the view angle and cover matter only in Notices.
      if (!IsHidden() && Distance() <= Watches()) return Enter(MonsterStatue::战斗);
      if (fightWaitTime > Patience) Enter(MonsterStatue::回置);
      return;
    case MonsterStatue::回置:
      if (!Move(AlertPos)) Enter(MonsterStatue::巡逻);
      return;
    case MonsterStatue::看手雷:
      Stand();
      if (!SeesGrenade()) Enter(MonsterStatue::巡逻);
  }
}

void PatrolMonster::Enter(MonsterStatue state) {
  if (std::exchange(monsterStatue, state) == state) return;
  fightWaitTime = pathTime = 0;
  if (state == MonsterStatue::战斗) RunPoint = Target->Position();
}

void PatrolMonster::MoveAlert() {
  if (patrolTime <= 0) ChangeAlertPos();
  if (!Move(AlertPos)) Stand();
}

void PatrolMonster::Fight() {
  // charge is below 0 when idle. From 0 up it neither moves nor turns, and vDir stays as aimed, so
  // the target can step aside; if he is out of AttackRange at the end, no shot is fired.
  if (charge >= 0) {
    charge += Time::Delta();
    const Skill* const weapon = EnemyMachineGunSkill::Of(Data.GunDataID);
    if (!weapon || charge < weapon->KeepTime) return;
    charge = -1;
    if (Distance() < static_cast<float>(Data.AttackRange)) Fire(vDir);
    return;
  }
  if (RunPoint == Vec3(0)) RunPoint = Target->Position();  // it fought already where another client decided
  if (Attack()) return Stand();
  if (!MayFollow()) return Enter(MonsterStatue::回置);
  runs |= RunsInto;
  // A runner heads for where the target stood when the fight began and takes a new place only if
  // that can't be reached; the others follow each frame.
  if (!RunsInto || (IsItsTurn(*this) && !Nav::Reachable(Position(), RunPoint))) RunPoint = Target->Position();
  Move(RunPoint, runs ? 2.0f : 1.0f);
}

// Whom it is after

// When nobody is left, it stays with the last one.
void PatrolMonster::ChangeTarget() {
  if (const Ref<PlayerControllerManager> nearest = NearestFighter(Position())) Target = nearest;
}

float PatrolMonster::SqrMagnitude(Vec3 pos1, Vec3 pos2) {
  // Height is left out: from (0, 5, 0) to (3, 0, 4) gives 25, so Distance would be 5.
  const Vec3 way = Flat(pos2 - pos1);
  return glm::dot(way, way);
}

float PatrolMonster::Distance() const { return std::sqrt(SqrMagnitude(Target->Position(), Position())); }

bool PatrolMonster::IsHidden() const {
  // Stricter than Notices: there the form alone hides him, here IsOnSelfMo must agree as well.
  return Data.ViewType == LosesWhoHides && Target->PlayerInfo->Form() == SelfMode::墨鱼 &&
         Target->rpcPlayerManager->IsOnSelfMo();
}

// Flying ones look down: they see half as far.
float PatrolMonster::Watches() const { return static_cast<float>(Data.Vigilance) * (Flies ? 0.5f : 1.0f); }

// Some don't see ink-fish at all.
bool PatrolMonster::Notices() const {
  const Vec3 eyes = Position() + Up * 1.2f, way = Target->Position() + Up - eyes;
  const float distance = glm::length(way);
  if (distance > Watches() || (Data.ViewType == LosesWhoHides && Target->PlayerInfo->Form() == SelfMode::墨鱼))
    return false;
  // ViewAngle is the whole cone: 90 means 45 degrees to either side, measured without height. The
  // ray and the search for a way come last, so they are spared when a simpler test has already
  // failed.
  if (Angle(Flat(Object().ForwardAxis()), Flat(way)) > static_cast<float>(Data.ViewAngle) / 2) return false;
  constexpr uint32_t Cover = MaskOf(SettingUtil::floorObjectLayer, SettingUtil::taiziLayer, SettingUtil::boxEnemy);
  return !Physics::Ray(eyes, way, distance, Cover) && (!RunsInto || Nav::Reachable(Position(), Target->Position()));
}

bool PatrolMonster::MayFollow() const {
  // Flying ones are held by the distance to the target, walkers by their own place inside the
  // ring, runners on foot by nothing.
  if (Flies) return glm::distance(Target->Position(), Position()) <= static_cast<float>(Data.Vigilance);
  return RunsInto || MathUtil::IsInPolygon(Position(), ZhuijiPoint);
}

bool PatrolMonster::SeesGrenade() {
  const Ref<SceneObject> bomb = MonsterSymboManager::GrenadeNear(Position(), static_cast<float>(Data.Vigilance));
  if (bomb) MonsterRotate(bomb->Position());
  return static_cast<bool>(bomb);
}

// Attacks

bool PatrolMonster::Attack() {
  // The result tells Fight what to do next: true to stand still, false to go on towards the
  // target.
  MonsterRotate(RunsInto ? RunPoint : Target->Position());
  if (RunsInto) {
    constexpr float Beside = 1.41f;
    if (Distance() >= Beside && SqrMagnitude(RunPoint, Position()) >= Arrived) return false;
    Fire(Vec3(0));
    return true;
  }
  if (!Gun || Distance() >= static_cast<float>(Data.AttackRange)) {
    if (LoadsInReach) FireTime = FireFreq;
    return false;
  }
  if (LoadsInReach) FireTime -= Time::Delta();
  if (FireTime > 0) return true;
  FireTime = FireFreq;
  // randomPre is a chance in 100: 70 aims at the target in about 70 of 100 shots, and the rest go
  // up to 30 degrees to either side of where it faces.
  const bool aimed = Random::Range(0, 100) < randomPre;
  const Skill* const weapon = EnemyMachineGunSkill::Of(Data.GunDataID);
  vDir = aimed ? Normalise(Target->Position() + Up - Gun->Position())
               : AngleAxis(static_cast<float>(Random::Range(-30, 30)), Up) * Object().ForwardAxis();
  if (!weapon || static_cast<SkillEnums>(weapon->SkillEnum) != SkillEnums::XunLi) {
    Fire(vDir);
    return true;
  }
  charge = 0;
  using Effects = EffectRecoveryManager;
  Effects::ShowOn(
      Gun, Effects::GetEffectGameObject("muzzle_charging", GameCache::MainPlayer()->PlayerInfo->EnemyTrueColor()));
  ShowAim(weapon->AttackDistance, weapon->KeepTime);
  return true;
}

// Who sees the line has time to step aside.
void PatrolMonster::ShowAim(float reach, float seconds) const {
  const Ref<SceneObject> line = EffectRecoveryManager::GetEffectObject("sniper_aim");
  if (!line) return;
  const Hit wall = Physics::Ray(Gun->Position(), vDir, reach, SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
  // The shot leaves Raises after the charge ends, so with a KeepTime of 1.5 the line stays 1.7
  // seconds.
  line->Get<RecoveryTime>()->Recovery_Time = seconds + Raises;
  EffectRecoveryManager::ShowAt(Gun->Position(), line, LookRotation(vDir));
  line->SetLocalScale({1, 1, wall ? glm::distance(wall.point, Gun->Position()) : reach});
}

void PatrolMonster::FireTarget(Vec3 way) {
  constexpr float Beyond = 4;
  if (dead) return;
  // A zero direction is the sign for bursting, which Attack passes to Fire.
  if (way == Vec3(0)) return Burst();
  if (const Skill* const weapon = EnemyMachineGunSkill::Of(Data.GunDataID))
    Shoot(Data.GunDataID, way * (weapon->AttackDistance + Beyond));
}

// When its figure has raised the gun.
void PatrolMonster::Shoot(int skill, Vec3 way) {
  Play("Fire");
  After(Raises, [this, skill, way] {
    // It may have died while raising the gun; the muzzle is read only now, as it may have moved.
    if (!dead) EnemyMachineGunSkill::MonsterFire(*this, skill, {.from = Gun->Position(), .to = Gun->Position() + way});
  });
}

void PatrolMonster::Burst() {
  EnemyMachineGunSkill::MonsterFire(*this, Data.GunDataID, {.from = Position() + Up * 0.5f, .to = Position() + Up});
  DeathInOwnColour = false;  // nobody felled it
  Die();
}

// Ways

void PatrolMonster::ChangeAlertPos() {
  patrolTime = Data.GunDataID ? BetweenGoals : BetweenStrolls;
  if (Flies) {
    constexpr int Tries = 1000;
    const float reach = static_cast<float>(Roams ? Data.ViewRange : Data.Vigilance) / 2;
    // One that Roams tries until a place is free and keeps the last try if none was; the others
    // take the first point on the sphere unchecked.
    for (int i = 0; i < Tries; ++i) {
      AlertPos = home + (Roams ? Random::InUnitSphere() : Random::OnUnitSphere()) * reach;
      AlertPos.y = std::min(AlertPos.y, home.y);  // no higher, or not every weapon would reach it
      if (!Roams || IsPlaceFree(AlertPos)) break;
    }
    return;
  }
  std::vector<Vec3> others;
  for (const Vec3& point : PatrolList)
    if (SqrMagnitude(point, AlertPos) > Arrived * Arrived && Nav::Reachable(Position(), point)) others.push_back(point);
  // With nothing else in reach it keeps its old goal.
  if (!others.empty()) AlertPos = others[static_cast<size_t>(Random::Range(0, static_cast<int>(others.size())))];
}

bool PatrolMonster::IsPlaceFree(Vec3 place) const {
  const Vec3 way = place - Position();
  return !Physics::Ray(Position(), way, glm::length(way), SettingUtil::floorRayLayer) &&
         Physics::OverlapBox(place, Vec3(1), Object().Rotation(), SettingUtil::floorRayLayer).empty();
}

int PatrolMonster::PanDuanMoShui() const {
  const Hit floor = Physics::Ray(Position() + Up * 1.5f, -Up, 3, SettingUtil::floorRayLayer);
  const std::vector<QxColor> pixels = PaintColorController::PixelsAt(floor);
  const auto isMuch = [&](auto is) {
    constexpr float Much = 0.3f;
    return static_cast<float>(std::ranges::count_if(pixels, is)) >= Much * static_cast<float>(pixels.size());
  };
  // Bare ground is tested first and 30 percent is enough: of 10 pixels, 4 bare ones give 0 even if
  // the other 6 are its own ink. Without any pixels the result is 0, too, since 0 >= 0 holds.
  if (isMuch(&QxColor::isNonColor)) return 0;
  const QxColor own = Painter::OfMonster(UserId).ink;
  return isMuch([&](const QxColor& pixel) { return QxColor::isEsqualBetween(pixel, own); }) ? 1 : -1;
}

// Its own ink carries it, that of the players holds it up.
float PatrolMonster::GetMoveSpeed() const {
  const int ink = Flies ? 0 : PanDuanMoShui();
  // Both changes are in ten-thousandths: a MoveSpeed of 3 with a FriendAreaMoveMarkUp of 2000
  // gives 3.6 on its own ink.
  const int change = ink > 0 ? Data.FriendAreaMoveMarkUp : ink < 0 ? -Data.EnemyAreaMoveMarkDown : 0;
  return static_cast<float>(Data.MoveSpeed) * static_cast<float>(10000 + change) / 10000;
}

bool PatrolMonster::Move(Vec3 place, float factor) {
  if (SqrMagnitude(place, Position()) < Arrived * Arrived) return false;
  // A walker's ground is read by a ray, so the speed is renewed only every third frame.
  if (IsItsTurn(*this) && legs) legs->speed = GetMoveSpeed() * factor;
  MonsterRotate(place);
  Walk(true);
  if (Flies) return FlyMove(place, GetMoveSpeed());
  // A way is kept for half a second, even to a moving target, and a failed one isn't asked for
  // again sooner.
  if (pathTime > 0 && (goal == place || legs->HasPath())) return true;
  pathTime = BetweenWays;
  goal = place;
  legs->SetDestination(place);
  return true;
}

Vec3 PatrolMonster::GetHitAfterDirction(Vec3 dir, float maxDistance) const {
  constexpr float Radius = 0.6f;
  // Anything in the way sends it straight up, until the sweep ahead is clear.
  return Physics::SphereSweep(Position(), Radius, dir, maxDistance, SettingUtil::monsterMoveRayLayer) ? Up : dir;
}

bool PatrolMonster::FlyMove(Vec3 place, float speed) {
  constexpr float Ahead = 1.5f;
  const Vec3 left = place - Position();
  const Vec3 way = GetHitAfterDirction(Normalise(left), std::min(Ahead, glm::length(left)));
  // No step is longer than what is left, or it would fly past and back.
  Object().SetPosition(Position() + way * std::min(speed * Time::Delta(), glm::length(left)));
  return glm::length(Flat(left)) >= Arrived;
}

void PatrolMonster::Stand() {
  if (legs && legs->HasPath()) legs->ClearPath();
  Walk(false);
}

void SquidEnemyCtrl::OnStarted() {
  PatrolMonster::OnStarted();
  if (FootObj) FootObj->SetActive(HasFeet);
  if (ShieldObj) ShieldObj->SetActive(HasShields);
}

void SquidEnemyCtrl::OnFrame() {
  constexpr int BetweenLooks = 4;  // frames
  PatrolMonster::OnFrame();
  // The feet show on bare ground or its own ink and vanish on other ink.
  if (FootObj && HasFeet && Time::Frame() % BetweenLooks == 0) FootObj->SetActive(PanDuanMoShui() >= 0);
}
