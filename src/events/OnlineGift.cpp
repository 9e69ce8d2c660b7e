#include "events/OnlineGift.h"

#include "core/LiveForEver.h"
#include "core/TimeAction.h"
#include "data/GameCache.h"
#include "net/FightLinkUtil.h"

static int64_t Now() { return TimeAction::GetTimestamp(TimeAction::DeviceTime()) / 1000; }

int64_t OnlineGift::SecondsLeft() { return std::max<int64_t>(0, GameCache::ActiveOnlineTimeLocal - Now()); }

void OnlineGift::Send(int request, OnReply then) {
  FightLinkUtil::Send("GetNewYearReward", Json::Of({{"tp", request}}),
                      {*LiveForEver::Instance, [then = std::move(then)](const Reply& reply) {
                         if (reply) GameCache::ActiveOnlineTimeLocal = Now() + reply.json["left"].Int();
                         if (then) then(reply);
                       }});
}
