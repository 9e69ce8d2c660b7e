/*
 * Holds what the kinds of skill share: finding a class by name, paying, asking what the fighter
 * may do, and telling the other clients. A button operation checks the fighter's state, pays
 * through IsEnoughCostInk and passes a message to DoAction. Ultimates that need both hands go
 * through BeginOnGround, which locks the fighter with `hold` until DoSkillEnd. Nearly everything
 * reads `pcm`, so SetAction has to come first.
 */
#include "fight/skills/BaseSkill.h"

#include <map>

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/DazhaoWarn.h"
#include "figures/EquipsController.h"
#include "ui/AudioManager.h"
#include "ui/Msg.h"

// Built at the first call, because the kinds register from static objects in other .cpp files,
// whose order isn't fixed. The keys are views, so a name must live as long as the program, as a
// literal does.
static std::map<std::string_view, BaseSkill::Maker>& Makers() {
  static std::map<std::string_view, BaseSkill::Maker> makers;
  return makers;
}

void BaseSkill::Register(std::string_view className, Maker maker) { Makers()[className] = maker; }

bool BaseSkill::IsRegistered(std::string_view className) { return Makers().contains(className); }

std::shared_ptr<BaseSkill> BaseSkill::Make(const char* className, const Skill& row) {
  if (!className) return std::make_shared<BaseSkill>(row);
  const auto found = Makers().find(className);
  if (found != Makers().end()) return found->second(row);
  // An unknown name still gives a skill, one whose button operations do nothing.
  Pending(className);
  return std::make_shared<BaseSkill>(row);
}

void BaseSkill::SetAction(PlayerControllerManager& fighter) {
  pcm = fighter;
  fighter.PlayerDie.Add(bound, [this](int attacker) { PlayerDie(attacker); });
}

void BaseSkill::RemoveAction() {
  // A skill that never got a fighter has nothing to cut, and Cut would reach through the empty
  // `pcm`.
  if (pcm) Cut();
  bound.Close();
}

void BaseSkill::PlayerDie(int attacker) { Cut(); }

void BaseSkill::Cut() {
  StopOpenMirror();
  // Without this question, a skill that never took the fighter's hands would show his weapon
  // again. It also makes a second Cut do nothing here.
  if (Holds()) DoSkillEnd();
}

void BaseSkill::DoAction(const std::shared_ptr<SkillMessage>& skillMessage) {
  if (skillMessage->CSkillState == SkillState::开始) PlaySkillVoice();
}

void BaseSkill::PlaySkillVoice() const {
  const Ref<RoomUserInfo> seat = pcm->PlayerInfo->ORoomUserInfo;
  // Without a seat the girl's voice is taken; a voice of 0 is silence.
  const int voice = seat && seat->sex == 1 ? Data.SkillVoiceBoy : Data.SkillVoiceGirl;
  if (voice) AudioManager::PlayAudio(voice, pcm->SkillAudioSource ? pcm->SkillAudioSource : pcm->AudioSource);
}

// Costs

BaseSkill::Cost BaseSkill::CostOf(const Skill& row) const {
  const PlayerInfo& info = *pcm->PlayerInfo;
  // Lowers or raises ink costs alone; energy is charged as the row says.
  const float thrift = info.property.GetInkCostPre();
  switch (static_cast<SkillCostType>(row.CostType)) {
    case SkillCostType::无消耗:
      return {Gauge::None, 0};
    case SkillCostType::能量倒计时:
      // A weapon that was lent fires for as long as it lasts.
      if (this == pcm->attackSkill.get() && pcm->IsActiveSkillTime(*this)) return {Gauge::None, 0};
      // The gauge has to be full to begin.
      return {Gauge::FullEnergy, info.Energy.Max};
    case SkillCostType::CD时间:
      return {Gauge::Grenade, 1};
    case SkillCostType::墨水固定值:
      return {Gauge::Ink, row.CostNum * thrift};
    case SkillCostType::墨水百分比:
      // A CostNum of 20 with a thrift of 0.5 and 200 ink at most costs 20 * 0.5 * 200 * 0.01 = 20.
      return {Gauge::Ink, row.CostNum * thrift * info.Ink.Max * 0.01f};
    case SkillCostType::能量固定值:
      return {Gauge::Energy, row.CostNum};
    case SkillCostType::能量百分比:
      return {Gauge::Energy, row.CostNum * info.Energy.Max * 0.01f};
  }
  // A cost type that isn't listed can't be paid, so the skill stays unusable instead of being
  // free.
  return {Gauge::Never, 0};
}

bool BaseSkill::Has(const Cost& cost) const {
  const PlayerInfo& info = *pcm->PlayerInfo;
  switch (cost.gauge) {
    case Gauge::None:
      return true;
    case Gauge::Ink:
      return info.Ink.Cur >= cost.amount;
    case Gauge::Energy:
    case Gauge::FullEnergy:
      return info.Energy.Cur >= cost.amount;
    case Gauge::Grenade:
      return info.BombFillAmount >= cost.amount;
    case Gauge::Never:
      break;
  }
  return false;
}

void BaseSkill::Warn(const Cost& cost) const {
  constexpr float Shown = 3;
  PlayerInfo& info = *pcm->PlayerInfo;
  if (cost.gauge == Gauge::Ink) {
    constexpr int Empty = 60113;
    constexpr double Apart = 0.4;  // seconds; he may hold the trigger
    // One time for all skills, so changing the weapon doesn't bring the sound sooner.
    static double clicked = 0;
    if (info.IsMain() && std::abs(Time::Now() - clicked) > Apart) {
      AudioManager::PlayAudio(Empty);
      clicked = Time::Now();
    }
    info.inkTime = Shown;
  }
  if (cost.gauge == Gauge::Energy || cost.gauge == Gauge::FullEnergy) info.engTime = Shown;
  if (cost.gauge == Gauge::Grenade) info.coolingTishiTime = Shown;
}

// Asks without paying, so it can be called at any time.
bool BaseSkill::IsEnoughInk(bool warn) const {
  constexpr float Stroke = 1 / 30.0f;  // a brush begins with the ink of a moment
  Cost cost = CostOf(Data);
  // A row that costs 15 lets a brush begin with 0.5.
  if (cost.gauge == Gauge::Ink && static_cast<SkillEnums>(Data.SkillEnum) == SkillEnums::Brush) cost.amount *= Stroke;
  const bool enough = Has(cost);
  if (!enough && warn) Warn(cost);
  return enough;
}

bool BaseSkill::isRobotEnoughCost() const {
  const Cost cost = CostOf(Data);
  // A robot isn't held back by a grenade that still fills up.
  return cost.gauge == Gauge::Grenade || Has(cost);
}

bool BaseSkill::IsEnoughCostInk(bool isSkill2, float share) {
  PlayerInfo& info = *pcm->PlayerInfo;
  // For a fighter run elsewhere the answer is yes and nothing is taken, as his own client has
  // paid.
  if (!info.RunsHere() || info.isRobotEnemy) return true;  // enemies of levels have all they need
  Cost cost = CostOf(isSkill2 ? Data2 : Data);
  // The share changes what is asked for as well as what is taken: half of 30 needs 15.
  cost.amount *= share;
  const bool lasts = cost.gauge == Gauge::FullEnergy;  // it pays as time passes
  if (!Has(cost)) {
    // Energy that is no longer full because the time already runs is no lack, so the player is
    // told that it is active.
    if (lasts && info.IsMain() && pcm->IsActiveSkillTime())
      Msg::ShowMsgSucc("已激活");
    else
      Warn(cost);
    return false;
  }
  if (cost.gauge == Gauge::Ink) info.Ink.Add(-cost.amount);
  // The whole gauge goes, whatever the share was.
  if (cost.gauge == Gauge::Grenade) info.BombFillAmount = 0;
  if (cost.gauge == Gauge::Energy || cost.gauge == Gauge::FullEnergy) {
    if (!lasts) info.Energy.Add(-cost.amount);
    if (lasts) pcm->BeginActiveSkillTime(*this);
    // Paying with energy also fills up the ink.
    info.Ink.Cur = info.Ink.Max;
  }
  return true;
}

// What the fighter may

bool BaseSkill::IsCanDoSkill() const { return !pcm->PlayerInfo->IsCloudNotDoAct() && IsDoSkillCanDo(); }

bool BaseSkill::IsDoSkillCanDo() const {
  const PlayerInfo& info = *pcm->PlayerInfo;
  const Ref<PlayerBuffController> buffs = pcm->playerBuffController;
  // Without a buff controller nothing holds him.
  const bool held = buffs && (buffs->isStopMove() || buffs->isDizzy() ||
                              buffs->limitChangeMode == LimitChangeMode::LimitChangeCuttleFish);
  return !info.Hp->IsDie() && !held;
}

bool BaseSkill::ChangeToPerson() {
  if (pcm->PlayerInfo->Form() == SelfMode::人形) return false;
  pcm->AddChangeModeMsgToCache();
  // True means that the change was asked for, not that it is done; who needs the form has to wait
  // for it.
  return true;
}

Vec3 BaseSkill::WithinReach(Vec3 target) const {
  const Vec3 muzzle = pcm->playerCharatorController->shootGunPos;
  // The marker is compared as it is and must be passed unchanged. It is handled before the
  // distance, or it would count as a far point to aim at.
  if (target == StraightDown) return muzzle - Up;
  const Vec3 way = target - muzzle;
  // With a reach of 10, a target 25 away becomes the point 10 along the way; a nearer one stays.
  return glm::length(way) > Data.AttackDistance ? muzzle + Normalise(way) * Data.AttackDistance : target;
}

void BaseSkill::BeginOpenMirror() {
  if (Data.ViewNum <= 0) return;
  if (const auto guard = GetGuardBuff()) guard->ShowShield(true);
  // The shield shows for every fighter, the closer view just for the player at this client.
  if (pcm->PlayerInfo->IsMain() && CrosshairController::Instance)
    CrosshairController::Instance->BeginOpenMirror(Data.ViewNum);
}
// Cut calls this whether or not the scope was open, so it must do no harm when nothing was begun.
void BaseSkill::StopOpenMirror() {
  if (Data.ViewNum <= 0) return;
  if (const auto guard = GetGuardBuff()) guard->ShowShield(false);
  if (pcm->PlayerInfo->IsMain() && CrosshairController::Instance) CrosshairController::Instance->EndOpenMirror();
}

// Who has one is behind its shield while he looks through the scope. The newest one counts.
std::shared_ptr<ItemBuffBase> BaseSkill::GetGuardBuff() const {
  if (!pcm->playerBuffController) return nullptr;
  const auto& buffs = pcm->playerBuffController->SelfBuffList;
  const auto guard = std::ranges::find(buffs.rbegin(), buffs.rend(), BuffType::据守, &ItemBuffBase::Type);
  return guard == buffs.rend() ? nullptr : *guard;
}

// Ultimates

void BaseSkill::ShowBanner() const {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (own && own->PlayerInfo->Group == pcm->PlayerInfo->Group) DazhaoWarn::Show(Data, *pcm);
}

void BaseSkill::BeginOnGround() {
  // Comes before the lock is taken: a Cut that reached this skill later would release it again.
  pcm->CutSkills();  // what he held before
  ChangeToPerson();
  pcm->PlayerInfo->locks.Add(hold, Locks::Act);
  StartRoutine(hold, WaitIsOnGround());
}

// A kind may override this to wait for something else.
bool BaseSkill::MayBegin() const { return pcm->isGrounded(); }

// A move that another one breaks off never tells that it is over.
Routine BaseSkill::WaitIsOnGround() {
  constexpr double Longest = 5;
  while (!MayBegin()) co_await NextFrame();
  // Until he lands just Act is locked; from here he is held fully.
  pcm->PlayerInfo->locks.Add(hold);
  // Counted from the landing. The timer belongs to `hold`, so a normal end stops it and it can't
  // cut a later use.
  After(hold, Longest, [this] { Cut(); });
  // Last, so that the lock and the timer already stand if the action ends at once.
  DoAction(Message(SkillState::开始));
}

void BaseSkill::DoSkillEnd() {
  // Ends the wait for the ground, the timer and the lock together, so this serves before the
  // landing as well as after it.
  hold.Close();
  pcm->EquipController->ShowWeaponObj(true);
}

// True from BeginOnGround on, even while he is still in the air.
bool BaseSkill::Holds() const { return pcm->PlayerInfo->locks.IsHeldBy(hold); }

// Messages

std::shared_ptr<SkillMessage> BaseSkill::Message(SkillState state, std::optional<Vec3> end) const {
  const auto message = std::make_shared<SkillMessage>();
  message->SkillID = Data.ID;
  message->CSkillState = state;
  if (end) message->EndPos = *end;
  return message;
}

int BaseSkill::CountAction() {
  pcm->SetSkillIndex();
  // Place 3 with index 42 gives 3042. The numbers stay apart as long as the index is below 1000.
  return pcm->GetSkillIndex() + 1000 * pcm->PlayerInfo->ORoomUserInfo->Loc();
}

void BaseSkill::AddTempToSend(const std::shared_ptr<SkillMessage>& message) {
  pcm->SetMsgState(MsgLocation::攻击状态, static_cast<int>(message->CSkillState));
  pcm->SetSkillIndex();
  // Numbered before the copy is made, so both carry the same number.
  message->SkillMsgIdx = pcm->GetSkillIndex();
  pcm->TempData.shot = message;
  // The others get a copy, because the start point is filled in for them alone; the message in
  // TempData keeps its own. A StartPos of zero counts as not set.
  const auto told = std::make_shared<SkillMessage>(*message);
  if (told->StartPos == Vec3(0)) told->StartPos = pcm->playerCharatorController->shootGunPos;
  pcm->AddSkillMsgToCache(told);
}

void BaseSkill::AddTempToSend(const std::shared_ptr<SkillMessage>& message, SkillState state) {
  // The state is set on every client, even where nothing is sent.
  message->CSkillState = state;
  if (pcm->PlayerInfo->RunsHere()) AddTempToSend(message);
}
