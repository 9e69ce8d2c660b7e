#include "events/OnlineGift.h"

#include "core/LiveForEver.h"
#include "core/TimeAction.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "net/FightLinkUtil.h"

static int64_t Now() { return TimeAction::GetTimestamp(TimeAction::DeviceTime()) / 1000; }

int64_t OnlineGift::SecondsLeft() { return std::max<int64_t>(0, GameCache::ActiveOnlineTimeLocal - Now()); }

// The device's clock: 100 ns each, since the year 1.
void OnlineGift::KeepTime() {
  constexpr int64_t UnixEpoch = 621355968000000000, Millisecond = 10000;
  PrefsService::SetOnlineTime(
      std::to_string(UnixEpoch + TimeAction::DeviceTime().time_since_epoch().count() * Millisecond));
}

void OnlineGift::Send(int request, OnReply then) {
  FightLinkUtil::Send("GetNewYearReward", Json::Of({{"tp", request}}),
                      {*LiveForEver::Instance, [then = std::move(then)](const Reply& reply) {
                         if (reply) GameCache::ActiveOnlineTimeLocal = Now() + reply.json["left"].Int();
                         if (then) then(reply);
                       }});
}
