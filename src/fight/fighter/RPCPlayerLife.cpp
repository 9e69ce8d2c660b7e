// What kills a fighter on the map, and where he comes back.
#include "core/ChangeColor.h"
#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/FightController.h"
#include "fight/flow/LuanDouFuhuodian.h"
#include "fight/flow/ReviveActiva.h"
#include "fight/flow/ScenesManager.h"
#include "fight/model/AppendObjectController.h"

// The stick is let go first, so that no direction is left over for the next life. The motor stays
// off until Relive switches it on. The argument is unused.
void RPCPlayerManager::PlayerDie(int) {
  PlayerInfo& info = *pcm->PlayerInfo;
  LeftEnd();
  Object().SetParent(nullptr);
  info.IsFlying = info.IsSliding = false;
  pcm->SetMsgState(MsgLocation::攻击状态, 0);
  info.SetDisCharacterMotor(true);
}

// Told again and again while it touches the water, and once more when it is home again.
void RPCPlayerManager::FaillingToWater() {
  // The order matters: IsNewDanger notes the time when it says yes, so it must not be asked while
  // no game runs.
  if (ScenesManager::IsGameRun() && IsNewDanger()) Endanger(SkillState::落水, SpeSkillId::落水);
}

void RPCPlayerManager::HitByTrain() {
  if (!pcm->PlayerInfo->Hp->IsDie()) Debuger::LogError("HitByTrain ");
  if (IsNewDanger()) Endanger(SkillState::撞火车, SpeSkillId::撞火车);
}

// One clock serves water and train. Of touches at 10.0, 10.1 and 10.3 seconds the first and third
// count: the one refused does not move the clock, and 0.3 is more than 0.25. The dead pass without
// a wait, for Endanger then merely clears their state.
bool RPCPlayerManager::IsNewDanger() {
  constexpr double Apart = 0.25;
  if (pcm->PlayerInfo->Hp->IsReliving()) return false;
  if (pcm->PlayerInfo->Hp->IsDie()) return true;
  if (Time::Now() - lastFailling <= Apart) return false;
  lastFailling = Time::Now();
  return true;
}

void RPCPlayerManager::HitByBomb() {
  if (!pcm->PlayerInfo->Hp->IsDie()) Debuger::LogError("HitByBomb ");
  // Without the question for a new danger, so bombs that fall close together each count.
  Endanger(SkillState::轰炸伤害, SpeSkillId::轰炸);
}

void RPCPlayerManager::Endanger(SkillState cause, SpeSkillId hazard) {
  const bool dead = pcm->PlayerInfo->Hp->IsDie();
  // For the dead the cause is taken back to None, and nothing more is sent.
  pcm->SetMsgState(MsgLocation::攻击状态, static_cast<int>(dead ? SkillState::None : cause));
  pcm->SetSkillIndex();
  if (dead) return;
  pcm->PlayerInfo->SetCannotDoAnything();
  After(3, [this] { pcm->PlayerInfo->SetCanDoAnything(); });  // when nobody lets it die
  pcm->SendDieToSelf(static_cast<int>(hazard), static_cast<int>(hazard));
}

void RPCPlayerManager::DTSwudi() {
  Debuger::Log("大逃杀复活无敌3秒");
  pcm->life->Protect(3);
}

// Undoes what PlayerDie and Endanger locked, then places him. In 大逃杀 he goes to DtsReliveTransform
// and may not stay where he fell; elsewhere a buff may allow it.
void RPCPlayerManager::Relive() {
  PlayerInfo& info = *pcm->PlayerInfo;
  info.IsCanJump = true;
  info.SetDisCharacterMotor(false);
  info.SetCanDoAnything();
  const bool royale = GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀;
  PosToFuhuodian(royale ? pcm->DtsReliveTransform : GetFuhuodian(), !royale);
}

// Below his pad, as an ink-fish.
void RPCPlayerManager::PosToFuhuodian(Ref<SceneObject> place, bool mayStay) {
  constexpr float UnderTheFloor = -3;
  if (!place) {
    Debuger::LogError("找不到复活中心点");
    place = Object();  // better here than never
  }
  // The buff is asked last, and just when staying is allowed and there is another place to go to.
  const bool onTheSpot = place == Object() || (mayStay && pcm->playerBuffController->TakeReliveNow());
  if (!onTheSpot) pcm->mCharactrerController->Teleport(place->Position());
  // Entered directly and not through ChangeToCuttle, which would do nothing for one who died as an
  // ink-fish.
  Enter(CurrentState::开始变鱼);
  Object().SetRotation(place->Rotation());
  // Both the fish and the drop must go down, as the change shows one and then the other.
  for (const Ref<SceneObject>& model : {pcm->appendObjectController->cuttlefishObject, FishToPersonObj})
    model->SetLocalPosition({0, UnderTheFloor, 0});
}

Ref<LuanDouFuhuodian> RPCPlayerManager::LDFuhuodian() const { return LuanDouFuhuodian::GetFuhuodian(FuhodianLoc); }

// May come back empty, when there is no pad or no checkpoint; PosToFuhuodian then keeps him where
// he is.
Ref<SceneObject> RPCPlayerManager::GetFuhuodian() {
  const int seat = pcm->PlayerInfo->ORoomUserInfo->Loc();
  if (GameCache::RoomInfo->IsDaLuanDouMode()) {
    const Ref<LuanDouFuhuodian> pad = LDFuhuodian();
    return pad ? pad->Point : Ref<SceneObject>();
  }
  const FightRules::Return returns = GameCache::RoomInfo->Rules().returns;
  // Fighters other than the main one get the pad of their seat, whatever the rules say about
  // returns.
  if (!pcm->PlayerInfo->IsMain() || returns == FightRules::Return::OwnPad) return FightController::getPTFuhuodian(seat);
  return returns == FightRules::Return::Checkpoint ? ReviveActiva::Point
                                                   : FightController::getPTFuhuodianCenter(seat % 2);
}

// The lights of all pads of his side.
void RPCPlayerManager::SetTaiziSpeed(float speed) {
  // Pads carry group numbers beyond the two sides, and the remainder gives the side: for side 1,
  // pads of groups 1 and 3 both match.
  for (const Ref<ChangeColor>& pad : ChangeColor::All())
    if (pad->Group % 2 == pcm->PlayerInfo->Group)
      for (const Ref<MeshVisual>& part : pad->Object().AllBelow<MeshVisual>()) part->OwnMaterial().Set("_speed", speed);
}

// Gives a position and moves nobody. Without a pad it answers the origin in 大乱斗 mode and the
// present position in the ordinary modes.
Vec3 RPCPlayerManager::Getfuhuodian() const {
  const RoomUserInfo& seat = *pcm->PlayerInfo->ORoomUserInfo;
  if (GameCache::RoomInfo->IsDaLuanDouMode()) {
    const Ref<LuanDouFuhuodian> any = LuanDouFuhuodian::GetRobotFuhuodian();
    return any ? any->Point->Position() : Vec3(0);
  }
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀) return seat.SceneFlyPoint;
  const Ref<SceneObject> pad = FightController::getPTFuhuodian(seat.Loc());
  return pad ? pad->Position() : Position();
}
