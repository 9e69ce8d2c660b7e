/*
 * Moves, turns, grows and opens the tables of a map, and rolls the ball. For most of them DeHit
 * only notes a push, a step or an end, and OnFrame carries it on from frame to frame. RockTable
 * and ClockTable need no hit: they work out their place from the fight's clock, so a missed frame
 * does not put them out of step. SpongeTable and LockCylinder look for the own player in OnFrame
 * and name him with BeHitWithBasicInfo before Hurt, because their DeHit asks who it was.
 */
#include "modes/MapTables.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "fight/fighter/NearestFighter.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/model/AnimatorController.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/paint/PaintColorController.h"
#include "fight/paint/PaintTextureController.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "modes/MonsterDieSummonObject.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<FanTable> fan;
static const RegisterComponent<RockTable> rock;
static const RegisterComponent<FlyTable> fly;
static const RegisterComponent<TaiziCloudPaintController> cloud;
static const RegisterComponent<TransparentTable> glass;
static const RegisterComponent<ClockTable> clock_;
static const RegisterComponent<SpongeTable> sponge;
static const RegisterComponent<LockCylinder> lock;
static const RegisterComponent<BallEnemyCtrl> ball;

namespace {

// The axes are the table's own, so the way turns with it.
Vec3 WayOf(const SceneObject& table, FanDirction direction) {
  switch (direction) {
    case FanDirction::Forward:
      return table.ForwardAxis();
    case FanDirction::Back:
      return -table.ForwardAxis();
    case FanDirction::Left:
      return -table.RightAxis();
    case FanDirction::Right:
      return table.RightAxis();
    case FanDirction::Up:
      return table.UpAxis();
    case FanDirction::Down:
      return -table.UpAxis();
  }
  return Vec3(0);
}

}  // namespace

// Blown away

void FanTable::InitProperty(int mDir, int mDis, int mback) {
  // A number outside the directions is drawn to the nearest one: 9 becomes 5, which is Down.
  moveDirection = static_cast<FanDirction>(std::clamp(mDir, 0, 5));
  moveDistance = static_cast<float>(mDis);
  // At least one second, since OnFrame divides by it.
  backTime = std::max(1.0f, static_cast<float>(mback));
}

void FanTable::OnStarted() { originPosition = Position(); }

void FanTable::DeHit(float) {
  constexpr float Push = 5;
  // Sets the speed and does not add to it: a second hit starts the push afresh but makes it no
  // faster.
  moveSpeed = Push;
}

void FanTable::OnFrame() {
  constexpr float Slower = 5, SmoothTime = 1.5f, FastestBack = 10, Spin = 180;
  const float frame = Time::Delta();
  if (EffObj) EffObj->SetActive(moveSpeed > 0);
  // The effect is made at the first push and kept; after that it is only switched on and off.
  if (moveSpeed > 0 && !fanEffObj && Flabellum) {
    Debuger::Log("flabellum_eff");
    const Colour colour = GameCache::MainPlayer()->PlayerInfo->SelfTrueColor();
    fanEffObj = EffectRecoveryManager::ShowOn(
        Flabellum, EffectRecoveryManager::GetEffectGameObject("flabellum_eff", colour), Vec3(0), {0, 180, 0});
  }
  if (fanEffObj) fanEffObj->SetActive(moveSpeed > 1);
  if (moveSpeed <= 0) {
    if (!Near(Position(), originPosition))
      Object().SetPosition(SmoothDamp(Position(), originPosition, speed, SmoothTime, FastestBack, frame));
    return;
  }
  const Vec3 way = WayOf(Object(), moveDirection);
  // This is the speed of the glide back. A new push clears it, so that the next return starts
  // gently and not with what was left of the last one.
  speed = Vec3(0);
  // Measured from where it began, so that hits one after another cannot drive it beyond
  // moveDistance. The last step is cut to what is left.
  const float left = moveDistance - glm::distance(Position(), originPosition);
  if (left > 0) Object().SetPosition(Position() + way * std::min(left, moveSpeed * frame));
  if (Flabellum) Flabellum->Turn(Spin * moveSpeed * frame, Flabellum->ForwardAxis());
  // With the default 3 seconds it loses 5/3 of its speed a second, so one push lasts 3 seconds and
  // carries it about 7.5 m.
  moveSpeed -= frame * Slower / backTime;
}

// To and fro

void RockTable::OnStarted() { originPosition = Position(); }

void RockTable::OnFrame() {
  // A distance of 0 would make fmod divide by zero.
  if (!ScenesManager::IsGameRun() || moveDistance <= 0) return;
  // Metres gone, folded into one way there and back. With 10 m and 0.4 seconds a metre, second 6
  // gives 15 m, which is 5 m from the start on the way back; a round takes 8 seconds. Before
  // DelayTime it stays at 0.
  const float gone = std::max(0.0f, Fight::Now()->ServerMSGClockTime - DelayTime) / Period,
              there = std::fmod(gone, 2 * moveDistance);
  Object().SetPosition(originPosition + WayOf(Object(), moveDirection) * std::min(there, 2 * moveDistance - there));
}

// Where it waits for monsters to be beaten, that arms it.
void FlyTable::Full() {
  const Ref<MonsterDieSummonObject> summoner = Get<MonsterDieSummonObject>();
  // A summoner whose list is empty counts as none.
  if (mFlyTrigger && !(summoner && !summoner->MonsterDieList.empty())) mFlyTrigger->SetActive(true);
}

// Round and round

void ClockTable::InitProperty(int rDir, int rSpeed, int) {
  rotateDirection = rDir;
  rotateSpeed = rSpeed;
}

void ClockTable::OnStarted() { home = Object().LocalRotation(); }

void ClockTable::OnFrame() {
  constexpr float Slowest = 10;  // degrees a second
  constexpr float Width = 0.5f;
  constexpr int BetweenStrokes = 10;  // frames
  if (!ScenesManager::IsGameRun()) return;
  const float speed = (rotateDirection == 1 ? -Slowest : Slowest) * static_cast<float>(rotateSpeed);
  // Always reckoned from home, not from the last frame. At rotateSpeed 3 it makes 30 degrees a
  // second, so second 50 gives 1500, which is 60.
  Object().SetLocalRotation(AngleAxis(std::fmod(speed * Fight::Now()->ServerMSGClockTime, 360.0f), Up) * home);
  if (Time::Frame() % BetweenStrokes || StartObjs.empty() || !EndObj || !GameCache::MainPlayer()) return;
  // The first arm is measured for all of them.
  const float length = glm::distance(StartObjs.front()->Position(), EndObj->Position());
  PaintTextureController::ClockTableDraw(EndObj->Position(), StartObjs, length, Width);
}

// Growing

void SpongeTable::InitProperty(int tScale, int rTime, int hCount) {
  targetScale = std::max(1.0f, static_cast<float>(tScale));
  recoveryTime = static_cast<float>(rTime);
  // At least 1, as DeHit divides by it.
  deHitCount = std::max(1, hCount);
}

void SpongeTable::DeHit(float) {
  hits = std::min(hits + 1, deHitCount);
  left = recoveryTime;
  if (const Ref<PlayerInfo> by = currentPlayerInfo()) {
    Debuger::Log(by->RunsHere() ? "Sponge DeHit~~~~" : "Sponge receive DeHit~~~~");
    if (Skin) Skin->OwnMaterial().Set("_PaintColor", by->SelfTrueColor());
    if (TextureController* const ink = Ink()) ink->PaintAllWithColor(QXFight::InkOf(*by));
  }
  // Whole numbers, rounded down: with deHitCount 5 the hits 1 to 5 lead to the steps 0, 1, 1, 2
  // and 3.
  Become(hits * Steps / deHitCount);
}

TextureController* SpongeTable::Ink() const {
  const Ref<PaintColorController> ground = PaintColorController::Instance;
  return ground ? ground->GetTextController(Object()) : nullptr;
}

void SpongeTable::Become(int newStep) {
  constexpr float Grows = 0.5f, Shrinks = 0.6f;  // seconds
  const int before = std::exchange(step, newStep);
  // A hit that does not reach the next step must not start the bounce again.
  if (before == newStep) return;
  if (Skin) Skin->OwnMaterial().Set("_PaintValue", static_cast<float>(step) / Steps);
  // With targetScale 4 the steps are 1.33, 2.67 and 4; step 0 would be nothing, so it stops at 1.
  Tween::Scale(Object(), std::max(1.0f, targetScale * static_cast<float>(step) / Steps),
               before < step ? Grows : Shrinks)
      .Ease(OutBounce);
}

// Faster from step to step. Its hits are those that lead to the step that it has now.
void SpongeTable::OnFrame() {
  FeelShots();
  if (step == 0 || (left -= Time::Delta()) > 0) return;
  // Full, it waits recoveryTime, then 3 seconds at step 2 and 2 at step 1. Each new hit sets the
  // wait back to recoveryTime.
  left = static_cast<float>(step);
  Become(step - 1);
  if (TextureController* const ink = Ink(); ink && step == 0) ink->ResetAllColor();
  // Rounded up to the fewest hits for this step: with deHitCount 5, step 2 gives 4, so one more
  // hit fills it. If hits stayed at 5, a single hit would bring it from any step to full.
  hits = (step * deHitCount + Steps - 1) / Steps;
}

void SpongeTable::FeelShots() {
  constexpr double Apart = 0.25;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // Counts a shot only a quarter of a second after the last one that counted: after 10.0, one at
  // 10.2 is passed over and one at 10.3 is taken.
  if (!own || own->AnimatorController->LastFireTime < lastShot + Apart) return;
  lastShot = own->AnimatorController->LastFireTime;
  constexpr float Foot = 0.35f;  // at its edge he stands on it, too
  const Hit below = Physics::SphereSweep(own->Position() + Up, Foot, -Up, 1.2f,
                                         SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
  // The first floor below him must belong to this sponge; another one lying on top keeps the shots
  // from it.
  if (!below || !below.Object().IsBelow(Object())) return;
  BeHitWithBasicInfo(*own->PlayerInfo);
  Hurt(-1);
}

// The glass

void TransparentTable::DeHit(float hitValue) {
  TaiziCloudPaintController::DeHit(hitValue);
  if (const Ref<PlayerInfo> by = currentPlayerInfo(); by && by->RunsHere()) IsGuideHit = true;
}

// The lock

void LockCylinder::OnFrame() {
  constexpr float Reach = 1.73f;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // dead matters here because the lock stays for 2.1 seconds after it opens, and would otherwise
  // be opened in each frame.
  if (dead || MonstersManager::GoldKeyCount <= 0 || !own || glm::distance(own->Position(), Position()) > Reach) return;
  BeHitWithBasicInfo(*own->PlayerInfo);
  Hurt(-1);
}

void LockCylinder::DeHit(float) {
  constexpr int Opens = 60070;
  constexpr float Lasts = 2.1f;
  dead = true;
  const Ref<PlayerInfo> by = currentPlayerInfo();
  // Only the client of the one who opened it gives up a key; for the others it just opens.
  if (by && by->IsMain() && MonstersManager::GoldKeyCount > 0) MonstersManager::AddGoldKey(-1);
  AudioManager::PlayAudio(Opens);
  if (OpenEff) OpenEff->SetActive(true);
  Tween::Scale(Object(), 0, Lasts).Ease(InBack);
  Object().Destroy(Lasts);
}

// The ball

// Each client speaks for its own fighters.
void BallEnemyCtrl::FireTarget(Vec3) {
  constexpr float Deadly = 100000;
  // The reach is 1.6 m, wider than the 1.1 at which it goes off, so a small step back does not
  // save anybody.
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->PlayerInfo->RunsHere() && glm::distance(fighter->Position(), Position()) < Touch + 0.5f)
      Fight::Now()->referee->Bite(*fighter, UserId, Data.GunDataID, Deadly);
  if (!dead) Die();
}

void BallEnemyCtrl::OnFrame() {
  constexpr float Speed = 6, Radius = 0.6f;
  constexpr int BetweenSpots = 5;  // frames
  // One client steers the ball, the others follow the places they are told.
  if (!Decides()) return GoAsTold();
  const Ref<PlayerControllerManager> target =
      ScenesManager::IsGameRun() ? NearestFighter(Position(), AlertRangle) : nullptr;
  if (!target) return;
  const Vec3 way = target->Position() - Position();
  if (glm::length(way) < Touch) return Fire(Vec3(0));
  const Vec3 ahead = Normalise(Vec3(way.x, 0, way.z));
  const float step = Speed * Time::Delta();
  // The sweep runs 0.1 m above the ground, so that the floor itself does not count as a wall.
  if (!Physics::SphereSweep(Position() + Up * (Radius + 0.1f), Radius, ahead, step, SettingUtil::monsterMoveRayLayer))
    Object().SetPosition(Position() + ahead * step);
  // Looks from 1 m above to 3 m below and sets it on the floor, so it follows slopes. Over a
  // deeper gap it keeps its height.
  if (const Hit floor = Physics::Ray(Position() + Up, -Up, 4, SettingUtil::floorRayLayer))
    Object().SetPosition({Position().x, floor.point.y, Position().z});
  // Rolls without slipping: the way divided by the radius is the angle, 0.06 m giving 0.1 radians
  // or 5.7 degrees.
  if (Figure) Figure->Turn(glm::degrees(step / Radius), glm::cross(Up, ahead));
  if (Time::Frame() % BetweenSpots == 0)
    LibsDyeInk::DyeInk(Painter::OfMonster(UserId), "Brush_1", Position() + Up * 0.2f, 0.04f);
}
