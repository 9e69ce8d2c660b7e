// One connection to a fight server: from the address to the first request it takes a few seconds at most, or it fails.
#pragma once

#include <string_view>

#include "engine/net/game_link.h"

class BaseFightLinkClient : public Tracked {
 public:
  ~BaseFightLinkClient() override;

  bool IsOpen() const { return state == State::Open; }
  bool IsClosed() const { return state == State::Closed; }
  bool IsRefused() const { return refused; }  // and so closed: the server has no fight for this player
  virtual void Close();

 protected:
  BaseFightLinkClient();
  void ConnectToFightLinkServer(std::string_view server);  // host, port, id and zone, joined by colons
  GameLink link;

 private:
  enum class State : uint8_t { Connecting, Open, Closed };
  void OnConnected(bool success);
  void OnConnectFightLinkFail();
  void OnLogin();
  void OnLoginError(const GameObject& answer);
  void OnUdpInit(bool success);
  State state = State::Connecting;
  bool refused = false;
};
