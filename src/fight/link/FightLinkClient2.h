// One connection to a fight server: from the address to the first request it takes a few seconds at most, or it fails.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/game_link.h"

class FightLinkClient2 : public Tracked {
 public:
  explicit FightLinkClient2(std::string_view server);  // host, port, id and zone, joined by colons
  ~FightLinkClient2();

  bool IsOpen() const { return state == State::Open; }
  bool IsClosed() const { return state == State::Closed; }
  bool IsRefused() const { return refused; }  // and so closed: the server has no fight for this player
  void Close();

  // Answered once: with the data, or with nothing when the server refuses, doesn't answer or is lost.
  using Answer = std::function<void(const GameObject::Ptr& data)>;
  const std::string& Refusal() const { return refusal; }  // why it did so last
  void Send2(const std::string& command, GameObject::Ptr request, Answer answer);
  void SendFightMessage2(const std::string& command, GameObject::Ptr message) {
    link.Request(command, std::move(message));
  }
  // As a packet, which may get lost.
  void SendFightMessage(const std::string& command, GameObject::Ptr message) {
    link.Request(command, std::move(message), true);
  }
  Event<const std::string&, const GameObject::Ptr&> told;  // what nobody asked for

 private:
  enum class State : uint8_t { Connecting, Open, Closed };
  struct Asked {
    std::string command;  // also its source, which the answer repeats
    int number;
    Answer answer;
  };
  void Begin(std::string_view server);
  void Respond(const std::string& command, const GameObject::Ptr& response);
  void End(int number, const GameObject::Ptr& data);

  GameLink link;
  State state = State::Connecting;
  bool refused = false;
  std::vector<Asked> asked;
  std::string refusal;
  int lastNumber = 0;
};
