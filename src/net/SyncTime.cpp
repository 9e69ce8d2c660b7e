/*
 * Sets the game's clock by the server's, asking over the fight link and allowing for half the way
 * there and back. Hear starts a round when a time it is told is too far off. Ask then calls itself
 * from the reply until the clock hardly moves, a reply fails or the questions are used up. `asks`
 * keeps it to one question at a time.
 */
#include "net/SyncTime.h"

#include <ctime>

#include "core/Debuger.h"
#include "core/SystemTime.h"
#include "core/TimeAction.h"
#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/RefreshUI.h"

// Like "20261225 114900.123", or the time of day alone
static std::string Written(int64_t unixMilliseconds, const char* form = "%Y%m%d %H%M%S") {
  const time_t seconds = unixMilliseconds / 1000;
  tm local{};
  localtime_r(&seconds, &local);
  char text[32];
  strftime(text, sizeof(text), form, &local);
  return Format("{}.{:D3}", text, unixMilliseconds % 1000);
}

SyncTime& SyncTime::Now() {
  static SyncTime clock;
  return clock;
}

void SyncTime::Hear(int64_t unixMilliseconds) {
  constexpr int64_t Wrong = 1000;
  // A time told by the way has its own delay in it, so 999 milliseconds of difference are let pass
  // and 1000 start a round.
  if (unixMilliseconds <= 0 || std::abs(unixMilliseconds - SystemTime::syncTimeMillis()) < Wrong) return;
  SystemTime::syncTimeLong(unixMilliseconds);
  syncTime();
}

void SyncTime::syncTime() {
  // If a question is under way, its round gets the full number again instead of a second round
  // beside it.
  syncCount = 0;
  if (!asks) Ask();
}

bool SyncTime::isSyncTime() const { return settled; }

void SyncTime::Ask() {
  constexpr int Most = 31;
  constexpr double LongestWay = 0.1;  // seconds, there and back
  constexpr int64_t Settled = 2;      // milliseconds
  // Counts 0 to 30 send; at 31 `asks` becomes false, and a later syncTime can begin anew.
  asks = syncCount++ < Most;
  if (!asks) return;
  const RefreshUI::Unasked unasked;
  FightLinkUtil::Send("SyncTime", Json::Of({}),
                      {*this, [this, sent = Time::Real()](const Reply& reply) {
                         asks = false;
                         const double way = Time::Real() - sent;
                         const int64_t told = reply["serverTime"].Long();
                         if (!reply || told <= 0) return;
                         // Half of a long way is a poor guess, so the reply is dropped, though it
                         // has used up one of the 31 questions.
                         if (way > LongestWay) return Ask();
                         const int64_t before = SystemTime::syncTimeMillis();
                         // The server is taken to have read its clock midway: told 5000 after a
                         // way of 0.08 seconds, the clock is set to 5040.
                         SystemTime::syncTimeLong(told + static_cast<int64_t>(way * 1000 / 2));
                         const int64_t after = SystemTime::syncTimeMillis(), change = std::abs(after - before);
                         const int64_t now = TimeAction::GetTimestamp(TimeAction::DeviceTime());
                         Debuger::Log(
                             "同步时间： {} -  {} skiptime: {} TotalMilliseconds: {}\n serverTime: {}\n syncTimeOld: "
                             "{}\n syncTimeNew: {}",
                             Written(now - static_cast<int64_t>(way * 1000), "%H%M%S"), Written(now, "%H%M%S"),
                             static_cast<int64_t>(way * 1e7), change, Written(told), Written(before), Written(after));
                         // Once true it stays so, even if a later round moves the clock further.
                         settled |= change < Settled;
                         if (change >= Settled) Ask();
                       }});
}
