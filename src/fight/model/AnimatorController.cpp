/*
 * Turns requests from the fight and the lobby into triggers and parameters of the figure's
 * animator, and keeps beside them the state that other code asks about, such as firing, charging,
 * brush strokes, jumping and speed. Callbacks that belong to a frame of a move are handed to the
 * AnimationEventController. OnStarted looks up that controller and the other neighbours, so it has
 * to run before moves with callbacks. The brush is a small state machine, moved on by those
 * events, by timed routines and by the calls that end a stroke.
 */
#include "fight/model/AnimatorController.h"

#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AppendObjectController.h"
#include "figures/EquipsController.h"
#include "figures/HairController.h"

static const RegisterComponent<AnimatorController> registered;

using Events = AnimationEventController;

// An ink-fish doesn't land.
void AnimatorBase::SetTrigger(AnimName name) {
  static const AnimName landing = "JumpDown";
  // Each link is tested before Form() is asked, so a figure without a fighter counts as no
  // ink-fish and its landing plays.
  const bool fish = pcm && pcm->PlayerInfo && pcm->PlayerInfo->PlayerMode && pcm->PlayerInfo->Form() == SelfMode::墨鱼;
  if (animator && !(fish && name == landing)) animator->Trigger(name);
}
// Without an animator the value is dropped, not stored for later; the same goes for the two
// setters below.
void AnimatorBase::SetFloat(AnimName name, float value) {
  if (animator) animator->Set(name, value);
}
void AnimatorBase::SetInt(AnimName name, int value) {
  if (animator) animator->Set(name, value);
}
void AnimatorBase::SetBool(AnimName name, bool value) {
  if (animator) animator->Set(name, value);
}

void AnimatorController::OnStarted() {
  pcm = Get<PlayerControllerManager>();
  appendObjectController = Get<AppendObjectController>();
  // If the model names no animator for the person, the one set before stays in use.
  if (appendObjectController && appendObjectController->personAnimator)
    animator = appendObjectController->personAnimator;
  animationEventController = Object().GetBelow<AnimationEventController>();
}

template <class Register>
void AnimatorController::Act(AnimName trigger, Register registerEvent, CallBack callBack) {
  // The member pointer picks the registering method, such as ThrowAddEvent, so one body serves
  // many moves. Without an event controller the move still plays, but the callback is dropped.
  SetTrigger(trigger);
  if (animationEventController) (*animationEventController.*registerEvent)(std::move(callBack));
}

// Guns

void AnimatorController::SetFire(bool pisFire, CallBack fireCallBack) {
  // The body's parameter is "Fire" and the weapon's is "fire": two animators, each with its own
  // spelling. The flag is kept even if neither animator is there.
  if (!pisFire && animationEventController) animationEventController->StopIKRotation();
  SetBool("Fire", pisFire);
  if (const Ref<Animator> weapon = WeaponAnimator()) weapon->Set("fire", pisFire);
  isFire = pisFire;
  if (fireCallBack && animationEventController) animationEventController->FireAddEvent(std::move(fireCallBack));
}

void AnimatorController::SetIsFire(bool val) {
  // Changes the flag without writing to the animators, unlike SetFire, but stops the IK rotation
  // in the same way.
  isFire = val;
  if (!val && animationEventController) animationEventController->StopIKRotation();
}

bool AnimatorController::GetIsFire() const { return isFire; }
void AnimatorController::SetIdleShoot(bool standing) { SetBool("ShootIdle", standing); }
void AnimatorController::SetShootStand(bool standing) { SetBool("ShootStand", standing); }

void AnimatorController::SetLastFire() { LastFireTime = Time::Now(); }
bool AnimatorController::IsInterruptGatlingGun() const { return interrupted; }

void AnimatorController::SetInterruptGatlingGun(bool value) {
  interrupted = value;
  // Only true acts at once. False lifts the flag, and neither shows the weapon again nor resumes
  // the fire.
  if (value) InterruptGatlingGun();
}

void AnimatorController::InterruptGatlingGun() {
  if (pcm && pcm->EquipController) pcm->EquipController->ShowWeaponObj(false);
  SetFire(false);
  // The crosshair is one shared instance, so another fighter's interruption must not stop the main
  // player's tween.
  if (pcm && pcm->PlayerInfo->IsMain() && CrosshairController::Instance)
    CrosshairController::Instance->KillGatlingTween();
}

void AnimatorController::ResetGatling() { interrupted = false; }

// Charged shots

void AnimatorController::SetGatingXuliFire(bool spinning) {
  // The start time stays as it was, so a spin set here isn't measured like the charge below.
  IsXuliFire = spinning;
  SetBool("isXuli", spinning);
}

void AnimatorController::SetXuliFireAndCallBack(bool misfire, int stat,
                                                const std::function<void(float charge)>& OnFireCallBack,
                                                const CallBack& NotFireCallBack) {
  IsXuliFire = misfire;
  if (misfire) {
    // The charge is measured from here. The return keeps a beginning charge away from the steps
    // below, which end one.
    xuliBeginTime = Time::SinceSceneLoad();
    return SetBool("isXuli", true);
  }
  const bool fires = stat == 1;
  // The charge has to be read before the start time is cleared at the end of this method. With 0
  // there, the whole time since the scene began would count as charging.
  if (fires && OnFireCallBack) OnFireCallBack(GetXuliTimePre());
  if (!fires && NotFireCallBack) NotFireCallBack();
  SetBool("XuliNext", fires);
  SetBool("isXuli", false);
  // XuliNext is a bool and not a trigger, so it doesn't fall by itself. The routine lowers it
  // after a tenth of a second; otherwise it would still be true when the next charge begins.
  if (fires) Run(XuliNextEnd());
  xuliBeginTime = 0;
}

Routine AnimatorController::XuliNextEnd() {
  co_await Seconds(0.1);
  SetBool("XuliNext", false);
}

float AnimatorController::GetXuliTimePre() const {
  // With XuliTime 2, begun at second 10 and asked at 10.5, this gives 0.25; from second 12 on it
  // stays at 1. A XuliTime of 0 or less counts as full, which also avoids the division by zero.
  return XuliTime > 0 ? Clamp01(static_cast<float>(Time::SinceSceneLoad() - xuliBeginTime) / XuliTime) : 1;
}

// Means something only during a charge: with a start time of 0 it compares XuliTime with the age
// of the scene.
bool AnimatorController::XuLiTimeIsEnough() const { return XuliTime <= Time::SinceSceneLoad() - xuliBeginTime; }

void AnimatorController::ResetXuli() {
  // Drops the charge without running either callback, and leaves the animator's "isXuli"
  // unwritten.
  xuliBeginTime = 0;
  IsXuliFire = false;
}

void AnimatorController::MaiChong(bool isAct) { SetBool("MaiChong", isAct); }

// Brushes

Ref<Animator> AnimatorController::WeaponAnimator() const {
  // Looked up anew on each call, because the weapon may have changed since. The result can be
  // null, for want of a fighter, of equipment or of a weapon, so callers test it.
  const Ref<EquipsController> equips = pcm ? pcm->EquipController : nullptr;
  return equips && equips->Weapon ? equips->Weapon->GetBelow<Animator>() : nullptr;
}

void AnimatorController::WriteBrush(int fireNext, int brushState, const char* trigger) {
  // Keeps body and weapon in step: the weapon reads brushState, the body fireNext, and a trigger
  // goes to both. The pairs in use are 0 and 0 for raising, 1 and 1 for the floor, 2 and 2 for the
  // flick or the pen's release, 0 and 3 for the end of a stroke.
  if (const Ref<Animator> weapon = WeaponAnimator()) {
    weapon->Set("brushState", brushState);
    if (trigger) weapon->Trigger(trigger);
  }
  SetInt("fireNext", fireNext);
  if (trigger) SetTrigger(trigger);
}

void AnimatorController::ResetBrush() {
  // The timer goes first: left running, it could put a stroke begun after this reset back to rest.
  brushRests.Stop();
  brushFireState = BrushFireState::待机;
}

void AnimatorController::RestBrushIn(float seconds) {
  // One rest is pending at a time. If the old timer ran on, it would end the newer move too early.
  brushRests.Stop();
  brushRests = Run(BrushBack(seconds, &AnimatorController::brushFireState));
}

// A throw may cut the arm's way short, so that neither it comes down nor ink flies: then he can begin again.
void AnimatorController::BrushFire(CallBack stroke, CallBack cancelled) {
  constexpr float Longest = 0.8f;
  // A stroke begins only from rest, so a press during a flick or while the last stroke still ends
  // is ignored.
  if (brushFireState != BrushFireState::待机) return;
  brushFireState = BrushFireState::抬手;
  // The way out if the brush never comes down: after 0.8 seconds the state rests again. The event
  // below stops this timer when the stroke begins.
  RestBrushIn(Longest);
  WriteBrush(0, 0, "fireDown");
  animationEventController->BrushFireAddEvent([this, stroke = std::move(stroke)] {
    // By this frame a release may have made it a flick, or the timer may have put it to rest. Then
    // no stroke begins, although the event arrives.
    if (brushFireState != BrushFireState::抬手 || !stroke) return;
    brushRests.Stop();
    brushFireState = BrushFireState::刷地;
    WriteBrush(1, 1);
    stroke();
  });
  // Kept for BrushMoveCancle, and replaced by the next stroke's callback.
  BrushBackCallBack = std::move(cancelled);
}

void AnimatorController::BrushFireEnd(CallBack flick, const CallBack& strokeEnds) {
  if (brushFireState == BrushFireState::刷地) {
    // The state is 刷地 both during a stroke and while it ends; the timer tells them apart. This
    // relies on the event in BrushFire having stopped its timer, and it keeps strokeEnds from
    // running twice.
    if (!brushRests.Done()) return;  // it ends already
    if (strokeEnds) strokeEnds();
    SetTrigger("brushMoveCancle");
    WriteBrush(0, 3);
    // The state stays 刷地 for these 0.4 seconds, which holds off the next BrushFire until the brush
    // is back.
    RestBrushIn(0.4f);
  } else if (brushFireState == BrushFireState::抬手) {
    WriteBrush(2, 2);
    // Released before the brush came down. Leaving 抬手 disarms the event registered by BrushFire,
    // so the flick runs instead of the stroke, and the 0.6 seconds replace what was left of the
    // 0.8.
    brushFireState = BrushFireState::抖墨;
    animationEventController->BrushAddFireEvent(std::move(flick));
    RestBrushIn(0.6f);
  }
}

Routine AnimatorController::BrushBack(float seconds, BrushFireState AnimatorController::* state) {
  // The member pointer lets one routine put either the brush's or the pen's state to rest.
  co_await Seconds(seconds);
  this->*state = BrushFireState::待机;
}

void AnimatorController::BrushMoveCancle() {
  // SetJump and SetJumpDown call this whatever the fighter holds, so it must do nothing unless a
  // stroke is on the floor. The state then rests at once, without the 0.4 seconds of a normal end.
  if (brushFireState != BrushFireState::刷地 || !BrushBackCallBack) return;
  BrushBackCallBack();
  SetTrigger("brushMoveCancle");
  WriteBrush(0, 3);
  brushFireState = BrushFireState::待机;
}

void AnimatorController::LandOnBrush() {
  // Unlike BrushFire, this takes over from whatever state the brush is in, sets no timer and
  // reports no stroke. Moving with the brush begins at once, before it touches the floor.
  brushFireState = BrushFireState::抬手;
  WriteBrush(0, 0, "fireDown");
  animationEventController->BrushFireAddEvent([this] {
    if (brushFireState != BrushFireState::抬手) return;
    brushFireState = BrushFireState::刷地;
    WriteBrush(1, 1);
  });
  pcm->playerCharatorController->BeginBrushMoving();
}

void AnimatorController::BrushPenFire(CallBack stroke) {
  // The pen has a state of its own beside the brush's, and its stroke comes with the gun's fire
  // event.
  brushPenFireState = BrushFireState::抬手;
  WriteBrush(0, 0, "fireDown");
  animationEventController->FireAddEvent([this, stroke = std::move(stroke)] {
    if (!stroke) return;
    WriteBrush(1, 1);
    stroke();
  });
}

void AnimatorController::BrushPenFireEnd(const CallBack& strokeEnds) {
  const bool raising = brushPenFireState == BrushFireState::抬手;
  if (!raising && strokeEnds) strokeEnds();
  WriteBrush(2, 2);
  if (!raising) {
    Run(BrushBack(0.11f, &AnimatorController::brushPenFireState));
    return;
  }
  brushPenFireState = BrushFireState::抖墨;
  // The 0.11 seconds count from the flick's event and not from the release, so the state holds for
  // as long as the move takes to get there.
  animationEventController->BrushAddFireEvent(
      [this] { Run(BrushBack(0.11f, &AnimatorController::brushPenFireState)); });
}

void AnimatorController::ResetBrushPen() { brushPenFireState = BrushFireState::待机; }
void AnimatorController::ResetJiQiang() { isFire = false; }

// All weapons

void AnimatorController::ResetOfAllWeapon() {
  // The pen and the Gatling flag are not included; Die resets them itself.
  ResetBrush();
  ResetJiQiang();
  ResetXuli();
  SetIdleShoot(false);
  SetShootStand(false);
}

void AnimatorController::SetChangeWeapon(CallBack changed) {
  SetTrigger("ChangeWeapon");
  if (changed && animationEventController) animationEventController->ChangeWeaponAddEvent(std::move(changed));
}

void AnimatorController::Die() {
  // Switching the object off doesn't clear the fields kept here, so each state is reset by hand
  // below.
  if (animator) animator->Object().SetActive(false);
  if (animationEventController) animationEventController->StopIKRotation();
  ResetOfAllWeapon();
  ResetBrushPen();
  ResetGatling();
}

// Throws and skills

void AnimatorController::ThrowGrenade(CallBack thrown) {
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetThrow();
  // Speed is the last value given to SetSpeed. The standing throw needs exactly zero both ways and
  // ground underfoot; the slightest step or a jump takes the other one.
  const bool stands = speed == Vec2(0) && pcm->isGrounded();
  Act(stands ? "StandThrow" : "Throw", &Events::ThrowAddEvent, std::move(thrown));
}
void AnimatorController::DTSThrowGrenade(CallBack thrown) {
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetThrow();
  Act("DTSThrowAttack", &Events::ThrowAddEvent, std::move(thrown));
}
void AnimatorController::Huojiangpao(CallBack fired) {
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetHuojiang();
  // This move and the next two share the FengHou event and differ in their triggers.
  Act("Huojiang", &Events::FengHouAddEvent, std::move(fired));
}
void AnimatorController::Fenghoupao(CallBack fired) {
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetFenghou();
  Act("Fenghou", &Events::FengHouAddEvent, std::move(fired));
}
void AnimatorController::LoudSpeakerBack(CallBack fired) {
  Act("LoudSpeaker", &Events::FengHouAddEvent, std::move(fired));
}
void AnimatorController::PlaceSkill(const std::string& move, CallBack placed) {
  // The caller chooses the trigger, so the name has to be one that the animator knows.
  Act(AnimName(move), &Events::PlaceAddEvent, std::move(placed));
}
void AnimatorController::HitFloorSkill(CallBack hit) { Act("HitFloor", &Events::HitFloorAddEvent, std::move(hit)); }
void AnimatorController::HackerSkill(CallBack used) {
  Act("HackerSkill", &Events::HackerSkillAddEvent, std::move(used));
}
void AnimatorController::BiologicalBombSkill(CallBack lifted, CallBack thrown) {
  SetTrigger("BiologicalBomb");
  // Two callbacks go with this move, and Act carries only one, so it registers them itself.
  animationEventController->BiologicalBombAddEvent(std::move(lifted), std::move(thrown));
}
void AnimatorController::InkinessSkill(CallBack thrown) {
  Act("Skill_Inkiness", &Events::InkinessAddEvent, std::move(thrown));
}
void AnimatorController::FearBombSkill(CallBack thrown) {
  Act("Fearbomb", &Events::FearBombAddEvent, std::move(thrown));
}
void AnimatorController::IceBombSkill(CallBack thrown) { Act("IceBomb", &Events::IceBombAddEvent, std::move(thrown)); }
void AnimatorController::BlackHoleSkill(CallBack used) {
  Act("BlackHole", &Events::BlackHoleAddEvent, std::move(used));
}
void AnimatorController::DoSkill1(CallBack used) { Act("Skill1", &Events::Skill1AddEvent, std::move(used)); }
void AnimatorController::ClusterBomb(CallBack used) {
  Act("Clusterbomb", &Events::ClusterBombAddEvent, std::move(used));
}

// Walking and jumping

void AnimatorController::SetSpeed(Vec2 value) {
  // Compares with the stored speed, not with what the animator holds. After a change of animator
  // the same speed would stop here, which is why the overload below writes without asking.
  if (value == speed) return;
  speed = value;
  SetSpeed();
}

void AnimatorController::SetSpeed() {
  static const AnimName sideways = "xSpeed", ahead = "zSpeed";
  SetFloat(sideways, speed.x);
  SetFloat(ahead, speed.y);
  if (!pcm || pcm->PlayerInfo->Form() != SelfMode::人形) return;
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetRun(speed);
}

Vec2 AnimatorController::Speed() const { return speed; }
bool AnimatorController::IsJumping() const { return isJumping; }

void AnimatorController::SetJump(bool isJump) {
  SetBool("Jump", isJump);
  // Effect, message and hair belong to the take-off, so they run only when the flag turns from
  // false to true. That is why isJumping is written last.
  if (isJump && !isJumping && pcm) {
    pcm->rpcPlayerManager->JumpEffect();
    pcm->SetMsgState(MsgLocation::跳跃状态, static_cast<int>(SkyType::上升));
    if (const Ref<HairController> hair = pcm->mHairController()) hair->SetJump();
    BrushMoveCancle();
  }
  isJumping = isJump;
}

void AnimatorController::SetJumpSky() {
  // The message and the hair go with the move: if the model is switched off or has no such state,
  // none of the three happens.
  if (!animator || !animator->Object().ActiveSelf() || !animator->HasState("JumpSky")) return;
  SetTrigger("JumpSky");
  pcm->SetMsgState(MsgLocation::跳跃状态, static_cast<int>(SkyType::滞空));
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetJumpSky();
}

void AnimatorController::SetJumpDown(bool strokeFollows) {
  SetJump(false);
  pcm->rpcPlayerManager->Run(pcm->rpcPlayerManager->JumpRuShui());
  // The person needs a state of its own for landing, other forms only "Jump". For an ink-fish
  // SetTrigger then swallows the trigger, yet the end of the jump is still announced.
  const char* const landing = pcm->PlayerInfo->Form() == SelfMode::人形 ? "JumpDown" : "Jump";
  if (animator && animator->Object().ActiveSelf() && animator->HasState(landing)) {
    SetTrigger("JumpDown");
    pcm->SetMsgState(MsgLocation::跳跃状态, static_cast<int>(SkyType::结束));
    if (const Ref<HairController> hair = pcm->mHairController()) hair->SetJumpDown();
  }
  strokeFollows ? LandOnBrush() : BrushMoveCancle();
}

void AnimatorController::SetSlide(bool isSlide) {
  SetBool("Slide", isSlide);
  if (pcm && pcm->EquipController) pcm->EquipController->ShowSlideWeapon(isSlide);
}

// Looks again each frame without a time limit, so it waits for as long as the figure stays
// switched off.
Routine AnimatorController::WaitToSetSlide() {
  while (!animator->Object().Active()) co_await NextFrame();
  co_await Seconds(0.1);
  if (pcm->PlayerInfo->IsSliding) SetSlide(true);
}

void AnimatorController::SetAnimator(SelfMode form) {
  const AppendObjectController& nodes = *pcm->appendObjectController;
  // Every form but 墨鱼 gets the person's animator. Parameters written before stay with the old one,
  // so the speed has to be written again.
  animator = form == SelfMode::墨鱼 ? nodes.cuttleFishAnimator : nodes.personAnimator;
  if (!nodes.MoyuProjector) return;
  // The marker goes along to the figure now in use; its place and turn are then set relative to
  // that figure.
  nodes.MoyuProjector->SetParent(animator->Object(), Keep::World);
  nodes.MoyuProjector->SetLocalPosition({0, 1.23f, 0.006f});
  nodes.MoyuProjector->SetLocalEuler({90, 0, 0});
}

void AnimatorController::SetShake() {
  // Some models have the state in layer 3. That layer exists only from four layers on, so the
  // count is tested before it is asked.
  if (animator && (animator->HasState("Shake") || (animator->LayerCount() >= 4 && animator->HasState("Shake", 3))))
    SetTrigger("Shake");
}

void AnimatorController::SetFly() { SetTrigger("Fly"); }
void AnimatorController::SetSkyDown() { SetTrigger("SkyDown"); }
void AnimatorController::SetSeize() { SetTrigger("Seize"); }
void AnimatorController::SetZhayan() { SetTrigger("Zhayan"); }
bool AnimatorController::GetIsIdle() const { return idle; }

void AnimatorController::SetIdle(bool isIdle) {
  idle = isIdle;
  SetBool("Idle", isIdle);
}

void AnimatorController::SetChangeIdle() {
  // The variant is drawn first, so that the change asked for by the trigger already finds it.
  SetFloat("Idle", static_cast<float>(Random::Range(1, 4)));
  SetTrigger("ChangeIdle");
}

void AnimatorController::SetSitType(float type) { SetFloat("SitType", type); }
// From here on the calls only fire a trigger and leave no state behind in this class.
void AnimatorController::SetSit() { SetTrigger("Sit"); }
void AnimatorController::SetSitChair() { SetTrigger("ChairIdle"); }
void AnimatorController::SetSitRandom() { SetTrigger("ChairRandom"); }
void AnimatorController::SetSitShenyao() { SetTrigger("Shenyao"); }
void AnimatorController::SetStand() { SetTrigger("Stand"); }
void AnimatorController::SetChangeHead() { SetTrigger("Head"); }
void AnimatorController::SetChangeTrunk() { SetTrigger("Trunk"); }
void AnimatorController::SetChangeFoot() { SetTrigger("Foot"); }
void AnimatorController::SetChangeFootEff() { SetTrigger("FootEff"); }
void AnimatorController::SetChangeToIdle() { SetTrigger("ToIdle"); }
