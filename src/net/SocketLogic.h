// The link to the logic server: requests with exactly one answer each, and pushes.
#pragma once

#include <functional>
#include <string>

#include "engine/base/json.h"
#include "engine/base/ref.h"

enum class Outcome : uint8_t {
  Done,     // the server did it
  Refused,  // the server said no
  NotSent,  // no link, or the same request still waits for its answer
  Lost,     // the link ended first
};

struct Reply {
  Outcome outcome = Outcome::NotSent;
  Json json;
  bool Succeeded() const { return outcome == Outcome::Done; }
};
using OnReply = std::function<void(const Reply&)>;

class SocketLogic {
 public:
  static bool Connected();
  // A request of this command; `body` holds "tp" where the command has sub-operations. Without a callback no answer is
  // expected. The callback runs exactly once, unless its owner is gone.
  static void Send(int command, Json body, OnReply callback = {});

  // Pushes go to the handlers of their command, in the order of registration. A static object in the handler's .cpp.
  struct OnPush {
    OnPush(int command, void (*handler)(const Json& push));
  };
};
