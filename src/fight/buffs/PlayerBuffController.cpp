/*
 * Keeps a fighter's buffs: SelfBuffList for those this client runs, netBuffDic for copies of buffs
 * run elsewhere, grouped by type. An own buff enters through AddBuff, is advanced by OnFrame and
 * leaves through End, and both its start and its end are announced; the FromNet methods turn such
 * messages into copies. The methods at the bottom are what the buff kinds call to change the
 * fighter. Several of them set a shared flag or clear a whole sum, so after one buff has ended the
 * remaining ones have to apply theirs again.
 */
#include "fight/buffs/PlayerBuffController.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/anim/animator.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillMessage.h"
#include "figures/HairController.h"

static const RegisterComponent<PlayerBuffController> registered;

void PlayerBuffController::OnInit(PlayerControllerManager& fighter) { pcm = fighter; }

// buffIndexInList goes into the message and is how the copy is found later, so it has to be set
// before this call. A fighter without a seat has no location to send, and nothing goes out.
void PlayerBuffController::Announce(const ItemBuffBase& buff, BuffStatue state) {
  const Ref<RoomUserInfo>& seat = pcm->PlayerInfo->ORoomUserInfo;
  if (seat && buff.Announced()) pcm->AddBuffModeMsg(*buff.SBuff, state, buff.buffIndexInList, seat->Loc());
}

// Own ones

const Buff* PlayerBuffController::GetBuffByID(int buffID) {
  const Buff* const row = GameCache::buffs.Find(buffID);
  if (!row) Debuger::LogError("没有这个ID的BUFF  ： {}", buffID);
  return row;
}

void PlayerBuffController::AddBuff(int buffID, int buffIndexInList) {
  if (const Buff* const row = GetBuffByID(buffID)) AddBuff(*row, buffIndexInList);
}

// Settles the new row against every held buff before anything is created. A single held one that
// excludes it or stacks with it is enough to keep it out; stacking lengthens the held one by the
// new Validity. The row must outlive the buff, which keeps a pointer to it.
void PlayerBuffController::AddBuff(const Buff& row, int buffIndexInList) {
  bool keep = true;
  std::vector<BuffPtr> ended;
  for (const BuffPtr& held : SelfBuffList)
    switch (GameCache::GetTwoBuffRelationship(row.BuffType, held->SBuff->BuffType)) {
      case BuffRelationship::覆盖:
        Debuger::Log("   buffID  为 : {} 将  buffID  为 : {}     覆盖   ", row.BuffID, held->SBuff->BuffID);
        // Only collected here, since End changes SelfBuffList and would upset the loop that is
        // walking through it.
        ended.push_back(held);
        break;
      case BuffRelationship::互斥:
        Debuger::Log("   buffID  为 : {} 与  buffID  为 : {}     互斥  , 所以不生效 ", row.BuffID, held->SBuff->BuffID);
        keep = false;
        break;
      case BuffRelationship::叠加:
        held->OnAddTime(row.Validity);
        keep = false;
        break;
      default:
        break;
    }
  for (const BuffPtr& old : ended)
    if (std::ranges::count(SelfBuffList, old)) End(old);  // what followed another one may have ended it
  // Done before the new buff joins the list, or its effect would be given here and once more
  // below.
  if (!ended.empty()) Rebuild();
  if (!keep || !ItemBuffBase::HasKind(row)) return;
  const auto buff = std::make_shared<ItemBuffBase>(row);
  buff->OnInitWithData(*pcm);
  SelfBuffList.push_back(buff);
  buff->Apply();
  buff->ShowIcon(*pcm);
  // Until this line the index is 0, so the steps called above cannot use it. Announce needs it.
  buff->buffIndexInList = static_cast<int16_t>(buffIndexInList);
  Announce(*buff, BuffStatue::开始);
}

void PlayerBuffController::AddBuffs(const Skill& skill) {
  // The index is the negated row ID, 7 giving -7. Follow-up buffs are numbered in the same way.
  for (const Buff* const buff : skill.SkillBuffs) AddBuff(*buff, -buff->BuffID);
}

// Matches by the address of the row, not by its ID. It walks a copy because End erases from the
// list and may add a follow-up buff.
void PlayerBuffController::RemoveBuffs(const Skill& skill) {
  for (const BuffPtr& held : std::vector(SelfBuffList))
    if (std::ranges::count(skill.SkillBuffs, held->SBuff)) End(held);
  Rebuild();
}

// Callers pass a pointer held outside SelfBuffList, since the erase would invalidate a reference
// into it. The buff leaves the list before OnRemove, so that a follow-up added there is not
// weighed against the one it follows. The shared values of the others are not restored here; that
// takes a Rebuild, which callers do once after ending several.
void PlayerBuffController::End(const BuffPtr& buff) {
  buff->OnReset();
  std::erase(SelfBuffList, buff);
  buff->OnRemove();
  buff->DisShowIcon();
  Announce(*buff, BuffStatue::结束);
}

// What the others give is taken back and given again: some share a flag with one that ended.
void PlayerBuffController::Rebuild() {
  const std::vector<BuffPtr> all = SelfBuffList;
  for (const BuffPtr& buff : all) buff->OnReset();
  for (const BuffPtr& buff : all) buff->Apply();
}

void PlayerBuffController::OnFrame() {
  // Only the client that runs the fighter lets its buffs run out; the others wait for the message.
  if (!pcm || !pcm->PlayerInfo || !pcm->PlayerInfo->RunsHere() || SelfBuffList.empty()) return;
  // A copy, because ending a buff changes the list. The second loop asks again whether a buff is
  // still held, since the follow-up of an earlier one may have overridden it.
  const std::vector<BuffPtr> all = SelfBuffList;
  bool anyEnded = false;
  for (const BuffPtr& buff : all) buff->OnUpdate();
  for (const BuffPtr& buff : all)
    if (buff->isOver && std::ranges::count(SelfBuffList, buff)) End(buff), anyEnded = true;
  if (anyEnded) Rebuild();
}

void PlayerBuffController::ClearAllBuffFrom() {
  for (const BuffPtr& buff : std::vector(SelfBuffList)) End(buff);
}

// Takes lives from one buff after another until the demand is met. With a demand of 3 and buffs
// holding 2 and 5, the first falls to 0 and is marked over, the second falls to 4. reliveCount is
// left with what could not be covered. Emptied buffs stay in the list until OnFrame ends them.
void PlayerBuffController::ProcessingReliveNow(int& reliveCount) {
  for (const BuffPtr& buff : SelfBuffList) {
    if (buff->Type() != BuffType::原地复活 || reliveCount <= 0) continue;
    const int taken = std::min<int>(buff->value, reliveCount);
    buff->value = static_cast<int16_t>(buff->value - taken);
    buff->isOver = buff->isOver || buff->value == 0;
    reliveCount -= taken;
    const Ref<RoomUserInfo>& seat = pcm->PlayerInfo->ORoomUserInfo;
    if (seat)
      pcm->AddBuffBreakOfUpdateMsgToCache(seat->Loc(), buff->SBuff->BuffType, buff->buffIndexInList, buff->value,
                                          buff->SBuff->BuffID);
  }
}

// The flag alone decides the answer; one life is then taken from the buffs that hold any.
bool PlayerBuffController::TakeReliveNow() {
  if (!isReliveNow) return false;
  Debuger::Log("由于：{}身上有原地复活的Buff，所以在原地复活", pcm->PlayerInfo->UserId);
  int count = 1;
  ProcessingReliveNow(count);
  return true;
}

// Only marks buffs as over, so the list keeps its shape during the loop.
void PlayerBuffController::UseCount(int buffType) {
  for (const BuffPtr& buff : SelfBuffList)
    if (buff->SBuff->BuffType == buffType) buff->UseOneTime();
}

// Copies

void PlayerBuffController::AddBuffFromNet(int buffID, BuffType netbuffType, int buffIndexInList) {
  const Buff* const row = GetBuffByID(buffID);
  if (!row) return;
  const auto buff = std::make_shared<ItemBuffBase>(*row);
  buff->BeginMirror(*pcm);
  buff->buffIndexInList = static_cast<int16_t>(buffIndexInList);
  netBuffDic[netbuffType].push_back(buff);
  // These two kinds are not mirrored, so BeginMirror has not applied them and their flags are set
  // by hand.
  if (netbuffType == BuffType::骇客) {
    AddLimitChangeBuff(0);
    AddLimitLatentInkBuff();
  } else if (netbuffType == BuffType::伤害吸收) {
    isHasDefense = true;
  }
  Debuger::Log("接受 触发 Buff ： {}    buffIndexList   {}", static_cast<int>(netbuffType), buffIndexInList);
  buff->ShowIcon(*pcm);
}

// Called after copies have been taken away. A type may still have an entry with an empty list, so
// both cases count as none; 伤害吸收 keeps its flag as long as another copy is left.
void PlayerBuffController::Ended(BuffType type) {
  const auto left = netBuffDic.find(type);
  const bool none = left == netBuffDic.end() || left->second.empty();
  if (type == BuffType::伤害吸收) isHasDefense = !none;
  if (type == BuffType::原地复活) isReliveNow = !none;
  if (type == BuffType::骇客) {
    ResetLimitChangeMode();
    ResetLimitLatentInk();
  }
}

void PlayerBuffController::RemoveBuffFromeNet(int, BuffType netBuffType, int buffIndexInList) {
  Debuger::Log("RemoveBuffFromeNet ： {}    buffIndexInList   {}", static_cast<int>(netBuffType), buffIndexInList);
  const auto copies = netBuffDic.find(netBuffType);
  if (copies == netBuffDic.end())
    return Debuger::LogError("字典数据错误         netBuffType  : {}      buffIndexInList  :   {}",
                             static_cast<int>(netBuffType), buffIndexInList);
  // The predicate also ends the copy it matches, which works because erase_if tests each element
  // exactly once.
  const size_t ended = std::erase_if(copies->second, [&](const BuffPtr& buff) {
    if (buff->buffIndexInList != buffIndexInList) return false;
    buff->EndMirror();
    return true;
  });
  // EndMirror has reset what copies of this type share, such as the maximum of hit points, so
  // those left give theirs again. They are not reset first: a mirrored kind whose reset took back
  // only its own share would count twice here.
  if (ended)
    for (const BuffPtr& other : copies->second) other->MirrorAgain();
  Ended(netBuffType);
}

// The fighter's own client only marks the buff, and OnFrame then ends and announces it. Elsewhere
// a value of 0 removes the copy at once. A buff once marked over stays so, even if a later message
// brings another value.
void PlayerBuffController::BreakOfUpdateBuffFromNet(BuffType netBuffType, int buffIndexInList, int newValue,
                                                    int buffid) {
  const auto tell = [&](std::vector<BuffPtr>& buffs) {
    for (const BuffPtr& buff : buffs)
      if (buff->buffIndexInList == buffIndexInList) {
        buff->value = static_cast<int16_t>(newValue);
        buff->isOver = buff->isOver || newValue == 0;
      }
  };
  if (pcm->PlayerInfo->RunsHere()) return tell(SelfBuffList);
  const auto copies = netBuffDic.find(netBuffType);
  if (copies == netBuffDic.end()) return;
  if (newValue == 0)
    RemoveBuffFromeNet(buffid, netBuffType, buffIndexInList);
  else
    tell(copies->second);
}

void PlayerBuffController::ClearAllBuffFromeNet() {
  pcm->PlayerInfo->IsFlying = false;
  // The dictionary is emptied first, so Ended finds nothing left of a type and clears its flags.
  for (const auto& [type, buffs] : std::exchange(netBuffDic, {})) {
    for (const BuffPtr& buff : buffs) buff->EndMirror();
    if (!buffs.empty()) Ended(type);
  }
}

void PlayerBuffController::Clear(bool ownToo) {
  if (ownToo) ClearAllBuffFrom();
  ClearAllBuffFromeNet();
}

// Tells whether an unbroken shield was there to take the hit. On the client that runs the fighter
// the shields lose strength directly and are marked over at 0; elsewhere the copy is changed and
// the attacker sends the new value.
bool PlayerBuffController::ProcessingBuffOfDefense(PlayerControllerManager& attacker, float damage) {
  const bool own = pcm->PlayerInfo->RunsHere();
  std::vector<BuffPtr> shields;
  for (const BuffPtr& buff : own ? SelfBuffList : netBuffDic[BuffType::伤害吸收])
    if (buff->Type() == BuffType::伤害吸收 && !buff->isOver) shields.push_back(buff);
  Debuger::Log("吸收前伤害：{}", damage);
  float left = damage;
  for (const BuffPtr& shield : shields) {
    // Equal strength still holds: 20 against 20 leaves 0. The rest is cut to a whole number, so 30
    // against 10.5 leaves 19.
    const bool holds = static_cast<float>(shield->value) >= left;
    Debuger::Log("吸收前护盾值：--defenseOfThis:{}", shield->value);
    if (!holds) Debuger::Log("<color=red>护盾被打碎~~~</color>");
    shield->value = holds ? static_cast<int16_t>(static_cast<float>(shield->value) - left) : int16_t{0};
    if (own) {
      shield->isOver = shield->value == 0;
    } else {
      const int seat = pcm->PlayerInfo->ORoomUserInfo ? pcm->PlayerInfo->ORoomUserInfo->Loc() : 0;
      attacker.AddBuffBreakOfUpdateMsgToCache(seat, shield->SBuff->BuffType, shield->buffIndexInList, shield->value,
                                              shield->SBuff->BuffID);
    }
    Debuger::Log("吸收后护盾值:{}", shield->value);
    if (holds) left = 0;
  }
  Debuger::Log("吸收后伤害：{}", damage);
  return !shields.empty();
}

// What the kinds do with the fighter

static void SetPace(PlayerControllerManager& fighter, float speed) {
  if (const Ref<Animator>& body = fighter.AnimatorController->animator) body->speed = speed;
  const Ref<HairController> hair = fighter.mHairController();
  if (hair && hair->animator) hair->animator->speed = speed;
  if (fighter.robotBehaviorManager) fighter.robotBehaviorManager->StopNavAgent();
}

// Percent to fraction: 25 gives 0.25.
static float Share(float percent) { return percent * 0.01f; }
static float Share(const ItemBuffBase& buff) { return Share(static_cast<float>(buff.SBuff->BuffParam1)); }

void PlayerBuffController::AddReliveNowBuff() { isReliveNow = true; }
void PlayerBuffController::ResetReliveNowBuff() { isReliveNow = false; }

void PlayerBuffController::AddPaintBecauseOfBuff(float value, bool isPercentage) {
  addPaintProportion += isPercentage ? Share(value) : value;
}
// Clears the sum of all paint buffs, not one share of it; Rebuild restores the rest.
void PlayerBuffController::ResetAddPaintBuff() { addPaintProportion = 0; }

void PlayerBuffController::AddSpecialSkillBuff(int skillId) { pcm->LendSkill(skillId); }
void PlayerBuffController::ResetSkillBuff() { pcm->ReturnSkill(); }

void PlayerBuffController::AddSuperJumpWithNoCostBuff(float) { isSuperJumpWithoutCost = true; }
void PlayerBuffController::ResetSuperJumpBuff() { isSuperJumpWithoutCost = false; }

void PlayerBuffController::AddConfusionBuff(float) { isConfusion = true; }
void PlayerBuffController::ResetConfusionBuff() { isConfusion = false; }

bool PlayerBuffController::isDizzy() const { return pcm->PlayerInfo->locks.IsHeldBy(dizzy); }
void PlayerBuffController::AddDizzyBuff(float) {
  if (pcm->PlayerInfo->IsMain() && FightBaseUI::BInstance) FightBaseUI::BInstance->MoveEndByBuff();
  // Held under the key dizzy, while AddStopMoveBuff uses the controller itself as its key. Either
  // hold can thus be released without lifting the other.
  pcm->PlayerInfo->locks.Add(dizzy);
  Debuger::Log("   isDizzy   : {}", true);
}
void PlayerBuffController::ResetDizzy() {
  pcm->PlayerInfo->locks.Remove(dizzy);
  Debuger::Log("   isDizzy   : {}", false);
}

bool PlayerBuffController::isStopMove() const { return pcm->PlayerInfo->locks.IsHeldBy(*this); }
void PlayerBuffController::AddStopMoveBuff(float) {
  pcm->PlayerInfo->locks.Add(*this);
  SetPace(*pcm, 0);
  Debuger::Log("   isStopMove   : {}", true);
}
void PlayerBuffController::ResetStopMove() {
  pcm->PlayerInfo->locks.Remove(*this);
  SetPace(*pcm, 1);
  Debuger::Log("   isStopMove   : {}", false);
}

void PlayerBuffController::AddLimitChangeBuff(float) {
  limitChangeMode = LimitChangeMode::LimitChangeCuttleFish;
  // Skills in use are ended when the limit begins. Any of the three may be missing.
  for (const std::shared_ptr<BaseSkill>& skill : {pcm->attackSkill, pcm->grenadeSkill, pcm->activeSkill})
    if (skill) skill->UserSkillEnd();
}
void PlayerBuffController::ResetLimitChangeMode() { limitChangeMode = LimitChangeMode::None; }

void PlayerBuffController::AddInkPollutionPreBuff(float value) { inkPollutionPre = value; }
void PlayerBuffController::ResetInkPollutionPre() { inkPollutionPre = 0; }

void PlayerBuffController::AddLimitLatentInkBuff() { limitLatentInk = true; }
void PlayerBuffController::ResetLimitLatentInk() {
  // An x-ray head keeps the limit in place even when the buff that set it is gone.
  if (!pcm->head->IsXray()) limitLatentInk = false;
}

void PlayerBuffController::AddInkCostBecauseOfBuff(float value) {
  pcm->PlayerInfo->property.CostInkProportion += Share(value);
}
void PlayerBuffController::ResetInkCostValueBecauseOfBuff() { pcm->PlayerInfo->property.CostInkProportion = 0; }

void PlayerBuffController::AddMoveSpeedBecauseOfBuff(float value) {
  float& gain = pcm->PlayerInfo->property.MoveSpeedProportion;
  gain += Share(value);
  Debuger::Log("移动速度加成 {}", gain);
}
// Takes back only this buff's own share, unlike the ink cost above, which falls to 0 for all at
// once.
void PlayerBuffController::ResetMoveSpeedValueBecauseOfBuff(float value) {
  float& gain = pcm->PlayerInfo->property.MoveSpeedProportion;
  gain -= Share(value);
  Debuger::Log("数值恢复原样{}", gain);
}

void PlayerBuffController::AddInvincibleBuff() { pcm->PlayerInfo->SetInvicibleAndGetTime(); }
void PlayerBuffController::ResetInvincibleBuff() { pcm->PlayerInfo->SetInvicibleDisAppear(); }

// Treats the value as a percentage whatever the flag says. Several multiply: from 100, two buffs
// of 20 give 120 and then 144. The reset therefore goes straight back to BeginMax.
void PlayerBuffController::AddInkMaxBecauseOfBuff(float value, bool) { pcm->PlayerInfo->Ink.Max *= 1 + Share(value); }
void PlayerBuffController::ResetInkMaxValueBecauseOfBuff() { pcm->PlayerInfo->Ink.Max = pcm->PlayerInfo->Ink.BeginMax; }
void PlayerBuffController::AddInkCurBecauseOfBuff(float value, bool isPercentage) {
  PropertyUtil& ink = pcm->PlayerInfo->Ink;
  // The share is of the present maximum, raised or not: 10 percent of 120 adds 12.
  ink.Add(isPercentage ? ink.Max * Share(value) : value);
}
// A percentage is one of his ink.
void PlayerBuffController::AddEnemyCurBecauseOfBuff(float value, bool isPercentage) {
  pcm->PlayerInfo->Energy.Add(isPercentage ? pcm->PlayerInfo->Ink.Max * Share(value) : value);
}

// The gain is worked out from the old maximum and given as hit points, too: 100 with 20 percent
// makes the maximum 120 and sends 20. The maximum is raised before the change is sent.
void PlayerBuffController::SetBloodMaxBecauseOfBuff(float value, bool) {
  HpUtil& hp = *pcm->PlayerInfo->Hp;
  const float more = hp.Max * Share(value);
  hp.Max += more;
  pcm->SendChnageBlood(more);
}
void PlayerBuffController::ResetBloodMaxValueBecauseOfBuff() {
  pcm->PlayerInfo->Hp->Max = pcm->PlayerInfo->Hp->beginMax;
}
void PlayerBuffController::SetBloodCurBecauseOfBuff(float value, bool isPercentage) {
  const HpUtil& hp = *pcm->PlayerInfo->Hp;
  // The dead are left out, so a healing buff still running does not bring anyone back.
  if (!hp.IsDie()) pcm->SendChnageBlood(isPercentage ? hp.Max * Share(value) : value);
}

void PlayerBuffController::SetDefenseBecauseOfBuff(float, bool) { isHasDefense = true; }
void PlayerBuffController::ResetDefenseBecauseOfBuff() { isHasDefense = false; }

// The weapon shares are added and subtracted from the same row, so each buff removes exactly what
// it gave and the order of ending does not matter.
void PlayerBuffController::AddWeaponAttackOfBuff(ItemBuffBase& buff) {
  pcm->PlayerInfo->property.WeaponAttackProportion += Share(buff);
}
void PlayerBuffController::RemoveWeaponAttackOfBuff(ItemBuffBase& buff) {
  pcm->PlayerInfo->property.WeaponAttackProportion -= Share(buff);
}
void PlayerBuffController::AddAttackDistanceOfBuff(ItemBuffBase& buff) {
  pcm->PlayerInfo->property.AttactDistanceProportion += Share(buff);
}
void PlayerBuffController::RemoveAttackDistanceOfBuff(ItemBuffBase& buff) {
  pcm->PlayerInfo->property.AttactDistanceProportion -= Share(buff);
}
void PlayerBuffController::AddAttackWidthOfBuff(ItemBuffBase& buff) {
  pcm->PlayerInfo->property.AttactWidthProportion += Share(buff);
}
void PlayerBuffController::RemoveAttackWidthOfBuff(ItemBuffBase& buff) {
  pcm->PlayerInfo->property.AttactWidthProportion -= Share(buff);
}
// Less time to charge.
void PlayerBuffController::AddXuliTimeOfBuff(ItemBuffBase& buff) {
  // The sign is turned round compared with the other shares: 30 lowers the proportion by 0.3, and
  // the removal adds it again.
  pcm->PlayerInfo->property.WeaponXuliProportion -= Share(buff);
}
void PlayerBuffController::RemoveXuliTimeOfBuff(ItemBuffBase& buff) {
  pcm->PlayerInfo->property.WeaponXuliProportion += Share(buff);
}
// A plain flag, not a count: the first such buff to end closes the walls, and Rebuild opens them
// again if another is held.
void PlayerBuffController::SetCanPenetration(ItemBuffBase&, bool isCan) {
  pcm->PlayerInfo->property.IsCanCanPenetration = isCan;
}
