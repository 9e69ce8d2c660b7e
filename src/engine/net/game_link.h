// The client of a game server: objects over TCP and UDP, a login, rooms, and events.
#pragma once

#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/net/game_object.h"

class GameLink {
 public:
  struct Settings {
    std::string host, zone, udpHost;
    int port = 0, udpPort = 0;
  };
  GameLink();
  ~GameLink();

  void Connect(const Settings& settings);
  void Disconnect();
  bool Connected() const;
  void Login(const std::string& user, const std::string& password, GameObject::Ptr parameters = nullptr);
  void StartUdp();
  void JoinRoom(const std::string& room);
  void Request(const std::string& command, GameObject::Ptr parameters, bool udp = false);

  // Raised in the fixed events phase, in the order of arrival.
  Event<bool> connected;            // false: could not connect
  Event<const std::string&> ended;  // the reason
  Event<GameObject::Ptr> loggedIn, loginRefused, roomJoined, roomRefused;
  Event<bool> udpStarted;
  Event<const std::string&, GameObject::Ptr> response;

  struct Data;

 private:
  std::shared_ptr<Data> data;
};
