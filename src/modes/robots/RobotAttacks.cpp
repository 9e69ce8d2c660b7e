// How a robot uses its weapon, its grenade and its ultimate, and how it gets new ink.
#include "core/Debuger.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/object.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/IMode.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/RobotActor.h"

namespace {

// A robot counts as able to attack above 0.5 of its ink, but InkIn refills up to 0.9. The gap
// keeps it from going back into hiding after a shot or two.
constexpr float EnoughInk = 0.5f, FullInk = 0.9f, Healthy = 0.8f;
constexpr float LongestRefill = 6;  // seconds

}  // namespace

// One use of a skill

// Seconds that a use lasts.
float RobotActor::GetSkillContinuteTime(int skillEnum) const {
  // The charge and pause times below are read from the main weapon, even when skillEnum belongs to
  // a grenade or an ultimate.
  const Skill& weapon = pcm->attackSkill->Data;
  const auto lasts = [&]() -> float {
    switch (static_cast<SkillEnums>(skillEnum)) {
      case SkillEnums::Bullet:
      case SkillEnums::DoubleGun:
        return 0.15f;
      case SkillEnums::XunLi:
        // Without a target the charge lasts three times as long: a CXuliTime of 1 gives 1 s
        // against somebody and 3 s against nobody.
        return weapon.CXuliTime * (HasTarget() ? 1.0f : 3.0f);
      case SkillEnums::ShakeInk:
      case SkillEnums::BrushPenShakeInk:
        return 0.5f;
      case SkillEnums::Brush:
        return std::numeric_limits<float>::max();  // until something else ends it
      case SkillEnums::FengHouPao:
        return 3;
      case SkillEnums::HuoJianPao:
      case SkillEnums::Grenade:
        return 2;
      case SkillEnums::PaoPao:
      case SkillEnums::ChuanJiaDan:
        return weapon.CDTime;
      case SkillEnums::Zliudanpao:
        return weapon.CXuliTime * 3;
      case SkillEnums::Gatling:
        return weapon.CXuliTime + 1.5f;
      case SkillEnums::GatlingGun:
        return weapon.CXuliTime + 0.2f;
      default:
        // A kind not listed lasts no time, so BeginSkill marks its use as over at once.
        return 0;
    }
  };
  // A factor above 1 shortens the use and one below 1 stretches it: 3 s at an easyPre of 0.5
  // become 6 s.
  return lasts() / easyPre;
}

Vec3 RobotActor::GetAimSkillEndPos(float attDis) const {
  if (!HasTarget()) return Prey().value_or(Position() + Up * 1.5f + Object().ForwardAxis() * attDis);
  const bool weapon = currentSkillType == RobotSkill::Weapon;
  // The point aimed at lies above the target's position, and lower for the 墨鱼 form. Otherwise a
  // weapon aims higher than a grenade or an ultimate.
  const float height = target()->PlayerInfo->Form() == SelfMode::墨鱼 ? 0.3f : weapon ? 1.0f : 0.7f;
  return target()->Position() + Up * height;
}

std::optional<Vec3> RobotActor::Prey() const {
  const auto prey = IMode::Instance ? IMode::Instance->Prey(*pcm) : std::nullopt;
  return prey && glm::distance(*prey, Position()) < getAttackRange() ? prey : std::nullopt;
}

// A grenade use falls back on the main weapon when the fighter has no grenade. An ultimate has no
// such fallback: pcm->activeSkill must be there, which holds whenever GetEnergyFull has returned
// true.
void RobotActor::BeginSkill() {
  const bool throws = currentSkillType == RobotSkill::Grenade && pcm->grenadeSkill;
  BaseSkill& skill = currentSkillType == RobotSkill::Active ? *pcm->activeSkill
                     : throws                               ? *pcm->grenadeSkill
                                                            : *pcm->attackSkill;
  // The ultimate starts without an aim point, and so does a grenade thrown at random. Everything
  // else is aimed with the reach of the skill that is used, not that of the main weapon.
  if (currentSkillType == RobotSkill::Active)
    skill.UserSkill();
  else if (throws && skillCurrentAim == SkillAim::Random)
    skill.UserSkillStart();
  else
    skill.UserSkillStart(GetAimSkillEndPos(skill.Data.AttackDistance));
  currentSkillContinuteTime = 0;
  currentSkillEndContinuteTime = GetSkillContinuteTime(skill.Data.SkillEnum);
  robotSkillStatue = currentSkillEndContinuteTime > 0 ? RobotSkillStatue::Continue : RobotSkillStatue::Over;
}

// One use is spread over many calls: None begins it, Continue counts its seconds and ends it, Over
// waits out the pause. Only then does it succeed and go back to None, so that the next call begins
// a new use.
Status RobotActor::SkillEBTStatus() {
  // Success lets the tree go on instead of waiting for a use that can't happen now.
  // robotSkillStatue is left alone, so a use under way goes on counting afterwards.
  if (HeldAsFish()) {
    SwimOn();
    return Status::Success;
  }
  if (robotSkillStatue == RobotSkillStatue::None) {
    BeginSkill();
  } else if (robotSkillStatue == RobotSkillStatue::Continue) {
    currentSkillContinuteTime += tick;
    if (currentSkillContinuteTime >= currentSkillEndContinuteTime) {
      pcm->attackSkill->UserSkillEnd();
      robotSkillStatue = RobotSkillStatue::Over;
      const auto weapon = static_cast<SkillEnums>(pcm->attackSkill->Data.SkillEnum);
      // These two weapons fire in short bursts and need only a short pause between them; other
      // uses rest for a whole second.
      const bool burst = weapon == SkillEnums::Bullet || weapon == SkillEnums::DoubleGun;
      overWaitToNoneTime = !burst || currentSkillType != RobotSkill::Weapon ? 1
                           : pcm->activeSkill                               ? 0.08f + pcm->activeSkill->Data.CDTime
                                                                            : 0.08f;
    }
  }
  // The turn is limited by time, not by call: 360 degrees a second make 12 in a tick of 1/30 s. It
  // goes on during the use and the pause, so a moving target is followed.
  if (HasTarget())
    Face(target()->Position(), 360 * tick);
  else if (const auto prey = Prey())
    Face(*prey, 360 * tick);
  ReSetPath();
  if (HasArrived()) StopNavAgent();
  if (robotSkillStatue != RobotSkillStatue::Over) return Status::Running;
  // The tick that ends a use comes through here too and already counts towards the pause. At 30
  // ticks a second, 0.08 s are therefore over on the third tick, the ending one included.
  overWaitToNoneTime -= tick;
  if (overWaitToNoneTime > 0) return Status::Running;
  robotSkillStatue = RobotSkillStatue::None;
  return Status::Success;
}

void RobotActor::AttackBrushSkill() {
  if (HeldAsFish()) return;
  constexpr float Touches = 2.5f;
  // Prey is looked up only when there is no target, so an opponent goes before it.
  if (const auto prey = HasTarget() ? std::nullopt : Prey()) return FlingAt(*prey);
  if (GetDistanceToTarget() < Touches) Face(target()->Position(), 540 * tick);  // they would run past each other
  // This is called again while a stroke runs; without the check each call would start the stroke
  // anew.
  if (!pcm->playerCharatorController->IsBrushMoving()) pcm->attackSkill->UserSkillStart();
}

// A roller that is let go of while it is raised flings its ink; a pen does with each stroke.
void RobotActor::FlingAt(Vec3 prey) {
  Face(prey, 360 * tick);
  const bool roller = RobotArmsWeaponType == TbItemSubType2::刷子;
  const BrushFireState arm = pcm->AnimatorController->brushFireState;
  // A roller takes several calls for one fling: 待机 starts it, a later state lets go, and 抖墨 is
  // left alone so that the fling can finish.
  if (!roller || arm == BrushFireState::待机)
    pcm->attackSkill->UserSkillStart();
  else if (arm != BrushFireState::抖墨)
    pcm->attackSkill->UserSkillEnd();
}
void RobotActor::AttackBrushSkillEnd() { pcm->attackSkill->UserSkillEnd(); }

// Not all robots use it as soon as they can.
bool RobotActor::GetEnergyFull() {
  constexpr int LongestWait = 9;  // seconds
  if (!pcm->activeSkill || !pcm->activeSkill->isRobotEnoughCost()) return false;
  // A wait of 0 means that none has been drawn. The upper bound is exclusive, hence the + 1: waits
  // are whole seconds from 0 to 9, and a drawn 0 passes in this same call.
  if (currentRandomTime == 0) {
    currentRandomTime = static_cast<float>(Random::Range(0, LongestWait + 1));
    currentActiveTime = 0;
  }
  currentActiveTime += tick;
  if (currentActiveTime < currentRandomTime) return false;
  // True comes once for each wait. The next call with enough energy draws a new one, so the caller
  // has to use the ultimate on this answer.
  currentRandomTime = 0;
  return true;
}

bool RobotActor::GetIsActiveSkillTime() const { return pcm->IsActiveSkillTime(); }

// Ink and hit points

bool RobotActor::IsHasEnoughInkToAttack() const { return Info().Ink.Cur > Info().Ink.Max * EnoughInk; }
float RobotActor::getCurrentHpPre() const { return Info().Hp->GetProportion(); }

// The last shot makes the ink that it hides in.
Status RobotActor::AttackOnceToInkIn() {
  constexpr float paintSkillEndContinuteTime = 0.3f;  // seconds that it paints before
  const Skill& gun = pcm->attackSkill->Data;
  const float spinsUp = static_cast<SkillEnums>(gun.SkillEnum) == SkillEnums::Gatling ? gun.CXuliTime : 0;
  // Each successful way out passes through here, so InkIn finds its clock at 0 and the next attack
  // begins from None.
  const auto hide = [this] {
    currentInkTime = 0;
    robotSkillStatue = RobotSkillStatue::None;
    curRobotStatue = RobotCurrentStatue::InkStatic;
    return Status::Success;
  };
  if (IsBrush()) {
    StopNavAgent();
    return hide();
  }
  BaseSkill& weapon = *pcm->attackSkill;
  switch (robotSkillStatue) {
    case RobotSkillStatue::None:
      StopNavAgent();
      // These two weapons start without an aim point; the others fire straight down, to put the
      // ink under the robot itself.
      if (RobotArmsWeaponType == TbItemSubType2::狙击枪 || RobotArmsWeaponType == TbItemSubType2::泡泡枪)
        weapon.UserSkillStart();
      else
        weapon.UserSkillStart(BaseSkill::StraightDown);
      robotSkillStatue = RobotSkillStatue::Continue;
      currentSkillContinuteTime = 0;
      currentSkillEndContinuteTime = GetSkillContinuteTime(weapon.Data.SkillEnum);
      return Status::Running;
    case RobotSkillStatue::Continue:
      // If an attack was broken off under way, its clock is carried on here and no second shot is
      // started.
      currentSkillContinuteTime += tick;
      // The shot is cut short once it has painted. A Bullet at an easyPre of 1 stops after its own
      // 0.15 s, not 0.3; a Gatling with a CXuliTime of 1 stops after 1.3 s of its 2.5.
      if (currentSkillContinuteTime < std::min(paintSkillEndContinuteTime + spinsUp, currentSkillEndContinuteTime))
        return Status::Running;
      weapon.UserSkillEnd();
      return hide();
    case RobotSkillStatue::Over:
      break;
  }
  return hide();
}

Status RobotActor::InkIn() {
  if (isJumping) return Status::Failure;
  PlayerInfo& info = Info();
  const bool onOwnInk = pcm->rpcPlayerManager->IsOnSelfMo();
  // It stands still before it changes form and while it lies on its own ink. A fish elsewhere
  // keeps its way and swims on below.
  if (info.Form() == SelfMode::人形 || onOwnInk) StopNavAgent();
  if (info.Ink.Cur >= info.Ink.Max * FullInk) {
    ChangeTo(SelfMode::人形);
    curRobotStatue = RobotCurrentStatue::DynamicChange;
    return Status::Success;
  }
  ChangeTo(SelfMode::墨鱼);
  if (!onOwnInk) SwimOn();
  currentInkTime += tick;
  if (currentInkTime <= LongestRefill) return Status::Running;
  // Where ink doesn't come back fast enough, the robot would hide without end, so after six
  // seconds it is given the ink. Failure and Escape set this apart from an ordinary refill.
  info.Ink.Cur = info.Ink.Max * FullInk;
  currentInkTime = 0;
  curRobotStatue = RobotCurrentStatue::Escape;
  ChangeTo(SelfMode::人形);
  return Status::Failure;
}

// Where nothing heals, it would wait for ever.
Status RobotActor::WaitForBloodFull() const {
  if (getCurrentHpPre() >= Healthy || Info().BloodSpeed <= 0) return Status::Success;
  Debuger::Log("{}    pcm.PlayerInfo.Hp.Cur   ： {}", Info().UserId, Info().Hp->Cur());
  return Status::Running;
}
