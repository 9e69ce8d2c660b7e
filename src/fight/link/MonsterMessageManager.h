// Messages that are a list of numbers, "i": first what it is. Beside it stands whose client tells it, "u", and the
// monster that it is about, "mz".
#pragma once

#include <memory>

#include "engine/net/game_object.h"

struct BaseMessage;

class MonsterMessageManager {
 public:
  // `seat`: of who tells it. Null: it isn't told that way.
  static GameObject::Ptr Write(int seat, const BaseMessage& message);
  // Null when it is malformed or of a kind that nobody knows.
  static std::shared_ptr<BaseMessage> Read(const GameObject& told);
};
