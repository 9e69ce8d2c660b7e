#include "modes/ShootingRange.h"

#include "core/AudioManager.h"
#include "core/EventHandlerManager.h"
#include "core/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/MapAction.h"
#include "fight/hud/FightingUI.h"
#include "fight/paint/PaintColorController.h"
#include "modes/MonstersManager.h"
#include "ui/Screens.h"

static const RegisterComponent<ShootingRange> registered;
static const RegisterComponent<TargetEnemyCtrl> target;
static const Screens::Is screen("ShootingRange", [](int) { ShootingRange::Enter(); });

// In a room of his own, which no server knows.
void ShootingRange::Enter() {
  constexpr int Schemes = 10;
  const Role& role = *GameCache::GameUserInfo;
  const RoleInfo& info = *role.roleInfo;
  RoomInfo& room = *GameCache::RoomInfo;
  room.Clean();
  room.groid = role.roleId;
  room.SetMFightStyle(FightStyle::靶场);
  const int scheme = Random::Range(0, Schemes);
  room.LeftColor = TeamColours::GetColor(scheme, 1);
  room.RightColor = TeamColours::GetColor(scheme, 0);
  const auto seat = std::make_shared<RoomUserInfo>();
  seat->gid = role.roleId;
  seat->name = info.name;
  seat->isOwner = true;
  seat->sex = info.sex;
  seat->characterColor = info.color;
  seat->eyeColor = info.eyeColor;
  seat->UserEquips = {.WeaponID = info.WeaponId,
                      .TireID = info.TireId,
                      .ClothID = info.ClothId,
                      .ShoesID = info.ShoesId,
                      .PendantID = info.PendantId,
                      .SuitID = info.TaozhuangId,
                      .FootEffID = info.FootEffId};
  seat->SetLoc(1);
  seat->TakeWeaponSkills();
  seat->selfColor = room.LeftColor.ToColour();
  room.RoomUserList.push_back(seat);
  const auto map = std::ranges::find(GameCache::Map, static_cast<int>(FightStyle::靶场), &GameMap::Type);
  if (map == GameCache::Map.end()) return;
  room.mapId = map->ID;
  MapAction::EnterMap(&*map);
}

void ShootingRange::Begin() {
  FightingUI::Instance->InitDabachangUI();
  EventHandlerManager::OnWeaponChange.Add(*this, [this](int item) { ChangeWeapon(item); });
}

// With bare ground and all targets, so that the new one can be compared.
void ShootingRange::ChangeWeapon(int item) {
  FightingUI::Instance->ChangeDabachangWeaponImg(item);
  PaintColorController::Instance->ResetAllColor();
  for (const Ref<MonsterCtrl>& monster : MonstersManager::MonsterList)
    if (const Ref<TargetEnemyCtrl> hit = monster ? monster->Object().Get<TargetEnemyCtrl>() : nullptr) hit->ReLiveNow();
  PlayerControllerManager& own = *GameCache::MainPlayer();
  own.Run(own.DieChangeWeapon(item));
}

// Targets

void TargetEnemyCtrl::DeHit(float change) {
  constexpr float Above = 2.4f;
  HitCounter::DeHit(change);
  FightingUI::Instance->ShowDamage(Position() + Up * Above, -change);
}

void TargetEnemyCtrl::Full() {
  constexpr int Pop = 60062;
  constexpr float Away = 4;  // seconds
  dead = true;
  ShowEffect(DeathEffect, Attacker()->SelfTrueColor());
  AudioManager::PlayAudio(Pop);
  Splat("Brush_1", 1);
  Figure->SetActive(false);
  for (const Ref<Collider>& body : Object().AllBelow<Collider>()) body->SetEnabled(false);
  After(Away, [this, death = ++deaths] {
    if (death == deaths) ReLiveNow();
  });
}

void TargetEnemyCtrl::ReLiveNow() {
  if (!dead) return;
  ++deaths;
  Reset();
  Figure->SetActive(true);
  for (const Ref<Collider>& body : Object().AllBelow<Collider>()) body->SetEnabled(true);
  Tween::Scale(*Figure, 1, 0.3f).From(0.0f).Ease(OutBack);
}
