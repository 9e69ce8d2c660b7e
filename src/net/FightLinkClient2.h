// The connection over which a fight is played: requests with their answers, and what the server tells by itself.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "net/BaseFightLinkClient.h"

class FightLinkClient2 : public BaseFightLinkClient {
 public:
  static inline Ref<FightLinkClient2> Instance;        // the newest one
  explicit FightLinkClient2(std::string_view server);  // host, port, id and zone, joined by colons
  void Close() override;

  // Answered once: with the data, or with nothing when the server refuses, doesn't answer or is lost.
  using Answer = std::function<void(const GameObject::Ptr& data)>;
  const std::string& Refusal() const { return refusal; }  // why it did so last
  // The answer repeats the source.
  void Ask(const std::string& command, const std::string& source, GameObject::Ptr request, Answer answer);
  void Send(const std::string& command, GameObject::Ptr message, bool isUdp);
  Event<const std::string&, const GameObject::Ptr&> told;  // what nobody asked for

 private:
  struct Asked {
    std::string command, source;
    int number;
    Answer answer;
  };
  void Respond(const std::string& command, const GameObject::Ptr& response);

  std::vector<Asked> asked;
  std::string refusal;
  int lastNumber = 0;
};
