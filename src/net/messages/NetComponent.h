// Takes what happens in a fight to the other clients.
#pragma once

#include <memory>

class PlayerInfo;
struct InFightMessage;

class NetComponent {
 public:
  // Goes out with the next packet. Dropped when this client doesn't run that fighter, and in fights without a server.
  static void AddMessageInCacheList(const PlayerInfo& sender, std::shared_ptr<InFightMessage> message);
};
