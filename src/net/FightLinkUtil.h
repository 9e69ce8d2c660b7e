// Requests by name, which servers answer that say so at the login. Others never see them: the reply is "not sent".
#pragma once

#include <string_view>

class Json;
class OnReply;

class FightLinkUtil {
 public:
  static bool IsLogined() { return false; }  // nothing logs in there yet
  static void Send(std::string_view command, const Json& request, OnReply callBack);
};
