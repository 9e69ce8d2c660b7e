// Ink, energy and grenades on the fight's screen: what is left, what comes back, what is missing.
#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/store/store.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FinishUI.h"
#include "fight/hud/PotUI.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillServers.h"
#include "ui/UIService.h"

// Skills have a picture of their own for buttons, or only the one that all windows show.
static void ShowIcon(UIWrapper& icon, const Skill& row) {
  // The button's own picture has the id right after the common one, so SkillIcon + 1 is tried
  // first. With neither row the icon keeps the picture it had.
  const ArtResource* art = GameCache::ArtResource.Find(row.SkillIcon + 1);
  if (!art) art = GameCache::ArtResource.Find(row.SkillIcon);
  if (art) icon.SetTexture(UIService::GetUITexture(art->Url));
}

static SkillCostType CostOf(const std::shared_ptr<BaseSkill>& skill) {
  return skill ? static_cast<SkillCostType>(skill->Data.CostType) : SkillCostType::无消耗;
}

// Grenade

void FightBaseUI::SetBSkill(const Skill* row) {
  // Rows are compared by address. Setting the same grenade again stops here, so a refresh of the
  // buttons doesn't empty the cooldown that is already running.
  if (row == BSkill) return;
  BSkill = row;
  UIBomb->SetShow(row && UIFight->IsShow());
  if (!row) return;
  ShowIcon(*BombSkillImg, *row);
  BombJDT->SetShow(static_cast<SkillCostType>(row->CostType) == SkillCostType::CD时间);
  OwnInfo()->BombFillAmount = 0;
}

void FightBaseUI::ChangeGrenadeButtonImg(int skillId) { SetBSkill(SkillServers::GetSkillByID(skillId)); }

void FightBaseUI::UpdateBombCD() {
  const std::shared_ptr<BaseSkill> grenade = Own()->grenadeSkill;
  // A grenade that waits for its press swaps its picture for the trigger; exactly one of the two
  // is visible.
  const bool waits = grenade && grenade->WaitsForPress();
  (*UIBomb)["Trigger"]->SetShow(waits);
  BombSkillImg->SetShow(!waits);
  if (CostOf(grenade) != SkillCostType::CD时间) return;
  float& filled = OwnInfo()->BombFillAmount;
  // CostNum is the cooldown in seconds: with 8, a frame of 0.02 s adds 0.0025, and the ring is
  // full after 8 s. Zero or less counts as full at once, which also avoids the division.
  filled = grenade->Data.CostNum > 0 ? std::min(1.0f, filled + Time::Delta() / grenade->Data.CostNum) : 1;
  BombJDT->SetFillAmount(filled);
}

// Ultimate

void FightBaseUI::SetMSkill(const Skill* row) {
  if (row == MSkill) return;
  MSkill = row;
  UISkill->SetShow(row && UIFight->IsShow());  // not while he is dead
  if (row) ShowIcon(*EnergySkillImg, *row);
}

void FightBaseUI::ChangeSkillButtonImg(int) { ResetSkillButtonIMGBecauseOfBuff(); }

void FightBaseUI::ResetSkillButtonIMGBecauseOfBuff() {
  // Reads the skills the fighter has at this moment, so it must be called after they were changed.
  // Without an active skill the ultimate's button gets a null row and hides.
  const std::shared_ptr<BaseSkill> active = Own()->activeSkill, attack = Own()->attackSkill;
  SetMSkill(active ? SkillServers::GetSkillByID(active->Data.ID) : nullptr);
  // The fire button has a picture of its own for a weapon that only lasts a while.
  const bool lent = attack && Own()->IsActiveSkillTime(*attack);
  const Ref<UIWrapper> picture = (*UIFight)["Lent"];
  (*UIFight)["Icon"]->SetShow(!lent);
  picture->SetShow(lent);
  if (lent) ShowIcon(*picture, attack->Data);
}

void FightBaseUI::UpdateEnergy() {
  // The energy grows first and is read afterwards, so the full-energy effect appears in the same
  // frame in which the maximum is reached.
  Own()->UpdateEnergy(Time::Delta());
  const PropertyUtil& energy = OwnInfo()->Energy;
  FullEnergyObj->SetActive(energy.Cur >= energy.Max);
}
void FightBaseUI::UpdateEnergyUI() { EnergyJDT->SetFillAmount(OwnInfo()->Energy.GetProportion()); }

// Ink

void FightBaseUI::UpdateInk() { OwnInfo()->Ink.Add(OwnInfo()->InkValueSpeed * Time::Delta()); }
void FightBaseUI::UpdateInkUI() { UIInkValue->SetFillAmount(OwnInfo()->Ink.GetProportion()); }

void FightBaseUI::ShowPot() {
  const PlayerInfo& info = *OwnInfo();
  PotUI::Show(ScenesManager::IsGameRun() && !FinishUI::Instance && info.IsMain() && info.Form() == SelfMode::墨鱼 &&
              !Own()->life->IsOut() && Own()->rpcPlayerManager->IsOnSelfMo());
}

// Warnings: the newest one. Equally new ones are none.

void FightBaseUI::NoEnoughTip() {
  const PlayerInfo& info = *OwnInfo();
  const auto newest = [&](float time) {
    // A time never beats itself, so the newest one scores exactly two. With ink 5, energy 3 and
    // cannotDown 0, ink scores 0+1+1 and wins; with ink 5 and energy 5, both score 1 and neither
    // is shown. Zero means that the warning isn't active.
    return time > 0 && (time > info.inkTime) + (time > info.engTime) + (time > info.cannotDownTime) == 2;
  };
  const bool ink = newest(info.inkTime), energy = newest(info.engTime);
  ShowInkNoEnough(ink);
  UIEngNoEnough->SetShow(energy);
  UICannotDown->SetShow(!ink && !energy && info.cannotDownTime > 0);
  if (!ink) return;
  // The first time ever, the button that helps says so.
  const std::string known = Format("ShowChangeCue{}", info.UserId);
  // The flag is kept per user and written as soon as the cue is armed, so later ink warnings end
  // here. ShowChangeCue does the drawing.
  if (Store::GetInt(known) == 1) return;
  IsShowChangeCueFirst = true;
  Store::Set(known, 1);
}

void FightBaseUI::ShowInkNoEnough(bool shown) { UIInkNoEnough->SetShow(shown); }

void FightBaseUI::HideWarnings() {
  ShowInkNoEnough(false);
  UIEngNoEnough->SetShow(false);
  UICannotDown->SetShow(false);
}

void FightBaseUI::ShowChangeCue() {
  constexpr float refchangeTime = 2.5f;  // seconds
  // While changeTime still runs, the armed flag stays set, so the cue is put off and not lost. It
  // is cleared only when the pulse really starts.
  if (!IsShowChangeCueFirst || changeTime > 0) return;
  IsShowChangeCueFirst = false;
  changeTime = refchangeTime;
  Pulse(UIChange->Object().Parent(), (*UIChange)["Effect"]->Object(), 1.4f, 5);
}

// Walks by themselves

void FightBaseUI::AutoMove() {
  // MoveForward adds 0.5 with each call, so two calls reach full speed and further ones are cut
  // off here.
  vec = glm::clamp(vec, Vec2(-1), Vec2(1));
  const bool stood = lastvec == Vec2(0), stands = vec == Vec2(0);
  lastvec = vec;
  // Compares this frame with the last one to make stick events out of a plain direction. For 0,
  // 0.5, 0.5, 0 the fighter gets start, move, end: the first frame of a walk only starts it, and
  // two zeros in a row send nothing.
  if (stood && !stands)
    Own()->MoveStart(JoystickState::开始);
  else if (!stood && stands)
    Own()->MoveEnd(JoystickState::结束);
  else if (!stands)
    Own()->MoveIng(JoystickState::移动, vec);
}

void FightBaseUI::MoveEndByBuff() {
  Debuger::Log("   由于触发了Buff，停止移动  ");
  Own()->MoveEnd(JoystickState::结束);
}
