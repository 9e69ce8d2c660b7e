/*
 * Takes a stroke from its ink to its shot: the cost is checked before anything else, and the
 * message is completed before it is queued and fired.
 */
#include "fight/skills/FlingSkill.h"

#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"

void FlingSkill::UserSkillStart(Vec3) { UserSkillStart(); }

bool FlingSkill::Fling(const std::shared_ptr<SkillMessage>& message) {
  if (!IsEnoughCostInk()) return false;
  Data.SetProperty(*pcm);
  if (pcm->PlayerInfo->RunsHere()) message->EndPos = pcm->GetNormalAttackPoint(Data);
  // EndPos is only worked out where the fighter runs. Elsewhere the one that came in the message
  // is used.
  AddTempToSend(message, SkillState::释放);
  pcm->playerCharatorController->FireWithInstructions(message, Data, *this);
  return true;
}

bool FlingSkill::Throws() const { return pcm->AnimatorController->IsInterruptGatlingGun(); }

void FlingSkill::Straighten() { pcm->appendObjectController->SetPersonObjectLocalEulerAnglesZero(); }
