// The buffs of one fighter: the own ones, which this client runs, and copies of those that another client runs.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "fight/buffs/ItemBuffBase.h"

// The form that buffs keep the fighter in.
enum class LimitChangeMode : int32_t { None = 0, LimitChangePerson = 1, LimitChangeCuttleFish = 2 };

enum class BuffStatue : int32_t;
struct Skill;

class PlayerBuffController : public Component {
 public:
  using BuffPtr = std::shared_ptr<ItemBuffBase>;
  void OnInit(PlayerControllerManager& fighter);
  void OnFrame() override;
  FIELDS(isConfusion, limitChangeMode, limitLatentInk, isReliveNow, isSuperJumpWithoutCost, isHasDefense, isMeshShield,
         addPaintProportion, inkPollutionPre)

  // Own ones. `buffIndexInList`: the negative of the id, or what the adder counts.
  static const Buff* GetBuffByID(int buffID);
  void AddBuff(int buffID, int buffIndexInList = 0);
  void AddBuff(const Buff& buff, int buffIndexInList);
  void AddBuffs(const Skill& skill);     // those of its row
  void RemoveBuffs(const Skill& skill);  // whoever gave them
  void ClearAllBuffFrom();
  void ProcessingReliveNow(int& reliveCount);  // takes returns on the spot; what is left of the count stays in it
  bool TakeReliveNow();                        // one, if there is one
  void UseCount(int buffType);                 // of those that last for a number of uses

  // What other clients tell
  void AddBuffFromNet(int buffID, BuffType netbuffType, int buffIndexInList);
  void RemoveBuffFromeNet(int buffid, BuffType netBuffType, int buffIndexInList);
  void BreakOfUpdateBuffFromNet(BuffType netBuffType, int buffIndexInList, int newValue, int buffid);
  void ClearAllBuffFromeNet();
  void Clear(bool ownToo);

  // Whether shields took the hit, however large. Its own ones when this client runs the fighter, else their copies.
  bool ProcessingBuffOfDefense(PlayerControllerManager& attacker, float damage);

  std::vector<BuffPtr> SelfBuffList;
  std::map<BuffType, std::vector<BuffPtr>> netBuffDic;

  // What the buffs make of the fighter
  bool isConfusion = false;
  bool isStopMove() const;  // frozen: it can do nothing
  bool isDizzy() const;     // nor can who is dizzy, but he still moves in his place
  LimitChangeMode limitChangeMode = LimitChangeMode::None;
  bool limitLatentInk = false;  // can't hide in ink
  bool isReliveNow = false, isSuperJumpWithoutCost = false;
  bool isHasDefense = false, isMeshShield = false;  // hits are absorbed
  float addPaintProportion = 0, inkPollutionPre = 0;

  // What the kinds do with him, and take back. `value` is the row's; a percentage, where it can be both, if so told.
  void AddReliveNowBuff();
  void ResetReliveNowBuff();
  void AddPaintBecauseOfBuff(float value, bool isPercentage);
  void ResetAddPaintBuff();
  void AddSpecialSkillBuff(int skillId);
  void ResetSkillBuff();  // his own one again
  void AddSuperJumpWithNoCostBuff(float value);
  void ResetSuperJumpBuff();
  void AddConfusionBuff(float value);
  void ResetConfusionBuff();
  void AddDizzyBuff(float value);
  void ResetDizzy();
  void AddStopMoveBuff(float value);
  void ResetStopMove();
  void AddLimitChangeBuff(float value);
  void ResetLimitChangeMode();
  void AddInkPollutionPreBuff(float value);
  void ResetInkPollutionPre();
  void AddLimitLatentInkBuff();
  void ResetLimitLatentInk();
  void AddInkCostBecauseOfBuff(float value);
  void ResetInkCostValueBecauseOfBuff();
  void AddMoveSpeedBecauseOfBuff(float value);
  void ResetMoveSpeedValueBecauseOfBuff(float value);
  void AddInvincibleBuff();
  void ResetInvincibleBuff();
  void AddInkMaxBecauseOfBuff(float value, bool isPercentage);
  void ResetInkMaxValueBecauseOfBuff();
  void AddInkCurBecauseOfBuff(float value, bool isPercentage);
  void AddEnemyCurBecauseOfBuff(float value, bool isPercentage);
  void SetBloodMaxBecauseOfBuff(float value, bool isPercentage);
  void ResetBloodMaxValueBecauseOfBuff();
  void SetBloodCurBecauseOfBuff(float value, bool isPercentage);
  void SetDefenseBecauseOfBuff(float value, bool isPercentage);
  void ResetDefenseBecauseOfBuff();
  void AddWeaponAttackOfBuff(ItemBuffBase& buff);
  void RemoveWeaponAttackOfBuff(ItemBuffBase& buff);
  void AddAttackDistanceOfBuff(ItemBuffBase& buff);
  void RemoveAttackDistanceOfBuff(ItemBuffBase& buff);
  void AddAttackWidthOfBuff(ItemBuffBase& buff);
  void RemoveAttackWidthOfBuff(ItemBuffBase& buff);
  void AddXuliTimeOfBuff(ItemBuffBase& buff);
  void RemoveXuliTimeOfBuff(ItemBuffBase& buff);
  void SetCanPenetration(ItemBuffBase& buff, bool isCan);

 private:
  void End(const BuffPtr& buff);
  void Rebuild();
  void Announce(const ItemBuffBase& buff, BuffStatue state);
  void Ended(BuffType type);  // the last copy of a type is gone

  Ref<PlayerControllerManager> pcm;
  Scope dizzy;
};
