// Takes what fighters do to the other clients of a fight, and what theirs do to the fighters here.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/net/game_object.h"

struct BaseMessage;

class NetComponent {
 public:
  void AddMessageInCacheList(int sender, std::shared_ptr<BaseMessage> message);  // may change until it is sent
  void Send();                                                                   // each frame
  void Repeat(double until) const;  // the ink of the last moments before that time
  static void ReciveMessage(const GameObject& relayed);

 private:
  // `time`: on the clock of who tells it.
  static void Take(int sender, std::optional<double> time, const std::shared_ptr<BaseMessage>& message);
  struct Waiting {
    double since = 0;  // real seconds
    std::vector<std::shared_ptr<BaseMessage>> messages;
  };
  std::map<int, Waiting> waiting;                       // by sender
  std::deque<std::pair<double, GameObject::Ptr>> sent;  // ink, with its real time
};
