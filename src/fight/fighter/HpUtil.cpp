#include "fight/fighter/HpUtil.h"

#include "core/Debuger.h"
#include "core/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/BeKilledInfor.h"

HpUtil::HpUtil(PlayerControllerManager& fighter, float max) : cur(max), Max(max), beginMax(max), pcm(fighter) {}

void HpUtil::SetCur(float value) { cur = value; }

void HpUtil::SetDie(bool value) {
  if (value == die) return;
  die = value;
  if (!pcm) return;
  if (!value) pcm->PlayerInfo->lastFtime = Time::Now();
  pcm->SetUIHead(value);
}

void HpUtil::Add(int AttackID, int killSkillID, float count) {
  if (!pcm->PlayerInfo->RunsHere() || count == 0 || AttackID == pcm->PlayerInfo->UserId || (cur <= 0 && die)) return;
  cur = std::min(Max, cur + count);
  pcm->PlayerInfo->ChangeColorBecauseOfBloodChange();
  if (cur <= 0) Fall(AttackID, killSkillID);
}

void HpUtil::Fall(int AttackID, int killSkillID) {
  Debuger::Log("玩家{}发出死亡", GameCache::GameUserInfo->roleInfo->name);
  PlayerInfo& info = *pcm->PlayerInfo;
  cur = 0;
  SetDie(true);
  info.fTime = info.property.getReliveTime() + 0.5f;
  if (pcm->flyController) pcm->flyController->SetEnabled(false);
  if (info.IsMain()) BeKilledInfor::Show(killSkillID, AttackID);
  pcm->PlayerDie(AttackID);
}

void HpUtil::Add(float count) {
  if (count != 0 && cur > 0) cur = std::clamp(cur + count, 0.0f, Max);
}

void HpUtil::ReliveHp() {
  cur = Max;
  pcm->PlayerInfo->ChangeColorBecauseOfBloodChange();
}
