/*
 * Turns a buff row into behaviour: a table matches the row's type to a set of function pointers,
 * and ItemBuffBase calls those that are present at fixed moments. A buff run here goes through
 * start, apply and show, then update in each frame, and reset before end. A copy of another
 * client's buff goes through BeginMirror, MirrorAgain and EndMirror instead. The steps keep no
 * state of their own: they act on the fighter, mostly through its PlayerBuffController, while
 * remaining time, value and effect objects stay in the buff. Running out merely sets isOver;
 * whoever holds the buff must then end it.
 */
#include "fight/buffs/ItemBuffBase.h"

#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/ui/widgets.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/BaseHarmController.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FlyUIController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/UIWrapper.h"

// What a kind does with its fighter: `start` and `end` once, `apply` and `reset` again whenever another one has ended.
// `show`: instead of hanging the row's effect on the fighter.
struct BuffKind {
  using Step = void (*)(ItemBuffBase& buff, PlayerControllerManager& fighter);
  // A step left null is skipped by its caller, so a kind names just what it needs.
  Step start = nullptr, end = nullptr, apply = nullptr, reset = nullptr, update = nullptr, show = nullptr;
  // A copy runs start, apply and reset, but neither update nor end, so a mirrored kind must not
  // depend on those two elsewhere.
  bool mirrored = false;  // holds on other clients, too
  enum Button : uint8_t { None, Fire, Jump } shownOn = None;
};

namespace {

using Fighter = PlayerControllerManager;

PlayerBuffController& Of(const Fighter& fighter) { return *fighter.playerBuffController; }
// Null for everyone but the main fighter, and also while there is no fight screen, so callers have
// to test it.
FightBaseUI* OwnScreen(const Fighter& fighter) {
  return fighter.PlayerInfo->IsMain() ? FightBaseUI::BInstance.Get() : nullptr;
}
// None is zero and therefore skips the screen altogether. A null result means that no icon goes on
// a button.
Ref<SceneObject> ButtonOf(const BuffKind& kind, const Fighter& fighter) {
  const FightBaseUI* const screen = kind.shownOn ? OwnScreen(fighter) : nullptr;
  if (!screen) return nullptr;
  if (kind.shownOn == BuffKind::Fire) return screen->UIFight->Object();
  return FlyUIController::Instance ? FlyUIController::Instance->Button() : nullptr;
}

using C = PlayerBuffController;

// What the fighter's buffs offer for it: with the row's first parameter, or with the buff itself.
template <auto Operation, bool... isPercentage>
void Do(ItemBuffBase& buff, Fighter& fighter) {
  // Picks the call by the signature of the member: without arguments, with the buff and the flags,
  // or with BuffParam1 as a float and the flags. Default arguments do not count through a member
  // pointer, so a method with a flag needs it spelled out in the table, as in
  // Do<&C::SetBloodMaxBecauseOfBuff, true>.
  if constexpr (std::is_invocable_v<decltype(Operation), C&>)
    (Of(fighter).*Operation)();
  else if constexpr (std::is_invocable_v<decltype(Operation), C&, ItemBuffBase&, decltype(isPercentage)...>)
    (Of(fighter).*Operation)(buff, isPercentage...);
  else
    (Of(fighter).*Operation)(static_cast<float>(buff.SBuff->BuffParam1), isPercentage...);
}

// Hit points

// Who hits him must know, too. When it ends, whoever counts hit points leaves him no more than all.
constexpr BuffKind AddMaxHpBuff{.end = [](ItemBuffBase&, Fighter& fighter) { fighter.SendChnageBlood(0); },
                                .apply = Do<&C::SetBloodMaxBecauseOfBuff, true>,
                                .reset = Do<&C::ResetBloodMaxValueBecauseOfBuff>,
                                .mirrored = true};
constexpr BuffKind AddCurHpBuff{.apply = Do<&C::SetBloodCurBecauseOfBuff, false>};
// Waits first, then heals: with BuffParam1 = 3 and BuffParam2 = 5, currentRunTime grows to 3
// seconds, the next frame gives 5 percent of the maximum, and the count begins again at 0.
void HealNowAndThen(ItemBuffBase& buff, Fighter& fighter) {
  if (buff.currentRunTime < static_cast<float>(buff.SBuff->BuffParam1)) {
    buff.currentRunTime += Time::Delta();
    return;
  }
  Of(fighter).SetBloodCurBecauseOfBuff(static_cast<float>(buff.SBuff->BuffParam2), true);
  buff.currentRunTime = 0;
}
constexpr BuffKind AddCurHpTimeBuff{.update = HealNowAndThen};
constexpr BuffKind ReliveNowBuff{.apply = Do<&C::AddReliveNowBuff>, .reset = Do<&C::ResetReliveNowBuff>};

// Ink and energy

// A percentage thirty times a second.
void InkFlows(ItemBuffBase& buff, Fighter& fighter) {
  // Scaled by the frame time, so the frame rate does not matter: BuffParam2 = 1 gives half a
  // percent in a frame of 1/60 second, 30 percent in a second. The table uses this for gain and
  // for loss, so only the sign of BuffParam2 can tell them apart.
  Of(fighter).AddInkCurBecauseOfBuff(static_cast<float>(buff.SBuff->BuffParam2) * Time::Delta() * 30, true);
}
constexpr BuffKind AddCurInkTimeBuff{.update = InkFlows};
constexpr BuffKind AddMaxInkBuff{.apply = Do<&C::AddInkMaxBecauseOfBuff, true>,
                                 .reset = Do<&C::ResetInkMaxValueBecauseOfBuff>};
constexpr BuffKind AddCurInkBuff{.apply = Do<&C::AddInkCurBecauseOfBuff, false>};
constexpr BuffKind AddCurEnemyBuff{.apply = Do<&C::AddEnemyCurBecauseOfBuff, false>};
// Ten-thousandths
void ChangeInkCost(ItemBuffBase& buff, Fighter& fighter) {
  // One hundredth is taken here and another in AddInkCostBecauseOfBuff: 2500 becomes 25 and then
  // 0.25.
  Of(fighter).AddInkCostBecauseOfBuff(static_cast<float>(buff.SBuff->BuffParam1) * 0.01f);
}
constexpr BuffKind InkCostAddBuff{.apply = ChangeInkCost, .reset = Do<&C::ResetInkCostValueBecauseOfBuff>};
// Fades in step with the time left: 4 of 10 seconds give 0.4. The isOver test makes the last
// update give 0, and the test of whole keeps a row without a duration from dividing by zero.
void FadeInk(ItemBuffBase& buff, Fighter& fighter) {
  const float whole = buff.SBuff->Validity;
  Of(fighter).AddInkPollutionPreBuff(buff.isOver || whole <= 0 ? 0 : buff.restOfTime / whole);
}
constexpr BuffKind InkPollutionBuff{.reset = Do<&C::ResetInkPollutionPre>, .update = FadeInk};

// Control

void TakeForm(Fighter& fighter, SelfMode form) {
  if (fighter.PlayerInfo->Form() != form) fighter.AddChangeModeMsgToCache();
}
void LetGoOfStick(ItemBuffBase&, Fighter& fighter) {
  if (FightBaseUI* const screen = OwnScreen(fighter)) screen->MoveEndByBuff();
}
constexpr BuffKind StopMoveBuff{
    .start = LetGoOfStick, .apply = Do<&C::AddStopMoveBuff>, .reset = Do<&C::ResetStopMove>, .mirrored = true};
constexpr BuffKind AddConfusionBuff{.apply = Do<&C::AddConfusionBuff>, .reset = Do<&C::ResetConfusionBuff>};
constexpr BuffKind LimitChangeModeBuff{
    .start = [](ItemBuffBase& buff,
                Fighter& fighter) { TakeForm(fighter, buff.SBuff->BuffParam1 == 2 ? SelfMode::墨鱼 : SelfMode::人形); },
    .apply = Do<&C::AddLimitChangeBuff>,
    .reset = Do<&C::ResetLimitChangeMode>};
// Knocks him out, home to where he started.
constexpr BuffKind KonckOutBuff{
    .start = [](ItemBuffBase&, Fighter& fighter) { fighter.flyController->Jump(fighter.vStartPosition); }};
// AddLimitChangeBuff ignores its number, hence the 0. This kind is not mirrored; AddBuffFromNet
// makes the same two calls for copies.
void Hack(ItemBuffBase&, Fighter& fighter) {
  Of(fighter).AddLimitChangeBuff(0);
  Of(fighter).AddLimitLatentInkBuff();
}
void Unhack(ItemBuffBase&, Fighter& fighter) {
  Of(fighter).ResetLimitChangeMode();
  Of(fighter).ResetLimitLatentInk();
}
constexpr BuffKind HackerBuff{.start = [](ItemBuffBase&, Fighter& fighter) { TakeForm(fighter, SelfMode::墨鱼); },
                              .apply = Hack,
                              .reset = Unhack};
constexpr BuffKind InvincibleBuff{
    .apply = Do<&C::AddInvincibleBuff>, .reset = Do<&C::ResetInvincibleBuff>, .mirrored = true};

// Weapon, skills and paces

constexpr BuffKind AddAllSpeedBuff{.apply = Do<&C::AddMoveSpeedBecauseOfBuff>,
                                   .reset = Do<&C::ResetMoveSpeedValueBecauseOfBuff>};
constexpr BuffKind AddSuperJumpBuff{
    .apply = Do<&C::AddSuperJumpWithNoCostBuff>, .reset = Do<&C::ResetSuperJumpBuff>, .shownOn = BuffKind::Jump};
// Lending and returning stand in start and end, not in apply and reset, so that the end of some
// other buff does not return the skill and lend it anew.
constexpr BuffKind AddSpecialSkillBuff{
    .start = [](ItemBuffBase& buff, Fighter& fighter) { Of(fighter).AddSpecialSkillBuff(buff.SBuff->BuffParam1); },
    .end = Do<&C::ResetSkillBuff>};
constexpr BuffKind MainWeaponBuff{
    .apply = Do<&C::AddWeaponAttackOfBuff>, .reset = Do<&C::RemoveWeaponAttackOfBuff>, .shownOn = BuffKind::Fire};
constexpr BuffKind XuliTimeBuff{
    .apply = Do<&C::AddXuliTimeOfBuff>, .reset = Do<&C::RemoveXuliTimeOfBuff>, .shownOn = BuffKind::Fire};
constexpr BuffKind AttackDistanceBuff{
    .apply = Do<&C::AddAttackDistanceOfBuff>, .reset = Do<&C::RemoveAttackDistanceOfBuff>, .shownOn = BuffKind::Fire};
constexpr BuffKind AttackWidthBuff{
    .apply = Do<&C::AddAttackWidthOfBuff>, .reset = Do<&C::RemoveAttackWidthOfBuff>, .shownOn = BuffKind::Fire};
// One method serves both directions; the flag in the template argument says whether walls are open
// or closed.
constexpr BuffKind IgnoreWallBuff{
    .apply = Do<&C::SetCanPenetration, true>, .reset = Do<&C::SetCanPenetration, false>, .shownOn = BuffKind::Fire};
constexpr BuffKind AddPaintBuff{.apply = Do<&C::AddPaintBecauseOfBuff, true>, .reset = Do<&C::ResetAddPaintBuff>};

// Bursts and shields

Ref<SceneObject> EffectOf(int art) { return art ? EffectRecoveryManager::GetEffectObject(ArtUrl(art)) : nullptr; }

// Paints around the fighter first, then harms what the sphere touches. BuffParam1 is the damage
// and BuffParam2 the reach, both taken from a centre one unit above the fighter's position.
void Burst(ItemBuffBase& buff, Fighter& fighter) {
  buff.iconObject = EffectOf(buff.SBuff->Effects);
  EffectRecoveryManager::ShowOn(fighter.Object(), buff.iconObject, Up);
  PlayerInfo& info = *fighter.PlayerInfo;
  const Vec3 centre = fighter.Position() + Up;
  QXFightRange::BlastBuffPaintWithRay(*buff.SBuff, centre, info);
  // The harm code expects a skill as the cause, so a temporary one carries the buff's ID. blast
  // points to it, and both last only until this function returns.
  Skill cause;
  cause.ID = buff.SBuff->BuffID;
  BulletInfo blast;
  blast.SkillInfo = &cause;
  blast.PCM = fighter;
  blast.AttackUserID = info.UserId;
  blast.AttackRace = Race::人;
  const auto reach = static_cast<float>(buff.SBuff->BuffParam2);
  for (const Ref<Collider>& touched : Physics::OverlapSphere(centre, reach, QXFight::willRayHarmLayer(info)))
    if (touched)
      BaseHarmController::HitOther(*touched, blast, static_cast<float>(buff.SBuff->BuffParam1), fighter.Position());
}
constexpr BuffKind BlastBuff{.show = Burst};

// The handler holds a plain reference to the buff, so it must be gone before the buff is; OnRemove
// takes it off under the same key. It takes the effect away at once and leaves the ending itself
// to the next OnFrame.
void BreakShieldWithFighter(ItemBuffBase& buff, Fighter& fighter) {
  fighter.PlayerDie.Add(buff, [&buff](int) {
    buff.DisShowIcon();
    buff.isOver = true;
  });
}

// Stays before where he stood. What hits it hits him.
void PlaceShield(ItemBuffBase& buff, Fighter& fighter) {
  constexpr float Ahead = 1.4f, High = 1.36f;
  const Vec3 ahead = fighter.Object().ForwardAxis();
  buff.iconObject = EffectOf(buff.SBuff->Effects);
  // A row without an effect has nothing to place, and the lines below dereference the object.
  if (!buff.iconObject) return;
  // Given a place in the world instead of being hung on the fighter. It is turned by -ahead, so it
  // faces back towards him.
  EffectRecoveryManager::ShowAt(fighter.Position() + ahead * Ahead + Up * High, buff.iconObject, LookRotation(-ahead));
  if (const auto plate = buff.iconObject->GetBelow<PlayerColliderController>()) plate->OnInit(fighter);
}
constexpr BuffKind HarmDefenseBuff{.start = BreakShieldWithFighter,
                                   .apply = Do<&C::SetDefenseBecauseOfBuff, true>,
                                   .reset = Do<&C::ResetDefenseBecauseOfBuff>,
                                   .show = PlaceShield};

// There from the start, and unseen until a scope opens.
constexpr Vec3 GuardPlace{-0.04f, 1.48f, 2.27f}, GuardTurn{0, 180, 0};
// GuardPlace and GuardTurn are used again in ShowShield, so the guard returns to the very place
// prepared here. The shield part gets the row as well as the fighter.
void PrepareGuard(ItemBuffBase& buff, Fighter& fighter) {
  buff.iconObject = EffectOf(buff.SBuff->Effects);
  EffectRecoveryManager::ShowOn(fighter.appendObjectController->PersonObject, buff.iconObject, GuardPlace, GuardTurn,
                                0);
  if (const auto shield = buff.iconObject ? buff.iconObject->GetBelow<ShieldColliderController>() : nullptr)
    shield->OnInit(fighter, *buff.SBuff);
}
constexpr BuffKind GuardBuff{.show = PrepareGuard};

// Others ask whether a fighter has them.
constexpr BuffKind FirstAidBuff, SupervisionBuff;

// Several types may share one kind, as the two ink flows do. The result lives as long as the
// program, which lets each buff keep a reference to it; a type that is not listed gets the empty
// plain kind.
const BuffKind& KindOf(BuffType type) {
  using enum BuffType;
  static constexpr BuffKind plain;
  static const std::unordered_map<BuffType, const BuffKind*> kinds{
      {生命上限值, &AddMaxHpBuff},
      {恢复生命值, &AddCurHpBuff},
      {每N秒恢复生命值, &AddCurHpTimeBuff},
      {增加墨水上限值, &AddMaxInkBuff},
      {恢复墨水值, &AddCurInkBuff},
      {每N秒恢复墨水值, &AddCurInkTimeBuff},
      {墨水消耗减少, &InkCostAddBuff},
      {持续扣除墨水值, &AddCurInkTimeBuff},
      {移动速度, &AddAllSpeedBuff},
      {主武器伤害, &MainWeaponBuff},
      {伤害吸收, &HarmDefenseBuff},
      {能量值, &AddCurEnemyBuff},
      {能量值百分比, &AddCurEnemyBuff},
      {原地复活, &ReliveNowBuff},
      {涂染面积百分比, &AddPaintBuff},
      {获得特殊技能, &AddSpecialSkillBuff},
      {超级跳跃时间, &AddSuperJumpBuff},
      {取消控制, &StopMoveBuff},
      {扰乱控制, &AddConfusionBuff},
      {禁止变形, &LimitChangeModeBuff},
      {弹射会出生地, &KonckOutBuff},
      {蓄力时间, &XuliTimeBuff},
      {攻击距离, &AttackDistanceBuff},
      {攻击宽度, &AttackWidthBuff},
      {可穿透墙壁, &IgnoreWallBuff},
      {破裂爆炸, &BlastBuff},
      {骇客, &HackerBuff},
      {墨水污染, &InkPollutionBuff},
      {无敌, &InvincibleBuff},
      {急救, &FirstAidBuff},
      {据守, &GuardBuff},
      {侦查, &SupervisionBuff},
  };
  const auto found = kinds.find(type);
  return found == kinds.end() ? plain : *found->second;
}

}  // namespace

// Compares addresses, not contents: an unlisted type yields the same plain object as the zero
// type. That is why 急救 and 侦查 have kinds of their own although these are empty; without them
// AddBuff would drop such buffs.
bool ItemBuffBase::HasKind(const Buff& row) { return &KindOf(static_cast<::BuffType>(row.BuffType)) != &KindOf({}); }
bool ItemBuffBase::Announced() const { return Type() != ::BuffType::急救 && Type() != ::BuffType::据守; }

// Type() reads SBuff, so SBuff has to stay declared before kind in the class. The row is kept by
// pointer and must outlive the buff. value has 16 bits, so a count or shield strength in
// BuffParam1 must not exceed 32767.
ItemBuffBase::ItemBuffBase(const Buff& row)
    : SBuff(&row), restOfTime(row.Validity), value(static_cast<int16_t>(row.BuffParam1)), kind(KindOf(Type())) {}

void ItemBuffBase::OnInitWithData(PlayerControllerManager& fighter) {
  // Apply, OnReset, OnUpdate and OnRemove dereference TargetPcm, so this comes before all of them.
  TargetPcm = fighter;
  Debuger::Log("触发了  {} 的Buff ,效果为 : {}    持续时间为 ： {}", SBuff->BuffName, SBuff->TriggerItemNameDes,
               restOfTime);
  if (kind.start) kind.start(*this, fighter);
}

void ItemBuffBase::BeginMirror(PlayerControllerManager& fighter) {
  // Set even for kinds that are not mirrored, because ShowShield reads it whatever the kind.
  TargetPcm = fighter;
  if (!kind.mirrored) return;
  if (kind.start) kind.start(*this, fighter);
  Apply();
}
void ItemBuffBase::MirrorAgain() {
  if (kind.mirrored) Apply();
}
// Runs neither the end step nor the follow-up buff. Those belong to the client that runs the
// fighter, which announces a follow-up as a buff of its own.
void ItemBuffBase::EndMirror() {
  if (kind.mirrored) OnReset();
  DisShowIcon();
}

void ItemBuffBase::Apply() {
  if (kind.apply) kind.apply(*this, *TargetPcm);
}
void ItemBuffBase::OnReset() {
  if (kind.reset) kind.reset(*this, *TargetPcm);
}

// Time runs only for TimeOver rows with a Validity other than 0; a Validity of 0 sets no limit.
// The frame that uses up the rest does not end the buff, the next one does: 0.01 left and a frame
// of 0.02 give -0.01, and isOver follows one frame later.
void ItemBuffBase::OnUpdate() {
  if (static_cast<BuffOverType>(SBuff->ValidityType) == BuffOverType::TimeOver && SBuff->Validity != 0 && !isOver) {
    if (restOfTime > 0)
      restOfTime -= Time::Delta();
    else
      isOver = true;
  }
  // Also runs in the frame that sets isOver, which lets FadeInk bring its value down to 0.
  if (kind.update) kind.update(*this, *TargetPcm);
}

void ItemBuffBase::OnRemove() {
  // The handler from BreakShieldWithFighter refers to this buff and must not outlast it.
  TargetPcm->PlayerDie.Remove(*this);
  if (kind.end) kind.end(*this, *TargetPcm);
  // A shield that ran out of time with strength left has not been broken, so its follow-up buff
  // stays away. At value 0 the follow-up begins.
  const bool unbroken = Type() == ::BuffType::伤害吸收 && value >= 1;
  if (SBuff->OverNextBuff && !unbroken)
    TargetPcm->playerBuffController->AddBuff(SBuff->OverNextBuff, -SBuff->OverNextBuff);
}

// The effect on the fighter and the icon on the button are separate: the first may be replaced by
// the kind's show step, the second appears only where ButtonOf finds a button.
void ItemBuffBase::ShowIcon(PlayerControllerManager& fighter) {
  if (kind.show) {
    kind.show(*this, fighter);
  } else {
    iconObject = EffectOf(SBuff->Effects);
    EffectRecoveryManager::ShowOn(fighter.Object(), iconObject);
  }
  const Ref<SceneObject> button = ButtonOf(kind, fighter);
  if (!button) return;
  uiObject = EffectOf(SBuff->ItemIcon);
  EffectRecoveryManager::ShowOn(button, uiObject, {0, 0, -100}, Vec3(0), kind.shownOn == BuffKind::Fire ? 2 : 1);
}

// Hands both objects to their RecoveryTime and forgets them. A second call finds null and does
// nothing, which matters when the fighter's death has already cleared a shield before End gets
// here.
void ItemBuffBase::DisShowIcon() {
  for (Ref<SceneObject>* const shown : {&iconObject, &uiObject}) {
    if (!*shown) continue;
    if (const auto rTime = (*shown)->Get<RecoveryTime>())
      rTime->WaitForRecoveryWithTime();
    else
      Debuger::LogError("特效缺少脚本：RecoveryTime");
    *shown = nullptr;
  }
}

void ItemBuffBase::UseOneTime() {
  // For CountOver rows restOfTime holds uses: from 3, the third call reaches 0 and marks the buff.
  // Rows of another kind of validity are left alone.
  if (static_cast<BuffOverType>(SBuff->ValidityType) == BuffOverType::CountOver && --restOfTime <= 0) isOver = true;
}

void ItemBuffBase::OnAddTime(float willAddTime) { restOfTime += willAddTime; }

// Hiding detaches the guard and shrinks it to nothing but keeps iconObject, so that it can come
// back. It is shown again only while its CurValue is above 0.
void ItemBuffBase::ShowShield(bool shown) {
  if (!iconObject) return;
  const auto shield = iconObject->GetBelow<ShieldColliderController>();
  if (shield) shield->IsShow = shown;
  if (!shown) {
    iconObject->SetParent(nullptr);
    iconObject->SetLocalScale(Vec3(0));
  } else if (shield && shield->CurValue > 0) {
    iconObject->SetActive(false);
    EffectRecoveryManager::ShowOn(TargetPcm->appendObjectController->PersonObject, iconObject, GuardPlace, GuardTurn);
  }
}
