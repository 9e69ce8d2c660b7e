#include "fight/buffs/PlayerBuffController.h"

#include "engine/base/log.h"

void PlayerBuffController::OnInit(PlayerControllerManager&, bool) {}
void PlayerBuffController::AddBuff(int, int) { Pending("PlayerBuffController::AddBuff"); }
void PlayerBuffController::Clear(bool) {}
void PlayerBuffController::UseCount(int) {}
bool PlayerBuffController::ProcessingBuffOfDefense(PlayerControllerManager&, float) { return false; }
bool PlayerBuffController::TakeReliveNow() { return false; }
