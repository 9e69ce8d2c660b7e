#include "fight/harm/LongJuanFengController.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/Skill.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/SkillMessage.h"

static const RegisterComponent<LongJuanFengController> registered;

void LongJuanFengController::InitWithWeaponInfo(const BulletInfo& bullet) {
  bulletInfo = bullet;
  const SkillMessage& shot = *bullet.SkillMsg;
  const Vec3 way = shot.EndPos - shot.StartPos;
  const float seconds = glm::length(way) / std::max(bullet.SkillInfo->FlySpeed, 0.1f);
  speed = Normalise(way) * bullet.SkillInfo->FlySpeed;
  harmRange = bullet.SkillInfo->DamageSpace;
  nextEffectTime = Time::Now();
  endTime = Time::Now() + static_cast<double>(seconds);
  Object().SetParent(nullptr);
  Object().Place(shot.StartPos, bullet.PCM->Object().Rotation());
  Object().SetActive(true);
}

void LongJuanFengController::OnFrame() {
  constexpr double Tick = 0.15;
  constexpr float Climbs = 3, Deepest = 400;
  if (Time::Now() >= nextEffectTime) {
    nextEffectTime = Time::Now() + Tick;
    SkillEffectInTime();
    QXFightRange::FightWithLongJuanFeng(Position(), bulletInfo);
  }
  const Vec3 next = Position() + speed * Time::Delta();
  const Hit ground = Physics::Ray(next + Up * Climbs, -Up, Deepest, SettingUtil::floorRayLayer);
  const bool isOver = Time::Now() >= endTime;
  if (isOver) Debuger::Log("LJFOver~~~");
  if (ground)
    Object().SetPosition(ground.point);
  else
    Debuger::Log("zerozero");
  if (!ground || isOver) Object().SetActive(false);
}

bool LongJuanFengController::Reaches(Vec3 body) const {
  const Vec3 way = body - Position();
  return way.y > -1 && way.y < harmRange.y - 1 && glm::length(Vec2(way.x, way.z)) < harmRange.x;
}

void LongJuanFengController::SkillEffectInTime() const {
  constexpr float FighterHarm = 1000, MonsterHarm = 500;
  const Ref<PlayerControllerManager> attacker = GameCache::GetPlayerPCM(bulletInfo.AttackUserID);
  if (!attacker || !attacker->PlayerInfo->RunsHere()) return;
  const PlayerInfo& own = *attacker->PlayerInfo;
  const int skill = bulletInfo.SkillInfo->ID;
  for (const auto& [id, victim] : GameCache::playerDic) {
    const PlayerInfo& info = *victim->PlayerInfo;
    if (info.Group != own.Group && !info.Hp->IsDie() && !info.IsInvincible && Reaches(victim->Position()))
      attacker->SendHitOfPlayerMessage(*victim, FighterHarm, victim->Position(), skill, bulletInfo.SkillMsgIdx);
  }
  for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets()) {
    if (!Reaches(monster->Position())) continue;
    monster->BeHitWithBasicInfo(own);
    monster->Hurt(-MonsterHarm);
  }
}
