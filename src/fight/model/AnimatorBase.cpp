/*
 * Fires a named trigger on the current animator, except when there is none or when an ink-fish is
 * told to land.
 */
#include "fight/model/AnimatorBase.h"

#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

void AnimatorBase::SetTrigger(AnimName name) {
  static const AnimName landing = "JumpDown";
  const bool fish = pcm && pcm->PlayerInfo && pcm->PlayerInfo->PlayerMode && pcm->PlayerInfo->Form() == SelfMode::墨鱼;
  if (animator && !(fish && name == landing)) animator->Trigger(name);
}
