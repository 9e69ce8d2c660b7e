// One connection to a fight server: from the address to the first request it takes a few seconds at most, or it fails.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/game_link.h"

class FightLinkClient2 : public Tracked {
 public:
  static inline Ref<FightLinkClient2> Instance;        // the newest one
  explicit FightLinkClient2(std::string_view server);  // host, port, id and zone, joined by colons
  ~FightLinkClient2();

  bool IsOpen() const { return state == State::Open; }
  bool IsClosed() const { return state == State::Closed; }
  bool IsRefused() const { return refused; }  // and so closed: the server has no fight for this player
  void Close();

  // Answered once: with the data, or with nothing when the server refuses, doesn't answer or is lost.
  using Answer = std::function<void(const GameObject::Ptr& data)>;
  const std::string& Refusal() const { return refusal; }  // why it did so last
  // The answer repeats the source.
  void Ask(const std::string& command, const std::string& source, GameObject::Ptr request, Answer answer);
  void Send(const std::string& command, GameObject::Ptr message, bool isUdp) {
    link.Request(command, std::move(message), isUdp);
  }
  Event<const std::string&, const GameObject::Ptr&> told;  // what nobody asked for

 private:
  enum class State : uint8_t { Connecting, Open, Closed };
  struct Asked {
    std::string command, source;
    int number;
    Answer answer;
  };
  void ConnectToFightLinkServer(std::string_view server);
  void OnConnected(bool success);
  void OnLogin();
  void OnLoginError(const GameObject& answer);
  void OnUdpInit();
  void Respond(const std::string& command, const GameObject::Ptr& response);
  void End(int number, const GameObject::Ptr& data);

  GameLink link;
  State state = State::Connecting;
  bool refused = false;
  std::vector<Asked> asked;
  std::string refusal;
  int lastNumber = 0;
};
