// A link between clients without a server: one hosts, the others connect to him, and everybody sees an object for each
// of them. Fights don't use it.
#pragma once

#include "engine/net/peers.h"
#include "engine/scene/component.h"

// Messages of such a link.
struct MessageDataID {
  static constexpr int16_t ShootMsg = 5000, MoveMsg = 5001, TransformUpdateMsg = 5002;
};

// What comes of them is left to patches.
class QXNetWorkingClientManager {
 public:
  static void OnShoot(ByteReader& msg);
  static void OnMove(ByteReader& msg);
  static void OnUpdateTransform(ByteReader& msg);
};

class P2PManager : public Component {
 public:
  static inline Ref<P2PManager> Instance;
  Ref<SceneObject> playerPrefab;  // what everybody sees of a player; none: an empty object
  int networkPort = 7777;         // on which he hosts
  FIELDS(playerPrefab, networkPort)

  bool StartServer();  // and the own client; false when another program has the port
  void StopServer();
  std::shared_ptr<Peers> StartClient(const std::string& serverIp, int serverPort);
  void StopAllClients();
  void RegisterClientHandlers(Peers& client);
  static void StartHostOrClient(bool isHost);  // the room's owner hosts
  void OnShoot(ByteReader& msg);
  void OnMove(ByteReader& msg);
  void OnUpdateTransform(ByteReader& msg);

  const std::shared_ptr<Peers>& Server() const { return server; }  // null unless it hosts
  size_t PlayerCount() const { return players.size(); }

  void OnCreated() override { Instance = this; }
  void OnFixedStep() override;
  void OnDestroyed() override;

 private:
  // Of the client or, where it hosts, of all.
  struct Player {
    int32_t number;
    const PeerLink* link;  // null on a client that doesn't host
    int16_t controller;    // its number among those of one client
    Ref<SceneObject> object;
  };
  void RegisterMessages(Peers& side);
  void AddPlayer(PeerLink& link, int16_t controller);
  void Show(int32_t number, int16_t controller, const PeerLink* link);
  void Hide(const std::function<bool(const Player&)>& which);

  std::shared_ptr<Peers> server, client;
  std::vector<Player> players;
  int32_t lastNumber = 0;
};
