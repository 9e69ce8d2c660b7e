#include "modes/robots/PlayerAI.h"

#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/skills/BaseSkill.h"

static const RegisterComponent<PlayerAI> registered;

static constexpr float Full = 100;  // the stick, pushed as far as it goes

static PlayerControllerManager& Me() { return *GameCache::MainPlayer(); }

void PlayerAI::Play() { Me().Object().GetOrAdd<PlayerAI>(); }

void PlayerAI::DestroyAI() {
  if (const Ref<PlayerAI> thumb = GameCache::MainPlayer() ? Me().Get<PlayerAI>() : nullptr)
    Me().Object().Remove(*thumb);
}

void PlayerAI::OnCreated() { Me().On_JoystickLeftMoveStart(Vec2(0)); }

void PlayerAI::OnDestroyed() {
  if (!GameCache::MainPlayer()) return;
  Press(false);
  Me().On_JoystickLeftMoveEnd();
}

void PlayerAI::OnFrame() {
  constexpr float InReach = 10, Anywhere = 200;
  const PlayerInfo& info = *Me().PlayerInfo;
  if (!ScenesManager::IsRunning() || info.Hp->IsDie() || info.Hp->IsReliving) return Press(false);
  const Ref<PlayerControllerManager> near = GetTarget(InReach), target = near ? near : GetTarget(Anywhere);
  if (near && Sees(*near)) {
    LookAtTarget(near->Position());
    if (Time::Now() > sideUntil) side = -side, sideUntil = Time::Now() + Random::Range(0.6f, 1.6f);
    Me().On_JoystickLeftMove({side * Full, 0});
    Fire(near);
  } else if (target) {
    Chase(*target);
    Fire({});
  }
}

Ref<PlayerControllerManager> PlayerAI::GetTarget(float distance) const {
  Ref<PlayerControllerManager> nearest;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter || fighter->PlayerInfo->Group == Me().PlayerInfo->Group || fighter->PlayerInfo->Hp->IsDie()) continue;
    const float away = glm::distance(fighter->Position(), Position());
    if (away <= distance) nearest = fighter, distance = away;
  }
  return nearest;
}

bool PlayerAI::Sees(const PlayerControllerManager& target) const {
  const Vec3 look = target.Position() - Position();
  return !Physics::Ray(Position() + Up, look, glm::length(look), SettingUtil::floorRayLayer);
}

void PlayerAI::Chase(const PlayerControllerManager& target) {
  constexpr float Arrived = 1.2f, Keeps = 3;  // metres, seconds
  const auto flat = [](Vec3 from) { return Vec3(from.x, 0, from.z); };
  if (Time::Now() > wayUntil) {
    way = Nav::Path(Position(), target.Position());
    wayUntil = Time::Now() + Keeps;
  }
  while (!way.empty() && glm::distance(flat(way.front()), flat(Position())) < Arrived) way.erase(way.begin());
  LookAtTarget(way.empty() ? target.Position() : way.front());
  Me().On_JoystickLeftMove({0, Full});
}

void PlayerAI::Fire(const Ref<PlayerControllerManager>& target) {
  const PlayerInfo& info = *Me().PlayerInfo;
  if (Refills()) return Press(false);
  if (target && info.Energy.Cur >= info.Energy.Max && Me().activeSkill) Me().activeSkill->UserSkill();
  if (target && info.BombFillAmount >= 1 && FightBaseUI::BInstance) FightBaseUI::BInstance->ThrowButtonClick();
  Press(true);
}

// As an ink-fish, from an empty tank until it is nearly full, but not where it hurts. He changes at most once a second.
bool PlayerAI::Refills() {
  constexpr float Empty = 0.1f, Enough = 0.8f;
  const PlayerInfo& info = *Me().PlayerInfo;
  const bool dives = info.Form() == SelfMode::墨鱼;
  const float ink = info.Ink.Cur / info.Ink.Max;
  const bool wants = ink < (dives ? Enough : Empty) && !info.IsEnemyColor();
  if (wants != dives && Time::Now() > formSince + 1) {
    formSince = Time::Now();
    Me().AddChangeModeMsgToCache();
  }
  return wants || dives;
}

void PlayerAI::LookAtTarget(Vec3 place) {
  constexpr float Speed = 270;  // degrees a second
  const Vec3 look(place.x - Position().x, 0, place.z - Position().z);
  if (glm::length(look) > 0.01f)
    Object().SetRotation(RotateTowards(Object().Rotation(), LookRotation(look), Speed * Time::Delta()));
}

void PlayerAI::Press(bool fires) {
  const std::shared_ptr<BaseSkill> weapon = Me().attackSkill;
  if (!weapon) return;
  if (fires != std::exchange(pressed, fires)) fires ? weapon->UserSkillStart() : weapon->UserSkillEnd();
  if (fires) weapon->UserSkill();
}
