/*
 * Runs a local practice fight in which the player swaps weapons and shoots at targets that come
 * back. Choosing a weapon while he is in play replaces the whole fighter, then wipes the paint and
 * brings back the burst balloons. A target goes from DeHit to Full, which hides it and starts
 * ReLive; that routine or a weapon change ends in ReLiveNow. The count in deaths keeps the two
 * ways back apart.
 */
#include "modes/ShootingRange.h"

#include "core/EventHandlerManager.h"
#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/paint/PaintColorController.h"
#include "fight/skills/BaseSkill.h"
#include "ui/AudioManager.h"
#include "ui/Screens.h"

static const RegisterComponent<ShootingRange> registered;
static const RegisterComponent<TargetEnemyCtrl> board;
static const RegisterComponent<BallonEnemyCtrl> balloon;
static const Screens::Is screen("ShootingRange", [](int) { ShootingRange::EneterDaBaChang(); });

void ShootingRange::EneterDaBaChang() {
  RoomInfo::MakeLocal(FightStyle::靶场).AddSelf();
  MapAction::EnterDaBaChang();
}

void ShootingRange::InitComplete() {
  FightingUI::Instance->InitDabachangUI();
  EventHandlerManager::OnWeaponChange.Add(*this, [this](int item) { ChangeWeapon(item); });
}

// On bare ground and before all balloons, so that weapons can be compared.
void ShootingRange::ChangeWeapon(int item) {
  PlayerControllerManager& own = *GameCache::MainPlayer();
  if (own.life->IsOut())
    own.SJWQChangeWeapon(item);  // he comes back with it
  else
    ChangeFighter(own, item);
  FightingUI::Instance->ChangeDabachangWeaponImg(item);
  PaintColorController::Instance->ResetAllColor();
  // Entries of the list can be null, and plain targets are passed over: they wait for their own
  // ReLive.
  for (const Ref<MonsterCtrl>& monster : MonstersManager::MonsterList)
    if (const Ref<BallonEnemyCtrl> hit = monster ? monster->Object().Get<BallonEnemyCtrl>() : nullptr) hit->ReLiveNow();
}

// A new one stands where the old one did.
void ShootingRange::ChangeFighter(PlayerControllerManager& old, int weapon) {
  if (old.activeSkill) old.activeSkill->PlayerDie(0);  // a cannon goes with who set it up
  old.ClearBuffs(true);                                // and so does a shield
  // Place and facing are copied now because RemovePlayerObj takes the old fighter away before the
  // new one is there to receive them.
  const Vec3 place = old.Position();
  const Quat facing = old.Object().Rotation();
  RoomUserInfo& seat = *old.PlayerInfo->ORoomUserInfo;
  seat.UserEquips.WeaponID = weapon;
  // The skills follow from the weapon, so WeaponID has to be set first, and both before AddPlayer
  // builds a fighter from the seat.
  seat.TakeWeaponSkills();
  GameCache::RemovePlayerObj();
  ScenesManager::AddPlayer(seat);
  PlayerControllerManager& own = *GameCache::MainPlayer();
  own.mCharactrerController->Teleport(place);
  own.Object().SetRotation(facing);
  // Camera, HUD and crosshair come last, when MainPlayer() is already the new fighter.
  ScenesManager::InitCameraFlow();
  FightingUI::Instance->InitWithPlayer();
  CrosshairController::Instance->ChangeWeaponReset();
}

// Targets

void TargetEnemyCtrl::InitMonster() {
  QiqiuEnemyCtrl::InitMonster();
  for (const Ref<Visual>& part : Figure->AllBelow<Visual>())
    if (part->Name() == "Paint") part->OwnMaterial().Set("_Color", GameCache::RoomInfo->LeftColor.ToColor());
}

void TargetEnemyCtrl::DeHit(float hitValue) {
  // Only the hit that takes it from standing to dead is shown as the deadly one. Hits come in as
  // negative numbers: -40 is shown as 40.
  const bool stood = !dead;
  QiqiuEnemyCtrl::DeHit(hitValue);
  ShowHUDTest(-hitValue, stood && dead);
}

void TargetEnemyCtrl::ShowHUDTest(float damage, bool isDead) const {
  constexpr float Above = 2.4f;
  if (IsCanRelive) FightingUI::Instance->ShowDamage(Position() + Up * Above, damage, isDead);
}

void TargetEnemyCtrl::Full() {
  constexpr int Pop = 60062;
  dead = true;
  EffectToTfPosition(DeathEffect, GameCache::MainPlayer()->PlayerInfo->SelfTrueColor());
  AudioManager::PlayAudio(Pop);
  Splat("Brush_1", 1);
  // Just the figure is hidden and the colliders switched off; the object itself stays active for
  // the routine that brings it back.
  Figure->SetActive(false);
  for (const Ref<Collider>& body : Object().AllBelow<Collider>()) body->SetEnabled(false);
  if (!IsCanRelive) return Object().Destroy(1);
  Run(ReLive());
}

Routine TargetEnemyCtrl::ReLive() {
  // Each wait remembers its own number. Say it bursts (1), a weapon change brings it back (2) and
  // it bursts again (3): the first wait ends with 1 against 3 and does nothing, the second finds 3
  // and revives it.
  const int death = ++deaths;
  co_await Seconds(4);
  if (death == deaths) ReLiveNow();
}

void TargetEnemyCtrl::ReLiveNow() {
  if (!dead) return;
  ++deaths;
  Reset();
  Figure->SetActive(true);
  for (const Ref<Collider>& body : Object().AllBelow<Collider>()) body->SetEnabled(true);
  Tween::Scale(*Figure, 1, 0.3f).From(0.0f).Ease(OutBack);
  ShowHUDTest(0, false);
}
