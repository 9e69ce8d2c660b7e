/*
 * Keeps hit points between 0 and `Max` as they are added or taken. Reaching 0 here does not make a
 * fighter dead: it sends word, and `FighterLife` holds the state that `IsDie` reads.
 */
#include "fight/fighter/HpUtil.h"

#include <algorithm>

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

static const RegisterStruct<HpUtil> registered;

HpUtil::HpUtil(PlayerControllerManager& fighter, float max) : cur(max), Max(max), beginMax(max), pcm(fighter) {}

float HpUtil::Cur() const { return cur; }

void HpUtil::SetCur(float hp) {
  cur = std::max(0.0f, hp);
  if (pcm) pcm->PlayerInfo->ChangeColorBecauseOfBloodChange();
}

bool HpUtil::IsDie() const { return pcm && pcm->life && pcm->life->Now() == FighterLife::State::Dead; }
bool HpUtil::IsReliving() const { return pcm && pcm->life && pcm->life->Now() == FighterLife::State::Returns; }
float HpUtil::GetProportion() const { return Max > 0 ? cur / Max : 0; }

// Negative counts are damage: 30 with -50 ends at 0 and reports the death. His own hits are
// ignored, as are hits on the dead, but one who is down at 0 can still be finished.
void HpUtil::Add(int AttackID, int killSkillID, float count) {
  if (!pcm->PlayerInfo->RunsHere() || count == 0 || AttackID == pcm->PlayerInfo->UserId || (cur <= 0 && IsDie()))
    return;
  SetCur(std::min(Max, cur + count));
  if (cur > 0) return;
  Debuger::Log("玩家{}发出死亡", GameCache::GameUserInfo->roleInfo->name);
  pcm->SendDieToSelf(AttackID, killSkillID);
}

void HpUtil::Add(float count) {
  if (count == 0 || cur <= 0) return;
  SetCur(std::min(Max, cur + count));
  if (cur == 0) Debuger::Log("玩家{}发出死亡", GameCache::GameUserInfo->roleInfo->name);
}

// Uses the present `Max`, buffs included.
void HpUtil::ReliveHp() { SetCur(Max); }
