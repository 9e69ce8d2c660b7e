#include "fight/fighter/HpUtil.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

HpUtil::HpUtil(PlayerControllerManager& fighter, float max) : cur(max), Max(max), beginMax(max), pcm(fighter) {}

void HpUtil::SetCur(float value) {
  cur = value;
  if (pcm) pcm->PlayerInfo->ChangeColorBecauseOfBloodChange();
}

void HpUtil::SetDie(bool value) {
  if (value == die) return;
  die = value;
  if (!pcm) return;
  if (value)
    pcm->head->SetUIHead(true);
  else
    pcm->PlayerInfo->lastFtime = Time::Now();
}

void HpUtil::Add(int AttackID, int killSkillID, float count) {
  if (!pcm->PlayerInfo->RunsHere() || count == 0 || AttackID == pcm->PlayerInfo->UserId || (cur <= 0 && die)) return;
  SetCur(std::min(Max, cur + count));
  if (cur <= 0) pcm->SendDieToSelf(AttackID, killSkillID);
}

void HpUtil::Add(float count) {
  if (count != 0 && cur > 0) SetCur(std::clamp(cur + count, 0.0f, Max));
}

void HpUtil::ReliveHp() { SetCur(Max); }
