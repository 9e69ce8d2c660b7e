// Writes requests to a game server's sockets in packets of their own, which are compressed when they are long. Fights
// send theirs by GameLink.
#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/net/game_object.h"

class FightLinkExpand {
 public:
  // Members of a packet
  static constexpr std::string_view ACTION_ID = "a", CONTROLLER_ID = "c", PARAM_ID = "p", UDP_PACKET_ID = "i",
                                    USER_ID = "u";
  static constexpr size_t INT_BYTE_SIZE = 4, SHORT_BYTE_SIZE = 2;  // of its length

  struct Message {
    uint8_t targetController = 0;
    int16_t id = 0;
    GameObject::Ptr content = std::make_shared<GameObject>();
    bool isEncrypted = false, isUdp = false;
  };
  // What a client writes to. `tunnel`, if there is one, takes all packets through HTTP.
  struct SocketLayer {
    std::function<void(Bytes)> tcp, udp, tunnel;
    bool isConnected = false, isDebug = false;
    int32_t userId = -1;
    int64_t nextUdpPacket = 0;
    size_t compressionThreshold = 1024, maxMessageSize = 1 << 16;  // bytes
  };
  struct Client {
    SocketLayer sockets;
    bool isJoining = false;  // a room
  };
  struct ValidationError : std::runtime_error {
    std::vector<std::string> errors;
    ValidationError(const std::string& message, std::vector<std::string> errors)
        : runtime_error(message), errors(std::move(errors)) {}
  };
  struct CodecError : std::runtime_error {
    using runtime_error::runtime_error;
  };
  struct Request {
    std::string name;
    bool joinsRoom = false;
    Message message;
    std::function<void(const Client&)> validate;     // throws ValidationError
    std::function<void(Client&, Message&)> execute;  // fills the message
  };

  static void SendExpand(Client& client, Request request);
  static void SendExpand(SocketLayer& sockets, const Message& message);

 private:
  static void OnPacketWriteExpand(SocketLayer& sockets, const Message& message);
  static GameObject PrepareTCPPacketExpand(const Message& message);
  static GameObject PrepareUDPPacketExpand(SocketLayer& sockets, const Message& message);
  static void OnDataWriteExpand(const SocketLayer& sockets, const Message& message, Bytes packet);
  static void WriteTCPExpand(const SocketLayer& sockets, const Bytes& packet);
  static void WriteUDPExpand(const SocketLayer& sockets, const Bytes& packet);
};

// Older patches name these. Nothing is left in them.
class BaseFightLinkUtil {};
class ShootService {};
struct BaseServerEventListener {
  virtual ~BaseServerEventListener() = default;
  virtual void OnConnectionLost(const std::string&) {}
};
