#include "net/SyncTime.h"

#include "core/Debuger.h"
#include "core/SystemTime.h"
#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/RefreshUI.h"

SyncTime& SyncTime::Now() {
  static SyncTime clock;
  return clock;
}

void SyncTime::Hear(int64_t unixMilliseconds) {
  constexpr int64_t Wrong = 1000;
  if (unixMilliseconds <= 0 || std::abs(unixMilliseconds - SystemTime::syncTimeMillis()) < Wrong) return;
  SystemTime::syncTimeLong(unixMilliseconds);
  syncTime();
}

void SyncTime::syncTime() {
  syncCount = 0;
  if (!asks) Ask();
}

void SyncTime::Ask() {
  constexpr int Most = 31;
  constexpr double LongestWay = 0.1;  // seconds, there and back
  constexpr int64_t Settled = 2;      // milliseconds
  asks = syncCount++ < Most;
  if (!asks) return;
  const RefreshUI::Unasked unasked;
  FightLinkUtil::Send("SyncTime", Json::Of({}),
                      {*this, [this, sent = Time::Real()](const Reply& reply) {
                         asks = false;
                         const double way = Time::Real() - sent;
                         const int64_t told = reply["serverTime"].Long();
                         if (!reply || told <= 0) return;
                         if (way > LongestWay) return Ask();
                         const int64_t before = SystemTime::syncTimeMillis();
                         SystemTime::syncTimeLong(told + static_cast<int64_t>(way * 1000 / 2));
                         Debuger::Log("同步时间：{} ms, serverTime: {}", way * 1000, told);
                         settled |= std::abs(SystemTime::syncTimeMillis() - before) < Settled;
                         if (std::abs(SystemTime::syncTimeMillis() - before) >= Settled) Ask();
                       }});
}
