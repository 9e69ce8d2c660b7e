/*
 * Runs a link between clients in which the host is also a client of his own server. The list of
 * players has one owner: the host fills it when clients ask with Add, while a client that doesn't
 * host follows the messages Shown and Hidden. The tests of `server` keep these two roles apart.
 * OnFixedStep drives both sides.
 */
#include "fight/link/P2PManager.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"

namespace {

const RegisterComponent<P2PManager> registered;

// What clients and host tell each other about players.
enum Told : int16_t { Ready = Peers::FirstMessage, Add, Shown, Hidden };

constexpr size_t MostPlayers = 32;

Bytes About(int32_t number, int16_t controller = 0) {
  ByteWriter body;
  body.I32(number);
  body.I16(controller);
  return body.bytes;
}

}  // namespace

void QXNetWorkingClientManager::OnShoot(ByteReader&) {}
void QXNetWorkingClientManager::OnMove(ByteReader&) {}
void QXNetWorkingClientManager::OnUpdateTransform(ByteReader&) {}

void P2PManager::OnShoot(ByteReader& msg) { QXNetWorkingClientManager::OnShoot(msg); }
void P2PManager::OnMove(ByteReader& msg) { QXNetWorkingClientManager::OnMove(msg); }
void P2PManager::OnUpdateTransform(ByteReader& msg) { QXNetWorkingClientManager::OnUpdateTransform(msg); }

void P2PManager::RegisterMessages(Peers& side) {
  side.RegisterHandler(MessageDataID::ShootMsg, [this](PeerLink&, ByteReader& msg) { OnShoot(msg); });
  side.RegisterHandler(MessageDataID::MoveMsg, [this](PeerLink&, ByteReader& msg) { OnMove(msg); });
  side.RegisterHandler(MessageDataID::TransformUpdateMsg,
                       [this](PeerLink&, ByteReader& msg) { OnUpdateTransform(msg); });
}

// Hosting

bool P2PManager::StartServer() {
  StopServer();
  server = Peers::Listen(networkPort);
  if (!server) return false;
  server->RegisterHandler(Peers::Connected, [](PeerLink&, ByteReader&) { Debuger::Log("客户端连接"); });
  server->RegisterHandler(Peers::Disconnected, [this](PeerLink& link, ByteReader&) {
    Debuger::Log("客户端断开");
    Hide([&link](const Player& player) { return player.link == &link; });
  });
  server->RegisterHandler(Ready, [](PeerLink&, ByteReader&) { Debuger::Log("客户端准备完毕"); });
  server->RegisterHandler(Add, [this](PeerLink& link, ByteReader& body) { AddPlayer(link, body.I16()); });
  RegisterMessages(*server);
  // By now `server` is set, by which the own client's handlers know to leave the list of players
  // alone.
  StartClient("127.0.0.1", server->Port());
  return true;
}

// Each client keeps the players that it asked for, and sees those of the others.
void P2PManager::AddPlayer(PeerLink& link, int16_t controller) {
  Debuger::Log("AddPlayer");
  const auto isKnown = [&](const Player& player) { return player.link == &link && player.controller == controller; };
  // A second request with the same controller over one link is dropped, and so is any when 32
  // players are there; the client isn't told.
  if (players.size() >= MostPlayers || std::ranges::any_of(players, isKnown)) return;
  for (const Player& other : players) link.Send(Shown, About(other.number, other.controller));
  Show(++lastNumber, controller, &link);
  server->SendToAll(Shown, About(lastNumber, controller));
}

void P2PManager::StopServer() {
  if (!server) return;
  // The order matters: while `server` is set, StopAllClients leaves the list alone; once it is
  // null, Hide empties the list without sending Hidden to anybody.
  StopAllClients();
  std::exchange(server, nullptr)->Close();
  Hide([](const Player&) { return true; });
}

// Taking part

void P2PManager::RegisterClientHandlers(Peers& side) {
  side.RegisterHandler(Peers::Connected, [](PeerLink& link, ByteReader&) {
    Debuger::Log("连接成功");
    if (!link.Send(Ready)) Debuger::Log("客户端还未就绪");
    Debuger::Log("客户端就绪");
    // The body is the controller, 0, as the 16 bits that the server's handler reads; so each
    // connection asks for one player.
    link.Send(Add, {0, 0});
  });
  side.RegisterHandler(Peers::Disconnected, [this](PeerLink&, ByteReader&) {
    Debuger::Log("连接断开");
    // Where he hosts, the list belongs to the server, whose own handler takes out the players of
    // the lost link.
    if (!server) Hide([](const Player&) { return true; });
  });
  side.RegisterHandler(Peers::Failed, [](PeerLink&, ByteReader&) { Debuger::Log("连接错误"); });
  // Who hosts has them already, and who came while somebody was added hears of him twice.
  side.RegisterHandler(Shown, [this](PeerLink&, ByteReader& body) {
    const int32_t number = body.I32();
    const bool isKnown = server || std::ranges::count(players, number, &Player::number);
    if (!isKnown && players.size() < MostPlayers) Show(number, body.I16(), nullptr);
  });
  side.RegisterHandler(Hidden, [this](PeerLink&, ByteReader& body) {
    if (!server) Hide([number = body.I32()](const Player& player) { return player.number == number; });
  });
  RegisterMessages(side);
}

std::shared_ptr<Peers> P2PManager::StartClient(const std::string& serverIp, int serverPort) {
  client = Peers::Connect(serverIp, serverPort);
  RegisterClientHandlers(*client);
  return client;
}

void P2PManager::StopAllClients() {
  if (client) std::exchange(client, nullptr)->Close();
  if (!server) Hide([](const Player&) { return true; });
}

void P2PManager::StartHostOrClient(bool isHost) {
  constexpr int Port = 7777;
  if (isHost) return void(Instance->StartServer());
  const RoomInfo::Seat owner = GameCache::RoomInfo->GetRoomOwnerInfo(RoomInfo::InLobby);
  if (!owner) return;
  LogError("开始客户端连接: 主机:{0}, 端口:{1}", owner->ip, Port);
  Instance->StartClient(owner->ip, Port);
  Debuger::Log("结束客户端连接");
}

// Players

void P2PManager::Show(int32_t number, int16_t controller, const PeerLink* link) {
  players.push_back(
      {number, link, controller, playerPrefab ? SceneObject::Copy(*playerPrefab) : SceneObject::Make("Player(Clone)")});
}

void P2PManager::Hide(const std::function<bool(const Player&)>& which) {
  // The object is destroyed before its entry goes. Only a host passes this on, so a client that
  // gets Hidden doesn't send it again.
  std::erase_if(players, [&](const Player& player) {
    if (!which(player)) return false;
    if (player.object) player.object->Destroy();
    if (server) server->SendToAll(Hidden, About(player.number));
    return true;
  });
}

// A handler may end either.
void P2PManager::OnFixedStep() {
  // The braces copy both pointers, so a side that a handler drops lives until the loop ends, and a
  // client that the server's handler ended still gets its call of Work.
  for (const std::shared_ptr<Peers>& side : {server, client})
    if (side) side->Work();
}

void P2PManager::OnDestroyed() {
  // Ends a host together with his client; the next line is for a client that doesn't host.
  StopServer();
  StopAllClients();
}
