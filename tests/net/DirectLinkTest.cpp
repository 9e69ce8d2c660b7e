// Two clients find each other, and are linked without a server.
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/net/peers.h"
#include "fight/link/JoystickInfoMessage.h"
#include "fight/link/P2PManager.h"
#include "host/Rendezvous.h"
#include "tests/Fixture.h"

namespace {

using asio::ip::udp;
using Object = FormatterHelper::Object;

// Lets clients find and reach each other in two ways: over a host::Rendezvous that hands out their
// UDP endpoints, and by P2PManager, where one side hosts and the other connects. In the first,
// clients send serialised messages from sockets of their own, and Hear both runs the server and
// waits for its answer. The server handles nothing between two calls of Hear, so packets sent
// before one wait in its socket. All addresses are on loopback, and port 0 lets the system pick a
// free port.
const udp::endpoint Here(asio::ip::address_v4::loopback(), 0);

// Both ends of this test's packets.
class Finding : public testing::Test {
 protected:
  struct Client {
    explicit Client(asio::io_context& loop) : socket(loop, Here) {}
    void Send(const Object& message, int port) {
      socket.send_to(asio::buffer(FormatterHelper::Serialize(message)),
                     udp::endpoint(Here.address(), static_cast<uint16_t>(port)));
    }
    udp::socket socket;
    udp::endpoint from;
  };
  // What the server has to say, or another client; nothing after a while.
  template <class Message>
  std::optional<Message> Hear(Client& client, double patience = 5) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(patience);
    // The server runs on this same thread, so a blocking receive would keep it from ever
    // answering. Loop and socket take turns instead.
    client.socket.non_blocking(true);
    while (std::chrono::steady_clock::now() < end) {
      loop.run_for(std::chrono::milliseconds(5));
      std::array<uint8_t, 2048> buffer;
      asio::error_code none;
      const size_t size = client.socket.receive_from(asio::buffer(buffer), client.from, 0, none);
      if (none) continue;
      const std::optional<Object> message = FormatterHelper::Deserialize(std::span(buffer).first(size));
      // A message of another type is dropped, not kept, so a test must ask for messages in the
      // order in which they come.
      if (message && std::holds_alternative<Message>(*message)) return std::get<Message>(*message);
    }
    return {};
  }
  asio::io_context loop;
  host::Rendezvous server{loop, Here, [](const LoginMessage& login) { return login.password == "墨"; }};
  Client anna{loop}, berta{loop};
};

TEST_F(Finding, TheServerIntroducesThemAndTheyTalkWithoutIt) {
  anna.Send(LoginMessage("Anna", "墨"), server.Port());
  berta.Send(LoginMessage("Berta", "墨"), server.Port());
  anna.Send(GetUsersMessage("Anna"), server.Port());
  const auto here = Hear<GetUsersResponseMessage>(anna);
  ASSERT_TRUE(here && here->userList.Find("BERTA"));
  EXPECT_FALSE(here->userList.Find("Clara"));

  anna.Send(TranslateMessage("Anna", "berta"), server.Port());
  const auto call = Hear<SomeOneCallYouMessage>(berta);
  ASSERT_TRUE(call);
  // The call brought Anna's endpoint, so Berta writes to her directly. From that packet Anna
  // learns Berta's endpoint, and her answer needs no server either.
  berta.Send(TrashMessage(), call->remotePoint.port);
  ASSERT_TRUE(Hear<TrashMessage>(anna));
  EXPECT_EQ(anna.from.port(), here->userList.Find("Berta")->netPoint.port);
  anna.Send(WorkMessage("你好"), anna.from.port());
  const auto work = Hear<WorkMessage>(berta);
  EXPECT_TRUE(work && work->message == "你好");
}

TEST_F(Finding, NobodySpeaksForSomebodyElse) {
  constexpr double Moment = 0.1;
  anna.Send(LoginMessage("Anna", "falsch"), server.Port());
  anna.Send(GetUsersMessage("Anna"), server.Port());
  EXPECT_FALSE(Hear<GetUsersResponseMessage>(anna, Moment));
  anna.Send(LoginMessage("Anna", "墨"), server.Port());
  berta.Send(LogoutMessage("Anna"), server.Port());
  // The same request gets an answer from Anna's socket but not from Berta's, so a name counts only
  // together with the endpoint that logged in.
  berta.Send(GetUsersMessage("Anna"), server.Port());
  EXPECT_FALSE(Hear<GetUsersResponseMessage>(berta, Moment));
  anna.Send(GetUsersMessage("Anna"), server.Port());
  EXPECT_TRUE(Hear<GetUsersResponseMessage>(anna));
  // Nothing at all, no object, no type, an unknown type, and an object where a text belongs: each
  // gives no message.
  for (const std::string_view text : {"", "[]", "{}", R"({"BuyUI":{}})", R"({"LoginMessage":{"userName":{}}})"})
    EXPECT_FALSE(FormatterHelper::Deserialize({reinterpret_cast<const uint8_t*>(text.data()), text.size()})) << text;
}

class DirectLink : public ClientTest {
 protected:
  // Both run in this process, each with its own objects.
  Ref<P2PManager> host = SceneObject::Make("host")->Add<P2PManager>();
  Ref<P2PManager> guest = SceneObject::Make("guest")->Add<P2PManager>();
};

TEST_F(DirectLink, OneHostsAndEverybodySeesEverybody) {
  // Port 0 again lets the system choose, so the guest has to ask the running server for the real
  // port.
  host->networkPort = 0;
  ASSERT_TRUE(host->StartServer());
  const auto link = guest->StartClient("127.0.0.1", host->Server()->Port());
  EXPECT_TRUE(RunUntil([&] { return host->PlayerCount() == 2 && guest->PlayerCount() == 2; }));
  EXPECT_TRUE(SceneObject::FindActive("Player(Clone)"));

  JoystickInfoMessage heard;
  host->Server()->RegisterHandler(MessageDataID::MoveMsg, [&](PeerLink&, ByteReader& msg) { heard.Deserialize(msg); });
  ByteWriter told;
  JoystickInfoMessage{JoystickState::移动, {0.5f, -1}}.Serialize(told);
  link->SendToAll(MessageDataID::MoveMsg, told.bytes);
  EXPECT_TRUE(RunUntil([&] { return heard.joy == JoystickState::移动; }));
  EXPECT_EQ(heard.v, Vec2(0.5f, -1));

  // The guest forgets the players at once, while the host learns of it only as frames run.
  guest->StopAllClients();
  EXPECT_EQ(guest->PlayerCount(), 0U);
  EXPECT_TRUE(RunUntil([&] { return host->PlayerCount() == 1; }));
  host->StopServer();
  EXPECT_EQ(host->PlayerCount(), 0U);
  RunFrames(2);
  EXPECT_FALSE(SceneObject::FindActive("Player(Clone)"));
}

TEST_F(DirectLink, WithoutAnOwnerNobodyIsLookedFor) {
  P2PManager::StartHostOrClient(false);
  EXPECT_THAT(TakeLog(), testing::IsEmpty());
  RoomInfo& room = *GameCache::RoomInfo;
  room.RoomUserList.push_back(std::make_shared<RoomUserInfo>());
  // The owner is the user whose gid equals the room's groid; his ip is the one to connect to.
  room.RoomUserList[0]->gid = room.groid = 1001;
  room.RoomUserList[0]->ip = "127.0.0.1";
  P2PManager::StartHostOrClient(false);
  EXPECT_THAT(TakeLog(), testing::ElementsAre(testing::HasSubstr("开始客户端连接: 主机:127.0.0.1, 端口:7777")));
}

}  // namespace
