/*
 * Plays a fighter through his stick and skills with three parts that take turns: one walks and
 * climbs, one shoots and one refills. They share the fighter and the target list through
 * AiManager, and hand over by enabling and disabling each other. A change of form is only a
 * request, so the parts read the form again after asking and try on a later frame if it has not
 * come. The manager itself refills the meters, and stops the parts at death and restarts them at
 * revival.
 */
#include "modes/robots/PlayerAI.h"

#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/BaseSkill.h"
#include "modes/CenterTowerManager.h"

static const RegisterComponent<PlayerAI> registered;

namespace {

// The legs chase over the first distance, practically without limit; shooting and refilling look
// for opponents within the second.
constexpr float Everywhere = 100000, Reached = 10;
constexpr LayerMask Standing = SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer;

Vec3 WayTo(const PlayerControllerManager& from, const PlayerControllerManager& to) {
  // Height is struck out, so that a target above or below tilts neither the stick nor the body.
  return Normalise((to.Position() - from.Position()) * Vec3(1, 0, 1));
}

bool IsFish(const PlayerControllerManager& fighter) { return fighter.PlayerInfo->Form() == SelfMode::墨鱼; }

// False without ink.
bool PressWeapon(const PlayerControllerManager& fighter) {
  const std::shared_ptr<BaseSkill> weapon = fighter.attackSkill;
  if (!weapon || !weapon->IsEnoughInk(true)) return false;
  weapon->UserSkillStart();
  weapon->UserSkill();
  return true;
}

}  // namespace

PlayerControllerManager& PlayerAiPart::Fighter() const { return *AiManager->pcm; }

void PlayerAI::OnCreated() {
  pcm = Get<PlayerControllerManager>();
  AiMove = Object().Add<PlayerAiMove>();
  AiFire = Object().Add<PlayerAiFire>();
  AiHuiMo = Object().Add<PlayerAiHuiMo>();
  // The parts reach the fighter through AiManager, so it is set before Fights lets them run.
  for (const Ref<PlayerAiPart>& part : std::initializer_list<Ref<PlayerAiPart>>{AiMove, AiFire, AiHuiMo})
    part->AiManager = this;
  Fights(true);
  pcm->PlayerDie.Add(*this, [this](int) {
    Fights(false);
    // Fights leaves the refilling part alone when it switches the others off, so death has to stop
    // it here.
    AiHuiMo->SetEnabled(false);
    pcm->WaitViceCharactrerReliveOne();
  });
  pcm->PlayerRelive.Add(*this, [this] { Fights(true); });
}

void PlayerAI::Fights(bool fights) {
  AiMove->SetEnabled(fights);
  AiFire->SetEnabled(fights);
  if (!fights) return;
  AiHuiMo->SetEnabled(false);
  pcm->mCharactrerController->SetEnabled(true);  // other brains do without
}

void PlayerAI::OnFrame() {
  // DestroyAI removes this component too, so nothing may follow it in this frame.
  if (!pcm->Enabled()) return DestroyAI();  // the fight is over
  constexpr float OfInk = 0.01f;
  PlayerInfo& info = *pcm->PlayerInfo;
  if (!info.Hp->IsDie()) {
    info.Hp->Add(0, 0, info.BloodSpeed * Time::Delta());
    // Ink speed counts in hundredths: 20 gives 0.2 a second. Energy, further down, grows even
    // while he is dead.
    info.Ink.Add(info.InkValueSpeed * OfInk * Time::Delta());
  }
  info.Energy.Add(info.EnergySpeed * Time::Delta());
}

void PlayerAI::AddHostilityList() {
  // Odd and even places are the two sides: 0 and 2 stand against 1 and 3. His own place has his
  // own parity, so he is not in his list.
  const auto side = [](const PlayerControllerManager& fighter) { return fighter.PlayerInfo->ORoomUserInfo->Loc() % 2; };
  TargetList.clear();
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && side(*fighter) != side(*pcm)) TargetList.push_back(fighter);
}

Ref<PlayerControllerManager> PlayerAI::GetTarget(float distance) const {
  Ref<PlayerControllerManager> nearest;
  for (const Ref<PlayerControllerManager>& opponent : TargetList) {
    if (!opponent || opponent->PlayerInfo->Hp->IsDie()) continue;
    const float away = glm::distance(opponent->Position(), Position());
    // The limit shrinks to the nearest found so far. With a limit of 10 and opponents at 10, 7 and
    // 7, the first at 7 wins; one exactly at the limit still counts.
    if (away > distance || (nearest && away == distance)) continue;
    nearest = opponent;
    distance = away;
  }
  return nearest;
}

void PlayerAI::LookAtTarget(const PlayerControllerManager& Target) const {
  constexpr float Turns = 0.62831855f;  // of the way, in a second
  // A frame of 0.02 seconds turns him by about 0.013 of what is left, so he lags behind a moving
  // target. Straight above or below there is no direction to turn to.
  if (const Vec3 way = WayTo(*pcm, Target); way != Vec3(0))
    Object().SetRotation(glm::slerp(Object().Rotation(), LookRotation(way), Turns * Time::Delta()));
}

void PlayerAI::SendChangeModeMessage墨鱼() { ChangeTo(SelfMode::墨鱼); }
void PlayerAI::SendChangeModeMessage人形() { ChangeTo(SelfMode::人形); }

void PlayerAI::ChangeTo(SelfMode form) {
  constexpr double Pause = 1;
  if (Time::Now() - ChangeTime < Pause) return;
  // Stamped even if he already has the form, so a needless request blocks a real one for a second.
  // The message carries no form, hence the comparison after it.
  ChangeTime = Time::Now();
  if (pcm->PlayerInfo->Form() != form) pcm->AddChangeModeMsgToCache();
}

static constexpr const char* Splat = "Stutterer_1";
void PlayerAI::DyeInk() const { LibsDyeInk::DyeInk(*pcm->PlayerInfo, Splat, LibsVector::GetFloorPos(Position()), 1); }
void PlayerAI::DyeDownInk() const { LibsDyeInk::DyeInk(*pcm->PlayerInfo, Splat, LibsVector::GetDownPos(Object()), 1); }

void PlayerAI::DestroyAI() {
  // The stick is let go while the part and its way to the fighter still exist.
  AiMove->MoveEnd();
  for (const Ref<PlayerAiPart>& part : std::initializer_list<Ref<PlayerAiPart>>{AiMove, AiFire, AiHuiMo})
    Object().Remove(*part);
  Object().Remove(*this);
}

// Moves

void PlayerAiMove::Move(Vec3 direction) {
  // The first call after a stop only reports the start; the direction goes out from the next call
  // on.
  if (joy == JoystickState::结束) {
    joy = JoystickState::开始;
    return Fighter().MoveStart(joy);
  }
  joy = JoystickState::移动;
  // Turns a direction in the world into the stick's axes: straight behind him becomes (0, -1).
  Fighter().MoveIng(joy, {glm::dot(direction, Object().RightAxis()), glm::dot(direction, Object().ForwardAxis())});
}

void PlayerAiMove::MoveEnd() {
  joy = JoystickState::结束;
  Fighter().MoveEnd(joy);
}

void PlayerAiMove::OnFrame() {
  constexpr float Foot = 0.1f, Chest = 1.1f;
  const Ref<PlayerControllerManager> target = AiManager->GetTarget(Everywhere);
  if (!target) return;
  if (!IsFish(Fighter())) AiManager->LookAtTarget(*target);
  // The rays begin one behind him, so lengths of 2 and 3 reach 1 and 2 ahead. Nothing at the foot
  // means walk and fight, something at the foot but not at the chest means jump, and both blocked
  // means dive and climb.
  const Vec3 way = WayTo(Fighter(), *target), behind = Position() - way;
  if (!Physics::Ray(behind + Up * Foot, way, 2, Standing)) {
    if (IsFish(Fighter())) AiManager->SendChangeModeMessage人形();  // no needless request, or he could never dive
    if (!IsFish(Fighter())) {
      AiManager->AiFire->SetEnabled(true);
      AiManager->AiHuiMo->SetEnabled(false);
    }
  } else if (!Physics::Ray(behind + Up * Chest, way, 3, Standing)) {
    Fighter().PlayerJump();
  } else {
    AiManager->SendChangeModeMessage墨鱼();
    if (IsFish(Fighter())) {
      Fighter().PlayerInfo->UpdateModel();
      AiManager->AiFire->SetEnabled(false);
      FanQiang();
    }
  }
  Move(way);
}

void PlayerAiMove::FanQiang() {
  constexpr double Aims = 0.5, Paints = 0.2;
  if (Fighter().PlayerInfo->PRayCollision.collisionDirction == CollisionDirction::前己方) return;
  // Off while it waits, or each frame would start another shot. He may die within the 0.7 seconds,
  // so the last step asks before it switches the legs on.
  SetEnabled(false);
  After(Aims, [this] {
    if (PressWeapon(Fighter())) AiManager->DyeDownInk();
    After(Paints, [this] { SetEnabled(!Fighter().PlayerInfo->Hp->IsDie()); });
  });
}

// Fights

void PlayerAiFire::OnFrame() {
  PlayerAiMove& legs = *AiManager->AiMove;
  const Ref<PlayerControllerManager> target = AiManager->GetTarget(Reached);
  if (!target) {
    // Drawn only while nobody is near, so he keeps to one side throughout an encounter.
    IsLeft = Random::Range(0, 2) == 0;
    legs.SetEnabled(true);
    if (!PressWeapon(Fighter())) AiChangeMode([&legs] { legs.MoveEnd(); });
    return;
  }
  const PropertyUtil& energy = target->PlayerInfo->Energy;
  if (energy.Cur >= energy.Max && Fighter().activeSkill) Fighter().activeSkill->UserSkill();
  AiManager->LookAtTarget(*target);
  if (!PressWeapon(Fighter())) return AiChangeMode([&] { Rear(*target); });
  // Strafe drives the same stick, and the legs would push it towards the target.
  legs.SetEnabled(false);
  Strafe();
}

void PlayerAiFire::Strafe() { AiManager->AiMove->Move(Object().RightAxis() * (IsLeft ? -1.0f : 1.0f)); }

void PlayerAiFire::Rear(const PlayerControllerManager& target) { AiManager->AiMove->Move(-WayTo(Fighter(), target)); }

void PlayerAiFire::AiChangeMode(const std::function<void()>& backcall) {
  AiManager->SendChangeModeMessage墨鱼();
  if (!IsFish(Fighter())) return;
  backcall();
  // Refilling needs his own colour beneath him, so he paints the ground before that part takes
  // over.
  AiManager->DyeInk();
  SetEnabled(false);
  AiManager->AiMove->SetEnabled(false);
  AiManager->AiHuiMo->SetEnabled(true);
}

// Refills

void PlayerAiHuiMo::OnFrame() {
  PropertyUtil& ink = Fighter().PlayerInfo->Ink;
  if (!Fighter().PlayerInfo->IsSelfColor()) {
    // Off his own colour he does not wait: a tank of 90 is set to 30, and he goes back to the
    // fight.
    ink.Cur = ink.Max / 3;
    return Fire();
  }
  const float enough = AiManager->GetTarget(Reached) ? 0.5f : 1;
  if (ink.GetProportion() >= enough) Fire();
}

void PlayerAiHuiMo::Fire() {
  constexpr double Rises = 0.5;
  AiManager->SendChangeModeMessage人形();
  if (IsFish(Fighter())) return;
  SetEnabled(false);
  After(Rises, [this] {
    // Death may come during the half second, and the parts must then stay off.
    if (Fighter().PlayerInfo->Hp->IsDie()) return;
    AiManager->AiFire->SetEnabled(true);
    AiManager->AiMove->SetEnabled(true);
  });
}
