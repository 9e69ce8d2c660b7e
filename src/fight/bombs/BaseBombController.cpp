/*
 * Takes a bomb from the hand through its flight to the burst and then gives it up for recovery.
 * Take fetches the object and InitWithBombInfo readies it; Fly or Drop starts the flight, which
 * OnFixedStep bends downwards. The first solid contact goes to OnCollision, after which Land or
 * MucusOnWall ends the flight. Bomb shows the burst, lets Blast paint and strike, and calls
 * FlyOver. bombState says which stage it is in, and OnDisabled resets it for the next use.
 */
#include "fight/bombs/BaseBombController.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/render/renderers.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/BaseSkill.h"
#include "ui/EffectRecoveryManager.h"

// Null when there is no effect object for the row. The rotation is reset because the object may
// come from an earlier throw.
Ref<BaseBombController> BaseBombController::Take(PlayerControllerManager& fighter, const Skill& row) {
  const PlayerInfo& info = *fighter.PlayerInfo;
  const Ref<SceneObject> taken = EffectRecoveryManager::GetEffectGameObject(row.SkillEffect2, info.SelfTrueColor());
  if (!taken) return nullptr;
  QXFight::SetEffectObjectLayer(*taken, info.UserId);
  taken->SetParent(nullptr);  // it may still lie where it was last
  taken->SetRotation(Quat(1, 0, 0, 0));
  taken->SetActive(true);
  return taken->Get<BaseBombController>();
}

// Collider and body are switched off so that the bomb follows the hand and neither falls nor
// touches anything.
void BaseBombController::Hang(Ref<SceneObject> hand) {
  SetCollider(false);
  if (const Ref<Body> flight = Get<Body>()) flight->SetEnabled(false);
  Object().SetParent(hand);
  Object().SetLocalPosition(Vec3(0));
  Object().SetLocalScale(1);
}

void BaseBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  // The bomb keeps its own copy of the row and points bombInfo at it. Fly can then correct the
  // speed without changing the caller's row.
  row = *bomb.SkillInfo;
  bombInfo = bomb;
  bombInfo.SkillInfo = &row;
  willPlayerAudioSource = sound;
  // Cleared for each throw, otherwise an object used before would report no contact.
  isColldier = false;
  SetCollider(true);
  if (bomb.PCM) Physics::SetPairIgnored(Object(), bomb.PCM->Object());  // it leaves from the hand
  if (const Ref<RecoveryTime> life = Get<RecoveryTime>()) life->OnInitWithAudioSourceAndClip(sound);
}

// For bombs that are shot. The object is placed and turned towards its target before it becomes
// active, so it isn't seen at its old place.
void BaseBombController::InitWithWeaponInfo(const BulletInfo& shot) {
  Object().SetParent(nullptr);
  Object().SetLocalScale(1);
  Object().Place(shot.SkillMsg->StartPos, LookRotation(shot.SkillMsg->EndPos - shot.SkillMsg->StartPos));
  QXFight::SetEffectObjectLayer(Object(), shot.AttackUserID);
  Object().SetActive(true);
  InitWithBombInfo(shot, shot.PCM ? shot.PCM->AudioSource : nullptr);
}

void BaseBombController::SetCollider(bool on) {
  if (const Ref<Collider> shape = Get<Collider>()) shape->SetEnabled(on);
}

void BaseBombController::OnDisabled() {
  bombState = BombState::生成;
  if (const Ref<Body> flight = Get<Body>()) flight->SetEnabled(false);
  // Undone before bombInfo is cleared, because the thrower is found through it. Otherwise the
  // object would go on passing through that fighter in later throws.
  if (bombInfo.PCM) Physics::SetPairIgnored(Object(), bombInfo.PCM->Object(), false);
  bombInfo = {};
}

// Contacts

static bool Touches(const Contact& contact, LayerMask layers) {
  return (Layer(contact.Object().Layer()) & layers) != 0;
}

// Fighters and fish of both sides count here as well as neutral objects.
bool BaseBombController::IsBombImmediately(const Contact& contact) {
  using S = SettingUtil;
  return Touches(contact, MaskOf(S::friendCollider, S::enemyCollider, S::neutralObjectLayer, S::friendFishLayer,
                                 S::enemyPlayLayer, S::enemyFishLayer));
}
// The narrower choice: friends and their fish are left out, so a bomb that asks this isn't set off
// by them.
bool BaseBombController::IsBombImmediatelyByEnemy(const Contact& contact) {
  using S = SettingUtil;
  return Touches(contact, MaskOf(S::enemyCollider, S::neutralObjectLayer, S::enemyFishLayer));
}

void BaseBombController::OnContactBegan(const Contact& contact) {
  // Triggers are sorted out first and don't use up the flag. Of solid contacts only the first
  // since the start of the throw reaches OnCollision.
  if (!contact.trigger && !std::exchange(isColldier, true)) OnCollision(contact);
}
// A contact that wasn't taken at its beginning still counts; the flag prevents a second report.
void BaseBombController::OnContactStays(const Contact& contact) { OnContactBegan(contact); }

// Flight

Colour BaseBombController::willColor() const { return bombInfo.EffColor.ToColor().Alpha(1); }

// Adds a body when the object has none. Places that only switch one off use Get instead, so as not
// to create it.
Ref<Body> BaseBombController::cloneRigidbody() const { return Object().GetOrAdd<Body>(); }

// Picks the starting speed with which the bomb reaches EndPos under its own pull. `distance` only
// sets how long the flight takes.
void BaseBombController::Fly(Vec3 pointA, float distance) {
  constexpr float Slow = 4;
  if (row.FlySpeed <= 0) {
    LogError("FlySpeed为0");
    row.FlySpeed = Slow;
  }
  // At least 0.1 is taken as the distance, so the time can't be zero in the division below. A
  // distance of 10 at speed 5 takes 2 seconds.
  const float seconds = std::max(distance, 0.1f) / row.FlySpeed;
  const Vec3 pointB = bombInfo.SkillMsg->EndPos;
  Drop(pointA);
  // The upward share makes up for the fall: with a pull of 10 over 2 seconds it is 10, which lifts
  // by 20 while the pull takes 20 away. It has to follow Drop, which sets the speed to zero.
  cloneRigidbody()->SetVelocity((pointB - pointA) / seconds + Up * (seconds * SettingUtil::slGrayValue / 2));
}

void BaseBombController::Drop(Vec3 from) {
  const Ref<Body> flight = cloneRigidbody();
  Object().SetPosition(from);
  // The engine's gravity stays off in flight because OnFixedStep applies a pull of its own; both
  // together would bring the bomb down short of its target.
  flight->gravity = false;
  flight->SetEnabled(true);
  flight->SetVelocity(Vec3(0));
  bombState = BombState::飞行;
}

// The ray starts 0.3 above the bomb and is 0.5 long, so for an upright bomb it reaches 0.2 below
// it. What it hits becomes the parent and carries the bomb along; with no hit the parent stays as
// it is.
void BaseBombController::StandOnGround() {
  if (const Hit ground = Physics::Ray(Position() + Up * 0.3f, -Object().UpAxis(), 0.5f, SettingUtil::LandMindRayLayer))
    Object().SetParent(ground.Object());
}

void BaseBombController::OnFixedStep() {
  if (bombState != BombState::飞行) return;
  const Ref<Body> flight = cloneRigidbody();
  flight->SetVelocity(flight->Velocity() - Up * (SettingUtil::slGrayValue * Time::FixedDelta));
}

// Leaving the flight state ends the pull from OnFixedStep, and the engine's gravity takes over
// while the fuse runs.
void BaseBombController::Land(float fuse) {
  bombState = BombState::爆炸;
  cloneRigidbody()->gravity = true;
  Run(WillBomb(fuse));
}

// Fixes the bomb to what it touched and turns its upper side towards the normal within half a
// second. The collider and body go off first, so that physics doesn't work against the turn.
Routine BaseBombController::MucusOnWall(Vec3 normal, Ref<SceneObject> touched) {
  constexpr float Settles = 0.5f;
  SetCollider(false);
  cloneRigidbody()->SetEnabled(false);
  Object().SetParent(touched);
  bombState = BombState::黏墙;
  // Starts from the present direction each time, so the parts add up and the bomb closes in on the
  // normal faster than `part` alone suggests.
  const auto turn = [&](float part) {
    const Vec3 up = Object().UpAxis();
    Object().SetRotation(FromTo(up, Lerp(up, normal, part)) * Object().Rotation());
  };
  for (float time = 0; time < Settles; time += Time::Delta()) {
    turn(time / Settles);
    co_await NextFrame();
  }
  turn(1);  // slow frames leave much of it
}

// In a brawl everybody is an opponent, but not to himself.
Ref<Collider> BaseBombController::Touched(Vec3 size, LayerMask mask) const {
  const bool brawl = GameCache::RoomInfo->IsDaLuanDouMode();
  // Half the size is passed on: a size of 2 reaches 1 to each side. The first collider that fits
  // is returned, not the nearest.
  for (const Ref<Collider>& touched : Physics::OverlapBox(Position(), size / 2.0f, Object().Rotation(), mask))
    if (touched && !(brawl && CheckHurtSelf(*touched, bombInfo.PCM))) return touched;
  return nullptr;
}

// The burst

Routine BaseBombController::WillBomb(float fuse) {
  Debuger::Log("willBomb");
  co_await Seconds(fuse);
  Debuger::Log("等待回收");
  Bomb();
}

// The burst is shown before its effects are worked out, and these run inside Guarded. FlyOver has
// to come last in any case, as it starts the recovery of the object.
void BaseBombController::Bomb() {
  bombState = BombState::等待回收;
  ShowBurst();
  Guarded("ThrowCollider.TriggleAfterAction", [this] { TriggleAfterAction(); });
  FlyOver();
}

Ref<SceneObject> BaseBombController::ShowBurst() { return ShowBurst(row.SkillEffect3); }

// Null when there is no art for the burst; the bomb's effects don't depend on it.
Ref<SceneObject> BaseBombController::ShowBurst(int artId) {
  const Ref<SceneObject> burst = EffectRecoveryManager::GetEffectGameObject(artId, willColor());
  if (!burst) return nullptr;
  return EffectRecoveryManager::ShowAt(Position(), burst);
}

// The camera shakes only if the blast took place, so not for a thrower who is gone.
void BaseBombController::TriggleAfterAction() {
  if (Blast()) ShakeNearby();
}

// A thrower who left the fight hurts nobody any more.
bool BaseBombController::Blast() {
  // Monsters are handled before the search for a thrower, which would end the blast if it found
  // none. They paint through a Painter of their own and strike the friends' layer.
  if (GameCache::IsMonster(bombInfo.AttackUserID)) {
    QXFightRange::BombPaintWithRay(bombInfo, Position(), Painter::OfMonster(bombInfo.AttackUserID));
    StrikeAll(SettingUtil::friendHarmRayLayer);
    return true;
  }
  const Ref<PlayerControllerManager> thrower = GameCache::GetPlayerPCM(bombInfo.AttackUserID);
  if (!thrower) return false;
  Paint(*thrower->PlayerInfo);
  StrikeAll(Victims(*thrower->PlayerInfo));
  return true;
}

void BaseBombController::Paint(PlayerInfo& thrower) const {
  QXFightRange::BombPaintWithRay(bombInfo, Position(), thrower);
}

void BaseBombController::StrikeAll(LayerMask victims) {
  for (const Ref<Collider>& touched : Physics::OverlapSphere(Position(), row.DamageRadius, victims))
    if (touched) Strike(*touched);
}

LayerMask BaseBombController::Victims(const PlayerInfo& thrower) const { return QXFight::willRayHarmLayer(thrower); }

float BaseBombController::HarmOn(const Collider& touched) const {
  // A collider can be touched at its edge while its centre lies outside. With a radius of 3 a
  // centre at 3.4 counts as 3, so it gets the harm of the rim and not less.
  return HarmAt(std::min(row.DamageRadius, glm::distance(Position(), touched.Position())));
}

void BaseBombController::Strike(Collider& touched) {
  Debuger::Log("手雷砸到东西了 ： {}", touched.Object().Name());
  // Harm that has dropped to zero or below isn't passed on, so it can't turn into healing.
  if (const float harm = HarmOn(touched); harm > 0) HitOther(touched, bombInfo, harm, Position());
}

// Harm falls in steps of half a unit. With an attack of 100 and a reduction of 10, a distance of
// 1.7 gives 3 steps and leaves 70.
float BaseBombController::HarmAt(float distance) const {
  return row.CAttackValue - static_cast<float>(Truncate(2 * distance)) * row.DamageReduce;
}

// Gives the fighter behind a collider only if it runs on this client and isn't the thrower;
// otherwise null.
Ref<PlayerControllerManager> BaseBombController::OwnVictim(const Collider& touched) const {
  const Ref<PlayerColliderController> body = touched.Object().Get<PlayerColliderController>();
  const Ref<PlayerControllerManager> victim = body ? body->pcm : nullptr;
  return victim && victim != bombInfo.PCM && victim->PlayerInfo->RunsHere() ? victim : nullptr;
}

// Each client adds buffs only to fighters that run on it, so one bomb doesn't add them once per
// client.
void BaseBombController::AddBuffs(const Collider& touched) const {
  if (const Ref<PlayerControllerManager> victim = OwnVictim(touched)) victim->playerBuffController->AddBuffs(row);
}

// Adds the row's buffs to a fighter and sends the event as a hit by itself on itself. Without a
// known thrower the location sent is 0.
void BaseBombController::Help(PlayerControllerManager& fighter, Vec3 place) const {
  fighter.playerBuffController->AddBuffs(row);
  const Ref<RoomUserInfo> owner = bombInfo.PCM ? bombInfo.PCM->PlayerInfo->ORoomUserInfo : nullptr;
  fighter.SendHitOfPlayerMessage(fighter, 0, place, row.ID, bombInfo.SkillMsgIdx, owner ? owner->Loc() : 0);
}

void BaseBombController::ShakeNearby() const {
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer())
    Debuger::Log(" 手雷爆炸》》》》》》{}", glm::distance(own->Position(), Position()));
  // The camera decides from the place of the burst whether it shakes; the log line is written only
  // if it did.
  if (LiveForEver::CameraFlow && LiveForEver::CameraFlow->ShakeOfBurst(Position()))
    Debuger::Log(" 手雷爆炸》》》》》》");
}

// Hangs the effect on the main camera with no offset or turn, so it stays before the player's eyes
// for the row's KeepTime. Null when there is no such effect.
Ref<SceneObject> BaseBombController::CoverView() const {
  const Ref<SceneObject> cover = EffectRecoveryManager::GetEffectGameObject(row.SkillEffect3, willColor());
  if (!cover) return nullptr;
  cover->SetParent(Camera::Main()->Object());
  cover->SetLocalPosition(Vec3(0));
  cover->SetLocalEuler(Vec3(0));
  cover->SetLocalScale(1);
  StayFor(row.KeepTime, *cover);
  return cover;
}

void BaseBombController::StayFor(float seconds, SceneObject& effect) const {
  const Ref<RecoveryTime> life = effect.Get<RecoveryTime>();
  if (!life) return;
  // The time is set before the recovery is resumed, so that it runs with the new length. An effect
  // without RecoveryTime is left as it is.
  life->Recovery_Time = seconds;
  effect.SetActive(true);
  life->ResumeRecovery();
  life->OnInitWithAudioSourceAndClip(willPlayerAudioSource);
}

// Collider and body go off at once, so during the short wait that follows the bomb touches nothing
// more.
void BaseBombController::FlyOver() {
  SetCollider(false);
  if (const Ref<Body> flight = Get<Body>()) flight->SetEnabled(false);
  Run(RecoveryThisGameObject());
}

Routine BaseBombController::RecoveryThisGameObject() {
  co_await Seconds(0.1);
  // Let go of what it stuck to or stood on before recovery begins, so it no longer depends on that
  // object.
  Object().SetParent(nullptr);
  Get<RecoveryTime>()->WaitForRecoveryWithTime();
}
