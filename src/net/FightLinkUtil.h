// Requests by name: of the lobby, which servers answer that say so at the login, while others never see them and the
// reply is "not sent"; and of a fight.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"

class GameObject;
class Json;
class OnReply;

class FightLinkUtil {
 public:
  static inline std::atomic<bool> IsLogined = false;  // on a fight server
  static void Send(std::string_view cmd, const Json& params, OnReply callBack);
  static inline Event<const std::vector<Json>&> Received;                  // items that came with an answer
  static void SendFightMessage(std::string_view cmd, const Json& params);  // nobody answers

  // To the fight server. Without a link to it nothing is sent, and who asks hears so at once: the data is null, as when
  // he is refused.
  using Answer = std::function<void(const std::shared_ptr<GameObject>& data)>;
  static void Send2(const std::string& cmd, const std::string& source, std::shared_ptr<GameObject> param,
                    Answer callBack);
  static void SendFightMessage2(const std::string& cmd, std::shared_ptr<GameObject> param, bool isUdp = false);
};
