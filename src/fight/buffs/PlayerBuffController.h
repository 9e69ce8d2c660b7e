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
  FIELDS()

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
  void RemoveBuffFromeNet(BuffType netBuffType, int buffIndexInList);
  void BreakOfUpdateBuffFromNet(BuffType netBuffType, int buffIndexInList, int newValue);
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

  void AddMoveSpeedBecauseOfBuff(int percent);
  void ResetMoveSpeedValueBecauseOfBuff(int percent);
  void AddStopMoveBuff();
  void ResetStopMove();
  void AddDizzyBuff();
  void ResetDizzy();
  void AddLimitChangeBuff();
  void AddLimitLatentInkBuff();
  void ResetLimitLatentInk();
  void AddSpecialSkillBuff(int skillId);
  void ResetSkillBuff();  // its own one again

 private:
  void End(const BuffPtr& buff);
  void Rebuild();
  void Announce(const ItemBuffBase& buff, BuffStatue state);
  void Ended(BuffType type);  // the last copy of a type is gone

  Ref<PlayerControllerManager> pcm;
  Scope dizzy;
};
