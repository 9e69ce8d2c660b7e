// What moves a fighter, and the state that it tells the others.
#include "core/Debuger.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/Fight.h"
#include "fight/link/LeftJoyOperating.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/SkillMessage.h"

// The left stick

void PlayerControllerManager::On_JoystickLeftMoveStart(Vec2, bool) {
  // MoveStart only notes the state. The operation is announced even when he cannot move.
  if (PlayerInfo->IsCanMove()) MoveStart(JoystickState::开始);
  GameDelegateMgr::CallDoOperation(1);
}

void PlayerControllerManager::On_JoystickLeftMove(Vec2 vector) {
  if (playerBuffController && playerBuffController->isStopMove()) return Debuger::Log("由于冰冻，所以不能移动");
  if (playerBuffController && playerBuffController->isDizzy()) return Debuger::Log("由于眩晕，所以不能移动");
  if (!PlayerInfo->IsCanMove()) return;
  if (playerBuffController && playerBuffController->isConfusion) {
    Debuger::Log("由于混乱，所以移动重置");
    // Confusion turns the stick round: (1, 0) becomes (-1, 0). It happens before MoveIng, so that
    // MoveAngle and the movement agree.
    vector = -vector;
  }
  MoveIng(JoystickState::移动, vector);
}

void PlayerControllerManager::On_JoystickLeftMoveEnd() { MoveEnd(JoystickState::结束); }

void PlayerControllerManager::MoveStart(JoystickState state, Vec2) { j1State = state; }

void PlayerControllerManager::MoveIng(JoystickState state, Vec2 vector) {
  j1State = state;
  MoveAngle = Truncate(VectorAngle({0, 1}, vector));
  rpcPlayerManager->LeftStart(vector);
}

void PlayerControllerManager::MoveEnd(JoystickState state, Vec2) {
  // A second end does nothing, so LeftEnd runs once for a movement.
  if (j1State == JoystickState::结束) return;
  // VectorAngle gives 0 to 360, so -90 cannot be taken for a direction of the stick.
  MoveAngle = -90;
  j1State = state;
  rpcPlayerManager->LeftEnd();
}

float PlayerControllerManager::VectorAngle(Vec2 from, Vec2 to) {
  const float angle = Angle(Vec3(from, 0), Vec3(to, 0));
  // The angle alone does not tell the side; the sign of the cross product does. Measured from (0,
  // 1) the result runs clockwise: (1, 0) gives 90, and (-1, 0) gives 360 - 90 = 270.
  return from.x * to.y - from.y * to.x > 0 ? 360 - angle : angle;
}

// Jumps

void PlayerControllerManager::PlayerJump() {
  ::PlayerInfo& info = *PlayerInfo;
  if (info.IsCloudNotDoAct() || info.Hp->IsDie() || AnimatorController->IsJumping() || !info.IsCanJump) return;
  // Only the main player is held to the ground and to his freedom to move; for the others the
  // checks above suffice.
  if (info.IsMain() && (!info.IsCanMove() || !isGrounded())) return;
  // From here on another press is refused until IsCanJump is set again.
  info.IsCanJump = false;
  info.SetDisCharacterMotor(true);
  AnimatorController->SetJump(true);
  rpcPlayerManager->PlayerJump();
}

void PlayerControllerManager::OtherPlayerJump() {
  // Only the animation starts; rpcPlayerManager is not asked to move him.
  if (!AnimatorController->IsJumping()) AnimatorController->SetJump(true);
}

// The state word

void PlayerControllerManager::SetMsgState(MsgLocation field, int state) {
  // For a fighter who runs elsewhere this does nothing, so callers need not ask first.
  if (!PlayerInfo->RunsHere()) return;
  const int bit = static_cast<int>(field);
  switch (field) {
    case MsgLocation::敌方己方:
      // Ink and form are kept in flags of their own, outside pState. When neither ink flag is set,
      // GetMsgState answers 己方.
      isNoInk = state == static_cast<int>(MsgInkLocation::空地);
      isEnemyInk = state == static_cast<int>(MsgInkLocation::敌方);
      return;
    case MsgLocation::人形墨鱼:
      isFish = state == 1;
      return;
    default:
      // Each other field takes four bits, and the mask empties them before the new state goes in.
      // With bit 4 and state 3, 0x52 becomes 0x32. A state must stay within 0 to 15, or it spills
      // into the neighbouring field.
      pState = (pState & ~(15 << bit)) | state << bit;
  }
}

int PlayerControllerManager::GetMsgState(MsgLocation field) const {
  switch (field) {
    case MsgLocation::敌方己方:
      return static_cast<int>(isNoInk      ? MsgInkLocation::空地
                              : isEnemyInk ? MsgInkLocation::敌方
                                           : MsgInkLocation::己方);
    case MsgLocation::人形墨鱼:
      return isFish;
    default:
      // The shift comes before the mask: 0x32 with bit 4 gives 3.
      return pState >> static_cast<int>(field) & 15;
  }
}

void PlayerControllerManager::AddChangeModeMsgToCache() {
  // While a mech is called he cannot change his form.
  if (PlayerInfo->PlayerMode->isCalledJijia()) return;
  // The new form is settled before the change starts, so both calls below speak of the same one,
  // whatever Form() says by then.
  const SelfMode other = PlayerInfo->Form() == SelfMode::人形 ? SelfMode::墨鱼 : SelfMode::人形;
  rpcPlayerManager->ChangeModeStart(other);
  SetMsgState(MsgLocation::人形墨鱼, static_cast<int>(other));
}

void PlayerControllerManager::SendFlyMessage(Vec3 target) {
  PlayerInfo->IsFlying = true;
  SetMsgState(MsgLocation::攻击状态, static_cast<int>(SkillState::大跳跃));
  SetSkillIndex();
  TempData.FlyPoint = target;
}

// Messages about single actions

void PlayerControllerManager::SendCanBeSeeToOther() { PlayerInfo->Tell(std::make_shared<SeenMessage>()); }

void PlayerControllerManager::AddSkillMsgToCache(std::shared_ptr<SkillMessage> message) {
  PlayerInfo->Tell(std::move(message));
}

void PlayerControllerManager::AddBuffModeMsg(const Buff& buff, BuffStatue state, int buffIndexList, int seat) {
  const auto type = static_cast<BuffType>(buff.BuffType);
  // These two kinds are never sent from here.
  if (type == BuffType::据守 || type == BuffType::急救) return;
  Debuger::Log("发送 {} Buff ： {}    buffIndexList   {}", state == BuffStatue::结束 ? "停止" : "触发", EnumName(type),
               buffIndexList);
  PlayerInfo->Tell(BuffMessage::Make(buff, state, buffIndexList, seat));
}

void PlayerControllerManager::AddBuffBreakOfUpdateMsgToCache(int seat, int buffType, int buffIndexInList, int newValue,
                                                             int buffId) {
  PlayerInfo->Tell(BuffBreakMessage::Make(seat, buffType, buffIndexInList, newValue, buffId));
}
