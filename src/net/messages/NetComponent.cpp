#include "net/messages/NetComponent.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/log.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/SkillMessage.h"

void NetComponent::AddMessageInCacheList(const PlayerInfo& sender, std::shared_ptr<InFightMessage>) {
  if (sender.RunsHere() && GameCache::RoomInfo->IsNeedConnectToFightServer())
    Pending("NetComponent::AddMessageInCacheList");
}
