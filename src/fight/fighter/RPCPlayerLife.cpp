// How a fighter dies, and where and how it comes back.
#include "core/AudioManager.h"
#include "core/ChangeColor.h"
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/FightController.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/ContinuityKillInfoUI.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/KillInfo.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/QXFightRange.h"
#include "lobby/LuanDouFuhuodian.h"
#include "modes/ReviveActiva.h"
#include "modes/RobotBehaviorManager.h"

namespace {
constexpr float PadBusy = -20, PadCalm = -1.59f;  // how fast the lights of a relive pad run
constexpr float UnderTheFloor = -3;

int& Reliving(const PlayerInfo& info) {
  return info.Group == 1 ? RPCPlayerManager::ReliveCountGroup1 : RPCPlayerManager::ReliveCountGroup0;
}
}  // namespace

void RPCPlayerManager::PlayerDie(int AttackID) {
  PlayerInfo& info = *pcm->PlayerInfo;
  LeftEnd();
  Object().SetParent(nullptr);
  if (info.IsOwnerRobot() && !GameCache::RoomInfo->isWatchBattleStyle && pcm->robotBehaviorManager)
    pcm->robotBehaviorManager->ResetOfDie();
  info.IsFlying = info.IsSliding = false;
  pcm->SetMsgState(MsgLocation::攻击状态, 0);
  pcm->EndActiveSkillTime();
  if (GameCache::RoomInfo->IsDaLuanDouMode()) Run(Protected(info.property.getReliveTime() + 5.5f));

  const Ref<DoPathManager> director = DoPathManager::Instance;
  if (info.IsMain()) {
    if (director) {
      if (AttackID != 0) director->SetAttackID(AttackID);
      director->SetActivityButton(*pcm, false);
    }
    if (const auto camera = CameraFlowFighting::Instance) {
      camera->SetEnabled(true);
      camera->NormalShake(0.25f, 0.2f);
      After(0.3, [camera, director] {
        if (camera) camera->SetEnabled(false);
        if (director) director->CameraFollowByAttack();
      });
    }
  } else if (AttackID == Role::OwnId()) {
    constexpr int Beaten = 60102;
    KillInfo::Show(info.ORoomUserInfo ? info.ORoomUserInfo->name : "", Object());
    AudioManager::PlayAudio(Beaten);
    if (CameraFlowFighting::Instance) CameraFlowFighting::Instance->Punch();
  }

  const RoomInfo::Seat killer = GameCache::RoomInfo->GetRoomUser(AttackID, true);
  if (killer && info.ORoomUserInfo) ContinuityKillInfoUI::Show(*killer, *info.ORoomUserInfo);
  const Ref<PlayerControllerManager> winner = killer ? GameCache::GetPlayerPCM(AttackID) : nullptr;
  if (winner) LibsDyeInk::DyeInk(*winner->PlayerInfo, "Brush_1", Position() + Up * 2.0f, 1.6f);
  ShowEffect("dead_eff", (winner ? winner->PlayerInfo : pcm->PlayerInfo)->SelfTrueColor(), Position());
  // Whom he beat himself, a player hears however far away that was.
  if (info.ORoomUserInfo)
    AudioManager::PlayAudio(info.ORoomUserInfo->sex == 1 ? AudioName::人_男_死亡 : AudioName::人_女_死亡,
                            AttackID == Role::OwnId() ? nullptr : pcm->AudioSource);
  info.SetDisCharacterMotor(true);
}

// Told again and again while it touches the water, and once more when it is home again.
void RPCPlayerManager::FaillingToWater() {
  constexpr int Water = -1;
  constexpr double Apart = 0.25;
  if (!ScenesManager::IsRunning() || pcm->PlayerInfo->Hp->IsReliving) return;
  const double now = Time::Now();
  if (!pcm->PlayerInfo->Hp->IsDie() && now - std::exchange(lastFailling, now) <= Apart) return;
  Endanger(SkillState::落水, Water);
}

void RPCPlayerManager::HitByTrain() {
  constexpr int Train = -2;
  constexpr double Apart = 0.25;
  const double now = Time::Now();
  if (pcm->PlayerInfo->Hp->IsReliving || now - std::exchange(lastFailling, now) <= Apart) return;
  Endanger(SkillState::撞火车, Train);
}

void RPCPlayerManager::HitByBomb() {
  constexpr int Bombardment = -3;
  Endanger(SkillState::轰炸伤害, Bombardment);
}

void RPCPlayerManager::Endanger(SkillState cause, int hazard) {
  const bool dead = pcm->PlayerInfo->Hp->IsDie();
  pcm->SetMsgState(MsgLocation::攻击状态, static_cast<int>(dead ? SkillState::None : cause));
  pcm->SetSkillIndex();
  if (dead) return;
  pcm->PlayerInfo->SetCannotDoAnything();
  After(3, [this] { pcm->PlayerInfo->SetCanDoAnything(); });  // when nobody lets it die
  pcm->SendDieToSelf(hazard, hazard);
}

Routine RPCPlayerManager::Protected(float seconds) {
  pcm->PlayerInfo->SetBaseInOrOut(true);
  co_await Seconds(seconds);
  pcm->PlayerInfo->SetBaseInOrOut(false);
}

void RPCPlayerManager::DTSwudi() {
  Debuger::Log("大逃杀复活无敌3秒");
  Run(Protected(3));
}

// It comes back as an ink-fish below the floor; the view of its return raises it.
void RPCPlayerManager::Relive() {
  PlayerInfo& info = *pcm->PlayerInfo;
  if (FightBaseUI::BInstance && FightBaseUI::BInstance->IsGameTimeOver()) return;
  info.IsCanJump = true;
  info.SetDisCharacterMotor(false);
  info.SetCanDoAnything();
  const bool royale = GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀;
  Ref<SceneObject> place = royale ? pcm->DtsReliveTransform : ChooseRelivePoint();
  if (!place) {
    Debuger::LogError("找不到复活中心点");
    place = Object();  // better here than never
  }
  const bool onTheSpot = place == Object() || (!royale && pcm->playerBuffController->TakeReliveNow());
  if (!onTheSpot) pcm->mCharactrerController->Teleport(place->Position());
  Enter(BodyForm::Dives);
  Object().SetRotation(place->Rotation());
  for (const Ref<SceneObject>& model : {pcm->appendObjectController->cuttlefishObject, FishToPersonObj})
    model->SetLocalPosition({0, UnderTheFloor, 0});

  if (const auto pad = royale ? nullptr : place->Get<LuanDouFuhuodian>()) {
    pad->ChangeTaiziColor(info.ORoomUserInfo->Loc());
    pad->TaiziFuhuoStart();
  } else if (!royale) {
    ++Reliving(info);
    SetPadSpeed(PadBusy);
  }
  if (!DoPathManager::Instance) return;
  if (info.IsMain())
    DoPathManager::Instance->ReLiveView(*pcm, place, onTheSpot);
  else
    DoPathManager::Instance->ReliveViewOfOther(*pcm);
}

void RPCPlayerManager::EndRelive() {
  if (GameCache::RoomInfo->IsDaLuanDouMode()) {
    if (const auto pad = LuanDouFuhuodian::GetFuhuodian(FuhodianLoc)) pad->TaiziFuhuoEnd();
  } else if (int& others = Reliving(*pcm->PlayerInfo); others > 0 && --others == 0) {
    SetPadSpeed(PadCalm);
  }
}

Ref<SceneObject> RPCPlayerManager::ChooseRelivePoint() {
  const int seat = pcm->PlayerInfo->ORoomUserInfo->Loc();
  if (GameCache::RoomInfo->IsDaLuanDouMode()) {
    const Ref<LuanDouFuhuodian> pad = LuanDouFuhuodian::GetFuhuodian(FuhodianLoc);
    return pad ? pad->Object() : Ref<SceneObject>();
  }
  const FightRules::Return returns = GameCache::RoomInfo->Rules().returns;
  if (!pcm->PlayerInfo->IsMain() || returns == FightRules::Return::OwnPad) return FightController::getPTFuhuodian(seat);
  return returns == FightRules::Return::Checkpoint ? ReviveActiva::Point
                                                   : FightController::getPTFuhuodianCenter(seat % 2);
}

Vec3 RPCPlayerManager::Getfuhuodian() const {
  const RoomUserInfo& seat = *pcm->PlayerInfo->ORoomUserInfo;
  if (GameCache::RoomInfo->IsDaLuanDouMode()) return LuanDouFuhuodian::GetRobotFuhuodian();
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀) return seat.SceneFlyPoint;
  const Ref<SceneObject> pad = FightController::getPTFuhuodian(seat.Loc());
  return pad ? pad->Position() : Position();
}

void RPCPlayerManager::SetPadSpeed(float speed) {
  for (const Ref<ChangeColor>& pad : ChangeColor::All())
    if (pad->Group % 2 == pcm->PlayerInfo->Group)
      for (const Ref<MeshVisual>& part : pad->Object().AllBelow<MeshVisual>()) part->OwnMaterial().Set("_speed", speed);
}
