// Gives a fighter what a row of the skills' table says.
#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/guard.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillKinds.h"
#include "fight/skills/SkillServers.h"
#include "ui/UITool.h"

namespace {

using enum SkillKind::Traits;

// Mechs have a few numbers of their own.
constexpr std::pair<SkillEnums, const char*> MechKinds[] = {{SkillEnums::Mech_Depredator, "MechDepredatorSkill"},
                                                            {SkillEnums::Mech_Guardian, "MechGuardianSkill"},
                                                            {SkillEnums::Mech_HeavyRaider, "MechHeavyRaiderSkill"}};

// A copy of the row with all values for this fighter; nothing when there is no such row.
std::optional<Skill> Prepare(int id, PlayerControllerManager& fighter) {
  const Skill* const known = SkillServers::GetSkillByID(id);
  if (!known) return {};
  // The changes below depend on the fighter, so they go into a copy and leave the shared table as
  // it is.
  Skill row = *known;
  row.SetDamageRange();
  row.SetBuffPool();
  row.SetProperty(fighter);
  return row;
}

// The order counts: the old skill is undone before the new one acts on the fighter, or its removal
// could take back what the new one has just set up.
void Equip(PlayerControllerManager& fighter, const SkillKind& kind, Skill row, int secondId) {
  // Must be set before Make, which gets the row.
  if (kind.traits & KeepsCost) row.OriginSkillCostType = row.CostType;
  // There grenades are things, which one holds before they fly.
  const bool held = GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀 &&
                    !GameCache::IsRobot(fighter.PlayerInfo->UserId) && kind.className &&
                    std::string_view(kind.className) == "GrenadeSkill";
  const auto skill = BaseSkill::Make(held ? "DTSGrenadeSkill" : kind.className, row);
  // The new skill is in the slot already when the old one cleans up. On first equipping there is
  // no old one.
  if (const auto before = std::exchange(fighter.*kind.slot, skill)) before->RemoveAction();
  // The second row goes in before SetAction, so that it can be used there. If there is no such
  // row, Data2 stays as Make left it.
  if (kind.traits & SecondRow)
    if (const std::optional<Skill> second = Prepare(secondId, fighter)) skill->Data2 = *second;
  skill->SetAction(fighter);
  // Such a skill stays in its slot, but what SetAction did is undone at once.
  if (kind.traits & Detached) skill->RemoveAction();
}

}  // namespace

void UITool::SetSkillInfo(PlayerControllerManager& pcm, int SkillID1, int SkillID2) {
  const std::optional<Skill> row = Prepare(SkillID1, pcm);
  // An unknown row changes nothing: the fighter keeps the skill he has.
  if (!row) return Debuger::LogError("空的技能ID----：{}", SkillID1);
  const SkillKind& kind = SkillKind::Of(*row);
  if (kind.traits & MayFail)
    Guarded("炸弹技能有问题", [&] { Equip(pcm, kind, *row, SkillID2); });
  else
    Equip(pcm, kind, *row, SkillID2);
}

void UITool::SetJijiaSkillInfo(PlayerControllerManager& pcm, int SkillID1) {
  const std::optional<Skill> row = Prepare(SkillID1, pcm);
  if (!row) return Debuger::LogError("空的技能ID----：{}", SkillID1);
  // Stays empty if the row is of no mech kind, and the slot is then emptied, too. An unknown row,
  // in contrast, returns before that and leaves the slot alone.
  std::shared_ptr<BaseSkill> skill;
  for (const auto& [kind, className] : MechKinds)
    if (kind == static_cast<SkillEnums>(row->SkillEnum)) skill = BaseSkill::Make(className, *row);
  if (skill) skill->SetAction(pcm);
  pcm.jijiaSkill = skill;
}
