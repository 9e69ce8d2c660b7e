// Measures the way to the login server; the last two results count.
#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/net/sockets.h"
#include "engine/scene/component.h"

class ShowPing : public Component {
 public:
  static inline Ref<ShowPing> Instance;
  static void Show();        // starts anew with the present address
  static int AveragePing();  // milliseconds; 0 before there is any

  void OnFrame() override;

 private:
  void SetNextSendTime();
  void DestroyPing();
  std::string PingIP;
  int port = 80;
  std::optional<Ping> ping;
  std::array<int, 2> pingTimes{};
  size_t pingidx = 0;
  double SendPingTime = 0;  // when the next one goes out
};
