/*
 * Times a connection to the login server every so often, one at a time, and shows the result in
 * the FPS display. Show makes the component and gives it an address; until then OnFrame has
 * nothing to do. OnFrame starts a measurement when its time has come, collects it in a later frame
 * and sets the time of the next.
 */
#include "net/ShowPing.h"

#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "dev/ShowFPS.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "net/LoginData.h"

namespace {
const RegisterComponent<ShowPing> registered;
constexpr double Pause = 15, PauseInFight = 60;  // seconds
constexpr int NoNetwork = 460;                   // shown without one
}  // namespace

void ShowPing::Show() {
  if (Instance) Instance->Object().Remove(*Instance);
  Instance = LiveForEver::Instance->Object().Add<ShowPing>();
  Instance->PingIP = LiveForEver::GLoginData->DomainName;
  // A connection measures the way; the login server is known to take one.
  const std::string& address = LiveForEver::GLoginData->LoginURL;
  // Takes the port from the last colon: "host:7001/x" gives 7001. The colon in "http:" is at index
  // 4 and in "https:" at 5, so these don't count, and 80 stays.
  if (const size_t colon = address.rfind(':'); colon != address.npos && colon > 5) {
    const std::string_view rest = std::string_view(address).substr(colon + 1);
    if (const int number = ToInt(rest.substr(0, rest.find('/')))) Instance->port = number;
  }
}

int ShowPing::AveragePing() { return Instance ? (Instance->pingTimes[0] + Instance->pingTimes[1]) / 2 : 0; }

void ShowPing::SetNextSendTime() {
  SendPingTime = Time::Real() + (MapAction::gGammeScenesStat == GammeScenesStat::战斗 ? PauseInFight : Pause);
}

void ShowPing::DestroyPing() { ping.reset(); }

void ShowPing::OnFrame() {
  if (PingIP.empty()) return;
  if (Device::Reachability() == Network::None) {
    ShowFPS::PingTime = NoNetwork;
    return DestroyPing();
  }
  if (ping && ping->Done()) {
    const int time = ping->Milliseconds();
    DestroyPing();
    SetNextSendTime();
    // A negative result is not recorded, but the pause before the next try has already been set.
    if (time < 0) return;
    ShowFPS::PingTime = time;
    pingTimes[pingidx] = time;
    pingidx = (pingidx + 1) % pingTimes.size();
  }
  if (!ping && Time::Real() >= SendPingTime) ping = Ping::Start(PingIP, port);
}
