/*
 * Runs a monster from its set-up through hits, attacks and movement to its death. A hit comes in
 * at the collider, goes through Hurt, which judges whether it fells, and then by message or
 * directly to SetHurt, DeHit, CheckDead and Die. Attacks go through Attack to SetFireTarget, which
 * picks the overridable method. BeHitWithBasicInfo has to run before Hurt, because the stored
 * attacker determines who sends the hit, whose ink is splashed and who gets the loot.
 */
#include "fight/monsters/MonsterCtrl.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Skill.h"
#include "engine/anim/animator.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/IMode.h"
#include "fight/flow/ScenesManager.h"
#include "fight/link/ModeMessages.h"
#include "fight/monsters/MonsterColliderController.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/paint/QXFightRange.h"
#include "fight/paint/RenderingController.h"
#include "fight/skills/SkillServers.h"
#include "figures/QXRunTimeAnimator.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<MonsterCtrl> monster;
static const RegisterComponent<MonsterColliderController> part;

void MonsterCtrl::InitData() {
  if (const MonsterData* const row = GameCache::MonsterDataLists.Find(MonsterDataID)) Data = *row;
  // Some weapons make their owner tougher. Robot enemies have one of the fighters' instead.
  const Skill* const weapon = SkillServers::GetSkillByID(Data.GunDataID);
  if (Data.GunDataID && !weapon && !Item::GetItemByID(Data.GunDataID)) LogError("Data.GunDataID {}", Data.GunDataID);
  // A row without positive hit points counts as 100, so with a weapon that adds 20 the monster
  // starts with 120.
  Hp.emplace((Data.Hp > 0 ? static_cast<float>(Data.Hp) : 100) + (weapon ? weapon->AddBlood : 0));
}

void MonsterCtrl::InitMonster() {
  InitData();
  if (const char* const moves = Moves(); Figure && *moves)
    QXRunTimeAnimator::SetOverrideController(Figure->Get<Animator>(), moves);
  if (const Ref<Visual> meshRender = Object().GetBelow<Visual>()) meshRender->Object().GetOrAdd<RenderingController>();
  MonstersManager::AddMonster(*this);
}

// Counts from 0, which keeps the number small enough for the 16 bits it has in a hit message.
int MonsterCtrl::MonsterID() const { return UserId - GameCache::MinMonsterID; }
bool MonsterCtrl::IsDead() const { return dead; }

void MonsterCtrl::OnDestroyed() { MonstersManager::RemoveMonster(*this); }

bool MonsterCtrl::Decides() { return Fight::Now() && Fight::Now()->referee->DecidesMode(); }

// Hits

void MonsterColliderController::OnCreated() {
  selfRace = Race::怪物;
  if (!Mc) Mc = Object().GetAbove<MonsterCtrl>();
}

void MonsterColliderController::OnHurtOfCollider(float damage, const BasicInfo& by, Race attackRace, int) {
  // Comes before the lookup of a fighter, as a monster's hit is credited differently. Damage is
  // positive here and turns negative from this point on.
  if (Mc && attackRace == Race::怪物) return Mc->HurtByMonster(-damage);
  const Ref<PlayerControllerManager> attacker = GameCache::GetPlayerPCM(by.attackerID);
  // Only the client that runs the attacker goes on, otherwise one hit would be counted by several
  // clients.
  if (!Mc || !attacker || !attacker->PlayerInfo->RunsHere() || !Mc->Feels(by.killSkillID)) return;
  Mc->BeHitWithBasicInfo(*attacker->PlayerInfo);
  Mc->Hurt(-damage * attacker->robotHarmAtten());
}

void MonsterCtrl::BeHitWithBasicInfo(const PlayerInfo& info) { attacker = info.UserId; }

void MonsterCtrl::Hurt(float hitValue) {
  constexpr int CannotBeHit = 3;
  if (Data.Camp == CannotBeHit || dead) return;
  const Ref<PlayerInfo> by = currentPlayerInfo();
  // Judged before the hit is sent, by the hit points as they stand on this client; the verdict
  // travels with the message.
  const bool falls = FallsBy(hitValue);
  by ? SendMonsterHurt(*by, hitValue, falls) : SetHurt(hitValue, falls);
}

void MonsterCtrl::SendMonsterHurt(PlayerInfo& by, float hitValue, bool falls) const {
  constexpr float Most = 3000;
  // Sent in tenths: -12.34 becomes -123. The limit of 3000 gives 30000 at most, which still fits
  // into 16 bits.
  IMode::Do(by, {IMode::HitsMonster, static_cast<int16_t>(MonsterID()),
                 static_cast<int16_t>(std::clamp(hitValue, -Most, Most) * 10), falls});
}

void MonsterCtrl::Fire(Vec3 way, float thrown) {
  MonsterFireMessage attack;
  // The length carries the throw: a grenade thrown 6 metres is sent as a vector 7 long, a plain
  // shot as one 1 long. SetFireTarget takes the 1 off again.
  attack.vDir = Normalise(way) * (1 + thrown);
  Attack(attack);
}

void MonsterCtrl::Attack(const MonsterFireMessage& attack) {
  // Without a running mode there is nobody to send through, so the attack happens here at once.
  IMode::Instance ? IMode::Instance->SendMonsterFire(*this, attack) : SetFireTarget(attack);
}

void MonsterCtrl::SetFireTarget(const MonsterFireMessage& attack) {
  const Vec3 way = Normalise(attack.vDir);
  const float thrown = glm::length(attack.vDir) - 1;
  switch (attack.fireType) {
    case MonsterFireMessage::None:
      // With no type given the length decides: up to 0.5 beyond 1 is still a plain shot, so small
      // errors in the length do not make a grenade of it.
      return thrown > 0.5f ? FireSpecialTarget(way * thrown) : FireTarget(way);
    case MonsterFireMessage::普通攻击:
      return FireTarget(way);
    case MonsterFireMessage::法术攻击:
      return FireMagicTarget(way);
    case MonsterFireMessage::特殊攻击:
      return FireSpecialTarget(way);
  }
}

void MonsterCtrl::HurtByMonster(float hitValue) {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // Just the deciding client passes the hit on, so that it counts once.
  if (!own || !Decides()) return;
  BeHitWithBasicInfo(*own->PlayerInfo);  // whose client tells the others
  Hurt(hitValue);
}

// What is left of it differs a little from client to client. It falls where somebody fells it, and then for everybody.
void MonsterCtrl::SetHurt(float hitValue, bool falls) {
  if (dead) return;
  if (const Ref<PlayerInfo> by = currentPlayerInfo(); by && !by->RunsHere())
    Debuger::Log("接收其他端传来的消息，怪物被打中   :  {} {}", UserId, hitValue);
  // A hit that did not fell it leaves at least 1 hit point: with 5 left, -20 is cut to -4. One
  // that did takes the full maximum, so it falls whatever is left here.
  DeHit(falls ? -Hp->Max : std::max(hitValue, 1 - Hp->Cur()));
}

void MonsterCtrl::SetLeft(float share) {
  if (dead) return;
  Hp->SetCur(share * Hp->Max);
  // Falls at a share of 0, but does not flinch as it would after DeHit.
  CheckDead();
}

void MonsterCtrl::Vanish() {
  // Skips Die, so there is no effect, ink, sound or loot. The flag makes later hits and places
  // bounce off until the object is gone.
  dead = true;
  Object().Destroy();
}

bool MonsterCtrl::IsToTell() {
  // The exchange stores the present position on each call, so movement is measured since the last
  // call and not since the last frame. It has to run for every type, hence before the type is
  // looked at.
  const bool moved = !Near(std::exchange(lastPosition, Position()), Position());
  return monsterType == MonsterType::经常移动物体 || (moved && monsterType == MonsterType::偶尔移动物体);
}

void MonsterCtrl::Recover() { Hp->Add(static_cast<float>(Data.HPRecover) * Time::Delta()); }

// Each new place restarts the turn from the rotation it has now, so a message that comes mid-turn
// causes no jump.
void MonsterCtrl::SetPlace(Vec3 place, float turn) { told = {place, Object().Rotation(), AngleAxis(turn, Up)}; }

void MonsterCtrl::GoAsTold() {
  constexpr float Pause = 0.2f, Turning = 0.0999f;  // seconds
  if (!told || dead) return;
  told->since += Time::Delta();
  const Vec3 way = told->place - Position();
  Walk(glm::length(way) > 0.1f);
  // Closes a part of what remains each frame: at 0.02 seconds a tenth of it. The minimum keeps a
  // long frame from overshooting.
  Object().SetPosition(Position() + way * std::min(1.0f, Time::Delta() / Pause));
  // Unlike the position, the turn runs evenly from start to end and is complete after 0.0999
  // seconds.
  Object().SetRotation(Slerp(told->from, told->to, std::min(1.0f, told->since / Turning)));
}

void MonsterCtrl::DeHit(float hitValue) {
  if (dead) return;
  // Healing stops at the maximum and damage at 0, which is the value CheckDead looks for.
  Hp->SetCur(std::clamp(Hp->Cur() + hitValue, 0.0f, Hp->Max));
  if (!CheckDead()) Flinch();
}

bool MonsterCtrl::CheckDead() {
  // Does not ask whether it is dead already; DeHit and SetLeft do so first, and any other caller
  // must too, or effects and loot would come twice.
  if (Hp->Cur() <= 0) Die();
  return dead;
}

// Death

void MonsterCtrl::Die() {
  constexpr int Sound = 60069;
  dead = true;
  const PlayerInfo& own = *GameCache::MainPlayer()->PlayerInfo;
  EffectToTfPosition(DeathEffect, DeathInOwnColour ? own.SelfTrueColor() : own.EnemyTrueColor());
  Splat("Frag_1", 1);
  DeathDropItem();
  AudioManager::PlayAudio(Sound);
  if (Figure) Figure->SetActive(false);
  // The object stays for GoneAfter seconds, so its colliders are switched off to let shots and
  // fighters pass. It remains in the manager's list until it is destroyed, which is why users of
  // the list check IsDead.
  for (const Ref<Collider>& body : Object().AllBelow<Collider>()) body->SetEnabled(false);
  SetEnabled(false);
  Object().Destroy(GoneAfter);
}

void MonsterCtrl::DeathDropItem() const {
  constexpr int Tornado = 1, Heart = 2;
  const Ref<PlayerInfo> owner = currentPlayerInfo();
  if (!owner) return;
  const auto drop = [&](const std::string& what) {
    const Vec3 place = Position() + Vec3(Random::Range(0.0f, 1.0f), 0, Random::Range(0.0f, 1.0f));
    // The model is handed over in a callback, so place and owner are captured by value and the
    // monster itself is not needed any more.
    ScenesManager::GetNewGameObject("Model/Monsters/" + what + ".rs", [=](Ref<SceneObject> model) {
      const Ref<Loot> loot = model->GetBelow<Loot>();
      // Taken out of the model first, because the model is destroyed below and would take the loot
      // with it.
      loot->Object().SetParent(nullptr);
      loot->Object().SetPosition(place);
      if (owner) loot->TakeBy(*owner);
      Debuger::Log("Drop");
      model->Destroy();
    });
  };
  if (Data.IfDropCoin)
    for (int coins = Random::Range(Data.DropCoinMin, Data.DropCoinMax + 1); coins > 0; --coins) drop("Coin");
  if (DropType == Tornado) drop("Tornado");
  if (DropType == Heart) drop("Heart");
}

Ref<PlayerInfo> MonsterCtrl::currentPlayerInfo() const {
  const Ref<PlayerControllerManager> by = GameCache::GetPlayerPCM(attacker);
  // Null comes back only when there is no own fighter either; Hurt then applies the hit locally,
  // and there is no loot or ink.
  const Ref<PlayerControllerManager> who = by ? by : GameCache::MainPlayer();
  if (!who) return nullptr;
  return *who->PlayerInfo;
}

void MonsterCtrl::Splat(const char* shape, float size) const {
  if (const Ref<PlayerInfo> by = currentPlayerInfo()) Splat(*by, shape, size);
}

void MonsterCtrl::Splat(const Painter& painter, const char* shape, float size) const {
  const Vec3 floor = LibsVector::GetFloorPos(Position() + Up * 2.0f);
  // A zero vector stands for no floor found, and then nothing is painted.
  if (floor != Vec3(0)) LibsDyeInk::DyeInk(painter, shape, floor + Up * 0.2f, size);
}

Ref<SceneObject> MonsterCtrl::EffectToTfPosition(const std::string& effect, const Colour& colour) const {
  return EffectRecoveryManager::ShowAt(Position(), EffectRecoveryManager::GetEffectGameObject(effect, colour));
}

void MonsterCtrl::MonsterRotate(Vec3 place) {
  // Dropping the height keeps it upright. A place straight above or below leaves no direction, so
  // it does not turn.
  const Vec3 way = (place - Position()) * Vec3(1, 0, 1);
  if (way != Vec3(0))
    Object().SetRotation(Slerp(Object().Rotation(), LookRotation(way),
                               static_cast<float>(Data.Rotationalspeed) / 360 * Pi * Time::Delta()));
}

void MonsterCtrl::Play(std::string_view move) const {
  if (const Ref<Animator> figure = Figure ? Figure->Get<Animator>() : nullptr) figure->Trigger(AnimName(move));
}

void MonsterCtrl::Walk(bool walks) const {
  if (const Ref<Animator> figure = Figure ? Figure->Get<Animator>() : nullptr) figure->Set("Run", walks);
}
