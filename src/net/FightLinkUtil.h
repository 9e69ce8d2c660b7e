// Requests to the fight server.
#pragma once

#include <string_view>

class Json;
class OnReply;

class FightLinkUtil {
 public:
  static bool IsLogined() { return false; }  // nothing logs in there yet
  static void StopConnecting();              // the next try may begin
  static void Send(std::string_view command, const Json& request, OnReply callBack);
};
