/*
 * Stands before the referee of the current fight and lets through only messages of fighters this
 * client runs.
 */
#include "net/messages/NetComponent.h"

#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/skills/SkillMessage.h"

void NetComponent::AddMessageInCacheList(const PlayerInfo& sender, std::shared_ptr<InFightMessage> message) {
  if (sender.RunsHere()) Fight::Now()->referee->Tell(sender, std::move(message));
}
