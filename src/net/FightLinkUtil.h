// Requests by name, which servers answer that say so at the login. Others never see them: the reply is "not sent".
#pragma once

#include <atomic>
#include <string_view>

class Json;
class OnReply;

class FightLinkUtil {
 public:
  static inline std::atomic<bool> IsLogined = false;  // on a fight server
  static void Send(std::string_view cmd, const Json& params, OnReply callBack);
};
