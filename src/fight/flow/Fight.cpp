#include "fight/flow/Fight.h"

#include <memory>

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/ui/pointer.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "startup/LiveForEver.h"

static std::unique_ptr<Fight> running;

Fight::Fight(const RoomInfo& room) : isAlone(room.IsAllRobot()), hasServer(!room.IsNotConnectToFightServer()) {}

Ref<Fight> Fight::Now() { return running.get(); }

void Fight::Begin() {
  End();
  running.reset(new Fight(*GameCache::RoomInfo));
  Pointers::SetManyFingers(true);
  LiveForEver::Instance->serverMSGClock = 0;
  ScenesManager::ReSetRoomInfo();
  ScenesManager::AddPlayerList();
}

void Fight::End() {
  if (!running) return;
  running.reset();
  GameCache::ClearFightCacheData(true);
  GameCache::LeaveFightClear();
  RPCPlayerManager::ReliveCountGroup0 = RPCPlayerManager::ReliveCountGroup1 = 0;
  Pointers::SetManyFingers(false);
  Time::SetScale(1);  // it may end in slow motion
}
