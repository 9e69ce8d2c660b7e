/*
 * Runs a tornado from the start of its message towards the end, holding it to the ground.
 * InitWithWeaponInfo sets speed, reach and the two clocks. OnFrame then harms and paints at every
 * tick, checks the end, and takes the next step. Harm is dealt where the attacker runs, while
 * movement and paint have no such condition.
 */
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
  // 12 units at speed 6 last 2 seconds. The floor of 0.1 keeps the division finite: with no speed
  // the same way gives 120 seconds on the spot.
  const float seconds = glm::length(way) / std::max(bullet.SkillInfo->FlySpeed, 0.1f);
  speed = Normalise(way) * bullet.SkillInfo->FlySpeed;
  harmRange = bullet.SkillInfo->DamageSpace;
  // Due at once, so the first frame already strikes.
  nextEffectTime = Time::Now();
  endTime = Time::Now() + static_cast<double>(seconds);
  Object().SetParent(nullptr);
  Object().Place(shot.StartPos, bullet.PCM->Object().Rotation());
  Object().SetActive(true);
}

void LongJuanFengController::OnFrame() {
  constexpr double Tick = 0.15;
  constexpr float Climbs = 3;
  if (Time::Now() >= nextEffectTime) {
    // Counted from now and not from when the tick was due, so a long frame brings one strike and
    // not several to catch up.
    nextEffectTime = Time::Now() + Tick;
    SkillEffectInTime();
    QXFightRange::FightWithLongJuanFeng(Position(), bulletInfo);
  }
  if (Time::Now() >= endTime) LJFOver();
  // The ray starts 3 above the next point and is 400 long, so the tornado climbs ledges of up to 3
  // and finds ground down to 397 below.
  const Vec3 ground = GetGroundHitPoint(Position() + speed * Time::Delta(), Climbs);
  // A zero vector means that no ground was found. The tornado then ends instead of moving on.
  if (ground != Vec3(0)) return Object().SetPosition(ground);
  Debuger::Log("zerozero");
  Object().SetActive(false);
}

Vec3 LongJuanFengController::GetGroundHitPoint(Vec3 point, float above) const {
  constexpr float Deepest = 400;
  const Hit ground = Physics::Ray(point + Up * above, -Up, Deepest, SettingUtil::floorRayLayer);
  return ground ? ground.point : Vec3(0);
}

void LongJuanFengController::LJFOver() {
  Debuger::Log("LJFOver~~~");
  Object().SetActive(false);
}

bool LongJuanFengController::Reaches(Vec3 body) const {
  const Vec3 way = body - Position();
  // A standing cylinder that begins 1 below its position. With a height of 5 it takes in bodies
  // from 1 below to 4 above, both ends excluded.
  return way.y > -1 && way.y < harmRange.y - 1 && glm::length(Vec2(way.x, way.z)) < harmRange.x;
}

void LongJuanFengController::SkillEffectInTime() const {
  constexpr float FighterHarm = 1000, MonsterHarm = 500;
  // Looked up at each tick: once the attacker is gone, the tornado does no more harm.
  const Ref<PlayerControllerManager> attacker = GameCache::GetPlayerPCM(bulletInfo.AttackUserID);
  // One client alone may count the hits, or a victim would be struck once for each client that
  // shows the tornado.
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
    // Monsters take the harm directly, as a negative amount, while fighters are sent a hit
    // message.
    monster->Hurt(-MonsterHarm);
  }
}
