// What a server answers, and who is told.
#pragma once

#include <functional>

#include "engine/base/fields.h"
#include "engine/base/json.h"
#include "engine/base/ref.h"

enum class Outcome : uint8_t {
  Done,     // the server did it
  Refused,  // the server said no
  NotSent,  // no link, a wrong request, or such a one still waits for its answer
  Lost,     // the link ended first, or there was no answer in time
};

struct Reply {
  Outcome outcome = Outcome::NotSent;
  Json json;  // empty unless the server answered
  explicit operator bool() const { return outcome == Outcome::Done; }
  const Json& operator[](std::string_view key) const { return json[key]; }
  FIELDS(outcome, json)
};

// What is called with the reply, exactly once, unless its owner is gone by then. A lambda that captures nothing needs
// no owner.
class OnReply {
 public:
  using OnFinishedDelegate = std::function<void(const Reply&)>;
  OnReply() = default;
  OnReply(std::nullptr_t) {}
  OnReply(const Tracked& owner, OnFinishedDelegate call) : owner(owner), call(std::move(call)) {}
  template <class F>
    requires(std::is_empty_v<F> && std::is_invocable_v<F, const Reply&>)
  OnReply(F call) : call(call) {}

  explicit operator bool() const { return call != nullptr; }
  void operator()(const Reply& reply) const;
  bool IsOfOwner(const OnReply& other) const { return owner == other.owner; }
  FIELDS(call)

 private:
  LifeMark owner;
  OnFinishedDelegate call;
};
