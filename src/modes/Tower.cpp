/*
 * Lets the towers and cores of both sides shoot, take damage and fall. Where Decides() holds,
 * EachFrame picks a target and fires; elsewhere UpdateFreMessage sets the health and repeats the
 * shots it is told of. Ordinary hits go through DeHit, which asks for an opponent, while the
 * cannon uses Strike and passes that test by. A core adds a shield, which swallows ordinary hits
 * until HideHudun takes it away, and energy.
 */
#include "modes/Tower.h"

#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/fighter/NearestFighter.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/link/TowerDownProtocol.h"
#include "fight/model/FallenPieces.h"
#include "fight/paint/RayVerts.h"
#include "modes/CenterTowerManager.h"
#include "modes/EnemyMachineGunSkill.h"
#include "modes/TowerListManager.h"

static const RegisterComponent<Tower> tower;
static const RegisterComponent<BaseCore> core;

constexpr float Reach = 15, BetweenShots = 1.5f;

static Colour ColourOf(int side) {
  const RoomInfo& room = *GameCache::RoomInfo;
  return (side ? room.LeftColor : room.RightColor).ToColor().Alpha(1);
}

// Shots of the other side hit it, those of the own one fly on.
void Tower::Begin() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // Odd places and odd groups are the left side: a tower at place 3 is friendly to a fighter of
  // group 1. With no own player it counts as an enemy.
  const bool friendly = own && own->PlayerInfo->Group % 2 == Side();
  for (const Ref<BaseOnHurtController>& part : Object().AllBelow<BaseOnHurtController>())
    part->Object().SetLayer(friendly ? SettingUtil::friendCollider : SettingUtil::enemyCollider);
  for (const Ref<Visual>& part : TeamParts) part->OwnMaterial().Set("_Color", ColourOf(Side()));
}

void Tower::EachFrame() {
  wait -= Time::Delta();
  if (dead || !Gun || wait > 0 || !Decides()) return;
  const Vec3 muzzle = Gun->Position();
  // The search starts one Up below the muzzle while the shot goes one Up above the fighter's
  // position, so the reach compares the same length as the line of sight does.
  const auto nearest = NearestFighter(muzzle - Up, Reach, [&](const PlayerControllerManager& fighter) {
    const Vec3 way = fighter.Position() + Up - muzzle;
    return fighter.PlayerInfo->Group % 2 != Side() &&
           !Physics::Ray(muzzle, way, glm::length(way), SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
  });
  if (!nearest) return;
  // Set only when it fires: with nobody in reach it looks again in the next frame, and shoots at
  // the first one who comes.
  wait = BetweenShots;
  Fire(nearest->Position() + Up);
}

void Tower::Fire(Vec3 target) {
  Aim(target);
  const RoomInfo& room = *GameCache::RoomInfo;
  // Gun's position is read after Aim, so the shot starts where the muzzle is once the tower has
  // turned.
  EnemyMachineGunSkill::MonsterFire(
      *this, Data.GunDataID,
      {.from = Gun->Position(), .to = target, .colour = Side() ? room.LeftColor : room.RightColor});
}

void Tower::UpdateFreMessage(const GuardData& told) {
  SetLeft(told.Blood / 100.0f);
  if (told.IsAttack && !dead && Gun) Fire(told.AttackPos);
}

void Tower::Aim(Vec3 place) const {
  const Vec3 way = place - rotateTransform_y->Position();
  // The height is dropped here, so this part only turns and stays upright. For a way of (3, 4, 0)
  // it looks along (3, 0, 0), and the other part along (3, 4, 0).
  rotateTransform_x->SetRotation(LookRotation({way.x, 0, way.z}));
  rotateTransform_y->SetRotation(LookRotation(way));
}

void Tower::DeHit(float hitValue) {
  // A hit without a known attacker does nothing, and neither does one from the own side.
  const Ref<PlayerInfo> by = currentPlayerInfo();
  if (by && by->Group % 2 != Side()) MonsterCtrl::DeHit(hitValue);
}

bool Tower::Feels(int skill) const {
  return !CenterTowerManager::Instance || skill != CenterTowerManager::Instance->Data.GunDataID;
}

void Tower::Strike(float share) {
  // Damage is negative: half of 2000 goes in as -1000. The base class is called directly because
  // the overrides would ask for an attacker, or for the shield to be down.
  if (Decides()) MonsterCtrl::DeHit(-share * Hp->Max);  // the others hear of it
}

// A tower falls to pieces, a core burns up in its blast.
void Tower::Die() {
  constexpr float Burns = 0.86f, PiecesStay = 10;  // seconds
  dead = true;
  EffectToTfPosition(DeathEffect, ColourOf(1 - Side()));
  Splat(Painter::OfMonster(UserId), "Frag_1", 1.5f);
  for (const Ref<Collider>& body : Object().AllBelow<Collider>()) body->SetEnabled(false);
  if (!Rubble) return void(After(Burns, [this] { Figure->SetActive(false); }));
  Figure->SetActive(false);
  constexpr int Times = 3;
  constexpr float Far = 5;
  std::vector<Ref<SceneObject>> stones;
  // Each child of Rubble is used three times in a row: 4 children make 12 stones, with i / Times
  // giving 0, 0, 0, 1, 1, 1 and so on.
  for (size_t i = 0; i < Times * Rubble->ChildCount(); ++i) stones.push_back(Rubble->Child(i / Times));
  DropPieces(stones, Far, PiecesStay);
}

// The core

void BaseCore::Begin() {
  Tower::Begin();
  Sphere_hudun->Get<Visual>()->OwnMaterial().Set("_Color", ColourOf(Side()).Alpha(0.35f));
}

void BaseCore::UpdateFreMessage(const HomeData& told) {
  Energy = told.Energy;
  SetLeft(told.Blood / 100.0f);
}

bool BaseCore::MyHomeEnergyEnough() const { return !dead && Energy >= Full; }

void BaseCore::HideHudun() {
  // Called in each frame once the towers are down, so this test keeps the burst to a single time.
  if (!Sphere_hudun->ActiveSelf()) return;
  Sphere_hudun->SetActive(false);
  EffectToTfPosition("hudun_bomb", ColourOf(Side()));
}

void BaseCore::ActionDeadForFightResult() {
  HideHudun();
  // A core that has fallen already must not burst a second time.
  if (!dead) Die();
}

void BaseCore::DeHit(float hitValue) {
  if (!Sphere_hudun->ActiveSelf()) Tower::DeHit(hitValue);
}
