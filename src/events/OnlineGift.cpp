/*
 * Keeps the box's opening as a moment on the device's clock, worked out from the seconds the
 * server says are left, so SecondsLeft needs no request.
 */
#include "events/OnlineGift.h"

#include "core/LiveForEver.h"
#include "core/TimeAction.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "net/FightLinkUtil.h"

// The device's clock: 100 ns each, since the year 1.
static int64_t Ticks() {
  constexpr int64_t UnixEpoch = 621355968000000000, Millisecond = 10000;
  return UnixEpoch + TimeAction::DeviceTime().time_since_epoch().count() * Millisecond;
}

static int64_t Now() { return Ticks() / 10'000'000; }

int64_t OnlineGift::SecondsLeft() { return std::max<int64_t>(0, GameCache::ActiveOnlineTimeLocal - Now()); }

void OnlineGift::KeepTime() { PrefsService::SetOnlineTime(std::to_string(Ticks())); }

void OnlineGift::Send(int request, OnReply then) {
  FightLinkUtil::Send("GetNewYearReward", Json::Of({{"tp", request}}),
                      {*LiveForEver::Instance, [then = std::move(then)](const Reply& reply) {
                         // Stored before `then` runs, so the caller already reads the new
                         // SecondsLeft. A failed reply leaves the old time.
                         if (reply) GameCache::ActiveOnlineTimeLocal = Now() + reply.json["left"].Int();
                         if (then) then(reply);
                       }});
}
